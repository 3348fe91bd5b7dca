#pragma once

// The user's stock groups as one panel works with them: it changes them, and the answer is shown over it.
// Part of that panel; message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

// "Delete" in a chart: it may have been meant for a drawn line that isn't selected, so the user is asked first, with the
// stock's name. Nothing happens when the group doesn't hold it. `listener` is told the answer; the chart may be gone by then.
void removeStockByKey (const juce::String& code, const juce::String& group, int listener);

class StockGroups final
{
public:
    // Every change of the groups, as the store tells it.
    using OnChange = std::function<void (int change, const juce::String& text, const juce::String& changedGroup)>;

    explicit StockGroups (juce::Component& panel, OnChange = {});
    ~StockGroups();

    // `source` names the panel in the usage events. A visitor is asked to sign in; a full group is told.
    void add (const juce::String& source, const juce::StringArray& codes, const juce::String& group) const;
    void remove (const juce::StringArray& codes, const juce::String& group) const;
    void removeByKey (const juce::String& code, const juce::String& group) const    { removeStockByKey (code, group, listener); }

private:
    int listener = 0;

    JUCE_DECLARE_NON_COPYABLE (StockGroups)
};
