// What comes back of a strategy: the report of a back-test, the wait for it, and what a saved strategy earns and holds.

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/strategy/BacktestWait.h"
#include "data/strategy/CStrategyBackTestData.h"
#include "data/strategy/ConditionTexts.h"
#include "data/strategy/MyStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/XGStrategyDetailData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"
#include "mdlink/strategy.h"

using juce::String;
namespace services = mdlink::services;

namespace {

// Gives each test a signed-in user and a record of the calls made to the service. The singletons
// are released afterwards, so lists, listeners and sign-in do not leak into the next test.
struct Reports : testing::Test
{
    Reports()
    {
        test::signIn();
        services::record (true);
    }

    ~Reports() override
    {
        services::record (false);
        MyStrategyData::releaseInstance();
        StrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    // Depends on the recording that the constructor switches on.
    static size_t asked (const char* operation)  { return services::calls (operation).size(); }

    // As a member it exists before the constructor body signs in, and it outlasts the destructor
    // body, so the singletons are released while the market is still there.
    const test::BuiltInMarket market;
};

// Bars of consecutive trading days from 2023-01-03 on.
std::vector<v1::HisQuote> barsClosing (std::initializer_list<double> closes)
{
    std::vector<v1::HisQuote> bars;
    for (double close : closes)
    {
        bars.emplace_back();
        // The bar has already been added, hence the - 1: the first bar falls on 2023-01-03 itself.
        // Times are 86400 seconds apart, so weekends are not left out.
        bars.back().time = midnightOfDay ("2023-01-03") + 86400 * std::int64_t (bars.size() - 1);
        bars.back().close = close;
    }
    return bars;
}

// The n-th yield gets the same midnight as the n-th bar of barsClosing, which lets the two be
// matched by time. The size is read before the new point is added, so no - 1 is needed here.
ReturnCurve curveOf (std::initializer_list<double> yields)
{
    ReturnCurve curve;
    for (double yield : yields)
        curve.emplace_back (midnightOfDay ("2023-01-03") + 86400 * std::int64_t (curve.size()), yield);
    return curve;
}

}

//==============================================================================
TEST (Comparison, FollowsItsDefinitions)
{
    const double missing = MyStrategyItem::unknown;
    // In the first case the index ends at 99 / 100 - 1 = -1%, the excess is 5% + 1% = 6%, and a
    // year of 250 days gives 0.99^(250/3) - 1 = -56.72%. The information ratio is the annualised
    // excess, 1.06^(250/3) - 1 = 127.48, over the yearly deviation of the daily excess, 1.364,
    // which makes 93.44. With a fourth strategy day and no bar for it the exponent is 250/4,
    // giving 37.16 / 1.364 = 27.24. An asterisk marks a figure that is not checked.
    const struct { const char* what; ReturnCurve strategy; std::vector<v1::HisQuote> bars; double total, annualised; std::vector<const char*> expected; } cases[] {
        { "three days", curveOf ({ 0, 0.02, 0.05 }), barsClosing ({ 100, 110, 99 }), 0.05, 0.30, { "-1.00%", "6.00%", "-56.72%", "0.25", "-0.05", "93.44" } },
        { "a bar is missing", curveOf ({ 0, 0.02, 0.05, 0.06 }), barsClosing ({ 100, 110, 99 }), 0.05, 0.30, { "-1.00%", "6.00%", "-56.72%", "--", "--", "27.24" } },
        { "more than everything lost", curveOf ({ 0, -0.5, -0.9 }), barsClosing ({ 100, 150, 200 }), -0.9, -1, { "100.00%", "-190.00%", "*", "*", "*", "--" } },
        { "no total", curveOf ({ 0, 0.02, 0.05 }), barsClosing ({ 100, 110, 99 }), missing, missing, { "-1.00%", "--", "-56.72%", "--", "-0.05", "--" } },
        { "an index that stands still", curveOf ({ 0, 0.1 }), barsClosing ({ 100, 100 }), 0.1, 0.1, { "0.00%", "10.00%", "0.00%", "--", "--", "*" } },
        { "one day, and the close before it", { curveOf ({ 0, 0.02 }).back() }, barsClosing ({ 100, 110 }), 0.02, 0.1, { "10.00%", "-8.00%", "*", "--", "--", "--" } },
        { "no bar of the first day", curveOf ({ 0, 0.02 }), {}, 0.02, 0.1, { "--", "--", "--", "--", "--", "--" } } };
    for (const auto& c : cases)
    {
        // The figures are derived from the curves, so the curves come first. The total and
        // annualised returns are handed in separately, and where they are unknown the excess,
        // alpha and information ratio are unknown too, while the benchmark and beta still stand.
        const ComparedCurves curves (c.strategy, c.bars);
        const ComparedFigures f (curves, c.total, c.annualised);
        // This order must match the expected texts, and the first three are the ones shown as
        // percentages. An excess of -190% has no information ratio because 1 - 1.9 is negative and
        // cannot be raised to a fractional power; an index that stands still has no beta because
        // its variance is zero.
        const double figures[] { f.benchmark, f.excess, f.benchmarkAnnualised, f.alpha, f.beta, f.informationRatio };
        for (size_t i = 0; i < c.expected.size(); ++i)
            if (String (c.expected[i]) != "*")
            {
                EXPECT_EQ (formatValue (figures[i], true, i < 3, 2, false).first, c.expected[i]) << c.what << ' ' << i;
            }
        // The benchmark figure and the last point of the chart must be the same number. An unknown
        // figure is compared as 0, as is an empty curve, so the two have to go together.
        const double chartEnd = curves.benchmark.empty() ? 0 : curves.benchmark.back().second;
        EXPECT_EQ (std::isnan (f.benchmark) ? 0 : f.benchmark, chartEnd) << c.what;
    }
    const ComparedCurves curves (curveOf ({ 0, 0.02, 0.05 }), barsClosing ({ 100, 110, 99 }));
    // The excess is the difference of the running yields: 0.02 - 0.10 = -0.08, then 0.05 + 0.01 =
    // 0.06. Daily returns are ratios instead, so the third day is 1.05 / 1.02 - 1 and not 0.03.
    const double excess[] { 0, -0.08, 0.06 }, daily[] { 0, 0.02, 1.05 / 1.02 - 1 };
    for (size_t i = 0; i < 3; ++i)
    {
        EXPECT_NEAR (curves.excess[i].second, excess[i], 1e-12);
        EXPECT_NEAR (curves.strategyDaily[i].second, daily[i], 1e-12);
    }
}

TEST (ReportFigures, ReadAsTheUserExpects)
{
    // The first two yields are the same day written in two ways, and the later value, 0.2,
    // replaces the earlier. The third entry has no yield and must not become a zero in the curve.
    // 1672848000 is midnight of 2023-01-05 at UTC+8.
    const BacktestReport report (R"({"code":0,"analysis":{"startDate":"2023-10-09","endDate":"2024-01-05","initialCapital":100000,"totalProfit":-1234.5,
        "totalCommission":310.5,"tradeDays":60,"shortOfVolumeTimes":3,"totalRevenue":0.1234,"annualizedReturn":2147483647,"maxRetreat":0.05,"pcTimes":1000000,"winningRate":0.6,"avgSingleLoss":-410,
        "maxProfitStock":"岚川银行","maxRetreatCycleStart":"2023-11-01","maxRetreatCycleEnd":"2023-11-10","nextDayIncr":-0.01},
        "yieldVos":[{"time":"2023-1-5","yield":1},{"time":"2023-01-05 10:00:00","yield":0.2},{"time":"2023-01-06"}]})");
    ASSERT_EQ (report.overview.size(), 18u);
    ASSERT_EQ (report.trades.size(), 30u);
    EXPECT_TRUE (report.hasDays && report.hasTrades);
    EXPECT_EQ (report.cutPurchases, 3);
    EXPECT_EQ (report.dates, "2023-10-09 - 2024-01-05");
    EXPECT_EQ (report.curve, (ReturnCurve { { 1672848000, 0.2 } }));

    // Amounts of money are grouped and have two decimals, a number of trades has neither:
    // 100,000.00 but 1000000. Colour follows the sign for profits and returns, while the largest
    // retreat and the winning rate stay plain although they are above zero. A value that is absent
    // and the largest 32-bit integer both show as "--".
    const struct { const std::vector<ReportCell>& list; size_t index; const char* shown; std::uint32_t colour; } cells[] {
        { report.overview, 0, "100,000.00", plainFigure }, { report.overview, 2, "-1,234.50", fallingFigure },
        { report.overview, 4, "12.34%", risingFigure },    { report.overview, 5, "--", plainFigure },
        { report.overview, 7, "--", plainFigure },         { report.overview, 9, "5.00%", plainFigure },
        { report.trades, 0, "1000000", plainFigure },      { report.trades, 4, "60.00%", plainFigure },
        { report.trades, 12, "-410.00", fallingFigure },   { report.trades, 24, "--", plainFigure },
        { report.trades, 25, "岚川银行", plainFigure },    { report.trades, 26, "2023-11-01 - 2023-11-10", plainFigure },
        { report.trades, 29, "-1.00%", fallingFigure } };
    // The expected texts contain Chinese, and a juce::String made directly from a char pointer is
    // meant for ASCII only, hence fromUTF8.
    for (const auto& c : cells)
        EXPECT_EQ (c.list[c.index], ReportCell (String::fromUTF8 (c.shown), c.colour)) << c.index;

    EXPECT_FALSE (BacktestReport ("").isReadable);
    EXPECT_FALSE (BacktestReport (R"({"code":500,"msg":"x"})").isReadable);
    // A report without a code field is still readable. No trades at all is a valid result and must
    // not be taken for a lack of money.
    const BacktestReport idle (R"({"analysis":{"startDate":"2023-10-09","endDate":"2024-01-05","pcTimes":0,"totalCommission":0}})");
    EXPECT_TRUE (idle.isReadable && ! idle.hasTrades && ! idle.isShortOfMoney);
}

//==============================================================================
// The clock runs sixty times as fast.
TEST_F (Reports, AreWaitedForByNoticeThenByAsking)
{
    // The wait gives the notice this much time before it starts asking the service, and then
    // pauses this long between two questions. Both are static, so they have to be set before
    // start.
    BacktestWait::noticeTime = 100;
    BacktestWait::pollPause = 50;
    BacktestWait wait;
    std::vector<String> heard;
    wait.onReady = [&] (const String& id) { heard.push_back ("ready " + id); };
    wait.onFailed = [&] (const String& why) { heard.push_back (why); };
    // The content field is itself JSON in a string, so its quotes are escaped twice here: once for
    // C++ and once for the outer document.
    const auto notice = [] (const String& dk, const String& id, int status)
    {
        StrategySseMgr::getInstance()->notifyListeners (("{\"type\":\"huice\",\"dk\":\"" + dk + "\",\"content\":\"{\\\"reportId\\\":\\\"" + id + "\\\",\\\"status\\\":"
                                                         + String (status) + "}\"}").toStdString());
    };
    const String own (CUserMgr::getInstance()->getMacAddress());
    // Returns the last message heard and waits only if there is none yet. The list therefore has
    // to be cleared before each new wait, or an old message would be taken for the new one.
    const auto next = [&] { EXPECT_TRUE (test::waitFor ([&] { return ! heard.empty(); })); return heard.empty() ? String() : heard.back(); };

    wait.start ("R");
    // Both the computer and the report id must match. The first notice has a foreign computer, the
    // second a foreign report, and neither may end the wait.
    notice ("another computer", "R", 1);
    notice (own, "Q", 1);
    EXPECT_TRUE (heard.empty());
    notice (own, "R", 1);
    // The same notice twice still reports once, because the first one has ended the wait.
    notice (own, "R", 1);
    EXPECT_EQ (heard, std::vector<String> { "ready R" });
    // This is longer than the time allowed for the notice, so a wait that was still going would
    // have begun to ask by now.
    test::runLoop (200);
    EXPECT_EQ (asked ("xgcl::getBackTest"), 0u);

    heard.clear();
    wait.start ("S");
    notice (own, "S", 2);
    EXPECT_EQ (next(), String::fromUTF8 ("回测失败，请稍后重试"));

    heard.clear();
    // The three refusals use up the three questions that the wait asks before it tells the user to
    // try later. It goes on listening after that, which is why a late notice for T is still
    // reported as ready.
    services::answerNext ("xgcl::getBackTest", R"({"code":500})", mdlink::indicatorDone, 3);
    wait.start ("T");
    EXPECT_EQ (next(), String::fromUTF8 ("请稍后重新点击回测功能"));
    EXPECT_EQ (asked ("xgcl::getBackTest"), 3u);
    notice (own, "T", 1);                                       // late, but there
    EXPECT_EQ (next(), "ready T");

    heard.clear();
    // Without any notice, a readable answer to a question is enough to report the result.
    services::answerNext ("xgcl::getBackTest", R"({"yieldVos":[]})");
    wait.start ("U");
    EXPECT_EQ (next(), "ready U");

    heard.clear();
    wait.start ("V");
    wait.stop();                                                // the user has given up
    notice (own, "V", 1);
    // The time covers the wait for the notice and several pauses, so this checks that stop ends
    // the asking as well as the listening.
    test::runLoop (300);
    EXPECT_TRUE (heard.empty());
}

TEST_F (Reports, OfASavedStrategyComeWithTheirTrades)
{
    CStrategyBackTestData data ("s1", "SH000300");
    CStrategyBackTestData::HistoryRows rows;
    int total = 0, failures = 0;
    double excess = 0, benchmarkEnd = 0;
    String benchmark;
    data.onHistoryPage = [&] (const auto& page, int all, int) { rows = page; total = all; };
    data.onCurvesReady = [&] (const ComparedCurves& curves) { benchmarkEnd = curves.benchmark.empty() ? 0 : curves.benchmark.back().second; };
    data.onBenchmarkSummary = [&] (const ReportCell& cell, auto&, auto&) { benchmark = cell.first; };
    data.onExcessReturn = [&] (double value) { excess = value; };
    // The excess and the first page of trades come from separate answers in no fixed order, so
    // both are waited for. Zero serves as the mark for an excess that has not come yet.
    ASSERT_TRUE (test::waitFor ([&] { return excess != 0 && ! rows.empty(); }, 30000));
    // The text on the card must agree with the last point of the chart, which the test formats in
    // the same way.
    EXPECT_EQ (benchmark, formatValue (benchmarkEnd, false, true, 2, false).first);
    EXPECT_EQ (rows.size(), 10u);
    EXPECT_GT (total, 10);
    EXPECT_EQ (rows[0].size(), 8);
    EXPECT_EQ (rows[0][1].length(), 6);

    // The answer to the last click is the one that shows.
    rows.clear();
    // This single row goes to the request for page 2. The request for page 1 gets the market's own
    // ten rows, so the row count tells whose answer was shown.
    services::answerNext ("xgcl::getTradeDetailHis", R"({"data":{"total":12,"list":[{"secCode":"600000","buyTime":"2023-1-5","buyPrice":10.5}]}})");
    data.requestHistoryPage (2, "yield", false, {}, {});
    data.requestHistoryPage (1, "yield", false, {}, {});
    ASSERT_TRUE (test::waitFor ([&] { return ! rows.empty(); }));
    EXPECT_EQ (rows.size(), 10u);

    // The service knows no strategy of this id. The failure has to be reported, or the page would
    // wait forever.
    CStrategyBackTestData unknown ("b99", "SH000300");
    unknown.onReportFailed = [&] { ++failures; };
    EXPECT_TRUE (test::waitFor ([&] { return failures == 1; }));
}

//==============================================================================
TEST_F (Reports, StrategyPageShowsNothingOfTheOneBefore)
{
    const auto data = std::make_shared<XGStrategyDetailData>();
    int lists = 0;
    data->onDataReady = [&] { ++lists; };
    services::answerNext ("xgcl::getProfitReport", R"({"data":{"yield":0.5,"yields":[{"time":"2023-01-05","yield":0.5}]}})");
    data->requestProfitReport ("s1", "SH000300");
    // The yields are out of order and name 2023-01-03 twice. They must come out sorted by day,
    // with the later entry for a day winning: 0 rather than 1.
    services::answerNext ("xgcl::getProfitReport", R"({"data":{"yield":0.02,"benchmarkYield":0.7,"totalAssets":1,
        "yields":[{"time":"2023-01-05 15:00:00","yield":0.02},{"time":"2023-01-03","yield":1},{"time":"2023-01-03","yield":0}]}})");
    data->requestProfitReport ("s2", "SH000300");
    // A new request empties the figures at once, before an answer is there, so that those of s1
    // cannot be read as those of s2.
    EXPECT_TRUE (std::isnan (data->getProfitSummary().totalAssets));
    ASSERT_TRUE (test::waitFor ([&] { return ! data->getCurves().benchmark.empty(); }));
    const auto& curves = data->getCurves();
    EXPECT_EQ (curves.strategy, (ReturnCurve { { 1672675200, 0 }, { 1672848000, 0.02 } }));
    EXPECT_EQ (curves.benchmark.size(), 3u);                    // the index has a day more
    // An excess exists only for days on which both curves have a point, here two of the index's
    // three.
    EXPECT_EQ (curves.excess.size(), 2u);
    EXPECT_EQ (data->getProfitSummary().benchmarkYield, 0.7);  // that of this moment: the curve ends at the last close

    // The history is asked for first and the present holdings second. Only the later request may
    // fill the list, whichever answer comes first, so there is one callback and one code.
    services::answerNext ("xgcl::getPositionHistory", R"({"data":{"list":[{"secCode":"SH600001"}]}})");
    services::answerNext ("xgcl::getPosition", R"({"data":{"list":[{"secCode":"SH600000"}]}})");
    data->requestPositionHistory ({}, {});
    data->requestPosition();
    mdlink::market::settle();
    test::runLoop (50);
    EXPECT_EQ (lists, 1);
    EXPECT_EQ (data->getCodes(), std::vector<std::string> { "SH600000" });

    // A failed request must leave the page empty rather than bring back what s2 had shown.
    services::answerNext ("xgcl::getProfitReport", "", mdlink::indicatorFailed);
    data->requestProfitReport ("s3", "SH000300");
    mdlink::market::settle();
    test::runLoop (50);
    EXPECT_TRUE (std::isnan (data->getProfitSummary().totalAssets));
    EXPECT_TRUE (data->getCurves().strategy.empty());
}

// The card and the chart below it count from the same moment, also for a strategy that was saved while the index moved.
TEST_F (Reports, AStrategyAndItsIndexBeginTogether)
{
    strategy_mgr::saveStrategy ("10001", "80010001", "", "新策略", 0, R"({"params":[{"hasAndOr":1,"ids":"200101"}],"selfParams":[]})",
                                R"({"buyTime":"开盘买入","holdingLimit":3,"singleDayBuyLimit":1,"maximumPosition":3,"initialCapital":100000})", "{}", "4", "", nullptr);
    // The saving has to be finished before the clock jumps, because the strategy's starting point
    // belongs to the moment at which it was saved.
    mdlink::market::settle();
    mdlink::market::setClock (test::marketTime ("2024-01-08 16:00:00"));
    const auto data = std::make_shared<XGStrategyDetailData>();
    data->requestProfitReport ("s3", "SH000300");
    ASSERT_TRUE (test::waitFor ([&] { return ! data->getCurves().benchmark.empty(); }, 30000));
    // After the close the live figure and the end of the chart describe the same price, so they
    // may differ by no more than rounding.
    const auto atClose = data->getProfitSummary().benchmarkYield;
    EXPECT_NEAR (data->getCurves().benchmark.back().second, atClose, 1e-9);

    int trades = 0;
    data->onTraded = [&] { ++trades; };
    // On the next morning the live figure moves away from the close while the page stays open. The
    // new trade is to be reported once, and the chart must not be emptied by it.
    mdlink::market::setClock (test::marketTime ("2024-01-09 10:00:00"));
    EXPECT_TRUE (test::waitFor ([&] { return data->getProfitSummary().benchmarkYield != atClose; }, 30000)) << "the page stays open";
    EXPECT_EQ (trades, 1);
    EXPECT_FALSE (data->getCurves().benchmark.empty());
}

TEST_F (Reports, MyStrategiesKeepFiguresAndTicks)
{
    auto* data = MyStrategyData::getInstance();
    StrategyListMgr::getInstance()->requestStrategyList();
    ASSERT_TRUE (test::waitFor ([&] { return data->getCodes().size() == 2 && hasFigure (data->getItem (1).yield); }, 30000));
    data->toggleTicked (1);
    // Rows can move when the list is sorted or reloaded, so the tick is followed by id from here
    // on.
    const auto id = data->getItem (1).id;
    data->sort (293, data->getItem (0).createTime > data->getItem (1).createTime);
    data->reload();
    EXPECT_TRUE (data->findByCode (id).ticked);
    EXPECT_TRUE (hasFigure (data->findByCode (id).yield));      // until the new ones come
    EXPECT_EQ (data->getTicked().size(), 1u);
    data->setAllTicked (true);
    data->toggleTicked (0);
    EXPECT_FALSE (data->isAllTicked());
    // There are two strategies, so 7 is out of range; that gives an empty item.
    EXPECT_TRUE (data->getItem (7).isEmpty());

    // The answer names s2 alone, which leaves the other strategy without a yield. An unknown yield
    // must stand last in both directions and not be sorted as a very large or very small number.
    services::answerNext ("xgcl::getRevenue", R"({"data":[{"id":"s2","yield":0.5}]})");
    data->reload();
    ASSERT_TRUE (test::waitFor ([&] { return data->findByCode ("s2").yield == 0.5; }));
    for (bool largestFirst : { true, false })
    {
        data->sort (291, largestFirst);
        EXPECT_EQ (data->getItem (0).id, "s2");                 // what is unknown stands last
    }

    mdlink::market::settle();                                   // none of the answers before is among the held ones
    // The queued answer belongs to the first of the two requests, and only that one is released.
    // Its figure must be taken although a newer request is still open; otherwise a slow service
    // that is asked repeatedly would not get a figure through.
    services::answerNext ("xgcl::getRevenue", R"({"data":[{"id":"s2","yield":0.25}]})");
    mdlink::market::hold (true);
    data->requestRevenue();
    data->requestRevenue();                                     // the service takes its time
    ASSERT_TRUE (test::waitFor ([] { return mdlink::market::held().size() == 2; }));
    mdlink::market::release (mdlink::market::held().front().id);
    EXPECT_TRUE (test::waitFor ([&] { return data->findByCode ("s2").yield == 0.25; }));
    mdlink::market::hold (false);
}

//==============================================================================
TEST (ConditionLines, OfASavedStrategy)
{
    XgStrategyRecord strategy;
    // The line with the empty value is left out, so one of the two remains. The line break within
    // the other value becomes a semicolon and two spaces.
    strategy.tiaoJianSelectTree = String::fromUTF8 (R"({"stockFilter":null,"transactionModel":{"title":"交易模型","child":[{"key":"卖出信号","value":"均线死叉\n跌破均线"},{"key":"持有天数","value":""}]}})");
    const auto lines = [&] (const char* params)
    {
        strategy.tiaoJianTree = String::fromUTF8 (params);
        String all;
        for (const auto& line : ConditionTexts (strategy).conditions)
            all << line.joinIntoString ("|") << ";";
        return all;
    };
    // The four conditions take different ways. A description equal to the title is not repeated; a
    // custom range is put together from its two limits; a condition with a filled andOrList uses
    // its description; and one with an empty list and no limits shows just its name.
    EXPECT_EQ (lines (R"({"params":[{"selectTitle":"市盈率","titles":"0至20","selectDesc":"0至20"},
                         {"selectTitle":"成交额","titles":"自定义","canMinCustom":"100000000","canMaxCustom":"500000000"},
                         {"selectTitle":"主力净额","titles":"自定义","andOrList":[{}],"selectDesc":"5日:1亿-2亿"},{"selectTitle":"股价","titles":"自定义","andOrList":[]}]})"),
               String::fromUTF8 ("市盈率|0至20;成交额|100000000-500000000;主力净额|5日:1亿-2亿;股价;"));
    const auto model = ConditionTexts (strategy).model;
    ASSERT_EQ (model.size(), 1u);
    EXPECT_EQ (model[0].joinIntoString ("|"), String::fromUTF8 ("卖出信号|均线死叉;  跌破均线"));
    // Parameters that cannot be parsed give no conditions, and the model is then empty as well,
    // although its own text has not changed.
    EXPECT_EQ (lines ("{"), "");
    EXPECT_TRUE (ConditionTexts (strategy).model.empty());
}
