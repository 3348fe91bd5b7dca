// K-lines of all periods, their times, paging back, ex-right days, and the past minutes of a day.

#include "Market.h"

#include "mdlink/market/TradingDays.h"

using namespace test;
using mdlink::market::timeText;

namespace {

struct Bars : Market { Bars() : Market ("2024-01-05 14:10:20") {} };

TEST_F (Bars, TimesOfTheNewestBars)
{
    struct Row { int period; const char* last; const char* before; };
    for (const auto& row : std::initializer_list<Row> {
             { 0, "2024-01-05 14:11:00", "2024-01-05 14:10:00" }, { 1, "2024-01-05 14:15:00", "2024-01-05 14:10:00" },
             { 2, "2024-01-05 14:15:00", "2024-01-05 14:00:00" }, { 3, "2024-01-05 14:30:00", "2024-01-05 14:00:00" },
             { 4, "2024-01-05 15:00:00", "2024-01-05 14:00:00" }, { 5, "2024-01-05 00:00:00", "2024-01-04 00:00:00" },
             { 6, "2024-01-02 00:00:00", "2023-12-25 00:00:00" }, { 7, "2024-01-02 00:00:00", "2023-12-01 00:00:00" },
             { 8, "2024-01-02 00:00:00", "2023-10-09 00:00:00" }, { 9, "2024-01-02 00:00:00", "2023-07-03 00:00:00" },
             { 10, "2024-01-02 00:00:00", "2023-01-02 00:00:00" } })
    {
        const auto bars = kline (request ("SH600000", row.period, 2)).record.bars;
        ASSERT_EQ (bars.size(), 2u) << row.period;
        EXPECT_EQ (timeText (bars[1].time), row.last) << row.period;
        EXPECT_EQ (timeText (bars[0].time), row.before) << row.period;
    }
}

// Every period tells the same story, whoever adds it up.
TEST_F (Bars, LongerBarsAddUpShorterOnes)
{
    const auto sum = [] (int period, std::int64_t from)
    {
        v1::HisQuote all;
        for (const auto& bar : kline (request ("SZ300001", period, 100000)).record.bars)
            if (bar.time >= from)
            {
                all.open = all.volume == 0 ? bar.open : all.open;
                all.high = std::max (all.high, bar.high);
                all.low = all.volume == 0 ? bar.low : std::min (all.low, bar.low);
                all.close = bar.close;
                all.volume += bar.volume;
                all.amount += bar.amount;
            }
        return all;
    };
    const auto from = at ("2023-12-04 00:00:00"), days = at ("2023-12-04 00:00:00");
    const auto expected = sum (5, days);
    for (int period : { 0, 1, 2, 3, 4, 6 })
    {
        const auto found = sum (period, from);
        EXPECT_TRUE (found.open == expected.open && found.high == expected.high && found.low == expected.low && found.close == expected.close) << period;
        EXPECT_EQ (found.volume, expected.volume) << period;
        EXPECT_NEAR (found.amount, expected.amount, 1e-6 * expected.amount) << period;
    }
}

// Paging back from a loaded bar brings that bar and older ones until the history ends.
TEST_F (Bars, PagingBackReachesTheFirstDay)
{
    auto page = kline (request ("SH600000", 5, 700));
    std::size_t days = page.record.bars.size();
    int pages = 1;
    while (page.indicator == mdlink::indicatorDone)
    {
        const auto oldest = page.record.bars.front().time;
        page = kline (request ("SH600000", 5, 700, oldest));
        ASSERT_EQ (page.record.bars.back().time, oldest);
        days += page.record.bars.size() - 1;
        ASSERT_LT (++pages, 10);
    }
    EXPECT_EQ (timeText (page.record.bars.front().time), "2016-01-04 00:00:00");
    EXPECT_EQ (days, kline (request ("SH600000", 5, 100000)).record.bars.size());
    const auto unknown = kline (request ("SH999999", 5, 10));
    EXPECT_TRUE (unknown.record.bars.empty() && unknown.indicator == mdlink::indicatorFailed);
}

// After an ex-right day the reference is the adjusted close, so adjusted bars join without a gap.
TEST_F (Bars, ExRightDays)
{
    for (options.seed = 1; options.seed <= 6; ++options.seed)
    {
        SCOPED_TRACE (options.seed);
        restart();
        std::vector<v1::ExRight_t> events;
        mdlink::helper::get_exright_stock ("SH600000", events);
        ASSERT_EQ (events.size(), 8u);                                  // one a year
        const auto record = kline (request ("SH600000", 5, 100000)).record;
        const auto former = mdlink::helper::to_former_kline (record), latter = mdlink::helper::to_latter_kline (record);
        EXPECT_EQ (former.back().close, record.bars.back().close);
        EXPECT_EQ (latter.front().close, record.bars.front().close);
        double earlier = 1, all = 1;                                    // how many shares one has become
        for (const auto& event : events)
            all *= 1 + event.bonus;
        for (const auto& event : events)
        {
            std::size_t i = 0;
            while (record.bars[i].time < event.time)
                ++i;
            const double close = record.bars[i - 1].close, next = (close - event.cash) / (1 + event.bonus);
            EXPECT_NEAR (mdlink::helper::to_formaer_kline ({ event }, close, record.bars[i - 1].time), next, 1e-9);
            const double gap = record.bars[i].open - next;
            earlier *= 1 + event.bonus;
            EXPECT_NEAR ((former[i].open - former[i - 1].close) * all / earlier, gap, 1e-9);
            EXPECT_NEAR ((latter[i].open - latter[i - 1].close) / earlier, gap, 1e-9);
            std::map<std::string, std::int64_t> shares;
            mdlink::QNdata_getStockCapital ("SH600000", shares);
            EXPECT_EQ (shares.contains (mdlink::market::dateText (event.time)), event.bonus > 0);
        }
        EXPECT_GE (mdlink::QNdata_getCapital ("SH600000", at (time)), mdlink::QNdata_getCapital ("SH600000", at ("2016-01-04 00:00:00")));
        EXPECT_EQ (mdlink::QNdata_getCapital ("SH000001", at (time)), 0);
        const auto weeks = kline (request ("SH600000", 6, 100000, 2147483647, 1)).record;
        EXPECT_TRUE (weeks.exRights.empty());
        EXPECT_NEAR (weeks.bars.front().open, former.front().open, 1e-9);
    }
}

TEST_F (Bars, PastMinutes)
{
    const auto ask = [] (const std::string& code, const char* day)
    {
        veltra::MinChart chart;
        mdlink::getHisMin (code, at (day), [&] (const veltra::MinChart& c, mdlink::getter_indicator i)
        {
            chart = c;
            EXPECT_EQ (i, mdlink::indicatorDone);
        });
        mdlink::market::settle();
        return chart;
    };
    const auto day = ask ("SH600000", "2020-03-04 13:00:00");
    EXPECT_EQ (day.minutes.size(), 241u);
    EXPECT_EQ (day.auction.size(), 61u);
    for (std::size_t m : { 238, 239 })                              // orders wait for the closing auction
        EXPECT_TRUE (day.minutes[m].volume == 0 && day.minutes[m].price == day.minutes[237].price);
    EXPECT_GT (day.minutes[240].volume, 0);
    EXPECT_TRUE (day.head.code.ends_with (",SH600000"));
    EXPECT_EQ (std::stod (day.head.code), day.head.preClose);
    EXPECT_EQ (ask ("SH688001", "2020-03-04 13:00:00").minutes.size(), 266u);
    for (const auto& none : { ask ("SH600000", "2020-03-07 10:00:00"), ask ("SH600000", "2024-01-08 10:00:00"), ask ("SH999999", "2020-03-04 10:00:00") })
        EXPECT_TRUE (none.minutes.empty() && none.auction.empty() && none.head.code.empty());
}

}
