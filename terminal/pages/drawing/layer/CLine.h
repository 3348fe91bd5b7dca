#pragma once

// One drawn line on its chart: what is stored of it, and its figure there. Owned by the chart's CLine_Manager.

#include "pages/drawing/shapes/Tool.h"

class CLine
{
public:
    explicit CLine (const Tool&);
    CLine (const Tool&, Line_Data stored);

    const Tool& tool;
    Line_Data data;
    bool selected = false;

    void updatePositions (LineChart&);                          // pixels from time and price
    bool isPlaced() const;                                      // false: a point has no place on this chart; nothing shows
    int indexOfPoint (Point) const;                             // -1: none there

    void changed()                                              { isFigureReady = false; }
    const Figure& getFigure (LineChart&, juce::Rectangle<float> area);
    void paint (juce::Graphics&, LineChart&, juce::Rectangle<float> area);

    // While it is drawn: the points so far, and where the mouse is.
    void preview (LineChart&, juce::Rectangle<float> area, const KeyPoint& mouse);

private:
    void build (LineChart&, juce::Rectangle<float> area, std::vector<KeyPoint>, bool isPreview);

    Figure figure;
    bool isFigureReady = false;
};

juce::Font fontOf (const LineFont&);
juce::Colour readableInk (const Line_Data&, juce::Colour paper);  // as stored, or as near to it as can be read there
