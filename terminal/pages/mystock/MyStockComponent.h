#pragma once

// The live list of one of the user's stock groups, with the tabs of all groups above it; where the bar around it shows them
// already, it leaves them to that. In the user's own order until he sorts it, which he changes by dragging rows.
// Follows every change of the groups, wherever it is made. Message thread.

#include "quotelist/CAddStockComponent.h"
#include "quotelist/CQuotationViewWithResult.h"

class CMyStockTabBarComponent;

class MyStockComponent : public CQuotationViewWithResult,
                         private ns_common_component::CAddStockComponent::Listener
{
public:
    MyStockComponent (const juce::String& componentName, const juce::String& secondName, PageState callback = {});
    ~MyStockComponent() override;

    void showGroup (const juce::String& name);   // unknown: the first group
    juce::StringArray getHiddenGroupNames() const;

    juce::String getGroupName() override         { return groupName; }
    bool isMyStockList() override                { return true; }
    void openStock (const juce::String& code) override;
    void openBatchDialog() override;

    void setPageProperties (const juce::var&) override;
    juce::var getArchiveData() override;
    PageParams* getPageParams() override;
    bool onUserChanged() override;
    void refreshData() override;
    void handleMessage (const juce::Message&) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    bool keyPressed (const juce::KeyPress&) override;
    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    virtual bool showsGroupAtOnce() const        { return true; }

    int showContextMenu (const juce::String& code) override;
    void tableSortOrderChanged (CTableView*, int columnId, bool forwards) override;
    void tableRowDropped (CTableView*, int from, int to) override;
    void tableBackgroundClicked (const juce::MouseEvent&) override;

private:
    void groupsChanged (int change, const juce::String& name, const juce::String& oldName);
    void rebuildGroupTabs();
    void selectGroupTab();
    void showCodes (const Codes&);               // of another group
    void updateCodes (const Codes&);             // of the same one: place and selection stay
    void showOwnOrder();
    bool isInOwnOrder() const;
    Codes codesOfGroup() const;
    PageParams groupParams (const juce::String& code) const;
    CMyStockTabBarComponent* barAround() const;  // of the page, when it shows the groups

    bool hasHiddenGroups() const;
    void showGroupMenu();
    void openGroupSettings (bool startNewGroup);
    void addStockClicked (ns_common_component::CAddStockComponent*) override;

    juce::ImageButton moreButton, newGroupButton, editGroupsButton;
    ns_common_component::CAddStockComponent addPrompt;
    juce::String groupName;
    Codes shownCodes;                            // in the order of the group
    bool isLite = false, hasShown = false, buildingTabs = false;
    int groupListener = 0, userMonitor = 0;
};

// The same inside a tab container, which says what to show once it is there.
class MyStockComponentEx final : public MyStockComponent
{
public:
    using MyStockComponent::MyStockComponent;

private:
    bool showsGroupAtOnce() const override       { return false; }
};
