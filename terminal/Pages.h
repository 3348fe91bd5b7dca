/*
 * Gathers the install functions of the page folders behind one call, which runs them one after
 * another in the order written. A new folder needs both its include and its call here.
 */
#pragma once

// The page folders that the program is made of.

#include "pages/backtest/install.h"
#include "pages/builder/install.h"
#include "pages/drawing/install.h"
#include "pages/formula/install.h"
#include "pages/kchart/install.h"
#include "pages/lists/install.h"
#include "pages/login/install.h"
#include "pages/message/install.h"
#include "pages/minute/install.h"
#include "pages/mystock/install.h"
#include "pages/network/install.h"
#include "pages/settings/install.h"
#include "pages/stock/install.h"
#include "pages/strategy/install.h"
#include "pages/trade/install.h"
#include "pages/web/install.h"

// Inline, so that several sources may include this header. It keeps no note of having run: a
// second call installs again.
inline void installPages()
{
    installLists();
    installKChart();
    installDrawing();
    installMinuteChart();
    installStockPage();
    installFormulaPages();
    installMyStocks();
    installTradePages();
    installLogin();
    installStrategyPages();
    installStrategyBuilder();
    installBacktests();
    installWebPages();
    installMessagePages();
    installSettings();
    installNetworkPages();
}
