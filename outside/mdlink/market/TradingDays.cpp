#include "mdlink/market/TradingDays.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>

#include "mdlink/market/Prices.h"

namespace mdlink::market {

namespace {

constexpr std::int64_t day = 86400, zone = 28800;
constexpr int lastYear = 2035;

// The lunar New Year of 2016 to 2035.
constexpr int newYears[][2] = { { 2, 8 }, { 1, 28 }, { 2, 16 }, { 2, 5 }, { 1, 25 }, { 2, 12 }, { 2, 1 }, { 1, 22 },
                                { 2, 10 },
                                { 1, 29 }, { 2, 17 }, { 2, 6 }, { 1, 26 }, { 2, 13 }, { 2, 3 }, { 1, 23 }, { 2, 11 }, { 1, 31 },
                                { 2, 19 }, { 2, 8 } };

std::int64_t number (int year, int month, int dayOfMonth)      // days since 1970-01-01
{
    using namespace std::chrono;
    return sys_days (std::chrono::year (year) / month / dayOfMonth).time_since_epoch().count();
}

Date dateOfNumber (std::int64_t n)
{
    using namespace std::chrono;
    const year_month_day d { sys_days (std::chrono::days (n)) };
    return { int (d.year()), int (unsigned (d.month())), int (unsigned (d.day())), int ((n + 4) % 7) };
}

bool isHoliday (std::int64_t n, const Date& d)
{
    const auto& feast = newYears[d.year - 2016];
    const auto newYear = number (d.year, feast[0], feast[1]);
    return d.weekday == 0 || d.weekday == 6 || (d.month == 1 && d.day == 1) || (d.month == 5 && d.day <= 3)
           || (d.month == 10 && d.day <= 7) || (n >= newYear - 1 && n <= newYear + 6);
}

struct Table
{
    std::vector<std::int64_t> numbers;                          // days since 1970-01-01
    std::vector<Date> dates;
    std::array<int, lastYear - 2016 + 1> june {};

    Table ()
    {
        for (auto n = number (2016, 1, 4); n <= number (lastYear, 12, 31); ++n)
        {
            const auto d = dateOfNumber (n);
            if (isHoliday (n, d))
                continue;
            auto& first = june[std::size_t (d.year - 2016)];
            if (d.month == 6 && first == 0)
                first = int (numbers.size());
            numbers.push_back (n);
            dates.push_back (d);
        }
    }
};

const Table& table ()
{
    static const auto* const t = new Table;                     // outlives the market's thread, which the process ends late
    return *t;
}

int spanOf (int i, int period)                                  // equal numbers: the same week, month ...
{
    const auto& d = table().dates[std::size_t (i)];
    switch (period)
    {
        case 6:  return int ((table().numbers[std::size_t (i)] + 3) / 7);
        case 7:  return d.year * 12 + d.month - 1;
        case 8:  return d.year * 4 + (d.month - 1) / 3;
        case 9:  return d.year * 2 + (d.month - 1) / 6;
        case 10: return d.year;
        default: return i;
    }
}

}

Date dateOf (std::int64_t time)              { return dateOfNumber ((time + zone) / day); }
std::int64_t midnightOf (std::int64_t time)  { return (time + zone) / day * day - zone; }

std::string dateText (std::int64_t time)     { return timeText (time).substr (0, 10); }

std::string timeText (std::int64_t time)
{
    const auto d = dateOf (time);
    const int second = int (time - midnightOf (time));
    char text[64];
    std::snprintf (text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", d.year, d.month, d.day,
                   second / 3600, second / 60 % 60, second % 60);
    return text;
}

std::int64_t timeFrom (const std::string& text)
{
    int y = 0, m = 0, d = 0, hour = 0, minute = 0, second = 0;
    const int found = std::sscanf (text.c_str(), "%4d-%2d-%2d %2d:%2d:%2d", &y, &m, &d, &hour, &minute, &second);
    if (found < 3 || ! (std::chrono::year (y) / m / d).ok())
        return 0;
    return number (y, m, d) * day - zone + clock (hour, minute, second);
}

std::int64_t Phase::quoteTime (bool afterHours) const
{
    const auto midnight = days::midnight (day);
    if (status == statusClear)
        return midnight + clock (9, 0);
    if (status == statusAuction)
        return midnight + second;
    if (afterHours && second >= clock (15, 5))
        return midnight + second / 3 * 3;
    if (status == statusMatched)
        return midnight + clock (9, 25);
    return days::stepTime (day, step);
}

namespace days {

int count ()                        { return int (table().numbers.size()); }
std::int64_t midnight (int i)       { return table().numbers[std::size_t (i)] * market::day - zone; }
int firstOfJune (int year)          { return year > lastYear ? count() : table().june[std::size_t (year - 2016)]; }
int year (int i)                    { return table().dates[std::size_t (i)].year; }

int upTo (std::int64_t time)
{
    const auto& all = table().numbers;
    return int (std::upper_bound (all.begin(), all.end(), (time + zone) / market::day) - all.begin()) - 1;
}

bool isTrading (std::int64_t time)
{
    const int i = upTo (time);
    return i >= 0 && midnight (i) == midnightOf (time);
}

int firstOfSpan (int i, int period)
{
    const int span = spanOf (i, period);
    while (i > 0 && spanOf (i - 1, period) == span)
        --i;
    return i;
}

std::int64_t stepTime (int i, int step)
{
    return midnight (i) + (step <= steps / 2 ? clock (9, 30) + 3 * step : clock (13, 0) + 3 * (step - steps / 2));
}

std::int64_t minuteTime (int i, int minute)  { return stepTime (i, stepsPerMinute * minute); }

Phase endOf (int i)  { return { i, clock (15, 30), statusClosed, steps }; }

Phase phase (std::int64_t time)
{
    int i = std::max (0, upTo (time - clock (9, 0)));
    const auto second = int (std::min<std::int64_t> (time - midnight (i), clock (15, 30)));
    Phase p { i, second, statusClosed, steps };
    if (second < clock (9, 15))        { p.status = statusClear;   p.step = -1; }
    else if (second < clock (9, 25))   { p.status = statusAuction; p.step = -1; }
    else if (second < clock (9, 30))   { p.status = statusMatched; p.step = 0; }
    else if (second < clock (11, 30))  { p.status = statusTrading; p.step = (second - clock (9, 30)) / 3; }
    else if (second < clock (13, 0))   { p.status = statusMidday;  p.step = steps / 2; }
    else if (second < clock (15, 0))   { p.status = statusTrading; p.step = steps / 2 + (second - clock (13, 0)) / 3; }
    return p;
}

}
}
