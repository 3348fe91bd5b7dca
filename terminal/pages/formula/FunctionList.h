#pragma once

// The two lists of the insert-function dialog: categories, and a table of functions that sorts by name or by the sound of
// the Chinese caption. Owned by the dialog; message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

struct FunctionListItem { juce::String name, alias, caption, help; };
struct FunctionCategoryGroup { juce::String name; std::vector<FunctionListItem> items; };

std::vector<FunctionCategoryGroup> loadFunctionTable();         // in the order of the language's table

// How the table is sorted, and what its header shows of it.
struct FunctionOrder
{
    bool byName = true, nameAscending = true, captionAscending = false;
    void columnClicked (int column);                             // turns this column's own direction around
};

class CListBoxDataModel final : public juce::ListBoxModel
{
public:
    explicit CListBoxDataModel (const std::vector<FunctionCategoryGroup>& shown) : groups (shown) {}

    std::function<void()> categoryChanged;

    int getNumRows() override                                    { return int (groups.size()); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool selected) override;
    void selectedRowsChanged (int) override                      { categoryChanged(); }

private:
    const std::vector<FunctionCategoryGroup>& groups;
};

class CTableListBoxDataModel final : public juce::TableListBoxModel
{
public:
    std::function<void (int column)> sortRequested;
    std::function<void (const juce::String& help)> rowSelected;
    std::function<void()> rowDoubleClicked;

    void setItems (std::vector<FunctionListItem>, const FunctionOrder&);
    juce::String getName (int row) const                         { return isRow (row) ? items[size_t (row)].name : juce::String(); }
    juce::String getHelp (int row) const                         { return isRow (row) ? items[size_t (row)].help : juce::String(); }
    int findName (const juce::String&) const;                    // its row or -1

    int getNumRows() override                                    { return int (items.size()); }
    void paintRowBackground (juce::Graphics&, int row, int width, int height, bool selected) override;
    void paintCell (juce::Graphics&, int row, int column, int width, int height, bool selected) override;
    void cellDoubleClicked (int, int, const juce::MouseEvent&) override   { rowDoubleClicked(); }
    void selectedRowsChanged (int row) override                  { rowSelected (getHelp (row)); }

private:
    bool isRow (int row) const                                   { return juce::isPositiveAndBelow (row, int (items.size())); }

    std::vector<FunctionListItem> items;
};

// The table's header: the sorted column is blue and carries an arrow.
class CCustomTableHeaderComponent final : public juce::TableHeaderComponent
{
public:
    explicit CCustomTableHeaderComponent (const FunctionOrder&);
    ~CCustomTableHeaderComponent() override                      { setLookAndFeel (nullptr); }

    std::function<void (int column)> sortRequested;
    void columnClicked (int column, const juce::ModifierKeys&) override   { sortRequested (column); repaint(); }

private:
    struct CLookAndFeelTabListHeader final : juce::LookAndFeel_V3
    {
        explicit CLookAndFeelTabListHeader (const FunctionOrder& o) : order (o) {}
        void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
        void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int column,
                                    int width, int height, bool over, bool down, int flags) override;
        const FunctionOrder& order;
    } look;
};
