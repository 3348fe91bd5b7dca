#include "data/formula/CFormulaExecuter.h"

CFormulaExecuter::CFormulaExecuter()
    : runner (std::make_shared<CFormulaRunner>())
{
    runner->setListener (this);
}

CFormulaExecuter::~CFormulaExecuter() = default;

int CFormulaExecuter::execute (const CFormula* formula, const std::string& code, int period, int mode)
{
    if (formula != nullptr && ! code.empty())
    {
        runner->setInput (code, period, mode);
        if (runner->run (*formula) == 0)
            onResults (*formula, code, runner->getResults());
    }
    return -1;
}
