/*
 * Stops the old stream before the figures are cleared, so that a derived class can follow the new
 * code afterwards.
 */
#include "data/quotes/CStockInfoDataBase.h"

#include "mdlink/instruments.h"

void CStockInfoDataBase::setStockCode (const std::string& code, bool)
{
    if (code.empty()) return;
    stock.stop();
    clearQuote();
    timeToClear = false;
    objInfo = {};
    v1::QNdata_GetGoodsinfo (objInfo, code, 0);
}

void CStockInfoDataBase::setBlockCode (const std::string&)
{
    block.stop();
    clearBlockQuote();
}
