#include "widgets/table/CCommonTable.h"

#include "widgets/MarketFacts.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Colours.h"

CCommonTable::CCommonTable (const juce::String& n, const juce::String& second, int rowHeight, int headerHeight)
    : CGenericTable (rowHeight, headerHeight), name (n), secondName (second)
{
    columnsSortable = true;
    setFirstColumnIndent (0);
    const juce::Component::SafePointer<CCommonTable> alive (this);
    myStockId = marketFacts.watchMyStocks ([alive] (int kind, const juce::String& text, const juce::String&, int id)
    {
        if (alive != nullptr)
            alive->myStockResult (kind, text, id);
    });
}

CCommonTable::~CCommonTable()
{
    marketFacts.forgetMyStocks (myStockId);
}

void CCommonTable::myStockResult (int kind, const juce::String& text, int id)
{
    enum { accepted = 6, refused = 7 };
    if (id != myStockId)
        return;
    if (kind == accepted || kind == refused)
        QNBubble::showTipOver (this, kind == accepted ? juce::String::fromUTF8 ("操作成功") : text, 2, 2000, {});

    const auto selected = getListBox().getSelectedRow();
    if ((selected >= 0 ? getRowKey (selected) : rememberedKey).isEmpty())
        return;
    getListBox().updateContent();
    getListBox().repaint();
}

juce::String CCommonTable::getRowKey (int row) const
{
    const auto* cell = findCell (row, getKeyColumn());
    return cell != nullptr ? cell->value.toString() : juce::String();
}

const CGenericTable::Row* CCommonTable::findRow (const juce::String& key) const
{
    const auto found = rowsByKey.find (key);
    return found != rowsByKey.end() ? &found->second : nullptr;
}

void CCommonTable::setRows (const std::vector<Row>& newRows)
{
    const auto selected = getRowKey (getListBox().getSelectedRow());
    rows = newRows;
    rowsByKey.clear();
    for (int row = 0; row < (int) rows.size(); ++row)
        if (const auto key = getRowKey (row); key.isNotEmpty())
            rowsByKey[key] = rows[(size_t) row];
    sortRows();
    showRows (selected);
    showEmptyState (rows.empty());
}

// Numbers first, then texts; what has no value stands last in both directions.
static int kindOf (const CGenericTable::Cell* cell)
{
    if (cell == nullptr || cell->value.isVoid() || (cell->value.isDouble() && std::isnan ((double) cell->value)))
        return 2;
    return cell->value.isString() ? 1 : 0;
}

static bool sortsBefore (const CGenericTable::Row& a, const CGenericTable::Row& b, size_t column, bool descending)
{
    const auto* x = column < a.size() ? &a[column] : nullptr;
    const auto* y = column < b.size() ? &b[column] : nullptr;
    const auto kind = kindOf (x);
    if (kind != kindOf (y) || kind == 2)
        return kind < kindOf (y);
    if (descending)
        std::swap (x, y);
    return kind == 0 ? (double) x->value < (double) y->value : x->text.compare (y->text) < 0;
}

void CCommonTable::refresh (bool update)
{
    const auto selected = getRowKey (getListBox().getSelectedRow());
    sortRows();
    if (update)
        showRows (selected);
}

void CCommonTable::sortRows()
{
    if (sortColumnId > 0)
        std::stable_sort (rows.begin(), rows.end(), [this] (auto& a, auto& b)
        {
            return sortsBefore (a, b, (size_t) sortColumnId - 1, sortDescending);
        });
}

// The selection belongs to what the row showed, not to its place.
void CCommonTable::showRows (const juce::String& selectedKey)
{
    auto& list = getListBox();
    list.updateContent();
    if (selectedKey.isNotEmpty())
    {
        int row = 0;
        while (row < getNumRows() && getRowKey (row) != selectedKey)
            ++row;
        if (row == getNumRows())
            list.deselectAllRows();
        else if (! list.isRowSelected (row))
        {
            juce::SparseSet<int> same;
            same.addRange ({ row, row + 1 });
            list.setSelectedRows (same, juce::dontSendNotification);
        }
    }
    list.repaint();
}

void CCommonTable::paintCell (juce::Graphics& g, int row, int columnId, int width, int height, bool)
{
    const auto* cell = findCell (row, columnId - 1);
    if (cell == nullptr)
        return;
    auto colour = cell->colour;
    const auto stock = getStockColumn();
    if (markMyStocks && stock >= 0 && (columnId == stock + 1 || columnId == stock + 2))
        if (const auto* code = findCell (row, stock); code != nullptr && marketFacts.isMyStock (code->value.toString()))
            colour = findColour (colours::quoteMyStock);
    paintCellText (g, columnId, width, height, cell->text, colour);
    g.setColour (findColour (colours::tableLine));
    g.fillRect (width - 1, 0, 1, height);
}

void CCommonTable::selectedRowsChanged (int lastRow)
{
    if (onSelectionChanged != nullptr)
        onSelectionChanged (getRowKey (lastRow));
}

void CCommonTable::cellClicked (int row, int, const juce::MouseEvent&)
{
    if (row >= 0 && onCellClicked != nullptr)
        onCellClicked (getRowKey (row), row);
}

void CCommonTable::cellDoubleClicked (int row, int, const juce::MouseEvent&)
{
    const auto key = getRowKey (row);
    if (key.isEmpty())
        return;
    if (onCellDoubleClicked != nullptr)
    {
        onCellDoubleClicked (key, row);
        return;
    }
    juce::StringArray keys;
    for (int i = 0; i < getNumRows(); ++i)
        if (findCell (i, getKeyColumn()) != nullptr)
            keys.add (getRowKey (i));
    marketFacts.openStock (secondName, key, keys);
}
