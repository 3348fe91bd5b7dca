#include "data/formula/CFormulaMgr.h"
#include "data/formula/CFormulaRunner.h"
#include "data/formula/FormulaErrors.h"
class FormulaReader {}; class FormulaWriter {};
bool CFormula::load (FormulaReader&) { return false; }
void CFormula::save (FormulaWriter&) const {}
bool CIndicator::load (FormulaReader&) { return false; }
void CIndicator::save (FormulaWriter&) const {}
bool CTrader::load (FormulaReader&) { return false; }
void CTrader::save (FormulaWriter&) const {}
bool CFormulaMgr::loadAll (const std::string&) { return false; }
bool CFormulaMgr::saveCustomFormulas() { return false; }
bool CFormulaMgr::saveParameterFile() { return false; }
bool CFormulaMgr::saveCommonFormulas() { return false; }
struct CFormulaRunner::State { CResults results; };
CFormulaRunner::CFormulaRunner() : state (new State) {}
CFormulaRunner::~CFormulaRunner() = default;
std::shared_ptr<const FormulaBars> CFormulaRunner::Listener::getBars (const std::string&, int, int) { return {}; }
void CFormulaRunner::setListener (Listener*) {}
void CFormulaRunner::setInput (const std::string&, int, int) {}
void CFormulaRunner::setBars (std::shared_ptr<const FormulaBars>) {}
int CFormulaRunner::run (const CFormula&) { return 108; }
int CFormulaRunner::run (std::shared_ptr<const FormulaProgram>) { return 108; }
const CResults& CFormulaRunner::getResults() const { return state->results; }
int CFormulaRunner::getResultCount() const { return 0; }
int CFormulaRunner::getRunError() const { return 108; }
int CFormulaRunner::getBarCount() const { return 0; }
