#pragma once

// The axes of a data graph: dates below, percent at its sides.

#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/curve/ReturnSeries.h"

class CXAxis : public juce::Component
{
public:
    // `count` is the number of points of the series, `labelCount` the number of labels that the axis has room for.
    void setDates (const std::vector<returns::DateLabel>&, int count, int labelCount);

    // Where a point stands: a series with no more points than labels takes one place after the other.
    static double positionOf (int index, int count, int labelCount, double width);

    struct Label { std::shared_ptr<juce::Label> label; double x; };
    const std::vector<Label>& getLabels() const                     { return labels; }

    void resized() override;

private:
    std::vector<Label> labels;
};

class CYAxis : public juce::Component
{
public:
    // Right-aligned labels stand left of a chart. Seven labels are one more than usual.
    CYAxis (bool rightAligned, bool allowSeven);

    void setRange (double max, double min);                         // fractions; the labels reach at least as far
    double valueToY (double percent) const;
    void getTickPositions (std::vector<double>&) const;             // from the lowest label up
    juce::StringArray getTexts() const;

    void resized() override;

private:
    void makeLabels (double max, double min, double step);

    struct Label { double value, y; std::shared_ptr<juce::Label> label; };
    std::vector<Label> labels;
    double maxLabel = 0.0, minLabel = 0.0;
    bool rightAligned, allowSeven;
};
