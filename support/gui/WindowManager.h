#pragma once

// What the window manager knows of our windows, and we of what it does with them. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Before the first window: from now on the manager hears the program's name and the smallest size of each window, and a window
// knows when it is maximised (isFullScreen; then it gets resized()) or minimised by whomever.
void followWindowManager();

juce::Component* componentOf (unsigned long window);            // none: it is not ours

// Where the framework wants that window is no longer passed on: a tray has it, or the manager.
void leavePlaceToOthers (unsigned long window);

// After the screens have changed, or only their usable parts: the smallest sizes go by them, without a manager the maximised windows,
// too, and every other window comes back into sight.
void fitScreens (bool areNew);

// Asks the manager, which leaves the desktop's bars free. Without one the window takes the usable screen itself.
void setMaximised (juce::ResizableWindow&, bool);

}
