#pragma once

// The dark theme with the toggles of table cells: a disc for one choice, a box for many.

#include "widgets/looks/LookAndFeel_S1.h"

class TableLookAndFeel : public LookAndFeel_S1
{
public:
    explicit TableLookAndFeel (int toggleStyle) : style (toggleStyle) {}    // 0 disc, 1 box

    void drawToggleButton (juce::Graphics&, juce::ToggleButton&, bool over, bool down) override;

private:
    int style;
};
