/*
 * Gives the number fields and combo boxes of the rule pages their common colours, and the fields
 * also their font, indents and numeric input. Callers add their listeners and look and feel
 * themselves.
 */
#include "pages/builder/rules/RuleFields.h"

#include "widgets/inputs/NumberText.h"

namespace builder {

void setField (juce::TextEditor& field, const juce::String& text, int longest, int leftIndent)
{
    static const struct { int id; juce::Colour colour; } colours[] = {
        { juce::TextEditor::backgroundColourId, page },             { juce::TextEditor::textColourId, pageText },
        { juce::TextEditor::outlineColourId, outline },             { juce::TextEditor::focusedOutlineColourId, outline },
        { juce::TextEditor::highlightColourId, accent },            { juce::TextEditor::highlightedTextColourId, juce::Colour (0xffcccccc) },
        { juce::TextEditor::shadowColourId, juce::Colour (0xffcccccc) }, { juce::CaretComponent::caretColourId, pageText } };
    for (const auto& [id, colour] : colours)
        field.setColour (id, colour);
    // Colours and font come before the text, because a TextEditor applies them to text that is
    // inserted afterwards.
    field.setFont (makeYaHeiFont (20.0f));
    field.setIndents (leftIndent, 4);
    field.setPopupMenuEnabled (false);
    takeNumbers (field, longest);
    // The false keeps the editor from announcing a change, so an initial value isn't taken for
    // something the user typed.
    field.setText (text, false);
}

void setBox (juce::ComboBox& box)
{
    box.setColour (juce::ComboBox::textColourId, pageText);
    box.setColour (juce::ComboBox::backgroundColourId, page);
    box.setColour (juce::ComboBox::outlineColourId, outline);
    box.setColour (juce::ComboBox::focusedOutlineColourId, outline);
    box.setColour (juce::ComboBox::buttonColourId, outline);
    box.setColour (juce::ComboBox::arrowColourId, juce::Colour (0xff777777));
}

}
