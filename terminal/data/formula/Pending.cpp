/*
 * Gives the load and save methods of formulas, indicators, traders and their manager bodies that
 * read and write nothing; those with a bool result return false.
 */
#include "data/formula/CFormulaMgr.h"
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
