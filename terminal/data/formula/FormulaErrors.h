#pragma once

// Error codes of the formula language and the texts that the user reads.

#include <juce_core/juce_core.h>

juce::String formulaErrorText (int code);                  // "语句缺少分号"; empty for a code without a text
juce::String compileErrorText (int line, int code);        // "行3, 语句缺少分号"; the line counts from 0
