#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Before a window of ours is shown: the one that the user is in stays below it, whatever is clicked. Message thread.
void keepAboveOwnWindows (juce::Component&);

}
