#pragma once

#include <chrono>

namespace sys::gui {

// From now on, to the framework's end, a press counts only for what was there when it began: the second one of a double-click for the
// component that the first one met, a Return, Space or Delete that is held or doubled for the window that had the keys. Whatever came
// up since hears nothing of it until mouse and key have been let alone for a moment. Message thread.
void watchPresses();

// For a button that stays, but would do something else now: as if it had gone.
void endPress();

bool isPressPassedOver();                                       // the mouse button that is down: the display tells of it all the same
bool mayClickBeSecond();                                        // what the last one met has just gone: a web page below may hear the next

// In our windows. The framework's own time of a click is a little off from the start, and stays behind when the computer has slept.
std::chrono::milliseconds timeWithoutKeys();
std::chrono::milliseconds timeWithoutClicks();
std::chrono::milliseconds timeUntouched();                      // neither keys nor mouse

}
