#pragma once

// Where bars and values stand in a pane of a K-line chart, and back. The one mapping that candles, formula lines, drawn
// lines, axes and cross-hair share. Slots are bars counted from the first visible one.

#include <limits>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CGraphBasicData.h"

class ChartScale
{
public:
    static constexpr float noPlace = std::numeric_limits<float>::lowest();
    static constexpr int roomyTop = 20, tightTop = 1;           // pixels above the highest value

    enum Mode { linear = 1, percent = 2, logarithmic = 3 };     // percent only writes its labels otherwise

    void setPane (juce::Rectangle<int> pane, int topMargin = roomyTop);
    void setMode (int newMode)                                  { mode = newMode; prepare(); }
    void setRange (double max, double min);
    void setBars (int places, bool roomAtEnd);                  // two more places after the newest bar
    void follow (const CGraphBasicData&);                       // bars and range of its window

    float xOf (int slot) const                                  { return float (plot.getX()) + barWidth * 0.5f + float (slot) * getStep(); }
    float yOf (double value) const;                             // noPlace: there is none
    int slotAt (float x) const;                                 // also outside of the window
    double valueAt (float y) const;

    juce::Rectangle<int> getPlot() const                        { return plot; }
    float getBarWidth() const                                   { return barWidth; }
    float getGap() const                                        { return gap; }
    float getStep() const                                       { return barWidth + gap; }
    int barsPerMark() const;                                    // marks of what is selected leave room to see it
    double getMax() const                                       { return max; }
    double getMin() const                                       { return min; }
    int getMode() const                                         { return mode; }
    bool operator== (const ChartScale&) const = default;
    bool hasRange() const                                       { return CGraphBasicData::isValue (max) && CGraphBasicData::isValue (min); }

private:
    void prepare();

    juce::Rectangle<int> plot;
    float barWidth = 0, gap = 0;
    double max = CGraphBasicData::noValue, min = CGraphBasicData::noValue;
    int mode = linear;
    double base = 0, pixelsPerUnit = 0;                         // of the value, or of its logarithm
};

// A bar takes one and a half tenths less than its place; `latest` leaves two places free at the right.
void computeBarWidth (int plotWidth, int barSlots, bool latest, float& width, float& gap);
