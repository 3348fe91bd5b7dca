#pragma once

// Moments (seconds since 1970) as days and minutes of the exchange. Any thread.

#include <cstdint>

int dayKeyOf (std::int64_t moment);                              // 20240105
int clockOf (std::int64_t moment);                               // 931: hours x 100 + minutes
std::int64_t momentOf (int dayKey, int clock);
int minutesOf (int clock);                                       // since midnight
std::int64_t midnightOf (std::int64_t moment);
