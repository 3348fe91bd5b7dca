#pragma once

// A menu's row that shows the key which does the same.

#include <juce_gui_basics/juce_gui_basics.h>

inline void addMenuItem (juce::PopupMenu& menu, int id, const juce::String& text, const juce::String& shortcut = {}, bool ticked = false)
{
    juce::PopupMenu::Item item (text);
    item.itemID = id;
    item.isTicked = ticked;
    item.shortcutKeyDescription = shortcut;
    menu.addItem (std::move (item));
}
