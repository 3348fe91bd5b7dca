/*
 * Builds three variants of the base tab strip from a list of items. One measures its tabs and
 * swaps in short texts when they overflow, one pairs tabs with arrow buttons, and one spreads tabs
 * over several radio groups. In each, the items are filled before buildTabs() runs, because tabs
 * and items are matched by index from then on. Buttons and arrows find each other through the
 * component ID, and clicks end in a call to the listener.
 */
#include "widgets/buttons/CTabBarVariants.h"

#include "widgets/MarketFacts.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

//======================================================================================================================
CTabBarWithBorderLine::CTabBarWithBorderLine (TabBarListener* l, std::vector<TabItem> list) : CTabBarComponent (l)
{
    setWantsKeyboardFocus (false);
    if (! list.empty())
    {
        // The list is kept from the base constructor, where a virtual call would not yet reach
        // createTabButton() and colourTab() of this class. The id is read from the member because
        // the list has been moved from.
        items = std::move (list);
        buildTabs (items.front().id);
    }
}

void CTabBarWithBorderLine::colourTab (CHvButton& tab) const
{
    static constexpr std::pair<int, juce::uint32> own[] = {
        { colours::buttonTextOn,         palette::blue }, { colours::buttonTextOver,     palette::blue },
        { colours::buttonText,              0xffabaeb0 }, { colours::buttonOutline,         0xff000000 },
        { colours::buttonOutlineOver,       0xff282828 }, { colours::buttonBackground,      0xff000000 },
        { colours::buttonBackgroundOver,    0xff000000 }, { colours::buttonBackgroundOn,    0xff000000 } };
    for (const auto& [id, value] : own)
        tab.setColour (id, juce::Colour (value));
}

CHvButton* CTabBarWithBorderLine::createTabButton (const juce::String& text)
{
    auto* tab = CTabBarComponent::createTabButton (text);
    tab->setBorderThickness (0.5f);
    return tab;
}

void CTabBarWithBorderLine::paint (juce::Graphics& g)
{
    // Shows through wherever no tab lies: the pixel between two tabs and the one left free at the
    // bottom are the border lines.
    g.fillAll (juce::Colour (0xff282828));
}

void CTabBarWithBorderLine::resized()
{
    const auto area = getLocalBounds().withTrimmedBottom (1);
    // Lays the tabs out from the left and returns what remains. The left edge may run past the
    // right one, which is how the caller detects an overflow.
    const auto place = [&]
    {
        auto r = area;
        for (auto* tab : tabs)
        {
            tab->changeWidthToFitText (34);
            const int width = tab->getIdealWidth();
            tab->setBounds (r.withWidth (width));           // a tab too wide is cut, never squeezed
            r.setLeft (r.getX() + width + 1);
        }
        return r;
    };

    // Full texts come back before measuring, or a bar that was once short would be measured by its
    // short texts. A tab that was deleted or renamed in the meantime is left alone. The exchange
    // empties the member, so the second pass can fill it afresh.
    for (auto& [tab, full, shown] : std::exchange (shortened, {}))
        if (tab != nullptr && tab->getButtonText() == shown)
            tab->setButtonText (full);
    shortMode = false;
    auto rest = place();
    // The gap after the last tab counts too. With a right edge of 150, two tabs of 100 move the
    // left edge to 101 and then 202, so the short texts are used.
    if (rest.getX() >= area.getRight() && ! tabs.isEmpty())
    {
        shortMode = true;
        // Tabs beyond the end of the short texts keep their full ones.
        for (int i = 0; i < juce::jmin (tabs.size(), int (shortTexts.size())); ++i)
        {
            shortened.push_back ({ tabs[i], tabs[i]->getButtonText(), shortTexts[size_t (i)] });
            tabs[i]->setButtonText (shortTexts[size_t (i)]);
        }
        rest = place();
    }
    // The separator fills the rest of the row and has no width when the tabs run past the edge.
    separator.setBounds (rest.withRight (juce::jmax (rest.getX(), area.getRight())));
    separator.setVisible (true);
    filler.setVisible (false);
}

//======================================================================================================================
CTabBarButtonWithPopupMenu::CTabBarButtonWithPopupMenu (TabBarListener* l) : CTabBarComponent (l)
{
    tabKind = 0;
    normalFont = selectedFont = makeYaHeiFont (18.0f);
    followGroups ([this] (int kind, const juce::String& name, const juce::String& text, int)
    {
        enum { created, deleted, changed };
        // A deleted group is compared by its name. For the other two kinds the text is compared
        // and the name replaces it: with "A" selected, a change with text "A" and name "B" renames
        // the tab to "B".
        if (kind == deleted && name == getCurrentTabName())
            renameCurrentTab (juce::String (L"默认"));
        else if ((kind == created || kind == changed) && text == getCurrentTabName())
            renameCurrentTab (name);
    });
}

CTabBarButtonWithPopupMenu::~CTabBarButtonWithPopupMenu()
{
    marketFacts.forgetMyStocks (groupWatch);
}

void CTabBarButtonWithPopupMenu::followGroups (std::function<void (int, const juce::String&, const juce::String&, int)> follow)
{
    // Ends the previous watch first, so that the bar holds one at a time and the destructor has a
    // single one to end.
    marketFacts.forgetMyStocks (groupWatch);
    // The callback holds a SafePointer because `follow` may use the bar itself, as the
    // constructor's lambda does; once the bar is gone, the call is dropped.
    groupWatch = marketFacts.watchMyStocks ([bar = SafePointer<CTabBarButtonWithPopupMenu> (this), follow] (int kind, auto& name, auto& text, int extra)
    {
        if (bar != nullptr)
            follow (kind, name, text, extra);
    });
}

static std::vector<TabItem> readItems (const juce::var& page)
{
    // Without an array under "item" the result is empty. Missing keys become an empty string,
    // false or 0, and group 0 means no radio group.
    std::vector<TabItem> items;
    if (const auto* list = page["item"].getArray())
        for (const auto& item : *list)
            items.push_back ({ item["id"].toString(), item["text"].toString(), item["icon"], item["groupid"] });
    return items;
}

void CTabBarButtonWithPopupMenu::setPageProperties (const juce::var& page)
{
    items = readItems (page);
    // Has to be set before buildTabs(), which reads it for the arrows.
    position = page["position"];
    buildTabs (page["current"].toString());
}

void CTabBarButtonWithPopupMenu::buildTabs (const juce::String& selectedId)
{
    arrows.clear();
    CTabBarComponent::buildTabs (selectedId);
    for (int i = 0; i < tabs.size(); ++i)
    {
        if (! items[size_t (i)].hasArrow)
            continue;
        auto* arrow = arrows.add (new CArrowButton (items[size_t (i)].text, position == 2 ? 0.75f : 0.25f));
        // The arrow carries the id of its item; layout, colours and clicks all find the tab by it.
        arrow->setComponentID (items[size_t (i)].id);
        arrow->setWantsKeyboardFocus (false);
        arrow->addListener (this);
        addAndMakeVisible (arrow);
    }
    colourArrows();
    // The new arrows have no bounds until this runs.
    resized();
}

void CTabBarButtonWithPopupMenu::resized()
{
    int x = 0;
    for (auto* tab : tabs)
    {
        // Each tab gets 35 pixels beyond its text, with or without an arrow, and an arrow covers
        // the last 20. A text 40 wide makes a tab of 75 with its arrow from 55 to 75.
        const int width = textWidth (tab->getFont(), tab->getButtonText()) + 35;
        tab->setBounds (x, 0, width, tabHeight);
        x += width;
        for (auto* arrow : arrows)
            if (arrow->getComponentID() == tab->getComponentID())
                arrow->setBounds (x - 20, 0, 20, tabHeight);
    }
    filler.setBounds (getLocalBounds().withLeft (juce::jmin (x, getWidth())).withTrimmedBottom (1));
}

void CTabBarButtonWithPopupMenu::colourArrows()
{
    // Stores the result as the arrow's own colour, so it must run again whenever the selection or
    // the look changes.
    for (auto* arrow : arrows)
        arrow->setColour (colours::menuTabArrowOwn,
                          findColour (arrow->getComponentID() == getCurrentTabId() ? colours::menuTabArrowOn : colours::menuTabArrow));
}

void CTabBarButtonWithPopupMenu::lookAndFeelChanged()
{
    CTabBarComponent::lookAndFeelChanged();
    colourArrows();
}

void CTabBarButtonWithPopupMenu::notifySelected (int index)
{
    // The arrows are coloured before the listener is told, and the bar is not touched after that
    // call. The 0 marks a click on the tab itself; an arrow sends 1.
    colourArrows();
    if (listener != nullptr)
        listener->tabItemClicked (this, index, 0, tabs[index]->getButtonText());
}

void CTabBarButtonWithPopupMenu::buttonClicked (juce::Button* button)
{
    if (arrows.contains (dynamic_cast<CArrowButton*> (button)))
    {
        for (int i = 0; i < tabs.size(); ++i)
        {
            if (tabs[i]->getComponentID() != button->getComponentID())
                continue;
            // The listener may delete the bar during the call. If the bar is still there, it is
            // laid out again, since a tab's text and so its width may have changed. The loop must
            // end here because the tabs may be different ones by now.
            const SafePointer<CTabBarButtonWithPopupMenu> alive (this);
            if (listener != nullptr)
                listener->tabItemClicked (this, i, 1, tabs[i]->getButtonText());
            if (alive != nullptr)
                resized();
            return;
        }
        return;
    }
    CTabBarComponent::buttonClicked (button);
}

//======================================================================================================================
CGroupTabBarComponent::CGroupTabBarComponent (TabBarListener* l) : CTabBarComponent (l)
{
    normalFont = selectedFont = makeYaHeiFont (18.0f);
}

void CGroupTabBarComponent::setPageProperties (const juce::var& page)
{
    items = readItems (page);
    position = page["position"];
    buildTabs (page["current"].toString());
}

void CGroupTabBarComponent::buildTabs (const juce::String& selectedId)
{
    clearTabs();
    for (const auto& item : items)
    {
        auto* tab = addTabButton (createTabButton (item.text));
        tab->setRadioGroupId (item.group, juce::dontSendNotification);
        // Only tabs with the selected id start switched on, so other groups begin with none
        // selected.
        tab->setToggleState (item.id == selectedId, juce::dontSendNotification);
    }
    resized();
}

void CGroupTabBarComponent::buttonClicked (juce::Button* button)
{
    const int index = tabs.indexOf (dynamic_cast<CHvButton*> (button));
    if (index < 0)
        return CTabBarComponent::buttonClicked (button);
    // A tab that is already on reports nothing, and without a listener a click changes nothing.
    if (button->getToggleState() || listener == nullptr)
        return;
    // A tab in no group is not switched on here, so it can report click after click.
    if (button->getRadioGroupId() != 0)
        showSelected (index);
    listener->tabChanged (this, items[size_t (index)].id, index, button->getButtonText());
}
