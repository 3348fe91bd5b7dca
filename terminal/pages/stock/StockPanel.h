#pragma once

// Base of the panels that show one stock each: what they follow, and what they need for painting. Made by the page files or by
// SingleVarietyInformation; message thread.

#include "frame/page/BaseComponent.h"
#include "mdlink/records.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

inline const juce::String nothing (L"一");                      // in the place of a figure that is not known

class StockPanel : public BaseComponent
{
public:
    explicit StockPanel (const juce::String& componentName) : BaseComponent (componentName, {}) {}

    void handleMessage (const juce::Message&) override;
    void takeText (const juce::String& code) final;             // nothing for the one shown already
    void refreshData() final;
    juce::String getCurrentCode() final                         { return pageParams.code; }
    juce::String getSecondaryText() final;

protected:
    virtual void showStock (const std::string& code) = 0;

    void switchTo (const juce::String& code);                   // the other panels of the page follow
    bool stepsStock (const juce::KeyPress&);                    // Page Down shows the next one, Page Up the one before
    void drawPageTitle (juce::Graphics&, juce::Rectangle<int>) const;      // name and code
    void drawNoTrades (juce::Graphics&, juce::Rectangle<int>) const;
    void drawText (juce::Graphics&, const juce::String&, juce::Rectangle<int>, int colour, juce::Justification) const;
};

// Above, below or at the previous close.
int riseColour (double value, double reference);
juce::String signedText (double value, const juce::String& text);                                  // "+" before what rose
