/*
 * Fills the context menu of a list and carries out the item that the user picks. Items for stock
 * groups get their ids when the menu is built, so build must come before run; the remaining items
 * have fixed ids. Some of those are handled here without being added here.
 */
#include "quotelist/ListMenu.h"

#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "quotelist/CExportStock.h"

// First ids of the two sub-menus. run tells adding from removing by comparing with the second: 101
// adds, 201 removes.
enum GroupItem { addToFirst = 100, removeFromFirst = 200 };

void ListMenu::build (juce::PopupMenu& menu)
{
    juce::StringArray selected;
    list.getCodes (selected);
    // Names from the last menu must go, or an old id could still lead to a group.
    groups.clear();
    groups.addTo (menu, L"加入自选", "Insert", addToFirst, selected, false);
    groups.addTo (menu, L"删除自选", "Delete", removeFromFirst, selected, true);
    if (list.isMyStockList())
        menu.addItem (CQuotationViewBase::exportList, L"导出股票数据");
}

bool ListMenu::run (int item, const juce::String& code)
{
    // Group items come first, as their ids are not in the switch.
    if (const auto group = groups.groupOf (item); group.isNotEmpty())
    {
        item < removeFromFirst ? list.addSelectedToGroup (group) : list.removeSelectedFromGroup (group);
        return true;
    }

    const auto name = list.getComponentName();
    const auto params = list.paramsOf (code);
    switch (item)
    {
        case companyInfo:  list.openCompanyInfo(); return true;
        case batchDialog:  list.openBatchDialog(); return true;
        case groupDialog:  callService ("dialog of the stock groups", pageServices().runGroupDialog); return true;
        case fourStocks:   openMin4Page (name, code, 0, params.sourceLinkage, params.stockList); return true;
        case stockIncome:  callService ("income of a stock", pageServices().showStockIncome, code); return true;
        case listOfStocks: openStockDetailType5 (name, params); return true;
        case CQuotationViewBase::exportList: showExportStockDialog (&list, L"自选股导出"); return true;
        default:           return false;
    }
}
