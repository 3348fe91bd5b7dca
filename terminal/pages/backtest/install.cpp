/*
 * Registers two factories with the page services, so that other pages can get the back-test detail
 * panel and view without knowing their classes.
 */
#include "pages/backtest/install.h"

#include "frame/PageServices.h"
#include "pages/backtest/CStrategyBacktestBase.h"
#include "pages/backtest/CStrategyBacktestView.h"

void installBacktests()
{
    auto& services = pageServices();
    services.panels["StrategyBacktestDetail"] = [] (auto& r) { return std::make_unique<CStrategyBacktestBase> (r.name, r.title); };
    services.makeBacktestView = [] (CreateStrategyData* strategy) { return std::make_unique<CStrategyBacktestView> (strategy); };
}
