#pragma once

#include <gtest/gtest.h>

#include "data/formula/CFormulaMgr.h"

namespace test {

// Adds an indicator to the formulas that others refer to.
inline void keep (const std::string& name, const std::string& source)
{
    const auto formula = std::make_shared<CIndicator>();
    formula->setName (name);
    formula->setSourceText (source);
    ASSERT_EQ (formula->compile (nullptr, nullptr, nullptr), 0) << source;
    CFormulaMgr::getInstance()->addFormula (formula);
}

}
