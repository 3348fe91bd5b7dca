#pragma once

// The page with everything about one trade. Message thread.

#include "frame/page/BaseComponent.h"
#include "pages/strategy/CTradeStrategyDetailCom.h"

class CTradeStrategyDetail final : public BaseComponent
{
public:
    CTradeStrategyDetail (const juce::String& componentName, const juce::String& secondName);
    ~CTradeStrategyDetail() override            { viewport.setViewedComponent (nullptr, false); }

    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    CTradeStrategyDetailCom panel;
    juce::Viewport viewport;
};
