/*
 * Prepares compiled code for running. link reads the literals as numbers, finds the function
 * behind each opcode that needs one and checks the indexes, giving up at the first unsound step.
 * Only then does findRepeats run, because it relies on the functions table having one entry for
 * each instruction. It leaves a table that says, by instruction, where a value is to be kept and
 * where a kept one can be taken instead.
 */
#include "data/formula/FormulaProgram.h"

#include <algorithm>
#include <charconv>
#include <string_view>
#include <unordered_map>

#include "data/formula/InnerFunctions.h"
#include "data/formula/Instructions.h"
#include "data/formula/Operators.h"

// Follows the stack through the code. A call whose arguments are nothing but numbers, parameters, bars and such calls
// gives the same values wherever it stands, and each time round a loop.
void FormulaProgram::findRepeats()
{
    using namespace formula_instructions;
    constexpr int most = 64;                         // each kept value takes room for the whole run
    constexpr size_t longest = 64;                   // instructions; longer ones hardly come twice

    // start is the first instruction that had a part in making the value.
    struct Value { size_t start; bool fixed; };
    std::vector<Value> stack;
    struct Call { size_t start, end; };
    std::unordered_map<std::string_view, std::vector<Call>> calls;
    // A jump to itself or backwards makes a loop, and then a call that is written once is worth
    // keeping too.
    const bool loops = std::any_of (code.begin(), code.end(), [this] (const FormulaInstruction& step)
                                    { return step.opcode == jump && step.operand <= &step - code.data(); });

    // Replaces the top values by one that begins where the deepest of them began and is fixed only
    // if all were. Arguments pushed at 0 and 1 and a function at 2 give one value starting at 0.
    // With too few values the stack can't be followed, so tracking starts afresh.
    const auto combine = [&stack] (size_t count, size_t at, bool fixed)
    {
        if (stack.size() < count)
            return stack.clear();
        const size_t start = count > 0 ? stack[stack.size() - count].start : at;
        for (; count > 0; --count)
        {
            fixed = fixed && stack.back().fixed;
            stack.pop_back();
        }
        stack.push_back ({ start, fixed });
    };
    for (size_t i = 0; i < code.size(); ++i)
    {
        const int opcode = code[i].opcode;
        if (const auto* function = functions[i])
        {
            const auto count = size_t (function->getArgumentCount());
            combine (count, i, function->result == 's' || function->result == 'a' || function->result == 'i');
            // A call without arguments is not kept by itself, but can be part of a longer one.
            if (count > 0 && ! stack.empty() && stack.back().fixed)
            {
                const size_t start = stack.back().start;
                // The key is the raw bytes of the instructions, so equal code means an equal call.
                // It points into code, which must not change while calls is in use.
                if (i - start < longest)
                    calls[{ reinterpret_cast<const char*> (&code[start]), (i + 1 - start) * sizeof (FormulaInstruction) }].push_back ({ start, i });
            }
        }
        else if (formula_operators::isOperator (opcode))
            combine (2, i, true);
        else if (opcode == pushNumber || opcode == pushExact || opcode == pushParameter)
            stack.push_back ({ i, true });
        else if (opcode == pushText || (opcode == loadVariable && code[i].flagA() == 0))
            stack.push_back ({ i, false });
        else
            stack.clear();                           // the end of a statement, or something of its own
    }

    repeats.clear();
    kept = 0;
    for (const auto& [text, places] : calls)
    {
        if ((places.size() < 2 && ! loops) || kept == most)
            continue;
        repeats.resize (code.size());
        for (const auto& place : places)
        {
            repeats[place.end].keep = kept;
            auto& first = repeats[place.start];
            // Nested calls can begin at the same instruction. If the inner one spans 0 to 1 and
            // the outer 0 to 3, the outer wins, whichever comes first, and end becomes 4.
            if (first.recall < 0 || first.end <= int (place.end))        // the longest that begins here
            {
                first.recall = kept;
                first.end = int (place.end) + 1;
            }
        }
        ++kept;
    }
}

// Code also comes from files, so every index is looked at once, here, and never again while it runs.
bool FormulaProgram::link()
{
    using namespace formula_instructions;

    numbers.clear();
    for (const auto& text : literals)
    {
        // from_chars leaves this 0 when the text is no number. Such literals still get an entry,
        // so that both lists share their indexes.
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
                // A target just behind the last instruction is allowed. Negative ones are refused
                // before the cast would make them huge.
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

    findRepeats();
    // formula_output::collect follows the line of an output without looking whether there is one.
    return std::all_of (outputs.begin(), outputs.end(), [] (const FormulaResult& one) { return one.line != nullptr; });
}
