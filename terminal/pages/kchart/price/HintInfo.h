#pragma once

// The news of one day, a row each, in a small window of their own. A click opens the page. Owned by the day's marker; message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/K_NewsData.h"

class HintInfo : public juce::Component,
                 private juce::ListBoxModel
{
public:
    explicit HintInfo (std::vector<K_NewsItem>);

    std::function<void()> onFinished;                           // the mouse has left the rows, or one was opened
    void openAt (juce::Point<int> onScreen);                    // its top left corner, where there is room
    void openItem (int row);

    void paint (juce::Graphics&) override;
    void resized() override                                     { list.setBounds (getLocalBounds()); }

private:
    int getNumRows() override                                   { return int (items.size()); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override    { openItem (row); }
    void selectedRowsChanged (int lastRow) override;
    juce::MouseCursor getMouseCursorForRow (int) override       { return juce::MouseCursor::PointingHandCursor; }

    const std::vector<K_NewsItem> items;
    juce::ListBox list { {}, this };
};
