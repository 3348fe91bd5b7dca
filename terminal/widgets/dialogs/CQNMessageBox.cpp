/*
 * Shows a short text with up to two buttons in a modal dialog and returns the answer.
 * showMessageBox sizes the dialog by the height of the wrapped text, then blocks in runModal. A
 * click ends the dialog with 1 or 2, and runModal returns that number.
 */
#include "widgets/dialogs/CQNMessageBox.h"

#include "widgets/dialogs/CQNCommonDialog.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static juce::Font textFont()  { return makeYaHeiFont (19.0f); }
static constexpr int sideMargin = 20, buttonRow = 40;

CQNMessageBox::CQNMessageBox (const juce::String& message, int shown) : text (message), flags (shown)
{
    for (auto* button : { &okButton, &cancelButton })
    {
        button->setFont (makeYaHeiFont (16.0f));
        button->addListener (this);
        addChildComponent (button);
    }
    static constexpr std::pair<int, juce::uint32> quiet[] = {
        { colours::buttonBackground, 0x00000000 },  { colours::buttonBackgroundOver, 0x00000000 },
        { colours::buttonText, 0xff333333 },        { colours::buttonTextOver, palette::blue },
        { colours::buttonOutline, 0xffcccccc },     { colours::buttonOutlineOver, 0xffcccccc },
        { juce::TextButton::textColourOnId, palette::blue } };
    for (const auto& [id, value] : quiet)
        cancelButton.setColour (id, juce::Colour (value));
    okButton.setExplicitFocusOrder (1);                 // the button that Return presses, though it stands last
    okButton.setVisible ((flags & ok) != 0);
    cancelButton.setVisible ((flags & cancel) != 0);
    setSize (360, 200);
}

void CQNMessageBox::resized()
{
    // At 360 by 200 the right button stands at x = 280 and the left one at 280 - 72 = 208, which
    // leaves 8 pixels between them.
    const juce::Rectangle<int> place (getWidth() - 64 - 16, getHeight() - 28 - 10, 64, 28);
    okButton.setBounds (place);
    cancelButton.setBounds (place.translated (-8 - 64, 0));
}

void CQNMessageBox::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::white);
    drawWrappedText (g, text, textFont(), juce::Colour (0xff333333),
                     getLocalBounds().withTrimmedBottom (buttonRow).reduced (sideMargin, 0), juce::Justification::centredLeft);
}

void CQNMessageBox::buttonClicked (juce::Button* button)
{
    endDialog (*this, button == &okButton ? 1 : 2);
}

int showMessageBox (const juce::String& title, const juce::String& text, int flags, int width)
{
    static constexpr int frame = 1, titleAndGaps = 50, usualHeight = 190, mostHeight = 600;
    // The wrap width has to match the one in paint: for 300 it is 300 - 2 * 21 = 258. A text 57
    // high needs 50 + 57 + 40 = 147, which is then raised to 190.
    const int needed = titleAndGaps + wrappedTextHeight (text, textFont(), width - 2 * (sideMargin + frame)) + buttonRow;
    // Declared before the dialog, which does not own it, so that it outlives the dialog.
    CQNMessageBox box (text, flags);
    CQNCommonDialog dialog (title, &box);
    dialog.setWantsKeyboardFocus (false);
    dialog.centreAroundComponent (juce::TopLevelWindow::getActiveTopLevelWindow(), width, juce::jlimit (usualHeight, mostHeight, needed));
    return dialog.runModal();
}
