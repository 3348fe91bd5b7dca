#include "pages/builder/install.h"

void installStrategyBuilder() {}
