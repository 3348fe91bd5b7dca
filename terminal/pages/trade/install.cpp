/*
 * Enters functions that build the trading pages into the shared page services; no page exists
 * until one of them is called.
 */
#include "pages/trade/install.h"

#include "frame/PageServices.h"
#include "pages/trade/CMarketingCom.h"
#include "pages/trade/COperateMatchSearch.h"
#include "pages/trade/CPositionCom.h"
#include "pages/trade/CTodayCommissPage.h"
#include "pages/trade/PositionStockComponent.h"

void installTradePages()
{
    // It must be a reference: entries made in a copy would be lost.
    auto& services = pageServices();
    services.panels["StockTrade"] = [] (auto& r) { return std::make_unique<CMarketingCom> (r.name, r.title); };
    services.panels["PositionStockList"] = [] (auto& r) { return std::make_unique<PositionStockComponent> (r.name); };

    services.makeTodayOrders = [] { return std::make_unique<CTodayCommissPage> (true, true); };
    services.makeTodayMatches = [] { return std::make_unique<COperateMatchSearch> (true); };
    services.makePositions = [] { return std::make_unique<CPositionCom> (true); };

    // The function is stored here, not called.
    services.releases["CTradeFactory"] = CTradeFactory::releaseInstance;
}
