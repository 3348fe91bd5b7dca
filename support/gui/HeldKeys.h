#pragma once

#include <chrono>

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Notes from now on, to the framework's end, when a key is pressed in a window of ours.
void watchKeys();
std::chrono::milliseconds timeWithoutKeys();                    // very long while nobody watches

// Who has the keys, or gets them back in a moment. To be asked before a dialog opens.
juce::Component* ownerOfKeys();

// After a dialog has gone: as soon as the desktop gives the keys back to that component's window. When it does so at once, the
// framework misses it, and nothing in the window would get a key; or it gives them to whoever had them before the last one. The
// latest call holds. Message thread.
void returnKeys (juce::Component* owner);

// As the display knows it. The framework misses a release that goes to a window of ours that has just closed. Message thread.
bool isReturnHeld();

}
