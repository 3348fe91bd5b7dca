#pragma once

// A context menu that names what was picked in it: the texts on the way to the item, and the view that owns the menu. Message
// thread.

#include <functional>

#include "frame/page/BaseComponent.h"

class CBuryPopupMenu : public juce::PopupMenu
{
public:
    explicit CBuryPopupMenu (const juce::String& owner = {}) : ownerText (owner) {}

    int show (int itemToWatch = 0, int minimumWidth = 0, int maximumColumns = 0, int itemHeight = 0, juce::ModalComponentManager::Callback* = nullptr);
    void showMenuAsync (const juce::PopupMenu::Options&, std::function<void (int)> chosen);

    // What a panel is called here: a chart by its kind, others by their tab, else by their title, else by the tab around them.
    static juce::String ownerTextOf (const BaseComponent& panel, const juce::String& title = {});

    // The menu with its sub-menus as a tree of "id" and "text", and the way to an item in it: "加入自选-默认"; empty: no such item.
    static juce::ValueTree recordOf (const juce::PopupMenu&, const juce::String& owner);
    static juce::String findPath (const juce::ValueTree&, int itemId);

    // Whoever wants to know about picks. Nobody does yet.
    static inline std::function<void (const juce::String& path, const juce::String& owner)> recordPick;

private:
    static void report (const juce::ValueTree&, int itemId);

    const juce::String ownerText;
};
