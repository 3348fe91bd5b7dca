#pragma once

// One of the user's stock groups, with its codes in display order.

#include <vector>

#include <juce_core/juce_core.h>

using CodeList = std::vector<juce::String>;

struct MyStockGroup
{
    int id = 0;                       // the server's; 0 until it has given one
    juce::String name;
    CodeList codes {};                 // "SH600000"; first = top of the list
    juce::String version = "0";       // the server's count of changes to the group
    juce::String fullVersion {};       // and to its codes
};
