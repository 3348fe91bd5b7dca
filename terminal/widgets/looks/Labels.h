#pragma once

// Captions and texts of a page, as plain labels. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// Flush with its bounds, centred left, and the mouse goes through it.
void setUpLabel (juce::Label&, const juce::String& text, const juce::Font&, juce::Colour);
