/*
 * Prepares sets of three return series for drawing: a common start, a span of days, the latest
 * part, then the value range and the date labels. align, cutToDays and zoom change the set in
 * place. The last two cut every series by indices measured on the longest, so they count on equal
 * indices meaning equal days; align gives the series their common first day.
 */
#include "widgets/curve/ReturnSeries.h"

#include "widgets/dates/Dates.h"

namespace returns {

juce::int64 dayOf (juce::int64 seconds)
{
    // The day turns at 16:00 UTC: 57599 seconds give day 0, 57600 give day 1.
    return (seconds + 8 * 3600) / (24 * 3600);
}

juce::String dayText (juce::int64 seconds)
{
    return seconds > 0 ? dateText (dateOfSeconds (seconds)) : juce::String();
}

juce::String valueText (double value)
{
    return isMissing (value) ? juce::String ("--") : juce::String (value * 100.0, 2) + "%";
}

int longest (const SeriesSet& series)
{
    int found = 0;
    for (int i = 1; i < (int) series.size(); ++i)
        if (series[(size_t) i].size() > series[(size_t) found].size())
            found = i;
    return found;
}

void align (SeriesSet& series)
{
    juce::int64 start = -1;
    for (auto& one : series)
        if (! one.empty())
            start = juce::jmax (start, one.front().date);
    for (auto& one : series)
    {
        const auto first = std::find_if (one.begin(), one.end(),
                                         [start] (auto& point) { return dayOf (point.date) == dayOf (start); });
        // Without that day first is the end, and the whole series is erased.
        one.erase (one.begin(), first);
    }
}

int findNearestDay (const DataSeries& series, juce::int64 day, bool forward)
{
    // With days 10, 12 and 15 and 13 wanted, next is index 2: forward gives 2, backward 1. A day
    // before the first gives -1 backward.
    const auto next = std::lower_bound (series.begin(), series.end(), day,
                                        [] (auto& point, auto wanted) { return dayOf (point.date) < wanted; });
    if (forward)
        return next != series.end() ? int (next - series.begin()) : -1;
    if (next != series.end() && dayOf (next->date) == day)
        return int (next - series.begin());
    return int (next - series.begin()) - 1;
}

void cutToDays (SeriesSet& series, juce::int64 start, juce::int64 end)
{
    if (start > end)
        std::swap (start, end);
    const auto& base = series[(size_t) longest (series)];
    // Both indices are found before the loop, since base is itself one of the series it cuts.
    const auto first = findNearestDay (base, start, true), last = findNearestDay (base, end, false);
    for (auto& one : series)
    {
        if (first < 0 || last < first || (int) one.size() <= first)
            one.clear();
        else
            one = DataSeries (one.begin() + first, one.begin() + juce::jmin (last + 1, (int) one.size()));
    }
}

void zoom (SeriesSet& series, int& divisor)
{
    const auto size = (int) series[(size_t) longest (series)].size();
    if (size == 0)
        return;                                                     // kept for the data to come
    if (size < 2)
        divisor = 1;
    divisor = juce::jlimit (1, size, divisor);
    // Ten points and a divisor of 3 keep 10 / 3 = 3 and drop 7; a shorter series loses as many
    // from its front, or all it has.
    const auto dropped = size - size / divisor;
    for (auto& one : series)
        one.erase (one.begin(), one.begin() + juce::jmin (dropped, (int) one.size()));
}

Range symmetricRange (const SeriesSet& series)
{
    double furthest = 0.0;
    for (auto& one : series)
        for (auto& point : one)
            if (! isMissing (point.value) && std::isfinite (point.value))
                furthest = juce::jmax (furthest, std::abs (point.value));
    // Also catches curves that are zero throughout, which would leave a range of no height.
    if (furthest < std::numeric_limits<double>::epsilon())
        furthest = 0.09;
    return { furthest, -furthest };
}

std::vector<DateLabel> pickDateLabels (const DataSeries& series, int count)
{
    std::vector<DateLabel> labels;
    const auto size = (int) series.size();
    const auto add = [&] (int index)
    {
        if (labels.empty() || labels.back().first != series[(size_t) index].date)
            labels.emplace_back (series[(size_t) index].date, index);
    };
    if (size <= count)
    {
        for (int i = 0; i < size; ++i)
            add (i);
        return labels;
    }
    // Eleven points and a count of 4 give a step of 3: indices 0, 3, 6, 9 and then the last, 10,
    // so one label more than count.
    const auto step = (int) std::lround (size / (double) count);
    for (int i = 0; i < count && i * step < size; ++i)
        add (i * step);
    add (size - 1);
    return labels;
}

}
