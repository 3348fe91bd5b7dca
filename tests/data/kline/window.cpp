/*
 * Checks the arithmetic of the visible window and of the price range shared by several series. The
 * zoom tests hand a KWindow to CalcKRang, which changes it in place, and compare it with positions
 * worked out by hand. The range test feeds highs and lows, each with its base, and expects them on
 * the scale of the main series.
 */
#include <gtest/gtest.h>

#include "data/kline/CCalc_MaxMinValue.h"
#include "data/kline/CalcKRang.h"
#include "harness/MessageLoop.h"

namespace {

struct ZoomCase
{
    const char* what;
    bool in, centred;
    int bars;
    // The mark counts from first, not from the start of the bars; -1 means that there is no
    // cross-hair.
    KWindow before;
    int first, last, count;
};

}

TEST (KLineZoom, goesUpAndDownItsLadder)
{
    // Bar 140 comes near the middle of 116 to 165. Bar 120 cannot, as the new window does not
    // begin before the old one's 100. Zooming out around the middle adds 25 bars on each side. The
    // count is the step of the ladder, so it is 130 even where 100 bars exist. A selection of 37
    // goes to 30 or to 80, as if it stood on 50.
    const ZoomCase cases[] {
        { "in, at the newest bar", true, false, 300, { 220, 299, 80, -1 }, 250, 299, 50 },
        { "in around a cross-hair in the middle", true, true, 300, { 100, 179, 80, 40 }, 116, 165, 50 },
        { "in around a cross-hair at the side", true, true, 300, { 100, 179, 80, 20 }, 100, 149, 50 },
        { "out around the middle", false, true, 300, { 100, 179, 80, -1 }, 75, 204, 130 },
        { "out, the newest end stays", false, false, 300, { 100, 179, 80, -1 }, 50, 179, 130 },
        { "out to all there is", false, false, 100, { 20, 99, 80, -1 }, 0, 99, 130 },
        { "in after a selection by hand", true, false, 300, { 263, 299, 37, -1 }, 270, 299, 30 },
        { "out after a selection by hand", false, false, 300, { 263, 299, 37, -1 }, 220, 299, 80 } };

    for (const auto& c : cases)
    {
        SCOPED_TRACE (c.what);
        CalcKRang zoom;
        zoom.markExplicitRange (true);
        auto w = c.before;
        EXPECT_TRUE (c.in ? zoom.zoomIn (w, c.bars, c.centred) : zoom.zoomOut (w, c.bars, 0, c.centred));
        EXPECT_EQ (w.first, c.first);
        EXPECT_EQ (w.last, c.last);
        EXPECT_EQ (w.count, c.count);
        if (c.before.mark >= 0)
        {
            EXPECT_EQ (w.first + w.mark, c.before.first + c.before.mark) << "the cross-hair stays on its bar";
        }
    }

    CalcKRang own;                                              // a page that opens with 120 bars
    own.insertLevel (120);
    own.setLevelFor (80);
    KWindow w { 20, 99, 80, -1 };
    // From 80 the next step is the inserted 120 and not 130.
    EXPECT_TRUE (own.zoomOut (w, 100, 120, false));
    EXPECT_EQ (w.count, 120);
    EXPECT_EQ (w.first, 0);
    EXPECT_FALSE (own.zoomOut (w, 100, 120, false)) << "all bars are shown";
}

TEST (SharedRange, comparesOverlaysInPercent)
{
    struct Listener : CCalc_MaxMinValue::Listener
    {
        void rangeChanged (CCalc_MaxMinValue&) override  { ++calls; }
        int calls = 0;
    } listener;
    CCalc_MaxMinValue range (&listener);
    range.setMainRange (10, 8, 9);
    // 110 and 95 against 100 are +10 and -5 per cent, or 9.9 and 8.55 on the main base of 9, which
    // is inside 8 to 10.
    range.updateSeries ("SZ000001", 110, 95, CCalc_MaxMinValue::inPercent, 100);
    EXPECT_DOUBLE_EQ (range.getMax(), 10);
    EXPECT_DOUBLE_EQ (range.getMin(), 8);
    // The same name replaces its former values: 20 per cent either way of 9 gives 10.8 and 7.2. A
    // base of 0 allows no percentage, so the second series leaves the range alone.
    range.updateSeries ("SZ000001", 120, 80, CCalc_MaxMinValue::inPercent, 100);
    range.updateSeries ("SZ000002", 1e9, 0, CCalc_MaxMinValue::inPercent, 0);
    EXPECT_NEAR (range.getMax(), 10.8, 1e-9);
    EXPECT_NEAR (range.getMin(), 7.2, 1e-9);
    test::runLoop (5);
    EXPECT_EQ (listener.calls, 1) << "once for all changes of a pass";

    range.removeSeries ("SZ000001");
    EXPECT_DOUBLE_EQ (range.getMax(), 10);
    range.removeSeries ({});
    EXPECT_LT (range.getMax(), -1e300) << "no range without a series";
}
