#pragma once
#include "data/formula/CFormula.h"
class FuncParser
{
public:
    void attach (const CFormula&) {}
    int parse() { return 2; }
    void giveTo (CFormula&) {}
    int getErrorLine() const { return 0; }
    int getErrorColumn() const { return 0; }
};
