/*
 * Keeps a field's text a number while the user is still typing it. A filter narrows what is
 * inserted to digits and points, cleanNumber tidies a whole text, and replaceTyped puts a
 * corrected text back around the caret. A point at the end may stay in the field during typing;
 * numberIn leaves it out, and the focus handler removes it once the focus is elsewhere in the
 * program.
 */
#include "widgets/inputs/NumberText.h"

juce::String plainDigits (const juce::String& typed)
{
    // Characters are paired by position, so both strings must stay equally long.
    return typed.replaceCharacters (juce::String (L"０１２３４５６７８９．。"), "0123456789..");
}

void takeNumbers (juce::TextEditor& field, int longest)
{
    struct Filter final : juce::TextEditor::LengthAndCharacterRestriction
    {
        explicit Filter (int most) : LengthAndCharacterRestriction (most, "0123456789.") {}

        juce::String filterNewText (juce::TextEditor& editor, const juce::String& typed) override
        {
            // Conversion comes first, since the restriction would drop the wide digits.
            return LengthAndCharacterRestriction::filterNewText (editor, plainDigits (typed));
        }
    };
    field.setInputFilter (new Filter (longest), true);
    field.onFocusLost = [&field]
    {
        const bool isInProgram = juce::Component::getCurrentlyFocusedComponent() != nullptr;      // else he comes back and types on
        if (isInProgram) replaceTyped (field, numberIn (field));
    };
}

// With two decimals "007.2.5" becomes "7.25": the first point splits it, later ones are dropped.
// "000" gives "0", ".5" gives "0.5", and a lone "." stays.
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

juce::String numberIn (const juce::TextEditor& field)           { return field.getText().trimCharactersAtEnd ("."); }

void showNumber (juce::TextEditor& field, const juce::String& number)
{
    if (numberIn (field) != number) replaceTyped (field, number);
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
    // If "0012" becomes "12" with the caret before the 2, the text behind the caret still matches,
    // so it lands at 2 - 1 = 1.
    field.setCaretPosition (corrected.startsWith (before) ? caret
                            : corrected.endsWith (after)  ? corrected.length() - after.length()
                                                          : juce::jmin (caret, corrected.length()));
    if (isMarked)
        field.selectAll();
}
