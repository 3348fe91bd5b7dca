#pragma once

// JSON from outside: answers of services, page files, messages, archives, web pages. Any thread.

#include <juce_core/juce_core.h>

// False: no JSON, or nested deeper than anything of ours; `out` keeps its value then.
bool readJson (const juce::String& text, juce::var& out);
juce::var parseJson (const juce::String& text);                             // void then
