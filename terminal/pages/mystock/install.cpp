#include "pages/mystock/install.h"

#include "frame/PageServices.h"
#include "pages/mystock/CMyStockTabBarComponent.h"
#include "pages/mystock/CStockSelect.h"
#include "pages/mystock/MyStockComponent.h"

void installMyStocks()
{
    auto& services = pageServices();
    services.panels["MyStockList"] = [] (auto& r) -> std::unique_ptr<BaseComponent>
    {
        if (r.wholeMyStockList)
            return std::make_unique<MyStockComponent> (r.name, r.title, r.pageState);
        return std::make_unique<MyStockComponentEx> (r.name, r.title, r.pageState);
    };
    services.makeMyStockTabBar = [] (TabBarListener* page) { return std::make_unique<CMyStockTabBarComponent> (page); };
    services.chooseStock = [] (const juce::String& title)
    {
        CStockSelect::Choice choice;
        std::vector<std::string> codes;
        CStockSelect::runModal (title, choice, codes);
        return choice.code;
    };
}
