#pragma once

// The one scroll bar of pages that are dark in every theme. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

void setUpDarkScrollBar (juce::Viewport&, int thickness);       // they scroll up and down only
