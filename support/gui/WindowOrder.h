#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// The window that a new one belongs to: the one that the user is in; none while none is shown. Message thread.
juce::Component* ownerOf (const juce::Component& newWindow);

// In the middle of that window and whole on its screen, else in the middle of the first screen. Message thread.
void centreOverOwner (juce::Component&, int width, int height);

// Before a window of ours is shown: the one that the user is in stays below it, whatever is clicked. Message thread.
void keepAboveOwnWindows (juce::Component&);

// Above the others of the window that it stands in. Message thread.
void raise (juce::Component&);

// For a window inside of another, which keeps the keys whatever is clicked and wherever the mouse is. A key on its way to a window
// that goes just then is lost. Message thread.
void leaveKeysToWindowAround (juce::Component&);

// Minimises the window around it, by the one that it stays above: some managers let it not go alone. Message thread.
void minimiseWithOwner (juce::Component& inside);

// Before a window of ours is shown: the window manager leaves the keys where they are. Message thread.
void leaveKeysAlone (juce::Component&);

// Just before it is shown: it opens where and as large as it was put. While the window manager takes a window over, the framework
// may read the place that it had when it was made, in the corner of the screen, and then move it there. Message thread.
void keepPlaceWhileOpening (juce::Component&);

}
