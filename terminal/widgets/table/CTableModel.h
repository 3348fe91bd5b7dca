#pragma once

// Rows of a CTableView: how many there are, and the records of those that were filled. Message thread only.

#include <functional>
#include <map>
#include <memory>
#include <set>

#include "widgets/table/CCellBase.h"

class CTableModel
{
public:
    virtual ~CTableModel() = default;

    void setRowCount (int count)                                    { rowCount = juce::jmax (0, count); }
    int getRowCount() const                                         { return rowCount; }

    void updateRow (std::shared_ptr<stRowCellInfo>);                // rows without index, key or cells are ignored
    void clearRows();                                               // the number of rows stays
    void keepRows (int first, int end);                             // for owners that fill rows as they come into view
    void addFlashColumn (int columnIndex);
    void clearFlashColumns()                                        { flashColumns.clear(); }

    std::shared_ptr<stRowCellInfo> findRow (int index) const;
    juce::String getRowKey (int index) const;
    std::shared_ptr<CCellBase> getCell (int row, int columnIndex) const;

    // The row was filled anew; `columns` are those that look different now.
    std::function<void (int row, const std::vector<int>& columns)> onRowChanged;

private:
    int rowCount = 0;
    std::map<int, std::shared_ptr<stRowCellInfo>> rows;
    std::set<int> flashColumns;
};
