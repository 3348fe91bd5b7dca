#include "pages/backtest/install.h"

void installBacktests() {}
