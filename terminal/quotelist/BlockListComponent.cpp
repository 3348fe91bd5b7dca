#include "quotelist/BlockListComponent.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

namespace {

const juce::Colour grey (0xff555555), blue (palette::blue);
constexpr int firstColumn = 50, columnWidth = 140, buttonHeight = 20, lineHeight = 28, buttonsInALine = 4, rowGap = 10;

}

std::shared_ptr<CHvButton> makeSectorButton (const juce::String& text, float fontHeight)
{
    auto button = std::make_shared<CHvButton> (text);
    button->setColour (juce::TextButton::textColourOnId, blue);
    button->setColour (colours::buttonText, grey);
    button->setColour (colours::buttonTextOver, blue);
    button->setColour (colours::buttonTextOn, blue);
    for (int background : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
        button->setColour (background, juce::Colours::transparentBlack);
    button->setFont (makeYaHeiFont (fontHeight));
    button->setJustification (juce::Justification::centredLeft);
    return button;
}

//==============================================================================

BlockRowComponent::BlockRowComponent (const juce::String& letter, const std::vector<stBlockItem>& items)
{
    title.setText (letter, juce::dontSendNotification);
    title.setFont (makeYaHeiFont (17));
    title.setColour (juce::Label::textColourId, grey);
    addAndMakeVisible (title);

    for (auto& item : items)
    {
        auto button = makeSectorButton (item.name, 17);
        button->setComponentID (item.code);
        button->onClick = [this, item]
        {
            if (onClick)
                onClick (item.name, item.code);
        };
        addAndMakeVisible (*button);
        buttons.push_back (button);
    }
}

int BlockRowComponent::layoutHeight()
{
    resized();
    return height;
}

void BlockRowComponent::resized()
{
    title.setBounds (0, 0, 30, buttonHeight);
    const auto lines = std::max (1, (int (buttons.size()) + buttonsInALine - 1) / buttonsInALine);
    for (int i = 0; i < int (buttons.size()); ++i)
        buttons[size_t (i)]->setBounds (firstColumn + i % buttonsInALine * columnWidth, i / buttonsInALine * lineHeight,
                                        columnWidth, buttonHeight);
    height = lines * lineHeight;
}

void BlockRowComponent::select (const juce::String& name)
{
    for (auto& button : buttons)
        if (button->getButtonText() == name)
            return button->setColour (colours::buttonText, blue);
}

void BlockRowComponent::clearHighlights()
{
    for (auto& button : buttons)
        button->setColour (colours::buttonText, grey);
}

//==============================================================================

BlockListComponent::BlockListComponent (const juce::String&, const juce::String&, PageState)
    : BaseComponent ("BlockListComponent", {})
{
}

void BlockListComponent::setData (const std::map<juce::String, std::vector<stBlockItem>>& groups)
{
    for (auto& [letter, items] : groups)
    {
        auto row = std::make_shared<BlockRowComponent> (letter, items);
        row->onClick = [this] (auto& name, auto& code)
        {
            if (onClick)
                onClick (name, code);
        };
        addAndMakeVisible (*row);
        rows.push_back (row);
    }
}

int BlockListComponent::selectItem (const juce::String& letter, const juce::String& name)
{
    for (auto& row : rows)
    {
        row->clearHighlights();
        if (row->getTitle() == letter)
            row->select (name);
    }
    return rowPosition (letter);
}

void BlockListComponent::selectItems (const std::vector<juce::String>& names)
{
    for (auto& row : rows)
    {
        row->clearHighlights();
        for (auto& name : names)
            row->select (name);
    }
}

int BlockListComponent::rowPosition (const juce::String& letter) const
{
    int y = 0;
    for (auto& row : rows)
        if (row->getTitle() == letter)
            y = row->getY();
    return y;
}

void BlockListComponent::resized()
{
    int y = 0;
    for (auto& row : rows)
    {
        const auto height = row->layoutHeight();
        row->setBounds (0, y, getWidth(), height);
        y += height + rowGap;
    }
    if (std::exchange (contentHeight, y) != y && callbackA)
        callbackA();
}
