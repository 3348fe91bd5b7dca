#include "pages/lists/StockListComponent.h"

#include "data/quotes/CodeLists.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Commands.h"
#include "mdlink/instruments.h"
#include "quotelist/BlockSearchComponent.h"
#include "widgets/dialogs/CallOutHelper.h"

namespace {

struct SectorTab { const char* id; int sectorType; };
const SectorTab sectorTabs[] { { "hangye", 1 }, { "gainian", 2 }, { "diyu", 3 } };

bool changesWithItsTabs (int tableType)          { return tableType == 27 || tableType == 2; }

}

void StockListComponent::setPageProperties (const juce::var& entry)
{
    CQuotationViewBase::setPageProperties (entry);
    setTableType (getTableType());
    reloadListSource();
    if (tabBar == nullptr)
        return;
    tabBar->reselects = true;                    // a sector's tab opens its chooser again
    shownTab = tabBar->getCurrentIndex();
}

void StockListComponent::handleMessage (const juce::Message& message)
{
    CQuotationViewBase::handleMessage (message);
    juce::var command;
    if (! getMessageData (command))
        return;
    if (int (command["FunctionNo"]) == commands::stockChosen)
        showIndexBlock (command["Code"].toString());
    else if (int (command["FunctionNo"]) == commands::showIndexMembers)
        showIndexBlock (command["BlockPath"].toString());
}

void StockListComponent::showIndexBlock (const juce::String& code)
{
    if (! goodsInfoOf (code.toStdString()).isIndex())
        return;

    // An index or sector that stands in this list was chosen here: its members belong into another one.
    v1::stBlock shown, members;
    v1::QNdata_GetBlockInfo (getBlockId(), shown);
    v1::QNdata_GetBlockInfo (code.toStdString(), members);
    if (std::find (shown.stocks.begin(), shown.stocks.end(), code.toStdString()) == shown.stocks.end()
        && members.blockId != getBlockId())
        setListSource (members.blockId, {}, 0);
}

void StockListComponent::tabChanged (CTabBarComponent*, const juce::String& id, int index, const juce::String&)
{
    if (id.isEmpty() || ! changesWithItsTabs (getTableType()))
        return;

    for (auto& tab : sectorTabs)
        if (id == tab.id)
            return showBlockChooser (index, tab.sectorType);

    shownTab = index;
    if (tabBar != nullptr)
        tabBar->refreshTabTexts();
    setListSource (valueOfMarketCode (id).toStdString(), {}, 0);
}

void StockListComponent::showBlockChooser (int tab, int sectorType)
{
    if (tabBar == nullptr)
        return;

    std::vector<v1::stBlock> sectors;
    v1::QNdata_GetBlockInfoWithType (sectorType, sectors);
    auto* button = tabBar->getTabButton (tab);
    auto chooser = std::make_unique<BlockSearchComponent> (sectors, button == nullptr ? juce::String()
                                                                                      : button->getButtonText());
    chooser->setSize (664, 480);
    const juce::Component::SafePointer<StockListComponent> view (this);
    chooser->onPicked = [view, tab] (juce::String name, juce::String code)
    {
        CallOutHelper::getInstance()->dismiss();
        if (view != nullptr)
            view->onBlockPicked (tab, name, code);
    };
    chooser->onClosed = [view]                   // perhaps without a choice: the list still shows what it did
    {
        if (view != nullptr)
            view->tabBar->setCurrentTab (view->shownTab, false);
    };
    CallOutHelper::getInstance()->show (
        chooser.release(),
        (button == nullptr ? static_cast<juce::Component*> (tabBar.get()) : button)->getScreenBounds(),
        tabBar->getPosition() == 1 ? CFixDockCallOutBox::belowLeft : CFixDockCallOutBox::aboveLeft);
}

void StockListComponent::onBlockPicked (int tab, const juce::String& name, const juce::String& code)
{
    if (name.isEmpty() || code.isEmpty())
        return;
    if (tabBar != nullptr)
    {
        tabBar->refreshTabTexts();
        tabBar->setCurrentTab (tab, false);
        tabBar->renameCurrentTab (name);
    }
    shownTab = tab;
    setListSource (code.toStdString(), {}, 0);
}
