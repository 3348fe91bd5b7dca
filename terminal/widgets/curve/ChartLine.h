#pragma once

// A smooth line through many points, as charts have them: one for each bar. Far quicker than the stroke of a path.

#include <limits>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

constexpr float noChartPoint = std::numeric_limits<float>::lowest();     // as y: the line has a gap here

// The points come from left to right.
void drawChartLine (juce::Graphics&, const std::vector<juce::Point<float>>& points, juce::Colour, float thickness = 1.0f);
