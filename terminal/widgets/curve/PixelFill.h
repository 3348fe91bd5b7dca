#pragma once

// Plain rectangles in whole pixels, for backgrounds and for the thousands of bars of a chart: straight into the picture behind a
// graphics context where there is one, else through the context. Lives for one paint call; message thread.

#include "widgets/curve/PaintTarget.h"

class PixelFill
{
public:
    explicit PixelFill (juce::Graphics&);

    void fill (juce::Rectangle<int>, juce::Colour);
    void frame (juce::Rectangle<int>, juce::Colour);            // one pixel wide, inside
    void all (juce::Colour colour)                              { fill (g.getClipBounds(), colour); }

    // A level line, counted from its left end: a part that is painted anew fits the rest.
    void dashes (int left, int right, int y, int on, int off, juce::Colour);

private:
    juce::Graphics& g;
    const std::optional<PaintTarget> target;
    std::optional<juce::Image::BitmapData> pixels;
};
