/*
 * Checks how a K-line series loads, moves and reloads its bars while the answers of the market
 * come late, empty or in another order. Many tests hold the market back through OwnAnswers, ask
 * something of CK_Data, hand over the answer themselves and then compare window, bar count, times
 * and closes. Expected positions are indices, so they shift by the number of bars added in front.
 * Other tests use a market that answers by itself and wait in the message loop until the wanted
 * state is reached. The last one lays an overlay over a main series.
 */
#include <gtest/gtest.h>

#include "Bars.h"
#include "data/kline/CChipCalc.h"
#include "data/kline/CShapeOverlay_Data.h"

using test::day;
using test::OwnAnswers;

namespace {

// Records what the series reports, in order, so that a test can check both what was told and that
// nothing was. The callback captures this, so the object has to stay where it was built.
struct Watched
{
    explicit Watched (CK_Data& s) : series (s)
    {
        series.changed.add ([this] (int change) { changes.push_back (change); });
    }
    // Both ends are inclusive: 100 to 219 are 120 bars.
    std::pair<int, int> window() const   { return { series.getFirstIndex(), series.getLastIndex() }; }

    CK_Data& series;
    std::vector<int> changes;
};

using Changes = std::vector<int>;
using Window = std::pair<int, int>;

}

TEST (KLineSeries, pagesBackWhileTheUserScrolls)
{
    OwnAnswers market;
    CK_Data series;
    Watched watched (series);
    series.setCode ("SH600000");
    ASSERT_TRUE (series.subscribe (400));
    // Days 1000 to 1399 stand at the indices 0 to 399.
    OwnAnswers::answer ("FetchCandleStick", test::bars (1000 * day, 400));
    series.setSubRange (100, 219);
    EXPECT_EQ (watched.window(), Window (100, 219));
    EXPECT_EQ (watched.changes, (Changes { CGraphBasicData::barsLoaded, CGraphBasicData::windowMoved }));

    watched.changes.clear();
    // Both calls return false while older bars are awaited, and they add up: 20 + 10 = 30 bars are
    // part of the position expected after the answer.
    EXPECT_FALSE (series.scroll (true, 20));
    EXPECT_FALSE (series.scroll (true, 10)) << "goes on while the answer is on its way";
    const auto asked = OwnAnswers::find ("GetKline").kline;
    EXPECT_EQ (asked.count, 280);
    EXPECT_EQ (asked.time, 1000 * day);
    EXPECT_TRUE (watched.changes.empty());

    // Of the days 710 to 1000, 290 are new, so 400 + 290 = 690 bars are held. The window start
    // goes from 100 to 100 + 290 - 30 = 360, and index 360 is day 710 + 360 = 1070.
    auto older = test::bars (710 * day, 291);                   // the first bar that is held comes again
    OwnAnswers::answer ("GetKline", older);
    EXPECT_EQ (watched.changes, Changes { CGraphBasicData::scrolledBack });
    EXPECT_EQ (watched.window(), Window (360, 479));
    EXPECT_EQ (series.getBarCount(), 690);
    EXPECT_EQ (series.getTime (360), 1070 * day);

    EXPECT_FALSE (series.scroll (true, 30));
    // A failed answer without bars ends the wait but not the history. The window moves from 360 to
    // 330, and the next scroll may ask once more.
    OwnAnswers::answer ("GetKline", {}, mdlink::indicatorFailed);
    EXPECT_EQ (watched.window(), Window (330, 449)) << "without an answer it scrolls within what is there";
    EXPECT_FALSE (series.scroll (true, 30)) << "and asks again";
    // Here the failed answer does bring bars. Ten of the days 700 to 710 are new, which gives 330
    // + 10 - 30 = 310. Nothing older is expected afterwards, so the scroll by 400 returns true and
    // stops at index 0 with the width of 120 kept.
    OwnAnswers::answer ("GetKline", test::bars (700 * day, 11), mdlink::indicatorFailed);
    EXPECT_EQ (watched.window(), Window (310, 429));
    EXPECT_TRUE (series.scroll (true, 400)) << "history has ended";
    EXPECT_EQ (watched.window(), Window (0, 119));
}

TEST (KLineSeries, loadsBackToATimeWhileItsWindowStays)
{
    OwnAnswers market;
    CK_Data series;
    Watched watched (series);
    series.setCode ("SH600000");
    ASSERT_TRUE (series.subscribe (100));
    OwnAnswers::answer ("FetchCandleStick", test::bars (1000 * day, 100));
    // Day 1005 lies within the bars held from day 1000 on, so nothing has to be loaded. Day 300
    // lies before them, and true tells that older bars are awaited.
    EXPECT_FALSE (series.loadBackTo (1005 * day));
    EXPECT_TRUE (series.loadBackTo (300 * day));
    // Compares times and not indices, because bars added in front shift the indices while the bars
    // on the screen must stay the same.
    const auto shown = [&] { return std::pair (series.getTime (series.getFirstIndex()), series.getTime (series.getLastIndex())); };
    const auto before = shown();

    // Days 500 to 1000 add 500 bars to the 100, since day 1000 is held already. The oldest is
    // still later than day 300, so the next call has to ask again.
    OwnAnswers::answer ("GetKline", test::bars (500 * day, 501));
    EXPECT_EQ (series.getBarCount(), 600);
    EXPECT_EQ (shown(), before);
    EXPECT_TRUE (series.loadBackTo (300 * day)) << "not there yet";
    OwnAnswers::answer ("GetKline", {}, mdlink::indicatorFailed);
    EXPECT_FALSE (series.loadBackTo (300 * day)) << "who is told that nothing came does not ask for ever";
    EXPECT_EQ (shown(), before);
}

TEST (KLineSeries, followsTheNewestBarOnlyWhereItIsShown)
{
    OwnAnswers market;
    CK_Data series;
    Watched watched (series);
    series.setCode ("SH600000");
    series.subscribe (50);
    // The window takes the last 50 of 100 bars, so offset 10 puts the cross-hair on index 60.
    OwnAnswers::answer ("FetchCandleStick", test::bars (1000 * day, 100), mdlink::indicatorFailed);
    series.setMarkOffset (10);
    EXPECT_EQ (watched.window(), Window (50, 99));

    // Brings in one live bar. Holding is lifted for the push and is on again before the message
    // loop runs, so that a request made then waits for the test.
    const auto push = [] (std::int64_t time, double close)
    {
        veltra::CandleStick record;
        record.head.code = "SH600000";
        record.head.period = 5;
        record.bars = { test::bar (time, close) };
        mdlink::market::hold (false);
        mdlink::market::push<mdlink::FetchCandleStick> ("SH600000", record);
        mdlink::market::settle();
        mdlink::market::hold (true);
        test::runLoop (1);
    };
    // The window ended at the newest bar and moves along with it. The cross-hair remains on index
    // 60: 50 + 10 before, 51 + 9 after.
    push (1100 * day, 20);
    EXPECT_EQ (watched.window(), Window (51, 100));
    EXPECT_EQ (series.getMarkOffset(), 9) << "the cross-hair stays on its bar";

    // The window goes back from 51 to 31 and ends at index 80, short of the newest bar. The next
    // push therefore adds a bar without moving the window or reporting a change.
    series.scroll (true, 20);
    watched.changes.clear();
    push (1101 * day, 21);
    EXPECT_EQ (watched.window(), Window (31, 80));
    EXPECT_TRUE (watched.changes.empty());
    // 80 + 21 = 101 is the index of the bar pushed last, so the change that was not reported with
    // the push is reported now.
    series.scroll (false, 21);
    EXPECT_EQ (watched.changes, Changes { CGraphBasicData::barsLoaded }) << "formulas have not seen the last bar yet";
}

TEST (KLineSeries, dropsAnswersToWhatWasShownBefore)
{
    OwnAnswers market;
    CK_Data series;
    series.setCode ("SH600000");
    series.subscribe (50);
    // The first request has to be out before the period changes, or there would be no old id to
    // answer.
    test::waitFor ([] { return OwnAnswers::find ("FetchCandleStick").id != 0; });
    const auto old = OwnAnswers::find ("FetchCandleStick");
    series.setPeriod (0);
    series.subscribe (50);
    veltra::CandleStick late;
    // With the head and the id of the first request the answer is well-formed in itself. It must
    // be dropped only because the series has subscribed anew since.
    late.head = old.kline.head;
    late.bars = test::bars (1000 * day, 10);
    mdlink::market::answer (old.id, late);
    mdlink::market::settle();
    test::runLoop (5);
    EXPECT_EQ (series.getBarCount(), 0);
}

TEST (KLineSeries, loadsAdjustedBarsAnewOnTheMorningOfAnExRightEvent)
{
    OwnAnswers market;
    CK_Data series;
    series.setCode ("SH600000");
    series.subscribe (50);
    auto bars = test::bars (1000 * day, 100);
    OwnAnswers::answer ("FetchCandleStick", bars);
    const double before = series.getBars()[0].close;

    const std::vector<v1::ExRight_t> event { { 1100 * day, 0, 1.0 } };           // a share more for each
    // The older bars bring the event before its own day has a bar. Ten of them are new, which
    // makes 110, and the push of day 1100 must still lead to a reload.
    series.loadBackTo (990 * day);                                               // older bars may know it first
    OwnAnswers::answer ("GetKline", test::bars (990 * day, 11), mdlink::indicatorDone, event);
    ASSERT_EQ (series.getBarCount(), 110);
    veltra::CandleStick morning;
    morning.head.code = "SH600000";
    morning.head.period = 5;
    morning.bars = { test::bar (1100 * day, 5) };
    morning.exRights = event;
    const auto push = [&]
    {
        mdlink::market::hold (false);
        mdlink::market::push<mdlink::FetchCandleStick> ("SH600000", morning);
        mdlink::market::hold (true);
        mdlink::market::settle();
        test::runLoop (1);
    };
    push();

    bars.push_back (test::bar (1100 * day, 5));
    // The reload replaces the bars instead of joining them: 110 become the 101 of days 1000 to
    // 1100. Index 0 is day 1000 again, so its close can be compared with the one noted at the
    // start, halved by the doubled number of shares.
    OwnAnswers::answer ("GetKline", bars, mdlink::indicatorDone, event);
    EXPECT_EQ (series.getBarCount(), 101);
    EXPECT_DOUBLE_EQ (series.getBars()[0].close, before / 2);
    EXPECT_EQ (series.getLastIndex(), 100);

    series.scroll (true, 20);                                                    // away from the newest price
    push();
    // The push before carried only the event already known. The second event halves the prices
    // once more, to a quarter of the first close.
    morning.exRights = { event.front(), { 1101 * day, 0, 1.0 } };
    push();
    // Starts at -1 so that a missing notification cannot pass for the expected 0.
    int unchanged = -1;
    series.changed.add ([&] (int) { unchanged = series.getFirstChanged(); });
    OwnAnswers::answer ("GetKline", bars, mdlink::indicatorDone, morning.exRights);
    EXPECT_DOUBLE_EQ (series.getBars()[0].close, before / 4);
    EXPECT_EQ (unchanged, 0) << "all of them have another price";
}

TEST (KLineSeries, isAdjustedBeforeTheFirstPriceOfAnExRightDay)
{
    for (const int period : { 0, dayPeriod, weekPeriod })
    {
        test::ExRightEve market;
        CK_Data series;
        series.setCode ("SH600000");
        series.setPeriod (period);
        series.subscribe (50);
        ASSERT_TRUE (test::waitFor ([&] { return series.getBarCount() > 0; }));
        auto& chips = *CChipCalc::getInstance();
        chips.setSource (&series);
        chips.update();
        // Taken on the eve; market.after() turns these figures into the ones expected once the day
        // has begun.
        const double close = chips.targetClose(), cost = chips.getChips().averageCost();
        market.beginDay();
        EXPECT_TRUE (test::waitFor ([&] { return std::abs (chips.targetClose() - market.after (close)) < 1e-9; })) << period;
        chips.update();
        if (period >= dayPeriod)
        {
            EXPECT_NEAR (chips.getChips().averageCost(), market.after (cost), 0.02);
        }
        // The calculator is a shared instance that outlives this pass, so it must let go of the
        // series before the series is destroyed at the end of the block.
        chips.dropSource (&series);
    }
}

// Older bars that were asked for the evening before come while the others are loaded anew, or after that.
TEST (KLineSeries, keepsEveryBarWhenItsUserScrollsIntoAnExRightDay)
{
    for (const bool comeFirst : { false, true })
    {
        test::ExRightEve market;
        CK_Data series;
        series.setCode ("SH600000");
        series.subscribe (50);
        ASSERT_TRUE (test::waitFor ([&] { return series.getBarCount() > 0; }));
        mdlink::market::hold (true);
        const auto release = [] (std::uint64_t id)
        {
            mdlink::market::release (id);
            mdlink::market::settle();
            test::runLoop (1);
        };
        series.scroll (true, series.getFirstIndex());
        const auto evening = OwnAnswers::find ("GetKline").id;
        market.beginDay();
        // This answer makes the series ask for its bars anew. The evening request is still held,
        // so find() has to return the later of two GetKline requests, which the check of the ids
        // confirms.
        release (OwnAnswers::find ("FetchCandleStick").id);
        const auto anew = OwnAnswers::find ("GetKline").id;
        ASSERT_NE (anew, evening);
        // In this pass the evening's bars come before the reload and the user scrolls on. In the
        // other they are let go only when holding ends below, after the reload.
        if (comeFirst)
        {
            release (evening);
            series.scroll (true, series.getFirstIndex());
        }
        const auto shown = series.getTime (series.getLastIndex());
        release (anew);
        EXPECT_EQ (series.getTime (series.getLastIndex()), shown);

        mdlink::market::hold (false);
        const auto before = series.getTime (0);
        // Needs bars older than those held now, then compares time and close of each with an
        // equally long request adjusted in one go. A missing, doubled or wrongly adjusted bar
        // makes it false.
        EXPECT_TRUE (test::waitFor ([&]
        {
            const KBars whole (test::kline (test::request ("SH600000", dayPeriod, series.getBarCount())).record, series.getExRight());
            bool same = series.getTime (0) < before;
            for (int i = 0; i < whole.size() && same; ++i)
                same = series.getTime (i) == whole.timeAt (i) && std::abs (series.getBars()[i].close - whole[i].close) < 1e-9;
            return same;
        })) << comeFirst;
    }
}

TEST (KLineSeries, asksForTheMoneyFlowOfItsFirstBars)
{
    test::BuiltInMarket market;
    CK_Data series;
    series.setCode ("SH600000");
    series.subscribe (50);
    EXPECT_TRUE (test::waitFor ([&]
    {
        // The reference flow points into what columns holds, so columns has to stay in scope while
        // it is read.
        const auto columns = series.getBars().share();
        const auto& flow = columns->moneyFlow[FormulaBars::superIn];
        return ! flow.empty() && flow[size_t (series.getFirstIndex())] > 0;
    }));
}

TEST (KLineSeries, endsWhileAnswersAreOnTheirWay)
{
    test::BuiltInMarket market;
    // Nothing is compared: the test passes if no late answer reaches a series that is gone. Every
    // third pass runs the loop briefly, so that series end at different stages of loading, and the
    // periods run from 0 to 10.
    for (int i = 0; i < 40; ++i)
    {
        CK_Data series;
        series.setCode (i % 2 == 0 ? "SH600000" : "SZ000001");
        series.setPeriod (i % 11);
        series.subscribe (100);
        series.requestAll();
        if (i % 3 == 0)
            test::runLoop (1);
    }
    test::runLoop (20);
}

TEST (KLineOverlay, standsBarByBarOverTheMainSeries)
{
    OwnAnswers market;
    CCalc_MaxMinValue range;
    CK_Data main (&range);
    main.setCode ("SH600000");
    main.subscribe (5);
    // The first close of 10 is the base: the high of 11 lies 10 per cent above it, the low of 9.5
    // lies 5 per cent below.
    auto bars = test::bars (1000 * day, 5);
    bars[0] = test::bar (1000 * day, 10);
    bars[4].high = 11;
    bars[2].low = 9.5;
    OwnAnswers::answer ("FetchCandleStick", bars, mdlink::indicatorFailed);

    CShapeOverlay_Data overlay (range, main);
    overlay.setCode ("SZ000001");
    overlay.load();
    // Days 1001 and 1004 have no bar here. They keep their index, with a time of 0, so that an
    // index means the same day in both series.
    OwnAnswers::answer ("FetchCandleStick", { test::bar (1000 * day, 20), test::bar (1002 * day, 21), test::bar (1003 * day, 20.5) }, mdlink::indicatorFailed);
    ASSERT_EQ (overlay.getBarCount(), 5);
    std::vector<bool> traded;
    KBar bar;
    for (int i = 0; i < 5 && overlay.getBar (i, bar); ++i)
        traded.push_back (bar.time != 0);
    EXPECT_EQ (traded, (std::vector<bool> { true, false, true, true, false }));

    double max, min;
    // The percentages of the main series are carried over to the overlay's first close of 20: 20 *
    // 1.10 = 22 and 20 * 0.95 = 19.
    overlay.getValueRange (max, min);
    EXPECT_NEAR (max, 22, 1e-9) << "ten per cent above its first bar, as the main series";
    EXPECT_NEAR (min, 19, 1e-9);
}
