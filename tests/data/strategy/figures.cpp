/*
 * Checks how figures of a trading strategy are turned into text and colour, and how the objects
 * that fetch them behave when answers come late. The objects send their requests to a built-in
 * market and report through callbacks, which run while the test turns the message loop. Holding
 * the market's answers back lets a test fix the order in which things happen. The user has to be
 * signed in before the data objects are made, and these end before the user manager is released.
 */
#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/strategy/CTradeStrategyDetailData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"

namespace services = mdlink::services;

TEST (StrategyFigures, AreShownAsTheyAreReadAndNeverAsNothing)
{
    // Counted without commas, 123456789012.34 has 15 characters and is written out, while its
    // negative and 1500000000000.00 have 16 and change to exponents. 1e-9 as a percentage would
    // round to 0.00%, so it becomes 1E-7%. The largest 32-bit integer stands for no value and
    // gives "--", as do null, objects and booleans; a number in quotes still counts as one.
    const struct { const char* json; bool bySign, percent; int decimals; bool grouped; const char* text; std::uint32_t colour; } cases[] = {
        { "0.1234", true, true, 2, false, "12.34%", risingFigure },           { "-0.05", true, true, 2, false, "-5.00%", fallingFigure },
        { "0", true, true, 2, false, "0.00%", plainFigure },                  { "null", true, true, 2, false, "--", plainFigure },
        { "-0.2", false, true, 2, false, "-20.00%", plainFigure },            { "12345.678", true, false, 2, true, "12,345.68", risingFigure },
        { "123456789012.34", true, false, 2, true, "123,456,789,012.34", risingFigure },
        { "-123456789012.34", true, false, 2, true, "-1.23E+11", fallingFigure },
        { "1.5e12", false, false, 2, false, "1.5E+12", plainFigure },         { "1e-9", false, true, 2, false, "1E-7%", plainFigure },
        { "2147483647", true, false, 2, false, "--", plainFigure },           { "3", true, false, 0, false, "3", risingFigure },
        { "\"0.05\"", true, true, 2, false, "5.00%", risingFigure },          { "\"--\"", true, true, 2, false, "--", plainFigure },
        { "{}", false, false, 2, false, "--", plainFigure },                  { "true", false, false, 2, false, "--", plainFigure } };

    for (auto& c : cases)
    {
        // JSON::parse accepts just an object or an array at the top level, so the bare value is
        // wrapped in an object and taken out again.
        const auto [text, colour] = CTradeStrategyDetailData::formatMetric (juce::JSON::parse (juce::String (R"({"x":)") + c.json + "}")["x"],
                                                                            c.bySign, c.percent, c.decimals, c.grouped);
        EXPECT_EQ (text, c.text) << c.json;
        EXPECT_EQ (colour, c.colour) << c.json;
    }
}

// The service answers on threads of its own; pages come and go meanwhile. For the sanitizers.
TEST (TradeDetail, GoesWhileAnswersAreOnTheirWay)
{
    const test::BuiltInMarket market;
    test::signIn ("10001", "anna");
    int called = 0;

    for (int i = 0; i < 100; ++i)
    {
        // Both objects end with the round, with their requests possibly still under way. The
        // counter lives outside the loop, so a callback that comes after their end can still be
        // counted.
        CTradeStrategyDetailData data ("s1");
        TradeZongLanData overview;
        data.onSummary = [&] (auto&) { ++called; };
        overview.onOverviewChanged = [&] { ++called; };
        overview.requestOverview();
        test::runLoop (i % 5 == 0 ? 5 : 0);
    }

    // Without this the later check for zero would prove nothing, because callbacks that do not
    // work at all would pass it too.
    EXPECT_GT (called, 0);
    called = 0;
    mdlink::market::settle();
    test::runLoop (50);
    EXPECT_EQ (called, 0) << "after their end";
    CUserMgr::releaseInstance();
}

// A slow answer about the strategy shown before is nobody's any more.
TEST (TradeDetail, ShowsTheChosenStrategyOnly)
{
    const test::BuiltInMarket market;
    test::signIn ("10001", "anna");

    {
        // The constructor asks for s1 at once. Holding the answers makes sure that they arrive
        // after the change to s2, and the queued answers are used up in the order of the requests.
        mdlink::market::hold (true);
        services::answerNext ("strategyTrade_data::getStrategyTradeData", R"({"code":0,"data":{"strategyReturnRate":0.1}})");
        services::answerNext ("strategyTrade_data::getStrategyEarnings", R"({"code":0,"data":[{"date":"2023-05-05","profitRate":0.5,"hs300ProfitRate":0.1}]})");
        CTradeStrategyDetailData data ("s1");
        juce::String seen;
        data.onMetrics = [&] (auto& figures) { seen << figures[3].first << ";"; };
        data.onCurve = [&] (auto& own, auto&, auto& excess, double highest, double lowest)
        {
            for (size_t i = 0; i < own.size(); ++i)
                seen << juce::int64 (own[i].first) << " " << own[i].second << " " << juce::String (excess[i].second, 2) << " " << highest << " " << lowest << ";";
        };
        services::answerNext ("strategyTrade_data::getStrategyTradeData", R"({"code":0,"data":{"strategyReturnRate":0.2}})");
        // Both entries mean the same day in different spellings, and the later one wins: 0.05, not
        // 1. The excess is 0.05 - 0.02 = 0.03, the highest value is the strategy's 0.05 and the
        // lowest the index's 0.02. 1683302400 is midnight of 2023-05-06 at UTC+8.
        services::answerNext ("strategyTrade_data::getStrategyEarnings",
            R"({"code":0,"data":[{"date":"2023-5-6","profitRate":1,"hs300ProfitRate":1},{"date":"2023-05-06 15:00:00","profitRate":0.05,"hs300ProfitRate":0.02}]})");
        data.setStrategy ("s2");
        mdlink::market::hold (false);
        EXPECT_TRUE (test::waitFor ([&] { return seen.contains ("1683302400"); }));
        test::runLoop (50);
        EXPECT_EQ (seen, "20.00%;1683302400 0.05 0.03 0.05 0.02;");
    }

    CUserMgr::releaseInstance();
}

TEST (TradeDetail, ItsCurveGoesOnAtEachClose)
{
    const test::BuiltInMarket market;
    test::signIn();
    {
        CTradeStrategyDetailData data ("s1");
        size_t days = 0;
        data.onCurve = [&] (auto& own, auto&&...) { days = own.size(); };
        EXPECT_TRUE (test::waitFor ([&] { return days > 0; }, 30000));
        // The length of the built-in history does not matter here; what counts is that passing the
        // close adds exactly one day to a curve already shown.
        const auto before = days;
        mdlink::market::setClock (test::marketTime ("2024-01-05 15:10:00"));
        EXPECT_TRUE (test::waitFor ([&] { return days == before + 1; }, 30000));
    }
    CUserMgr::releaseInstance();
}
