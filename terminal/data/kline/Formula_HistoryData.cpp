/*
 * Lends one series to one executer run: the overrides answer what the run asks for, and whatever
 * onResults has stored when execute returns is what runFormula gives back.
 */
#include "data/kline/Formula_HistoryData.h"

#include "data/formula/CFormulaMgr.h"
#include "data/kline/FinanceFigures.h"

Formula_HistoryData::Formula_HistoryData (const KBars& b, const std::string& c, int p, int e)
    : bars (b), code (c), period (p), exRight (e) {}

CResults Formula_HistoryData::runFormula (const std::string& name)
{
    if (const auto formula = CFormulaMgr::getInstance()->findFormula (name))
        execute (formula.get(), code, period, exRight);
    // A plain return would copy a member, hence the move; after an unknown name it is still empty.
    return std::move (results);
}

std::shared_ptr<const FormulaBars> Formula_HistoryData::getBars (const std::string& wanted, int p, int mode)
{
    // Only this one series is at hand, so any other stock, period or adjustment gets null.
    return wanted == code && p == period && mode == exRight ? bars.share() : nullptr;
}

void Formula_HistoryData::getFinance (const std::string& wanted, stFinance_t& out)
{
    readFinanceFigures (wanted.empty() ? code : wanted, out);
}

bool Formula_HistoryData::onResults (const CFormula&, const std::string&, const CResults& found)
{
    results = found;
    return true;
}
