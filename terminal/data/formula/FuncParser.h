#pragma once

// Compiles the text of one formula. Lives for one compile; the formula takes over what it made.

#include <string>
#include <vector>

#include "data/formula/ExpressionParser.h"

class FuncParser : public ExpressionParser
{
public:
    void attach (const CFormula&);
    int parse();                                     // 0 or the code of the first error
    void giveTo (CFormula&);                         // after an error: no code, the formula's parameters as they were

private:
    void statements (bool withinBlock);
    void statement();
    bool keywordStatement (int code);                // false: this word begins none
    bool startsStatement();
    bool assigns() const;
    bool assignsElement() const;
    int targetVariable();                            // the current name, made if it is new; -1: no variable
    void assignment (int slot, bool subscript);
    void unnamedOutput();
    void finishStatement (int slot, bool subscript);
    void forLoop();
    void whileLoop();
    void loopBody (size_t top, int exitJump, const FormulaInstruction* count);
    void readInputs();
    void inputs();
    FormulaParam readParameter (const FormulaToken& name);
    void referenceLines();
    void variables();
    double signedNumber();
    void finish();

    std::vector<std::vector<int>> breaks;            // for each open loop the jumps that leave it
    std::vector<float> refLines;
};
