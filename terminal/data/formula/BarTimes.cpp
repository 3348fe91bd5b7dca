#include "data/formula/BarTimes.h"

#include <cstddef>

namespace bar_times {

// Counted from 1 March 0000, so that the leap day ends the year.
Date dateOfDay (std::int64_t day)
{
    const std::int64_t shifted = day + 719'468, era = floorDivide (shifted, 146'097);
    const int dayOfEra = int (shifted - era * 146'097);
    const int yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36'524 - dayOfEra / 146'096) / 365;
    const int dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
    const int shiftedMonth = (5 * dayOfYear + 2) / 153;
    const int month = shiftedMonth < 10 ? shiftedMonth + 3 : shiftedMonth - 9;
    return { int (yearOfEra + era * 400) + (month <= 2 ? 1 : 0), month, dayOfYear - (153 * shiftedMonth + 2) / 5 + 1 };
}

std::int64_t dayOfDate (const Date& date)
{
    const std::int64_t months = std::int64_t (date.year) * 12 + date.month - 1;
    const std::int64_t year = floorDivide (months, 12), month = months - year * 12 + 1;
    const std::int64_t shifted = month <= 2 ? year - 1 : year, era = floorDivide (shifted, 400), yearOfEra = shifted - era * 400;
    const std::int64_t dayOfYear = (153 * (month > 2 ? month - 3 : month + 9) + 2) / 5 + date.day - 1;
    return era * 146'097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 719'468;
}

std::int64_t dayOfNumber (std::int64_t number)
{
    return dayOfDate ({ int (number / 10000 + 1900), int (number / 100 % 100), int (number % 100) });
}

std::int64_t bucket (int period, std::int64_t time)
{
    if (period == minutePeriod)
        return floorDivide (time, 60);
    if (period < dayPeriod)
        return floorDivide (time - 1, 300);          // stamped at its end

    const auto day = dayOf (time);
    if (period == dayPeriod)
        return day;
    if (period == weekPeriod)
        return floorDivide (day + 3, 7);             // from Monday on

    const auto date = dateOfDay (day);
    const int months = date.year * 12 + date.month - 1;
    return period == monthPeriod ? months : period == quarterPeriod ? months / 3 : period == halfYearPeriod ? months / 6 : date.year;
}

std::vector<int> seenBars (const std::vector<std::int64_t>& run, int runPeriod,
                           const std::vector<std::int64_t>& other, int otherPeriod)
{
    std::vector<int> seen (run.size(), -1);
    const int count = int (other.size());
    int next = 0;
    for (std::size_t i = 0; i < run.size(); ++i)
    {
        if (otherPeriod > runPeriod && otherPeriod < dayPeriod)
        {
            // Longer bars within a day carry the time of their end: the first one not before this bar holds it.
            while (next < count && other[std::size_t (next)] < run[i])
                ++next;
            const bool holds = next < count && dayOf (other[std::size_t (next)]) == dayOf (run[i]);
            seen[i] = holds ? next : next - 1;
            continue;
        }

        const int unit = otherPeriod > runPeriod ? otherPeriod : runPeriod;
        const auto own = bucket (unit, run[i]);
        while (next < count && bucket (unit, other[std::size_t (next)]) <= own)
            ++next;
        seen[i] = next - 1;
    }
    return seen;
}

}
