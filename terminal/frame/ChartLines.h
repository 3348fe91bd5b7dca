#pragma once

// Between a K-line chart and the lines that the user draws on it. The chart makes the layer and the toolbar through
// PageServices; without a maker it has none.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/drawing/KeyPoint.h"

// A bar as the chart draws it. Bars outside of the window stand where they would be drawn.
struct CandleRecord
{
    double open = 0, close = 0, previousClose = 0;
    juce::int64 time = 0;
    juce::Point<float> openPoint, highPoint, lowPoint, closePoint;      // x is the middle of the bar
};

// What the lines ask of their chart, in pixels of the layer. A point that has no place is left unset.
struct LineChart
{
    virtual ~LineChart() = default;

    virtual void keyPointToPixel (KeyPoint&) = 0;               // place of its time and price
    virtual void pixelToKeyPoint (KeyPoint&) = 0;               // time and price of its place; x moves to the middle of the bar
    virtual void snapKeyPoint (KeyPoint&, bool attract) = 0;    // the same; attracted by a price of the bar within its hit radius
    virtual void getBarMetrics (float& step, float& gap) = 0;   // from bar to bar; between two bodies

    virtual void loadBackTo (juce::int64 /*time*/) {}           // bars older than those loaded; the layer hears when they have come

    // All loaded bars between two placed points, both included, also where they are scrolled out.
    virtual void collectCandles (const KeyPoint& from, const KeyPoint& to, std::vector<CandleRecord>& out) = 0;
};

// Lies over the price block's plot. Ends before the chart that it asks.
class LineLayer : public juce::Component
{
public:
    virtual void setPeriodAndAdjustment (int period, int exRight) = 0;  // before setStockCode
    virtual void setPeriod (int period) = 0;
    virtual void setAdjustment (int exRight) = 0;
    virtual void setStockCode (const juce::String&) = 0;
    virtual void updatePositions() = 0;                         // bars, window, range or scale have changed
    virtual bool hasSelectedLine() = 0;
    virtual bool isAnyLineUnderMouse() = 0;
};

// The toolbar "画线": one for the program. The chart that shows it adds it as a child; it stays where it was last.
class LineToolbar : public juce::Component
{
public:
    virtual int getSelectedToolType() = 0;                      // -1: none
    virtual void releaseTool (int type) = 0;
};

struct ChartLineServices
{
    std::function<std::unique_ptr<LineLayer> (LineChart&)> makeLineLayer;
    std::function<LineToolbar*()> getLineToolbar;               // made on the first call, released with the program's managers
};
