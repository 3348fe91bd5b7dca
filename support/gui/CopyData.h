#pragma once

// Messages from browser programs to the component that owns the window. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

struct CopyDataReceiver { virtual ~CopyDataReceiver() = default; virtual void handleCopyData (int code, const juce::String&) = 0; };
void postCopyData (juce::Component& receiver, int code, const juce::String&);   // later, if it still exists

}
