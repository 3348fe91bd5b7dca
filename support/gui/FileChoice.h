#pragma once

// The open and save dialogs, the same on every desktop. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

namespace sys::gui {

// Full path, or none. Patterns: "*.txt;*.csv". Asks before an existing file is chosen for saving.
juce::File chooseFile (bool save, const juce::String& title, const juce::File& start, const juce::String& patterns);

using FileChooser = std::function<juce::File (bool save, const juce::String& title, const juce::File& start, const juce::String& patterns)>;
void useFileChooser (FileChooser);                  // a test's own answer; empty: the dialogs again

}
