/*
 * Keeps a row of buttons behind the page's own tabs, one for each named group except the default
 * one. matchGroups builds them from the store, and groupsChanged calls it again when groups come,
 * go, move or change their name. A click on one passes through buttonClicked and chooseGroup:
 * toggle marks the button, resized lays out the row again, and tell informs the page.
 * showCurrentGroup does the same without telling. The choice is kept in the buttons' toggle
 * states, the scroll position in firstShown and showsCurrent, which resized reads.
 */
#include "pages/mystock/CMyStockTabBarComponent.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/Messages.h"
#include "pages/mystock/CRenameMyStockBlock.h"
#include "settings/Constants.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/Fonts.h"

static juce::Font groupFont (bool isCurrent)
{
    return makeYaHeiFont (18.0f, isCurrent ? juce::Font::bold : juce::Font::plain);
}

int CMyStockBlockBtn::getIdealWidth()
{
    return textWidth (font, getButtonText()) + 25;
}

void CMyStockBlockBtn::mouseUp (const juce::MouseEvent& event)
{
    if (! event.mods.isRightButtonDown())
        return CHvButton::mouseUp (event);
    // Called through a copy: deleting the button during the call would otherwise destroy the
    // function that is still running.
    if (const auto popup = onPopup)
        popup (getButtonText());                 // may delete this button
}

//==============================================================================
CMyStockTabBarComponent::CMyStockTabBarComponent (TabBarListener* page) : CTabBarButtonWithPopupMenu (page)
{
    for (auto& [button, picture, help] : { std::tuple { &newGroupButton, pictures::mystockNewGroup, L"新建分组" }, std::tuple { &editGroupsButton, pictures::mystockEditGroup, L"管理分组" } })
    {
        ImageSetMgr::setButtonImages (button, picture);
        button->setTooltip (help);
        button->setWantsKeyboardFocus (false);
        button->addListener (this);
        addAndMakeVisible (button);
    }
    followGroups ([this] (int change, const juce::String& name, const juce::String& oldName, int) { groupsChanged (change, name, oldName); });
    matchGroups();
}

void CMyStockTabBarComponent::lookAndFeelChanged()
{
    CTabBarButtonWithPopupMenu::lookAndFeelChanged();
    for (auto* button : groupButtons)
        colourTab (*button);
    ImageSetMgr::setButtonImages (&newGroupButton, pictures::mystockNewGroup);
    ImageSetMgr::setButtonImages (&editGroupsButton, pictures::mystockEditGroup);
}

//==============================================================================
// in step with the groups

void CMyStockTabBarComponent::matchGroups()
{
    // Buttons pass from the old array to the new one by their text, so a group that still exists
    // keeps its toggle state, font and component name. Those left in before have lost their group
    // and are deleted when it goes out of scope, after resized, which looks only at groupButtons.
    juce::OwnedArray<CMyStockBlockBtn> before;
    before.swapWith (groupButtons);
    for (auto& group : my_stock_interface_mgr::getInstance()->getGroups())
    {
        if (group.name == defaultGroupName() || group.name.isEmpty())
            continue;

        CMyStockBlockBtn* button = nullptr;
        for (int i = before.size(); --i >= 0 && button == nullptr;)
            if (before[i]->getButtonText() == group.name)
                button = before.removeAndReturn (i);
        if (button == nullptr)
        {
            button = new CMyStockBlockBtn (group.name);
            button->setName (juce::Uuid().toString());          // for the way back: it may get another text, and another group this one
            button->setFont (groupFont (false));
            button->setWantsKeyboardFocus (false);
            button->setRadioGroupId (61, juce::dontSendNotification);
            button->addListener (this);
            button->onPopup = [this] (const juce::String& name) { popupRequested (juce::String (name)); };
            colourTab (*button);
            addAndMakeVisible (button);
        }
        groupButtons.add (button);
    }
    resized();
}

void CMyStockTabBarComponent::groupsChanged (int change, const juce::String& name, const juce::String& oldName)
{
    using Store = MyStockInterFaceBase;
    // Has to come before matchGroups, which finds buttons by their text. When "A" becomes "B", the
    // same button is then found under "B" and stays on. Otherwise it would be deleted, its
    // successor would be off, and the bar would fall back to the default group.
    if (change == Store::groupChanged && name != oldName)
        for (auto* button : groupButtons)
            if (button->getButtonText() == oldName)
                button->setButtonText (name);

    if (change == Store::groupAdded || change == Store::groupDeleted || change == Store::groupChanged || change == Store::orderChanged)
    {
        matchGroups();
        if (getToggledText().isEmpty())          // its group is gone: the list shows the first one
            showCurrentGroup (defaultGroupName());
    }
}

void CMyStockTabBarComponent::reloadGroupButtons()
{
    matchGroups();
    if (tabs.size() > 0)
        clickTab (tabs.size() - 1);
}

juce::StringArray CMyStockTabBarComponent::getGroupNames() const
{
    juce::StringArray names;
    for (auto* button : groupButtons)
        names.add (button->getButtonText());
    return names;
}

CHvButton* CMyStockTabBarComponent::findButton (const juce::String& text) const
{
    for (auto* tab : tabs)
        if (tab->getButtonText() == text)
            return tab;
    for (auto* button : groupButtons)
        if (button->getButtonText() == text)
            return button;
    return nullptr;
}

CHvButton* CMyStockTabBarComponent::getCurrentButton() const
{
    for (auto* button : groupButtons)
        if (button->getToggleState())
            return button;
    return CTabBarButtonWithPopupMenu::getCurrentButton();
}

juce::String CMyStockTabBarComponent::getToggledText() const
{
    const auto* current = getCurrentButton();
    return current != nullptr ? current->getButtonText() : juce::String();
}

// Silent: no listener hears of it, and null turns everything off. Callers run resized afterwards,
// since bold text changes a button's ideal width and the buttons at the end depend on the first
// tab's state.
void CMyStockTabBarComponent::toggle (CHvButton* current)
{
    for (auto* tab : tabs)
    {
        tab->setToggleState (tab == current, juce::dontSendNotification);
        tab->setFont (groupFont (false));
    }
    for (auto* button : groupButtons)
    {
        button->setToggleState (button == current, juce::dontSendNotification);
        button->setFont (groupFont (button == current));
        button->repaint();
    }
}

// A name without a button, such as the default group's, marks the last tab. Setting showsCurrent
// lets resized scroll to the group again, even after the user has scrolled away from it.
void CMyStockTabBarComponent::showCurrentGroup (const juce::String& name)
{
    CHvButton* current = tabs.getLast();         // stands for the first group
    for (auto* button : groupButtons)
        if (button->getButtonText() == name)
            current = button;
    toggle (current);
    showsCurrent = true;
    resized();
}

//==============================================================================
// clicks

void CMyStockTabBarComponent::tell (int index, int kind, const juce::String& text)
{
    if (listener != nullptr)
        listener->tabItemClicked (this, index, kind, text);
}

void CMyStockTabBarComponent::notifySelected (int index)
{
    toggle (tabs[index]);
    resized();
    CTabBarButtonWithPopupMenu::notifySelected (index);
}

void CMyStockTabBarComponent::buttonClicked (juce::Button* button)
{
    if (button == &leftArrow || button == &rightArrow)
    {
        // Otherwise resized would scroll straight back to the current group. Only showCurrentGroup
        // sets it again. The step below stops at 0; resized holds the upper end.
        showsCurrent = false;
        firstShown = juce::jmax (0, firstShown + (button == &leftArrow ? -1 : 1));
        resized();
    }
    else if (button == &newGroupButton || button == &editGroupsButton)
    {
        if (CUserMgr::getInstance()->isVisitor())
            postOpenLoginDialog (L"自选股");
        else
            tell (button == &newGroupButton ? newGroup : editGroups, dialogWanted, {});
    }
    else if (auto* group = dynamic_cast<CMyStockBlockBtn*> (button))
    {
        remember();
        chooseGroup (*group);
    }
    else
        CTabBarButtonWithPopupMenu::buttonClicked (button);
}

void CMyStockTabBarComponent::chooseGroup (CMyStockBlockBtn& group)
{
    toggle (&group);
    resized();
    // Every group reports the same index: with 2 tabs, which have 0 and 1, it is 3. Only the text
    // tells which group was chosen.
    tell (tabs.size() + 1, groupChosen, group.getButtonText());
}

// Compares the component name, the Uuid given in matchGroups, not the text: a group renamed in the
// meantime is still found. Unlike a click, this way does not call remember().
bool CMyStockTabBarComponent::selectAgain (const juce::String& name)
{
    for (auto* group : groupButtons)
        if (group->getName() == name)
            return chooseGroup (*group), true;
    return CTabBarButtonWithPopupMenu::selectAgain (name);
}

void CMyStockTabBarComponent::popupRequested (const juce::String& group)
{
    if (group == defaultGroupName())
        return;
    juce::PopupMenu menu;
    menu.addItem (1, L"删除");
    menu.addItem (2, L"板块改名");
    const auto below = juce::PopupMenu::Options().withTargetComponent (findButton (group));      // not with "删除" under the mouse
    // The answer comes later, when the bar may be gone: hence the SafePointer, and the group's
    // name held by value. A menu closed without a choice answers 0, which does nothing.
    menu.showMenuAsync (below, [bar = SafePointer<CMyStockTabBarComponent> (this), group] (int chosen)
    {
        if (bar != nullptr && chosen == 1)
            bar->deleteGroup (group);
        if (bar != nullptr && chosen == 2)
            bar->renameGroup (group);
    });
}

void CMyStockTabBarComponent::deleteGroup (const juce::String& group)
{
    if (showMessageBox (L"提示", L"确定要删除所选的自选股板块？\n" + group, CQNMessageBox::ok | CQNMessageBox::cancel, 300) == 1)
        my_stock_interface_mgr::getInstance()->deleteGroup (group);
}

void CMyStockTabBarComponent::renameGroup (const juce::String& group)
{
    // The group's own name does not count as taken, so OK on an unchanged name closes the dialog,
    // and the test below then leaves the store alone.
    const auto isTaken = [bar = SafePointer<CMyStockTabBarComponent> (this), group] (const juce::String& name)
    { return bar != nullptr && name != group && bar->getGroupNames().contains (name); };
    if (const auto name = askForGroupName (L"板块改名", group, isTaken); name && *name != group)
        renameGroupWithMessage (group, *name);
}

//==============================================================================
void CMyStockTabBarComponent::resized()
{
    CTabBarButtonWithPopupMenu::resized();
    auto area = getLocalBounds().withHeight (tabHeight);
    if (tabs.size() > 0)
        area.setLeft (juce::jmin (tabs.getLast()->getRight(), getWidth()));
    for (auto* button : { &editGroupsButton, &newGroupButton })
    {
        button->setVisible (tabs.size() < 2 || ! tabs.getFirst()->getToggleState());     // the stocks browsed last are no group
        // Each takes its strip even while hidden, so the groups do not shift when the first tab is
        // chosen or left.
        button->setBounds (area.removeFromRight (tabHeight).withSizeKeepingCentre (16, 16));
    }

    int wanted = 0;
    for (auto* button : groupButtons)
        wanted += button->getIdealWidth();
    const auto overflow = wanted > area.getWidth();
    for (juce::Component* part : std::initializer_list<juce::Component*> { &leftArrow, &separator, &rightArrow })
        part->setVisible (overflow);
    if (overflow)
    {
        rightArrow.setBounds (area.removeFromRight (tabHeight));
        separator.setBounds (area.removeFromRight (1));
        leftArrow.setBounds (area.removeFromRight (tabHeight));
    }

    // The first group with which there is room up to this one; a bar without a width has none, and stays where it was.
    const auto firstBefore = [&] (int last)
    {
        int first = last + 1;
        // Walks back from last as long as the groups fit. With room for 200 and five groups of 80,
        // last = 4 leaves 120, then 40; group 2 would make it -40, so the answer is 3. For last =
        // -1 it is 0.
        for (int room = area.getWidth(); first > 0 && (room -= groupButtons[first - 1]->getIdealWidth()) >= 0;)
            --first;
        return first;
    };
    firstShown = juce::jmin (firstShown, firstBefore (groupButtons.size() - 1));     // no room stays free behind the last
    const int current = groupButtons.indexOf (dynamic_cast<CMyStockBlockBtn*> (getCurrentButton()));
    // While a tab is on, current is -1 and nothing scrolls. Otherwise firstShown moves no further
    // than it must: with first 3 and current 4, a 0 becomes 3; with first 0 and current 1, a 3
    // becomes 1. A group wider than the room gives first = current + 1 and is left.
    if (const int first = firstBefore (current); showsCurrent && first <= current)
        firstShown = juce::jlimit (first, current, firstShown);

    // Turns false at the first group that does not fit and stays false, or a narrower one behind
    // it would slip into the gap. Groups not shown are parked beyond the left edge, still with
    // their full width.
    bool allShown = true;
    for (int i = 0; i < groupButtons.size(); ++i)
    {
        auto* button = groupButtons[i];
        const auto width = button->getIdealWidth();
        allShown = allShown && (i < firstShown || width <= area.getWidth());
        if (i >= firstShown && allShown)
            button->setBounds (area.removeFromLeft (width));
        else
            button->setBounds (-1 - width, 0, width, tabHeight);
    }
    rightArrow.setEnabled (! allShown);
    leftArrow.setEnabled (firstShown > 0);
    filler.setBounds (getLocalBounds().withLeft (area.getX()).withTrimmedBottom (1));
}
