#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

// For a click that puts something else in its place: the second one of a double-click would hit what lies there by then, another stock
// in a list or a field of a form. That window takes no click there for a moment. Message thread.
void catchSecondClick (juce::Component& inWindow);

bool isSecondClickDue();                                        // the mouse was pressed just now, and no key since
