#pragma once

#include <functional>

namespace sys::gui {

enum class TrayNews { started, hasIcon, lostIcon };

// Tells, to the framework's end, when a tray starts, and when it takes that window in or loses it. Message thread.
void watchTray (unsigned long icon, std::function<void (TrayNews)>);

}
