#pragma once

// A formula as the runner needs it: compiled, with its parameter values. Never changed once made, so that any number
// of runs on any thread can share it; a changed formula makes a new one under a new revision.

#include <cstdint>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "data/formula/CResults.h"

// One step of the compiled code. The operand is a float, a jump target, or an index with two flags.
struct FormulaInstruction
{
    std::int32_t opcode = 0;
    std::int32_t operand = 0;

    static FormulaInstruction number (std::int32_t opcode, float value)
    {
        FormulaInstruction made { opcode, 0 };
        std::memcpy (&made.operand, &value, sizeof (value));
        return made;
    }
    static FormulaInstruction indexed (std::int32_t opcode, int index, int flagA = 0, int flagB = 0)
    {
        return { opcode, std::int32_t (std::uint32_t (index & 0xffff) | std::uint32_t (flagA & 0xff) << 16
                                       | std::uint32_t (flagB & 0xff) << 24) };
    }

    float value() const   { float number; std::memcpy (&number, &operand, sizeof (number)); return number; }
    int index() const     { return operand & 0xffff; }
    int byte (int i) const { return int (std::uint32_t (operand) >> (8 * i)) & 0xff; }
    int flagA() const     { return byte (2); }
    int flagB() const     { return byte (3); }
};
static_assert (sizeof (FormulaInstruction) == 8);

// "NAME.LINE", "SH600000$CLOSE" or "LIBRARY@FUNCTION" within a formula.
struct FormulaReference { std::string name, line; };

struct InnerFuncEntry;

// "STD(C,20)" written twice is calculated once: its value is kept, and where it comes again, `end` is behind it.
struct FormulaRepeat { std::int32_t keep = -1, recall = -1, end = 0; };

struct FormulaProgram
{
    bool link();                                     // fills the last four; false: code that no compiler made
    std::uint64_t revision = 0;                      // no two programs of a process share one
    std::string name, description;
    int kind = 0;
    bool dailyOnly = false;

    std::vector<FormulaInstruction> code;
    std::vector<std::string> literals;
    std::vector<FormulaReference> references;
    std::vector<double> parameters;
    std::vector<std::int32_t> variables;             // index of the output line, or 0x10000 and more
    CResults outputs;                                // names and styles; no values

    std::vector<const InnerFuncEntry*> functions;    // by instruction, null where it is none
    std::vector<double> numbers;                     // the literals read as numbers
    std::vector<FormulaRepeat> repeats;              // by instruction; empty where nothing comes again
    int kept = 0;                                    // number of values that are

private:
    void findRepeats();
};
