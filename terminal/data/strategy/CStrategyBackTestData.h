#pragma once

// One finished back-test: asks for its report, for the index that it is compared with, and for its trades page by page. Made for
// each report that is shown; tells its owner as the answers come. Message thread.

#include <functional>
#include <memory>

#include "data/strategy/BacktestReport.h"
#include "data/strategy/StrategyRequests.h"

class CStrategyBackTestData final
{
public:
    // Its requests are on their way when this returns; the owner then sets the functions below.
    CStrategyBackTestData (const juce::String& reportId, const juce::String& benchmarkCode);

    std::function<void (const BacktestReport&)> onAnalysisReady;
    std::function<void()> onReportFailed;                           // there is no such report, or no answer that can be read
    std::function<void (const ComparedCurves&)> onCurvesReady;
    std::function<void (const ReportCell& benchmark, const ReportCell& excess, const ReportCell& benchmarkAnnualised)> onBenchmarkSummary;
    std::function<void (const std::vector<std::pair<int, ReportCell>>&)> onIndicatorUpdate;         // by their place in the overview
    std::function<void (double)> onExcessReturn;                    // a fraction; not a number: there is none

    // Closed trades; a row holds eight texts.
    using HistoryRows = std::vector<juce::StringArray>;
    static constexpr int historyPageSize = 10;
    std::function<void (const HistoryRows&, int total, int page)> onHistoryPage;
    std::function<void()> onHistoryFailed;                          // no answer that can be read
    std::function<void (juce::String& from, juce::String& to)> onHistoryQuery;                      // the buying days to ask for

    // Pages count from 1. Only the answer to the latest request is told.
    void requestHistoryPage (int page, const juce::String& sortKey, bool ascending, const juce::String& from, const juce::String& to,
                             int pageSize = historyPageSize);

private:
    void startRequests();
    void requestReport();
    void parseReport (const std::string& answer);
    void requestBenchmark();
    void takeBenchmark (const std::vector<v1::HisQuote>& bars);
    void parseHistoryPage (const std::string& answer, int page);

    const juce::String reportId, benchmarkCode;
    ReturnCurve strategyCurve;
    double totalRevenue, annualizedReturn;
    StrategyRequests historyRequests;

    std::shared_ptr<void> alive = std::make_shared<int>();          // for answers on their way

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CStrategyBackTestData)
};
