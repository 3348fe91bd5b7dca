#pragma once

// A chart of bars that never change, with the lines on it: 14 pixels a bar, 10 pixels a yuan, 10.00 at the bottom.

#include "data/account/CUserMgr.h"
#include "data/drawing/LineOptionMgr.h"
#include "harness/ProgramFolder.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/drawing/layer/CLine_Manager.h"
#include "pages/drawing/toolbar/CDrawLineTools.h"
#include "settings/CustomMgr.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

struct TestBars : LineChart
{
    struct Bar { double open, high, low, close; };

    float height = 300.0f, step = 14.0f, body = 10.0f, scale = 10.0f;
    double base = 10.0;
    int first = 0;                                              // bar at the left edge
    juce::int64 oldestWanted = 0;
    std::vector<Bar> bars;

    explicit TestBars (int count = 100)
    {
        for (int i = 0; i < count; ++i)
        {
            const double middle = 25.0 + 6.0 * std::sin (i * 0.35) + 2.0 * std::sin (i * 1.3);
            const double move = std::cos (i * 0.9);
            bars.push_back ({ middle - move, middle + 1.8, middle - 1.8, middle + move });
        }
    }

    int shown() const                           { return int (bars.size()) - first; }
    float xOf (int index) const                 { return body / 2.0f + float (index - first) * step; }
    float yOf (double price) const              { return height - float (price - base) * scale; }
    double priceAt (float y) const              { return base + (height - y) / scale; }
    static std::int64_t timeOf (int index)      { return 1000 + index; }

    void keyPointToPixel (KeyPoint& p) override
    {
        const int index = int (p.Time - 1000);
        p.x = p.y = KeyPoint::unsetCoordinate;
        if (juce::isPositiveAndBelow (index, bars.size()))
        {
            p.x = xOf (index + p.Offset);
            p.y = yOf (p.Price);
        }
    }
    void pixelToKeyPoint (KeyPoint& p) override { snapKeyPoint (p, false); }
    void snapKeyPoint (KeyPoint& p, bool attract) override
    {
        const int last = int (bars.size()) - 1, index = std::max (0, first + int (std::floor (p.x / step)));
        p.Price = priceAt (p.y);
        p.Offset = std::max (0, index - last);
        p.Time = timeOf (std::min (index, last));
        p.x = xOf (index);

        if (attract && index <= last)
            for (double price : { bars[size_t (index)].open, bars[size_t (index)].high, bars[size_t (index)].low, bars[size_t (index)].close })
                if (std::abs (yOf (price) - p.y) <= float (p.hitRadius))
                {
                    p.y = yOf (price);
                    p.Price = price;
                    break;
                }
    }
    void loadBackTo (juce::int64 time) override                 { oldestWanted = oldestWanted == 0 ? time : std::min (oldestWanted, time); }
    void getBarMetrics (float& s, float& gap) override          { s = step; gap = step - body; }
    void collectCandles (const KeyPoint& from, const KeyPoint& to, std::vector<CandleRecord>& out) override
    {
        const auto indexAt = [this] (float x)  { return first + int (std::floor (x / step)); };
        for (int i = std::max (0, indexAt (from.x)); i <= std::min (indexAt (to.x), int (bars.size()) - 1); ++i)
        {
            const auto& bar = bars[size_t (i)];
            const auto at = [&] (double price)  { return juce::Point<float> (xOf (i), yOf (price)); };
            out.push_back ({ bar.open, bar.close, bar.open, timeOf (i), at (bar.open), at (bar.high), at (bar.low), at (bar.close) });
        }
    }
};

// The window of the chart: its plot, the lines, and the toolbar outside of the plot.
struct TestChart : juce::Component
{
    explicit TestChart (TestBars& b) : bars (b), layer (std::make_unique<CLine_Manager> (b))
    {
        setOpaque (true);
        addAndMakeVisible (plot);
        plot.addAndMakeVisible (*layer);
        addAndMakeVisible (tools);
    }

    void resized() override
    {
        plot.setBounds (0, 0, getWidth(), int (bars.height));
        layer->setBounds (plot.getLocalBounds());
        tools.setTopLeftPosition (0, int (bars.height) + 4);
    }
    void paint (juce::Graphics& g) override
    {
        g.fillAll (findColour (colours::drawingBody));
        for (int i = bars.first; i < int (bars.bars.size()); ++i)
        {
            const auto& bar = bars.bars[size_t (i)];
            g.setColour (bar.close > bar.open ? juce::Colour (0xff803030) : juce::Colour (0xff206050));
            g.fillRect (bars.xOf (i), bars.yOf (bar.high), 1.0f, bars.yOf (bar.low) - bars.yOf (bar.high));
            const float top = bars.yOf (std::max (bar.open, bar.close));
            g.fillRect (bars.xOf (i) - bars.body / 2.0f, top, bars.body, std::max (1.0f, bars.yOf (std::min (bar.open, bar.close)) - top));
        }
    }

    // The mouse beside the lines
    void mouseDown (const juce::MouseEvent&) override           { ++presses; }
    void mouseDrag (const juce::MouseEvent&) override           { ++drags; }

    struct Plot : juce::Component { Plot() { setInterceptsMouseClicks (false, true); } } plot;
    TestBars& bars;
    std::unique_ptr<CLine_Manager> layer;
    CDrawLineTools& tools = *CDrawLineTools::getInstance();
    int presses = 0, drags = 0;
};

inline void choose (CDrawLineTools& tools, int type)
{
    for (int i = 0; i < tools.getNumChildComponents(); ++i)
        if (auto* item = dynamic_cast<CDrawItem*> (tools.getChildComponent (i)))
        {
            item->selectTool (type);
            if (item->getType() == type)
                return;
        }
}
