/*
 * Prepares the columns of a list and keeps the table, the sort field and the user's stored order
 * in step. A page takes the columns of its type, leaves out the hidden ones, marks the sorted one
 * and then shows the result. Showing them also tells the quotation data which kinds of data are
 * needed. Table columns are found by id, which leads to a key and from there to the field in the
 * catalogue.
 */
#include "quotelist/ListColumns.h"

using Header = juce::TableHeaderComponent;

static bool isSortable (int fieldId)             { return fieldId != QuoteField::none && fieldId != QuoteField::rowNumber; }

std::vector<QuoteColumnView> ListColumns::ofType() const
{
    std::vector<QuoteColumnView> columns;
    CQuotationTitleMgr::getInstance()->getDisplayColumns (tableType, columns);
    return columns;
}

void ListColumns::leaveOutHidden (std::vector<QuoteColumnView>& columns) const
{
    std::erase_if (columns, [this] (auto& column) { return hidden.contains (column.key); });
}

void ListColumns::markSorted (std::vector<QuoteColumnView>& columns,
                              const std::function<int (const juce::String& key)>& onTagColumn) const
{
    auto& catalogue = *CQuotationTitleMgr::getInstance();
    const auto sorted = quotes.sortField;
    // Without a caption for the sort field the columns stay untouched, so no mark is set.
    if (catalogue.getCaptionsOfField (sorted).empty())
        return;

    for (auto& column : columns)
    {
        const auto* known = catalogue.columnOf (column.key);
        if (known != nullptr && known->fieldId == sorted && isSortable (sorted))
            column.propertyFlags |= quotes.descending ? Header::sortedForwards : Header::sortedBackwards;
        // Replaces all flags, so a tag column loses its sort mark as well.
        if (known != nullptr && known->group == QuoteColumn::result && onTagColumn && onTagColumn (column.key) == 1)
            column.propertyFlags = Header::visible | Header::resizable;
        // Comes last, so that flags set above are suppressed too.
        column.propertyFlags &= ~suppressedFlags;
    }
}

void ListColumns::show (const std::vector<QuoteColumnView>& columns)
{
    // Collects the groups of all columns as bits; basic data is included even when no column needs
    // it.
    int kinds = QuoteColumn::basic;
    std::vector<TableColumnInfo> shown;
    for (auto& column : columns)
    {
        kinds |= CQuotationTitleMgr::getInstance()->getColumnGroup (column.key);
        shown.push_back ({ column.key, column.caption, column.width, column.minimumWidth, column.maximumWidth,
                           column.justification, column.propertyFlags, column.marked });
    }
    quotes.setDataKinds (kinds);
    table.resetColumns (shown);
}

void ListColumns::setSorted (int fieldId, bool forwards)
{
    quotes.sortField = fieldId;
    int shown = 0;
    if (isSortable (fieldId))
        for (int id = int (table.view->getColumns().size()); id > 0; --id)
            if (fieldOf (id) == fieldId)
                shown = id;
    table.view->getHeader().setSortColumnId (shown, forwards);
}

juce::String ListColumns::keyOf (int columnId) const
{
    TableColumnInfo column;
    return table.view->getColumnInfo (columnId, column) ? column.key : juce::String();
}

int ListColumns::fieldOf (int columnId) const
{
    auto* column = CQuotationTitleMgr::getInstance()->columnOf (keyOf (columnId));
    return column == nullptr ? int (QuoteField::none) : column->fieldId;
}

//==============================================================================
// the user's own order

void ListColumns::keepDraggedOrder (const Header& header) const
{
    std::vector<juce::String> dragged;
    // Columns that are switched off in the header are counted as well, so they keep a place in the
    // order.
    for (int i = 0; i < header.getNumColumns (false); ++i)
        dragged.push_back (keyOf (header.getColumnIdOfIndex (i, false)));

    // Columns that this page leaves out keep their places: the same order serves other pages.
    auto& catalogue = *CQuotationTitleMgr::getInstance();
    auto keys = catalogue.getUserKeys (tableType);
    size_t next = 0;
    // With the keys A, B, C, D, B hidden and D, A, C dragged, the new order is D, B, A, C.
    for (auto& key : keys)
        if (! hidden.contains (key) && next < dragged.size())
            key = dragged[next++];
    // Nothing is stored when the order is the same as before.
    if (keys != catalogue.getUserKeys (tableType))
        catalogue.setUserColumns (tableType, keys);
}

std::vector<QuoteColumnView> ListColumns::restoreDefault() const
{
    CQuotationTitleMgr::getInstance()->resetUserColumns (tableType);
    auto columns = ofType();
    // Ids start at 1 and the vector at 0, so the first entry takes its visibility from id 1.
    // Entries beyond the table's columns keep their own.
    for (int i = 0; i < int (std::min (columns.size(), table.view->getColumns().size())); ++i)
        columns[size_t (i)].propertyFlags = (columns[size_t (i)].propertyFlags & ~Header::visible)
                                            | (table.view->isColumnShown (i + 1) ? int (Header::visible) : 0);
    return columns;
}
