#include "quotelist/CQuotationViewBase.h"

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CodeLists.h"
#include "frame/Messages.h"
#include "settings/Constants.h"
#include "widgets/looks/Colours.h"

namespace {

constexpr int columnFlags = 0x73, captionGap = 1, scrollPause = 5;

}

CQuotationViewBase::CQuotationViewBase (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state)), table (this, columnFlags)
{
    quotes->setListener (this);
    addAndMakeVisible (table);
    addChildComponent (caption);
    addChildComponent (loadingState);
    addChildComponent (emptyState);
    emptyState.setText (L"暂无数据");
    emptyState.setInterceptsMouseClicks (false, false);
    readColours();

    myStockListener = my_stock_interface_mgr::getInstance()->addListener (
        [this] (int change, const juce::String& text, const juce::String&, int tag)
        {
            if (tag == myStockListener)
                showAnswerToStocks (this, change, text);
            refreshRows (false);
        });
}

CQuotationViewBase::~CQuotationViewBase()
{
    stopTimer();
    my_stock_interface_mgr::getInstance()->removeListener (myStockListener);
    quotes->setListener (nullptr);
}

void CQuotationViewBase::readColours()
{
    const colours::Id ids[] { colours::quoteText, colours::rise, colours::fall, colours::unchanged, colours::quoteName,
                              colours::quoteAmount, colours::quoteMyStock };
    for (size_t i = 0; i < colours.size(); ++i)
        colours[i] = getLookAndFeel().findColour (ids[i]);           // in the order of Tone
}

void CQuotationViewBase::lookAndFeelChanged()
{
    readColours();
    refreshRows (false);
}

//==============================================================================
// the list

void CQuotationViewBase::setListSource (std::string source, juce::String codeToSelect, int rowToSelect)
{
    if (const auto block = valueOfMarketCode (source); block.isNotEmpty())
        source = block.toStdString();
    table.model->clearRows();
    quotes->setCodes ({}, false);                // nothing of the old list shows in the new one
    if (source.empty())
        return setRowCount (0);

    listSource = source;
    selectedCode = codeToSelect;
    pendingRow = rowToSelect;
    setRowCount (getBlockStockCount (source));
    if (! table.scrollToTop())
        table.view->listWasScrolled();
}

void CQuotationViewBase::setCodes (const Codes& codes)
{
    quotes->setCodes (codes, false);
    setRowCount (int (codes.size()));
    pendingRow = 0;
    selectedCode.clear();
}

void CQuotationViewBase::setRowCount (int count)
{
    if (count != table.getRowCount())
    {
        table.setRowCount (count);
        table.updateContent();
    }
    showRowCountState (count);
}

void CQuotationViewBase::refresh (bool reselect)
{
    refreshRows (true);
    if (reselect)
        selectCode (selectedCode);
}

void CQuotationViewBase::refreshRows (bool subscribe)
{
    Codes visible;
    quotes->copyVisibleCodes (visible);
    if (visible.empty())
        return;

    const auto first = quotes->getWindowStart();
    table.model->keepRows (first, first + int (visible.size()));     // what scrolls in later is built then
    for (int i = 0; i < int (visible.size()); ++i)
        rebuildRow (first + i);
    if (subscribe)
        quotes->subscribeCodes (visible);
}

void CQuotationViewBase::updateRowsOfCode (const std::string& code)
{
    for (int row : quotes->findRows (code))
        rebuildRow (row);
}

void CQuotationViewBase::financialsChanged (const Codes& codes)
{
    for (auto& code : codes)
        updateRowsOfCode (code);
}

void CQuotationViewBase::rebuildRow (int row)
{
    if (row < 0 || row >= table.getRowCount())
        return;

    auto record = std::make_shared<stRowCellInfo>();
    record->index = row;
    record->key = quotes->getCodeAt (row);
    if (record->key.empty())
        return;

    for (auto& column : table.view->getColumns())
        record->cells.push_back (createCell (record->key, column.key, row + 1));
    table.updateRow (record);
}

void CQuotationViewBase::setDisplayState (int state)
{
    if (state == loading)
        loadingState.startLoading();
    else
        loadingState.stopLoading();
    emptyState.setVisible (state == nothingThere);
}

void CQuotationViewBase::showRowCountState (int rows)
{
    if (showStates)
        setDisplayState (rows == 0 ? nothingThere : rowsShown);
}

//==============================================================================
// the rows on screen

void CQuotationViewBase::tableVisibleRowsChanged (CTableView*, int first, int end)
{
    if (first >= end || end <= 0)
        return;

    const auto isFirstLook = firstVisible <= 0 && endVisible <= 0;
    firstVisible = first;
    endVisible = end;
    updateBottomPrompt();
    quotes->setWindow (first, end - first);
    if (isFirstLook)
        return visibleRangeChanged();

    refreshRows (false);                         // what is known shows at once; the market is asked when the list rests
    startTimer (scrollPause);
}

void CQuotationViewBase::timerCallback()
{
    stopTimer();
    visibleRangeChanged();
}

void CQuotationViewBase::visibleRangeChanged()
{
    if (quotes->sourceCode == listSource)
        return refreshRows (true);

    quotes->sourceCode = listSource;
    quotes->requestRows (firstVisible, endVisible - firstVisible, true);
}

void CQuotationViewBase::applyVisibleRange (int first, int end)
{
    if (first >= end || end <= 0)
        return;
    quotes->setWindow (first, end - first);
    refresh (false);
}

void CQuotationViewBase::updateBottomPrompt()
{
    if (warmPrompt == nullptr)
        return;

    const auto rows = table.getRowCount();
    const auto covered = warmPrompt->getHeight() / std::max (1, table.view->getListBox().getRowHeight());
    const auto wanted = rows > 0 && (warmPrompt->isVisible() ? endVisible >= rows - covered - 1 : endVisible == rows);
    if (wanted == warmPrompt->isVisible())
        return;

    warmPrompt->setVisible (wanted);
    resized();
    if (wanted)
        table.scrollToBottom();
}

//==============================================================================
// sorting

void CQuotationViewBase::tableSortOrderChanged (CTableView*, int columnId, bool forwards)
{
    selectedCode.clear();
    table.scrollToTop();
    requestSort (columnId, forwards);
}

void CQuotationViewBase::requestSort (int columnId, bool largestFirst)
{
    quotes->sortBy (getColumnId (columnId), largestFirst);
}

void CQuotationViewBase::sortLoadedRows (int columnId, bool largestFirst)
{
    selectedCode.clear();
    quotes->sortWindow (getColumnId (columnId), largestFirst);
}

//==============================================================================
// the selection

void CQuotationViewBase::selectCode (juce::String code)
{
    const auto row = code.isNotEmpty() ? quotes->findRowInList (code.toStdString()) : std::exchange (pendingRow, -1);
    if (row < 0 || row >= table.getRowCount())
        return;

    const juce::ScopedValueSetter<bool> quiet (reselecting, code.isNotEmpty());
    if (chosen.size() > 1 && chosen.contains (code))
        table.view->getListBox().setSelectedRows (rowsOf (chosen), juce::dontSendNotification);
    else
        table.selectRow (row, true);
    tableSelectionChanged (row, table.view.get());
}

juce::SparseSet<int> CQuotationViewBase::rowsOf (const juce::StringArray& codes) const
{
    std::set<std::string> wanted;
    for (auto& code : codes)
        wanted.insert (code.toStdString());

    juce::SparseSet<int> rows;
    for (int row = 0; row < quotes->listSize(); ++row)
        if (wanted.contains (quotes->codeInList (row)))
            rows.addRange ({ row, row + 1 });
    return rows;
}

void CQuotationViewBase::tableSelectionChanged (int row, CTableView*)
{
    if (row < 0)
        return;

    pendingRow = row;
    chosen.clearQuick();
    getCodes (chosen);
    juce::String code;
    getRowText (row, code);
    if (code.isNotEmpty() && (code != selectedCode || (linksEveryTime() && ! reselecting)))
    {
        selectedCode = code;                     // first: whoever is told may change the list
        link (row, code);
    }
    else
        selectedCode = code;
}

void CQuotationViewBase::link (int row, const juce::String& code)
{
    if (onSelectRow)
        onSelectRow (row, code, listSource);
    else
        postLinkageMessage (getComponentName(), code, listSource);
}

void CQuotationViewBase::clearSelection()
{
    selectedCode.clear();
    table.scrollToTop();
}

bool CQuotationViewBase::getRowText (int row, juce::String& out, int columnId)
{
    const auto code = row < table.getRowCount() ? quotes->codeInList (row) : std::string();   // chosen, then scrolled away
    if (code.empty())
        return false;

    const auto key = getColumnKey (columnId);
    if (key == "LingZhangGu")
    {
        auto* dyna = quotes->dynaOf (code);
        out = dyna == nullptr ? juce::String() : juce::String (dyna->leadingCode);
        return out.isNotEmpty();
    }
    if (key == "HangYe")
    {
        v1::stBlock industry;
        quotes->getIndustryBlock (code, industry);
        out = industry.blockCode;
        return out.isNotEmpty();
    }
    out = code;
    return true;
}

juce::String CQuotationViewBase::getSelectedCode() const
{
    const auto rows = table.getSelectedRows();
    return rows.isEmpty() ? juce::String() : juce::String (quotes->codeInList (rows[0]));
}

void CQuotationViewBase::getCodes (juce::StringArray& selected) const
{
    const auto rows = table.getSelectedRows();
    for (int i = 0; i < rows.size(); ++i)
        if (const auto code = quotes->codeInList (rows[i]); ! code.empty())
            selected.add (code);
}

//==============================================================================
// mouse and keys

void CQuotationViewBase::tableCellClicked (CTableView*, int row, int columnId, int item)
{
    juce::String code;
    if (onCellClick && getRowText (row, code))
        onCellClick (row, getColumnKey (columnId), item, code);
}

void CQuotationViewBase::tableCellDoubleClicked (CTableView*, int row, int columnId)
{
    juce::String code;
    if (getRowText (row, code, columnId)
        && ! (onCellDoubleClick && onCellDoubleClick (row, code, getColumnKey (columnId))))
        openCodeAt (code);
}

void CQuotationViewBase::tableReturnKeyPressed (CTableView*, int row)
{
    juce::String code;
    if (row >= 0 && getRowText (row, code))
        openCodeAt (code);
}

void CQuotationViewBase::tableCellHovered (CTableView*, int row, int columnId, juce::Rectangle<int> onScreen)
{
    if (! onCellHover)
        return;
    const auto cell = table.model->getCell (row, columnId - 1);
    onCellHover (cell == nullptr ? juce::String() : cell->text,
                 cell == nullptr ? juce::String() : getColumnKey (columnId), onScreen);
}

void CQuotationViewBase::tableHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra)
{
    if (onTableEvent)
        onTableEvent (type, state, extra);
}

bool CQuotationViewBase::keyPressed (const juce::KeyPress& key)
{
    using juce::KeyPress;
    if (key == KeyPress::escapeKey)
        return tabBar != nullptr && tabBar->goBack();
    if (key == KeyPress::F5Key)
    {
        const auto code = getSelectedCode();
        if (code.isNotEmpty())
            openStock (code);
        return ! table.getSelectedRows().isEmpty();
    }
    if (key == KeyPress::F10Key)
        return openCompanyInfo();
    if (key == KeyPress::insertKey)
    {
        addSelectedToGroup (defaultGroupName());
        return true;
    }
    if (key == KeyPress::deleteKey)
    {
        removeSelectedFromGroup (defaultGroupName());
        return true;
    }
    for (int own : { KeyPress::leftKey, KeyPress::rightKey, KeyPress::upKey, KeyPress::downKey, KeyPress::pageUpKey,
                     KeyPress::pageDownKey, KeyPress::returnKey })
        if (key.isKeyCode (own))
            return table.keyPressed (key);
    return BaseComponent::keyPressed (key);
}

void CQuotationViewBase::handleMessage (const juce::Message& message)
{
    BaseComponent::handleMessage (message);
    juce::var command;
    if (! getMessageData (command) || command["ComponentName"].toString() != getComponentName() || ! isVisible())
        return;

    switch (int (command["FunctionNo"]))
    {
        case 399: refreshRows (false); break;
        case 400: refresh (true); break;
        case 403:
            if (auto* codes = command["StockCode"].getArray())
                for (auto& code : *codes)
                    updateRowsOfCode (code.toString().toStdString());
            break;
        default: break;
    }
}

//==============================================================================

void CQuotationViewBase::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::tableRow));   // as below the last row
}

void CQuotationViewBase::resized()
{
    auto area = getLocalBounds();
    const auto takeStrip = [&area] (bool top, int height)
    { return top ? area.removeFromTop (height) : area.removeFromBottom (height); };

    if (tabBar != nullptr)
        tabBar->setBounds (takeStrip (tabBar->getPosition() == 1, tabBar->getTabHeight()));
    if (caption.isVisible())
    {
        caption.setBounds (takeStrip (captionPosition == 1, captionHeight));
        takeStrip (captionPosition == 1, captionGap);
    }
    if (warmPrompt != nullptr && warmPrompt->isVisible())
    {
        if (area.getHeight() - 35 < warmPrompt->getHeight())
            warmPrompt->setVisible (false);
        else
            warmPrompt->setBounds (area.removeFromBottom (warmPrompt->getHeight()));
    }

    table.setBounds (area);
    area.removeFromTop (table.view->getHeader().getHeight());
    emptyState.setBounds (area);
    loadingState.setBounds (area);
}
