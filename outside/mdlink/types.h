#pragma once

// What every part of the layer shares: the column mask, missing values and the status of an answer.

#include <bitset>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>

using Title = std::bitset<300>;          // column mask. Any mask is accepted; records always come whole

namespace mdlink {

inline constexpr double       invalidDouble = std::numeric_limits<double>::lowest();       // no value
inline constexpr std::int64_t invalidInt64  = std::numeric_limits<std::int64_t>::min();    // no value

enum getter_indicator : int {            // last argument of every callback
    indicatorNone   = 0,                 // never sent
    indicatorDone   = 1,                 // delivered; K-lines: and older bars exist
    indicatorFailed = 2,                 // failed; K-lines: no older bars
    indicatorBroken = 4                  // a push channel broke; subscribe again
};

using ServiceCallback = std::function<void (const std::string& answer, const std::string& second,
                                            getter_indicator)>;
}
