#pragma once

// Everything that the page of one selection strategy shows: what it has earned, its back-test, its positions and trades, and the
// index beside it. The stocks of its lists are the records of the base. Owned by the page; its cards read it. Message thread.

#include <functional>
#include <limits>
#include <memory>
#include <string>

#include "data/quotes/StockPoolData.h"
#include "data/strategy/BenchmarkComparison.h"

class XGStrategyDetailData final : public StockPoolData
{
public:
    static constexpr double unknown = std::numeric_limits<double>::quiet_NaN();

    struct ProfitSummary                                        // fractions and yuan
    {
        double todayYield = unknown, yield = unknown, todayEarnings = unknown, totalProfit = unknown, annualizedReturn = unknown;
        double totalAssets = unknown, totalMarketValue = unknown, availableFunds = unknown, positionRatio = unknown;
        double excessYield = unknown, benchmarkYield = unknown, winningRate = unknown, profitLossRatio = unknown;
        double maxRetreat = unknown, sharpeRatio = unknown, sortinoRatio = unknown, kamaRatio = unknown;
        double benchmarkStart = unknown;                        // the index's price from which benchmarkYield counts
        juce::String createTime;
    };

    struct BackTestAnalysis
    {
        juce::String reportId;
        double totalRevenue = unknown, annualizedReturn = unknown, excessRevenue = unknown, winningRate = unknown;
        double maxRetreat = unknown, sharpeRatio = unknown, profitLossRatio = unknown;
    };

    // Each begins with nothing known; an answer about the strategy before is dropped.
    void requestProfitReport (const juce::String& strategyId, const juce::String& benchmarkCode);
    void requestBackTest (const juce::String& reportId);

    // Stocks for the base: of the latest request only. Days as "2024-01-05".
    void requestPosition();                                     // again and again, until something else is asked for
    void requestPositionHistory (const juce::String& from, const juce::String& to);
    void requestTradeDetail (const juce::String& from, const juce::String& to);

    bool areStocksKnown() const                                 { return stocksKnown; }     // false: the latest request failed

    std::function<void()> onProfitChanged;                      // the summary or the curves
    std::function<void()> onTraded;                             // the stocks are no longer those
    std::function<void()> onBackTestChanged;

    const ProfitSummary& getProfitSummary() const               { return profit; }
    const BackTestAnalysis& getBackTestAnalysis() const         { return backTest; }
    const ComparedCurves& getCurves() const                     { return curves; }
    const juce::String& getBenchmarkCode() const                { return benchmarkCode; }

private:
    void askAgain (void (XGStrategyDetailData::*ask)(), const int& latest, int request);
    void askForProfit();
    void takeProfitReport (const std::string& answer);
    void requestBenchmark();
    void takeBenchmark (const std::vector<v1::HisQuote>& bars);
    void takeBackTest (const std::string& answer);
    mdlink::ServiceCallback latestResult (void (XGStrategyDetailData::*next)() = nullptr);

    juce::String strategyId, benchmarkCode;
    ProfitSummary profit;
    BackTestAnalysis backTest;
    ComparedCurves curves { {}, {} };
    int profitRequest = 0, backTestRequest = 0, resultRequest = 0;
    bool stocksKnown = false;

    std::shared_ptr<void> alive = std::make_shared<int>();      // for answers on their way
};
