#pragma once

// The value axis at the right of a pane: labels of round distance, and a vernier with the value under the mouse. It reads
// its series but does not own it. Message thread.

#include <vector>

#include "pages/kchart/axes/ChartScale.h"
#include "pages/kchart/axes/CVernier.h"

struct AxisTick
{
    float position = 0;                                         // y of a value axis, x of the time axis
    juce::String text;
    int colourId = 0;
};

class CY_Coordinate : public juce::Component
{
public:
    explicit CY_Coordinate (const CGraphBasicData& series);

    void refresh();                                             // series, window or range have changed
    const std::vector<AxisTick>& getTicks()                     { layoutLabels(); return ticks; }
    void paintGrid (juce::Graphics&, int width);                // of the pane: a line at each label
    const ChartScale& getScale() const                          { return scale; }

    void setScaleMode (int mode);                               // ChartScale::Mode
    int getScaleMode() const                                    { return scale.getMode(); }
    void setTopMargin (int pixels);                             // that of the pane's view
    void setWholeNumberLabels (bool);

    void showCursorAt (float y);                                // tells the value there, also when the scale moves
    void hideCursor()                                           { showCursorAt (ChartScale::noPlace); }
    juce::String getVernierText() const                         { return vernier.getText(); }
    juce::String textOf (double value) const;                   // as the vernier shows it

    static int getPreferredWidth();                             // of "+900.00%"

    void paint (juce::Graphics&) override;
    void resized() override                                     { refresh(); }

    struct Tick { float y; double value; };
    static bool computeTicks (const ChartScale&, juce::Rectangle<int> area, bool zeroAtBottom, std::vector<Tick>&);

protected:
    virtual void adjustRange (double& /*max*/, double& /*min*/) const {}
    bool zeroAtBottom = false;
    const CGraphBasicData& series;

private:
    void layoutLabels();
    void addLabel (float y, double value, int colourId, bool usePriceDecimals = true);
    void addMultiplierLabel (float y, juce::int64 divisor);
    void makeLinearLabels (const std::vector<Tick>&);
    void makePercentLabels (const std::vector<Tick>&);
    double percentBase() const;
    juce::int64 multiplier() const;                             // a power of ten that the labels leave out

    ChartScale scale;
    std::vector<AxisTick> ticks;
    CVernier vernier { true };
    float cursorY = ChartScale::noPlace;
    int topMargin = ChartScale::roomyTop;
    bool wholeNumbers = false, stale = true;
};

// Axis of an indicator: linear, and from 0 to a round number where it counts volumes. The pane's view takes its scale.
class CY_SelfCoordinate : public CY_Coordinate
{
public:
    explicit CY_SelfCoordinate (const CGraphBasicData& data) : CY_Coordinate (data)    { zeroAtBottom = true; }

private:
    void adjustRange (double& max, double& min) const override;
};
