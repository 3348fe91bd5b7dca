/*
 * Declares the indicator classes through one macro, since they differ only in name and in their
 * compute, which is defined outside the class. Default parameters come from a table looked up by
 * class name.
 */
#pragma once

// The fifteen indicators behind createBuiltinFormula. Parameters are read by their place.

#include "data/kline/QNFormula.h"

const std::vector<std::int32_t>& indicatorParameters (const char* name);

// #name makes the class name itself the key of the table, so renaming a class also changes which
// defaults it finds; a name the table lacks gives an empty list, not an error.
#define BUILTIN_INDICATOR(name)                                              \
    class name final : public QNFormula                                      \
    {                                                                        \
    public:                                                                  \
        const std::vector<QNFormulaResult>& compute() override;              \
        const std::vector<std::int32_t>& defaultParams() const override      \
        {                                                                    \
            return indicatorParameters (#name);                              \
        }                                                                    \
    };

BUILTIN_INDICATOR (MA)
BUILTIN_INDICATOR (BOLL)
BUILTIN_INDICATOR (VOL)
BUILTIN_INDICATOR (MACD)
BUILTIN_INDICATOR (DMA)
BUILTIN_INDICATOR (RSI)
BUILTIN_INDICATOR (BIAS)
BUILTIN_INDICATOR (CJE)
BUILTIN_INDICATOR (AVERAGE)
BUILTIN_INDICATOR (LINGXIAN)
BUILTIN_INDICATOR (DKX)
BUILTIN_INDICATOR (QN_FundsFlow)
BUILTIN_INDICATOR (STZF)
BUILTIN_INDICATOR (BDJX)
BUILTIN_INDICATOR (BDJX_MAIN)

#undef BUILTIN_INDICATOR
