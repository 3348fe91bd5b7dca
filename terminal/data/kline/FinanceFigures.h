#pragma once

// What FINANCE tells of a company: its latest published figures, in the order of that function. Any thread.

#include "data/formula/CFormulaData.h"

void readFinanceFigures (const std::string& code, stFinance_t& out);       // none published: out stays as it is
