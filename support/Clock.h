#pragma once

// The market's clock and the user's idle time.

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>

namespace sys {

std::int64_t now();                                 // seconds since 1970 by the market's clock
void useClock (std::function<std::int64_t()>);      // empty: the machine's clock again
std::optional<std::chrono::milliseconds> idleTime();   // since the last key or mouse event of the session; none = unknown

}
