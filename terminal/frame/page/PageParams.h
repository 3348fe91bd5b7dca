#pragma once

// What a page is opened with. Copied by value: the page, the back queue and the open-page list each keep their own.

#include <juce_core/juce_core.h>

struct PageParams
{
    juce::String code;                      // "SH600000"
    juce::String sourceLinkage;             // block or group that the stock was chosen in
    int typeLinkage = 0;
    juce::StringArray stockList;            // codes to step through
    juce::var extend;                       // for the page itself, passed on untouched
    juce::int64 stamp = 0;
};
