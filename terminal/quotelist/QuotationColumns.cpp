// The columns of a quotation list: from the page file, in the user's order, marked where the list is sorted.

#include "data/quotes/CodeLists.h"
#include "quotelist/CQuotationViewBase.h"
#include "widgets/dialogs/CQNMessageBox.h"

using Header = juce::TableHeaderComponent;

void CQuotationViewBase::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    if (warmPrompt != nullptr)
        warmPrompt->setVisible (false);

    // The word "empty" makes a visible caption without text, while a missing labelText leaves the
    // caption as it was, together with its position and height.
    if (const auto text = entry["labelText"].toString(); text.isNotEmpty())
    {
        caption.setText (text == "empty" ? juce::String() : text);
        caption.setVisible (true);
        captionPosition = entry.getProperty ("labelTextPosition", 1);
        captionHeight = entry.getProperty ("labelTextHeight", 20);
    }

    // A block that valueOfMarketCode has no value for is itself taken as the source of the list.
    const auto block = entry["defaultBlock"].toString(), blockId = valueOfMarketCode (block);
    listSource = (blockId.isEmpty() ? block : blockId).toStdString();
    quotes->sortField = entry.getProperty ("sortTitleId", 199);
    // The page file says "asc", the data keep the reverse: an entry without it sorts in descending
    // order.
    quotes->descending = ! bool (entry.getProperty ("asc", false));
    selectsFirstRow = entry.getProperty ("defaultRowSelection", true);   // of several lists on a page, one leads it
    pendingRow = selectsFirstRow ? 0 : -1;
    table.view->setFrozenColumnCount (entry.getProperty ("columnIdStartScroll", 3));
    // Only remembered here; the columns are built by setTableType. The hidden keys below have to
    // be known before that, since applyColumnSet leaves them out as it builds.
    tableType = entry.getProperty ("QuotationViewType", 0);
    if (auto* keys = entry["unvisibleColumnIds"].getArray())
        for (auto& key : *keys)
            hiddenColumns.insert (key.toString());

    // The tab bar speaks in market codes and listSource holds the value, so it is turned back
    // first. An index at or past the number of tabs changes no tab.
    if (tabBar != nullptr && ! listSource.empty())
        if (const auto tab = tabBar->indexOfItem (marketCodeOfValue (listSource)); tab < tabBar->getNumTabs())
            tabBar->setCurrentTab (tab, false);          // the list is loaded all the same; no chooser opens by itself
}

void CQuotationViewBase::tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&)
{
    if (id.isNotEmpty())
        setListSource (valueOfMarketCode (id).toStdString(), {}, 0);
}

// Builds the columns anew but doesn't refresh the rows; a caller with rows on screen does that
// itself. The type is also the key under which the user's own order is stored.
void CQuotationViewBase::setTableType (int type)
{
    tableType = type;
    std::vector<QuoteColumnView> columns;
    CQuotationTitleMgr::getInstance()->getDisplayColumns (type, columns);
    applyColumnSet (std::move (columns), false);
}

void CQuotationViewBase::applyColumnSet (std::vector<QuoteColumnView> columns, bool refreshAfterwards)
{
    // Hidden columns go first, so that their groups add nothing to the kinds of data asked for
    // below.
    std::erase_if (columns, [this] (auto& column) { return hiddenColumns.contains (column.key); });
    // Has to come before the loop, which copies flags and widths into the table's own records; a
    // later change to columns wouldn't reach the table.
    applyColumnFlags (columns);

    int kinds = QuoteColumn::basic;
    std::vector<TableColumnInfo> shown;
    for (auto& column : columns)
    {
        // The groups are bits: each column adds its own to the basic kind, and several columns of
        // one group ask for it once.
        kinds |= CQuotationTitleMgr::getInstance()->getColumnGroup (column.key);
        shown.push_back ({ column.key, column.caption, column.width, column.minimumWidth, column.maximumWidth,
                           column.justification, column.propertyFlags, column.marked });
    }
    quotes->setDataKinds (kinds);
    table.resetColumns (shown);
    if (refreshAfterwards)
        refreshRows (false);
}

void CQuotationViewBase::applyColumnFlags (std::vector<QuoteColumnView>& columns)
{
    auto& catalogue = *CQuotationTitleMgr::getInstance();
    const auto sorted = quotes->sortField;
    if (catalogue.getCaptionsOfField (sorted).empty())
        return;

    for (auto& column : columns)
    {
        const auto* known = catalogue.columnOf (column.key);
        // Descending is drawn as sorted forwards. The fields 0 and -1 stand for no sorting and
        // mark no column.
        if (known != nullptr && known->fieldId == sorted && sorted != 0 && sorted != -1)
            column.propertyFlags |= quotes->descending ? Header::sortedForwards : Header::sortedBackwards;
        // This replaces the flags instead of adding to them, so such a column also loses a sort
        // mark set just above.
        if (known != nullptr && known->group == QuoteColumn::result && onTagColumn && onTagColumn (column.key) == 1)
            column.propertyFlags = Header::visible | Header::resizable;
        column.propertyFlags &= ~suppressedFlags;
    }
}

void CQuotationViewBase::setSortColumn (int fieldId, bool forwards)
{
    quotes->sortField = fieldId;
    int shown = 0;
    // Column ids start at 1. Going down from the last one lets the lowest id win: if columns 2 and
    // 5 show the same field, 2 gets the mark. With no match shown stays 0, which clears the mark
    // in the header.
    if (fieldId != 0 && fieldId != -1)
        for (int id = int (table.view->getColumns().size()); id > 0; --id)
            if (getColumnId (id) == fieldId)
                shown = id;
    table.view->getHeader().setSortColumnId (shown, forwards);
}

juce::String CQuotationViewBase::getColumnKey (int columnId) const
{
    TableColumnInfo column;
    return table.view->getColumnInfo (columnId, column) ? column.key : juce::String();
}

// Takes the id of a column in the table and gives the id of its field in the catalogue; 0 if the
// catalogue doesn't know the column.
int CQuotationViewBase::getColumnId (int columnId) const
{
    auto* column = CQuotationTitleMgr::getInstance()->columnOf (getColumnKey (columnId));
    return column == nullptr ? 0 : column->fieldId;
}

// Takes effect when applyColumnFlags next runs, so call it before setTableType: from then on the
// columns can't be dragged.
void CQuotationViewBase::hideTagFilter()
{
    suppressedFlags = Header::draggable;
}

//==============================================================================
// the user's own order

void CQuotationViewBase::tableColumnDragStateChanged (juce::TableHeaderComponent* header, int columnId)
{
    if (columnId != 0)
        return;                                  // still on its way

    std::vector<juce::String> dragged;
    for (int i = 0; i < header->getNumColumns (false); ++i)
        dragged.push_back (getColumnKey (header->getColumnIdOfIndex (i, false)));

    // Columns that this page leaves out keep their places: the same order serves other pages.
    auto& catalogue = *CQuotationTitleMgr::getInstance();
    // The dragged keys fill the places of the columns shown, in turn. With the stored order A B C
    // D, B hidden here and C A D on screen, the result is C B A D.
    auto keys = catalogue.getUserKeys (tableType);
    size_t next = 0;
    for (auto& key : keys)
        if (! hiddenColumns.contains (key) && next < dragged.size())
            key = dragged[next++];
    // A column dropped where it came from changes nothing and isn't stored.
    if (keys != catalogue.getUserKeys (tableType))
        catalogue.setUserColumns (tableType, keys);
}

void CQuotationViewBase::tableRestoreDefaultClicked()
{
    // The view may be deleted while the message box is open, so nothing of it is touched before
    // this pointer has been checked.
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    const auto answer = showMessageBox (L"恢复默认", L"确定要恢复默认列表么？", CQNMessageBox::ok | CQNMessageBox::cancel, 300);
    if (answer != 1 || view == nullptr)
        return;

    auto& catalogue = *CQuotationTitleMgr::getInstance();
    catalogue.resetUserColumns (tableType);
    std::vector<QuoteColumnView> columns;
    catalogue.getDisplayColumns (tableType, columns);
    for (int i = 0; i < int (std::min (columns.size(), table.view->getColumns().size())); ++i)
        columns[size_t (i)].propertyFlags = (columns[size_t (i)].propertyFlags & ~Header::visible)
                                            | (table.view->isColumnShown (i + 1) ? int (Header::visible) : 0);
    applyColumnSet (std::move (columns), true);
}

void CQuotationViewBase::tableHeaderImageClicked (const juce::String& key)
{
    juce::PopupMenu menu;
    int id = 0;
    // The items get the ids 1 to 4 in this order. A menu closed without a choice gives 0, which is
    // handed on too, so onTagFilter has to expect it.
    for (auto* text : { L"全部", L"领跑", L"启动", L"跟随" })
        menu.addItem (++id, text);
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    const auto chosen = menu.show();
    if (view != nullptr)
        tagFilterChanged (chosen, key, true);
}

// False also when nobody has set onTagFilter.
bool CQuotationViewBase::tagFilterChanged (int item, const juce::String& key, bool flag)
{
    return onTagFilter && onTagFilter (item, key, flag);
}
