#include "quotelist/CQuotationViewBase.h"

#include "data/quotes/CodeLists.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/CBuryPopupMenu.h"
#include "frame/Commands.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "mdlink/instruments.h"
#include "settings/Constants.h"
#include "sys/gui/Presses.h"
#include "widgets/dialogs/CQNMessageBox.h"
#include "widgets/looks/Colours.h"

static constexpr int columnFlags = 0x73, captionGap = 1, loadingDelay = 150;

static int loadingStyle()                        // its text must show on the rows' own ground
{
    const auto ground = juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::tableRow);
    return ground.getPerceivedBrightness() > 0.5f ? 1 : 0;
}

CQuotationViewBase::CQuotationViewBase (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state)), table (this, columnFlags),
      rows (*quotes, table, [this] (auto& code, auto& key, int row) { return createCell (code, key, row); },
            [this] { visibleRangeChanged(); }),
      groups (*this, [this] (auto...) { refreshRows (false); }), loadingState (loadingStyle(), -1)
{
    setOpaque (true);
    quotes->setListener (this);
    addAndMakeVisible (table);
    addChildComponent (caption);
    addChildComponent (loadingState);
    addChildComponent (emptyState);
    setEmptyText();
    emptyState.setInterceptsMouseClicks (false, false);
    cells.readColours (*this);
}

CQuotationViewBase::~CQuotationViewBase()
{
    quotes->setListener (nullptr);
}

void CQuotationViewBase::setGround (juce::Colour colour)
{
    setColour (colours::tableRow, colour);
    table.view->setColour (colours::tableRow, colour);
}

void CQuotationViewBase::lookAndFeelChanged()
{
    cells.readColours (*this);
    refreshRows (false);
}

//==============================================================================
// the page

void CQuotationViewBase::setPageProperties (const juce::var& entry)
{
    BaseComponent::setPageProperties (entry);
    if (warmPrompt != nullptr)
        warmPrompt->setVisible (false);

    if (const auto text = entry["labelText"].toString(); text.isNotEmpty())
    {
        caption.setText (text == "empty" ? juce::String() : text);
        caption.setVisible (true);
        captionPosition = entry.getProperty ("labelTextPosition", 1);
        captionHeight = entry.getProperty ("labelTextHeight", 20);
    }

    const auto block = entry["defaultBlock"].toString(), blockId = valueOfMarketCode (block);
    listSource = (blockId.isEmpty() ? block : blockId).toStdString();
    if (entry["labelWithBlock"])                 // one page ranks many markets
    {
        v1::stBlock ranked;
        v1::QNdata_GetBlockInfo (listSource, ranked);
        caption.setText (juce::String (ranked.blockName) + " " + caption.getText());
    }
    quotes->sortField = entry.getProperty ("sortTitleId", int (QuoteField::changeRatio));
    quotes->descending = ! bool (entry.getProperty ("asc", false));
    selectsFirstRow = entry.getProperty ("defaultRowSelection", true);   // of several lists on a page, one leads it
    selection.pendingRow = selectsFirstRow ? 0 : -1;
    table.view->setFrozenColumnCount (entry.getProperty ("columnIdStartScroll", 3));
    columns.tableType = entry.getProperty ("QuotationViewType", 0);
    if (auto* keys = entry["unvisibleColumnIds"].getArray())
        for (auto& key : *keys)
            columns.hidden.insert (key.toString());

    if (tabBar != nullptr && ! listSource.empty())
        if (const auto tab = tabBar->indexOfItem (marketCodeOfValue (listSource)); tab < tabBar->getNumTabs())
            tabBar->setCurrentTab (tab, false);          // the list is loaded all the same; no chooser opens by itself

    openedWith = block;
    const auto pageState = callback ? callback() : juce::var();
    for (auto& state : { pageState, pageState["panels"][juce::Identifier (getComponentName())] })
        if (state["list"] == getComponentName() && state["openedWith"] == openedWith)
            readLeftState (state);
}

//==============================================================================
// the way back

juce::var CQuotationViewBase::getArchiveData()
{
    auto* state = new juce::DynamicObject();
    state->setProperty ("list", getComponentName());
    state->setProperty ("openedWith", openedWith);
    state->setProperty ("source", juce::String (listSource));
    state->setProperty ("sortField", quotes->sortField);
    state->setProperty ("descending", quotes->descending);
    state->setProperty ("row", table.getFirstRow());
    state->setProperty ("column", table.view->getColumnScrollBar().getCurrentRangeStart());
    state->setProperty ("selected", selection.all());
    if (tabBar != nullptr)
    {
        state->setProperty ("tab", tabBar->getCurrentIndex());
        state->setProperty ("tabText", tabBar->getCurrentTabName());
    }
    return state;
}

void CQuotationViewBase::readLeftState (const juce::var& state)
{
    leftState = state;
    listSource = state["source"].toString().toStdString();
    quotes->sortField = state["sortField"];
    quotes->descending = state["descending"];
    if (const auto tab = int (state["tab"]); tabBar != nullptr && tab >= 0 && tab < tabBar->getNumTabs())
    {
        tabBar->setCurrentTab (tab, false);
        tabBar->renameCurrentTab (state["tabText"].toString());          // a sector's tab carries the name of its sector
    }
}

void CQuotationViewBase::reloadListSource()
{
    if (! wasLeftBefore())
        return setListSource (listSource, {}, selectsFirstRow ? 0 : -1);

    // What the page shows comes from the list that leads it; the others only look as they did.
    const auto first = chooseLeftStocks();
    setListSource (listSource, isMainModule() ? juce::String() : first, -1);
    returnToLeftPlace();
}

juce::String CQuotationViewBase::chooseLeftStocks()
{
    juce::StringArray codes;
    if (auto* selected = leftState["selected"].getArray())
        for (auto& code : *selected)
            codes.add (code.toString());
    selection.choose (codes);
    return codes[0];
}

void CQuotationViewBase::returnToLeftPlace()
{
    if (! wasLeftBefore() || table.getHeight() < 2 * table.view->getListBox().getRowHeight())
        return;                                  // the page is laid out later
    const auto state = std::exchange (leftState, {});
    table.scrollToRow (state["row"]);
    table.view->getColumnScrollBar().setCurrentRangeStart (state["column"]);
}

//==============================================================================
// the list

void CQuotationViewBase::tabChanged (CTabBarComponent*, const juce::String& id, int, const juce::String&)
{
    if (id.isNotEmpty())
        setListSource (valueOfMarketCode (id).toStdString(), {}, 0);
}

void CQuotationViewBase::setListSource (std::string source, juce::String codeToSelect, int rowToSelect)
{
    if (const auto block = valueOfMarketCode (source); block.isNotEmpty())
        source = block.toStdString();
    table.model->clearRows();
    quotes->setCodes ({}, false);                // nothing of the old list shows in the new one
    if (source.empty())
        return setRowCount (0);

    listSource = source;
    selection.code = codeToSelect;
    selection.pendingRow = rowToSelect;
    setRowCount (getBlockStockCount (source));
    if (! table.scrollToTop())
        table.view->listWasScrolled();
}

void CQuotationViewBase::setCodes (const Codes& codes)
{
    quotes->setCodes (codes, false);
    setRowCount (int (codes.size()));
    selection.pendingRow = 0;
    selection.code.clear();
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

void CQuotationViewBase::rowsChanged()
{
    if (! listSource.empty() && quotes->sourceCode == listSource)
        setRowCount (quotes->listSize());        // a list that stays open over night has new stocks in the morning
    refresh (true);
}

void CQuotationViewBase::refresh (bool reselect)
{
    showRowCountState (table.getRowCount());
    refreshRows (true);
    if (reselect)
        selectCode (selection.code);
}

void CQuotationViewBase::updateRowsOfCode (const std::string& code)
{
    for (int row : quotes->findRows (code))
        rows.build (row);
}

void CQuotationViewBase::financialsChanged (const Codes& codes)
{
    for (auto& code : codes)
        updateRowsOfCode (code);
}

void CQuotationViewBase::setDisplayState (int state)
{
    if (state == loading)
        loadingState.startLoading();
    else
        loadingState.stopLoading();
    emptyState.setVisible (state == nothingThere);
}

void CQuotationViewBase::showRowCountState (int count)
{
    if (! showStates)
        return;
    setDisplayState (count == 0 ? nothingThere : rowsShown);
    if (count > 0 && quotes->rowCount() == 0)
        loadingState.startLoading (loadingDelay);            // a quick answer needs no picture
}

//==============================================================================
// the rows on screen

void CQuotationViewBase::tableVisibleRowsChanged (CTableView*, int first, int end)
{
    if (first >= end || end <= 0)
        return;
    rows.showRange (first, end);
    updateBottomPrompt();
}

void CQuotationViewBase::visibleRangeChanged()
{
    if (quotes->sourceCode == listSource)
        return rows.follow();

    quotes->sourceCode = listSource;
    quotes->requestRows (rows.getFirst(), rows.getCount(), true);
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

    const auto count = table.getRowCount();
    const auto covered = warmPrompt->getHeight() / std::max (1, table.view->getListBox().getRowHeight());
    const auto wanted = count > 0 && (warmPrompt->isVisible() ? rows.getEnd() >= count - covered - 1 : rows.getEnd() == count);
    if (wanted == warmPrompt->isVisible())
        return;

    warmPrompt->setVisible (wanted);
    resized();
    if (wanted)
        table.scrollToBottom();
}

std::shared_ptr<CCellBase> CQuotationViewBase::createCell (const std::string& code, const juce::String& key, int rowNumber)
{
    cells.marksMyStocks = ! isMyStockList();
    return cells.make (code, key, rowNumber);
}

QuoteCell CQuotationViewBase::describeCell (const std::string& code, const juce::String& key, int rowNumber)
{
    cells.marksMyStocks = ! isMyStockList();
    return cells.describe (code, key, rowNumber);
}

//==============================================================================
// columns and sorting

void CQuotationViewBase::setTableType (int type)
{
    columns.tableType = type;
    applyColumnSet (columns.ofType(), false);
}

void CQuotationViewBase::applyColumnSet (std::vector<QuoteColumnView> set, bool refreshAfterwards)
{
    columns.leaveOutHidden (set);
    applyColumnFlags (set);
    columns.show (set);
    if (refreshAfterwards)
        refreshRows (false);
}

bool CQuotationViewBase::onUserChanged()
{
    applyColumnSet (columns.ofType(), true);
    return BaseComponent::onUserChanged();
}

void CQuotationViewBase::applyColumnFlags (std::vector<QuoteColumnView>& set)
{
    columns.markSorted (set, onTagColumn);
}

void CQuotationViewBase::hideTagFilter()
{
    columns.suppressedFlags = juce::TableHeaderComponent::draggable;
}

void CQuotationViewBase::tableColumnDragStateChanged (juce::TableHeaderComponent* header, int columnId)
{
    if (columnId == 0)                           // else still on its way
        columns.keepDraggedOrder (*header);
}

void CQuotationViewBase::tableRestoreDefaultClicked()
{
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    const auto answer = showMessageBox (L"恢复默认", L"确定要恢复默认列表么？", CQNMessageBox::ok | CQNMessageBox::cancel, 300);
    if (answer == 1 && view != nullptr)
        applyColumnSet (columns.restoreDefault(), true);
}

void CQuotationViewBase::tableHeaderImageClicked (const juce::String& key)
{
    juce::PopupMenu filters;
    int id = 0;
    for (auto* text : { L"全部", L"领跑", L"启动", L"跟随" })
        filters.addItem (++id, text);
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    const auto filter = filters.show();
    if (view != nullptr)
        tagFilterChanged (filter, key, true);
}

bool CQuotationViewBase::tagFilterChanged (int item, const juce::String& key, bool flag)
{
    return onTagFilter && onTagFilter (item, key, flag);
}

void CQuotationViewBase::tableHeaderToggleChanged (const juce::String& type, bool state, const juce::String& extra)
{
    if (onTableEvent)
        onTableEvent (type, state, extra);
}

void CQuotationViewBase::tableSortOrderChanged (CTableView*, int columnId, bool forwards)
{
    selection.code.clear();
    selection.pendingRow = std::min (selection.pendingRow, 0);
    table.scrollToTop();
    requestSort (columnId, forwards);
}

void CQuotationViewBase::requestSort (int columnId, bool largestFirst)
{
    quotes->sortBy (getColumnId (columnId), largestFirst);
}

void CQuotationViewBase::sortLoadedRows (int columnId, bool largestFirst)
{
    selection.code.clear();
    table.scrollToTop();
    quotes->sortWindow (getColumnId (columnId), largestFirst);
}

//==============================================================================
// the selection

void CQuotationViewBase::selectCode (juce::String code)
{
    const juce::ScopedValueSetter<bool> quiet (reselecting, code.isNotEmpty());
    if (const auto row = selection.restore (code); row >= 0)
        tableSelectionChanged (row, table.view.get());
}

void CQuotationViewBase::tableSelectionChanged (int row, CTableView*)
{
    if (row < 0)
        return;

    juce::String code;
    getRowText (row, code);
    if (! selection.take (row, code, linksEveryTime() && ! reselecting))
        return;
    if (onSelectRow)
        onSelectRow (row, code, listSource);
    else
        postLinkageMessage (getComponentName(), code, listSource);
}

void CQuotationViewBase::clearSelection()
{
    selection.code.clear();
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

//==============================================================================
// opening a stock

PageParams CQuotationViewBase::paramsOf (const juce::String& code) const
{
    PageParams params;
    params.code = code;
    params.sourceLinkage = listSource;
    quotes->copyAllCodesTo (params.stockList);
    params.stockList.removeEmptyStrings();
    return params;
}

PageParams* CQuotationViewBase::getPageParams()
{
    const auto extend = pageParams.extend;
    pageParams = paramsOf (getSelectedCode());
    pageParams.extend = extend;
    return &pageParams;
}

void CQuotationViewBase::openCodeAt (const juce::String& code)
{
    juce::StringArray codes;
    if (onBeforeOpen)
        onBeforeOpen (codes);
    openStock (code);
}

void CQuotationViewBase::openStock (const juce::String& code)
{
    const auto name = juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str());
    callService ("usage events of stocks", pageServices().recordStockEvent, getSecondName(), code, name);
    openStockDetail (getComponentName(), paramsOf (code), {}, OpenSource { getSecondName() }, false);
}

void CQuotationViewBase::openStockWithPeriod (const juce::String& code, int period)
{
    juce::var extend (new juce::DynamicObject());
    if (period >= 0)
        extend.getDynamicObject()->setProperty ("Period", period);
    openStockDetailType1 (getComponentName(), paramsOf (code), extend);
}

bool CQuotationViewBase::openCompanyInfo()
{
    const auto code = getSelectedCode();
    if (code.isEmpty() || goodsInfoOf (code.toStdString()).isIndex())
        return false;

    PageParams params;
    params.code = code;
    openStockDetailType2 (getComponentName(), params);
    return true;
}

//==============================================================================
// the user's stock groups

void CQuotationViewBase::addSelectedToGroup (const juce::String& group)
{
    groups.add (getSecondName(), selection.all(), group);
}

void CQuotationViewBase::removeSelectedFromGroup (const juce::String& group)
{
    sys::gui::endPress();                        // a key that is held would remove the next one
    if (selection.isInSight())
        groups.remove (selection.all(), group);
    else
        selection.bringIntoSight();              // a live order may have carried it away: nobody deletes what he does not see
}

void CQuotationViewBase::openBatchDialog()
{
    Codes visible;
    quotes->copyVisibleCodes (visible);
    juce::StringArray codes;
    for (auto& code : visible)
        codes.add (code);

    juce::Array<int> selected;
    const auto selectedRows = table.getSelectedRows();
    for (int i = 0; i < selectedRows.size(); ++i)
        if (const auto place = selectedRows[i] - quotes->getWindowStart(); place >= 0 && place < codes.size())
            selected.add (place);

    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    callService ("dialog for many stocks", pageServices().runBatchDialog, codes, selected, defaultGroupName());
    if (view != nullptr)
        refreshRows (false);
}

//==============================================================================
// mouse, keys and messages

void CQuotationViewBase::tableCellClicked (CTableView*, int row, int columnId, int item)
{
    clickedBefore = std::exchange (clicked, {});
    getRowText (row, clicked, columnId);
    juce::String code;
    if (onCellClick && getRowText (row, code))
        onCellClick (row, getColumnKey (columnId), item, code);
}

void CQuotationViewBase::tableCellDoubleClicked (CTableView*, int row, int columnId)
{
    const auto code = clickedBefore.isNotEmpty() ? clickedBefore : clicked;
    if (code != clicked)
        selectCode (code);
    if (code.isNotEmpty() && ! (onCellDoubleClick && onCellDoubleClick (row, code, getColumnKey (columnId))))
        openCodeAt (code);
}

void CQuotationViewBase::tableCellRightClicked (CTableView*, int row, int)
{
    if ((behaviourFlags & menuOff) != 0)
        return;

    juce::String code;
    getRowText (row, code);
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    if (const auto chosen = showContextMenu (code); chosen != 0 && view != nullptr)
        handleMenuCommand (chosen, code);
}

int CQuotationViewBase::showContextMenu (const juce::String&)
{
    CBuryPopupMenu items (CBuryPopupMenu::ownerTextOf (*this, getSourceTitle()));
    buildMenu (items);
    return items.getNumItems() == 0 ? 0 : items.show();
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

bool CQuotationViewBase::keyPressed (const juce::KeyPress& key)
{
    using juce::KeyPress;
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
                     KeyPress::pageDownKey, KeyPress::homeKey, KeyPress::endKey, KeyPress::returnKey })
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
        case commands::repaintRows: refreshRows (false); break;
        case commands::refreshList: refresh (true); break;
        case commands::repaintStocks:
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

    if (tabBar != nullptr && tabBar->isVisible())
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
    returnToLeftPlace();
}
