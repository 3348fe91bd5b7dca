#include "widgets/curve/CDataGraph.h"

#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/curve/Axes.h"
#include "widgets/curve/CCurveChart.h"
#include "widgets/curve/ChartLine.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/dates/Dates.h"

namespace {

constexpr juce::int64 day = 24 * 3600;

DataSeries series (const char* start, std::vector<double> values)
{
    DataSeries made;
    for (auto value : values)
        made.push_back ({ secondsOfDate (parseDate (start)) + day * (juce::int64) made.size(), value });
    return made;
}

DataSeries rising (int count, double last)
{
    std::vector<double> values;
    for (int i = 0; i < count; ++i)
        values.push_back (last * i / (count - 1));
    return series ("2024-01-02", values);
}

struct Graph : testing::Test
{
    const test::Theme dark { 0 };
    const SeriesStyle strategy { L"策略收益", juce::Colour (0xfff04848) }, index { L"沪深300收益", juce::Colour (0xff3b7eee) };
};

}

TEST (PercentAxis, LabelsReachTheValuesWithFewSteps)
{
    const test::Theme dark (0);
    const struct { double max, min; bool seven; const char* texts; } cases[] {
        { 0.09, -0.09, false, "-10% -5% 0 5% 10%" },
        { 0.049, -0.049, true, "-5% 0 5%" },
        { 0.12, -0.12, false, "-20% -10% 0 10% 20%" },
        { 0.12, -0.12, true, "-15% -10% -5% 0 5% 10% 15%" },
        { 0.35, -0.35, false, "-40% -20% 0 20% 40%" },
        { 0.5, -0.5, false, "-80% -40% 0 40% 80%" },
        { 1.5, -1.5, false, "-160% -80% 0 80% 160%" },
        { 4.2, -4.2, false, "-800% -400% 0 400% 800%" },
        { 4.2, -4.2, true, "-600% -400% -200% 0 200% 400% 600%" },
        { 0.004, 0.001, false, "0 1%" },
    };
    for (auto& c : cases)
    {
        CYAxis axis (true, c.seven);
        axis.setSize (55, 334);
        axis.setRange (c.max, c.min);
        EXPECT_EQ (axis.getTexts().joinIntoString (" "), c.texts) << c.max;
    }
}

TEST_F (Graph, PlacesScaleCurveAndDates)
{
    CDataGraph graph (strategy, index, {}, false, false);
    graph.setSize (900, 400);
    EXPECT_EQ (graph.leftAxis->getBounds(), juce::Rectangle<int> (0, 36, 55, 334));
    EXPECT_EQ (graph.xAxis->getBounds(), juce::Rectangle<int> (55, 370, 825, 30));
    EXPECT_EQ (graph.chart->getBounds(), juce::Rectangle<int> (55, 57, 825, 313));

    graph.setData (rising (250, 0.15), {});
    EXPECT_EQ (graph.leftAxis->getTexts().joinIntoString (" "), "-20% -10% 0 10% 20%");
    EXPECT_DOUBLE_EQ (graph.leftAxis->valueToY (0.0), 156.5);
    EXPECT_DOUBLE_EQ (graph.leftAxis->valueToY (15.0), 39.125);
    ASSERT_EQ (graph.xAxis->getLabels().size(), 5u);
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ (graph.xAxis->getLabels()[(size_t) i].label->getText(),
                   dateText (dateOfSeconds (rising (250, 0.15)[size_t (i < 4 ? i * 63 : 249)].date)));
    EXPECT_TRUE (test::hasColour (test::picture (graph), strategy.colour));

    // A missing value neither moves the scale nor is drawn; three points stand at their dates, where
    // the mouse finds them.
    graph.setData (series ("2024-01-02", { 0.01, InvalidValue, 0.02 }), {});
    EXPECT_EQ (graph.leftAxis->getTexts().joinIntoString (" "), "-5% 0 5%");
    for (int i = 0; i < 3; ++i)
    {
        const auto x = graph.xAxis->getLabels()[(size_t) i].x;
        EXPECT_DOUBLE_EQ (x, 825.0 * i / 4);
        EXPECT_EQ (graph.chart->indexAtX (x + 2.0), i);
    }
    EXPECT_DOUBLE_EQ (graph.chart->getPoint (0, 4).value, 0.02);
}

TEST_F (Graph, ShowsTheChosenPeriodAndZoomsIntoTheLatestPart)
{
    CDataGraph graph (strategy, index, {}, true, false);
    graph.setSize (900, 400);
    graph.setWheelZoomEnabled (true);
    for (int i = 0; i < 40; ++i)
        graph.chart->onWheel (false);                       // nothing to zoom yet
    const auto shown = [&] (int which)
    {
        int count = 0;
        for (juce::int64 before = 0; graph.chart->getPoint (which, count).date > before; ++count)
            before = graph.chart->getPoint (which, count).date;
        return count;
    };
    graph.setData (rising (100, 0.15), series ("2023-12-25", std::vector<double> (70, 0.1)));
    graph.chart->onWheel (true);
    while (shown (0) < 100)
        graph.chart->onWheel (true);
    EXPECT_EQ (shown (1), 62);                              // from the day on which the later one starts

    graph.setPeriod (0);
    EXPECT_EQ (shown (0), 22);
    EXPECT_EQ (graph.chart->getPoint (0, 0).date, rising (100, 0.15)[78].date);
    EXPECT_EQ (shown (1), 0);
    graph.setPeriod (4);
    graph.chart->onWheel (false);
    EXPECT_EQ (shown (0), 50);
    EXPECT_EQ (shown (1), 12);
}

TEST_F (Graph, NamesWhatTheMousePointsAt)
{
    CDataGraph graph (strategy, index, { L"超额收益", juce::Colour (0xffff7700) }, false, false);
    test::show (graph, 900, 400);
    graph.setData (series ("2024-01-02", { 0.01234, 0.5, 0.2, 0.1, 0.1, 0.3 }),
                   series ("2024-01-02", { 0.01, InvalidValue, 0.2, 0.1, 0.1, 0.1 }), {});
    test::moveMouse (*graph.chart, { 200.0f, 100.0f });
    const auto tip = [&]
    {
        return graph.chart->getNumChildComponents() > 0
                   ? dynamic_cast<CCurveChart::CCurDlg*> (graph.chart->getChildComponent (0))
                   : nullptr;
    };
    ASSERT_TRUE (test::waitFor ([&] { return tip() != nullptr; }));
    EXPECT_EQ (tip()->getTexts().joinIntoString (" "), "2024-01-03 50.00% -- --");
    EXPECT_EQ (tip()->getPosition(), juce::Point<int> (211, 101));
    test::moveMouse (*graph.chart, { 800.0f, 300.0f });
    test::waitFor ([&] { return tip()->getX() > 300; });
    EXPECT_TRUE (graph.chart->getLocalBounds().contains (tip()->getBounds()));
    EXPECT_EQ (tip()->getRight(), 800 + 1 - 10);
    test::keepPicture (test::picture (graph), "graph-tip");

    graph.setSize (330, 400);                               // a small chart takes no room from the texts
    graph.chart->hideTip();
    test::moveMouse (*graph.chart, { 100.0f, 100.0f });
    ASSERT_TRUE (test::waitFor ([&] { return tip() != nullptr; }));
    for (auto* text : tip()->getChildren())
        for (auto* other : tip()->getChildren())
            EXPECT_TRUE (text == other || ! text->getBounds().intersects (other->getBounds()));
}

// An RGB picture is painted through the context.
TEST (PixelFill, PaintsWhatTheContextPaints)
{
    const auto paint = [] (juce::Image::PixelFormat format)
    {
        juce::Image image (format, 60, 40, true);
        juce::Graphics g (image);
        g.excludeClipRegion ({ 20, 5, 3, 30 });
        g.setOrigin (4, 3);
        g.reduceClipRegion (0, 0, 50, 30);
        PixelFill pixels (g);
        pixels.all (juce::Colours::darkblue);
        pixels.fill ({ -10, 5, 40, 7 }, juce::Colours::orange);
        pixels.fill ({ 8, -2, 5, 60 }, juce::Colours::white.withAlpha (0.5f));
        pixels.fill ({ 30, 9, 0, 5 }, juce::Colours::red);
        pixels.frame ({ 25, 8, 12, 9 }, juce::Colours::green);
        pixels.dashes (2, 47, 25, 3, 4, juce::Colours::yellow);
        return image.convertedToFormat (juce::Image::RGB);
    };
    const auto direct = paint (juce::Image::ARGB), through = paint (juce::Image::RGB);
    for (int y = 0; y < direct.getHeight(); ++y)
        for (int x = 0; x < direct.getWidth(); ++x)
            ASSERT_EQ (direct.getPixelAt (x, y).toString(), through.getPixelAt (x, y).toString()) << x << ", " << y;
    EXPECT_EQ (direct.getPixelAt (4 + 25, 3 + 8), juce::Colours::green);
    EXPECT_EQ (direct.getPixelAt (4 + 9, 3 + 25), juce::Colours::yellow);
}

namespace {

struct LinePicture
{
    void draw (const std::vector<juce::Point<float>>& points, float thickness = 1)
    {
        juce::Graphics g (image);
        g.reduceClipRegion (clip);
        drawChartLine (g, points, juce::Colours::white, thickness);
    }
    int shade (int x, int y) const                              { return image.getPixelAt (x, y).getRed(); }
    double ink() const                                          // in whole pixels
    {
        double all = 0;
        for (int y = 0; y < image.getHeight(); ++y)
            for (int x = 0; x < image.getWidth(); ++x)
                all += shade (x, y) / 255.0;
        return all;
    }

    juce::Rectangle<int> clip { 0, 0, 80, 80 };
    juce::Image image = [] { juce::Image black (juce::Image::ARGB, 80, 80, true); black.clear (black.getBounds(), juce::Colours::black); return black; }();
};

}

TEST (ChartLine, IsAsThickAsAStrokedPathInEveryDirection)
{
    for (const float thickness : { 1.0f, 2.0f })
        for (const float slope : { 0.0f, 0.4f, -1.0f, 5.0f })
        {
            LinePicture line, path;
            const juce::Point<float> from (40 - 30 / (1 + std::abs (slope)), 40.3f - slope * 30 / (1 + std::abs (slope))), to = juce::Point<float> (80, 80.6f) - from;
            line.draw ({ from, to }, thickness);
            juce::Graphics g (path.image);
            g.setColour (juce::Colours::white);
            g.drawLine ({ from, to }, thickness);
            EXPECT_NEAR (line.ink() / path.ink(), 1, 0.1) << thickness << " " << slope;
        }
}

TEST (ChartLine, OfManyPointsShowsEveryPeakAndGapAlsoWhereAPartIsPaintedAnew)
{
    std::vector<juce::Point<float>> points;
    for (int i = 0; i < 160; ++i)
        points.emplace_back (float (i) * 0.5f, i >= 100 && i < 110 ? noChartPoint : i == 61 ? 5.0f : 40.0f + float (i * 7 % 13));
    LinePicture whole, part;
    whole.draw (points);
    EXPECT_GT (whole.shade (30, 5), 100);
    for (int y = 0; y < 80; ++y)
        ASSERT_EQ (whole.shade (52, y), 0) << y;

    part.clip = { 23, 11, 37, 50 };
    part.draw (points);
    for (int y = 0; y < 80; ++y)
        for (int x = 0; x < 80; ++x)
            ASSERT_EQ (part.shade (x, y), part.clip.contains (x, y) ? whole.shade (x, y) : 0) << x << ", " << y;
}

TEST (ChartLine, GoesOnBesideAPointFarOutside)
{
    for (const float thickness : { 1.0f, 3.0f })
        for (const float far : { -1e10f, 1e20f, std::numeric_limits<float>::infinity() })
        {
            LinePicture line;
            line.draw ({ { 0, 40.5f }, { 30, 40.5f }, { 40, far }, { 50, 40.5f }, { 80, 40.5f } }, thickness);
            EXPECT_GT (std::min (line.shade (15, 40), line.shade (65, 40)), 200) << thickness << ", " << far;
        }
}
