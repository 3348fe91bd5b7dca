/*
 * Fills one table for open positions, closed positions and trades. A change of tab rebuilds the
 * table, and the date bar where there is one, then requestData() asks for rows; the data answers
 * through onDataReady, and showRows() renews the figures in place or sets a new list. Cells find
 * their record by row number, so table and records must keep the same order, which the sort
 * handlers and showRows() see to.
 */
#include "pages/builder/mine/XGPositionList.h"

#include <algorithm>

#include "data/quotes/CQuotationTitleMgr.h"
#include "data/quotes/Numbers.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/XgStrategyRecord.h"
#include "mdlink/QuoteField.h"
#include "pages/builder/mine/CardStyle.h"
#include "widgets/dates/Dates.h"
#include "widgets/looks/Palette.h"

static constexpr int tabWidth = 110;
static constexpr std::uint32_t buyColour = 0xfff04848, sellColour = 0xff22a875, gainColour = 0xfff04848, lossColour = palette::blue;

enum Tab { positions, history, trades };
struct TabKind { const wchar_t* text; int tableType, sortField; ResultSlot::Id firstDay, lastDay; };
// Indexed by the tab's number, so the entries have to stay in the order of the enum and of the
// tabs. A kind without day slots belongs to the tab that has no date bar.
static constexpr TabKind tabKinds[] {                           // today's best first, then the newest first
    { L"当前持仓", 67, QuoteField::changeRatio, ResultSlot::none, ResultSlot::none },
    { L"历史持仓", 68, QuoteField::openedAt, ResultSlot::openedAt, ResultSlot::closedAt },
    { L"交易明细", 69, QuoteField::matchedAt, ResultSlot::matchedAt, ResultSlot::matchedAt } };

void SelectedTextZoomOutTab::resized()
{
    auto area = getLocalBounds();
    for (auto* tab : tabs)
        tab->setBounds (area.removeFromLeft (tabWidth));
}

XGPositionList::XGPositionList (XGStrategyDetailData& d) : data (d)
{
    tabs.setColour (colours::tabBar, juce::Colours::transparentBlack);
    tabs.setColour (colours::tabTextOn, mine::text);
    tabs.setFonts (makeYaHeiFont (20.0f), makeYaHeiFont (25.0f, juce::Font::bold));
    for (const auto& kind : tabKinds)
        tabs.addTab (kind.text);
    tabs.setCurrentTab (positions, false);
    addAndMakeVisible (tabs);
    configureForTab();
    data.onDataReady = [this] { showRows(); };
}

XGPositionList::~XGPositionList()
{
    // The data is the page's and may live on, so it must not keep a callback that points here.
    data.onDataReady = nullptr;
}

void XGPositionList::setStrategy (const XgStrategyRecord&)
{
    // The record is not read: the requests name no strategy, so the data has to know which one is
    // meant before this is called.
    requestData();
}

void XGPositionList::tabChanged (CTabBarComponent*, const juce::String&, int, const juce::String& text)
{
    if (text.isEmpty())
        return;
    configureForTab();
    requestData();
}

//==============================================================================
void XGPositionList::configureForTab()
{
    // With no current tab the index may be negative; it then counts as the first tab, as it does
    // in the default case of requestData().
    const auto tab = juce::jmax (0, tabs.getCurrentIndex());
    if (tab == positions)
        rangeBar.reset();
    else
        createRangeBar();

    // Rows of one tab have no place in the columns of another.
    table = std::make_unique<StockPoolComponent> (juce::String(), juce::String());
    table->setup (tabKinds[tab].tableType, tabKinds[tab].sortField);
    auto* view = table->getListView();
    view->setGround (mine::ground);
    view->onUserCell = [this] (int row, const juce::String& key, quote_data::stUserDefineItem& cell) { fillCell (row, key, cell); };
    // The row number comes counted from 1 here, while colourClosed() counts from 0.
    view->onCodeCell = [this] (int number, auto&, auto&, juce::Colour& colour) { return colourClosed (number - 1, colour); };
    // Sorting is done on the records, and the table takes over the order that results. If the
    // table sorted by itself, row 3 would show the name of one stock and the figures of another.
    view->ownerSortHandler = [this] (int fieldId, bool largestFirst, CQuotationViewBase::Codes& order)
    {
        data.sortRecords (fieldId, largestFirst);
        order = data.getCodes();
    };
    // The opposite direction: the table has sorted by a field of its own, and the records follow.
    view->sortedCodesHandler = [this] (const CQuotationViewBase::Codes& order) { data.reorderByCodes (order); };
    addAndMakeVisible (*table);
    table->sendLookAndFeelChange();                             // the page's own: lists read their colours once
    resized();
}

void XGPositionList::createRangeBar()
{
    // A new bar for each change to one of these tabs, so days chosen for closed positions do not
    // carry over to the trades.
    rangeBar = std::make_unique<CDoubleDateBar> (true);
    rangeBar->setBackgroundColour (juce::Colours::black);
    rangeBar->setFont (makeYaHeiFont (16.0f));
    const auto latest = TradeCalendar_Mgr::getInstance()->getLatestTradeDay();
    const auto end = latest > 0 ? dateOfSeconds (latest) : today();
    // A month up to the latest trading day, or up to today if the calendar has none: 15 May gives
    // 15 April to 15 May.
    rangeBar->setRange (end - boost::gregorian::months (1), end);
    rangeBar->getDateTexts (shown.first, shown.last);
    asked = { shown.first, {} };                                // the page may stay open until there are trades of tomorrow
    rangeBar->onRangeChanged = [this]
    {
        // Only an end that the user moved becomes a limit of the request. Say 15 February with an
        // open end was asked for and the bar has shrunk to 5 to 20 March: moving the last day to
        // 10 March asks for 15 February to 10 March, not from 5 March.
        const auto before = shown;
        rangeBar->getDateTexts (shown.first, shown.last);
        if (shown.first != before.first)
            asked.first = shown.first;
        if (shown.last != before.last)
            asked.last = shown.last;
        requestData();
    };
    addAndMakeVisible (*rangeBar);
}

void XGPositionList::requestData()
{
    table->clear();
    switch (tabs.getCurrentIndex())
    {
        case history:   return data.requestPositionHistory (asked.first, asked.last);
        case trades:    return data.requestTradeDetail (asked.first, asked.last);
        default:        return data.requestPosition();
    }
}

void XGPositionList::showRows()
{
    auto& list = *table->getListView();
    auto& quotes = *list.getQuotationData();
    CQuotationViewBase::Codes listed;
    quotes.copyAllCodes (listed);
    const auto codes = data.getCodes();
    // The same codes in any order, repeats counted, mean that the rows can stay. The records first
    // take the table's order, are then sorted by its current field, and hand the result back. An
    // empty table goes on to the next case, where a known but empty list is set like any other,
    // and an unknown one shows the failure.
    if (! listed.empty() && std::is_permutation (codes.begin(), codes.end(), listed.begin(), listed.end()))
    {
        data.reorderByCodes (listed);                               // only their figures have changed
        data.sortRecords (quotes.sortField, quotes.descending);
        quotes.setOrder (data.getCodes());
        list.refresh (true);
    }
    else if (data.areStocksKnown())
    {
        table->setStockList (codes);
        updateRange();
    }
    else
        table->showFailure (L"加载失败，请稍后重试");
}

// The range that is shown shrinks to the days that there is something of.
void XGPositionList::updateRange()
{
    if (rangeBar == nullptr)
        return;
    const auto& kind = tabKinds[juce::jmax (0, tabs.getCurrentIndex())];
    juce::String from, to;
    for (const auto& row : data.getRows())
    {
        // The first ten characters are the day. They are compared as text, which gives the order
        // of time as long as the year comes first: 2024-03-05 is below 2024-03-20.
        const auto first = row->extra.text (kind.firstDay).substring (0, 10), last = row->extra.text (kind.lastDay).substring (0, 10);
        from = from.isEmpty() ? first : juce::jmin (from, first);
        to = juce::jmax (to, last);
    }
    rangeBar->setDates (from, to);
    // Read back so that the next change by the user is compared with what the bar shows now;
    // otherwise both ends could look moved.
    rangeBar->getDateTexts (shown.first, shown.last);
}

//==============================================================================
void XGPositionList::fillCell (int row, const juce::String& key, quote_data::stUserDefineItem& cell) const
{
    // Looks up the record by row and the slot by column key. An unknown row, an unknown column or
    // an empty text leaves the cell untouched. The last case turns a share into a percentage: 0.25
    // becomes 25.
    const auto rows = data.getRows();
    if (! juce::isPositiveAndBelow (row, int (rows.size())))
        return;

    const auto& stock = *rows[size_t (row)];
    const auto* column = CQuotationTitleMgr::getInstance()->columnOf (key);
    const auto text = column == nullptr ? juce::String() : stock.extra.text (column->value.source.slot);
    if (text.isEmpty())
        return;

    cell.texts = { key.endsWith ("ShiJian") ? text.upToFirstOccurrenceOf (" ", false, false) : text };      // days are enough
    if (key == "CaoZuo")
    {
        // Above 0 is a sale; 0 or text that is no number counts as a purchase.
        const bool sold = text.getIntValue() > 0;
        cell.texts = { sold ? L"卖出" : L"买入" };
        cell.colour = sold ? sellColour : buyColour;
    }
    else if (key == "YingKuiBiLi%")
    {
        const auto* quote = table->getListView()->getQuotationData()->dynaOf (stock.dyna.code);
        const auto cost = readAmountText (stock.extra.text (ResultSlot::cost));
        // For open positions the gain follows the live price: a cost of 10 and a price of 11 give
        // (11 / 10 - 1) * 100 = 10. Without a price or a cost, and in the other tabs, the figure
        // of the record stays.
        if (tabs.getCurrentIndex() == positions && quote != nullptr && quote->lastPrice > 0 && cost > 0)
            cell.texts[0] = formatDecimals ((quote->lastPrice / cost - 1) * 100, 2);        // the price beside it goes on
        cell.colour = riseFallColour (readAmountText (cell.texts[0]));
    }
    else if (key == "CangWeiZhanBi%")
        cell.texts = { formatDecimals (readAmountText (text) * 100, 0) };
}

// A closed position is red or blue as a whole.
bool XGPositionList::colourClosed (int row, juce::Colour& colour) const
{
    const auto rows = data.getRows();
    if (tabs.getCurrentIndex() != history || ! juce::isPositiveAndBelow (row, int (rows.size())))
        return false;
    // The tiny margin keeps rounding residue from counting as a gain. A profit of exactly 0 gets
    // the colour of a loss.
    colour = juce::Colour (readAmountText (rows[size_t (row)]->extra.text (ResultSlot::profit)) > 1e-9 ? gainColour : lossColour);
    return true;
}

void XGPositionList::paint (juce::Graphics& g)
{
    g.setColour (mine::ground);
    // 41 is the tab strip's 24 plus the gap of 17 from resized(), so the ground starts there with
    // or without the date bar.
    g.fillRect (getLocalBounds().withTrimmedTop (41));
}

void XGPositionList::resized()
{
    auto area = getLocalBounds();
    tabs.setBounds (area.removeFromTop (24).withTrimmedLeft (-13));     // its first text stands below the other cards' titles
    if (rangeBar != nullptr)
    {
        area.removeFromTop (30);
        rangeBar->setBounds (area.removeFromTop (35).reduced (20, 0).removeFromLeft (220));
    }
    area.removeFromTop (17);
    if (table != nullptr)
        table->setBounds (area.reduced (20, 20));
}
