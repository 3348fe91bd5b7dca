#pragma once

// The report of one finished back-test: its figures, its curves beside an index, and its trades. As tall as it needs to be; its
// owner scrolls it. Message thread.

#include <functional>

#include "data/strategy/CStrategyBackTestData.h"
#include "pages/backtest/CStrategyHistoryTrans.h"
#include "widgets/cards/CStrategyOverview.h"
#include "widgets/curve/CDataGraph.h"

class CStrategyBacktest final : public juce::Component
{
public:
    CStrategyBacktest (const juce::String& reportId, const juce::String& benchmarkCode);

    std::function<void (juce::String& from, juce::String& to)> periodTextsSource;       // the buying days to list
    std::function<void (double)> excessReturnListener;                                  // not a number: there is none
    std::function<void()> onLayoutChanged;

    void fitToWidth (int width);                                // takes the height that it needs
    void setNote (const juce::String& text)                     { noteLabel.setText (text, juce::dontSendNotification); }   // what has changed since

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void listenToData();
    void showReport (const BacktestReport&);

    juce::Label titleLabel, periodLabel, noteLabel, tradeStatsLabel, curveLabel, dailyLabel, historyLabel;
    CStrategyOverview overviewGrid, tradeStatsGrid;
    CDataGraph curveGraph, dailyGraph;
    CStrategyHistoryTrans historyTable;
    int contentHeight = 0;

    CStrategyBackTestData reportData;                           // asks at once; its answers come later than all of this

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CStrategyBacktest)
};
