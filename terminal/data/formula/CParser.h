#pragma once

// What every part of the compiler stands on: the words of the text, what names mean, the code made so far, the one error.

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "data/formula/CFormula.h"
#include "data/formula/FormulaCall.h"
#include "data/formula/FormulaTokens.h"
#include "data/formula/Keywords.h"

struct InnerFuncEntry;

namespace compile_errors {
enum : int
{
    noOutput = 2, syntax = 3, noSemicolon = 4, bracket = 6, quote = 8, tooManyParameters = 11, badAttribute = 13, wrongType = 15,
    wrongArguments = 17, reserved = 19, undefined = 22, defined = 23, badPeriod = 27, unknownFormula = 29, badDefault = 31,
    badStep = 32,
    oneOutputOnly = 34, noFunctionName = 35, signalsOnly = 38, noField = 39, drawingElsewhere = 41, textOutput = 42,
    tooManyTexts = 43, tooManyOutputs = 45, tooManyNumbers = 46, elementNumber = 48, noSubscript = 49, noSeriesVariable = 50,
    itself = 51, unknownLine = 52
};
}

namespace compile_types {
enum : int
{
    noneType = FormulaValue::none, numberType = FormulaValue::number, seriesType = FormulaValue::series,
    textType = FormulaValue::text, percentType = FormulaValue::percent
};
}

class CParser
{
public:
    int getErrorLine() const                         { return errorLine; }       // from 0
    int getErrorColumn() const                       { return errorColumn; }

protected:
    struct Stop {};                                  // thrown at the first error

    // What a name means, in the order in which meanings win.
    struct Meaning
    {
        enum Kind { function, keyword, parameter, variable, unknown };
        Kind kind = unknown;
        const InnerFuncEntry* entry = nullptr;
        formula_keywords::Word word;
        int slot = -1;
    };

    // One level of brackets or blocks, until the end of the scope.
    struct Level
    {
        explicit Level (CParser&);
        ~Level();
        CParser& parser;
    };

    [[noreturn]] void fail (int error);              // at the current word
    [[noreturn]] void failAt (int error, int line, int column);

    const FormulaToken& token() const                { return tokens[at]; }
    const FormulaToken& peek (size_t ahead = 1) const { return tokens[std::min (at + ahead, tokens.size() - 1)]; }
    void next();
    bool is (int symbol) const                       { return token().kind == FormulaToken::symbol && token().code == symbol; }
    bool isKeyword (int code);
    void expect (int symbol, int error);
    Meaning meaningOf (const FormulaToken&);
    int addVariable (const std::string& name);

    void emit (FormulaInstruction);
    int emitJump (int opcode);
    void setTarget (int jump, size_t target);
    void emitNumber (double value, const std::string& digits);
    int literal (const std::string&);                // its index

    std::vector<FormulaToken> tokens;
    size_t at = 0;
    int kind = 0, flags = 0;
    std::string ownName;
    std::vector<FormulaParam> params;
    std::vector<CVariableTable> table;               // parameters first
    CFormula::Compiled made;
    int error = 0;

private:
    int depth = 0, errorLine = 0, errorColumn = 0;
    std::unordered_map<std::string, int> variableSlots, literalIndexes;
};
