// What the user does with the stocks of a list: open them, keep them in groups, look at their company.

#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "frame/PageServices.h"
#include "quotelist/CExportStock.h"
#include "settings/Constants.h"

namespace {

// The ids of the menu items. 0 is left out because the menu returns it when nothing was chosen.
// The ids of the groups count up from 100 for adding and from 200 for removing, so the first range
// has to end before 200.
enum Command
{
    companyInfo = 3,
    batchDialog,
    groupDialog,
    fourStocks,
    stockIncome,
    listOfStocks = 9,
    addToFirst = 100,
    removeFromFirst = 200
};
}

//==============================================================================
// opening

PageParams CQuotationViewBase::paramsOf (const juce::String& code) const
{
    PageParams params;
    params.code = code;
    params.sourceLinkage = listSource;
    quotes->copyAllCodesTo (params.stockList);
    // Rows whose code isn't known yet would otherwise be stocks without a code for the page that
    // opens.
    params.stockList.removeEmptyStrings();
    return params;
}

// Made anew from the selection at each call, except for extend, which is carried over. The pointer
// leads to a member, so the next call changes what an earlier caller still holds.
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

// Opens the stock together with the whole list, so that the page it opens knows the neighbours
// too. The usage event is recorded first.
void CQuotationViewBase::openStock (const juce::String& code)
{
    const auto name = juce::String::fromUTF8 (goodsInfoOf (code.toStdString()).name.c_str());
    callService ("usage events of stocks", pageServices().recordStockEvent, getSecondName(), code, name);
    openStockDetail (getComponentName(), paramsOf (code), {}, OpenSource { getSecondName() }, false);
}

void CQuotationViewBase::openStockWithPeriod (const juce::String& code, int period)
{
    juce::var extend (new juce::DynamicObject());
    // A negative period means none: extend is still an object, but without the property.
    if (period >= 0)
        extend.getDynamicObject()->setProperty ("Period", period);
    openStockDetailType1 (getComponentName(), paramsOf (code), extend);
}

// False if nothing is selected or the selection is an index. Unlike the other pages, this one gets
// the code alone, without the list.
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
// the menu

void CQuotationViewBase::tableCellRightClicked (CTableView*, int row, int)
{
    if ((behaviourFlags & menuOff) != 0)
        return;

    juce::String code;
    // The code is fetched before the menu opens. While it is open the market may move the rows,
    // and the command must still meet the stock that was clicked.
    getRowText (row, code);
    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    // The view may be gone by the time the menu closes.
    if (const auto chosen = showContextMenu (code); chosen != 0 && view != nullptr)
        handleMenuCommand (chosen, code);
}

int CQuotationViewBase::showContextMenu (const juce::String&)
{
    juce::PopupMenu menu;
    buildMenu (menu);
    // An empty menu isn't opened and counts as nothing chosen.
    return menu.getNumItems() == 0 ? 0 : menu.show();
}

void CQuotationViewBase::buildMenu (juce::PopupMenu& menu)
{
    juce::StringArray selected;
    getCodes (selected);
    // The groups of the last menu are dropped before the new ones are added; handleMenuCommand
    // asks groupMenu which group belongs to an id.
    groupMenu.clear();
    groupMenu.addTo (menu, L"加入自选", "Insert", addToFirst, selected, false);
    groupMenu.addTo (menu, L"删除自选", "Delete", removeFromFirst, selected, true);
    if (isMyStockList())
        menu.addItem (exportList, L"导出股票数据");
}

// True means that the id is known here, not that something was opened: companyInfo gives true for
// an index as well.
bool CQuotationViewBase::handleMenuCommand (int id, const juce::String& code)
{
    if (const auto group = groupMenu.groupOf (id); group.isNotEmpty())
    {
        // Only the range tells the two apart: 101 adds the selected stocks to its group, 201
        // removes them from its group.
        id < removeFromFirst ? addSelectedToGroup (group) : removeSelectedFromGroup (group);
        return true;
    }

    const auto params = paramsOf (code);
    switch (id)
    {
        case companyInfo:  openCompanyInfo(); return true;
        case batchDialog:  openBatchDialog(); return true;
        case groupDialog:  callService ("dialog of the stock groups", pageServices().runGroupDialog); return true;
        case fourStocks:   openMin4Page (getComponentName(), code, 0, listSource, params.stockList); return true;
        case stockIncome:  callService ("income of a stock", pageServices().showStockIncome, code); return true;
        case exportList:   showExportStockDialog (this, L"自选股导出"); return true;
        case listOfStocks: openStockDetailType5 (getComponentName(), params); return true;
        default:           return false;
    }
}

//==============================================================================
// the user's stock groups

void CQuotationViewBase::addSelectedToGroup (const juce::String& group)
{
    juce::StringArray codes;
    getCodes (codes);
    addStocksToGroup (getSecondName(), codes, group, myStockListener);
}

void CQuotationViewBase::removeSelectedFromGroup (const juce::String& group)
{
    juce::StringArray codes;
    getCodes (codes);
    if (group.isNotEmpty())
        my_stock_interface_mgr::getInstance()->removeStocks ({ codes.begin(), codes.end() }, group, myStockListener);
}

void CQuotationViewBase::openBatchDialog()
{
    Codes visible;
    // The dialog gets the codes of the visible window, not those of the whole list.
    quotes->copyVisibleCodes (visible);
    juce::StringArray codes;
    for (auto& code : visible)
        codes.add (code);

    juce::Array<int> selected;
    const auto rows = table.getSelectedRows();
    // Rows count from the start of the list, places from the start of the window. With a window of
    // 20 codes from row 40, row 41 becomes place 1, while 38 (-2) and 60 (20) fall outside and are
    // left out.
    for (int i = 0; i < rows.size(); ++i)
        if (const auto place = rows[i] - quotes->getWindowStart(); place >= 0 && place < codes.size())
            selected.add (place);

    const juce::Component::SafePointer<CQuotationViewBase> view (this);
    callService ("dialog for many stocks", pageServices().runBatchDialog, codes, selected, defaultGroupName());
    // The dialog may have outlived the view; only a living one is refreshed.
    if (view != nullptr)
        refreshRows (false);
}
