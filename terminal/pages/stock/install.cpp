#include "pages/stock/install.h"

void installStockPage() {}
