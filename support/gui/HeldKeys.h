#pragma once

namespace sys::gui {

// As the display knows it. The framework misses a release that goes to a window of ours that has just closed. Message thread.
bool isReturnHeld();

}
