#pragma once

// The user's stock groups in a context menu. Message thread.

#include <map>

#include <juce_gui_basics/juce_gui_basics.h>

class GroupMenu
{
public:
    // A sub-menu of the groups that the codes can be added to, or removed from. None: the menu stays as it is.
    void addTo (juce::PopupMenu&, const juce::String& title, const juce::String& key, int firstId,
                const juce::StringArray& codes, bool removes);
    juce::String groupOf (int itemId) const;     // also when the groups have changed since; empty: no group's item
    void clear()                                 { names.clear(); }

private:
    std::map<int, juce::String> names;
};
