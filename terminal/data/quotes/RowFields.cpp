/*
 * Turns a column's field id into the number or text that a record has for it. sourceOf finds the
 * field's source, and the getters use the reader or slot named there; an unknown field gets an
 * empty source with null readers, so getDynaField and getFundFlowField give 0. The hot wheel and
 * the reason are told by their ids alone.
 */
#include "data/quotes/RowFields.h"

#include <limits>

#include "data/quotes/Numbers.h"
#include "data/quotes/QuoteValue.h"
#include "mdlink/QuoteField.h"

static const ValueSource& sourceOf (int fieldId)
{
    static const ValueSource none;
    const auto* value = valueOfField (fieldId);
    return value == nullptr ? none : value->source;
}

double getDynaField (const v1::Dyna& dyna, int fieldId)
{
    const auto read = sourceOf (fieldId).quote;
    return read == nullptr ? 0 : read (dyna);
}

double getFundFlowField (const v1::FundFlow& flow, int fieldId)
{
    // The reader gets an empty Dyna here, so a figure that also draws on the quote sees none of
    // it.
    const auto read = sourceOf (fieldId).flow;
    return read == nullptr ? 0 : read (flow, {});
}

bool isFundFlow (int fieldId)
{
    // A field that both readers can give counts as the quote's.
    const auto& source = sourceOf (fieldId);
    return source.flow != nullptr && source.quote == nullptr;
}

double getHotWheelValue (const quote_data::stFullQuote::Signal& signal, int fieldId)
{
    return fieldId == QuoteField::hotWheel ? signal.status : 0;
}

double getExtraFieldValue (const quote_data::stUserDefineOfTitleData& extra, int fieldId)
{
    const auto text = extra.text (sourceOf (fieldId).slot);
    if (fieldId == QuoteField::reportDay)
        return double (juce::Time::fromISO8601 (text).toMilliseconds());
    if (fieldId == QuoteField::daysSinceStart && text == "-")            // never: behind all others
        return std::numeric_limits<double>::max();
    return readAmountText (text);
}

juce::String getExtraFieldText (const quote_data::stUserDefineOfTitleData& extra, int fieldId)
{
    return fieldId == QuoteField::reason ? extra.text (ResultSlot::reason) : juce::String();
}
