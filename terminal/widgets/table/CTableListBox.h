#pragma once

// The list inside a CTableView: rows, header and their events, passed on to the view. Owned by the view.

#include "widgets/table/CTableHeaderComponentEx.h"

class CTableListBox : public juce::TableListBox
{
public:
    struct Listener
    {
        virtual ~Listener() = default;
        virtual int getNumRows() = 0;
        virtual bool listKeyPressed (const juce::KeyPress&) = 0;
        virtual void listColumnDraggingChanged (juce::TableHeaderComponent*, int columnId) = 0;
        virtual void listColumnsResized (juce::TableHeaderComponent*) = 0;
        virtual void listHeaderImageClicked (const juce::String& key) = 0;
        virtual void listToggleAllChanged (bool state) = 0;
        virtual void listHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra) = 0;
        virtual void listHeaderDragged (const juce::MouseEvent&) = 0;
    };

    CTableListBox (Listener&, bool initialToggleState);
    ~CTableListBox() override;

    CTableHeaderComponentEx& getHeaderEx()                          { return *header; }
    void setHeaderToggleState (bool state)                          { header->setToggleItemsState (state); }
    void updateHeaderItems()                                        { header->updateColumnItems(); }

    juce::Component* getCellComponent (int columnId, int row) const;    // null: a text cell, or out of sight

    // Rows that cover all behind them keep their picture: a scrolled list paints only the rows that are new to it.
    void setRowsOpaque (bool);
    bool areRowsOpaque() const                                      { return rowsOpaque; }
    void repaintRows();                                             // repaint() alone leaves kept pictures as they are

    bool useKey (const juce::KeyPress& key)                         { return juce::TableListBox::keyPressed (key); }

    bool keyPressed (const juce::KeyPress&) override;
    void paintOverChildren (juce::Graphics&) override;
    juce::Component* refreshComponentForRow (int row, bool selected, juce::Component* existing) override;
    void tableColumnsChanged (juce::TableHeaderComponent*) override;
    void tableColumnsResized (juce::TableHeaderComponent*) override;
    void tableColumnDraggingChanged (juce::TableHeaderComponent*, int columnId) override;

private:
    Listener& listener;
    CTableHeaderComponentEx* header;
    bool rowsOpaque = false;
};
