#pragma once

// What a column of a quotation list shows: where the value comes from, how it reads, and which colour it takes.
// Each value has one row, in the table of the columns.

#include <juce_core/juce_core.h>

#include "data/quotes/stFullQuote.h"

struct ValueSource
{
    int group = 0;                               // the records that a list has to ask for, as in QuoteColumn

    // One of these has the value; none: the list's owner fills the column.
    double (*quote) (const v1::Dyna&) = nullptr;
    double (*flow) (const v1::FundFlow&, const v1::Dyna&) = nullptr;
    double (*finance) (const v1::Financial&) = nullptr;
    std::string v1::Dyna::* instrument = nullptr;                        // its name is shown
    ResultSlot::Id slot = ResultSlot::none;
};

struct QuoteValue
{
    using Form = juce::String (*) (double, const v1::ObjInfo&);          // null: a text that stays as it is
    enum Colour { plain, bySign, gain, againstClose, asPrice, rise, fall, whenLeading, amountColour };
    enum Missing { never, zero, notPositive, forNewStocks };             // values that stand for none

    constexpr QuoteValue() = default;
    constexpr QuoteValue (const ValueSource& s, Form f = nullptr, Colour c = plain, Missing m = never)
        : source (s), form (f), colour (c), missing (m) {}

    ValueSource source;
    Form form = nullptr;
    Colour colour = plain;
    Missing missing = never;
};

const QuoteValue* valueOfField (int fieldId);    // null: no record has it
