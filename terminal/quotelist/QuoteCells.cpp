/*
 * Turns market values into cells. A column says where its value comes from, how it is written,
 * when it counts as missing and how it is coloured; the function for each kind of record fetches
 * the value, and most of them share cellOfValue for text and tone. A missing value becomes an
 * empty text.
 */
#include "quotelist/QuoteCells.h"

#include "data/quotes/GoodsInfo.h"
#include "data/quotes/Numbers.h"

static Tone toneAgainst (double value, double reference)
{
    return value > reference ? Tone::rise : value < reference ? Tone::fall : Tone::unchanged;
}

static Tone toneOf (QuoteValue::Colour colour, double value, const juce::String& text, const v1::Dyna& dyna)
{
    using enum QuoteValue::Colour;
    switch (colour)
    {
        case plain:        return Tone::text;
        // Judged by the text as shown: 0.004 written as "0.00" holds no digit from 1 to 9 and
        // stays unchanged, though the value is above zero.
        case bySign:       return text.containsAnyOf ("123456789") ? toneAgainst (value, 0) : Tone::unchanged;    // "0.00" has none
        // Zero counts as a rise here.
        case gain:         return value < 0 ? Tone::fall : Tone::rise;
        case againstClose: return toneAgainst (value, dyna.preClose);
        // The value itself plays no part: the cell takes the colour of the last price.
        case asPrice:      return toneAgainst (dyna.lastPrice, dyna.preClose);
        case rise:         return Tone::rise;
        case fall:         return Tone::fall;
        case amountColour: return Tone::amount;
        case whenLeading:  break;                // a text
    }
    return Tone::text;
}

static bool isMissing (const QuoteValue& column, double value, const v1::ObjInfo& info)
{
    using enum QuoteValue::Missing;
    // A column without a form has no text at all, so textOfValue may call form once this has said
    // no. -1 is shown where only zero is missing, but not under notPositive.
    return column.form == nullptr || ! hasValue (value)
        || (column.missing == zero && value == 0) || (column.missing == notPositive && value <= 0)
        || (column.missing == forNewStocks && info.isNewStock());
}

juce::String textOfValue (const QuoteColumn& column, double value, const v1::ObjInfo& info)
{
    return isMissing (column.value, value, info) ? juce::String() : column.value.form (value, info);
}

static QuoteCell cellOfValue (const QuoteColumn& column, double value, const v1::Dyna& dyna, const v1::ObjInfo& info)
{
    const auto text = textOfValue (column, value, info);
    return text.isEmpty() ? QuoteCell() : QuoteCell { text, toneOf (column.value.colour, value, text, dyna) };
}

QuoteCell quoteCell (const QuoteColumn& column, const v1::Dyna& dyna, const v1::ObjInfo& info)
{
    const auto& source = column.value.source;
    // Without a name the instrument isn't known yet, and the whole row stays empty.
    if (info.name.empty())
        return {};
    // Such a column holds the code of another instrument and shows its name.
    if (source.instrument != nullptr)
        return { juce::String::fromUTF8 (goodsInfoOf (dyna.*source.instrument).name.c_str()) };
    return source.quote == nullptr ? QuoteCell() : cellOfValue (column, source.quote (dyna), dyna, info);
}

QuoteCell fundFlowCell (const QuoteColumn& column, const v1::FundFlow& flow, const v1::Dyna& dyna,
                        const v1::ObjInfo& info)
{
    // The column must have a flow source; it isn't tested here.
    return cellOfValue (column, column.value.source.flow (flow, dyna), dyna, info);
}

QuoteCell financialCell (const QuoteColumn& column, const v1::Financial& record, const v1::ObjInfo& info)
{
    // Financial figures keep the plain text tone, whatever colour the column names.
    return { textOfValue (column, column.value.source.finance (record), info) };
}

QuoteCell resultCell (const QuoteColumn& column, const juce::String& text)
{
    const auto form = column.value.form;
    // Without a form the text is shown as it came. The tone is taken from the text received, not
    // from the formatted one.
    return text.isEmpty() ? QuoteCell()
                          : QuoteCell { form == nullptr ? text : form (readAmountText (text), {}), toneOfResult (column, text) };
}

Tone toneOfResult (const QuoteColumn& column, const juce::String& text)
{
    if (column.value.colour == QuoteValue::whenLeading)
        return text == juce::String (L"领跑") || text == juce::String (L"启动") ? Tone::rise : Tone::text;
    return toneOf (column.value.colour, readAmountText (text), text, {});
}
