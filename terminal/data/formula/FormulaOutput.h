#pragma once

#include <memory>
#include <vector>

#include "data/formula/FormulaCall.h"
#include "data/formula/FormulaProgram.h"

// What a run hands out, made from its variables and drawings.
namespace formula_output {

// Lines and drawings that nobody else holds are filled again, so that a repeated run allocates nothing.
void collect (const FormulaProgram&, const std::vector<FormulaSlot>&, const std::vector<std::shared_ptr<FormulaDraw>>& drawings,
              int bars, CResults& results);

}
