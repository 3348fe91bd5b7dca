#include "widgets/table/CTableModel.h"

// A cell not filled yet shows this; what replaces it is no change.
static const juce::String placeholder = juce::String::fromUTF8 ("一");

void CTableModel::clearRows()
{
    rows.clear();
}

void CTableModel::keepRows (int first, int end)
{
    rows.erase (rows.begin(), rows.lower_bound (first));
    rows.erase (rows.lower_bound (juce::jmax (first, end)), rows.end());
}

void CTableModel::addFlashColumn (int columnIndex)
{
    flashColumns.insert (columnIndex);
}

void CTableModel::updateRow (std::shared_ptr<stRowCellInfo> row)
{
    if (row == nullptr || row->index < 0 || row->key.empty() || row->cells.empty())
        return;

    auto& stored = rows[row->index];
    const auto sameThing = stored != nullptr && stored->key == row->key;    // after a sort the row shows another one
    std::vector<int> different;
    for (int column = 0; column < (int) juce::jmax (row->cells.size(), stored != nullptr ? stored->cells.size() : 0);
         ++column)
    {
        const auto at = [column] (const std::shared_ptr<stRowCellInfo>& of)
        {
            return of != nullptr && column < (int) of->cells.size() ? of->cells[(size_t) column].get() : nullptr;
        };
        auto* before = at (stored);
        auto* after = at (row);
        if (sameThing && before != nullptr && after != nullptr && before != after && flashColumns.count (column) > 0)
        {
            const auto isSame = after->text == before->text;
            after->changed = isSame ? before->changed : row->isNews && before->text != placeholder;
            after->flashOutline = isSame ? before->flashOutline : juce::Colour();    // built again while it is marked
            after->flashFill = isSame ? before->flashFill : juce::Colour();
        }
        // The same object may have been written to since it was handed over: nobody knows what it looked like.
        if (before != after && before != nullptr && after != nullptr && after->looksLike (*before))
            continue;
        if (before != nullptr || after != nullptr)
            different.push_back (column);
    }

    const auto index = row->index;
    stored = std::move (row);
    if (onRowChanged != nullptr)
        onRowChanged (index, different);
}

std::shared_ptr<stRowCellInfo> CTableModel::findRow (int index) const
{
    const auto found = rows.find (index);
    return found != rows.end() ? found->second : nullptr;
}

juce::String CTableModel::getRowKey (int index) const
{
    const auto row = findRow (index);
    return row != nullptr ? juce::String::fromUTF8 (row->key.c_str()) : juce::String();
}

std::shared_ptr<CCellBase> CTableModel::getCell (int row, int columnIndex) const
{
    const auto found = rows.find (row);
    if (found == rows.end() || ! juce::isPositiveAndBelow (columnIndex, (int) found->second->cells.size()))
        return nullptr;
    return found->second->cells[(size_t) columnIndex];
}
