#pragma once

// The program's data table: rows of cells under a header, leading columns that stay while the others scroll. It sorts
// and saves nothing itself; every action of the user goes to its one listener. Message thread only.

#include <set>

#include "widgets/table/BaseCellComponent.h"
#include "widgets/table/CTableListBox.h"
#include "widgets/table/CTableModel.h"

class CHvButton;

// One column as the table's owner describes it. Its id in the header is its position in the owner's list, from 1.
struct TableColumnInfo
{
    juce::String key;                                               // a field key, or the name of a cell type
    juce::String title;
    int width = 80;
    int minimumWidth = 20;
    int maximumWidth = -1;
    int justification = juce::Justification::centred;
    int propertyFlags = juce::TableHeaderComponent::notResizableOrSortable;
    bool flashOnChange = false;
};

class CTableView : public juce::Component,
                   public juce::TableListBoxModel,
                   public juce::DragAndDropContainer,
                   public juce::DragAndDropTarget,
                   private CTableListBox::Listener,
                   private juce::ScrollBar::Listener,
                   private juce::Timer
{
public:
    // Rows count from 0, column ids from 1 (0: no column). An item is the button inside a cell, -1 the cell itself.
    struct Listener
    {
        virtual ~Listener() = default;
        virtual void tableCellClicked (CTableView*, int /*row*/, int /*columnId*/, int /*item*/) {}
        virtual void tableCellDoubleClicked (CTableView*, int /*row*/, int /*columnId*/) {}
        virtual void tableCellRightClicked (CTableView*, int /*row*/, int /*columnId*/) {}
        virtual void tableReturnKeyPressed (CTableView*, int /*row*/) {}
        virtual void tableCellHovered (CTableView*, int /*row*/, int /*columnId*/, juce::Rectangle<int> /*onScreen*/) {}
        virtual void tableBackgroundClicked (const juce::MouseEvent&) {}
        virtual void tableVisibleRowsChanged (CTableView*, int /*first*/, int /*end*/) {}
        virtual void tableSortOrderChanged (CTableView*, int /*columnId*/, bool /*forwards*/) {}
        virtual void tableRowDropped (CTableView*, int /*from*/, int /*to*/) {}
        virtual void tableSelectionChanged (int /*lastRow*/, CTableView*) {}
        virtual void tableColumnDragStateChanged (juce::TableHeaderComponent*, int /*columnId, 0: ended*/) {}
        virtual void tableHeaderDragged (const juce::MouseEvent&) {}
        virtual void tableScrollBarMoved (juce::ScrollBar*, double /*start*/) {}
        virtual void tableRestoreDefaultClicked() {}
        virtual void tableHeaderImageClicked (const juce::String& /*key*/) {}
        virtual void tableHeaderToggleChanged (const juce::String& /*type*/, bool /*state*/,
                                               const juce::String& /*extra*/)
        {
        }
    };

    // The flags of every column are limited to the mask. The listener outlives the view or is taken off by setListener.
    CTableView (Listener*, std::shared_ptr<CTableModel>, int columnFlagMask);
    ~CTableView() override;

    void setListener (Listener* newListener)                        { listener = newListener; }

    // empties the model's rows; gives the number of columns
    int setColumns (const std::vector<TableColumnInfo>&);
    void resetColumns (const std::vector<TableColumnInfo>&);
    const std::vector<TableColumnInfo>& getColumns() const          { return columns; }
    bool getColumnInfo (int columnId, TableColumnInfo& out) const;
    int findColumnIdByKey (const juce::String& key) const;          // -1: none
    int getColumnJustification (int columnIndex) const;
    bool isColumnShown (int columnId) const;
    void setColumnShown (int columnId, bool shown, bool relayout);
    void setFrozenColumnCount (int);                                // 3; below 1 the whole list scrolls sideways

    void selectRow (int row, bool dontScroll);                      // and no other
    void updateContent();                                           // after the number of rows has changed
    void setRowDragEnabled (bool shouldBe)                          { rowDragEnabled = shouldBe; }
    void setHeaderToggleState (bool);

    CTableHeaderComponentEx& getHeader()                            { return listBox->getHeaderEx(); }
    CTableListBox& getListBox()                                     { return *listBox; }
    juce::ScrollBar& getColumnScrollBar()                           { return columnScrollBar; }

    void resized() override;
    void lookAndFeelChanged() override;
    void colourChanged() override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    bool keyPressed (const juce::KeyPress&) override;

    int getNumRows() override;
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    juce::Component* refreshComponentForCell (int row, int columnId, bool selected, juce::Component* existing) override;
    juce::String getCellTooltip (int row, int columnId) override;
    void cellClicked (int row, int columnId, const juce::MouseEvent&) override;
    void cellDoubleClicked (int row, int columnId, const juce::MouseEvent&) override;
    void backgroundClicked (const juce::MouseEvent&) override;
    void sortOrderChanged (int columnId, bool forwards) override;
    void selectedRowsChanged (int lastRow) override;
    void listWasScrolled() override;
    juce::var getDragSourceDescription (const juce::SparseSet<int>& rows) override;

    bool isInterestedInDragSource (const SourceDetails&) override;
    void itemDragMove (const SourceDetails&) override;
    void itemDragExit (const SourceDetails&) override;
    void itemDropped (const SourceDetails&) override;

private:
    bool listKeyPressed (const juce::KeyPress& key) override        { return keyPressed (key); }
    void listColumnDraggingChanged (juce::TableHeaderComponent*, int columnId) override;
    void listColumnsResized (juce::TableHeaderComponent*) override;
    void listHeaderImageClicked (const juce::String& key) override;
    void listToggleAllChanged (bool state) override;
    void listHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra) override;
    void listHeaderDragged (const juce::MouseEvent&) override;
    void scrollBarMoved (juce::ScrollBar*, double start) override;
    void timerCallback() override;

    int getShownColumnsWidth() const;
    void fitColumnsToWidth();
    int getRoomForColumns() const;
    void updateHorizontalScrollBar();
    void scrollColumnsTo (double start);
    void placeRestoreButton();
    int getRowAt (juce::Point<int> inList) const;
    void setDropTarget (int row);
    void repaintRow (int row);
    void repaintCells (int row, const std::vector<int>& columnIndexes);
    bool isLinkColumn (int columnIndex) const;
    void clickCell (int row, int columnIndex, int item);
    void switchToggle (const std::string& rowKey);

    struct { juce::Colour row, line, selected, over, link; } look;
    Listener* listener;
    std::shared_ptr<CTableModel> model;
    std::unique_ptr<CTableListBox> listBox;
    juce::ScrollBar columnScrollBar { false };
    std::shared_ptr<CHvButton> restoreButton;
    std::vector<TableColumnInfo> columns;
    std::vector<const CellMaker*> cellMakers;                       // of each column; null: a text column
    int columnFlagMask;
    int frozenColumnCount = 3;
    int hoverRow = -1, hoverColumn = -1;
    int dropTargetRow = -1;
    bool rowDragEnabled = false;
    std::string toggledRowKey;
    bool toggleAllState = false;
    // row, column index: painted so, plain at the next tick
    std::set<std::pair<int, int>> flashing;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CTableView)
};
