#pragma once

// Numbers that are corrected while they are typed, in any field that takes them. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// The field takes at most so many digits and points (0: any number), also as Chinese keyboards write them. Points in whole numbers,
// too: without it the digits behind it would join those before it.
void takeNumbers (juce::TextEditor&, int longest);
juce::String plainDigits (const juce::String& typed);           // "１２。５": "12.5"

// Its digits with one point and at most so many decimals, no zero too many in front. A point at the end stays: digits may follow.
juce::String cleanNumber (const juce::String& typed, int decimals);

// What counts of it, and is stored, does not end with a point.
juce::String numberIn (const juce::TextEditor&);
void showNumber (juce::TextEditor&, const juce::String& number);        // what is being typed comes back so, and keeps its point

// In place of what is typed, with the caret between the same characters as before. Tells no listener.
void replaceTyped (juce::TextEditor&, const juce::String& corrected);
