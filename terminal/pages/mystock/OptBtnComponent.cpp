/*
 * Makes one white button for each item and hands the item's type to onPress when it is clicked.
 * Items and buttons share their indexes, which is how setEnabled and isEnabled get from a type to
 * its button; items is const, so the two stay in step.
 */
#include "pages/mystock/OptBtnComponent.h"

#include "pages/mystock/DialogButtons.h"
#include "widgets/looks/Fonts.h"

OptBtnComponent::OptBtnComponent (Items shown) : items (std::move (shown))
{
    for (auto& [text, type] : items)
    {
        auto* button = buttons.add (new CHvButton (text));
        makeWhiteButton (*button, 18.0f);
        button->setMouseCursor (juce::MouseCursor::PointingHandCursor);
        button->onClick = [this, what = type]
        {
            if (const auto press = onPress)
                press (what);
        };
        addAndMakeVisible (button);
    }
}

void OptBtnComponent::setEnabled (std::initializer_list<eOptType> types, bool enabled)
{
    for (size_t i = 0; i < items.size(); ++i)
        if (std::find (types.begin(), types.end(), items[i].second) != types.end())
            buttons[int (i)]->setEnabled (enabled);
}

void OptBtnComponent::setAllEnabled (bool enabled)
{
    for (auto* button : buttons)
        button->setEnabled (enabled);
}

// A type without a button in this row counts as disabled.
bool OptBtnComponent::isEnabled (eOptType type) const
{
    for (size_t i = 0; i < items.size(); ++i)
        if (items[i].second == type)
            return buttons[int (i)]->isEnabled();
    return false;
}

void OptBtnComponent::resized()
{
    constexpr int height = 28, inLine = 4;
    const auto widthOf = [this] (int i, int margin) { return textWidth (buttons[i]->getFont(), buttons[i]->getButtonText()) + margin; };
    int x = 0;
    for (int i = 0; i < juce::jmin (inLine, buttons.size()); ++i)
    {
        buttons[i]->setBounds (x, 0, widthOf (i, 28), height);
        x = buttons[i]->getRight() + 5;
    }
    x = getWidth() - 20;
    // Items after the first four are placed from the right edge inwards, last one first, so they
    // still read in order: of six, item 5 ends 20 before the edge and item 4 ends 5 before item 5.
    for (int i = buttons.size(); --i >= inLine;)
    {
        buttons[i]->setBounds (x - widthOf (i, 78), 0, widthOf (i, 78), height);
        x = buttons[i]->getX() - 5;
    }
}
