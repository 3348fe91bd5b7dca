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

Tone toneOfSign (double);
Tone toneAgainst (double value, double reference);

juce::String priceText (double, const v1::ObjInfo&);                     // with the instrument's decimals

QuoteCell quoteCell (const QuoteColumn&, const v1::Dyna&, const v1::ObjInfo&);
QuoteCell fundFlowCell (const QuoteColumn&, const v1::FundFlow&, const v1::Dyna&, const v1::ObjInfo&);
QuoteCell financialCell (const QuoteColumn&, const v1::Financial&, const v1::ObjInfo&);

// The same for a value that was ranked by itself, without its record.
QuoteCell cellOfValue (const QuoteColumn&, double value, double previousClose, const v1::ObjInfo&);
