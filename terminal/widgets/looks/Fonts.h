#pragma once

// The font of every text that the program draws itself. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

juce::Font makeYaHeiFont (float height, int styleFlags = juce::Font::plain);
int textWidth (const juce::Font&, const juce::String&);     // in whole pixels

// Several lines that also break between Chinese characters, placed in the area by the justification.
int wrappedTextHeight (const juce::String&, const juce::Font&, int width);
void drawWrappedText (juce::Graphics&, const juce::String&, const juce::Font&, juce::Colour, juce::Rectangle<int> area, juce::Justification);
