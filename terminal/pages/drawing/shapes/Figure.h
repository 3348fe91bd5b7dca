#pragma once

// What a drawn line looks like at the moment: pieces in pixels of the chart, made by the tool from its points, painted and
// hit as they are.

#include <juce_gui_basics/juce_gui_basics.h>

using Point = juce::Point<float>;
using Segment = juce::Line<float>;

struct Figure
{
    enum Pen { own, dashed, solid };                            // own: as the user set the line's mode
    enum Reach { none, one, underThree, three };                // how near the mouse must be; `three` also takes exactly 3 pixels

    struct Stroke { Segment line; Pen pen; Reach reach; };
    struct Label { juce::String text; juce::Rectangle<float> area; int justification; };

    // An ellipse along the axes. Of a half one, `kept` is what shows.
    struct Oval
    {
        juce::Rectangle<float> bounds, kept;
        bool isCircle = false;
        float reach = 3.0f;
    };

    std::vector<Stroke> strokes;
    std::vector<Point> curve;                                   // one line through all of them
    std::vector<Oval> ovals;
    std::vector<Label> labels;
    juce::Path shape;                                           // filled, and outlined when `outlined`
    std::optional<juce::Colour> fill;                           // none: the line's own
    bool outlined = false;
    std::vector<Point> handles;

    void add (Segment line, Pen pen = own, Reach reach = three)  { strokes.push_back ({ line, pen, reach }); }
    void add (Point a, Point b, Pen pen = own, Reach reach = three)  { add (Segment (a, b), pen, reach); }
    void write (const juce::String& text, juce::Rectangle<float> area, int justification = juce::Justification::centredLeft);

    bool isHit (Point) const;
    void paint (juce::Graphics&, juce::Rectangle<float> view, juce::Colour, float thickness, int lineMode, const juce::Font&) const;
};

bool isFinite (Point);
float distanceTo (const Segment&, Point);

// Shortens the line to what lies inside; `cut` is what was taken from its start. False: nothing of it does.
bool clipSegment (Segment&, juce::Rectangle<float> view, float& cut);
