#pragma once

// The page "买入" or "卖出": scrolls where the form does not fit. Message thread.

#include "pages/trade/COperateSimTrade.h"
#include "pages/trade/CTradeRefresh.h"

class COperateSimTradeView : public juce::Component,
                             public CTradeRefresh
{
public:
    explicit COperateSimTradeView (EOperateSimTradeType side);

    COperateSimTrade& getContent()                              { return content; }
    void refresh() override                                     { content.refreshPositions(); }

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    COperateSimTrade content;
    juce::Viewport viewport;
};
