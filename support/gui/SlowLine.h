#pragma once

namespace sys::gui {

// Over a slow line the program waits for each answer of the display. The framework asks for the same ones again and again: from now
// on it gets some of them at once, and its windows share their table of colours. After its start, before the first window; message thread.
void askLess();

}
