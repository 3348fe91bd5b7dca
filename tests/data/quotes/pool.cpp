/*
 * Checks the stock pool: how a service answer becomes records, how they are sorted and reordered,
 * and what is kept for today and for earlier results. Results arrive through onDataReady on the
 * message loop, so each step waits for its count before it reads rows.
 */
#include <gtest/gtest.h>

#include "data/quotes/StockPoolData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"

using Codes = std::vector<std::string>;

TEST (StockPool, SortsByWhatTheServiceSays)
{
    const test::BuiltInMarket market;
    auto pool = std::make_shared<StockPoolData>();
    int answers = 0;
    pool->onDataReady = [&] { ++answers; };
    // Feeds an answer straight into the handler, so the test does not depend on what the market
    // would send.
    pool->makeResultHandler() (R"([{"secCode":"SH600000","holdingDays":12,"buyTime":"2023-01-12","cost_price":12345},
        {"secCode":"SH600001","holdingDays":3,"buyTime":"2023-01-05","cost_price":900},
        {"secCode":"SH600002","holdingDays":30,"buyTime":"2023-02-01","cost_price":12399}])", {}, mdlink::indicatorDone);
    ASSERT_TRUE (test::waitFor ([&] { return answers == 1; }));

    // Days, dates and costs all rise from SH600001 over SH600000 to SH600002. Compared as text, 12
    // days would come before 3.
    struct { int field; bool descending; Codes expected; } cases[]
    {
        { 296, true, { "SH600002", "SH600000", "SH600001" } }, { 296, false, { "SH600001", "SH600000", "SH600002" } },
        { 298, false, { "SH600001", "SH600000", "SH600002" } }, { 294, false, { "SH600001", "SH600000", "SH600002" } },
        { 305, true, { "SH600001", "SH600000", "SH600002" } }
    };
    for (auto& c : cases)
    {
        pool->sortRecords (c.field, c.descending);
        EXPECT_EQ (pool->getCodes(), c.expected) << c.field;
    }
    // The pool keeps only codes that are in both lists, once each: SZ000001 is unknown to it, the
    // second SH600002 adds nothing, and SH600001 is not asked for and goes.
    pool->reorderByCodes ({ "SH600002", "SZ000001", "SH600000", "SH600002" });
    EXPECT_EQ (pool->getCodes(), Codes ({ "SH600002", "SH600000" }));
}

TEST (StockPool, AsksForTodayAndKeepsEarlierResultsAsText)
{
    const test::BuiltInMarket market;
    auto pool = std::make_shared<StockPoolData>();
    int answers = 0;
    pool->onDataReady = [&] { ++answers; };
    pool->requestResult (0);
    ASSERT_TRUE (test::waitFor ([&] { return answers == 1; }));
    EXPECT_EQ (pool->getRows().size(), 20u);

    // An earlier result leaves the 20 rows of today in place and is kept as text.
    pool->requestResult (5);
    ASSERT_TRUE (test::waitFor ([&] { return answers == 2; }));
    EXPECT_EQ (pool->getRows().size(), 20u);
    EXPECT_NE (pool->getResultText().find ("stockList"), std::string::npos);

    pool->requestResult (0);
    // The answer is still to come when the pool goes; it must not call onDataReady, so the count
    // stays at 2.
    pool = nullptr;
    mdlink::market::settle();
    test::runLoop (20);
    EXPECT_EQ (answers, 2);
}
