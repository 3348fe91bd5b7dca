#pragma once

// The time axis under the panes of a K-line chart, with a vernier that says which bar the mouse is on. It reads the series but
// does not own it. Message thread.

#include <vector>

#include "data/kline/CK_Data.h"
#include "pages/kchart/axes/CVernier.h"
#include "pages/kchart/axes/CY_Coordinate.h"

class CX_Coordinate : public juce::Component
{
public:
    static constexpr int preferredHeight = 25;

    explicit CX_Coordinate (const CK_Data&);

    int rightReserve = 0;                                       // width of the value axes above
    void showCursorAt (int slot, int x);                        // a bar of the window; -1: none
    void hideCursor()                                           { showCursorAt (-1, 0); }
    juce::String textOf (int index) const;                      // of a bar, as the vernier shows it; empty: no such bar

    void paint (juce::Graphics&) override;

    static std::vector<AxisTick> layoutLabels (const CK_Data&, const ChartScale&);

private:
    ChartScale getScale() const;

    const CK_Data& series;
    CVernier vernier { false };
};
