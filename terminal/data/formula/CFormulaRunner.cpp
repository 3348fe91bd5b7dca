#include "data/formula/CFormulaRunner.h"

#include "data/formula/FormulaMachine.h"

struct CFormulaRunner::State : FormulaMachine
{
    std::shared_ptr<const FormulaProgram> lastProgram;
};

CFormulaRunner::CFormulaRunner()
    : state (std::make_unique<State>())
{
}

CFormulaRunner::~CFormulaRunner() = default;

std::shared_ptr<const FormulaBars> CFormulaRunner::Listener::getBars (const std::string& code, int period, int mode)
{
    std::vector<v1::HisQuote> bars;
    std::vector<v1::FundFlow> moneyFlow;
    const int count = getKLines (code, period, mode, bars, moneyFlow);
    return count > 0 ? std::make_shared<const FormulaBars> (bars, moneyFlow) : count == stillComing ? FormulaBars::stillComing() : nullptr;
}

void CFormulaRunner::setListener (Listener* listener)                          { state->listener = listener; }
void CFormulaRunner::setInput (const std::string& code, int period, int mode)   { state->setInput (code, period, mode); }
void CFormulaRunner::setBars (std::shared_ptr<const FormulaBars> bars)          { state->setBars (std::move (bars)); }

void CFormulaRunner::setTimeLimit (double seconds)                              { state->timeLimit = seconds; }

int CFormulaRunner::run (const CFormula& formula)
{
    if (state->lastProgram == nullptr || state->lastProgram->revision != formula.getRevision())
        state->lastProgram = formula.getProgram();
    return state->run (state->lastProgram);
}

int CFormulaRunner::run (const std::shared_ptr<const FormulaProgram>& program)
{
    return state->run (program);
}

const CResults& CFormulaRunner::getResults() const     { return state->results; }
int CFormulaRunner::getRunError() const                { return state->error; }
std::string CFormulaRunner::getMissingFormula() const  { return state->missing; }
int CFormulaRunner::getBarCount() const                { return state->bars; }
