#include "frame/bars/menu/SecondMenuComponent.h"

#include "frame/bars/menu/MainMenuModel.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static const juce::Colour background (0xff1b1d21);

SecondMenuComponent::SecondMenuComponent() : backButton (L"返回", 1)
{
    addButton (backButton, pictures::goback);
    lookAndFeelChanged();
}

void SecondMenuComponent::addButton (SingleMenuButton& button, pictures::Id imageId)
{
    button.setIcon ({}, imageId);
    button.setWantsKeyboardFocus (false);
    button.addListener (this);
    addAndMakeVisible (button);
}

void SecondMenuComponent::setMenu (const juce::String& menuTitle)
{
    itemButtons.clear();
    const auto& item = MainMenuModel::getInstance()->findItem (menuTitle);
    setVisible (item.page.isEmpty() && ! item.children.empty());

    if (! isVisible())
        return;

    for (auto& child : item.children)
    {
        auto* button = itemButtons.add (new SingleMenuButton (child.title, 1));
        addButton (*button, child.picture);
        button->setCommandToTrigger (nullptr, itemButtons.size(), false);
        button->setRadioGroupId (66);
    }

    lookAndFeelChanged();
}

void SecondMenuComponent::selectItem (const juce::String& title, bool notify)
{
    SingleMenuButton* chosen = title.isEmpty() ? itemButtons.getFirst() : nullptr;

    if (title.isNotEmpty())
        for (auto* button : itemButtons)
            if (button->getButtonText() == title)
            {
                button->setToggleState (false, juce::dontSendNotification);
                chosen = button;
            }

    if (chosen == nullptr)
        return;

    // The page that opens may bring up another menu.
    juce::Component::SafePointer<SingleMenuButton> button (chosen);

    if (notify)
        open (chosen);

    if (button != nullptr)
        button->setToggleState (true, juce::dontSendNotification);
}

void SecondMenuComponent::showMenu (const juce::String& menuTitle, const juce::String& entryTitle, bool notify)
{
    setMenu (menuTitle);
    selectItem (entryTitle, notify);
    resized();
}

void SecondMenuComponent::buttonClicked (juce::Button* button)
{
    if (listener != nullptr)
        listener->userClicked();

    open (button);
}

void SecondMenuComponent::open (juce::Button* button)
{
    if (listener == nullptr)
        return;

    juce::Component::SafePointer<juce::Button> clicked (button);
    const auto title = button->getButtonText();

    if (listener->itemClicked (title) && title != backButton.getButtonText() && clicked != nullptr)
        for (auto* item : itemButtons)
            item->setToggleState (item == clicked, juce::dontSendNotification);
}

void SecondMenuComponent::lookAndFeelChanged()
{
    static const std::pair<int, juce::Colour> shades[] = {
        { 0x01000103, juce::Colour (0xff6f7680) }, { 0x0a000014, juce::Colour (palette::blue) }, { 0x0a000015, juce::Colour (palette::blue) },
        { 0x0a000010, background }, { 0x0a000011, background }, { 0x0a000012, background } };

    for (auto& [id, colour] : shades)
    {
        backButton.setColour (id, colour);

        for (auto* button : itemButtons)
            button->setColour (id, colour);
    }
}

void SecondMenuComponent::paint (juce::Graphics& g)
{
    g.fillAll (background);
}

void SecondMenuComponent::resized()
{
    auto area = getLocalBounds();
    auto place = [&area] (SingleMenuButton& button)
    {
        button.setBounds (area.removeFromLeft (textWidth (button.getFont(), button.getButtonText()) + 20));
        area.removeFromTop (1);
    };

    place (backButton);

    for (auto* button : itemButtons)
        if (button->isVisible())
            place (*button);
}
