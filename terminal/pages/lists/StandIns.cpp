#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/GoodsInfo.h"
#include "frame/PageServices.h"
#include "mdlink/instruments.h"
#include "pages/lists/CRelationBlockComponent.h"
#include "pages/lists/StockListComponent.h"
#include "pages/lists/install.h"

namespace {

// Stands in for the user's own list: all A shares, with the export that his list offers.
struct AllShares final : StockListComponent
{
    using StockListComponent::StockListComponent;

    int showContextMenu (const juce::String&) override
    {
        juce::PopupMenu menu;
        buildMenu (menu);
        menu.addItem (exportList, L"导出股票数据");
        return menu.show();
    }
};

// Stands in for the charts of a stock: its sectors, or the stocks of an index, and a note that the user has looked at it.
struct StockWithoutCharts final : CRelationBlockComponent
{
    using CRelationBlockComponent::CRelationBlockComponent;

    void handleMessage (const juce::Message& message) override
    {
        CRelationBlockComponent::handleMessage (message);
        const auto code = getCurrentCode().toStdString();
        const auto& info = goodsInfoOf (code);
        if (info.isIndex())
        {
            v1::stBlock block;
            v1::QNdata_GetBlockInfo (code, block);
            stockView.setListSource (block.blockId, {}, 0);
        }
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
    }
};

}

void installStandIns()
{
    auto& services = pageServices();
    services.panels.try_emplace ("MyStockList", [] (auto& r) { return std::make_unique<AllShares> (r.name, r.title, r.pageState); });
    services.panels.try_emplace ("StockDetail", [] (auto& r) { return std::make_unique<StockWithoutCharts> (r.name, r.title); });

    if (services.makeMyStockTabBar == nullptr)
        services.makeMyStockTabBar = [] (TabBarListener* page)
        {
            return std::make_unique<CTabBarComponent> (page, std::vector<TabItem> { { "recent", L"最近浏览" }, { "mystock", L"沪深A股" } });
        };
}
