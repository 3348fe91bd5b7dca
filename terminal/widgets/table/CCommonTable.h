#pragma once

// A table of values keyed by one column: sorted by a click on the header, a double-click opens the stock, the user's
// own stocks stand out, and the outcome of what was done with them appears over the table. Whatever is selected, ticked
// or asked for belongs to a row's id, or to its place among the rows as they were given: never to its place on the screen.

#include "widgets/table/CGenericTable.h"

class CCommonTable : public CGenericTable
{
public:
    CCommonTable (const juce::String& name, const juce::String& secondName, int rowHeight, int headerHeight);
    ~CCommonTable() override;

    virtual void setRows (const std::vector<Row>&);
    virtual int getKeyColumn() const                                { return 0; }
    virtual int getStockColumn() const                              { return -1; }
    const Row* findRow (const juce::String& key) const;
    juce::String getRowKey (int row) const;
    int getPlace (int row) const                                    { return hasRow (row) ? rows[(size_t) row].place : -1; }

    void refresh (bool update) override;

    void paintCell (juce::Graphics&, int row, int columnId, int width, int height, bool selected) override;
    void cellClicked (int row, int columnId, const juce::MouseEvent&) override;
    void cellDoubleClicked (int row, int columnId, const juce::MouseEvent&) override;
    void selectedRowsChanged (int lastRow) override;

    // given with the user's request
    int getMyStockId() const { return myStockId; }

    juce::String rememberedKey;                                     // stands for the selected row while there is none
    bool markMyStocks = true;

protected:
    // Off where the rows have an order of their own. Before setColumns.
    void setSortable (bool shouldBe)                                { columnsSortable = shouldBe; }

    // The rows may have moved between the two clicks of a double-click.
    bool wasHitTwice (int row) const;

private:
    bool hasRow (int row) const                                     { return juce::isPositiveAndBelow (row, (int) rows.size()); }
    juce::String getIdentity (int row) const;
    int findOnly (const juce::String& identity) const;
    void sortRows();
    void showRows (int selectedPlace);
    void myStockResult (int kind, const juce::String& text, int id);

    juce::String name, secondName;
    int myStockId = 0;
    juce::String lastHit, hitBefore;
};
