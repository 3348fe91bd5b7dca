#pragma once

// A line of text in several colours, as titles and legends have it. Message thread.

#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

struct LegendItem
{
    juce::String text;
    int colourId = 0;
};
using LegendItems = std::vector<LegendItem>;

struct ColouredText { juce::String text; juce::Colour colour; };

// From the left, centred vertically; what does not fit is cut off.
void drawColouredTexts (juce::Graphics&, const std::vector<ColouredText>&, const juce::Font&, juce::Rectangle<int> area);
