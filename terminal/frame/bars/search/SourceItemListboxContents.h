#pragma once

// The rows of a search popup: candidates of the search, or what was picked before. A component only to carry its
// colours.

#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "mdlink/records.h"

class SourceItemListboxContents final : public juce::Component, public juce::ListBoxModel
{
public:
    enum ColourIds { rowColour = int (0xa1011900), pickedRowColour, textColour, pickedTextColour };

    struct Listener
    {
        virtual ~Listener() = default;
        virtual void contentsChanged() = 0;
        virtual void returnKeyPressed() = 0;
    };

    SourceItemListboxContents (bool categoryColumn, bool clickableHistory, int maxRows);

    void setListener (Listener* l)               { listener = l; }
    void search (const juce::String& text, int mask);
    void setHistoryItems (std::vector<v1::ObjInfo>);
    v1::ObjInfo getItem (int row) const;         // an empty record outside the rows

    void setRowCursor (juce::MouseCursor::StandardCursorType c)  { rowCursor = c; }
    bool setHoverRow (int row);                  // false: it was that row already
    int getHoverRow() const                      { return hoverRow; }

    int getNumRows() override;
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    juce::MouseCursor getMouseCursorForRow (int) override        { return rowCursor; }
    void returnKeyPressed (int) override;

private:
    void tell();

    const bool categoryColumn, clickableHistory;
    const int maxRows;                           // -1: all
    std::vector<v1::ObjInfo> items;
    Listener* listener = nullptr;
    juce::MouseCursor rowCursor;
    int hoverRow = -1;
    bool historyShown = true;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (SourceItemListboxContents)
};
