/*
 * Builds a bar of SubHvButtons from a list of entries and reports clicks on them by index. The
 * click handler sets no on-state itself; that is done by select, from the names it is given. Each
 * button gets its own copy of the chart tab colours, and the bar paints thin lines beside the
 * buttons.
 */
#include "widgets/buttons/subTabBarComponent.h"

#include "widgets/buttons/SubHvButton.h"

void subTabBarComponent::setButtons (std::vector<TabItem> entries)
{
    items = std::move (entries);
    buildTabs ({});
}

void subTabBarComponent::select (const juce::StringArray& names)
{
    // Names are matched with component IDs. No notification is sent, since showing a state must
    // not count as a click.
    for (auto* tab : tabs)
        tab->setToggleState (names.contains (tab->getComponentID()), juce::dontSendNotification);
    repaint();
}

CHvButton* subTabBarComponent::createTabButton (const juce::String& text)
{
    auto* tab = new SubHvButton (text);
    tab->setFont (normalFont);
    tab->setWantsKeyboardFocus (false);
    tab->addListener (this);
    colourTab (*tab);
    return tab;
}

void subTabBarComponent::colourTab (CHvButton& tab) const
{
    static constexpr std::pair<int, int> own[] = {
        { colours::buttonBackground, colours::chartTabButtonBackground }, { colours::buttonBackgroundOver, colours::chartTabButtonBackgroundOver },
        { colours::buttonBackgroundOn, colours::chartTabButtonBackgroundOn }, { colours::buttonText, colours::chartTabButtonText },
        { colours::buttonTextOver, colours::chartTabButtonTextOver }, { colours::buttonTextOn, colours::chartTabButtonTextOn },
        { colours::buttonOutline, colours::chartTabButton }, { colours::buttonOutlineOver, colours::chartTabButton } };
    // This stores the present colours in the tab, so after a change of look they must be copied
    // again.
    for (const auto& [id, source] : own)
        tab.setColour (id, getLookAndFeel().findColour (source));
}

void subTabBarComponent::buttonClicked (juce::Button* button)
{
    const int index = tabs.indexOf (dynamic_cast<CHvButton*> (button));
    if (index < 0)
        CTabBarComponent::buttonClicked (button);               // an arrow
    else
        notifySelected (index);
}

void subTabBarComponent::paint (juce::Graphics& g)
{
    g.setColour (findColour (colours::chartTabLine));
    // getRight() is the first column past a tab, so the tab doesn't cover its line. Tabs at a
    // negative x get none.
    for (auto* tab : tabs)
        if (tab->getX() >= 0)
            g.fillRect (tab->getRight(), 4, 1, getHeight() - 8);
}
