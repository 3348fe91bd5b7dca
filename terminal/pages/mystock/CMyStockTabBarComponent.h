#pragma once

// The tab bar of the page of the user's stocks: the page's own tabs, then one button for each of his groups, and at the
// end a new group and the settings of all. A right click on a group renames or deletes it. Message thread.

#include "frame/PageServices.h"
#include "widgets/buttons/CTabBarVariants.h"

class CMyStockBlockBtn final : public CHvButton
{
public:
    using CHvButton::CHvButton;

    std::function<void (const juce::String& group)> onPopup;
    int getIdealWidth() override;
    void mouseUp (const juce::MouseEvent&) override;
};

class CMyStockTabBarComponent final : public CTabBarButtonWithPopupMenu, public MyStockTabBar
{
public:
    explicit CMyStockTabBarComponent (TabBarListener*);

    // The list beside the bar tells which group it shows; nobody hears of it.
    void showCurrentGroup (const juce::String& name);
    juce::StringArray getGroupNames() const;
    juce::String getToggledText() const;
    CHvButton* findButton (const juce::String& text) const;
    void popupRequested (const juce::String& group);

    void reloadGroupButtons() override;
    void resized() override;
    void lookAndFeelChanged() override;
    void buttonClicked (juce::Button*) override;

private:
    enum TabKind { groupChosen = 101, dialogWanted = 102 };                 // what the page is told
    enum DialogIndex { newGroup = 102, editGroups = 103 };

    void notifySelected (int index) override;
    CHvButton* getCurrentButton() const override;
    bool selectAgain (const juce::String& name) override;
    void chooseGroup (CMyStockBlockBtn&);
    void groupsChanged (int change, const juce::String& name, const juce::String& oldName);
    void matchGroups();                          // buttons as the groups are now, in their order
    void toggle (CHvButton*);
    void deleteGroup (const juce::String&);
    void renameGroup (const juce::String&);
    void tell (int index, int kind, const juce::String& text);

    juce::ImageButton newGroupButton, editGroupsButton;
    juce::OwnedArray<CMyStockBlockBtn> groupButtons;
    int firstShown = 0;
    bool showsCurrent = true;                    // until the user scrolls away from it

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CMyStockTabBarComponent)
};
