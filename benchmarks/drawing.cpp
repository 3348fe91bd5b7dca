// A chart with all drawing tools on it, half of them scrolled far away: what the lines cost on top of the chart's own frame.

#include <algorithm>
#include <cmath>
#include <ctime>
#include <filesystem>

#include "Goals.h"
#include "data/account/CUserMgr.h"
#include "data/drawing/LineOptionMgr.h"
#include "pages/drawing/layer/CLine_Manager.h"
#include "pages/drawing/toolbar/CDrawLineTools.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

constexpr int width = 1600, height = 900, lineCount = 60;

// 3,000 bars of 8 pixels, the newest 200 in view.
struct Chart : LineChart
{
    static constexpr int bars = 3000;
    static constexpr float step = 8.0f;
    // The index of the leftmost bar. 200 bars of 8 pixels fill the width of 1600; scrolling means
    // changing this number.
    int first = bars - 200;

    double priceOf (int i) const                                { return 20.0 + 5.0 * std::sin (i * 0.05); }
    // 45 pixels for a unit of price, with 30 at the top: the prices from 15 to 25 lie between y =
    // 675 and y = 225.
    float yOf (double price) const                              { return float ((30.0 - price) * 45.0); }
    // A bar is 8 pixels with a gap of 2, so the middle of its body is 3 pixels from its left edge.
    float xOf (int i) const                                     { return 3.0f + float (i - first) * step; }

    void keyPointToPixel (KeyPoint& p) override
    {
        // Time is simply the bar's index in this chart, and Offset counts the bars beyond the
        // newest.
        p.x = xOf (int (p.Time) + p.Offset);
        p.y = yOf (p.Price);
    }
    void pixelToKeyPoint (KeyPoint& p) override                 { snapKeyPoint (p, false); }
    void snapKeyPoint (KeyPoint& p, bool) override
    {
        // With first = 2800, x = 20 falls into bar 2802, whose middle is x = 19.
        const int index = std::max (0, first + int (std::floor (p.x / step)));
        p.Time = std::min (index, bars - 1);
        // Right of the newest bar, Time stays at 2999 and Offset takes the rest: index 3005
        // becomes 2999 + 6, which keyPointToPixel() adds up again.
        p.Offset = std::max (0, index - bars + 1);
        p.Price = 30.0 - p.y / 45.0;
        p.x = xOf (index);
    }
    void getBarMetrics (float& s, float& gap) override          { s = step; gap = 2; }
    void collectCandles (const KeyPoint& from, const KeyPoint& to, std::vector<CandleRecord>& out) override
    {
        // Both ends are included.
        for (auto i = from.Time; i <= to.Time; ++i)
        {
            const double price = priceOf (int (i));
            const auto at = [&] (double p)  { return juce::Point<float> (xOf (int (i)), yOf (p)); };
            out.push_back ({ price, price, price, i, at (price), at (price + 0.3), at (price - 0.3), at (price) });
        }
    }
};

double median (std::vector<double> values)
{
    std::sort (values.begin(), values.end());
    return values[values.size() / 2];
}

}

int main (int argc, char** argv)
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    Chart chart;
    {
        // Stored first, then loaded as the chart does it.
        DrawLineFile file ([] (int) { return 1; });
        // save() below takes no stock code; it is given here.
        file.load ("BENCH");
        std::vector<Line_Data> stored;
        // A fixed seed, so that each run draws the same lines.
        juce::Random random (1);

        for (int i = 0; i < lineCount; ++i)
        {
            const auto& tool = getTools()[size_t (i) % getTools().size()];
            CLine line (tool);
            // The same pair that the layer gets from setPeriodAndAdjustment() below.
            line.data.timePeriod = line.data.recoveryRight = 1;
            // Even lines start 10 to 129 bars into the view, odd ones at bars 100 to 2099, far
            // left of bar 2800 where the view begins.
            const int start = i % 2 == 0 ? chart.first + 10 + random.nextInt (120) : 100 + random.nextInt (2000);
            const double price = 15.0 + random.nextDouble() * 10.0;
            for (int point = 0; point < tool.points; ++point)
            {
                KeyPoint p;
                p.Time = start + point * (8 + random.nextInt (12));
                // Every second point lies 1 to 3 higher, so no price goes above 28 and the points
                // stay within the picture's height.
                p.Price = price + (point % 2 == 0 ? 0.0 : 1.0 + random.nextDouble() * 2.0);
                line.data.keyPoints.push_back (p);
            }
            stored.push_back (line.data);
        }

        // The pointers are taken only when the vector is full, as growing would move its elements.
        std::vector<const Line_Data*> lines;
        for (auto& line : stored)
            lines.push_back (&line);
        file.save (lines);
    }

    CLine_Manager layer (chart);
    layer.setSize (width, height);
    layer.setPeriodAndAdjustment (1, 1);
    layer.setStockCode ("BENCH");
    juce::Image picture (juce::Image::ARGB, width, height, true);
    const auto paint = [&]
    {
        juce::Graphics g (picture);
        const auto start = processorMilliseconds();
        layer.paint (g);
        return processorMilliseconds() - start;
    };

    // Not counted: it takes the work that only a first frame has.
    paint();
    std::vector<double> again, moved;
    for (int i = 0; i < 100; ++i)
        again.push_back (paint());
    for (int i = 0; i < 100; ++i)
    {
        // One bar back, then one forward, so that every frame finds the lines moved and after 100
        // frames the chart stands where it began.
        chart.first -= i % 2 == 0 ? 1 : -1;
        const auto start = processorMilliseconds();
        layer.updatePositions();
        const auto placed = processorMilliseconds() - start;
        moved.push_back (placed + paint());
    }

    if (argc > 1)                                               // what was painted, for a person to look at
    {
        // 201 frames lie on top of each other by now, as paint() does not clear the picture.
        picture.clear (picture.getBounds(), juce::Colours::black);
        paint();
        const juce::File file { juce::String (argv[1]) };
        file.deleteFile();
        juce::PNGImageFormat().writeImageToStream (picture, *file.createOutputStream());
    }

    std::printf ("%d lines: %.2f ms when the chart paints again, %.2f when it was scrolled\n", int (layer.getLines().size()), median (again), median (moved));
    goalAtMost ("drawing.60-lines", median (again), "ms", 2);
    // The layer leaves BENCH while its file is still there; then the file goes.
    layer.setStockCode ({});
    std::filesystem::remove (getDrawLineDir ({}) / "BENCH.json");
}
