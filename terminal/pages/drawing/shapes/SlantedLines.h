#pragma once

// Straight lines across the pixels, smooth, many at a time: a chart full of fans and grids has hundreds of long ones and
// thousands of dashes. Far quicker than a path of them.

#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

void drawSlantedLines (juce::Graphics&, const std::vector<juce::Line<float>>&, juce::Colour, float thickness);
