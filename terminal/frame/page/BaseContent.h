#pragma once

// One node of a page's layout, built from a page file: either two nodes side by side or one above the other, or one panel.
// The main content owns the root; a panel may hold a tree of its own. Message thread.

#include "frame/page/BaseComponent.h"

class BaseContent : public juce::Component, public BaseComponent::Listener
{
public:
    explicit BaseContent (const juce::StringArray& titles = {});            // the last text is the page's title
    ~BaseContent() override;

    std::function<void (juce::String)> onOpenUrl;                           // set: a web leaf hands its address over, no panel
    std::function<void (bool)> onFloatWindow;

    void setPageName (const juce::String& fileName)     { pageName = fileName; }
    void setPageTitle (const juce::String& title)       { pageTitle = title; }
    const juce::String& getPageName() const             { return pageName; }

    virtual void buildPage (const juce::var& description, const PageParams&, const juce::var& pageState = {});
    virtual void saveLayout (juce::var& description);
    virtual juce::String getContentName() const         { return contentName; }
    virtual bool isDetached() const                     { return false; }

    BaseContent* getFirst() const                       { return first.get(); }
    BaseContent* getSecond() const                      { return second.get(); }
    BaseComponent* getPanel() const                     { return panel.get(); }
    bool isFocusKeyboard() const                        { return focusKeyboard; }

    // Keys go to the current node first.
    void makeCurrent();
    bool dispatchKey (const juce::KeyPress&);
    bool goBack();                                              // in the panel that has the keys, else in any

    // Parts that open and close.
    void toggleExtend();
    void toggleMaximizeIn (int splitKind);
    void toggleMaximized (int side);
    void setSplitMode (int mode);                                           // 0 at 60 %, 1 all for the second part, 2 all for the first
    void adjustTradeSplit (bool tradeExpanded);
    bool hasTradePanel() const;
    bool isCovered() const                              { return splitMode == onlySecond; }     // by the trading terminal
    bool isExtended() const                             { return extended; }

    // All panels below this node.
    BaseComponent* findInitModulePanel() const;
    BaseComponent* findMainModulePanel() const;
    juce::var getPageState() const;                             // of the panel that leads; "panels" holds those of the others
    bool notifyUserChanged();
    bool refreshPanels();
    bool setPanelsActive (bool);
    int getPanelSizeMode() const;
    int getPanelExtraHeight() const;

    // Called by the panel.
    void showInPage (bool visible) override;
    void relayoutPage() override;
    void setFixedWidth (int width) override;

    void setVisible (bool) override;
    void minimisationStateChanged (bool isNowMinimised) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    enum Split { sideBySide = 0, oneAboveTheOther = 1 };
    enum SplitMode { bothParts, onlySecond, onlyFirst };

    BaseContent* getParentNode() const;
    bool isEmpty() const                                { return panel == nullptr && (first == nullptr || (first->isEmpty() && second->isEmpty())); }
    void buildSplit (const juce::var& description, const PageParams&, const juce::var& pageState);
    void buildLeaf (const juce::var& description, juce::var archive, const PageParams&, const juce::var& pageState);
    void wirePanel (const juce::String& type, const BaseComponent::PageState&);
    void readKeptState (const juce::var& archive);
    void saveKeptState();
    void layoutSideBySide (juce::Rectangle<int>);
    void layoutStacked (juce::Rectangle<int>);
    void givePlaceAway();

    static BaseContent* currentContent;

    std::unique_ptr<BaseContent> first, second;
    std::unique_ptr<BaseComponent> panel;
    BaseContent* collapsedPart = nullptr;                                   // the child that is folded away
    juce::String pageName, pageTitle, contentName, archiveName;
    juce::String keptStateUser;                                             // whose choice of open parts it shows
    float widthPercent = 0, heightPercent = 0;
    bool focusKeyboard = false, isTradePanel = false, extended = true;
    SplitMode splitMode = bothParts;
    int resizeBar = -1, resizedComponent = 0, fixedWidth = -1, fixedHeight = -1, extendButtonType = 0;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (BaseContent)
};

juce::String panelTypeOf (const juce::String& contentName);                 // "KChart" of "KChart_2"
