#pragma once

#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "mdlink/instruments.h"

namespace test {

inline std::int64_t at (const std::string& text)    { return marketTime (text); }

// Each test of the market has one of its own.
struct Market : testing::Test, BuiltInMarket { using BuiltInMarket::BuiltInMarket; };

}
