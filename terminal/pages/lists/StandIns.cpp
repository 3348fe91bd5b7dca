#include "frame/PageServices.h"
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

}

void installStandIns()
{
    auto& services = pageServices();
    services.panels.try_emplace ("MyStockList", [] (auto& r) { return std::make_unique<AllShares> (r.name, r.title, r.pageState); });

    if (services.makeMyStockTabBar == nullptr)
        services.makeMyStockTabBar = [] (TabBarListener* page)
        {
            return std::make_unique<CTabBarComponent> (page, std::vector<TabItem> { { "recent", L"最近浏览" }, { "mystock", L"沪深A股" } });
        };
}
