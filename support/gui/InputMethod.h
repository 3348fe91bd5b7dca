#pragma once

// Lets every text field take what the desktop's input method writes: Chinese by its sound. The framework knows none on X11.
// Without an input method, and outside of text fields, keys arrive as they always did. Message thread.

namespace sys::gui {

void useInputMethod();                           // once, after the framework's start; ends with it

}
