#include "pages/builder/install.h"

#include "pages/builder/mine/install.h"

void installStrategyBuilder()
{
    installMyStrategies();
}
