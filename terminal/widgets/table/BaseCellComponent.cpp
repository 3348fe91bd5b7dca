/*
 * Keeps the table of which component fills which column, and the click and data handling those
 * components share. A column key leads to a maker function, and each call of it yields a new cell
 * owned by the caller.
 */
#include "widgets/table/BaseCellComponent.h"

#include <map>

#include "widgets/table/CCellIndexIcon.h"
#include "widgets/table/CToggleCell.h"
#include "widgets/table/CellChanceRiskSignal.h"
#include "widgets/table/DeleteBtn.h"
#include "widgets/table/RowBtn.h"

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

// Turns a type and constant constructor arguments into a plain function that fits CellMaker.
template <typename Cell, auto... arguments>
static std::unique_ptr<BaseCellComponent> make()
{
    return std::make_unique<Cell> (arguments...);
}

static std::unique_ptr<BaseCellComponent> makeCheckBox()
{
    auto cell = std::make_unique<CToggleCell> (CToggleCell::checkBox);
    cell->setPlacement (juce::Justification::centredRight);
    return cell;
}

static std::map<juce::String, CellMaker>& cellTypes()
{
    // Built on the first call, so addCellType works even from another file's static initialisers.
    static std::map<juce::String, CellMaker> types {
        { "HotWheel",            make<CCellIndexIcon> },
        { "JieTao",              make<RowBtn> },
        { "MyStrategyOperation", make<DeleteBtn> },
        { "ChanceRiskSignal",    make<CellChanceRiskSignal> },
        { "ToggleComponent",     make<CToggleCell, CToggleCell::roundSelector> },
        { "CheckBoxComponent",   makeCheckBox },
    };
    return types;
}

void addCellType (const juce::String& columnKey, CellMaker maker)
{
    // A key that is already there gets the new maker, built-in ones included.
    cellTypes()[columnKey] = std::move (maker);
}

const CellMaker* findCellType (const juce::String& columnKey)
{
    // Looking up with [] would add an empty maker for each unknown key.
    const auto found = cellTypes().find (columnKey);
    return found != cellTypes().end() ? &found->second : nullptr;
}
