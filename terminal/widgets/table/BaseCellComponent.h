#pragma once

// A live component in a table cell: toggles, buttons, icons. Made and reused by the table view, owned by its list box.

#include <functional>
#include <memory>

#include "widgets/table/CCellBase.h"

class BaseCellComponent : public juce::Component
{
public:
    BaseCellComponent() = default;

    void mouseDown (const juce::MouseEvent&) override;              // onCellClicked

    // The cell to show, null when the model has none. Overrides call this one first, then read the data.
    virtual void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow);

    std::function<void (int row, int columnIndex)> onCellClicked;
    std::function<void (int row, int columnIndex, int item)> onItemClicked;
    std::function<void (int row, int columnIndex)> onCellDoubleClicked;

    std::shared_ptr<CCellBase> cellData;
    int row = -1;
    int column = -1;                                                // column id - 1
    int hovered = 0;
};

// Which component fills a column, by the column's key. Pages add their own cells at the program's start.
using CellMaker = std::function<std::unique_ptr<BaseCellComponent>()>;
void addCellType (const juce::String& columnKey, CellMaker);
const CellMaker* findCellType (const juce::String& columnKey);      // null: a text column
