#pragma once

// Tab bars that look or choose otherwise. Message thread.

#include "widgets/buttons/CArrowButton.h"
#include "widgets/buttons/CTabBarComponent.h"

// Tabs between dark lines; where the bar is too narrow, all of them show their short texts.
class CTabBarWithBorderLine : public CTabBarComponent
{
public:
    explicit CTabBarWithBorderLine (TabBarListener*, std::vector<TabItem> = {});
    bool isShortMode() const                                        { return shortMode; }

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    void colourTab (CHvButton&) const override;
    CHvButton* createTabButton (const juce::String& text) override;

private:
    struct Shortened { SafePointer<CHvButton> tab; juce::String full, shown; };
    std::vector<Shortened> shortened;                               // what to bring back, unless the tab was renamed
    bool shortMode = false;
};

// Tabs that may carry an arrow for a menu; it tells TabBarListener::tabItemClicked. Page key "item": a list of objects
// with "id", "text" and "icon" (true: arrow). The selected tab follows the names of the user's stock groups.
class CTabBarButtonWithPopupMenu : public CTabBarComponent
{
public:
    explicit CTabBarButtonWithPopupMenu (TabBarListener*);
    ~CTabBarButtonWithPopupMenu() override;

    void setPageProperties (const juce::var&) override;
    void resized() override;
    void buttonClicked (juce::Button*) override;
    void lookAndFeelChanged() override;

protected:
    void buildTabs (const juce::String& selectedId) override;
    void notifySelected (int index) override;
    void followGroups (std::function<void (int kind, const juce::String& name, const juce::String& text, int extra)>);

private:
    void colourArrows();

    juce::OwnedArray<CArrowButton> arrows;
    int groupWatch = 0;
};

// Tabs of which each stands in a radio group of its own choosing ("groupid"), or in none.
class CGroupTabBarComponent : public CTabBarComponent
{
public:
    explicit CGroupTabBarComponent (TabBarListener*);
    void setPageProperties (const juce::var&) override;
    void buttonClicked (juce::Button*) override;

protected:
    void buildTabs (const juce::String& selectedId) override;
};
