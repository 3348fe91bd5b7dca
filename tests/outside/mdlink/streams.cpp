// Live streams through a trading day, and the answers that a test holds back.

#include "Market.h"
#include "mdlink/market/TradingDays.h"

#include <atomic>
#include <cmath>
#include <stdexcept>
#include <thread>

using namespace test;
namespace market = mdlink::market;

namespace {

// Moves the market's clock by hand and compares what subscribers receive with what a direct
// question gives at the same moment. A Stream gathers the pushes of its subscription, and take()
// hands over what came since the last take(), so tests drain the first push before they look at
// later ones. Single answers follow another path: hold() keeps them back, the test then decides
// the fate of each by its id, and settle() must come before the results are read. The last test
// also ends the layer and has to restart it before asking again.
struct Streams : Market {};

TEST_F (Streams, StatusThroughTheDay)
{
    // Both streams open on the evening before, so the rows that follow carry them over the change
    // of day at 09:00.
    market::setClock (at ("2024-01-04 16:00:00"));
    Stream<mdlink::FetchFullQuote> main ("SH600000"), star ("SH688001");
    struct Row { const char* time; int status, starStatus; bool clear; };
    // The two shares differ in one row only: at 15:05 SH688001 has status 6 while SH600000 stays
    // at 7. The clear flag is expected at 09:00 alone, not a second earlier and not at 09:15.
    for (const auto& row : std::initializer_list<Row> {
             { "2024-01-05 08:59:59", 7, 7, false }, { "2024-01-05 09:00:00", 1, 1, true },  { "2024-01-05 09:15:00", 2, 2, false },
             { "2024-01-05 09:25:00", 3, 3, false }, { "2024-01-05 09:30:00", 4, 4, false }, { "2024-01-05 11:30:00", 5, 5, false },
             { "2024-01-05 13:00:00", 4, 4, false }, { "2024-01-05 15:00:00", 7, 7, false }, { "2024-01-05 15:05:00", 7, 6, false },
             { "2024-01-05 15:30:00", 7, 7, false }, { "2024-01-06 12:00:00", 7, 7, false } })
    {
        market::setClock (at (row.time));
        const auto quote = market::quote ("SH600000");
        EXPECT_EQ (quote.status, row.status) << row.time;
        EXPECT_EQ (market::quote ("SH688001").status, row.starStatus) << row.time;
        EXPECT_EQ (quote.clear, row.clear) << row.time;
        // The phase code equals the status except for status 2, where 23 is expected.
        EXPECT_EQ (quote.five.phaseCode, row.status == 2 ? 23 : row.status) << row.time;
        // Status 1 is the one state without prices in the book. After the close, and even on the
        // Saturday of the last row, the first level must still show some.
        EXPECT_EQ (quote.five.buyPrices[0] + quote.five.sellPrices[0] > 0, row.status > 1) << row.time;
        const auto pushed = main.take().records, starPushed = star.take().records;
        // A step need not bring a push, so an empty take is fine. If something came, its last
        // record must agree with the direct quote.
        EXPECT_TRUE (pushed.empty() || pushed.back().status == row.status) << row.time;
        EXPECT_TRUE (starPushed.empty() || starPushed.back().status == row.starStatus) << row.time;
    }
    // The clock still stands on Saturday 6 January, so these are the figures left over from
    // Friday's session.
    const auto d = market::quote ("SH688001").dyna;
    EXPECT_GT (d.afterHoursVolume, 0);
    EXPECT_EQ (market::quote ("SH600000").dyna.afterHoursVolume, 0);
}

TEST_F (Streams, BothAuctionsShowOnePrice)
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    std::string atLimit, day;                                       // a share that opens there, and when
    // Steps of 86400 seconds keep the clock at 09:25:00 on each day tried. The search ends with
    // the first day that has a match; within that day the last matching share wins, as the inner
    // loop runs to its end.
    for (auto time = at ("2024-01-08 09:25:00"); atLimit.empty() && time < at ("2024-12-31"); time += 86400)
    {
        market::setClock (time);
        for (const auto& code : all.stocks)
            if (const auto d = market::quote (code).dyna; d.limitUpPrice > 0 && d.lastPrice == d.limitUpPrice)
                atLimit = code, day = market::dateText (time);
    }
    // Without a share found, the third case below would be built from an empty code and an empty
    // date.
    ASSERT_FALSE (atLimit.empty());
    const std::tuple<std::string, std::string, std::string> cases[] {
        { "SH600000", "2024-01-05 09:16:00", "2024-01-05 09:24:50" }, { "SH600000", "2024-01-05 14:57:30", "2024-01-05 14:59:50" },
        { atLimit, day + " 09:16:00", day + " 09:24:50" } };
    // Each window is walked in steps of ten seconds: 09:16:00 to 09:24:50 gives 54 looks, 14:57:30
    // to 14:59:50 gives 15.
    for (const auto& [code, early, late] : cases)
    {
        std::int64_t matched = 0;
        double ratio = 0;
        for (auto time = at (early); time <= at (late); time += 10)
        {
            SCOPED_TRACE (mdlink::market::timeText (time));
            market::setClock (time);
            const auto quote = market::quote (code);
            const auto& five = quote.five;
            EXPECT_EQ (five.phaseCode, 23);
            EXPECT_TRUE (five.buyPrices[0] == quote.dyna.lastPrice && five.sellPrices[0] == quote.dyna.lastPrice);
            // Only the first level carries a price during an auction, the same on both sides; the
            // second must be zero.
            EXPECT_TRUE (five.buyPrices[1] == 0 && five.sellPrices[1] == 0);
            // The smaller of the two volumes is what can be matched. It must be at least 1 at the
            // first look and may not fall from one look to the next.
            EXPECT_GE (std::min (five.auctionBuyVolume, five.auctionSellVolume), std::max<std::int64_t> (1, matched));
            // At the first look matched is still 0 and there is no earlier ratio to compare with,
            // so the check is passed over.
            EXPECT_TRUE (matched == 0 || std::abs (five.orderRatio - ratio) < 25) << ratio << " " << five.orderRatio;     // it changes slowly
            matched = std::min (five.auctionBuyVolume, five.auctionSellVolume);
            ratio = five.orderRatio;
        }
        // Ten seconds after the last look the auction is over, at 09:25:00 or 15:00:00. The trade
        // it ends in must lie within a fifth of the volume last shown as matched.
        market::setClock (at (late) + 10);
        EXPECT_NEAR (double (market::quote (code).dyna.lastVolume), double (matched), 0.2 * double (matched)) << late;
    }
}

// What the pushes of a day bring is what one who comes later gets at once.
TEST_F (Streams, PushesAddUpToTheFirstPushOfALateComer)
{
    market::setClock (at ("2024-01-04 15:40:00"));
    Stream<mdlink::FetchMinData> minutes ("SH688001");
    Stream<mdlink::FetchTicks> ticks ("SH688001");
    Stream<mdlink::FetchPriVol> levels ("SH688001");
    Stream<mdlink::FetchCandleStick> bars { request ("SH688001", 0, 0).head };
    EXPECT_EQ (minutes.take().records.at (0).minutes.size(), 5u * (241 + 25));
    EXPECT_EQ (bars.take().records.at (0).bars.size(), 800u);
    // Drops the history of the day before, so that record 0 taken after the next clock change is
    // the one that opens the new day.
    ticks.take();
    levels.take();

    market::setClock (at ("2024-01-05 09:00:00"));
    const auto newDay = minutes.take().records;
    ASSERT_EQ (newDay.size(), 1u);
    // A record with neither minutes nor auction points, dated today, is how the chart stream
    // announces a new day.
    EXPECT_TRUE (newDay[0].minutes.empty() && newDay[0].auction.empty());
    EXPECT_EQ (newDay[0].head.date, at ("2024-01-05 00:00:00"));
    EXPECT_TRUE (ticks.take().records.at (0).head.clear);
    EXPECT_TRUE (levels.take().records.at (0).head.clear);

    // The containers mirror how a receiver has to treat each kind of push. Minutes, bars and price
    // levels replace an earlier entry with the same key, since an unfinished one is sent again
    // with newer totals. Ticks are only appended, so a repeated or lost tick shows up as a wrong
    // count.
    std::map<std::int64_t, v1::HisQuote> minutesByTime, auction, barsByTime;
    std::map<double, v1::stPriVol> byPrice;
    std::vector<v1::Tick> allTicks;
    std::string lastHead;
    // Steps of 10 seconds land exactly on 09:30:00. From there 42 seconds is shorter than a
    // minute, so no minute is skipped, and the looks fall at changing places within it. The last
    // one is at 15:30:30, past the end of after-hours trading.
    for (auto time = at ("2024-01-05 09:15:00"); time < at ("2024-01-05 15:31:00"); time += time < at ("2024-01-05 09:30:00") ? 10 : 42)
    {
        market::setClock (time);
        for (const auto& record : minutes.take().records)
        {
            ASSERT_FALSE (record.minutes.empty() && record.auction.empty());      // would empty the day of the receiver
            lastHead = record.head.code;
            for (const auto& m : record.minutes)
                minutesByTime[m.time] = m;
            // Unlike a minute, an auction point may come only once: emplace reports false for a
            // time already present.
            for (const auto& a : record.auction)
                ASSERT_TRUE (auction.emplace (a.time, a).second);
        }
        for (const auto& record : ticks.take().records)
            allTicks.insert (allTicks.end(), record.ticks.begin(), record.ticks.end());
        for (const auto& record : levels.take().records)
            for (const auto& level : record.levels)
                byPrice[level.price] = level;
        for (const auto& record : bars.take().records)
            for (const auto& bar : record.bars)
                barsByTime[bar.time] = bar;
    }

    // These subscribe with the clock still at 15:30:30, so their first push holds the finished day
    // to compare with.
    Stream<mdlink::FetchMinData> lateMinutes ("SH688001");
    Stream<mdlink::FetchTicks> lateTicks ("SH688001");
    Stream<mdlink::FetchPriVol> lateLevels ("SH688001");
    const auto chart = lateMinutes.take().records.at (0);
    ASSERT_EQ (minutesByTime.size(), 266u);
    EXPECT_EQ (auction.size(), 61u);
    // The chart starts with earlier days, so today is its last 266 points. With five full days,
    // 1330 points, the loop starts at index 1064.
    for (std::size_t i = chart.minutes.size() - 266; i < chart.minutes.size(); ++i)
    {
        const auto& expected = chart.minutes[i];
        const auto& found = minutesByTime.at (expected.time);
        EXPECT_TRUE (found.price == expected.price && found.volume == expected.volume && found.afterHoursVolume == expected.afterHoursVolume);
        // Amounts are compared to one part in a million, whereas price and volumes above must
        // match exactly.
        EXPECT_NEAR (found.amount, expected.amount, 1e-6 * expected.amount);
    }
    EXPECT_EQ (std::count (lastHead.begin(), lastHead.end(), ','), 6);            // five days at first, and this one
    EXPECT_EQ (std::count (chart.head.code.begin(), chart.head.code.end(), ','), 5);

    const auto tickList = lateTicks.take().records.at (0).ticks;
    // Has to stop the test on a difference, because the loop below uses one index for both lists.
    ASSERT_EQ (allTicks.size(), tickList.size());
    for (std::size_t i = 0; i < tickList.size(); ++i)
        ASSERT_TRUE (allTicks[i].time == tickList[i].time && allTicks[i].volume == tickList[i].volume);
    const auto levelList = lateLevels.take().records.at (0).levels;
    // Only the sum of both sides is compared per price, not how it splits into buying and selling.
    // A price that was never pushed makes at() throw and fails the test.
    for (const auto& level : levelList)
        EXPECT_EQ (byPrice.at (level.price).buyVolume + byPrice.at (level.price).sellVolume, level.buyVolume + level.sellVolume);
    const auto today = kline (request ("SH688001", 0, 240)).record.bars;
    // The map is sorted by time, so the bar of the earlier day is the first entry; without
    // removing it there would be 241 instead of 240.
    barsByTime.erase (barsByTime.begin());                                        // the last bar of the day before, once more
    ASSERT_EQ (barsByTime.size(), 240u);
    for (const auto& bar : today)
        EXPECT_TRUE (barsByTime.at (bar.time).volume == bar.volume && barsByTime.at (bar.time).close == bar.close);
}

TEST_F (Streams, KlinesBeginWithTheirHistory)
{
    // Count 0 in the request asks for the history the stream chooses itself: 800 bars for periods
    // 0 and 5, fewer for the other two. The indicator goes with the period and must stay the same
    // in later pushes.
    for (const auto& [period, bars, indicator] : { std::tuple { 0, 800u, 1 }, { 5, 800u, 1 }, { 6, 407u, 2 }, { 10, 9u, 2 } })
    {
        Stream<mdlink::FetchCandleStick> stream { request ("SH600000", period, 0).head };
        const auto first = stream.take();
        EXPECT_EQ (first.records.at (0).bars.size(), bars) << period;
        EXPECT_EQ (first.indicators.at (0), indicator) << period;
        market::setClock (market::now() + 3);
        const auto next = stream.take();
        // An update starts with the bar that ended the previous push, so a receiver overwrites its
        // last bar by time instead of appending.
        EXPECT_EQ (next.records.at (0).bars.at (0).time, first.records[0].bars.back().time) << period;
        EXPECT_LE (next.records[0].bars.size(), 2u) << period;                    // a new minute may have begun
        EXPECT_EQ (next.indicators.at (0), indicator) << period;
    }
}

TEST_F (Streams, RankingIsCompleteAndInOrder)
{
    for (int field : { 199, 43, 1002, 33 })
    {
        la::Sort sort;
        sort.code = "qn_1_sec_8";
        sort.sortField = field;
        sort.start = 10;
        sort.count = 20;
        Stream<mdlink::UnionBlockSort> window (sort);
        // Start and count of zero ask for the whole ranking, against which the window of 20 rows
        // from position 10 is checked.
        sort.start = sort.count = 0;
        Stream<mdlink::UnionBlockSort> whole (sort);
        const auto rows = whole.take().records.at (0).rows;
        const auto part = window.take().records.at (0);
        EXPECT_EQ (part.total, int (rows.size()));
        EXPECT_GE (rows.size(), 200u);
        ASSERT_EQ (part.rows.size(), 20u);
        EXPECT_TRUE (std::equal (part.rows.begin(), part.rows.end(), rows.begin() + 10));
        // Values fall from row to row, and equal values are ordered by rising code, which leaves
        // one possible order.
        for (std::size_t i = 1; i < rows.size(); ++i)
            ASSERT_TRUE (rows[i - 1].second > rows[i].second || (rows[i - 1].second == rows[i].second && rows[i - 1].first < rows[i].first));
    }
    for (int field : { 258, 256, 36 })                                  // indices have no price-earnings, a suspended share no turnover
        for (bool descending : { true, false })
        {
            la::Sort sort;
            sort.code = "qn_1_sec_19";
            sort.sortField = field;
            sort.descending = descending;
            const auto rows = Stream<mdlink::UnionBlockSort> (sort).take().records.at (0).rows;
            const auto hasValue = [] (const auto& row) { return row.second != mdlink::invalidDouble; };
            // Rows without a value belong at the end in both directions. Checking the first and
            // last row as well makes sure that both kinds occur, as a list of one kind would count
            // as partitioned too.
            EXPECT_TRUE (std::is_partitioned (rows.begin(), rows.end(), hasValue) && hasValue (rows.front()) && ! hasValue (rows.back())) << field << descending;
        }
    la::Sort unknown;
    unknown.code = "qn_9";
    // An unknown block still gets a record, one with total 0; at(0) would throw if nothing came.
    EXPECT_EQ (Stream<mdlink::UnionBlockSort> (unknown).take().records.at (0).total, 0);
}

TEST_F (Streams, AnswersWaitAndGoOutAsTheTestSays)
{
    std::vector<std::string> order;
    const auto ask = [&] (const std::string& code)
    {
        // The callback runs after ask has returned, so it keeps its own copy of the code; order
        // lives until the end of the test and is taken by reference. Each entry reads: code asked,
        // code answered, number of bars, indicator.
        mdlink::GetKline (request (code, 5, 3), [&order, code] (const veltra::CandleStick& r, mdlink::getter_indicator i)
        {
            order.push_back (code + " " + r.head.code + " " + std::to_string (r.bars.size()) + " " + std::to_string (i));
        });
    };
    market::hold (true);
    for (const char* code : { "SH600000", "SZ000001", "SZ300001", "SH688001", "SH600001" })
        ask (code);
    const auto held = market::held();
    ASSERT_EQ (held.size(), 5u);
    EXPECT_EQ (held[1].operation, "GetKline");
    EXPECT_EQ (held[1].code, "SZ000001");
    EXPECT_EQ (held[1].kline.count, 3);
    // Even after settling nothing may have arrived, as all five questions are held.
    market::settle();
    EXPECT_TRUE (order.empty());

    veltra::CandleStick other;
    other.head.code = "SZ000002";
    // With true the question stays held after its answer goes out, which is why the same id can be
    // released again below.
    market::release (held[1].id, true);
    market::fail (held[2].id);
    market::answer (held[3].id, other);
    market::drop (held[4].id);
    market::release (held[1].id);
    // Ending the hold sends what is left. That is only SH600000, asked first and answered last.
    market::hold (false);
    market::settle();
    // A failure arrives as an empty record with indicator 2, hence the two spaces in the second
    // entry. The substituted answer shows its own code, SZ000002, and the dropped SH600001 does
    // not appear.
    EXPECT_EQ (order, (std::vector<std::string> { "SZ000001 SZ000001 3 1", "SZ300001  0 2", "SH688001 SZ000002 0 1", "SZ000001 SZ000001 3 1", "SH600000 SH600000 3 1" }));
}

// An answer that waits tells of the moment of its question.
TEST_F (Streams, HeldAnswerIsOfItsOwnTime)
{
    market::hold (true);
    std::int64_t volume = 0;
    mdlink::GetKline (request ("SH600000", 5, 1), [&] (const veltra::CandleStick& r, mdlink::getter_indicator) { volume = r.bars.at (0).volume; });
    // Has to be read before the clock moves. The single bar of period 5 carries the day's volume
    // so far, so the late answer must equal this figure and not that of 14:00.
    const auto before = market::quote ("SH600000").dyna.volume;
    market::setClock (at ("2024-01-05 14:00:00"));
    market::hold (false);
    market::settle();
    EXPECT_EQ (volume, before);
}

TEST_F (Streams, RefusedAndPushed)
{
    market::refuse ("FetchFullQuote", "SH600000", true);
    market::refuse ("FetchCandleStick", "SH600000", true);
    // A refusal looks different for each operation: the quote stream throws, the candle stream
    // returns a null pointer.
    EXPECT_THROW (IQuoteStock<mdlink::FetchFullQuote>::get ("SH600000"), std::runtime_error);
    EXPECT_EQ (IQuoteStock<mdlink::FetchCandleStick>::get (request ("SH600000", 5, 0).head), nullptr);
    market::refuse ("FetchFullQuote", "SH600000", false);

    Stream<mdlink::FetchFullQuote> stream ("SH600000"), other ("SZ000001");
    // Takes away the first pushes, so that record 0 below can only be what the test pushes itself.
    stream.take();
    other.take();
    veltra::FullQuote quote;
    quote.status = 9;
    market::push<mdlink::FetchFullQuote> ("SH600000", quote);
    EXPECT_EQ (stream.take().records.at (0).status, 9);
    // A push by hand reaches the streams of its own code and no others.
    EXPECT_TRUE (other.take().records.empty());
}

// Subscribed, moved on and ended from several threads; after its end a stream is silent, and after the end of the layer all are.
TEST_F (Streams, NothingComesAfterTheEnd)
{
    std::atomic<bool> stop { false };
    std::vector<std::thread> threads;
    for (int t = 0; t < 3; ++t)
        threads.emplace_back ([&, t]
        {
            // One thread works on SH600000, the other two share SZ000001, so subscriptions to the
            // same code also come and go side by side.
            const auto stream = IQuoteStock<mdlink::FetchFullQuote>::get (t == 0 ? "SH600000" : "SZ000001");
            while (! stop)
            {
                // Shared with the callback, so the counter outlives this turn of the loop should a
                // call still come late. At 0 calls are allowed and not counted; once it is 1, any
                // further call raises it and the check below fails.
                const auto ended = std::make_shared<std::atomic<int>> (0);
                const auto id = stream->subscribe ([ended, stream] (const veltra::FullQuote&, mdlink::getter_indicator)
                {
                    if (*ended > 0)
                        ++*ended;
                    v1::QNdata_GetCNName ("SH600000");                             // any call is allowed here
                }, {});
                stream->unsubscribe (id);
                mdlink::market::settle();                                          // one call may have been under way
                *ended = 1;
                std::this_thread::yield();
                EXPECT_EQ (*ended, 1);
            }
        });
    // Keeps pushes coming while the threads subscribe and leave: 300 steps of 3 seconds carry the
    // clock 900 seconds past the start.
    for (int i = 1; i <= 300; ++i)
        market::setClock (at (time) + 3 * i);
    stop = true;
    // All threads must be done before mdl_fini() below, since their loops expect a running layer.
    for (auto& thread : threads)
        thread.join();

    int calls = 0;
    const auto stream = IQuoteStock<mdlink::FetchFullQuote>::get ("SH600000");
    stream->subscribe ([&] (const veltra::FullQuote&, mdlink::getter_indicator) { ++calls; }, {});
    mdl_fini();
    // Counted after the end of the layer, so pushes that came earlier do no harm. From here
    // neither the old subscription nor the new one may add a call.
    const int before = calls;
    stream->subscribe ([&] (const veltra::FullQuote&, mdlink::getter_indicator) { ++calls; }, {});
    // After the end, questions are still allowed but give empty results.
    EXPECT_TRUE (v1::QNdata_GetCNName ("SH600000").empty());
    EXPECT_TRUE (market::quote ("SH600000").dyna.code.empty());
    EXPECT_EQ (calls, before);
    restart();
    EXPECT_FALSE (v1::QNdata_GetCNName ("SH600000").empty());
}

}
