/*
 * Copies the texts in order; a null item becomes an empty string, so that the ones after it keep
 * their places.
 */
#include "pages/strategy/CellItems.h"

juce::StringArray itemTexts (const std::shared_ptr<CCellBase>& data, int atLeast)
{
    juce::StringArray texts;
    if (const auto multi = std::dynamic_pointer_cast<CCellMultiText> (data);
        multi != nullptr && (int) multi->items.size() >= atLeast)
        for (auto& item : multi->items)
            texts.add (item != nullptr ? item->text : juce::String());
    return texts;
}
