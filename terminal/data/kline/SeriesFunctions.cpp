/*
 * Works out new series from given ones, bar by bar. Shared helpers do the repeated work: mapping
 * single values, joining two series, sliding a window and running a recursion; the exported
 * functions hand them a lambda or weights, or loop on their own where no helper fits. A result
 * usually starts at full length filled with noValue, and a place is written once its inputs allow
 * it, so place i belongs to bar i throughout. Series read together must cover the same bars,
 * because a loop takes its bound from one and uses the same index in the others.
 */
#include "data/kline/SeriesFunctions.h"

#include <algorithm>
#include <cmath>

#include "data/formula/BarTimes.h"

namespace {

constexpr double truth = 9.999999974752427e-7;       // a condition holds above it

// An exact comparison is enough, as noValue is stored as it is. The test has to come before any
// arithmetic: noValue / 2 would pass here as an ordinary number.
bool known (double value)                            { return value != noValue; }
bool holds (double value)                            { return value > truth; }

// The later of the two starts; before it at least one of the series has nothing to offer.
unsigned firstOf (const Series& a, const Series& b)  { return std::max (seriesFirstValid (a), seriesFirstValid (b)); }

Series missing (const Series& like)                  { return Series (like.size(), noValue); }

template <typename F>
Series map (const Series& x, F f)
{
    Series out = missing (x);
    for (size_t i = 0; i < x.size(); ++i)
        if (known (x[i]))
            out[i] = f (x[i]);
    return out;
}

template <typename F>
Series join (const Series& a, const Series& b, F f)
{
    // The length comes from a, so b must be at least as long.
    Series out = missing (a);
    for (size_t i = 0; i < a.size(); ++i)
        if (known (a[i]) && known (b[i]))
            out[i] = f (a[i], b[i]);
    return out;
}

// Each window of the last `period` values, of all so far with a period of 0.
template <typename F>
Series windows (const Series& x, int period, F f)
{
    Series out = missing (x);
    const size_t first = seriesFirstValid (x), n = size_t (std::max (period, 0));
    // The first result needs a full window: with period 3 and the first value at bar 2, the loop
    // starts at bar 4 and hands over bars 2 to 4. With period 0 it starts at bar 2 and the window
    // grows. Gaps after the first value are passed on, so f has to cope with them.
    for (size_t i = first + (n > 0 ? n - 1 : 0); i < x.size(); ++i)
        out[i] = f (&x[n > 0 ? i + 1 - n : first], n > 0 ? n : i + 1 - first);
    return out;
}

// A sum that misses one of its values is no sum.
double sumOf (const double* x, size_t n)
{
    double sum = 0;
    for (size_t i = 0; i < n; ++i)
    {
        if (! known (x[i]))
            return noValue;
        sum += x[i];
    }
    return sum;
}

// min_element finds what `better` puts first, so `above` yields the highest value and `below` the
// lowest. As noValue is the lowest double, a gap loses against real values under `above`, but wins
// under `below` and makes that result missing.
template <typename Better>
Series extremes (const Series& x, int period, Better better)
{
    return windows (x, period, [better] (const double* from, size_t n) { return *std::min_element (from, from + n, better); });
}

// The period may change from bar to bar, so each window is searched afresh, beginning with the
// bar's own value. Where the period is missing, that value is the result.
template <typename Better>
Series extremesBySeries (const Series& x, const Series& periods, Better better)
{
    Series out = missing (x);
    const auto first = (long long) seriesFirstValid (x), firstPeriod = (long long) seriesFirstValid (periods);
    for (auto i = first; i < (long long) x.size(); ++i)
    {
        double best = x[size_t (i)];
        if (known (periods[size_t (i)]))
        {
            // Rounds to the nearest whole period: 2.6 gives 3, so at bar 10 the search covers bars
            // 8 to 10. Such a window does not reach back beyond the first bar that has a period,
            // while 0 reaches back to the first value.
            const auto n = (long long) (periods[size_t (i)] + 0.5);
            for (auto j = n == 0 ? first : std::max (i - n + 1, firstPeriod); j < i; ++j)
                best = better (x[size_t (j)], best) ? x[size_t (j)] : best;
        }
        out[size_t (i)] = best;
    }
    return out;
}

constexpr auto above = [] (double a, double b) { return a > b; };
constexpr auto below = [] (double a, double b) { return a < b; };

// out[i] = a * x[i] + b * out[i - 1]; a missing value leaves its own place empty and what was known so far as it is.
Series recur (const Series& x, double a, double b)
{
    Series out = missing (x);
    // Stays missing until the first known value, which is taken over unweighted and starts the
    // recursion.
    double before = noValue;
    for (size_t i = seriesFirstValid (x); i < x.size(); ++i)
        if (known (x[i]))
            out[i] = before = known (before) ? a * x[i] + b * before : x[i];
    return out;
}

}

unsigned seriesFirstValid (const Series& x)
{
    // Without any known value this is the size, so a loop that starts here ends at once.
    return unsigned (std::find_if (x.begin(), x.end(), known) - x.begin());
}

Series seriesFill (size_t length, double value)
{
    return Series (length, value);
}

//==============================================================================
Series seriesMa (const Series& x, int period)
{
    return windows (x, period, [] (const double* from, size_t n)
    {
        // Tested before the division, because noValue / n would no longer be recognised as
        // missing.
        const double sum = sumOf (from, n);
        return known (sum) ? sum / double (n) : noValue;
    });
}

// The two weights add up to 1. Period 3 gives 0.5 and 0.5, so 10, 20, 20 becomes 10, 15, 17.5.
Series seriesEma (const Series& x, int period)
{
    return recur (x, 2.0 / (period + 1.0), (period - 1.0) / (period + 1.0));
}

// The new value gets `weight` parts out of `period`: 1 of 5 gives 0.2 and 0.8, so 20 after 10
// becomes 12. The casts come before the divisions to keep the fractions. The period must not be 0.
Series seriesSma (const Series& x, int period, int weight)
{
    return recur (x, double (weight) / period, double (period - weight) / period);
}

Series seriesRef (const Series& x, int period)
{
    Series out = missing (x);
    // Values move `period` bars later: 1, 2, 3 with period 1 becomes missing, 1, 2. The size check
    // keeps x.end() - period inside the series; a negative period, or one as long as the series,
    // leaves the whole result missing.
    if (period >= 0 && size_t (period) < x.size())
        std::copy (x.begin(), x.end() - period, out.begin() + period);
    return out;
}

Series seriesStd (const Series& x, const Series& periods)
{
    Series out = missing (x);
    if (x.empty() || periods.empty())
        return out;
    const unsigned first = firstOf (x, periods);
    for (size_t i = first; i < x.size(); ++i)
    {
        // A missing period is the lowest double and turns into 1 here, which the test for n < 2
        // then skips. That test also keeps the divisor length - 1 at 1 or more.
        const double length = std::max (1.0, periods[i]);
        // The window must not begin before `first`: with first 0 and length 3, bar 2 is the
        // earliest to pass. This also keeps the start index of `from` from falling below 0.
        if (double (first) > double (i) - length + 1.0)
            continue;
        const auto n = size_t (length);
        const double* from = &x[i + 1 - n];
        const double sum = sumOf (from, n);
        if (n < 2 || ! known (sum))
            continue;
        double squares = 0;
        for (size_t k = 0; k < n; ++k)
            squares += (from[k] - sum / double (n)) * (from[k] - sum / double (n));
        // For 2, 4, 6 and length 3 the mean is 4, the squares add up to 8, and the root of 8 / 2
        // is 2.
        out[i] = std::sqrt (squares / (length - 1.0));
    }
    return out;
}

double seriesPopulationStd (const Series& x)
{
    // Gaps are left out of the sum, the squares and the count alike: 2, missing, 4 has the mean 3,
    // squares of 2 and the result 1.
    double sum = 0, squares = 0;
    const auto count = double (std::count_if (x.begin(), x.end(), known));
    if (count == 0)
        return noValue;
    for (const double value : x)
        sum += known (value) ? value : 0;
    for (const double value : x)
        squares += known (value) ? (value - sum / count) * (value - sum / count) : 0;
    return std::sqrt (squares / count);
}

//==============================================================================
Series seriesSum (const Series& x, int period)
{
    return windows (x, period, sumOf);
}

Series seriesCount (const Series& x, int period)
{
    // A gap does not hold, so it is simply not counted; unlike in a sum, it does not make the
    // result missing.
    return windows (x, period, [] (const double* from, size_t n) { return double (std::count_if (from, from + n, holds)); });
}

Series seriesHhv (const Series& x, int period)                              { return extremes (x, period, above); }
Series seriesLlv (const Series& x, int period)                              { return extremes (x, period, below); }
Series seriesHhvBySeries (const Series& x, const Series& periods)           { return extremesBySeries (x, periods, above); }
Series seriesLlvBySeries (const Series& x, const Series& periods)           { return extremesBySeries (x, periods, below); }

// Of equal values the newest counts over all bars, and the oldest within a window.
Series seriesHhvBars (const Series& x, const Series& periods)
{
    Series out = missing (x);
    const auto first = (long long) seriesFirstValid (x), firstPeriod = (long long) seriesFirstValid (periods);
    // Followed on every bar, even where the period is missing, so that period 0 needs no search.
    auto newest = first;
    for (auto i = first; i < (long long) x.size(); ++i)
    {
        if (x[size_t (i)] >= x[size_t (newest)])
            newest = i;
        // Without a period the bar stands for itself and the result is 0.
        auto best = i;
        if (known (periods[size_t (i)]))
        {
            const auto n = (long long) (periods[size_t (i)] + 0.1);
            // Take 5, 7, 7, 6 at bar 3. Period 0 gives 1, the distance to the later 7. Period 3
            // walks back over bars 3, 2 and 1, where >= lets the older 7 take over, and gives 2.
            if ((long long) periods[size_t (i)] == 0)
                best = newest;
            else
                for (auto j = i; j >= std::max (i - n + 1, firstPeriod); --j)
                    best = x[size_t (j)] >= x[size_t (best)] ? j : best;
        }
        out[size_t (i)] = double (i - best);
    }
    return out;
}

// Missing until the condition first holds, then counting up until it holds again: 0, 1, 0, 0
// becomes missing, 1, 2, 3.
Series seriesBarsSince (const Series& x)
{
    Series out = missing (x);
    double bars = 0;
    bool counting = false;
    for (size_t i = seriesFirstValid (x); i < x.size(); ++i)
    {
        if (holds (x[i]))
        {
            counting = true;
            bars = 0;
        }
        if (counting)
            out[i] = ++bars;
    }
    return out;
}

// Counts neighbouring bars above 0: 1, 1, 0, 1 becomes 1, 2, 0, 1. A missing value is negative and
// so ends the run with 0.
Series seriesRunLength (const Series& x)
{
    Series out (x.size(), 0.0);
    for (size_t i = 0; i < x.size(); ++i)
        out[i] = x[i] > 0 ? (i > 0 ? out[i - 1] : 0.0) + 1.0 : 0.0;
    return out;
}

//==============================================================================
Series seriesIf (const Series& condition, const Series& yes, const Series& no)
{
    Series out = missing (condition);
    // Starts only where all three series have begun. A later gap in the chosen branch is copied as
    // it is and stays missing.
    for (size_t i = std::max (firstOf (condition, yes), seriesFirstValid (no)); i < condition.size(); ++i)
        if (known (condition[i]))
            out[i] = condition[i] == 0 ? no[i] : yes[i];
    return out;
}

Series seriesNot (const Series& x)
{
    Series out = missing (x);
    for (size_t i = seriesFirstValid (x); i < x.size(); ++i)
        out[i] = holds (x[i]) ? 0 : 1;
    return out;
}

Series seriesCeil (const Series& x)                  { return map (x, [] (double value) { return std::ceil (value); }); }
Series seriesAbs (const Series& x)                   { return map (x, [] (double value) { return std::abs (value); }); }
Series seriesMax (const Series& x, double least)     { return map (x, [least] (double value) { return std::max (value, least); }); }

Series seriesTimeOfDay (const std::vector<std::int64_t>& times)
{
    Series out;
    for (const auto time : times)
        out.push_back (double (bar_times::secondOfDay (time)));
    return out;
}

//==============================================================================
Series seriesGreater (const Series& a, const Series& b)      { return join (a, b, [] (double x, double y) { return x > y ? 1.0 : 0.0; }); }
Series seriesGreaterEqual (const Series& a, const Series& b) { return join (a, b, [] (double x, double y) { return x >= y ? 1.0 : 0.0; }); }
Series seriesLess (const Series& a, const Series& b)         { return join (a, b, [] (double x, double y) { return x < y ? 1.0 : 0.0; }); }
Series seriesLessEqual (const Series& a, const Series& b)    { return join (a, b, [] (double x, double y) { return x <= y ? 1.0 : 0.0; }); }
// Values up to 1e-6 apart count as equal, which absorbs small rounding differences from earlier
// arithmetic.
Series seriesEqual (const Series& a, const Series& b)        { return join (a, b, [] (double x, double y) { return std::abs (x - y) <= 1e-6 ? 1.0 : 0.0; }); }
// Anything but exactly 0 is true here, even a negative value or one below `truth`; seriesNot and
// seriesCount go by holds() instead.
Series seriesAnd (const Series& a, const Series& b)          { return join (a, b, [] (double x, double y) { return x == 0 || y == 0 ? 0.0 : 1.0; }); }
Series seriesOr (const Series& a, const Series& b)           { return join (a, b, [] (double x, double y) { return x != 0 || y != 0 ? 1.0 : 0.0; }); }

// The constant is spread into a series so that the comparison of two series serves here too. A
// constant of noValue makes the whole result missing.
Series seriesGreaterConst (const Series& a, double c)        { return seriesGreater (a, seriesFill (a.size(), c)); }
Series seriesGreaterEqualConst (const Series& a, double c)   { return seriesGreaterEqual (a, seriesFill (a.size(), c)); }
Series seriesLessConst (const Series& a, double c)           { return seriesLess (a, seriesFill (a.size(), c)); }
Series seriesLessEqualConst (const Series& a, double c)      { return seriesLessEqual (a, seriesFill (a.size(), c)); }
Series seriesEqualConst (const Series& a, double c)          { return seriesEqual (a, seriesFill (a.size(), c)); }

Series seriesAdd (const Series& a, const Series& b)          { return join (a, b, [] (double x, double y) { return x + y; }); }
Series seriesSub (const Series& a, const Series& b)          { return join (a, b, [] (double x, double y) { return x - y; }); }
// A divisor of 0 gives a missing value instead of an infinity that later steps would take for
// known.
Series seriesDiv (const Series& a, const Series& b)          { return join (a, b, [] (double x, double y) { return y == 0 ? noValue : x / y; }); }

// The constant may itself be missing; added unchecked, it would give a huge number that passes for
// a value.
Series seriesAddConst (const Series& x, double c)            { return map (x, [c] (double value) { return known (c) ? value + c : noValue; }); }
Series seriesMulConst (const Series& x, double c)            { return map (x, [c] (double value) { return known (c) ? value * c : noValue; }); }
Series seriesDivConst (const Series& x, double c)            { return map (x, [c] (double value) { return known (c) && c != 0 ? value / c : noValue; }); }
