#pragma once

// Runs a formula over bars that CK_HistoryDataMgr holds. Lives for one run; message thread.

#include "data/formula/CFormulaExecuter.h"
#include "data/kline/KBars.h"

class Formula_HistoryData final : public CFormulaExecuter
{
public:
    Formula_HistoryData (const KBars&, const std::string& code, int period, int exRight);

    CResults runFormula (const std::string& name);              // an unknown formula gives nothing

private:
    std::shared_ptr<const FormulaBars> getBars (const std::string& code, int period, int mode) override;
    int getKLines (const std::string&, int, int, std::vector<v1::HisQuote>&, std::vector<v1::FundFlow>&) override { return 0; }
    void getFinance (const std::string& wanted, stFinance_t&) override;
    bool onResults (const CFormula&, const std::string&, const CResults&) override;

    const KBars& bars;
    const std::string code;
    const int period, exRight;
    CResults results;
};
