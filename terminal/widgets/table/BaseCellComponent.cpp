#include "widgets/table/BaseCellComponent.h"

void BaseCellComponent::mouseDown (const juce::MouseEvent&)
{
    if (onCellClicked != nullptr)
        onCellClicked (row, column);
}

void BaseCellComponent::setCellData (std::shared_ptr<CCellBase> data, int newRow, int columnIndex, bool repaintNow)
{
    cellData = std::move (data);
    row = newRow;
    column = columnIndex;
    if (repaintNow)
        repaint();
}

static std::map<juce::String, CellMaker>& cellTypes()
{
    static std::map<juce::String, CellMaker> types;
    return types;
}

void addCellType (const juce::String& columnKey, CellMaker maker)
{
    cellTypes()[columnKey] = std::move (maker);
}

const CellMaker* findCellType (const juce::String& columnKey)
{
    const auto found = cellTypes().find (columnKey);
    return found != cellTypes().end() ? &found->second : nullptr;
}
