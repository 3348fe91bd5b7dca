// Whatever is done to a chart in whatever order: what it shows is what its series says.

#include <random>

#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/quotes/Numbers.h"
#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/chart/QN_KChart.h"
#include "settings/CustomMgr.h"
#include "widgets/curve/KeptPicture.h"

namespace {

using juce::KeyPress;

// Plays a user at random on one chart. step() changes something and names it, compare() and
// comparePicture() then read back what the chart shows and hold it against its series. Choices are
// drawn from the one generator, so within one build a seed brings back the same run.
struct RandomSteps
{
    explicit RandomSteps (unsigned seed = 7) : random (seed)
    {
        // Released here and again in the destructor, so that settings of one run do not reach the
        // next; the second test makes several of these in a row.
        CustomMgr::releaseInstance();
        test::loadFormulas();
        chart = makeChart();
        // The chart takes ownership of the picture. Its painting goes through that cache, which is
        // what comparePicture() puts to the test.
        chart->setCachedComponentImage (new KeptPicture (*chart));
        window.addAndMakeVisible (*chart);
        chart->setSize (900, 600);
        chart->setCode (stocks[0]);
        test::show (window, 1000, 700);
        test::waitFor ([this] { return test::find<CVernier> (part<CX_Coordinate>())->isVisible(); });        // the display's own mouse has been told
        // Comes after the wait, or the report of the display's mouse would replace this position
        // and `mouse` would no longer be where the chart believes it is.
        moveMouse();
    }
    // The chart goes first, while the managers it was built with still exist.
    ~RandomSteps()                                   { chart.reset(); CustomMgr::releaseInstance(); CUserMgr::releaseInstance(); }

    // compareWithFresh() builds its second chart here too, so both start from the same properties.
    // MA in the main chart is what gives the legend the MA5 text that compare() reads.
    static std::unique_ptr<QN_KChart> makeChart()
    {
        auto made = std::make_unique<QN_KChart> ("KChart", "page");
        made->setPageProperties (juce::JSON::parse (R"({"Period": 5, "MainChart": ["MA"], "SubChart": ["VOL", "MACD"]})"));
        return made;
    }

    // Gives 0 to n - 1, so below (3) is 0, 1 or 2. n must be above zero, as it is the divisor.
    int below (int n)                                { return int (random() % unsigned (n)); }
    CK_MainBlock& price()                            { return chart->getPriceBlock(); }
    CK_Data& series()                                { return price().getSeries(); }
    // The part must exist: the pointer found is dereferenced at once.
    template <class T> T& part()                     { return *test::find<T> (*chart); }

    // Kinds run from 0 to 15, and 15 falls to the default branch. A new step that changes stock,
    // period or prices belongs at 9 or above, since the ex-right test draws from the first nine
    // only.
    static constexpr int moves = 9, kinds = 16;      // of steps; the first leave stock, period and prices as they are
    juce::String step (int kind)                     // says what it did
    {
        // Hands the key to the chart directly, so no keyboard focus is needed.
        const auto press = [this] (int key, int mods = 0) { chart->keyPressed (KeyPress (key, juce::ModifierKeys (mods), 0)); return "key " + juce::String (key) + " " + juce::String (mods); };
        const int ctrl = juce::ModifierKeys::ctrlModifier, shift = juce::ModifierKeys::shiftModifier;
        switch (kind)
        {
            case 0: case 1: case 2: return moveMouse();
            case 3:  return press (below (2) ? KeyPress::leftKey : KeyPress::rightKey, below (2) * ctrl);
            // Two of three go left, towards older bars, and half of them also hold ctrl.
            case 4: case 5: return press (below (3) ? KeyPress::leftKey : KeyPress::rightKey, shift + below (2) * ctrl);
            case 6:  return press (KeyPress::upKey);
            case 7:  return press (KeyPress::downKey);
            case 8:  return press (below (2) ? KeyPress::homeKey : KeyPress::endKey);
            // Two of three draws return to period 5, with which the chart began; the rest take
            // anything from 0 to 10. The log reads the period back from the series after the
            // switch.
            case 9:  chart->switchPeriod (below (3) ? 5 : below (11)); return "period " + juce::String (series().getPeriod());
            case 10: chart->setAdjustment (below (3)); return "adjustment " + juce::String (series().getExRight());
            // Three of four draws take the first stock at once, and a quarter of the rest land on
            // it too: 13 of 16 in total.
            case 11: chart->setCode (stocks[below (4) ? 0 : below (4)]); return "stock " + chart->getCurrentCode();
            // At most 999 by 699, so the chart stays within the window of 1000 by 700.
            case 12: chart->setSize (300 + below (700), 300 + below (400)); return "size";
            case 13:
                // A click on a button would do something else than a double-click on the plot, so
                // other places are left alone.
                if (! isInPlot (mouse.toInt()))
                    return "no double-click";
                test::click (*chart, mouse);
                test::click (*chart, mouse);
                return "double-click";
            case 14:
                // The two ends are drawn independently: the second may lie before the first or on
                // it.
                if (const int shown = series().getVisibleBarCount(); shown > 1)
                    series().setSubRange (below (shown), below (shown));
                return "selection";
            default: return takePrice();
        }
    }

    // Plot areas are relative to their pane while the point is relative to the chart, hence the
    // added position.
    bool isInPlot (juce::Point<int> p)               // where no button is
    {
        bool inside = (price().getPlotArea() + price().getPosition()).contains (p);
        for (const auto& one : chart->getSubCharts())
            inside |= (one->getPlotArea() + one->getPosition()).contains (p);
        return inside;
    }

    juce::String moveMouse()
    {
        // Kept because compare() needs the place when no cross hair is shown. Braces fix the order
        // of the draws: x, then y.
        mouse = { float (below (chart->getWidth())), float (below (chart->getHeight())) };
        test::moveMouse (*chart, mouse);
        return "mouse";
    }

    juce::String takePrice()
    {
        if (series().getBarCount() == 0)
            return "no price";
        // A copy, so the series changes only through pushBar().
        auto bar = series().getBars()[series().getBarCount() - 1];
        // The factor runs from 0.9 to 1.099. High and low then widen where needed: with a close of
        // 100 and a high of 105, a factor of 1.099 lifts both to 109.9.
        bar.close = bar.close * (0.9 + below (200) / 1000.0);
        bar.high = juce::jmax (bar.high, bar.close);
        bar.low = juce::jmin (bar.low, bar.close);
        test::pushBar (series(), bar);
        mdlink::market::settle();
        return "price " + juce::String (bar.close);
    }

    // A bar has the room from its left edge to that of the next one.
    int barAt (float x)
    {
        // getBarPoint() gives the middle of a bar, so half a width leads to its left edge. With
        // bars 10 wide and middles at 5, 15 and 25, x = 9 is in slot 0 and x = 10 in slot 1.
        // Anything further left or right counts to the first or last bar in sight.
        const float half = price().getView().getScale().getBarWidth() / 2;
        int slot = 0;
        while (slot + 1 < series().getVisibleBarCount() && price().getBarPoint (slot + 1).x - half <= x)
            ++slot;
        return series().getFirstIndex() + slot;
    }

    // Works out from the series and the place pointed at what labels, data panel and legend have
    // to say, and compares that with their texts.
    void compare()
    {
        const int shown = series().getVisibleBarCount();
        if (shown < 1)
            return;
        EXPECT_LE (shown, series().getVisibleCount());
        EXPECT_LT (series().getLastIndex(), series().getBarCount());
        const auto plot = price().getPlotArea().toFloat();
        EXPECT_GE (price().getBarPoint (0).x, plot.getX());
        EXPECT_LE (price().getBarPoint (shown - 1).x, plot.getRight()) << "bars stand where nobody sees them";

        const auto& reticle = part<CQN_Reticle>();
        // Keys can move the cross hair away from the mouse, so where it is shown its own point
        // counts, brought into the chart's coordinates.
        const auto cross = chart->isCrossHairShown() ? reticle.getPoint() + reticle.getPosition().toFloat() : mouse;
        const int bar = barAt (cross.x - float (price().getX()));
        auto& timeAxis = part<CX_Coordinate>();
        const auto& timeLabel = *test::find<CVernier> (timeAxis);
        if (timeLabel.isVisible())
        {
            EXPECT_EQ (timeLabel.getText(), timeAxis.textOf (bar));
        }
        // A cross hair must come with a time label; the label alone is allowed.
        EXPECT_EQ (chart->isCrossHairShown() && ! timeLabel.isVisible(), false);

        const auto compareValue = [&cross] (juce::Component& pane, CY_Coordinate& axis)
        {
            // From the chart's coordinates to those of the axis: with y at 250, a pane at 200 and
            // its axis 10 below the pane's top, the value is read at 40.
            const float y = cross.y - float (pane.getY() + axis.getY());
            if (test::find<CVernier> (axis)->isVisible())
            {
                EXPECT_EQ (axis.getVernierText(), axis.textOf (axis.getScale().valueAt (y)));
            }
        };
        compareValue (price(), price().getAxis());
        for (const auto& one : chart->getSubCharts())
            compareValue (*one, *one->getAxis());

        if (chart->isCrossHairShown())
        {
            // The mark is counted from the first bar in sight, not from the start of the series.
            EXPECT_EQ (series().getFirstIndex() + series().getMarkOffset(), bar);
            EXPECT_EQ (chart->getDataPanel().getRows()[3].text, formatDecimals (series().getBars()[bar].close, series().getDecimals()));
        }
        // Without a cross hair the legend speaks of the last bar in sight. Below index 4 there are
        // no five closes to average.
        const int told = chart->isCrossHairShown() ? bar : series().getLastIndex();
        if (told < 4)
            return;
        double closes = 0;
        for (int i = told - 4; i <= told; ++i)
            closes += series().getBars()[i].close;
        const auto texts = part<Title_Legend>().getTexts();
        const auto average = std::find_if (texts.begin(), texts.end(), [] (const auto& text) { return text.startsWith ("MA5:"); });
        ASSERT_NE (average, texts.end());
        // Just above 0.005, the largest error that rounding to two decimals brings.
        EXPECT_NEAR (average->fromFirstOccurrenceOf (":", false, false).getDoubleValue(), closes / 5, 0.0051);
    }

    // What follows from the steps later, too.
    static void finish()
    {
        mdlink::market::settle();
        // Each round waits for a message queued behind those already there, so messages that lead
        // to further messages are followed three deep.
        for (int round = 0; round < 3; ++round)
        {
            bool done = false;
            juce::MessageManager::callAsync ([&done] { done = true; });
            ASSERT_TRUE (test::waitFor ([&done] { return done; }));
        }
    }

    // All that changed was painted anew.
    void comparePicture()
    {
        // Repaints still under way must be done before the first picture, or they would look like
        // forgotten ones.
        finish();
        const auto shown = test::picture (window);
        repaintAll (window);
        const auto whole = test::picture (window);
        const juce::Image::BitmapData a (shown, juce::Image::BitmapData::readOnly), b (whole, juce::Image::BitmapData::readOnly);
        for (int y = 0; y < whole.getHeight(); ++y)
        {
            const auto *one = a.getLinePointer (y), *other = b.getLinePointer (y);
            const int size = whole.getWidth() * a.pixelStride;
            // Bytes are widened to int, so the difference may be negative. Up to 7 of 255 passes.
            const bool same = std::equal (one, one + size, other, [] (int m, int n) { return std::abs (m - n) < 8; });       // edges are blended in another order
            if (same)
                continue;
            test::keepPicture (shown, "shown");
            test::keepPicture (whole, "whole");
            FAIL() << "another picture at row " << y << " of " << chart->getBounds().toString();
        }
    }

    // Opened now, it has the same bars, and the same of them in sight.
    void compareWithFresh()
    {
        const auto fresh = makeChart();
        auto& other = fresh->getPriceBlock().getSeries();
        fresh->setSize (chart->getWidth(), chart->getHeight());
        // Size, period and adjustment are in place before the stock is named.
        fresh->switchPeriod (series().getPeriod());
        fresh->setAdjustment (series().getExRight());
        fresh->setCode (chart->getCurrentCode());
        ASSERT_TRUE (test::waitFor ([&] { return other.getBarCount() > 0; }));
        const auto start = series().getTime (0);
        // The old chart may have scrolled further back than a new one loads by itself. The
        // question is repeated at each check until the fresh series reaches as far.
        ASSERT_TRUE (test::waitFor ([&] { other.loadBackTo (start); return other.getTime (0) <= start; }));
        // The fresh series may begin earlier. With 500 bars against 300, older is 200 and bar 0 is
        // compared with bar 200.
        const int older = other.findIndexByTime (start);
        ASSERT_EQ (series().getBarCount(), other.getBarCount() - older);
        for (int i = 0; i < series().getBarCount(); ++i)
        {
            ASSERT_EQ (series().getTime (i), other.getTime (older + i)) << i;
            ASSERT_EQ (series().getBars()[i].close, other.getBars()[older + i].close) << i;
        }
        other.goTo (series().getPlace());
        EXPECT_EQ (series().getTime (series().getLastIndex()), other.getTime (other.getLastIndex()));
    }

    static void repaintAll (juce::Component& from)
    {
        // In JUCE a repaint reaches the component and its parents but not a picture cached by a
        // child, so the chart would keep its old one if only the window were told.
        from.repaint();
        for (auto* child : from.getChildren())
            repaintAll (*child);
    }

    static constexpr const char* stocks[] { "SH600000", "SZ000001", "SH000001", "SH688001" };
    std::mt19937 random;
    // Members are made in this order: theme and market are there before the constructor's body
    // makes the chart.
    test::Theme theme { 0 };
    test::ExRightEve market;
    juce::Component window;
    std::unique_ptr<QN_KChart> chart;
    juce::Point<float> mouse;
};

}

TEST (KChartSteps, leaveNothingThatTheSeriesDoesNotSay)
{
    RandomSteps steps;
    juce::StringArray done;
    for (int i = 0; i < 2000 && ! testing::Test::HasFailure(); ++i)
    {
        done.add (steps.step (steps.below (RandomSteps::kinds)));
        // Gives messages posted by the step a turn before anything is compared.
        test::runLoop (1);
        steps.compare();
        // Two whole paintings are costly beside the other checks, so 250 of the 2000 steps get
        // them.
        if (i % 8 == 0)
            steps.comparePicture();
    }
    if (testing::Test::HasFailure())
        std::cout << "after " << done.size() << " steps: " << done.joinIntoString (", ", juce::jmax (0, done.size() - 20)) << std::endl;
}

// The chart stands open overnight, and its user moves about in it while the day's first answers come in, one by one.
TEST (KChartSteps, leadIntoAnExRightDayAsAFreshChartShowsIt)
{
    for (unsigned seed = 0; seed < 12 && ! testing::Test::HasFailure(); ++seed)
    {
        RandomSteps steps (seed);
        juce::StringArray done;
        for (int i = 0; i < 25; ++i)
        {
            if (i == 3)
            {
                // Held before the day begins, so that no answer to its first questions slips
                // through.
                mdlink::market::hold (true);
                steps.market.beginDay();
            }
            // A third of the steps scroll far back, so that older bars are asked for while the
            // day's answers are outstanding.
            const bool isFar = steps.below (3) == 0;
            done.add (isFar ? "far back" : steps.step (steps.below (RandomSteps::moves)));
            if (isFar)
                steps.series().scroll (true, 300);
            // At most one answer per step, the front one, and only half the time, so steps fall
            // between the answers. The draw is made only if something is held.
            if (const auto held = mdlink::market::held(); ! held.empty() && steps.below (2))
                mdlink::market::release (held.front().id);
            mdlink::market::settle();
            test::runLoop (1);
        }
        mdlink::market::hold (false);
        for (int answers = 0; answers < 6; ++answers)            // each may lead to the next question
            steps.finish();
        steps.compare();
        steps.compareWithFresh();
        if (testing::Test::HasFailure())
            std::cout << "seed " << seed << ": " << done.joinIntoString (", ") << std::endl;
    }
}
