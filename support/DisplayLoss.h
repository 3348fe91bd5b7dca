#pragma once

namespace sys {

// The user logged out, or the display server died. `save` may touch no window; the process ends when it returns.
void onDisplayLost (void (*save)());

}
