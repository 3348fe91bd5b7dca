/*
 * Loads the report and the trades of one back-test and passes them to the owner's callbacks. Two
 * requests start side by side: a page of trades is told by itself, while the report leads on to
 * the benchmark's bars and then to the curves and figures that need both. Each later step uses
 * what parseReport has stored.
 */
#include "data/strategy/CStrategyBackTestData.h"

#include <limits>

#include "data/Answer.h"
#include "data/quotes/Numbers.h"
#include "data/strategy/StrategyAnswer.h"
#include "data/kline/KBars.h"
#include "mdlink/kline.h"
#include "mdlink/strategy.h"

static constexpr double noYield = std::numeric_limits<double>::quiet_NaN();

template <class... P, class... A>
static void tell (const std::function<void (P...)>& listener, A&&... arguments)
{
    // Called through a copy, so a listener that replaces its own std::function while it runs
    // doesn't destroy itself.
    if (const auto call = listener)
        call (std::forward<A> (arguments)...);
}

CStrategyBackTestData::CStrategyBackTestData (const juce::String& id, const juce::String& benchmark)
    : reportId (id), benchmarkCode (benchmark), totalRevenue (noYield), annualizedReturn (noYield)
{
    startRequests();
}

void CStrategyBackTestData::startRequests()
{
    if (reportId.isEmpty())
        return;
    requestReport();
    juce::String from, to;
    // Told before the request goes out, since from and to go into it; without a listener both stay
    // empty.
    tell (onHistoryQuery, from, to);
    requestHistoryPage (1, "buyTime", true, from, to);
}

//==============================================================================
void CStrategyBackTestData::requestReport()
{
    if (const auto user = strategyUser())
        xgcl::getBackTest (user->name, user->token, reportId.toStdString(),
                           bindReplyToMessageThread (alive, [this] (auto answer, auto, auto) { parseReport (answer); }));
    else
        callOwner (alive, [this] { tell (onReportFailed); });       // once the owner listens
}

void CStrategyBackTestData::parseReport (const std::string& answer)
{
    const BacktestReport report (answer);
    if (! report.isReadable)
        return tell (onReportFailed);

    // Kept because takeBenchmark needs them once the bars have come. onAnalysisReady is told
    // before the benchmark is asked for: the later callbacks fill the places that the report left
    // as --.
    totalRevenue = report.totalRevenue;
    annualizedReturn = report.annualizedReturn;
    strategyCurve = report.curve;
    tell (onAnalysisReady, report);
    requestBenchmark();
}

void CStrategyBackTestData::requestBenchmark()
{
    // Goes on with no bars rather than stopping: the strategy's own curve is still told, and the
    // benchmark's figures read --.
    if (strategyCurve.empty() || benchmarkCode.isEmpty())
        return takeBenchmark ({});

    la::OnceCandlestick request;
    request.head.code = benchmarkCode.toStdString();
    request.head.period = dayPeriod;
    // For 60 days of yields 61 bars are asked for, up to the last day; ComparedCurves starts the
    // index from the extra one's close.
    request.count = int (strategyCurve.size()) + 1;              // with the close before the first day
    request.time = std::int32_t (strategyCurve.back().first);
    mdlink::GetKline (request, [this, owner = std::weak_ptr<void> (alive)] (const veltra::CandleStick& answer, mdlink::getter_indicator)
    {
        // answer is only a reference, so the bars are converted here and travel by value. owner is
        // weak and does not keep the token alive.
        callOwner (owner, [this, bars = mdlink::helper::to_kline (answer)] { takeBenchmark (bars); });
    });
}

void CStrategyBackTestData::takeBenchmark (const std::vector<v1::HisQuote>& bars)
{
    const ComparedCurves curves (strategyCurve, bars);
    tell (onCurvesReady, curves);

    const ComparedFigures figures (curves, totalRevenue, annualizedReturn);
    const auto change = [] (double value) { return formatValue (value, true, true, 2, false); };
    const auto ratio = [] (double value) { return formatValue (value, false, false, 2, false); };
    tell (onBenchmarkSummary, change (figures.benchmark), change (figures.excess), change (figures.benchmarkAnnualised));
    // The numbers are places in the report's overview, which held -- until now.
    tell (onIndicatorUpdate, std::vector<std::pair<int, ReportCell>> { { BacktestReport::alpha, ratio (figures.alpha) },
                                                                      { BacktestReport::beta, ratio (figures.beta) },
                                                                      { BacktestReport::informationRatio, ratio (figures.informationRatio) } });
    // The bare fraction, not a text; NaN without a benchmark curve.
    tell (onExcessReturn, figures.excess);
}

//==============================================================================
void CStrategyBackTestData::requestHistoryPage (int page, const juce::String& sortKey, bool ascending, const juce::String& from,
                                                const juce::String& to, int pageSize)
{
    const auto user = strategyUser();
    // No callback hears of this return; onHistoryFailed is for an answer without a list.
    if (reportId.isEmpty() || ! user)
        return;

    xgcl::getTradeDetailHis (user->name, user->token, reportId.toStdString(), sortKey.toStdString(), ascending, from.toStdString(),
                             to.toStdString(), historyRequests.latest ([this, page] (const std::string& answer) { parseHistoryPage (answer, page); }),
                             std::uint32_t (page), std::uint32_t (pageSize));
}

static juce::String dayText (const juce::var& time)
{
    // "2024-01-05 09:31:00" is cut to its date; anything under ten characters, a missing time
    // included, reads --.
    const auto text = time.toString();
    return text.length() >= 10 ? text.substring (0, 10) : juce::String ("--");
}

static juce::String decimalText (const juce::var& number)
{
    // A void var would convert to 0 and show as a price of 0.
    return number.isVoid() ? juce::String() : formatDecimals (number, 2);
}

void CStrategyBackTestData::parseHistoryPage (const std::string& answer, int page)
{
    const auto data = StrategyAnswer (answer).data;
    const auto* list = data["list"].getArray();
    // An empty list is no failure: it is told as a page without rows.
    if (list == nullptr)
        return tell (onHistoryFailed);

    HistoryRows rows;
    for (const auto& trade : *list)
    {
        const auto code = trade["secCode"].toString();
        // Row numbers restart at 1 on each page. SH000300 is shown as 000300; a code under eight
        // characters stays whole.
        rows.push_back ({ juce::String (int (rows.size()) + 1), code.length() >= 8 ? code.substring (2, 8) : code, trade["secName"].toString(),
                          dayText (trade["buyTime"]), dayText (trade["sellTime"]), decimalText (trade["buyPrice"]),
                          decimalText (trade["sellPrice"]), decimalText (trade["yield"]) });
    }
    tell (onHistoryPage, rows, int (data["total"]), page);
}
