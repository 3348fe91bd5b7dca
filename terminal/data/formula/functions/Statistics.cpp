/*
 * Measures how the values of a window scatter, which line fits them and where the current one
 * ranks. overWindows walks the bars and hands a pointer and a length to a function, which slope,
 * forecast, averageDeviation and the varying-period branch of spread supply. The deviations and
 * variances differ only in the divisor and the final step they pass to spread. Ranking, percentile
 * and median go over the bars on their own, and median gives one value for the whole series.
 */
#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "data/formula/BarTimes.h"
#include "data/formula/functions/Windows.h"

// Spread, regression and rank over the last bars.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

double mean (const double* window, int n)
{
    return std::accumulate (window, window + n, 0.0) / n;
}

// Any function of a window of n values: for a period that is one number, or one that changes from bar to bar.
template <typename Function>
void overWindows (FormulaCall& call, Function&& function)
{
    const Series x = call.series (0);
    const int bars = call.bars;
    if (! x.isValid())
        return call.giveInvalid();

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n <= 0 || n > bars - x.first)
            return call.giveInvalid();
        double* out = call.output();
        for (int i = x.first + n - 1; i < bars; ++i)
        {
            call.work (n);
            out[i] = function (x.values + (i - n + 1), n);
        }
        return call.give (x.first + n - 1);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    // A first window longer than the bars from start to the end is refused outright; later lengths
    // are judged bar by bar.
    if (start < 0 || lengthOfAverage (periods[start]) > bars - start)
        return call.giveInvalid();
    double* out = call.output();
    int first = start;
    for (int i = start; i < bars; ++i)
    {
        const int n = lengthOfAverage (periods[i]);
        // The window would begin before the first value. The result then starts behind the last
        // such bar, so a late long period also drops the good bars before it.
        if (n > i - x.first + 1)
        {
            first = i + 1;
            continue;
        }
        call.work (n);
        out[i] = function (x.values + (i - n + 1), n);
    }
    call.give (first);
}

// Those that follow from the squared distances from the mean.
template <typename Divisor, typename Finish>
void spread (FormulaCall& call, Divisor divisor, Finish finish)
{
    const Series x = call.series (0);
    if (x.isValid() && call.isNumber (1))
    {
        const int n = call.period (1), bars = call.bars;
        if (n <= 0 || n > bars - x.first)
            return call.giveInvalid();
        double* out = call.output();
        // The squares are first written to out and then scaled and finished in place, so no
        // scratch array is needed here.
        formula_windows::squaredDeviations (x.values, out, x.first, bars, n);
        const double factor = 1.0 / divisor (n);
        for (int i = x.first + n - 1; i < bars; ++i)
            out[i] = finish (out[i] * factor);
        return call.give (x.first + n - 1);
    }

    if (! x.isValid())
        return call.giveInvalid();
    // Long windows from sums of distances from the first value, unless those are too rough for a tiny spread.
    constexpr int longWindow = 64;
    double* distance = call.scratch();
    double* square = call.scratch();
    for (int i = x.first; i < call.bars; ++i)
    {
        distance[i] = x[i] - x[x.first];
        square[i] = distance[i] * distance[i];
    }
    const formula_windows::Sums distances (distance, x.first, call.bars), allSquares (square, x.first, call.bars);
    overWindows (call, [&] (const double* window, int n)
    {
        if (n >= longWindow)
        {
            // Turns the pointer back into a bar number, which works only because overWindows
            // passes pointers into x.values itself.
            const int from = int (window - x.values);
            // The squared distances from the mean follow from two sums: for distances 0, 1, 2 they
            // are 5 - 3 * 3 / 3 = 2, the same as 1 + 0 + 1 taken directly.
            const double sum = distances.between (from, from + n), all = allSquares.between (from, from + n), rest = all - sum * sum / n;
            // When the rest is a tiny part of the sum it was taken from, most of its digits are
            // lost to rounding, so the window is then added up directly below. A NaN fails both
            // tests and goes the same way.
            if (rest > 1e-6 * all && all < 1e100)
                return finish (rest / divisor (n));
        }
        const double middle = mean (window, n);
        double squares = 0;
        for (int i = 0; i < n; ++i)
            squares += (window[i] - middle) * (window[i] - middle);
        return finish (squares / divisor (n));
    });
}

// mean is the height of the line at the middle of the window, not at its first bar.
struct Line { double mean, slope; };

// Least squares against the place in the window, counted from its centre. For 1, 2, 4 the products
// add up to 3 and the squares to 2, so the slope is 1.5. A single value has no spread in place and
// gets a slope of 0.
Line regression (const double* window, int n)
{
    const double middle = mean (window, n), centre = (n - 1) / 2.0;
    double products = 0, squares = 0;
    for (int i = 0; i < n; ++i)
    {
        products += (window[i] - middle) * (i - centre);
        squares += (i - centre) * (i - centre);
    }
    return { middle, squares > tiny ? products / squares : 0.0 };
}

template <typename Better>
void rankInWindow (FormulaCall& call, Better better)
{
    const Series x = call.series (0);
    const int bars = call.bars, n = call.isNumber (1) ? call.period (1) : -1;
    if (! x.isValid() || n < 0 || n > bars - x.first)
        return call.giveInvalid();

    double* out = call.output();
    if (n == 0)                                      // among all bars
    {
        std::vector<int> order (size_t (bars - x.first));
        std::iota (order.begin(), order.end(), x.first);
        // Over all bars the places are distinct: of equal values the earlier bar comes first,
        // because the sort is stable. Bars are ranked against later ones too.
        std::stable_sort (order.begin(), order.end(), [&] (int a, int b) { return better (x[a], x[b]); });
        for (size_t i = 0; i < order.size(); ++i)
            out[order[i]] = double (i + 1);
        return call.give (x.first);
    }

    for (int i = x.first + n - 1; i < bars; ++i)
    {
        call.work (n);
        int place = 1;
        // Only strictly better values push the current one down, so ties share the better place.
        // In a window of 5, 9, 7 highOrder gives 2.
        for (int k = i - n + 1; k < i; ++k)
            place += better (x[k], x[i]) ? 1 : 0;
        out[i] = place;
    }
    call.give (x.first + n - 1);
}

}

namespace {

constexpr auto sample = [] (int n) { return double (std::max (n - 1, 1)); };      // a single value has no spread
constexpr auto all = [] (int n) { return double (n); };
constexpr auto undivided = [] (int) { return 1.0; };
constexpr auto root = [] (double value) { return std::sqrt (value); };
constexpr auto itself = [] (double value) { return value; };

}

void sampleDeviation (FormulaCall& call)   { spread (call, sample, root); }
void deviation (FormulaCall& call)         { spread (call, all, root); }
void sampleVariance (FormulaCall& call)    { spread (call, sample, itself); }
void variance (FormulaCall& call)          { spread (call, all, itself); }
void squaredDeviation (FormulaCall& call)  { spread (call, undivided, itself); }

void averageDeviation (FormulaCall& call)
{
    overWindows (call, [] (const double* window, int n)
    {
        const double middle = mean (window, n);
        double sum = 0;
        for (int i = 0; i < n; ++i)
            sum += std::abs (window[i] - middle);
        return sum / n;
    });
}

void slope (FormulaCall& call)
{
    overWindows (call, [] (const double* window, int n) { return regression (window, n).slope; });
}

void forecast (FormulaCall& call)
{
    overWindows (call, [] (const double* window, int n)
    {
        const auto line = regression (window, n);
        // Half a window's steps lead from the middle to the last bar, so this is the line's value
        // on the current bar and not beyond it. For 1, 2, 4 it is 7/3 + 1.5, about 3.83.
        return line.mean + line.slope * (n - 1) / 2.0;
    });
}

void highOrder (FormulaCall& call)   { rankInWindow (call, formula_windows::isAbove); }
void lowOrder (FormulaCall& call)    { rankInWindow (call, [] (double a, double b) { return formula_windows::isAbove (b, a); }); }

// Which part of the earlier values the current one reaches. N of 0: within one year.
void percentile (FormulaCall& call)
{
    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : -1;
    if (! x.isValid() || n < 0)
        return call.giveInvalid();

    const auto& times = call.getBars().time;
    double* out = call.output();
    // Only moves forward from bar to bar, which relies on times in rising order and saves a new
    // search for each bar.
    int yearStart = x.first;
    for (int i = x.first; i < call.bars; ++i)
    {
        int from = std::max (x.first, i - n);
        if (n == 0)
        {
            const auto day = bar_times::dayOf (times[size_t (i)]);
            auto date = bar_times::dateOfDay (day);
            --date.year;
            // The same date and time of day one year earlier; bars before it fall out of the
            // window.
            const auto limit = bar_times::startOfDay (bar_times::dayOfDate (date)) + bar_times::secondOfDay (times[size_t (i)]);
            while (yearStart < i && times[size_t (yearStart)] < limit)
                ++yearStart;
            from = yearStart;
        }
        call.work (i - from);
        int reached = 0;
        for (int k = from; k <= i; ++k)
            reached += x[k] < x[i] || std::abs (x[k] - x[i]) <= nearlyNothing ? 1 : 0;
        // reached also counts the current bar, which equals itself, so 1 is taken off it below.
        // For 4, 1, 3, 2 from bar 0 and n of 3, the last bar reaches 1 and itself, which gives
        // 1/3.
        const int others = n == 0 ? i - from + 1 : std::min (i, n);
        out[i] = others > 0 ? double (reached - 1) / others : 0.0;
    }
    call.give (x.first);
}

// Of the values above 0; the upper one where two stand in the middle, their mean where there are only two.
void median (FormulaCall& call)
{
    const Series x = call.series (0);
    std::vector<double> values;
    // A series that is not valid leaves values empty, so the size test below refuses it as well.
    if (x.isValid())
        std::copy_if (x.values + x.first, x.values + call.bars, std::back_inserter (values), [] (double v) { return v > 0; });
    if (values.size() < 2)
        return call.giveInvalid();

    double middle = (values[0] + values[1]) / 2.0;
    if (values.size() > 2)
    {
        const auto place = values.begin() + std::ptrdiff_t (values.size() / 2);
        // Puts just the middle element in its sorted place, which is cheaper than a full sort. For
        // 1, 2, 3, 4 the place is 2 and the median 3.
        std::nth_element (values.begin(), place, values.end());
        middle = *place;
    }
    std::fill (call.output() + x.first, call.output() + call.bars, middle);
    call.give (x.first);
}

}
