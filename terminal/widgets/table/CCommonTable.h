#pragma once

// A table of values keyed by one column: sorted by a click on the header, a double-click opens the stock, the user's
// own stocks stand out, and the outcome of what was done with them appears over the table.

#include <map>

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

private:
    void sortRows();
    void showRows (const juce::String& selectedKey);
    void myStockResult (int kind, const juce::String& text, int id);

    std::map<juce::String, Row> rowsByKey;
    juce::String name, secondName;
    int myStockId = 0;
};
