/*
 * Asks for a name in one text field and hands it to onSave when the user presses Return or the
 * save button. It neither checks for duplicates nor closes after saving: the owner's handler
 * either ends the dialog or calls showError, and the message goes away with the next edit.
 * CInputFilter limits what can be typed or pasted.
 */
#include "pages/kchart/dialogs/CNewKFormulaSave.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"

static constexpr int longestName = 9;
// The filter lets characters above 126 pass, so full-width punctuation has to be listed here one
// by one.
static const juce::String forbidden (L"…￥·！—【】、：，。《》？“”；‘’（）");

CNewKFormulaSave::CNewKFormulaSave (const juce::String& question, const juce::String& text)
{
    const auto font = makeYaHeiFont (18.0f);
    prompt.setText (question, juce::dontSendNotification);
    prompt.setColour (juce::Label::textColourId, juce::Colours::black);
    error.setColour (juce::Label::textColourId, juce::Colours::red);
    for (auto* label : { &prompt, &error })
    {
        label->setFont (font);
        label->setBorderSize ({});
    }
    editor.setFont (font);
    for (const auto& [id, colour] : { std::pair<int, juce::uint32> (juce::TextEditor::outlineColourId, 0xff777777),
                                      { juce::TextEditor::focusedOutlineColourId, 0xff169dff }, { juce::TextEditor::backgroundColourId, 0xfff6f7f9 },
                                      { juce::TextEditor::textColourId, 0xff333333 } })
        editor.setColour (id, juce::Colour (colour));
    editor.setPopupMenuEnabled (false);
    // true makes the editor the owner of the filter.
    editor.setInputFilter (new CInputFilter, true);
    // setText goes round the input filter, so a stored name appears as it is, even if it couldn't
    // be typed.
    editor.setText (text, false);
    editor.setSelectAllWhenFocused (true);
    editor.setExplicitFocusOrder (1);                           // the name is typed over at once
    editor.onTextChange = [this] { error.setVisible (false); };
    const auto save = [this]
    {
        if (onSave)
            onSave (editor.getText());
    };
    editor.onReturnKey = save;
    saveButton.onClick = save;
    cancelButton.onClick = [this] { endDialog (*this, 0); };

    for (const auto& [id, colour] : { std::pair<int, juce::uint32> (colours::buttonBackground, 0xffcccccc), { colours::buttonBackgroundOver, 0xffcccccc },
                                      { colours::buttonText, 0xff333333 }, { colours::buttonTextOver, 0xff333333 } })
        cancelButton.setColour (id, juce::Colour (colour));
    for (auto* button : { &saveButton, &cancelButton })
    {
        button->setFont (font);
        button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        addAndMakeVisible (button);
    }
    addAndMakeVisible (prompt);
    addChildComponent (error);
    addAndMakeVisible (editor);
    setSize (360, 160);
}

void CNewKFormulaSave::showError (const juce::String& text)
{
    error.setText (text, juce::dontSendNotification);
    error.setVisible (true);
}

void CNewKFormulaSave::resized()
{
    // The prompt is as wide as its text and the editor follows it, so the constructor sets text
    // and font before setSize.
    prompt.setBounds (getWidth() / 2 - 150, 40, textWidth (prompt.getFont(), prompt.getText()) + 2, 25);
    editor.setBounds (prompt.getRight() + 5, prompt.getY(), 200, prompt.getHeight());
    error.setBounds (editor.getX(), editor.getBottom() + 5, 100, 25);
    cancelButton.setBounds (getWidth() - 78, getHeight() - 50, 68, 30);
    saveButton.setBounds (cancelButton.getBounds().translated (-78, 0));
}

juce::String CNewKFormulaSave::CInputFilter::filterNewText (juce::TextEditor& field, const juce::String& input)
{
    // Highlighted text will be replaced and doesn't count: with 7 characters, 2 of them
    // highlighted, there is room for 9 - (7 - 2) = 4.
    const int room = longestName - (field.getTotalNumChars() - field.getHighlightedRegion().getLength());
    juce::String allowed;
    // The input is cut to the room first and filtered afterwards, so refused characters use up
    // room: with room for 4, "a-b-cd" is cut to "a-b-" and gives "ab". Up to 126 just letters and
    // digits pass, which keeps out blanks and ASCII punctuation.
    for (const auto c : input.substring (0, juce::jmax (0, room)))
        if (forbidden.indexOfChar (c) < 0 && (c > 126 || juce::CharacterFunctions::isLetterOrDigit (c)))
            allowed += c;
    return allowed;
}
