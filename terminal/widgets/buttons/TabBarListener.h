#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

class CTabBarComponent;

// Whoever owns a tab bar hears of its clicks here, and may delete the bar while it does.
struct TabBarListener
{
    virtual ~TabBarListener() = default;

    // From a CTabBarButtonWithPopupMenu. Kind: 0 the tab, 1 its arrow; bars derived from it add their own.
    virtual void tabItemClicked (CTabBarComponent*, int /*index*/, int /*kind*/, const juce::String& /*text*/) {}

    // A tab was selected. An empty id and text: the bare strip or a scroll arrow; id "minimized": the extension button.
    virtual void tabChanged (CTabBarComponent*, const juce::String& /*id*/, int /*index*/, const juce::String& /*text*/) {}

    virtual bool hasExtensionButton()       { return false; }
};
