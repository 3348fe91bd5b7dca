#pragma once

// The horizontal tab strip of the program: one radio group of buttons, with scroll arrows where they do not fit.
// Made from a list or from a page description; owned by the panel that listens to it. Message thread.

#include <deque>
#include <functional>
#include <vector>

#include "widgets/buttons/CHvButton.h"
#include "widgets/buttons/TabBarListener.h"

struct TabItem
{
    juce::String id, text;
    bool hasArrow = false;                  // in a CTabBarButtonWithPopupMenu
    int group = 0;                          // in a CGroupTabBarComponent
};

class CTabBarComponent : public juce::Component,
                         public juce::Button::Listener
{
public:
    using Event = std::function<bool (CTabBarComponent*, const juce::String& id, int index, const juce::String& text)>;

    explicit CTabBarComponent (TabBarListener*, std::vector<TabItem> = {});
    ~CTabBarComponent() override;

    // Page key "TabBar": "id", "text", "minitext", "current", "position".
    virtual void setPageProperties (const juce::var&);

    void setTabs (std::vector<TabItem>);                            // empty: none are left
    bool addTab (const juce::String& text);
    void removeTab (const juce::String& text);
    void setCurrentTab (int index, bool notify);
    void clickTab (int index)                                       { setCurrentTab (index, true); }
    void setCurrentTabByName (const juce::String&);
    void setTabSelected (const juce::String& id, bool selected);
    bool goBack();                                                  // to the tab before; false: there is none

    void setTabText (int index, const juce::String&);
    int renameCurrentTab (const juce::String&);                     // -1: no tab is selected
    void renameTab (const juce::String& oldText, const juce::String& newText);
    void refreshTabTexts();                                         // from the items

    int indexOfItem (const juce::String& id) const;                 // number of items: none has it
    CHvButton* getTabButton (int index) const                       { return tabs[index]; }
    CHvButton* getTabAt (int index) const                           { return tabs[index]; }
    int getNumTabs() const                                          { return tabs.size(); }
    int getCurrentIndex() const;                                    // -1: none
    juce::String getCurrentTabName() const;
    juce::String getCurrentTabId() const;
    bool isTabShown (const juce::String& text) const;

    void setListener (TabBarListener* l)                            { listener = l; }
    void setFonts (const juce::Font& normal, const juce::Font& selected);
    int getTabHeight() const                                        { return tabHeight; }
    int getPosition() const                                         { return position; }    // 1: above its panel, else below
    void setOwnerName (const juce::String& name)                    { ownerName = name; }
    const juce::String& getOwnerName() const                        { return ownerName; }

    Event onNextClicked;                    // asked first for the right arrow; true: done
    Event onCurrentTabClicked;
    bool inset = false;                     // a pixel free above and below the tabs
    int gap = 1;                            // between tabs
    int tabKind = 0;                        // 1: ToggleUnderlineButton
    bool arrowsEnabled = true;
    bool reselects = false;                 // a click on the selected tab selects it again

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void lookAndFeelChanged() override;
    void colourChanged() override                                   { lookAndFeelChanged(); }
    void buttonClicked (juce::Button*) override;

protected:
    virtual void buildTabs (const juce::String& selectedId);
    virtual CHvButton* createTabButton (const juce::String& text);
    virtual void colourTab (CHvButton&) const;
    virtual void notifySelected (int index);

    CHvButton* addTabButton (CHvButton*);                           // takes it over
    void clearTabs();
    void showSelected (int index);                                  // toggles and fonts, tells nobody
    void scrollTo (int index);
    void select (int index);
    void remember();                                                // the current tab, for the way back
    virtual CHvButton* getCurrentButton() const                     { return tabs[getCurrentIndex()]; }      // null: none
    virtual bool selectAgain (const juce::String& name);            // false: it has gone
    void report (const juce::String& id);                           // no tab: an arrow, the strip, "minimized"
    void updateExtensionImages();

    TabBarListener* listener;
    juce::OwnedArray<CHvButton> tabs;
    std::vector<TabItem> items;
    std::vector<juce::String> shortTexts;
    std::deque<juce::String> history;                               // names of tabs that were current, the latest last
    juce::Label filler, separator;
    CHvButton leftArrow { "<" }, rightArrow { ">" };
    std::unique_ptr<juce::ImageButton> extensionButton;
    juce::Font normalFont, selectedFont;
    juce::String ownerName;
    int firstVisible = 0, position = 1, tabHeight = 24;
    bool atEnd = false, minimized = false;

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CTabBarComponent)
};
