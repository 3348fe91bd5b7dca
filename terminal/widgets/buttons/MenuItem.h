#pragma once

// Rows of a menu that show the key which does the same.

#include <juce_gui_basics/juce_gui_basics.h>

inline void addMenuItem (juce::PopupMenu& menu, int id, const juce::String& text, const juce::String& shortcut = {}, bool ticked = false)
{
    juce::PopupMenu::Item item (text);
    item.itemID = id;
    item.isTicked = ticked;
    item.shortcutKeyDescription = shortcut;
    menu.addItem (std::move (item));
}

inline void addSubMenu (juce::PopupMenu& menu, const juce::String& text, const juce::PopupMenu& more, const juce::String& shortcut)
{
    juce::PopupMenu::Item item (text);
    item.itemID = 0;                                            // with a number, a click on it closes the menu
    item.subMenu = std::make_unique<juce::PopupMenu> (more);
    item.shortcutKeyDescription = shortcut;
    menu.addItem (std::move (item));
}
