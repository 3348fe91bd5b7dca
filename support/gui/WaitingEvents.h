#pragma once

// The framework looks for window events only when the connection to the desktop has something new to read. An answer to one of
// its own questions (where is the mouse?) can bring events along: these then waited until the next one came, a click or the
// part of a window that a closed dialog gave free for seconds. Message thread.

namespace sys::gui {

void takeWaitingEvents();                        // from now on, to the framework's end

}
