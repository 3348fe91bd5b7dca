/*
 * Shows strategies as rows of a quotation list, with ids in the place of stock codes. The owner
 * hands over rows and reports new figures; the view keeps selection, scroll position and order,
 * and narrows some columns when space is short.
 */
#include "quotelist/StrategyRowsView.h"

StrategyRowsView::StrategyRowsView (const juce::String& name, int tableType) : CQuotationViewWithResult (name, {})
{
    // Set before setTableType, which reads the sort field as it flags the columns.
    quotes->sortField = QuoteField::none;                               // the market would put the rows into an order of its own
    hideTagFilter();
    setTableType (tableType);
    table.view->setFrozenColumnCount (0);
    setBehaviourFlags (menuOff);
    showStates = false;                                                 // whoever has no strategies needs another word than "no data"
}

void StrategyRowsView::setRows (const Codes& ids)
{
    const auto chosen = getSelectedCode();
    // Read before the list is replaced, to scroll back afterwards.
    const auto top = table.getFirstRow();

    if (std::find (ids.begin(), ids.end(), chosen.toStdString()) != ids.end())
    {
        // If the chosen row is gone, the callback stays in place.
        const auto tell = std::exchange (onSelectRow, [] (auto&&...) {});       // nothing was chosen anew
        setStockList (ids);
        selectCode (chosen);
        onSelectRow = tell;
    }
    else
        setStockList (ids);

    table.scrollToRow (top);
}

void StrategyRowsView::figuresChanged()
{
    // Same field and direction, but the figures behind them are new.
    sortBy (quotes->sortField, quotes->descending);
    refreshRows (false);
}

void StrategyRowsView::openStock (const juce::String& id)
{
    if (onOpenRow)
        onOpenRow (id);
}

bool StrategyRowsView::keyPressed (const juce::KeyPress& key)
{
    for (int ofStocks : { juce::KeyPress::F10Key, juce::KeyPress::insertKey, juce::KeyPress::deleteKey })
        if (key.isKeyCode (ofStocks))
            return true;                                                // else the program would take a stock that nobody has chosen

    return CQuotationViewWithResult::keyPressed (key);
}

void StrategyRowsView::resized()
{
    CQuotationViewWithResult::resized();

    if (const bool narrow = getWidth() < widthOfAll; getWidth() > 0 && narrow != isNarrow)
    {
        // Set first, because setTableType runs applyColumnFlags, which reads it.
        isNarrow = narrow;
        setTableType (getTableType());
        refreshRows (false);
    }
}

void StrategyRowsView::applyColumnFlags (std::vector<QuoteColumnView>& shown)
{
    CQuotationViewWithResult::applyColumnFlags (shown);
    widthOfAll = 15;                                                    // of the scroll bar

    for (auto& column : shown)
    {
        // Full widths are summed even while narrow, so the limit stays put: columns of 100 and 200
        // give 315, and a width of 300 is narrow.
        widthOfAll += juce::jmax (column.width, column.minimumWidth);

        if (const auto narrow = narrowWidths.find (column.key); isNarrow && narrow != narrowWidths.end())
            column.width = narrow->second;
    }
}
