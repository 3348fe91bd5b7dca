#pragma once

// A file that holds one JSON object.

#include <juce_core/juce_core.h>

#include "sys/Files.h"
#include "sys/Writer.h"

// A missing, empty or damaged file gives a new object; void: it cannot be read, and writeJsonObject leaves it as it is.
juce::var readJsonObject (const sys::fs::path&);

// At once for all who read it, on the disk a little later. False: void, nothing is written.
bool writeJsonObject (const sys::fs::path&, const juce::var&, sys::Written = {});
