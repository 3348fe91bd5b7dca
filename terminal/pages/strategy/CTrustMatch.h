#pragma once

// The orders and matches of one strategy today, in two tabs: the terminal's own tables with the rows of that strategy.
// Message thread.

#include "data/strategy/CStrategyEntrustMatchData.h"
#include "frame/TradeLists.h"
#include "widgets/buttons/CHvButton.h"

class CTrustMatch final : public juce::Component
{
public:
    CTrustMatch();

    void setTabPosition (int x, int y)          { tabX = x; tabY = y; }
    void setStrategy (const juce::String& planId);

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    void show (bool matches);
    void styleTab (CHvButton&, bool shown);

    CHvButton ordersTab { L"委托" }, matchesTab { L"成交" };
    int tabX = 15, tabY = 21;
    bool matchesShown = false;
    std::unique_ptr<TradeListPage> content;
    CStrategyEntrustMatchData data;
};
