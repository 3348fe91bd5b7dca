#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "harness/Window.h"
#include "pages/kchart/axes/CX_Coordinate.h"
#include "pages/kchart/axes/CY_Coordinate.h"
#include "pages/kchart/price/CK_View.h"

namespace {

constexpr std::int64_t day = 86400;

ChartScale scaleOf (juce::Rectangle<int> pane, double max, double min, int mode = ChartScale::linear, int margin = ChartScale::roomyTop)
{
    ChartScale scale;
    scale.setPane (pane, margin);
    scale.setMode (mode);
    scale.setRange (max, min);
    return scale;
}

}

TEST (ChartScale, putsPricesAndBarsOnPixels)
{
    auto scale = scaleOf ({ 0, 0, 700, 400 }, 12, 9);
    scale.setBars (100, false);
    EXPECT_EQ (scale.getPlot(), juce::Rectangle<int> (0, 20, 700, 375));
    EXPECT_FLOAT_EQ (scale.getBarWidth(), 5);
    EXPECT_FLOAT_EQ (scale.xOf (3), 23.5f);
    EXPECT_FLOAT_EQ (scale.yOf (10.5), 207.5f);
    EXPECT_NEAR (scaleOf ({ 0, 0, 700, 400 }, 12, 9, ChartScale::logarithmic).yOf (10.5), 194.06, 0.01);
    EXPECT_NEAR (scaleOf ({ 0, 0, 700, 400 }, 14, 10, ChartScale::logarithmic).yOf (12), 191.8, 0.05);
    EXPECT_EQ (scaleOf ({ 0, 0, 700, 100 }, 12, 9, ChartScale::linear, ChartScale::tightTop).getPlot(), juce::Rectangle<int> (0, 1, 700, 97));

    const struct { int width, places; bool latest; float bar, gap; } widths[] {
        { 588, 60, true, 6.774f, 2.710f }, { 588, 60, false, 7.0f, 2.8f }, { 700, 50, true, 9.6154f, 3.8462f }, { 700, 0, false, 0, 0 } };
    for (const auto& w : widths)
    {
        float bar, gap;
        computeBarWidth (w.width, w.places, w.latest, bar, gap);
        EXPECT_NEAR (bar, w.bar, 0.001) << w.places;
        EXPECT_NEAR (gap, w.gap, 0.001) << w.places;
    }

    for (const int mode : { ChartScale::linear, ChartScale::logarithmic })
    {
        const auto s = scaleOf ({ 0, 0, 700, 400 }, 12, 9, mode);
        for (const double price : { 9.0, 10.11, 12.0 })
            EXPECT_NEAR (s.valueAt (s.yOf (price)), price, 1e-4);
    }
    EXPECT_EQ (scaleOf ({ 0, 0, 700, 400 }, 12, -1, ChartScale::logarithmic).yOf (-0.5), ChartScale::noPlace) << "adjusted prices may lie below zero";
    EXPECT_EQ (scaleOf ({ 0, 0, 700, 400 }, 10, 10).yOf (10), 395) << "a flat range";
    EXPECT_EQ (ChartScale().slotAt (10), -1);
}

TEST (ValueAxis, choosesRoundSteps)
{
    struct Case { double max, min; int height, top; bool zero; std::vector<std::pair<double, double>> ticks; };
    const Case cases[] {
        { 14.2, 10, 400, ChartScale::roomyTop, false, { { 14.2, 20 }, { 13.0, 127.1 }, { 11.8, 234.3 }, { 10.6, 341.4 } } },
        { 5, -3, 400, ChartScale::roomyTop, false, { { 0, 254.4 }, { 2.4, 141.9 }, { 4.8, 29.4 }, { -2.4, 366.9 } } },
        { 5, 1, 15, ChartScale::tightTop, false, {} },
        { CGraphBasicData::noValue, CGraphBasicData::noValue, 400, ChartScale::roomyTop, false, {} } };
    for (const auto& c : cases)
    {
        const juce::Rectangle<int> area (0, 0, 60, c.height);
        std::vector<CY_Coordinate::Tick> ticks;
        CY_Coordinate::computeTicks (scaleOf (area, c.max, c.min, ChartScale::linear, c.top), area, c.zero, ticks);
        ASSERT_EQ (ticks.size(), c.ticks.size()) << c.max;
        for (size_t i = 0; i < ticks.size(); ++i)
        {
            EXPECT_NEAR (ticks[i].value, c.ticks[i].first, 1e-6);
            EXPECT_NEAR (ticks[i].y, c.ticks[i].second, 0.1);
        }
    }
    for (const double max : { 1e3, 1e7, 3e9, 5e12, 1e15 })       // volumes and amounts of a busy year
    {
        const juce::Rectangle<int> area (0, 0, 60, 300);
        std::vector<CY_Coordinate::Tick> ticks;
        EXPECT_TRUE (CY_Coordinate::computeTicks (scaleOf (area, max, 0, ChartScale::linear, ChartScale::tightTop), area, true, ticks)) << max;
        EXPECT_GE (ticks.size(), 2u) << max;
        EXPECT_LE (ticks.size(), 7u) << max;
    }
}

TEST (ValueAxis, writesItsLabels)
{
    struct Series : CGraphBasicData
    {
        double max, min;
        bool volume;
        int unit;
        Series (double a, double b, bool v, int u = 1) : max (a), min (b), volume (v), unit (u)     { instrument.decimals = 2; last = 9; visibleCount = 10; }
        void getValueRange (double& a, double& b) const override           { a = max; b = min; }
        double getValue (int, const juce::String&) const override          { return 10; }
        bool countsVolume() const override                                 { return volume; }
        int getUnit() const override                                       { return unit; }
    };
    const auto texts = [] (const Series& series, int mode)
    {
        CY_Coordinate price (series);
        CY_SelfCoordinate own (series);
        auto& axis = series.volume ? own : price;
        axis.setSize (60, 400);
        axis.setScaleMode (mode);
        juce::StringArray all;
        for (const auto& tick : axis.getTicks())
            all.add (tick.text);
        return all.joinIntoString (" ");
    };
    EXPECT_EQ (texts ({ 14.2, 10, false }, ChartScale::linear), "14.20 13.00 11.80 10.60");
    EXPECT_EQ (texts ({ 11, 10, false }, ChartScale::percent).substring (0, 6), "10.00%");
    EXPECT_EQ (texts ({ 9, 8, false }, ChartScale::percent).substring (0, 7), "-10.00%");
    EXPECT_EQ (texts ({ 234567.8, 123456.7, false }, ChartScale::linear).substring (0, 5), "23456");
    EXPECT_TRUE (texts ({ 340000, 1200, true }, ChartScale::linear).endsWith (" X10"));      // no 0 to write it at
    const Series level (50, 50, false);
    CY_SelfCoordinate own (level);
    own.setSize (60, 400);
    EXPECT_NEAR (own.getScale().yOf (50), own.getScale().getPlot().getCentreY(), 1);
    EXPECT_FALSE (own.getTicks().empty());
    const auto volumes = texts ({ 2.97e9, 0, true }, ChartScale::linear);
    EXPECT_TRUE (volumes.startsWith (juce::String (L"X10万 30000"))) << volumes;
    const auto hands = texts ({ 2.97e9, 0, true, 100 }, ChartScale::linear);
    EXPECT_TRUE (hands.startsWith ("X1000 30000")) << hands;
}

TEST (TimeAxis, labelsWhatIsNewSinceTheLabelBefore)
{
    test::BuiltInMarket market;
    const struct { int period; const char* first; } cases[] { { 0, "01/0" }, { 3, "01/0" }, { 4, "" }, { 5, "23/" }, { 10, "20" } };
    for (const auto& c : cases)
    {
        CK_Data series;
        series.setCode ("SH600000");
        series.setPeriod (c.period);
        series.subscribe (c.period == 3 ? 8 : 60);                  // two bars an hour, each with room for a label
        ASSERT_TRUE (test::waitFor ([&] { return series.getBarCount() > 0; }));
        ChartScale scale;
        scale.setPane ({ 0, 0, 600, 25 });
        scale.follow (series);
        const auto ticks = CX_Coordinate::layoutLabels (series, scale);
        ASSERT_FALSE (ticks.empty());
        EXPECT_TRUE (ticks[0].text.startsWith (c.first)) << c.period << ": " << ticks[0].text;
        for (size_t i = 1; i < ticks.size(); ++i)
        {
            EXPECT_GE (ticks[i].position - ticks[i - 1].position, 96) << c.period;
            EXPECT_NE (ticks[i].text, ticks[i - 1].text) << c.period;
            EXPECT_FALSE (c.period == 0 && ticks[i - 1].text.containsChar ('/') && ticks[i].text.length() == 2) << "a minute of no hour";
        }
    }
}
