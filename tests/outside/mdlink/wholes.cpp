// Indices and sectors against their members; what the minute stream says of single instruments; money flow of past days.

#include "Market.h"

#include <cmath>
#include <map>
#include <set>

using namespace test;

namespace {

struct Wholes : Market { Wholes() : Market ("2024-01-05 10:30:00", 600) {} };

TEST_F (Wholes, EverySectorHasMembersOfItsOwn)
{
    std::set<std::list<std::string>> all;
    std::size_t count = 0;
    for (int type = 1; type <= 3; ++type)
    {
        std::vector<v1::stBlock> sectors;
        v1::QNdata_GetBlockInfoWithType (type, sectors);
        for (auto& sector : sectors)
            all.insert (sector.stocks);
        count += sectors.size();
    }
    EXPECT_EQ (all.size(), count);
    std::vector<v1::stBlock> related;
    v1::QNdata_getRelationBlockWithObj ("SH600000", related);
    EXPECT_GE (related.size(), 2u);                                 // its industry, its region, any number of concepts
    for (const auto& sector : related)
        EXPECT_TRUE (std::find (sector.stocks.begin(), sector.stocks.end(), "SH600000") != sector.stocks.end()) << sector.blockName;
}

// At any moment the change is the mean of the members' changes, weighted by the value of their free shares. New ones without a
// limit do not move it yet, but what is traded of them counts.
TEST_F (Wholes, MoveAsTheirMembersDo)
{
    for (const char* moment : { "2024-01-05 10:30:00", "2024-01-05 14:17:33", "2024-01-05 16:00:00" })
    {
        mdlink::market::setClock (at (moment));
        for (const char* code : { "SH000001", "SZ399006", "SH000300", "BK110001", "BK120003", "BK130012" })
        {
            v1::stBlock block;
            v1::QNdata_GetBlockInfo (code, block);
            double before = 0, now = 0, amount = 0, net = 0, step = 0;              // the last: of every member's price
            std::int64_t volume = 0;
            for (const auto& member : block.stocks)
            {
                const auto d = mdlink::market::quote (member).dyna;
                amount += d.amount;
                net += double (d.mainNet);
                volume += d.volume;
                v1::ObjInfo info;
                v1::QNdata_GetGoodsinfo (info, member, 0);
                if (info.limitRatio == 0)
                    continue;
                before += d.preClose * info.floatShares;
                now += d.lastPrice * info.floatShares;
                step += 0.01 * info.floatShares;
            }
            const auto d = mdlink::market::quote (code).dyna;
            EXPECT_NEAR (d.changeRatio, (now / before - 1) * 100, 100 * step / before) << code << " " << moment;
            EXPECT_NEAR (d.floatMarketValue, now, step) << code;
            EXPECT_NEAR (double (d.volume), double (volume), 0.01 * double (volume)) << code;
            EXPECT_NEAR (d.amount, amount, 1e-3 * amount + 0.01 * double (volume)) << code << " " << moment;
            EXPECT_NEAR (double (d.mainNet), net, 1e-4 * amount) << code << " " << moment;
        }
    }
}

TEST_F (Wholes, TurnoverNeverFalls)
{
    for (const char* code : { "SH000001", "SZ399006", "BK110001" })
    {
        double before = 0;
        for (auto time = at ("2024-01-05 09:25:00"); time <= at ("2024-01-05 15:00:00"); time += time < at ("2024-01-05 14:56:00") ? 47 : 3)
        {
            mdlink::market::setClock (time);
            const double now = mdlink::market::quote (code).dyna.amount;
            ASSERT_GE (now, before) << code << " " << time;
            before = now;
        }
    }
}

// New shares count from the day on which they get a limit.
TEST_F (Wholes, AnIndexBeginsWithItsFirstMembers)
{
    v1::stBlock block;
    v1::QNdata_GetBlockInfo ("SH000688", block);
    const auto first = kline (request (block.stocks.front(), 5, 100000)).record.bars, bars = kline (request ("SH000688", 5, 100000)).record.bars;
    EXPECT_GE (first.front().time, at ("2019-07-01 00:00:00"));
    EXPECT_EQ (bars.front().time, first.at (5).time);
    EXPECT_GT (bars.front().volume, 0);
    EXPECT_EQ (kline (request ("SH000001", 5, 100000)).record.bars.front().time, at ("2016-01-04 00:00:00"));
}

// Past days, and the same days seen from later.
TEST_F (Wholes, HaveTheHistoryOfTheirMembers)
{
    const char* code = "BK110001";
    const auto bars = kline (request (code, 5, 300)).record.bars;
    v1::stBlock block;
    v1::QNdata_GetBlockInfo (code, block);
    std::map<std::int64_t, std::pair<double, double>> sums;                  // by day: value at the reference price and at the close
    for (const auto& member : block.stocks)
    {
        const auto record = kline (request (member, 5, 310)).record;
        const auto& raw = record.bars;
        std::size_t k = 1;
        for (const auto& day : bars)
        {
            while (k + 1 < raw.size() && raw[k + 1].time <= day.time)
                ++k;
            if (raw[k].time > day.time)
                continue;                                                    // not listed yet
            const double value = raw[k].close * double (mdlink::QNdata_getCapital (member, day.time));
            const bool isTraded = raw[k].time == day.time;                   // else suspended: it stands still
            std::vector<v1::ExRight_t> event;
            for (const auto& e : record.exRights)
                if (e.time > raw[k - 1].time && e.time <= raw[k].time)
                    event.push_back (e);
            const double reference = mdlink::helper::to_formaer_kline (event, raw[k - 1].close, raw[k - 1].time);
            sums[day.time].first += isTraded ? value * reference / raw[k].close : value;
            sums[day.time].second += value;
        }
    }
    ASSERT_EQ (bars.size(), 300u);
    for (std::size_t i = 1; i + 1 < bars.size(); i += 13)
        EXPECT_NEAR (bars[i].close / bars[i - 1].close, sums[bars[i].time].second / sums[bars[i].time].first, 0.0001) << i;

    const auto minutes = [&] (std::int64_t day)
    {
        std::vector<v1::HisQuote> found;
        mdlink::getHisMin (code, day, [&] (const veltra::MinChart& c, mdlink::getter_indicator) { found = c.minutes; });
        mdlink::market::settle();
        return found;
    };
    const auto day = bars[296];
    const auto then = minutes (day.time);
    ASSERT_EQ (then.size(), 241u);
    EXPECT_DOUBLE_EQ (then.back().price, day.close);
    mdlink::market::setClock (at ("2024-03-15 10:30:00"));
    const auto later = kline (request (code, 5, 300)).record.bars;
    const auto same = std::find_if (later.begin(), later.end(), [&] (auto& b) { return b.time == day.time; });
    ASSERT_NE (same, later.end());
    EXPECT_TRUE (same->open == day.open && same->high == day.high && same->low == day.low && same->close == day.close && same->volume == day.volume);
    const auto now = minutes (day.time);
    for (std::size_t m = 0; m < then.size(); m += 20)
        EXPECT_DOUBLE_EQ (now[m].price, then[m].price) << m;
}

TEST_F (Wholes, TheMinuteHeadTellsTheStatusOfItsInstrument)
{
    const auto statusOf = [] (const std::string& code) { return int (Stream<mdlink::FetchMinData> (code).take().records.at (0).head.status); };
    std::string suspended;
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    for (int day = 5; day < 26 && suspended.empty(); ++day)
    {
        mdlink::market::setClock (at ("2024-01-" + std::string (day < 10 ? "0" : "") + std::to_string (day) + " 10:30:00"));
        for (const auto& code : all.stocks)
            if (mdlink::market::quote (code).status == 8)
                suspended = code;
    }
    ASSERT_FALSE (suspended.empty());
    EXPECT_EQ (statusOf (suspended), 8);
    EXPECT_EQ (statusOf ("SH600000"), 4);
    mdlink::market::setClock (at ("2024-01-26 15:10:00"));
    EXPECT_EQ (statusOf ("SH688001"), 6);
    EXPECT_EQ (statusOf ("SH600000"), 7);
}

// A computer that sleeps from noon to another day.
TEST_F (Wholes, MinutesComeThatTheClockSleptThrough)
{
    Stream<mdlink::FetchMinData> stream ("SH600000");
    std::set<std::int64_t> times;
    const auto take = [&]
    {
        auto received = stream.take();
        for (auto& record : received.records)
            for (auto& minute : record.minutes)
                times.insert (minute.time);
        return received;
    };
    take();
    mdlink::market::setClock (at ("2024-01-10 10:00:00"));
    const auto received = take();
    const auto& head = received.records.back().head.code;
    EXPECT_EQ (std::count (head.begin(), head.end(), ','), 8) << "5 days at first, 3 more since";
    EXPECT_EQ (times.size(), 7u * 241 + 31);
}

// The sums of several days agree between the quote and the day bars, also around a suspension and after bonus shares.
TEST_F (Wholes, MoneyFlowOfThePastAgreesWithItself)
{
    struct Seen { double net3, net5, net10, strength; };
    std::map<std::string, std::map<std::int64_t, Seen>> seen;
    const std::vector<std::string> days { "2024-06-03", "2024-06-12", "2024-06-24", "2024-07-05", "2024-07-17" };
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    all.stocks.push_back ("BK110001");
    for (const auto& day : days)
    {
        mdlink::market::setClock (at (day + " 16:00:00"));
        for (const auto& code : all.stocks)
            if (mdlink::market::quote (code).status != 8)
            {
                const auto flow = Stream<mdlink::FundFullQuote> (code).take().records.at (0).flow;
                seen[code][at (day + " 00:00:00")] = { double (flow.mainNet3Day), double (flow.mainNet5Day), double (flow.mainNet10Day), flow.strength10Day };
            }
    }
    for (const auto& [code, flows] : seen)
        for (const auto& bar : mdlink::market::dayFlows (code, 40))
            if (const auto found = flows.find (bar.time); found != flows.end())
            {
                // whole yuan of two sizes of orders a day
                ASSERT_NEAR (double (bar.mainNet3Day), found->second.net3, 6) << code;
                ASSERT_NEAR (double (bar.mainNet5Day), found->second.net5, 10) << code;
                ASSERT_NEAR (double (bar.mainNet10Day), found->second.net10, 20) << code;
                ASSERT_NEAR (bar.strength10Day, found->second.strength, 1e-6) << code;
            }
}

}
