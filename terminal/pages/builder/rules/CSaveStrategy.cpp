/*
 * Asks for a strategy name in a modal dialog and passes it to a callback. The filter checks what
 * goes into the editor, confirm() reports a name and then closes the dialog, and cancelling closes
 * it without a report. showSaveStrategyDialog() puts the pieces together and returns when the
 * dialog is done.
 */
#include "pages/builder/rules/CSaveStrategy.h"

#include "data/strategy/StrategyList.h"
#include "pages/builder/BuilderStyle.h"
#include "widgets/dialogs/CQNCommonDialog.h"

juce::String CSaveStrategyInputFilter::filterNewText (juce::TextEditor& editor, const juce::String& input)
{
    // Empty input yields the character 0 here, which fails the test and returns an empty string.
    const auto first = input[0];
    const bool isAllowed = first == '_' || first == 0x2014 || (first >= '0' && first <= '9') || (first >= 'A' && first <= 'Z')
                        || (first >= 'a' && first <= 'z') || (first >= 0x4e00 && first <= 0x9fa5);
    // Highlighted text is about to be replaced, so it doesn't count: with a limit of 20, a full
    // name with 3 characters highlighted keeps 17 and still takes input.
    const int kept = editor.getTotalNumChars() - editor.getHighlightedRegion().getLength();
    return isAllowed && kept < StrategyList::maxNameLength ? input : juce::String();
}

CSaveStrategy::CSaveStrategy()
{
    builder::setLabel (nameLabel, juce::String (L"策略名称"), builder::dialogSubText, 18.0f);
    builder::setLabel (hintLabel, juce::String (L"支持中英、数字、下划线，最多20个字符"), builder::pageSubText, 18.0f);

    nameEditor.setFont (makeYaHeiFont (18.0f));
    nameEditor.setJustification (juce::Justification::centredLeft);
    nameEditor.setIndents (4, 0);
    // The editor takes ownership of the filter, hence the bare new.
    nameEditor.setInputFilter (new CSaveStrategyInputFilter, true);
    nameEditor.setTextToShowWhenEmpty (juce::String (L"为策略起个响亮的名字"), builder::pageSubText);
    nameEditor.setColour (juce::TextEditor::backgroundColourId, juce::Colours::white);
    nameEditor.setColour (juce::TextEditor::outlineColourId, juce::Colour (0xffdddddd));
    nameEditor.setColour (juce::TextEditor::focusedOutlineColourId, builder::accent);
    nameEditor.setColour (juce::TextEditor::textColourId, builder::dialogText);
    nameEditor.setColour (juce::CaretComponent::caretColourId, builder::dialogText);
    nameEditor.setExplicitFocusOrder (1);                       // the user types at once
    okButton.setExplicitFocusOrder (2);

    const auto setColours = [] (CHvButton& button, std::initializer_list<std::pair<int, juce::Colour>> list)
    {
        button.setFont (makeYaHeiFont (18.0f));
        for (const auto& [id, colour] : list)
            button.setColour (id, colour);
    };
    const auto paleText = builder::dialogText.withAlpha (0.3f);
    setColours (okButton, { { colours::buttonBackground, builder::accent }, { colours::buttonBackgroundOver, builder::accent.withAlpha (0.3f) }, { colours::buttonTextOn, builder::accent },
                            { colours::buttonText, juce::Colours::white }, { colours::buttonTextOver, juce::Colours::white } });
    setColours (cancelButton, { { colours::buttonBackground, juce::Colours::white }, { colours::buttonBackgroundOver, juce::Colours::white }, { colours::buttonText, builder::dialogText },
                                { colours::buttonTextOver, paleText }, { colours::buttonTextOn, paleText }, { colours::buttonOutline, juce::Colour (0xffcccccc) },
                                { colours::buttonOutlineOver, juce::Colour (0xffcccccc) } });
    okButton.onClick = [this] { confirm(); };
    cancelButton.onClick = [this] { endDialog (*this, 0); };

    for (auto* child : std::initializer_list<juce::Component*> { &nameLabel, &hintLabel, &nameEditor, &okButton, &cancelButton })
        addAndMakeVisible (child);
    setSize (400, 160);
}

void CSaveStrategy::confirm()
{
    const auto name = nameEditor.getText();
    // Without a name the dialog stays open and the callback isn't run.
    if (name.isEmpty())
        return;
    // The callback is foreign code and may delete this component. The pointer turns null in that
    // case, and endDialog() isn't called on a dead object.
    const juce::Component::SafePointer<juce::Component> self (this);
    if (onNameConfirmed)
        onNameConfirmed (name);
    if (self != nullptr)
        endDialog (*this, 1);
}

void CSaveStrategy::paint (juce::Graphics& g)   { g.fillAll (juce::Colours::white); }

void CSaveStrategy::resized()
{
    nameLabel.setBounds (20, 28, textWidth (nameLabel.getFont(), nameLabel.getText()), 23);
    const int left = nameLabel.getRight() + 16;
    nameEditor.setBounds (left, 24, getWidth() - left - 20, 32);
    hintLabel.setBounds (left, nameEditor.getBottom() + 10, getWidth() - left, 23);
    okButton.setBounds (getWidth() - 80, getHeight() - 38, 64, 28);
    // The buttons are 64 wide, so a shift of 72 leaves 8 between them: at a width of 400 they
    // start at 320 and 248.
    cancelButton.setBounds (okButton.getBounds().translated (-72, 0));
}

void showSaveStrategyDialog (std::function<void (const juce::String& name)> confirmed)
{
    CSaveStrategy content;
    // The callback is in place before the dialog runs. content is declared before dialog, so it is
    // destroyed after the dialog that holds a pointer to it; both live on the stack while
    // runModal() blocks.
    content.onNameConfirmed = std::move (confirmed);
    CQNCommonDialog dialog (juce::String (L"保存策略"), &content);
    dialog.setSize (400, 190);
    dialog.runModal();
}
