#pragma once

// Page files, and numbers from outside. Any thread.

#include "settings/ReadJson.h"

// A description in the folder of pages, "min.json". Names come from messages and web pages too: no other file is read.
bool readPageFile (const juce::String& fileName, juce::var& description);

inline bool isSet (const juce::var& value)       { return ! value.isVoid() && ! value.isUndefined(); }

// A number within limits, whatever stands there: text, a fraction, 1e300, nothing.
int readInt (const juce::var& value, int lowest, int highest, int otherwise = 0);
float readFraction (const juce::var& value);                                // 0 to 1
