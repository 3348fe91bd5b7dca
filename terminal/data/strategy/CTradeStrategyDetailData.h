#pragma once

// The figures of one trade, every three seconds: nineteen of them as texts, a short form of them, and the curve of its returns.
// Known by the id of its plan. There are none while the trade account is locked. Message thread.

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/strategy/BenchmarkComparison.h"
#include "data/strategy/StrategyFigures.h"
#include "data/strategy/StrategyRequests.h"
#include "data/strategy/TradeZongLanData.h"

class CTradeStrategyDetailData final : private juce::Timer
{
public:
    using Figure = std::pair<juce::String, std::uint32_t>;      // text and colour

    explicit CTradeStrategyDetailData (const juce::String& planId);

    std::function<void (const tradeGaiKuang&)> onSummary;
    std::function<void (const std::vector<Figure>&)> onMetrics;
    std::function<void (const ReturnCurve& strategy, const ReturnCurve& benchmark, const ReturnCurve& excess, double highest, double lowest)> onCurve;

    void setStrategy (const juce::String& planId);              // the same one is asked for again

    static Figure formatMetric (const juce::var& value, bool bySign, bool percent, int decimals, bool grouped);

private:
    void timerCallback() override;
    void requestTradeData();
    void requestEarnings();
    void handleTradeData (const std::string&);
    void handleEarnings (const std::string&);
    void lockChanged();

    juce::String planId;
    StrategyRequests dataRequests, curveRequests;
    const TradeLock lock { [this] { lockChanged(); } };
};
