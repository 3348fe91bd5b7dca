#pragma once

// The user's stock groups in a context menu, and what every list says when stocks are added to one. Message thread.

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

// `tag` comes back with the answer. A visitor is asked to sign in; a full group is told.
void addStocksToGroup (const juce::String& source, const juce::StringArray& codes, const juce::String& group, int tag);

// The service's answer to it, as a tip over the list that asked. Other changes of the groups show nothing.
void showAnswerToStocks (juce::Component* list, int change, const juce::String& text);
