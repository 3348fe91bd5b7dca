#include "pages/trade/install.h"

void installTradePages() {}
