#pragma once

// Where windows may stand. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// From now on the framework's list of screens follows the desktop's, each without the desktop's own bars.
void followScreens();

// Without a settings service: the desktop's own scale in halves, as far as the smallest main window fits on the screen.
double scaleFor (double dpi, juce::Rectangle<int> screen);

double textScale();                                                         // ours against the desktop's: for programs that go by that one
bool anyWindowOnTop();                                                      // is one of our windows always on top?
juce::Rectangle<int> displayArea (const juce::Component* at = nullptr);     // there may be no display: 1280 x 768

}
