#include "widgets/inputs/NumberText.h"

juce::String cleanNumber (const juce::String& typed, int decimals)
{
    const auto digits = typed.retainCharacters ("0123456789.");
    const bool hasPoint = digits.containsChar ('.');
    auto whole = digits.upToFirstOccurrenceOf (".", false, false);
    const auto fraction = digits.fromFirstOccurrenceOf (".", false, false).removeCharacters (".").substring (0, decimals);

    if (whole.isNotEmpty() || fraction.isNotEmpty())
        whole = whole.trimCharactersAtStart ("0");
    if (whole.isEmpty() && (fraction.isNotEmpty() || digits.startsWithChar ('0')))
        whole = "0";
    return whole + (hasPoint ? "." : "") + fraction;
}

void replaceTyped (juce::TextEditor& field, const juce::String& corrected)
{
    const auto typed = field.getText();
    if (typed == corrected)
        return;

    const int caret = field.getCaretPosition();
    const bool isMarked = ! typed.isEmpty() && field.getHighlightedRegion().getLength() == typed.length();
    const auto before = typed.substring (0, caret), after = typed.substring (caret);
    field.setText (corrected, false);
    field.setCaretPosition (corrected.startsWith (before) ? caret
                            : corrected.endsWith (after)  ? corrected.length() - after.length()
                                                          : juce::jmin (caret, corrected.length()));
    if (isMarked)
        field.selectAll();
}
