#pragma once

// Calendar of bars: UTC+8 on every machine, no locks, fast enough to be asked for every bar of every run.

#include <cstdint>
#include <vector>

// Periods of K-lines by their number, as everybody counts them; those before the day are minutes.
constexpr int minutePeriod = 0, halfHourPeriod = 3, hourPeriod = 4, dayPeriod = 5, weekPeriod = 6, monthPeriod = 7,
              quarterPeriod = 8, halfYearPeriod = 9, yearPeriod = 10;

namespace bar_times {

struct Date { int year = 1970, month = 1, day = 1; };

constexpr std::int64_t daySeconds = 86'400, zoneSeconds = 28'800;

constexpr std::int64_t floorDivide (std::int64_t a, std::int64_t b)
{
    return a / b - (a % b != 0 && (a < 0) != (b < 0) ? 1 : 0);
}

constexpr std::int64_t dayOf (std::int64_t time)            { return floorDivide (time + zoneSeconds, daySeconds); }
constexpr int secondOfDay (std::int64_t time)               { return int (time + zoneSeconds - dayOf (time) * daySeconds); }
constexpr std::int64_t startOfDay (std::int64_t day)        { return day * daySeconds - zoneSeconds; }

Date dateOfDay (std::int64_t day);
std::int64_t dayOfDate (const Date&);                        // months and days out of range carry over

// The language's own numbers: 1250101 is 2025-01-01, 93005 is 09:30:05.
constexpr int dateNumber (const Date& d)                    { return (d.year - 1900) * 10000 + d.month * 100 + d.day; }
constexpr int timeNumber (int second)                       { return second / 3600 * 10000 + second / 60 % 60 * 100 + second % 60; }
std::int64_t dayOfNumber (std::int64_t dateNumber);

// Number of the period that a time lies in; equal numbers: the same bar.
std::int64_t bucket (int period, std::int64_t time);

// For each bar of a run the bar of another series that it sees: the newest one not later than its own period, -1 where
// there is none. A day sees the value of its week, a week that of its last day.
std::vector<int> seenBars (const std::vector<std::int64_t>& run, int runPeriod,
                           const std::vector<std::int64_t>& other, int otherPeriod);

}
