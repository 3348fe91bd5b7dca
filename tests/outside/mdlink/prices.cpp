// The numbers of the built-in market: how those of every instrument fit together, and that the past stays as it was.

#include "Market.h"

#include <array>
#include <cmath>
#include <map>
#include <set>

using namespace test;

namespace {

struct FirstDays : Market { FirstDays() : Market ("2016-01-06 16:00:00", 200) {} };

// Years later, and after a new start, the past is the same; another seed has another one.
TEST_F (FirstDays, StayAsTheyWere)
{
    const auto firstDays = []
    {
        auto bars = kline (request ("SH600000", 5, 100000)).record.bars;
        bars.resize (3);
        std::vector<std::array<double, 5>> found;
        for (const auto& bar : bars)
            found.push_back ({ bar.open, bar.high, bar.low, bar.close, double (bar.volume) });
        return found;
    };
    const auto then = firstDays();
    EXPECT_GT (then.back().front(), 0);
    EXPECT_EQ (v1::QNdata_GetCNName ("SH600000"), "岚川银行");
    time = "2024-01-05 16:00:00";
    restart();
    EXPECT_EQ (firstDays(), then);
    ++options.seed;
    restart();
    EXPECT_NE (firstDays(), then);
}

#if defined (__SANITIZE_ADDRESS__) || defined (__SANITIZE_THREAD__)
constexpr int every = 10;                // of the instruments: ten times slower there
#else
constexpr int every = 1;
#endif

struct WholeMarket : Market { WholeMarket() : Market ("2024-01-05 14:30:00", 5000) {} };

// One day seen through the quote, the day bar, the minutes, the ticks and the price levels is one day.
TEST_F (WholeMarket, FiguresOfEveryInstrumentFitTogether)
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_19", all);
    ASSERT_GT (all.stocks.size(), 5000u);
    int suspended = 0, number = 0;
    for (const auto& code : all.stocks)
    {
        if (number++ % every != 0)
            continue;
        SCOPED_TRACE (code);
        const auto quote = mdlink::market::quote (code);
        const auto& d = quote.dyna;
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        Stream<mdlink::FetchTicks> ticks (code);
        Stream<mdlink::FetchPriVol> levels (code);
        veltra::MinChart chart;
        mdlink::getHisMin (code, at ("2024-01-05 00:00:00"), [&] (const veltra::MinChart& c, mdlink::getter_indicator) { chart = c; });
        const auto bars = kline (request (code, 5, 1)).record.bars;
        const auto tickList = ticks.take().records.at (0).ticks;
        const auto levelList = levels.take().records.at (0).levels;
        if (quote.status == 8)
        {
            ++suspended;
            ASSERT_TRUE (chart.minutes.empty() && tickList.empty() && levelList.empty() && d.volume == 0);
            ASSERT_TRUE (bars.at (0).time < at ("2024-01-05 00:00:00"));
            ASSERT_EQ (d.lastPrice, d.preClose);
            continue;
        }
        const auto& bar = bars.at (0);
        ASSERT_EQ (bar.time, at ("2024-01-05 00:00:00"));
        ASSERT_TRUE (bar.open == d.openPrice && bar.high == d.highPrice && bar.low == d.lowPrice && bar.close == d.lastPrice && bar.volume == d.volume);
        ASSERT_NEAR (bar.amount, d.amount, 1e-6 * d.amount);

        ASSERT_EQ (chart.minutes.size(), 211u);
        ASSERT_EQ (chart.auction.size(), 61u);
        std::int64_t volume = 0;
        double amount = 0;
        for (const auto& m : chart.minutes)
        {
            volume += m.volume;
            amount += m.amount;
            ASSERT_TRUE (m.price <= bar.high && m.price >= bar.low);
            ASSERT_TRUE (m.average <= bar.high * 1.0000001 && m.average >= bar.low * 0.9999999);
        }
        ASSERT_EQ (volume, bar.volume);
        ASSERT_NEAR (amount, bar.amount, 1e-6 * amount);
        ASSERT_EQ (chart.minutes.back().price, bar.close);
        ASSERT_EQ (chart.auction.back().price, bar.open);

        std::int64_t ofTicks = 0, ofLevels = 0, trades = 0;
        double high = 0, low = 1e9, outer = 0;
        for (const auto& t : tickList)
        {
            ofTicks += t.volume;
            trades += t.tradeCount;
            high = std::max (high, t.price);
            low = std::min (low, t.price);
            outer += t.direction == 1 ? double (t.volume) : 0;
        }
        for (const auto& l : levelList)
            ofLevels += l.buyVolume + l.sellVolume + l.otherVolume;
        ASSERT_TRUE (ofTicks == bar.volume && ofLevels == bar.volume && trades == d.tradeCount);
        ASSERT_TRUE (high == bar.high && low == bar.low);
        ASSERT_EQ (tickList.back().volume, d.lastVolume);
        ASSERT_NEAR (outer, d.outerVolume, 0.01 * double (d.volume) + 100 * std::sqrt (double (tickList.size())));    // whole lots

        ASSERT_TRUE (d.limitUpPrice == 0 || (bar.high <= d.limitUpPrice && bar.low >= d.limitDownPrice && d.limitUpPrice > d.preClose));
        if (! info.isIndex())
        {
            const auto& f = quote.five;
            const double best = f.buyPrices[0] > 0 ? f.buyPrices[0] : f.sellPrices[0];
            ASSERT_TRUE (d.lastPrice == f.buyPrices[0] || d.lastPrice == f.sellPrices[0]);
            ASSERT_GT (best, 0);
            for (int i = 1; i < 5; ++i)
                ASSERT_TRUE ((f.buyPrices[i] == 0 || f.buyPrices[i] < f.buyPrices[i - 1]) && (f.sellPrices[i] == 0 || f.sellPrices[i] > f.sellPrices[i - 1]));
        }
        for (double x : { d.amount, d.averagePrice, d.volumeRatio, d.turnoverRate, d.floatMarketValue, d.totalMarketValue, d.change20Day })
            ASSERT_TRUE (std::isfinite (x));
    }
    EXPECT_GT (suspended, 0);
    EXPECT_LT (suspended, 50);
}

// Who waits at a limit for somebody on the other side waits there through the closing auction, too: not all day is so much traded.
TEST_F (WholeMarket, AQueueAtALimitStaysUntilTheClose)
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    std::map<std::string, double> queues;
    for (const char* moment : { "2024-01-05 14:56:57", "2024-01-05 14:57:03", "2024-01-05 14:59:57", "2024-01-05 15:00:00" })
    {
        mdlink::market::setClock (at (moment));
        for (const auto& code : all.stocks)
        {
            const auto quote = mdlink::market::quote (code);
            const auto& d = quote.dyna;
            const int way = d.lastPrice == d.limitUpPrice ? 1 : d.lastPrice == d.limitDownPrice ? -1 : 0;
            if (way == 0 || quote.status == 8)
                continue;
            const double waiting = way * quote.five.orderDiff, before = queues.emplace (code, waiting).first->second;
            EXPECT_NEAR (waiting, before, 0.1 * before) << code << " " << moment;
            EXPECT_GT (waiting, d.volume) << code << " " << moment;
        }
    }
    EXPECT_GT (queues.size(), 5u);
}

TEST_F (WholeMarket, MembersOfEveryBlockExist)
{
    std::vector<std::string> ids { "qn_1_sec_8", "SHind365", "SZI00051", "SZI00052", "SZI00131", "qn_1_sec_101", "SHind366", "SZI00132",
        "qn_1_sec_1", "qn_1_sec_5", "qn_1_sec_3", "qn_1_sec_4", "qn_1_sec_2", "qn_1_sec_6", "qn_1_sec_7", "qn_1_sec_103", "qn_1_sec_10",
        "qn_3_000300", "qn_3_000016", "qn_3_000905", "HS_A", "SZ_KC", "SH000001", "SZ399106", "BK110001" };
    for (int type = 1; type <= 3; ++type)
    {
        std::vector<v1::stBlock> sectors;
        EXPECT_EQ (v1::QNdata_GetBlockInfoWithType (type, sectors), type == 1 ? 20 : type == 2 ? 12 : 31);
        for (const auto& sector : sectors)
            ids.push_back (sector.blockId);
        const auto [smallest, largest] = std::minmax_element (sectors.begin(), sectors.end(), [] (auto& a, auto& b) { return a.stocks.size() < b.stocks.size(); });
        EXPECT_GT (largest->stocks.size(), (type == 2 ? 1 : 20) * smallest->stocks.size()) << largest->blockName << " and " << smallest->blockName;
    }
    for (const auto& id : ids)
    {
        v1::stBlock block;
        v1::QNdata_GetBlockInfo (id, block);
        EXPECT_FALSE (block.stocks.empty() || block.blockName.empty() || block.blockId.empty()) << id;
        EXPECT_TRUE (std::is_sorted (block.stocks.begin(), block.stocks.end())) << id;
        for (const auto& code : block.stocks)
            ASSERT_FALSE (v1::QNdata_GetCNName (code).empty()) << id << " " << code;
    }
    v1::stBlock block;
    v1::QNdata_GetBlockInfo ("qn_3_000905", block);
    EXPECT_EQ (block.stocks.size(), 500u);
    v1::QNdata_GetBlockInfo ("qn_1_sec_11", block);
    EXPECT_TRUE (block.blockId.empty() && block.stocks.empty());
}

// A company pays its owners out of its profit, and sells more when it earns more.
TEST_F (WholeMarket, DividendsAndGrowthFitTheEarnings)
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    int paying = 0, losing = 0;
    for (const auto& f : v1::QNdata_getFin ({ all.stocks.begin(), all.stocks.end() }))
    {
        std::vector<v1::ExRight_t> events;
        mdlink::helper::get_exright_stock (f->code, events);
        const bool pays = ! events.empty() && events.back().time > at ("2023-06-01 00:00:00");         // out of the latest profit
        paying += pays;
        losing += f->eps < 0;
        EXPECT_TRUE (! pays || f->eps > events.back().cash) << f->code << " earns " << f->eps << " and pays " << events.back().cash;
        EXPECT_TRUE (std::abs (f->yysrzzl()) < 25 || f->netProfitGrowth * f->yysrzzl() > 0) << f->code << " " << f->yysrzzl() << " " << f->netProfitGrowth;
    }
    EXPECT_GT (paying, losing);
    EXPECT_GT (losing, 100);
}

// Sums over the sizes of money are the amount, their nets cancel out, and the flow bars stand at the times of the bars.
TEST_F (WholeMarket, MoneyFlowFollowsTheBars)
{
    const auto day = mdlink::market::quote ("SH600000").dyna;
    for (int period : { 0, 4, 5, 7 })
    {
        const auto asked = request ("SH600000", period, 30);
        const auto bars = kline (asked).record.bars;
        std::vector<v1::FundFlow> flows;
        mdlink::GetFundK (asked, [&] (const veltra::FundFlowCandleStickResponse& r, mdlink::getter_indicator) { flows = mdlink::helper::to_fundflow (r); });
        mdlink::market::settle();
        ASSERT_EQ (flows.size(), 30u);
        for (std::size_t i = 0; i < flows.size(); ++i)
        {
            const auto& f = flows[i];
            std::int64_t total = 0, net = 0;
            for (const auto* size : { &f.superLarge, &f.large, &f.middle, &f.small })
            {
                total += size->in + size->out;
                net += size->in - size->out;
            }
            EXPECT_EQ (f.time, bars[i].time);
            EXPECT_NEAR (double (total), bars[i].amount, 5);
            EXPECT_NEAR (double (net), 0, 5 + 1e-8 * std::max (bars[i].amount, day.amount));    // as exact as a day's money is kept
        }
    }
    const auto days = mdlink::market::dayFlows ("SH600000", 12);
    EXPECT_EQ (days.back().mainNet, day.mainNet);
    EXPECT_EQ (days.back().mainNet3Day, days[9].mainNet + days[10].mainNet + days[11].mainNet);
}

// Who buys what has risen most, where somebody sells it the next morning, earns no more than others: else every strategy would.
TEST_F (WholeMarket, NobodyEarnsByFollowing)
{
    constexpr std::size_t days = 600, held = 5, leaders = 10;
    std::map<std::int64_t, std::multimap<double, double, std::greater<>>> evenings;        // rise of the day, gain of the next ones
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    int number = 0;
    for (const auto& code : all.stocks)
    {
        if (number++ % 10 != 0)
            continue;
        const auto bars = mdlink::market::dayBars (code, days);
        for (std::size_t i = 1; i + held < bars.size(); ++i)
            if (bars[i + 1].low < bars[i + 1].high)
                evenings[bars[i].time].emplace (bars[i].close / bars[i - 1].close, bars[i + held].close / bars[i + 1].open - 1);
    }
    double ofLeaders = 0, ofAll = 0;
    for (const auto& [time, shares] : evenings)
    {
        std::size_t place = 0;
        for (const auto& [rise, gain] : shares)
        {
            ofLeaders += place++ < leaders ? gain / double (std::min (leaders, shares.size())) : 0;
            ofAll += gain / double (shares.size());
        }
    }
    EXPECT_NEAR (ofLeaders / double (evenings.size()), ofAll / double (evenings.size()), 0.005);
}

}
