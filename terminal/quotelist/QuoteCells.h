#pragma once

// How a value of the market reads in a quotation list: its text, and whether it counts as a rise or a fall.

#include <juce_core/juce_core.h>

#include "data/quotes/CQuotationTitleMgr.h"
#include "mdlink/records.h"

enum class Tone { text, rise, fall, unchanged, name, amount, myStock };

struct QuoteCell
{
    juce::String text;                           // empty: there is nothing to show
    Tone tone = Tone::text;
};

QuoteCell quoteCell (const QuoteColumn&, const v1::Dyna&, const v1::ObjInfo&);
QuoteCell fundFlowCell (const QuoteColumn&, const v1::FundFlow&, const v1::Dyna&, const v1::ObjInfo&);
QuoteCell financialCell (const QuoteColumn&, const v1::Financial&, const v1::ObjInfo&);

// What a service sent as text.
QuoteCell resultCell (const QuoteColumn&, const juce::String& text);
Tone toneOfResult (const QuoteColumn&, const juce::String& text);

juce::String textOfValue (const QuoteColumn&, double value, const v1::ObjInfo&);         // of a value without its record
