#pragma once

// The dark theme with the toggles of table headers: a small box and its label.

#include "widgets/looks/LookAndFeel_S1.h"

class TableHeaderLookAndFeel : public LookAndFeel_S1
{
public:
    void drawToggleButton (juce::Graphics&, juce::ToggleButton&, bool over, bool down) override;
};
