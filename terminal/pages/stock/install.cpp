/*
 * Fills the program's service table with factories, so that panels of the stock page are built
 * when they are asked for, not here. A panel is looked up by a string key and made from a request;
 * the caller owns what it gets. Two slots outside the panel map make the warm prompt and the
 * secondary bar.
 */
#include "pages/stock/install.h"

#include "frame/PageServices.h"
#include "pages/stock/CFenBiDetail.h"
#include "pages/stock/CFenJiaDetail.h"
#include "pages/stock/CWarmPrompt.h"
#include "pages/stock/SecondaryCom.h"
#include "pages/stock/SingleVarietyInformation.h"
#include "pages/stock/Stock_Detail.h"

// Suits panels that take just the request's name; those that take the title too have lambdas of
// their own below.
template <class Panel>
static std::unique_ptr<BaseComponent> makePanel (const PanelRequest& request)    { return std::make_unique<Panel> (request.name); }

void installStockPage()
{
    auto& services = pageServices();
    auto& panels = services.panels;
    panels["StockDetail"] = [] (auto& r) { return std::make_unique<Stock_Detail> (r.name, r.title); };
    panels["SingleStockInfo"] = [] (auto& r) { return std::make_unique<SingleVarietyInformation> (r.name, r.title); };
    panels["PanKouList"] = makePanel<CStockInfoFive>;
    panels["CommodityInfo"] = makePanel<CStockInfoDetail>;
    panels["TimeDetailLite"] = makePanel<CFenBi>;
    panels["TimeDetail"] = makePanel<CFenBiDetail>;
    panels["PriceDetailLite"] = makePanel<CFenJia>;
    panels["PriceDetail"] = makePanel<CFenJiaDetail>;

    services.makeWarmPrompt = [] { return std::make_unique<CWarmPrompt>(); };
    services.makeSecondaryBar = [] { return std::make_unique<SecondaryCom>(); };
}
