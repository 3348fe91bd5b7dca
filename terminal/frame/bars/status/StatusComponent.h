/*
 * Brings together the parts of the bottom bar and listens to all of them through private bases, so
 * that only the owner's calls are public. News of quotes and sites comes in through the listener
 * methods and is shown by showIndexQuote() and showSites(). The search box and its popup work as a
 * pair: keys typed in the box go to the popup, and keys that reach the popup go back to the box.
 */
#pragma once

// The bar along the bottom of the main window: indices, site and its speed, clock. It also holds the search box that takes
// every key typed anywhere in the window. Owned by the main content; message thread.

#include <memory>

#include "data/account/StationSettingData.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "frame/bars/CLinkButton.h"
#include "frame/bars/search/MyEditor.h"
#include "frame/bars/search/keyboardspirit.h"
#include "frame/bars/status/DelayTimeComponent.h"
#include "frame/bars/status/OperStationComponent.h"
#include "frame/bars/status/Quote_Label.h"

class StatusComponent final : public juce::Component, private juce::Timer, private juce::Button::Listener,
                              private Global_QuoteDataMgr::Listener, private StationSettingData::Listener,
                              private MyEditor::Listener, private keyboardspirit::Listener
{
public:
    StatusComponent();
    ~StatusComponent() override;

    MyEditor& getSearchBox()                                    { return searchBox; }

    void lookAndFeelChanged() override;
    void paint (juce::Graphics&) override;
    void resized() override;
    // Also called for clicks in the popup, which the bar listens to.
    void mouseUp (const juce::MouseEvent&) override;

private:
    void timerCallback() override;
    void buttonClicked (juce::Button*) override;

    void onIndexQuote (const std::string& code) override;       // any thread
    void showIndexQuote (const std::string& code);
    // The new value is not needed; showSites() asks for it itself.
    void autoSelectChanged (bool) override                      { showSites(); }
    void showSites();
    void placeTickers (juce::Rectangle<int> area);

    bool keyTyped (const juce::KeyPress&, const juce::String& text) override;
    void emptyBoxClicked() override;
    void popupPlacementNeeded() override;
    void spiritItemPicked (v1::ObjInfo, const juce::String& text, int position, int rowCount) override;
    bool spiritKeyPressed (const juce::KeyPress& key) override  { return searchBox.keyPressed (key); }

    juce::OwnedArray<Quote_Label> tickers;
    CLinkButton riskLink;
    juce::Label clock;
    AutoSelectComponent autoSelect;
    DelayTimeComponent tradeLatency;
    OperStationComponent tradeSite;
    // Before searchBox, which holds a pointer to it: members are destroyed in reverse order, so
    // the box goes first.
    keyboardspirit searchPopup;
    MyEditor searchBox;
    // Handed back in the destructor to end the site callback.
    int siteListener = -1;
    // Expires as soon as the destructor begins. It must stay the only lasting owner, so callbacks
    // may keep weak pointers only.
    std::shared_ptr<void> aliveToken = std::make_shared<char>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (StatusComponent)
};
