#pragma once

// Numbers that are corrected while they are typed, in any field that takes them. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// Its digits with one point and at most so many decimals, no zero too many in front. A point at the end stays: digits may follow.
juce::String cleanNumber (const juce::String& typed, int decimals);

// In place of what is typed, with the caret between the same characters as before. Tells no listener.
void replaceTyped (juce::TextEditor&, const juce::String& corrected);
