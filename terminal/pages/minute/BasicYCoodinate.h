#pragma once

// A value axis beside a pane of the minute chart: its range, levels about every 30 pixels, and a label with the value under the
// mouse. The pane drives it. Message thread.

#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/minute/Min_Data.h"

struct YScalePoint
{
    double y = 0;
    juce::String text;
    int colourId = 0;
    enum Line { noLine, solid, dashed } line = dashed;           // of the grid
};

class BasicYCoodinate : public juce::Component
{
public:
    enum Side { leftOfChart, rightOfChart };

    explicit BasicYCoodinate (Side);

    bool hasRange() const                                        { return top > bottom && getHeight() > 0; }
    double valueAt (double y) const;
    double yOf (double value) const;                             // only while there is a range
    const std::vector<YScalePoint>& getLevels() const            { return levels; }

    void showCursorValue (double y);
    void hideCursorValue();

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

protected:
    bool setRange (double newTop, double newBottom);             // false: as it was, with the same levels
    int countIntervals() const;                                  // always even

    virtual void buildLevels() = 0;
    virtual juce::String cursorText (double value) const = 0;
    void addMirroredLevels (const juce::String& middleText, const std::function<juce::String (double)>& textOf);

    std::vector<YScalePoint> levels;
    double top = Min_Data::none, bottom = -Min_Data::none;       // at y = 0 and at the lower edge

private:
    const Side side;
    int builtHeight = -1;
    juce::Label cursor;
};
