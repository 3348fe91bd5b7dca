#pragma once

// The document of a finished back-test, read once: its figures as the report page shows them, and the strategy's curve.

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "data/strategy/BenchmarkComparison.h"
#include "data/strategy/StrategyFigures.h"

using ReportCell = std::pair<juce::String, std::uint32_t>;          // text, colour

// Red for gains, green for losses. A percentage comes as a fraction. Without decimals a number is as long as it is.
ReportCell formatValue (double value, bool colourBySign, bool percent, int decimals, bool thousands);

struct BacktestReport
{
    // Places in `overview` of the figures that need the benchmark.
    enum { benchmarkReturn = 5, excessReturn = 6, benchmarkAnnualised = 8, alpha = 11, beta = 12, informationRatio = 16 };

    explicit BacktestReport (const std::string& document);

    static bool isReport (const juce::var& document);               // else it is an error, or not ready

    bool isReadable = false;
    bool hasDays = false;                                           // false: no trading day was over
    bool hasTrades = false;                                         // false: nothing was bought
    bool isShortOfMoney = false;                                    // what the conditions found cost more than there was for it
    int cutPurchases = 0;                                           // the shares traded too little for what was to be bought
    std::vector<ReportCell> overview, trades;                       // 18 and 30, or none
    juce::String dates;                                             // "2023-10-09 - 2024-01-05"
    double totalRevenue, annualizedReturn;                          // fractions; not a number: not given
    ReturnCurve curve;
};
