#include "pages/mystock/install.h"

void installMyStocks() {}
