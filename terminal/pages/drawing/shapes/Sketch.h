#pragma once

// What a tool makes its figure from: the points placed so far, the chart around them, and the means that several share.

#include "data/drawing/Line_Data.h"
#include "frame/ChartLines.h"
#include "pages/drawing/shapes/Figure.h"

class Sketch
{
public:
    Sketch (LineChart& c, juce::Rectangle<float> bounds, const juce::Font& f, std::vector<KeyPoint> p, bool unfinished)
        : chart (c), area (bounds), font (f), points (std::move (p)), isPreview (unfinished) {}

    LineChart& chart;
    const juce::Rectangle<float> area;                          // of the chart's plot
    const juce::Font& font;
    std::vector<KeyPoint> points;                               // while it is drawn, the last one is the mouse's
    const bool isPreview;

    int count() const                           { return int (points.size()); }
    Point at (int i) const                      { return { points[size_t (i)].x, points[size_t (i)].y }; }
    double price (int i) const                  { return points[size_t (i)].Price; }
    void move (int i, Point to)                 { points[size_t (i)].x = to.x; points[size_t (i)].y = to.y; }

    // Lines up to the edges of the chart
    Segment through (Segment) const;                            // both ways
    Segment ray (Segment) const;                                // from its start on
    Segment levelAt (Point p) const             { return through ({ p, p + Point (1.0f, 0.0f) }); }
    Segment uprightAt (Point p) const           { return through ({ p, p - Point (0.0f, 1.0f) }); }

    // The chart's own scale
    float barStep() const;                                      // 0: no bars yet
    int barsFrom (float x, float to) const;                     // rounded; negative to the left
    std::vector<CandleRecord> barsBetween (int i, int j) const; // from left to right, whichever was placed first
    KeyPoint placedAt (double price) const;                     // on the bar of the first point
};

Segment parallelThrough (const Segment&, Point);
Point mirrorPoint (const Segment&, Point);                      // through the nearest point of the line
inline Segment shifted (const Segment& line, Point by)          { return { line.getStart() + by, line.getEnd() + by }; }
Point crossing (const Segment& line, float x);                  // of the endless line with the upright at x

template <class... Arguments>
juce::String text (const char* format, Arguments... arguments)  { return juce::String::formatted (format, arguments...); }
