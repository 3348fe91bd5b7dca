#pragma once

// A file that holds one JSON object.

#include <juce_core/juce_core.h>

#include "sys/Files.h"

// A missing or empty file gives a new object. One that cannot be read as an object is kept aside and gives a new one too;
// void only if it could not be moved, and then it must not be written over.
juce::var readJsonObject (const sys::fs::path&);

bool writeJsonObject (const sys::fs::path&, const juce::var&, mode_t newMode = 0644);     // false: logged, the old content is still there
