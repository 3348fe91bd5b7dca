/*
 * Holds a table's rows, sorts them and keeps the selection on the same row while they are replaced
 * or reordered. Each row carries its place in the owner's order, which sorting leaves alone and
 * the click callbacks report. New rows go through setRows, which numbers, sorts and shows them;
 * refresh sorts and shows those already held. The table also watches the user's own stocks, marks
 * them while painting and shows the outcome of changes to them.
 */
#include "widgets/table/CCommonTable.h"

#include "widgets/MarketFacts.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/Colours.h"

CCommonTable::CCommonTable (const juce::String& n, const juce::String& second, int rowHeight, int headerHeight)
    : CGenericTable (rowHeight, headerHeight), name (n), secondName (second)
{
    columnsSortable = true;
    setFirstColumnIndent (0);
    // The callback may run after the table is gone; the pointer is null by then and the result is
    // dropped.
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
    // Results carry the id of the watcher they belong to, and others are ignored here.
    if (id != myStockId)
        return;
    // An accepted change shows a fixed text, a refused one the text that came with it. Other kinds
    // show no tip.
    if (kind == accepted || kind == refused)
        QNBubble::showTipOver (this, kind == accepted ? juce::String::fromUTF8 ("操作成功") : text, 2, 2000, {});

    const auto selected = getListBox().getSelectedRow();
    if ((selected >= 0 ? getRowKey (selected) : rememberedKey).isEmpty())
        return;
    // paintCell asks for the mark anew each time, so repainting is enough to bring it up to date.
    getListBox().updateContent();
    getListBox().repaint();
}

juce::String CCommonTable::getRowKey (int row) const
{
    const auto* cell = findCell (row, getKeyColumn());
    return cell != nullptr ? cell->value.toString() : juce::String();
}

// With equal keys the first row shown wins. The pointer holds only until rows are set or sorted
// again.
const CGenericTable::Row* CCommonTable::findRow (const juce::String& key) const
{
    for (int row = 0; row < (int) rows.size(); ++row)
        if (getRowKey (row) == key)
            return &rows[(size_t) row];
    return nullptr;
}

// The row's own id goes before its key, so rows with the same key can still be told apart.
juce::String CCommonTable::getIdentity (int row) const
{
    return hasRow (row) && rows[(size_t) row].id.isNotEmpty() ? rows[(size_t) row].id : getRowKey (row);
}

// What several rows share names none of them.
int CCommonTable::findOnly (const juce::String& identity) const
{
    int found = -1;
    // If rows 2 and 5 share an identity, the exchange at row 5 returns 2 and the answer is -1. An
    // empty identity skips the loop and gives -1 too.
    for (int row = 0; row < (int) rows.size() && identity.isNotEmpty(); ++row)
        if (getIdentity (row) == identity && std::exchange (found, row) >= 0)
            return -1;
    return found;
}

void CCommonTable::setRows (const std::vector<Row>& newRows)
{
    // The identity must be taken before the rows are replaced. One shared by several old rows ends
    // up empty, so nothing is selected again.
    const auto selected = getIdentity (findOnly (getIdentity (getListBox().getSelectedRow())));
    rows = newRows;
    for (int place = 0; place < (int) rows.size(); ++place)
        rows[(size_t) place].place = place;
    // Before sorting, a row's index equals its place, so the index found here still names the row
    // afterwards. This has to stay ahead of sortRows().
    const auto place = findOnly (selected);
    sortRows();
    showRows (place);
    showEmptyState (rows.empty());
}

struct SortKey
{
    enum Kind { number, text, none } kind = none;
    double value = 0;
    juce::String shown {};
};

// Numbers first, given as such or as a text, then texts; what has no value stands last in both directions.
static SortKey sortKeyOf (const CGenericTable::Row& row, size_t column)
{
    if (column >= row.size())
        return {};
    const auto& cell = row[column];
    if (cell.value.isInt() || cell.value.isInt64() || cell.value.isDouble() || cell.value.isBool())
        return std::isnan ((double) cell.value) ? SortKey() : SortKey { SortKey::number, cell.value };
    const auto given = (cell.value.isString() ? cell.value.toString() : cell.text).trim();
    if (given.isEmpty() || given == "--")
        return {};
    // "-3.5" counts as a number. "--5", "1.2.3" and "12%" are texts, since one sign and one dot at
    // most are allowed and nothing else beside digits.
    const auto digits = given.trimCharactersAtStart ("+-");
    const auto isNumber = digits.containsAnyOf ("0123456789") && digits.containsOnly ("0123456789.")
                       && given.length() - digits.length() <= 1 && digits.indexOfChar ('.') == digits.lastIndexOfChar ('.');
    // the text tells long numbers apart that are one as a double
    return { isNumber ? SortKey::number : SortKey::text, isNumber ? given.getDoubleValue() : 0.0, cell.text };
}

void CCommonTable::refresh (bool update)
{
    // The place is read before sorting, while the selected index still points at the right row.
    const auto selected = getPlace (getListBox().getSelectedRow());
    sortRows();
    if (update)
        showRows (selected);
}

void CCommonTable::sortRows()
{
    // Column ids start at 1 while cells start at 0; an id below 1 leaves the rows in their present
    // order.
    if (sortColumnId < 1)
        return;
    std::vector<std::pair<SortKey, Row>> sorted;
    // The key is complete before the row is moved into the pair, so it never reads an emptied row.
    for (auto& row : rows)
        sorted.emplace_back (sortKeyOf (row, (size_t) sortColumnId - 1), std::move (row));
    std::sort (sorted.begin(), sorted.end(), [this] (auto& a, auto& b)
    {
        const auto& [x, rowX] = a;
        const auto& [y, rowY] = b;
        // Kinds are compared without regard to the direction, which keeps rows without a value at
        // the end when descending.
        if (x.kind != y.kind)
            return x.kind < y.kind;
        const auto order = x.value != y.value ? (x.value < y.value ? -1 : 1) : x.shown.compare (y.shown);
        if (order != 0)
            return sortDescending ? order > 0 : order < 0;
        // Rows that compare equal fall back to the owner's order, so repeated sorting doesn't
        // shuffle them.
        return rowX.place < rowY.place;
    });
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i] = std::move (sorted[i].second);
}

// The selection belongs to what the row showed, not to where it stood.
void CCommonTable::showRows (int selectedPlace)
{
    auto& list = getListBox();
    // Asked before updateContent(), which drops selected rows beyond the new end.
    const auto wasSelected = list.getNumSelectedRows() > 0;
    list.updateContent();
    const auto row = int (std::find_if (rows.begin(), rows.end(), [&] (auto& one) { return one.place == selectedPlace; }) - rows.begin());
    if (wasSelected && row == getNumRows())
        list.deselectAllRows();
    else if (wasSelected && ! list.isRowSelected (row))
    {
        // The row has only moved, so no notification goes out and onSelectionChanged stays quiet.
        // Deselecting above does notify.
        juce::SparseSet<int> same;
        same.addRange ({ row, row + 1 });
        list.setSelectedRows (same, juce::dontSendNotification);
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
    // The stock column and the one to its right are marked: with stock 0 these are ids 1 and 2.
    // Both look up the code in the stock column.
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

bool CCommonTable::wasHitTwice (int row) const
{
    // Rows can move between two clicks. Hits on A and then B leave hitBefore at A, so a double
    // click on B is not accepted.
    return lastHit == getIdentity (row) && hitBefore == lastHit;
}

void CCommonTable::cellClicked (int row, int, const juce::MouseEvent& event)
{
    // The history moves on before the button is checked, so clicks that report nothing are
    // recorded as well.
    hitBefore = std::exchange (lastHit, getIdentity (row));
    if (row >= 0 && event.mods.isLeftButtonDown() && onCellClicked != nullptr)
        onCellClicked (getRowKey (row), getPlace (row));
}

void CCommonTable::cellDoubleClicked (int row, int, const juce::MouseEvent&)
{
    const auto key = getRowKey (row);
    if (key.isEmpty() || ! wasHitTwice (row))
        return;
    if (onCellDoubleClicked != nullptr)
    {
        onCellDoubleClicked (key, getPlace (row));
        return;
    }
    juce::StringArray keys;
    // Keys are gathered in the order shown, which is the sorted one, and rows without a key cell
    // are left out.
    for (int i = 0; i < getNumRows(); ++i)
        if (findCell (i, getKeyColumn()) != nullptr)
            keys.add (getRowKey (i));
    marketFacts.openStock (secondName, key, keys);
}
