#pragma once

// Lets every text field take what the desktop's input method writes: Chinese by its sound. The framework knows none on X11.
// Without an input method, and where nothing is written, keys arrive as they always did. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// A component in which one may type without a click into a field: the text goes to this one, which then gets the keys. None: now it
// would not be text.
struct TextForwarder { virtual ~TextForwarder() = default; virtual juce::TextEditor* getFieldForText() = 0; };

void useInputMethod();                           // once, after the framework's start; ends with it

}
