#pragma once

// The operators of the language over two values. The left one becomes the result.

#include <cstdint>

#include "data/formula/FormulaCall.h"

namespace formula_operators {

enum Code : std::int32_t
{
    add = 31, subtract = 32, multiply = 33, divide = 34,
    equal = 39, notEqual = 40, greater = 41, notLess = 42, less = 43, notGreater = 44, both = 45, either = 46
};

constexpr bool isOperator (std::int32_t code)        { return (code >= add && code <= divide) || (code >= equal && code <= either); }

void apply (std::int32_t code, FormulaValue& left, FormulaValue& right, int bars, SeriesPool&);

}
