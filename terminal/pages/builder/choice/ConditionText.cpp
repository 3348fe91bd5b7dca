/*
 * Builds the text of a condition from its options, each written by describeOption().
 */
#include "pages/builder/choice/ConditionText.h"

#include "data/strategy/ConditionDocument.h"

juce::String describeOption (const st_xgFactor& option)
{
    if (option.isCustomRange())
        return option.title + ":" + rangeText (option);

    juce::StringArray values;
    for (auto& value : option.children)
    {
        // Titles one level further down follow their value directly, without a separator.
        auto text = value.isCustomRange() ? rangeText (value) : value.title;
        for (auto& part : value.children)
            text << part.title;
        values.add (text);
    }
    return values.isEmpty() ? option.title : option.title + ":" + values.joinIntoString (",");
}

juce::String describeCondition (const st_xgFactor& condition)
{
    // A single typed range is returned without the closing "；" that the other texts get.
    if (condition.children.size() == 1 && condition.children.front().isCustomRange())
        return describeOption (condition.children.front());

    juce::StringArray options;
    for (auto& option : condition.children)
        options.add (describeOption (option));
    // Options A and B give "A 且 B；" when defAndOr is 1 and "A 或 B；" otherwise; no options give an
    // empty text.
    return options.isEmpty() ? juce::String() : options.joinIntoString (juce::String (condition.defAndOr == 1 ? L" 且 " : L" 或 ")) + juce::String (L"；");
}
