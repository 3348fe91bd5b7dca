/*
 * Fetches the profit report, the back-test and the stock lists of one strategy, each under a
 * counter of its own. A callback carries the number it was made with, and its answer is dropped
 * once the counter has moved on. The profit report and the positions repeat themselves through
 * askAgain() until that happens. A profit answer also feeds the curves: takeProfitReport() builds
 * the strategy's, and only if it has changed does requestBenchmark() fetch index bars, which
 * takeBenchmark() sets beside it. The strategy id is set by requestProfitReport() alone, so that
 * call has to come before the list requests.
 */
#include "data/strategy/XGStrategyDetailData.h"

#include <map>

#include "data/Answer.h"
#include "data/formula/BarTimes.h"
#include "data/quotes/ServiceResults.h"
#include "data/strategy/StrategyAnswer.h"
#include "data/strategy/StrategyFigures.h"
#include "data/kline/KBars.h"
#include "mdlink/kline.h"
#include "mdlink/strategy.h"
#include "settings/ReadJson.h"

static constexpr int wholeList = 2000, refreshPeriod = 3000;

static void tell (const std::function<void()>& listener)
{
    // Works on a copy, so a listener that replaces or clears its own std::function does not
    // destroy the code it is running.
    if (const auto call = listener)
        call();
}

// Pairs a key of the answer with the member it fills, so one loop serves both kinds of record.
template <class Record>
struct DetailFigure { const char* key; double Record::* member; };

template <class Record, size_t count>
static void readFigures (const juce::var& data, const DetailFigure<Record> (&figures)[count], Record& into)
{
    // Each listed member is overwritten, also when its key is missing, so no figure of an earlier
    // answer survives among new ones.
    for (const auto& [key, member] : figures)
        into.*member = figureOf (data[key]);
}

//==============================================================================
using Profit = XGStrategyDetailData::ProfitSummary;
// excessYield and createTime are not here: takeProfitReport() sets them after the table has been
// read.
static constexpr DetailFigure<Profit> profitFigures[] {
    { "todayYield", &Profit::todayYield }, { "yield", &Profit::yield }, { "todayEarnings", &Profit::todayEarnings },
    { "totalProfit", &Profit::totalProfit }, { "annualizedReturn", &Profit::annualizedReturn }, { "totalAssets", &Profit::totalAssets },
    { "totalMarketValue", &Profit::totalMarketValue }, { "availableFunds", &Profit::availableFunds }, { "positionRatio", &Profit::positionRatio },
    { "benchmarkYield", &Profit::benchmarkYield }, { "benchmarkStart", &Profit::benchmarkStart },
    { "winningRate", &Profit::winningRate }, { "profitLossRatio", &Profit::profitLossRatio },
    { "maxRetreat", &Profit::maxRetreat }, { "sharpeRatio", &Profit::sharpeRatio }, { "sortinoRatio", &Profit::sortinoRatio },
    { "kamaRatio", &Profit::kamaRatio } };

void XGStrategyDetailData::requestProfitReport (const juce::String& id, const juce::String& benchmark)
{
    strategyId = id;
    benchmarkCode = benchmark;
    profit = {};
    curves = { {}, {} };
    // Only this raises the number; the repeats in askForProfit() share it. If the chain runs under
    // 4 and another strategy makes it 5, the answers and delays that still carry 4 come to
    // nothing.
    ++profitRequest;
    tell (onProfitChanged);
    askForProfit();
}

// What it earns and holds goes on: each answer is followed by the next question, unless there has been another one meanwhile.
void XGStrategyDetailData::askAgain (void (XGStrategyDetailData::*ask)(), const int& latest, int request)
{
    // latest refers to the counter inside this object, so it is read when the delay ends, while
    // request keeps the old number. The owner must be tested first: once it is gone, the reference
    // is dangling.
    juce::Timer::callAfterDelay (refreshPeriod, [this, ask, &latest, request, owner = std::weak_ptr<void> (alive)]
    {
        if (! owner.expired() && request == latest)
            (this->*ask)();
    });
}

void XGStrategyDetailData::askForProfit()
{
    // Without a user or an id nothing is sent and no repeat is planned, so the chain ends until
    // requestProfitReport() is called again.
    if (const auto user = strategyUser(); user && strategyId.isNotEmpty())
        xgcl::getProfitReport (user->name, user->token, strategyId.toStdString(), bindReplyToMessageThread (alive, [this, request = profitRequest] (auto answer, auto, auto)
        {
            if (request != profitRequest)
                return;
            takeProfitReport (answer);
            // Planned after unusable answers too, so one failure does not end the polling. If a
            // listener has just asked for another strategy, the number no longer fits and the
            // delay does nothing.
            askAgain (&XGStrategyDetailData::askForProfit, profitRequest, request);
        }));
}

void XGStrategyDetailData::takeProfitReport (const std::string& answer)
{
    const auto data = StrategyAnswer (answer).data;
    if (data.getDynamicObject() == nullptr)                     // the last figures stay
        return;
    // Kept before readFigures() overwrites it, for the comparison at the end.
    const auto cash = profit.availableFunds;
    readFigures (data, profitFigures, profit);
    // For example 0.12 - 0.05 = 0.07; if either is NaN, so is the result.
    profit.excessYield = profit.yield - profit.benchmarkYield;
    profit.createTime = data["createTime"].toString();

    // The map also puts the days in ascending order, on which requestBenchmark() relies when it
    // takes the first and last.
    std::map<std::int64_t, double> days;                        // the last of two entries for one day holds
    if (const auto* yields = data["yields"].getArray())
        for (const auto& entry : *yields)
            if (const auto day = midnightOfDay (entry["time"].toString().toStdString()); day > 0 && hasFigure (figureOf (entry["yield"])))
                days[day] = figureOf (entry["yield"]);
    if (const ReturnCurve curve (days.begin(), days.end()); curve != curves.strategy)       // it has a new day at most
    {
        // The strategy's curve stands alone until the bars arrive. An unchanged curve keeps its
        // index and spares a bar request at each refresh.
        curves = { curve, {} };
        requestBenchmark();
    }
    tell (onProfitChanged);
    // A change in the available funds is taken as the sign of a trade. The first report has no
    // earlier amount to compare with and so reports none.
    if (hasFigure (cash) && cash != profit.availableFunds)
        tell (onTraded);
}

void XGStrategyDetailData::requestBenchmark()
{
    // front() and back() below need at least one day.
    if (curves.strategy.empty() || benchmarkCode.isEmpty())
        return;

    const auto first = curves.strategy.front().first, last = curves.strategy.back().first;
    la::OnceCandlestick request;
    request.head.code = benchmarkCode.toStdString();
    request.head.period = dayPeriod;
    // Calendar days are counted, so weekends only make it more than needed: Monday to Friday gives
    // 4 + 2 = 6 bars, Monday to the next Monday 7 + 2 = 9.
    request.count = int ((last - first) / bar_times::daySeconds) + 2;       // with the close before the first day
    request.time = std::int32_t (last);
    mdlink::GetKline (request, [this, owner = std::weak_ptr<void> (alive), number = profitRequest] (const veltra::CandleStick& answer, mdlink::getter_indicator)
    {
        callOwner (owner, [this, number, bars = mdlink::helper::to_kline (answer)]
        {
            // The bars belong to the profit report and go by its number, so those of a former
            // strategy or index are dropped.
            if (number == profitRequest)
                takeBenchmark (bars);
        });
    });
}

// The curves end at the last close; the figures beside them, which the service tells, are those of this moment.
void XGStrategyDetailData::takeBenchmark (const std::vector<v1::HisQuote>& bars)
{
    // Uses the strategy's curve and the benchmarkStart held now, not those of the moment when the
    // bars were asked for.
    curves = { curves.strategy, bars, profit.benchmarkStart };
    tell (onProfitChanged);
}

//==============================================================================
using BackTest = XGStrategyDetailData::BackTestAnalysis;
static constexpr DetailFigure<BackTest> backTestFigures[] {
    { "totalRevenue", &BackTest::totalRevenue }, { "annualizedReturn", &BackTest::annualizedReturn },
    { "excessRevenue", &BackTest::excessRevenue }, { "winningRate", &BackTest::winningRate }, { "maxRetreat", &BackTest::maxRetreat },
    { "sharpeRatio", &BackTest::sharpeRatio }, { "profitLossRatio", &BackTest::profitLossRatio } };

void XGStrategyDetailData::requestBackTest (const juce::String& reportId)
{
    backTest = {};
    backTest.reportId = reportId;
    // Raised even for an empty id: an answer still on its way must not fill the cleared record.
    const auto request = ++backTestRequest;
    tell (onBackTestChanged);

    if (const auto user = strategyUser(); user && reportId.isNotEmpty())
        xgcl::getBackTest (user->name, user->token, reportId.toStdString(), bindReplyToMessageThread (alive, [this, request] (auto answer, auto, auto)
        {
            if (request == backTestRequest)
                takeBackTest (answer);
        }));
}

void XGStrategyDetailData::takeBackTest (const std::string& answer)
{
    const auto document = parseJson (juce::String::fromUTF8 (answer.c_str()));
    // reportId is not in the table and stays as requestBackTest() set it.
    readFigures (document["analysis"], backTestFigures, backTest);
    tell (onBackTestChanged);
}

//==============================================================================
mdlink::ServiceCallback XGStrategyDetailData::latestResult (void (XGStrategyDetailData::*next)())
{
    // The three list requests share this counter, so asking for history or trades also ends the
    // repeated question for positions.
    return bindReplyToMessageThread (alive, [this, next, request = ++resultRequest] (auto answer, auto, auto)
    {
        if (request != resultRequest)
            return;
        // After a refusal the old records stay, and the listener is told all the same;
        // areStocksKnown() makes the difference.
        stocksKnown = StrategyAnswer (answer).isAccepted();
        if (stocksKnown)
            parseStockPoolResult (answer, records);
        tell (onDataReady);
        if (next != nullptr)
            askAgain (next, resultRequest, request);
    });
}

void XGStrategyDetailData::requestPosition()
{
    // Each repeat comes through latestResult() and takes a new number: the answer to 7 plans a
    // question that goes out as 8, if 7 is still the latest by then.
    if (const auto user = strategyUser())
        xgcl::getPosition (user->name, user->token, strategyId.toStdString(), latestResult (&XGStrategyDetailData::requestPosition));
}

void XGStrategyDetailData::requestPositionHistory (const juce::String& from, const juce::String& to)
{
    // No next step is given, so this list is fetched once.
    if (const auto user = strategyUser())
        xgcl::getPositionHistory (user->name, user->token, strategyId.toStdString(), from.toStdString(), to.toStdString(), "buyTime", true,
                                  latestResult(), 1, wholeList);
}

void XGStrategyDetailData::requestTradeDetail (const juce::String& from, const juce::String& to)
{
    if (const auto user = strategyUser())
        xgcl::getTradeDetail (user->name, user->token, strategyId.toStdString(), from.toStdString(), to.toStdString(), "ctime", true,
                              latestResult(), 1, wholeList);
}
