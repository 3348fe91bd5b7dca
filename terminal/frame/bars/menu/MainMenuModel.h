#pragma once

// The two levels of menus above every page, as the user who is signed in sees them. Made at the first call, released at
// the program's end; message thread.

#include <set>
#include <vector>

#include <juce_core/juce_core.h>

#include "pictures/Pictures.h"
#include "settings/SingleInstance.h"

struct MenuItem
{
    juce::String title;                     // caption and identity
    bool accountOnly = false;               // visitors are asked to sign in
    juce::String page;                      // "mystock.json"; empty: the entry only groups others
    pictures::Id picture {};
    juce::String parameter;                 // the market of a list: "HS_A"
    std::vector<MenuItem> children;
};

class MainMenuModel final : public SingleInstance<MainMenuModel>
{
public:
    void rebuild();
    const std::vector<MenuItem>& getItems() const   { return items; }

    // All return an empty item when nothing fits.
    const MenuItem& findItem (const juce::String& title) const;                 // first or second level
    const MenuItem& findModuleOf (const juce::String& title) const;             // the module that the title lies in
    const MenuItem& findSecondLevelOf (const juce::String& title) const;
    const MenuItem& findModuleOfPage (const juce::String& page) const;          // the same by page file
    const MenuItem& findSecondLevelOfPage (const juce::String& page) const;

    bool needsAccount (const juce::String& title) const;                        // and the user is a visitor

private:
    friend class SingleInstance<MainMenuModel>;
    MainMenuModel();

    std::vector<MenuItem> items;
    std::set<juce::String> alwaysAccountOnly;
};
