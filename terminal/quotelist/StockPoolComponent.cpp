/*
 * Wraps a quotation list for pages that supply the codes themselves, and switches it between
 * loading, filled and failed.
 */
#include "quotelist/StockPoolComponent.h"

StockPoolComponent::StockPoolComponent (const juce::String& name, const juce::String& second, PageState state)
    : BaseComponent (name, second, std::move (state)), list (name, {})
{
    ComponentRouter::getInstance()->registerComponent (name, this);      // not the list, which carries the same name
    addAndMakeVisible (list);
    // the title of a report opens no stock
    list.onCellDoubleClick = [] (int, auto&, auto& key) { return key == "YanBaoBiaoTi"; };
}

void StockPoolComponent::setup (int tableType, int sortFieldId)
{
    // The order matters: the flags are applied while setTableType builds the columns, and
    // setSortColumn looks for its field among the columns built.
    list.hideTagFilter();
    list.setTableType (tableType);
    list.setSortColumn (sortFieldId, true);
    list.setDisplayState (CQuotationViewBase::nothingThere);
}

void StockPoolComponent::clear()
{
    list.setStockList ({});
    list.setEmptyText();
    // Set after the list is emptied, so that the wait for new codes doesn't read as an empty
    // result.
    list.setDisplayState (CQuotationViewBase::loading);
}

void StockPoolComponent::showFailure (const juce::String& reason)
{
    list.setStockList ({});
    list.setEmptyText (reason);
}

void StockPoolComponent::paint (juce::Graphics& g)
{
    g.fillAll (findColour (int (0xa0000002)));
}
