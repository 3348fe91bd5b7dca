/*
 * Copies the first record published for a company into the flat list of values that formulas read
 * by position.
 */
#include "data/kline/FinanceFigures.h"

#include "mdlink/instruments.h"

void readFinanceFigures (const std::string& code, stFinance_t& out)
{
    const auto records = v1::QNdata_getFin ({ code });
    if (records.empty() || records.front() == nullptr)
        return;
    const auto& r = *records.front();
    out.code = r.code;
    // The position is the meaning here: an entry moved or inserted changes what each later index
    // yields.
    out.values = { r.eps, r.navPerShare, r.reservePerShare, r.totalShares, r.roe, r.peRatio, r.pbRatio, r.currentAssets, r.fixedAssets,
                   r.totalLiabilities, r.longTermLiabilities, r.currentLiabilities, r.debtRatio, r.netProfitGrowth, r.grossMargin,
                   r.MgrCashPerShare(), r.TotalAssets(), r.MainIncome(), r.MainIncomeProfit(), r.jlr(), r.jlrl(), r.yysrzzl(),
                   r.glsyl(), r.ltbl(), r.gdzs() };
}
