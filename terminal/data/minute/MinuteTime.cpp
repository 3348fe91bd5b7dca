/*
 * Converts between seconds since 1970 and days and clock numbers at a fixed eight hours ahead of
 * UTC.
 */
#include "data/minute/MinuteTime.h"

#include <chrono>

static constexpr std::int64_t zone = 8 * 3600, day = 86'400;

int dayKeyOf (std::int64_t moment)
{
    const std::chrono::year_month_day date { std::chrono::floor<std::chrono::days> (std::chrono::sys_seconds (std::chrono::seconds (moment + zone))) };
    return int (date.year()) * 10'000 + int (unsigned (date.month())) * 100 + int (unsigned (date.day()));
}

int minutesOf (int clock)                            { return clock / 100 * 60 + clock % 100; }
// Adding a day before the second remainder keeps it from being negative for early moments. Moment
// 0 is 8:00 here, so its midnight is -28800.
std::int64_t midnightOf (std::int64_t moment)        { return moment - ((moment + zone) % day + day) % day; }

int clockOf (std::int64_t moment)
{
    const int minutes = int ((moment - midnightOf (moment)) / 60);
    return minutes / 60 * 100 + minutes % 60;
}

std::int64_t momentOf (int dayKey, int clock)
{
    using namespace std::chrono;
    const year_month_day date { year (dayKey / 10'000), month (unsigned (dayKey / 100 % 100)), std::chrono::day (unsigned (dayKey % 100)) };
    // 931 becomes 571 minutes, or 34260 seconds after local midnight.
    return sys_seconds (sys_days (date)).time_since_epoch().count() - zone + minutesOf (clock) * 60;
}
