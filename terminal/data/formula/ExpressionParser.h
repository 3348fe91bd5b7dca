#pragma once

// Compiles expressions: each operation emits code that leaves one value on the stack, and gives the type of that value.

#include "data/formula/CParser.h"

class ExpressionParser : public CParser
{
protected:
    int expression();

private:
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
    int referenceArguments();
};
