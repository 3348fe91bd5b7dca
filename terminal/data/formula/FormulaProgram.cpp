#include "data/formula/FormulaProgram.h"

#include <algorithm>
#include <charconv>

#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

// Code also comes from files, so every index is looked at once, here, and never again while it runs.
bool FormulaProgram::link()
{
    using namespace formula_instructions;

    numbers.clear();
    for (const auto& text : literals)
    {
        double value = 0;
        std::from_chars (text.data(), text.data() + text.size(), value);
        numbers.push_back (value);
    }

    functions.assign (code.size(), nullptr);
    const size_t slots = parameters.size() + variables.size();
    for (size_t i = 0; i < code.size(); ++i)
    {
        const auto& step = code[i];
        const auto index = size_t (step.index());
        bool sound = true;
        switch (step.opcode)
        {
            case pushNumber:
            case pushPercent:
            case endRun:
            case overlayField:
                break;
            case pushParameter:
                sound = index < parameters.size();
                break;
            case loadVariable:
            case storeVariable:
            case countUp:
            case countDown:
            case declare:
            case fillDeclared:
                sound = index < slots;
                break;
            case pushText:
            case pushExact:
                sound = index < literals.size();
                break;
            case reference:
                sound = size_t (step.byte (0)) < references.size();
                break;
            case jump:
            case jumpIfFalse:
                sound = step.operand >= 0 && size_t (step.operand) <= code.size();
                break;
            default:
                if (formula_operators::isOperator (step.opcode) || isMark (step.opcode))
                    break;
                functions[i] = CInnerFuncInfo::findById (step.opcode);
                sound = functions[i] != nullptr && functions[i]->code != nullptr;
        }
        if (! sound)
            return false;
    }

    return std::all_of (outputs.begin(), outputs.end(), [] (const FormulaResult& one) { return one.line != nullptr; });
}
