#pragma once

// Compiles the text of one formula. Lives for one compile; the formula takes over what it made.

#include <string>
#include <unordered_map>
#include <vector>

#include "data/formula/CFormula.h"
#include "data/formula/FormulaTokens.h"
#include "data/formula/Keywords.h"

struct InnerFuncEntry;

class FuncParser
{
public:
    void attach (const CFormula&);
    int parse();                                     // 0 or the code of the first error
    void giveTo (CFormula&);                         // after an error: no code, the formula's parameters as they were

    int getErrorLine() const                         { return errorLine; }       // from 0
    int getErrorColumn() const                       { return errorColumn; }

private:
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

    [[noreturn]] void fail (int error);
    [[noreturn]] void failAt (int error, int line, int column);
    const FormulaToken& token() const                { return tokens[at]; }
    const FormulaToken& peek (size_t ahead = 1) const { return tokens[std::min (at + ahead, tokens.size() - 1)]; }
    void next();
    bool is (int symbol) const                       { return token().kind == FormulaToken::symbol && token().code == symbol; }
    bool isKeyword (int code);
    void expect (int symbol, int error);
    Meaning meaningOf (const FormulaToken&);
    int addVariable (const std::string& name);
    int targetVariable();                            // the current name, made if it is new

    void emit (FormulaInstruction);
    int emitJump (int opcode);
    void setTarget (int jump, size_t target);

    void statements (bool withinBlock);
    void statement();
    bool startsStatement();
    void assignment (int slot, bool subscript);
    void unnamedOutput();
    void finishStatement (int slot, bool subscript);
    void forLoop();
    void whileLoop();
    void loopBody (size_t top, int exitJump, const FormulaInstruction* count);
    void readInputs();
    void inputs();
    void referenceLines();
    void variables();
    double signedNumber();

    int expression();                                // each gives the type of its value
    int disjunction();
    int conjunction();
    int relation();
    int sum();
    int product();
    int primary();
    int negated (int type);
    int combine (int opcode, int left, int right, bool texts);
    int nameOperand();
    int variableOperand (int slot);
    int call (const InnerFuncEntry&);
    int resultOf (const InnerFuncEntry&, const std::vector<int>& types);
    int overlayField (int code);
    int quotedReference();
    int literal (const std::string&);
    void number (double value, const std::string& digits);
    void finish();

    std::vector<FormulaToken> tokens;
    size_t at = 0;
    int depth = 0;
    int kind = 0, flags = 0;
    std::string ownName;
    int error = 0, errorLine = 0, errorColumn = 0;

    std::vector<FormulaParam> params;
    std::vector<CVariableTable> table;               // parameters first
    std::unordered_map<std::string, int> variableSlots;
    std::unordered_map<std::string, int> literalIndexes;
    std::vector<std::vector<int>> breaks;            // for each open loop the jumps that leave it
    CFormula::Compiled made;
    std::vector<float> refLines;
    bool hasRefLines = false;
};
