/*
 * Shows the names it is given as plain text buttons, two to a line, with the current one in blue,
 * and reports a click through onPick. setGroups rebuilds the buttons and places them;
 * layoutForWidth works out the height from the buttons there are, so it has to come after
 * setGroups.
 */
#include "pages/mystock/MyStockGroupMenuComponent.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int firstLine = 20, lineHeight = 34, columns[] = { 24, 174 }, buttonWidth = 130, buttonHeight = 18;

void MyStockGroupMenuComponent::setGroups (const juce::StringArray& names, const juce::String& current)
{
    buttons.clear();
    for (auto& name : names)
    {
        auto* button = buttons.add (new CHvButton (name));
        button->setFont (makeYaHeiFont (17.0f));
        button->setJustification (juce::Justification::centredLeft);
        for (auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
            button->setColour (id, juce::Colours::transparentBlack);
        button->setColour (colours::buttonText, juce::Colour (name == current ? palette::blue : 0xff555555));
        button->setColour (colours::buttonTextOver, juce::Colour (palette::blue));
        button->setColour (colours::buttonTextOn, juce::Colour (palette::blue));
        button->onClick = [this, name]
        {
            const auto group = name;             // the call closes the call-out, and this button with it
            // Copied for the same reason: onPick is a member of the component inside that
            // call-out.
            if (const auto pick = onPick)
                pick (group);
        };
        addAndMakeVisible (button);
    }
    resized();
}

int MyStockGroupMenuComponent::layoutForWidth (int)
{
    const auto lines = (buttons.size() + 1) / 2;
    // Five names make three lines: 20 + 2 * 34 + 18 + 20 = 126. Without names only the 20 at the
    // top remain.
    return lines == 0 ? firstLine : firstLine + (lines - 1) * lineHeight + buttonHeight + firstLine;
}

void MyStockGroupMenuComponent::resized()
{
    for (int i = 0; i < buttons.size(); ++i)
        buttons[i]->setBounds (columns[i % 2], firstLine + i / 2 * lineHeight, buttonWidth, buttonHeight);
}
