#pragma once

// The trading days since 2016-01-04 and the phases of a day. Dates and times of day are UTC+8. Immutable, any thread.

#include <cstdint>
#include <string>
#include <vector>

namespace mdlink::market {

enum Status { statusClear = 1, statusAuction = 2, statusMatched = 3, statusTrading = 4, statusMidday = 5,
              statusAfterHours = 6, statusClosed = 7, statusSuspended = 8 };

constexpr int clock (int hour, int minute, int second = 0)  { return hour * 3600 + minute * 60 + second; }

// What a moment means for the market. Its data day is the latest trading day whose 09:00 has passed.
struct Phase
{
    int day = 0;                         // number of the data day
    int second = 0;                      // of that day, at most 15:30:00
    int status = statusClosed;           // after-hours trading is told apart by the instrument
    int step = -1;                       // -1: nothing traded yet

    std::int64_t quoteTime (bool afterHours) const;     // moment of the last step; in the auction the moment itself
    bool operator== (const Phase&) const = default;
};

struct Date { int year = 0, month = 0, day = 0, weekday = 0; };   // weekday 0 = Sunday
Date dateOf (std::int64_t time);
std::string dateText (std::int64_t time);                         // "2024-01-05"
std::string timeText (std::int64_t time);                         // "2024-01-05 09:30:00"
std::int64_t midnightOf (std::int64_t time);                      // 00:00 of its day
std::int64_t timeFrom (const std::string&);                       // of either text; 0 = neither

namespace days {

int count ();
std::int64_t midnight (int day);                    // 00:00 of the trading day
int upTo (std::int64_t time);                       // number of the last trading day not after that date; -1 = before the first
bool isTrading (std::int64_t time);                 // its date is a trading day
int firstOfJune (int year);                         // its first trading day in June; past the last year: never
int year (int day);
int firstOfSpan (int day, int period);              // first trading day of the week (6), month, quarter, half year, year (10)
Phase phase (std::int64_t time);
Phase endOf (int day);                              // after everything is over
std::int64_t minuteTime (int day, int minute);      // end of the minute; 0 = 09:30
std::int64_t stepTime (int day, int step);

}
}
