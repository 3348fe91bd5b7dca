#pragma once

#include <functional>

union _XEvent;

namespace sys::gui {

// From now on, to the framework's end, the function hears of every event before the framework does, which passes over one that has no
// window any more. Message thread.
void watchEvents (std::function<void (_XEvent&)>);

}
