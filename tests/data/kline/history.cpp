#include <gtest/gtest.h>

#include "Bars.h"
#include "data/formula/CFormulaMgr.h"
#include "data/kline/CK_HistoryDataMgr.h"
#include "data/kline/K_HistoryData.h"

namespace {

struct History : testing::Test
{
    ~History() override  { CK_HistoryDataMgr::releaseInstance(); }

    int wait (const char* key, const char* code, int count, KBars& out)
    {
        int got = 0;
        test::waitFor ([&] { return (got = manager.getHistory (key, code, 5, 1, count, out)) > 0; });
        return got;
    }

    test::BuiltInMarket market;
    CK_HistoryDataMgr& manager = *CK_HistoryDataMgr::getInstance();
};

}

TEST_F (History, KeepsTheBarsOfEveryAsker)
{
    int told = 0;
    EXPECT_EQ (manager.listeners.add ({}), -1);
    manager.listeners.add ([&] { ++told; });
    KBars first, second;
    mdlink::market::hold (true);
    for (int i = 0; i < 2; ++i)
    {
        EXPECT_EQ (manager.getHistory ("page", "SH600010", 5, 1, 100, first), 0);
        ASSERT_TRUE (test::waitFor ([] { return test::OwnAnswers::find ("GetKline").id != 0; }));
        mdlink::market::fail (test::OwnAnswers::find ("GetKline").id);
        mdlink::market::settle();
        test::runLoop (5);
        EXPECT_EQ (told, 1) << "an empty answer is told once: who asks after every one would never end";
    }
    mdlink::market::hold (false);

    EXPECT_EQ (manager.getHistory ("page", "SH600000", 5, 1, 100, first), 0);
    EXPECT_EQ (manager.getHistory ("page", "SZ000001", 5, 1, 100, second), 0);
    EXPECT_TRUE (manager.isLoading ("page", "SH600000", 5, 1));
    EXPECT_EQ (wait ("page", "SH600000", 100, first), 100);
    EXPECT_EQ (wait ("page", "SZ000001", 100, second), 100);
    EXPECT_EQ (manager.getHistory ("page", "SH600000", 5, 1, 60, first), 100) << "the other stock took nothing away";
    const int before = told;
    EXPECT_GE (before, 2);
    EXPECT_EQ (wait ("page", "SH600000", 300, first), 300);
}

// Whoever asks before the day begins gets the older bars anew when it has.
TEST (HistoryOvernight, KnowsAnExRightEventFromTheBeginningOfItsDay)
{
    test::ExRightEve market;
    mdlink::market::setClock (market.event.time + 8 * 3600);
    K_HistoryData history ("page", "SH600000", dayPeriod, CK_Data::forwardAdjusted);
    history.request (50);
    ASSERT_TRUE (test::waitFor ([&] { return ! history.getBars().isEmpty(); }));
    const double close = history.getBars()[0].close;
    market.beginDay();
    EXPECT_TRUE (test::waitFor ([&] { history.request (50); return std::abs (history.getBars()[0].close - market.after (close)) < 1e-9; }));
}

TEST_F (History, WritesBarsAndFormulaLinesForWebPages)
{
    KBars bars;
    ASSERT_GT (wait ("page", "SH600000", 50, bars), 0);
    const auto data = juce::JSON::parse (CK_HistoryDataMgr::buildKDataJson ("SH600000", bars));
    EXPECT_EQ (data["stock"].toString(), "SH600000");
    EXPECT_TRUE (data["name"].toString().isNotEmpty());
    ASSERT_EQ (data["data"].size(), 50);
    EXPECT_EQ (juce::int64 (data["data"][7]["time"]), bars[7].time);
    EXPECT_EQ (double (data["data"][7]["close"]), bars[7].close);
    EXPECT_EQ (juce::int64 (data["data"][7]["vol"]), bars[7].volume);
    EXPECT_TRUE (CK_HistoryDataMgr::buildKDataJson ("SH600000", {}).isEmpty());

    const auto formula = CFormula::create (CFormula::indicator);
    formula->setName ("TWICE");
    formula->setSourceText ("DOUBLED:C*2;");
    CFormulaMgr::getInstance()->addFormula (formula);
    test::waitFor ([&] { return ! manager.runFormula ("TWICE", "SH600000", 50).empty(); });
    const auto lines = juce::JSON::parse (CK_HistoryDataMgr::buildFormulaJson ("SH600000", manager.runFormula ("TWICE", "SH600000", 50)));
    EXPECT_TRUE (bool (lines["hasFormula"]));
    EXPECT_EQ (lines["data"][0]["lineName"].toString(), "DOUBLED");
    EXPECT_EQ (int (lines["data"][0]["validpos"]), 0);
    EXPECT_DOUBLE_EQ (double (lines["data"][0]["lineData"][49]), bars[49].close * 2);
    EXPECT_TRUE (manager.runFormula ("no such formula", "SH600000", 50).empty());
}
