// What each tool makes of its points, and a picture of all of them.

#include <gtest/gtest.h>

#include "TestChart.h"

namespace {

struct Case
{
    int tool;
    std::vector<Point> points;
    std::vector<Segment> lines;                                 // in order; those that follow are not looked at
    std::vector<const char*> labels {};
    size_t count = 0;                                           // of all lines; 0: as many as are listed
};

std::ostream& operator<< (std::ostream& out, const Case& c)     { return out << "tool " << c.tool; }

// Prices are those of the pixels, and x counts as it is: 10 pixels a yuan, 10.00 at y = 300.
struct PlainChart : TestBars
{
    PlainChart() : TestBars (400) { step = 1.0f; body = 0.0f; }
};

class Geometry : public testing::TestWithParam<Case> {};

TEST_P (Geometry, IsMadeFromThePoints)
{
    const test::Theme theme (0);
    const auto& expected = GetParam();
    PlainChart chart;
    CLine line (*findTool (expected.tool));

    for (const auto& p : expected.points)
    {
        KeyPoint point (p.x, p.y);
        chart.snapKeyPoint (point, false);
        line.data.keyPoints.push_back (point);
    }

    const auto& figure = line.getFigure (chart, { 0, 0, 400, 300 });
    ASSERT_EQ (figure.strokes.size(), expected.count != 0 ? expected.count : expected.lines.size());

    for (size_t i = 0; i < expected.lines.size(); ++i)
    {
        const auto& made = figure.strokes[i].line;
        EXPECT_LT (made.getStart().getDistanceFrom (expected.lines[i].getStart()), 0.06f) << i << ": " << made.getStart().toString();
        EXPECT_LT (made.getEnd().getDistanceFrom (expected.lines[i].getEnd()), 0.06f) << i << ": " << made.getEnd().toString();
    }

    for (auto* label : expected.labels)
        EXPECT_TRUE (std::any_of (figure.labels.begin(), figure.labels.end(), [&] (auto& made) { return made.text == juce::String::fromUTF8 (label); })) << label;
}

const Case cases[] = {
    { 1, { { 10, 20 }, { 30, 60 } }, { { 10, 20, 30, 60 } } },
    { 2, { { 100, 100 }, { 200, 150 } }, { { 0, 50, 400, 250 } } },
    { 2, { { 10, 10 }, { 10, 10 } }, { { 0, 0, 300, 300 } } },
    { 4, { { 100, 100 }, { 200, 150 } }, { { 100, 100, 400, 250 } } },
    { 4, { { 200, 150 }, { 100, 100 } }, { { 200, 150, 0, 50 } } },
    { 5, { { 100, 100 }, { 300, 100 }, { 200, 130 } }, { { 0, 100, 400, 100 }, { 0, 130, 400, 130 } } },
    { 6, { { 100, 100 }, { 300, 100 }, { 200, 130 } }, { { 0, 100, 400, 100 }, { 0, 130, 400, 130 }, { 0, 70, 400, 70 } } },
    { 7, { { 120, 80 } }, { { 0, 80, 400, 80 } } },
    { 8, { { 120, 80 } }, { { 120, 0, 120, 300 } } },
    { 18, { { 50, 300 }, { 50, 280 } }, {}, { "1.000(12.00)", "0.618(11.24)", "1.618(13.24)" }, 11 },
    { 19, { { 50, 300 }, { 90, 300 } }, {}, { "10.00", "0.191(1.91)", "2.618(26.18)" }, 14 },
    { 23, { { 50, 300 }, { 90, 280 } }, { { 50, 300, 90, 300 }, { 50, 280, 90, 280 }, { 70, 300, 70, 280 } }, { "2.00", "20.00%" } },
    { 25, { { 50, 300 }, { 90, 280 } }, {}, { "100.00%(14.00)", "200.00%(16.00)" }, 4 },
    { 17, { { 50, 300 }, { 90, 280 }, { 120, 290 } }, {}, { "10.00", "12.00", "-50.00%", "0.00% 11.00", "261.80% 16.24" }, 14 },
    { 26, { { 0, 100 }, { 100, 0 } }, { { 0, 100, 100, 0 }, { 0, 100, 99, 273 }, { 100, 0, 99, 273 } } },
    { 29, { { 10, 20 }, { 50, 60 } }, { { 10, 20, 10, 60 }, { 10, 20, 50, 20 }, { 10, 60, 50, 60 }, { 50, 20, 50, 60 } } },
    { 33, { { 10, 10 }, { 50, 10 }, { 60, 40 } }, { { 10, 10, 50, 10 }, { 50, 10, 60, 40 }, { 60, 40, 20, 40 }, { 20, 40, 10, 10 } } },
    { 37, { { 100, 50 }, { 128, 50 } }, { { 100, 0, 100, 300 } }, { "28" }, 12 },
    { 37, { { 100, 50 }, { 100, 90 } }, {}, { "0" }, 2 },
    { 38, { { 100, 50 }, { 110, 50 } }, {}, { "10", "20", "30", "50", "80" }, 7 },
    { 39, { { 10, 50 }, { 110, 50 }, { 160, 50 } }, {}, { "100", "150", "250", "400" }, 5 },
    { 41, { { 390, 50 } }, {}, { "0", "4", "9" }, 3 },
    { 42, { { 100, 50 }, { 150, 50 } }, { { 100, 0, 100, 300 }, { 150, 0, 150, 300 }, { 100, 50, 150, 50 } }, { "50(T)" } },
    { 44, { { 200, 50 }, { 250, 50 } }, { { 200, 0, 200, 300 }, { 250, 0, 250, 300 }, { 150, 0, 150, 300 } } },
    { 45, { { 200, 100 }, { 250, 50 } }, { { 200, 100, 250, 50 }, { 200, 100, 200, 50 }, { 200, 100, 100, 0 } } },
    { 63, { { 100, 200 }, { 150, 150 } }, { { 100, 200, 300, 0 }, { 100, 200, 125, 0 }, { 100, 200, 150, 0 }, { 100, 200, 166.67f, 0 }, { 100, 200, 200, 0 },
                                            { 100, 200, 400, 50 }, { 100, 200, 400, 100.1f }, { 100, 200, 400, 125 }, { 100, 200, 400, 162.5f } } },
    { 63, { { 100, 200 }, { 150, 200 } }, { { 100, 200, 400, 200 } } },
    { 64, { { 100, 100 }, { 200, 200 } }, { { 100, 100, 300, 300 }, { 100, 200, 300, 0 } }, {}, 14 },
    { 65, { { 100, 290 }, { 200, 90 } }, { { 100, 290, 245, 0 }, { 100, 290, 400, 60.8f } }, {}, 4 },
    { 66, { { 50, 150 }, { 150, 100 }, { 150, 200 } }, { { 50, 150, 150, 100 }, { 150, 100, 150, 200 }, { 50, 150, 400, 150 }, { 150, 100, 400, 100 },
            { 150, 200, 400, 200 }, { 150, 50, 400, 50 }, { 150, 75, 400, 75 }, { 150, 125, 400, 125 }, { 150, 175, 400, 175 }, { 150, 225, 400, 225 },
            { 150, 250, 400, 250 }, { 150, 100, 150, 50 }, { 150, 200, 150, 250 } } },
    { 67, { { 100, 100 }, { 300, 100 }, { 200, 140 } }, { { 0, 100, 400, 100 }, { 0, 140, 400, 140 }, { 0, 110, 400, 110 }, { 0, 120, 400, 120 }, { 0, 130, 400, 130 } } },
    { 68, { { 100, 100 }, { 300, 100 }, { 200, 200 } }, { { 0, 100, 400, 100 }, { 0, 200, 400, 200 }, { 0, 200, 400, 200 }, { 0, 300, 400, 300 }, { 0, 0, 400, 0 } } },
    { 69, { { 100, 100 }, { 300, 100 } }, { { 0, 100, 400, 100 } } } };

INSTANTIATE_TEST_SUITE_P (Tools, Geometry, testing::ValuesIn (cases));

TEST (Curves, MeetTheirPoints)
{
    const test::Theme theme (0);
    PlainChart chart;
    const auto draw = [&] (int tool, std::vector<Point> points)
    {
        CLine line (*findTool (tool));
        for (const auto& p : points)
        {
            KeyPoint point (p.x, p.y);
            chart.snapKeyPoint (point, false);
            line.data.keyPoints.push_back (point);
        }
        return line.getFigure (chart, { 0, 0, 400, 300 });
    };

    const auto sine = draw (15, { { 100, 200 }, { 150, 150 } });
    EXPECT_NEAR (sine.curve[50].y, 250, 0.01);
    EXPECT_NEAR (sine.curve[100].y, 200, 0.01);
    EXPECT_NEAR (sine.curve[150].y, 150, 0.01);

    for (const auto& [tool, points] : { std::pair (9, std::vector<Point> { { 100, 100 }, { 160, 60 } }), std::pair (9, std::vector<Point> { { 100, 100 }, { 40, 60 } }),
                                        std::pair (10, std::vector<Point> { { 100, 100 }, { 160, 60 } }), std::pair (11, std::vector<Point> { { 100, 100 }, { 140, 70 } }),
                                        std::pair (12, std::vector<Point> { { 100, 100 }, { 140, 70 } }), std::pair (13, std::vector<Point> { { 100, 100 }, { 140, 70 } }),
                                        std::pair (14, std::vector<Point> { { 100, 100 }, { 140, 70 }, { 200, 130 } }) })
    {
        const auto figure = draw (tool, points);
        for (const auto& p : points)
            EXPECT_TRUE (figure.isHit (p)) << tool << " at " << p.toString();
        EXPECT_FALSE (figure.isHit ({ 395, 290 })) << tool;
    }

    // Only the half on the second point's side is there.
    EXPECT_FALSE (draw (9, { { 100, 100 }, { 160, 60 } }).isHit ({ 40, 60 }));
    EXPECT_FALSE (draw (12, { { 100, 150 }, { 150, 100 } }).isHit ({ 100, 150 + 70.7f }));

    // A point straight above the vertex leaves nothing to draw, and no crash.
    juce::Image picture (juce::Image::ARGB, 400, 300, true);
    juce::Graphics g (picture);
    draw (13, { { 100, 100 }, { 100, 70 } }).paint (g, { 0, 0, 400, 300 }, juce::Colours::red, 1.0f, 1, {});
}

TEST (Regression, FitsTheClosesBetweenItsEnds)
{
    TestBars chart (0);
    chart.step = 10;
    chart.body = 20;                                            // bars at 10, 20, 30, 40
    for (double y : { 100, 96, 88, 90 })
        chart.bars.push_back ({ chart.priceAt (float (y)), chart.priceAt (float (y) - 5), chart.priceAt (float (y) + 5), chart.priceAt (float (y)) });

    const juce::Font font;
    for (const bool isReversed : { false, true })
    {
        Sketch sketch (chart, { 0, 0, 400, 300 }, font, isReversed ? std::vector<KeyPoint> { { 35, 10 }, { 5, 10 } } : std::vector<KeyPoint> { { 5, 10 }, { 35, 10 } }, false);
        arrange::fitToBars (sketch, 1);
        EXPECT_NEAR (sketch.at (isReversed).y, 99.2, 0.01);
        EXPECT_NEAR (sketch.at (! isReversed).y, 87.8, 0.01);
        EXPECT_FLOAT_EQ (sketch.at (! isReversed).x, 40);
    }
}

// Dashes go on as if the line had begun where it did, however far outside.
TEST (Painting, KeepsDashesInPlaceWhenTheStartIsFarOutside)
{
    const auto picture = [] (float start)
    {
        Figure figure;
        figure.add (Segment (start, start / 2.0f, 300.0f, 150.0f), Figure::dashed);
        juce::Image image (juce::Image::ARGB, 200, 100, true);
        juce::Graphics g (image);
        figure.paint (g, { 0, 0, 200, 100 }, juce::Colours::white, 1.0f, 1, {});
        return image;
    };
    const float period = 6.0f / std::sqrt (1.25f);              // along x
    const auto nearby = picture (-period * 4.0f), far = picture (-period * 1000.0f);
    int different = 0, drawn = 0;
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 200; ++x)
        {
            drawn += nearby.getPixelAt (x, y).getAlpha() > 40;
            different += std::abs (nearby.getPixelAt (x, y).getAlpha() - far.getPixelAt (x, y).getAlpha()) > 40;
        }
    EXPECT_GT (drawn, 60);
    EXPECT_LT (different, drawn / 10);
}

// Drawn in the dark theme, looked at in the light one.
TEST (Painting, MakesPaleLinesReadableOnWhite)
{
    const test::Theme theme (1);
    PlainChart chart;
    CLine line (*findTool (7));
    line.data.Color = 0xffffffa0;
    KeyPoint point (100, 50);
    chart.snapKeyPoint (point, false);
    line.data.keyPoints.push_back (point);
    juce::Image picture (juce::Image::RGB, 400, 300, true);
    juce::Graphics g (picture);
    g.fillAll (juce::Colours::white);
    line.paint (g, chart, { 0, 0, 400, 300 });
    float darkest = 1;
    for (int y = 45; y < 55; ++y)
        darkest = std::min (darkest, picture.getPixelAt (200, y).getPerceivedBrightness());
    EXPECT_LT (darkest, 0.8f);
    EXPECT_EQ (line.data.Color, 0xffffffa0);
}

TEST (Painting, KeepsTheHueOfWhatItMakesReadable)
{
    Line_Data line;
    for (const auto colour : { 0xff0000ffu, 0xff0055ffu, 0xff800000u, 0xffffff00u })
        for (const auto paper : { juce::Colours::black, juce::Colours::white })
        {
            line.Color = colour;
            EXPECT_NEAR (readableInk (line, paper).getHue(), juce::Colour (colour).getHue(), 0.02f) << std::hex << colour;
        }
}

// Each tool drawn by hand, in a chart of its own: set TEST_PICTURES to keep the sheet.
TEST (AllTools, CanBeDrawnByHandAndAreHitWhereTheyShow)
{
    const int style = juce::SystemStats::getEnvironmentVariable ("TEST_THEME", "0").getIntValue();
    const test::OwnProgramFolder folder;
    const test::Theme theme (style);
    constexpr int columns = 8, width = 238, height = 160;
    juce::Image sheet (juce::Image::RGB, columns * width, (int (getTools().size()) + columns - 1) / columns * height, true);
    juce::Graphics g (sheet);
    {
        TestBars bars (40);
        bars.height = float (height - 20);
        bars.step = 5;
        bars.body = 3;
        bars.scale = 4.5f;
        TestChart chart (bars);
        test::show (chart, width - 2, height + 80);
        int at = 0;

        for (const auto& tool : getTools())
        {
            chart.layer->setStockCode ("SH" + juce::String (600000 + tool.id));
            choose (chart.tools, tool.id);
            const Point a (70, 80), b (110, 52), c (130, 84);
            tool.picks == 1 ? test::click (*chart.layer, a) : test::drag (*chart.layer, a, b);
            if (tool.picks == 3)
            {
                test::moveMouse (*chart.layer, c);
                test::click (*chart.layer, c);
            }

            ASSERT_EQ (chart.layer->getLines().size(), 1u) << tool.id;
            auto& line = *chart.layer->getLines()[0];
            EXPECT_EQ (int (line.data.keyPoints.size()), tool.points) << tool.id;
            EXPECT_EQ (chart.tools.getSelectedToolType(), -1) << tool.id;
            EXPECT_TRUE (line.selected) << tool.id;
            if (tool.isNote())
            {
                line.data.Text = juce::String (L"放量突破");
                line.changed();
            }

            const auto picture = test::picture (chart);
            const juce::Point<int> place (at % columns * width, at / columns * height);
            ++at;
            g.drawImageAt (picture.getClippedImage ({ 0, 0, width - 2, height - 20 }), place.x, place.y);
            g.setColour (juce::Colours::white);
            g.setFont (makeYaHeiFont (15.0f));
            g.drawText (juce::String (tool.id) + " " + juce::String::fromUTF8 (tool.name), place.x, place.y + height - 20, width, 18, juce::Justification::centred);

            for (const auto& stroke : line.getFigure (bars, chart.layer->getLocalBounds().toFloat()).strokes)
                if (stroke.reach != Figure::none)
                {
                    EXPECT_TRUE (line.getFigure (bars, {}).isHit (stroke.line.getPointAlongLineProportionally (0.5f))) << tool.id;
                }
        }
    }
    test::keepPicture (sheet, "drawing-tools-" + juce::String (style));
    CDrawLineTools::releaseInstance();
    LineOptionMgr::releaseInstance();
    CustomMgr::releaseInstance();
    CUserMgr::releaseInstance();
}

}
