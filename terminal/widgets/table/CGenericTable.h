#pragma once

// A small table of coloured texts whose columns follow its width in fixed proportions, with "暂无数据" while it is
// empty. Message thread only.

#include <functional>
#include <memory>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

class emptyData_ComponentEx;

class CGenericTable : public juce::Component,
                      public juce::TableListBoxModel
{
public:
    struct Column
    {
        juce::Justification justification;
        int width;
        juce::String name;                                          // "上,下" is drawn on two lines

        bool operator== (const Column&) const = default;
    };
    struct Cell
    {
        juce::String text;
        juce::Colour colour;
        juce::var value;                                            // what the column is sorted by; none: its text
    };
    struct Row : std::vector<Cell>
    {
        using std::vector<Cell>::vector;
        juce::String id;                                            // such as an order's number, where rows may share their key
        int place = -1;                                             // among the rows as they were given; set by the table
    };
    using ColumnFormat = std::pair<juce::Justification, int>;       // and the indent of the text

    class CHeaderLookAndFeel;

    CGenericTable (int rowHeight, int headerHeight);
    ~CGenericTable() override;

    void setColumns (const std::vector<Column>&);
    const std::vector<ColumnFormat>& getColumnFormats() const;
    void setHeaderColours (juce::Colour background, juce::Colour line);
    void setRowColours (juce::Colour background, juce::Colour line);            // header and rows, in every theme
    void setFonts (const juce::Font& header, const juce::Font& cells);
    const juce::Font& getCellFont() const                           { return cellFont; }
    void setFirstColumnIndent (int);
    void setEmptyText (const juce::String&);
    void showEmptyState (bool);
    // sorts where a column is sorted; update: the list too
    virtual void refresh (bool update);

    juce::TableListBox& getListBox()                                { return *listBox; }
    const std::vector<Row>& getRows() const                         { return rows; }

    // With the text of the row's key cell, and its place among the rows as they were given, however they are sorted now.
    std::function<void (const juce::String& key, int row)> onCellDoubleClicked;
    std::function<void (const juce::String& key, int row)> onCellClicked;
    std::function<void (const juce::String& key)> onRowSelected;
    std::function<void (const juce::String& key)> onSelectionChanged;

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

    int getNumRows() override                                       { return (int) rows.size(); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    void cellClicked (int row, int columnId, const juce::MouseEvent&) override;
    void cellDoubleClicked (int row, int columnId, const juce::MouseEvent&) override;
    void sortOrderChanged (int columnId, bool forwards) override;

protected:
    const Cell* findCell (int row, int columnIndex) const;
    void paintCellText (juce::Graphics&, int columnId, int width, int height, const juce::String&, juce::Colour) const;

    std::vector<Row> rows;
    int sortColumnId = -1;
    bool sortDescending = false;
    bool columnsSortable = false;

private:
    void fitColumnsToWidth();

    int firstColumnIndent = 17;
    int totalColumnWidth = 0;
    std::shared_ptr<juce::TableListBox> listBox;
    std::shared_ptr<CHeaderLookAndFeel> headerLookAndFeel;
    std::shared_ptr<emptyData_ComponentEx> emptyState;
    juce::Font cellFont;
    std::vector<Column> shownColumns;
    std::vector<float> proportions;
};
