/*
 * Looks up groups and codes in plain vectors and turns them to and from text and JSON-like vars.
 * Names and codes are compared without regard to capitals. What writeGroups makes, readGroups can
 * read back, as both use the same keys and the comma-joined codes.
 */
#include "data/mystock/MyStockGroup.h"

#include <algorithm>

// The pointer leads into the vector itself and is good only until that changes; null if no group
// has the id.
const MyStockGroup* findGroup (const MyStockGroups& groups, int id)
{
    const auto found = std::find_if (groups.begin(), groups.end(), [&] (const auto& group) { return group.id == id; });
    return found == groups.end() ? nullptr : &*found;
}

const MyStockGroup* findGroup (const MyStockGroups& groups, const juce::String& name)
{
    const auto found = std::find_if (groups.begin(), groups.end(), [&] (const auto& group) { return group.name.equalsIgnoreCase (name); });
    return found == groups.end() ? nullptr : &*found;
}

// Gives end() for an absent code, so its distance from begin() is then the size.
CodeList::const_iterator findCode (const CodeList& codes, const juce::String& code)
{
    return std::find_if (codes.begin(), codes.end(), [&] (const auto& c) { return c.equalsIgnoreCase (code); });
}

juce::String joined (const CodeList& codes)
{
    return juce::StringArray (codes.data(), int (codes.size())).joinIntoString (",");
}

CodeList codesOf (const juce::String& text)
{
    auto codes = juce::StringArray::fromTokens (text, ",", "");
    // "SH600000,,SZ000001," gives two codes, and an empty text none.
    codes.removeEmptyStrings();
    return { codes.begin(), codes.end() };
}

MyStockGroups readGroups (const juce::var& list)
{
    constexpr int shortestCode = 6;
    MyStockGroups groups;
    // A var that is no array has size 0 and gives no groups.
    for (int i = 0; i < list.size(); ++i)
    {
        const auto& entry = list[i];
        const auto codes = entry["codes"].toString();
        // A codes text of under six characters gives a group without codes; the group itself
        // stays.
        MyStockGroup group { .id = entry.getProperty ("groupId", 0), .name = entry["groupName"].toString(),
                             .codes = codes.length() >= shortestCode ? codesOf (codes) : CodeList(),
                             .version = entry.getProperty ("version", "0").toString(),
                             .fullVersion = entry.getProperty ("fullVersion", "0").toString() };
        // The first of two equal names wins, which keeps the lookup by name unambiguous.
        if (group.name.isNotEmpty() && findGroup (groups, group.name) == nullptr)
            groups.push_back (std::move (group));
    }
    return groups;
}

juce::var writeGroups (const MyStockGroups& groups)
{
    juce::Array<juce::var> list;
    for (const auto& group : groups)
    {
        auto* entry = new juce::DynamicObject;
        entry->setProperty ("groupId", group.id);
        entry->setProperty ("groupName", group.name);
        entry->setProperty ("version", group.version);
        entry->setProperty ("fullVersion", group.fullVersion);
        entry->setProperty ("codes", joined (group.codes));
        // The var made here takes over the counted object, so nothing has to delete it.
        list.add (entry);
    }
    return list;
}
