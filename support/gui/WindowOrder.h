#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Before a window of ours is shown: the one that the user is in stays below it, whatever is clicked. Message thread.
void keepAboveOwnWindows (juce::Component&);

// Before a window of ours is shown: the window manager leaves the keys where they are. Message thread.
void leaveKeysAlone (juce::Component&);

// Just before it is shown: it opens where it was put. While the window manager takes a window over, the framework may read its
// place as the corner of the screen, and then move it there. Message thread.
void keepPlaceWhileOpening (juce::Component&);

}
