/*
 * Registers under "CreateStrategy" a factory that makes a new page per call, then runs
 * installMyStrategies.
 */
#include "pages/builder/install.h"

#include "frame/PageServices.h"
#include "pages/builder/CreateStrategyHome.h"
#include "pages/builder/mine/install.h"

void installStrategyBuilder()
{
    pageServices().panels["CreateStrategy"] = [] (auto& r) { return std::make_unique<CreateStrategyHome> (r.name, r.title, r.pageState); };
    installMyStrategies();
}
