/*
 * Asks for a new trade name in a modal dialog and hands an accepted one to a callback. Input
 * passes three stages: the filter drops text with a forbidden character, each change shows or
 * hides the length error, and confirm() tests for empty and overlong names once more before it
 * calls out and ends the dialog. The callback has to be set before the dialog runs.
 */
#include "pages/strategy/CRenameStrategy.h"

#include "data/strategy/StrategyList.h"
#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int longestName = StrategyList::maxNameLength;

// The editor inserts what this returns, so a single bad character rejects the whole piece: pasting
// "AB-1" inserts nothing, while "AB1" goes in as it is. Spaces and underscores are refused too.
juce::String CRenameStrategyInputFilter::filterNewText (juce::TextEditor&, const juce::String& text)
{
    for (auto c = text.getCharPointer(); ! c.isEmpty(); ++c)
        if (! (*c == '\'' || (*c >= '0' && *c <= '9') || (*c >= 'A' && *c <= 'Z') || (*c >= 'a' && *c <= 'z') || (*c >= 0x4e00 && *c <= 0x9fa5)))
            return {};

    return text;
}

// The labels are styled from one table, then currentLabel gets its box and left inset; those lines
// must follow the loop, which sets every border to zero.
CRenameStrategy::CRenameStrategy (const juce::String& currentName)
{
    const struct { juce::Label& label; juce::String text; juce::uint32 colour; } labels[] {
        { currentCaption, L"原名称", 0xff555555 }, { newCaption, L"新名称", 0xff555555 }, { currentLabel, currentName, 0xff777777 }, { errorLabel, {}, 0xfff04848 } };

    for (auto& l : labels)
    {
        l.label.setText (l.text, juce::dontSendNotification);
        l.label.setFont (makeYaHeiFont (18.0f));
        l.label.setColour (juce::Label::textColourId, juce::Colour (l.colour));
        l.label.setJustificationType (juce::Justification::centredLeft);
        l.label.setBorderSize ({});
        addAndMakeVisible (l.label);
    }

    currentLabel.setColour (juce::Label::backgroundColourId, juce::Colour (0xfff6f7f9));
    currentLabel.setColour (juce::Label::outlineColourId, juce::Colour (0xffdddddd));
    currentLabel.setBorderSize ({ 0, 10, 0, 0 });
    errorLabel.setVisible (false);

    const juce::Colour ink (0xff333333), blue (palette::blue), white (0xffffffff), line (0xffcccccc);
    const std::pair<int, juce::Colour> editorColours[] {
        { juce::TextEditor::backgroundColourId, white }, { juce::TextEditor::focusedOutlineColourId, blue },
        { juce::TextEditor::outlineColourId, juce::Colour (0xffdddddd) }, { juce::TextEditor::textColourId, ink }, { juce::CaretComponent::caretColourId, ink } };

    for (auto& [id, colour] : editorColours)
        nameEditor.setColour (id, colour);

    nameEditor.setFont (makeYaHeiFont (18.0f));
    nameEditor.setIndents (8, 6);
    nameEditor.setPopupMenuEnabled (false);
    nameEditor.setTextToShowWhenEmpty (L"不超过20个汉字，仅支持汉字、字母、数字", juce::Colour (0xffabaeb0));
    // The editor owns the filter, as the second argument says, and deletes it.
    nameEditor.setInputFilter (new CRenameStrategyInputFilter(), true);
    // An overlong text is reported but not cut. Each change that is short enough also hides an
    // earlier error, such as the one about an empty name.
    nameEditor.onTextChange = [this] { showError (nameEditor.getText().length() > longestName ? L"不能超过20个字符！" : nullptr); };
    nameEditor.setExplicitFocusOrder (1);
    okButton.setExplicitFocusOrder (2);
    addAndMakeVisible (nameEditor);

    const std::pair<int, juce::Colour> okColours[] {
        { colours::buttonBackground, blue }, { colours::buttonBackgroundOver, blue.withAlpha (0.3f) }, { colours::buttonText, white }, { colours::buttonTextOver, white } };
    const std::pair<int, juce::Colour> cancelColours[] {
        { colours::buttonBackground, white }, { colours::buttonBackgroundOver, white }, { colours::buttonText, ink }, { colours::buttonTextOver, ink.withAlpha (0.3f) },
        { colours::buttonOutline, line }, { colours::buttonOutlineOver, line } };

    for (auto& [id, colour] : okColours)        okButton.setColour (id, colour);
    for (auto& [id, colour] : cancelColours)    cancelButton.setColour (id, colour);

    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { endDialog (*this, 0); };

    for (auto* button : { &okButton, &cancelButton })
    {
        button->setFont (makeYaHeiFont (18.0f));
        addAndMakeVisible (button);
    }

    setSize (400, 160);
}

void CRenameStrategy::resized()
{
    // The captions set the column: one 72 wide in a window of 400 puts the fields at x = 20 + 72 +
    // 16 = 108, with a width of 400 - 19 - 108 = 273. Below 43 the caption's width no longer
    // shrinks.
    const int captionWidth = juce::jmax (43, textWidth (currentCaption.getFont(), currentCaption.getText()));
    const int x = 20 + captionWidth + 16, width = getWidth() - 19 - x;
    currentCaption.setBounds (20, 28, captionWidth, 23);
    currentLabel.setBounds (x, 24, width, 32);
    newCaption.setBounds (20, 71, captionWidth, 23);
    nameEditor.setBounds (x, 66, width, 32);
    okButton.setBounds (getWidth() - 80, 121, 64, 28);
    cancelButton.setBounds (okButton.getX() - 72, 121, 64, 28);
    // Ends 10 before the cancel button: at a width of 400 that button starts at 248, and the label
    // runs from 20 to 238.
    errorLabel.setBounds (20, 108, cancelButton.getX() - 30, 23);
}

// With null the old text stays in the label and just its visibility changes.
void CRenameStrategy::showError (const wchar_t* text)
{
    if (text != nullptr)
        errorLabel.setText (text, juce::dontSendNotification);

    errorLabel.setVisible (text != nullptr);
}

// A refused name leaves the dialog open with the error shown. The length is tested again because
// the change handler merely warns.
void CRenameStrategy::confirm()
{
    const auto name = nameEditor.getText();

    if (name.isEmpty())
        return showError (L"输入框不能为空！");

    if (name.length() > longestName)
        return showError (L"不能超过20个字符！");

    // The callback returns nothing, so the dialog ends with 1 whatever became of the name;
    // failures have to be reported by the callback.
    if (onRenamed)
        onRenamed (name);

    endDialog (*this, 1);
}

void openRenameDialog (const juce::String& currentName, std::function<void (const juce::String&)> onRenamed)
{
    // Declared before the dialog, which holds a pointer to it, so it is destroyed after it.
    CRenameStrategy content (currentName);
    content.onRenamed = std::move (onRenamed);
    CQNCommonDialog dialog (L"名称修改", &content);
    dialog.centreWithSize (400, 190);
    dialog.runModal();
}
