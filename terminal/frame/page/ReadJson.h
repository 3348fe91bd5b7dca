#pragma once

// JSON from outside: page files, messages, archives, web pages. Any thread.

#include <juce_core/juce_core.h>

// False: no JSON, or nested deeper than anything of ours; `out` keeps its value then.
bool readJson (const juce::String& text, juce::var& out);

// A description in the folder of pages, "min.json". Names come from messages and web pages too: no other file is read.
bool readPageFile (const juce::String& fileName, juce::var& description);

// A number within limits, whatever stands there: text, a fraction, 1e300, nothing.
int readInt (const juce::var& value, int lowest, int highest, int otherwise = 0);
float readFraction (const juce::var& value);                                // 0 to 1
