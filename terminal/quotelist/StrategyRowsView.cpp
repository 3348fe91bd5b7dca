#include "quotelist/StrategyRowsView.h"

StrategyRowsView::StrategyRowsView (const juce::String& name, int tableType) : CQuotationViewWithResult (name, {})
{
    hideTagFilter();
    setTableType (tableType);
    table.view->setFrozenColumnCount (0);
    setBehaviourFlags (menuOff);
    showStates = false;                                                 // whoever has no strategies needs another word than "no data"
}

void StrategyRowsView::setRows (const Codes& ids)
{
    const auto chosen = getSelectedCode();
    const auto top = table.getFirstRow();
    setStockList (ids);

    if (std::find (ids.begin(), ids.end(), chosen.toStdString()) != ids.end())
        selectCode (chosen);

    table.scrollToRow (top);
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
            return false;

    return CQuotationViewWithResult::keyPressed (key);
}
