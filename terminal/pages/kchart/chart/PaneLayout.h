#pragma once

// How a K-line chart shares its height between the price and the indicators under it.

#include <vector>

#include <juce_graphics/juce_graphics.h>

// The price pane first, then the indicators from top to bottom, two pixels apart: there the user drags their borders.
std::vector<juce::Rectangle<int>> splitPanes (juce::Rectangle<int> area, int indicators);
