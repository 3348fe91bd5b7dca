#pragma once

// The engine's entry point: derive, answer the runner's questions, get the results. Runs on the caller's thread.

#include <memory>
#include <string>

#include "data/formula/CFormulaRunner.h"

class CFormulaExecuter : public CFormulaRunner::Listener
{
public:
    CFormulaExecuter();
    ~CFormulaExecuter() override;

    // Called after a run without error; lines and drawings carry the names and styles of the formula.
    virtual bool onResults (const CFormula& formula, const std::string& code, const CResults& results) = 0;

    int execute (const CFormula* formula, const std::string& code, int period, int mode);    // always -1
    int getRunError() const                          { return runner->getRunError(); }       // of the last run; 0: none
    std::string getMissingFormula() const            { return runner->getMissingFormula(); }

protected:
    std::shared_ptr<CFormulaRunner> runner;
};
