/*
 * Joins a page of the frame, a scrolling viewport and the panel it shows. The page owns the panel
 * as a member, and the viewport merely points to it.
 */
#pragma once

// The page with everything about one trade. Message thread.

#include "frame/page/FormPage.h"
#include "pages/strategy/CTradeStrategyDetailCom.h"

class CTradeStrategyDetail final : public FormPage
{
public:
    CTradeStrategyDetail (const juce::String& componentName, const juce::String& secondName);
    // Detaches the panel while both members still exist.
    ~CTradeStrategyDetail() override            { viewport.setViewedComponent (nullptr, false); }

    void handleMessage (const juce::Message&) override;
    // The page's own keys come first; what it leaves unused may scroll the viewport.
    bool keyPressed (const juce::KeyPress& key) override        { return FormPage::keyPressed (key) || viewport.keyPressed (key); }
    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    CTradeStrategyDetailCom panel;
    juce::Viewport viewport;
};
