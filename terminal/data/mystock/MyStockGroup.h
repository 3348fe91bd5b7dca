#pragma once

// One of the user's stock groups, with its codes in display order.

#include <vector>

#include <juce_core/juce_core.h>

using CodeList = std::vector<juce::String>;

struct MyStockGroup
{
    int id = 0;                       // the service's; below 0 a key of ours until it has given one
    juce::String name;
    CodeList codes {};                 // "SH600000"; first = top of the list
    juce::String version = "0";       // the service's count of changes to the group
    juce::String fullVersion {};       // and to its codes
};

using MyStockGroups = std::vector<MyStockGroup>;

const MyStockGroup* findGroup (const MyStockGroups&, int id);
const MyStockGroup* findGroup (const MyStockGroups&, const juce::String& name);      // in capitals or not
CodeList::const_iterator findCode (const CodeList&, const juce::String& code);       // likewise
juce::String joined (const CodeList&);                                                // by ","
CodeList codesOf (const juce::String& joined);

// As the service lists them and as they are kept: [{"groupId":1,"groupName":"默认","codes":"SH600000,SZ000001", …}]
MyStockGroups readGroups (const juce::var& list);
juce::var writeGroups (const MyStockGroups&);
