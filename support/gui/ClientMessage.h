#pragma once

#include <variant>
#include <vector>

namespace sys::gui {

// A message of up to five words to a window, or about it to the window manager; a word given as text is a name known to the
// display. On a connection of its own, which is closed when the server has it. Any thread.
enum class Receiver { window, windowManager };
void sendClientMessage (Receiver, unsigned long window, const char* type, const std::vector<std::variant<long, const char*>>& words);

}
