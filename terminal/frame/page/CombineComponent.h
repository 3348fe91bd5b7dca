#pragma once

// A panel that shows one of several panels, chosen by a tab bar or by the kind of stock that the page follows. A tab's
// panel lives while it is shown. Created for the page type "CombineComponent"; message thread.

#include <map>

#include "frame/page/BaseComponent.h"

class CombineComponent : public BaseComponent
{
public:
    CombineComponent (const juce::String& componentName, const juce::String& secondName);
    ~CombineComponent() override;

    void showTab (int index, bool fullMyStockList);
    BaseComponent* getCurrentTab() const                        { return currentTab.get(); }

    void setPageProperties (const juce::var& archive) override;
    void handleMessage (const juce::Message&) override;
    bool onUserChanged() override;
    void refreshData() override;
    juce::String getCurrentCode() override;
    int getSizeMode() override;
    PageParams* getPageParams() override;
    juce::var getArchiveData() override;                        // the tab, and how its panel was left
    int getExtraHeight() override;

    void setVisible (bool) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    bool goBack() override                                      { return tabBar != nullptr && tabBar->goBack(); }

    void tabItemClicked (CTabBarComponent*, int index, int kind, const juce::String& text) override;
    void tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String& text) override;
    bool hasExtensionButton() override;

protected:
    // All of it but the first tab. False: the panels stand in "AssociateWithStock", and the first stock brings one.
    bool readTabs (const juce::var& archive);
    int indexOfTab (const char* contentName) const;             // the last of that name; none: 0
    void showGroup (const juce::String& groupName);             // tells the shown tab
    void postToSelf (const juce::String& text)                  { postMessage (new CallsMessage (text)); }

    int tabLeftOpen (int otherwise);                            // when the user was on this page before

    juce::var tabList;                                          // an array of tab objects
    std::unique_ptr<BaseComponent> currentTab;
    int currentIndex = 0;

private:
    void createTabPanel (const juce::String& tabName, const juce::var& tab, bool fullMyStockList);
    void followKindOf (const juce::String& code);
    void showAssociatedPanel (const juce::var& entry);
    void showGroupMenu (int index);
    void toggleMinimised();
    CombineComponent* getInnerContainer() const                 { return dynamic_cast<CombineComponent*> (currentTab.get()); }

    juce::var pageArchive;
    std::map<int, juce::var> associations;                      // by kind of stock: 0 others, 1 stock, 2 sector
    juce::String linkCode, groupName;
    juce::int64 linkTime = 0;
    int currentKind = -1;
    juce::var leftState;                                        // of the first tab's panel
};

// The same with the bar of the user's stock groups.
class CombineComponentEx final : public CombineComponent
{
public:
    using CombineComponent::CombineComponent;

    void setPageProperties (const juce::var& archive) override;
    bool onUserChanged() override;
    void tabItemClicked (CTabBarComponent*, int index, int kind, const juce::String& text) override;
};
