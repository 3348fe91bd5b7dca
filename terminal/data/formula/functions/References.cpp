/*
 * Works out what lies around a bar of a series: shifted values, counts, sums, extremes, distances
 * to signals, and bars marked or silenced by them. Many of the functions take their period either
 * as one number or as a series read anew at each bar, and the two cases run through separate
 * branches or a flag. Results are written to output, and give receives the first bar that counts,
 * so what stands before it is not part of the result. In several functions a period of 0 stands
 * for the whole history instead of a window.
 */
#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "data/formula/functions/Windows.h"

// Looking back and ahead: earlier and later values, counts, sums and extremes of the last bars, signals and their echo.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

// Just under 1e-6, so that a value of 1e-6 itself passes the comparisons made with it.
constexpr double smallestSignal = 9.999999974752427e-7;

// The sign does not matter: -1 is as much a signal as 1.
bool isSet (double value)                    { return std::abs (value) > tiny; }

// A period read from a series.
int roundPeriod (double value)               { return wholeNumber (std::abs (value) + 0.5); }
int nearPeriod (double value)                { return wholeNumber (std::abs (value) + 0.1); }

// The number of bars from the first value of x to the end, so the longest window that can be
// filled.
int highestPeriod (const FormulaCall& call, const Series& x)     { return call.bars - x.first; }

}

void countOf (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n < 0 || n > highestPeriod (call, x))
            return call.giveInvalid();
        double* out = call.output();
        int count = 0;
        for (int i = x.first; i < bars; ++i)
        {
            // Each bar adds itself and drops the one that has just left the window. With x of 1,
            // 0, 1, 1 and n of 2 the counts are 1, 1, 1, 2, and the result begins at the second
            // bar, the first with a full window. With n of 0 nothing is dropped.
            count += isSet (x[i]) ? 1 : 0;
            if (n > 0 && i >= x.first + n)
                count -= isSet (x[i - n]) ? 1 : 0;
            out[i] = count;
        }
        return call.give (n > 0 ? x.first + n - 1 : x.first);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();

    // Counts up to each bar; a window is the difference of two.
    std::vector<int> before (size_t (bars - x.first) + 1, 0);
    // Entry k holds the count over the first k bars from x.first, with a leading 0, so a window
    // that begins at x.first needs no special case.
    for (int i = x.first; i < bars; ++i)
        before[size_t (i - x.first) + 1] = before[size_t (i - x.first)] + (x[i] >= smallestSignal ? 1 : 0);
    double* out = call.output();
    int all = 0;
    for (int i = start; i < bars; ++i)
    {
        all += isSet (x[i]) ? 1 : 0;
        // A window that reaches back past the first value is cut there, so it still gives a count,
        // over fewer bars. With n of 0 the running count is taken instead, and that one begins at
        // start.
        const int n = roundPeriod (periods[i]), from = std::max (i - n + 1, x.first);
        out[i] = n == 0 ? all : before[size_t (i - x.first) + 1] - before[size_t (from - x.first)];
    }
    call.give (start);
}

// Missing values are left out.
void sumOf (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;
    const auto known = [&x] (int i) { return x[i] > CDataArray::missing ? x[i] : 0.0; };
    // Hands out the series itself when it has no gaps and fills a scratch array only when it has.
    // The window helpers add up whatever they are given, so a missing marker must be 0 before it
    // reaches them.
    const auto withoutGaps = [&]() -> const double*
    {
        if (std::find (x.values + x.first, x.values + bars, CDataArray::missing) == x.values + bars)
            return x.values;
        double* filled = call.scratch();
        for (int i = x.first; i < bars; ++i)
            filled[i] = known (i);
        return filled;
    };

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n < 0 || n > highestPeriod (call, x))
            return call.giveInvalid();
        double* out = call.output();
        if (n == 0)
        {
            double sum = 0;
            for (int i = x.first; i < bars; ++i)
                out[i] = sum += known (i);
            return call.give (x.first);
        }

        formula_windows::slidingSum (withoutGaps(), out, x.first, bars, n, 1.0);
        return call.give (x.first + n - 1);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    const formula_windows::Sums sums (withoutGaps(), x.first, bars);
    double all = 0;
    for (int i = start; i < bars; ++i)
    {
        all += known (i);
        const int n = roundPeriod (periods[i]);
        // The end passed to between is one past the last bar summed, so i + 1 includes the current
        // bar. Windows that are too long are cut at x.first.
        out[i] = n == 0 ? all : sums.between (std::max (i - n + 1, x.first), i + 1);
    }
    call.give (start);
}

//==============================================================================
void earlier (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        // n has to be smaller than the number of values here, not equal to it, or there would be
        // nothing left to copy.
        if (n < 0 || n >= highestPeriod (call, x))
            return call.giveInvalid();
        // With five bars from 0 and n of 2, bars 2 to 4 receive the values of bars 0 to 2.
        std::copy (x.values + x.first, x.values + bars - n, call.output() + x.first + n);
        return call.give (x.first + n);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    int first = start;
    for (int i = start; i < bars; ++i)
    {
        const int from = i - nearPeriod (periods[i]);
        // The index is held at x.first so that the read stays inside the series; the value read
        // then is a filler. The result starts behind the last bar that reached too far, even if
        // earlier bars were fine: with values from bar 0, periods of 0, 5, 1 let it start at bar
        // 2.
        out[i] = x[std::max (from, x.first)];
        if (from < x.first)
            first = i + 1;
    }
    call.give (first);
}

// Reads values from bars ahead, so results near the end can change as new bars arrive. Where the
// look ahead passes the end, the last value stands in: with n of 2 the last two bars both hold
// x[bars - 1].
void later (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n < 0 || n >= highestPeriod (call, x))
            return call.giveInvalid();
        double* out = call.output();
        std::copy (x.values + x.first + n, x.values + bars, out + x.first);
        std::fill (out + bars - n, out + bars, x[bars - 1]);
        return call.give (x.first);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    // The sum is made in long long because a huge period added to i could overflow an int before
    // it is limited to the last bar.
    for (int i = start; i < bars; ++i)
        out[i] = x[int (std::min<long long> ((long long) i + nearPeriod (periods[i]), bars - 1))];
    call.give (start);
}

//==============================================================================
namespace {

// better (a, b) says whether a beats b, and windows is the matching routine for a fixed period. A
// fixed period longer than the data is allowed and gives results from x.first on, unlike in
// countOf, which refuses it.
template <typename Better, typename Windows>
void extremeValue (FormulaCall& call, Better better, Windows windows)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n < 0)
            return call.giveInvalid();
        double* out = call.output();
        if (n == 0)
        {
            // With better as the ordering, the smallest element is the best one, so this serves
            // highs and lows alike. The single best value goes to all bars, so early bars already
            // show an extreme that comes later; a period of 0 from a series gives the best value
            // from start up to the bar instead.
            const double best = *std::min_element (x.values + x.first, x.values + bars, better);
            std::fill (out + x.first, out + bars, best);
        }
        else
            windows (x.values, out, n > 2 ? call.scratch() : nullptr, x.first, bars, std::min (n, bars));
        return call.give (x.first);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    formula_windows::Extremes extremes (x.values, better);
    // Bars before start get no result but must be known to extremes, because a window that ends at
    // start or later can reach back to them.
    for (int i = x.first; i < start; ++i)
        extremes.add (i);
    double all = x[start];
    for (int i = start; i < bars; ++i)
    {
        extremes.add (i);
        if (better (x[i], all))
            all = x[i];
        const int n = roundPeriod (periods[i]);
        out[i] = n == 0 ? all : x[extremes.since (std::max (i - n + 1, x.first), i)];
    }
    call.give (start);
}

// Bars since the extreme. Within a window the oldest of equal values counts, over all bars the newest.
template <typename Better>
void extremeBars (FormulaCall& call, Better better)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;
    const bool fixed = call.isNumber (1);
    const Series periods = fixed ? Series() : call.series (1);
    const int start = fixed ? x.first : call.start ({ x, periods });
    const int period = fixed ? call.period (1) : 0;
    if (start < 0 || (fixed && (period < 0 || period > highestPeriod (call, x))))
        return call.giveInvalid();

    double* out = call.output();
    formula_windows::Extremes extremes (x.values, better);
    for (int i = x.first; i < start; ++i)
        extremes.add (i);
    int newest = start;
    for (int i = start; i < bars; ++i)
    {
        extremes.add (i);
        // An equal value also moves newest forward, since only a strictly better old one holds its
        // place. For 5, 7, 7 with a period of 0 barsSinceHighest ends at 0, and for 7, 5 it ends
        // at 1.
        if (! better (x[newest], x[i]))
            newest = i;
        const int n = fixed ? period : nearPeriod (periods[i]);
        out[i] = i - (n == 0 ? newest : extremes.since (std::max (i - n + 1, x.first), i));
    }
    call.give (fixed && period > 0 ? start + period - 1 : start);
}

// The two orders passed as better; below is above with its arguments swapped, so both treat equal
// values the same way.
constexpr auto above = [] (double a, double b) { return formula_windows::isAbove (a, b); };
constexpr auto below = [] (double a, double b) { return formula_windows::isAbove (b, a); };

}

void highestOf (FormulaCall& call)       { extremeValue (call, above, formula_windows::highest); }
void lowestOf (FormulaCall& call)        { extremeValue (call, below, formula_windows::lowest); }
void barsSinceHighest (FormulaCall& call) { extremeBars (call, above); }
void barsSinceLowest (FormulaCall& call)  { extremeBars (call, below); }

//==============================================================================
void barsForSum (FormulaCall& call)
{
    const Series x = call.series (0), limits = call.series (1);
    const int start = call.start ({ x, limits }), bars = call.bars;
    if (start < 0)
        return call.giveInvalid();

    double* out = call.output();
    for (int i = bars - 1; i >= start; --i)
    {
        double sum = 0;
        int from = i;
        // The bounds test must stand first, since the second half already reads x[from].
        while (from >= start && (sum += x[from]) < limits[i])
            --from;
        call.work (i - from);
        // If even the newest bar falls short, there is no result at all and give gets -1.
        if (from < start)                            // and so it would be for every earlier bar
            return call.give (i == bars - 1 ? -1 : i + 1);
        out[i] = i - from + 1;
    }
    call.give (start);
}

// Marks the bars that lead to a signal.
void setBack (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const bool fixed = call.isNumber (1);
    const Series periods = fixed ? Series() : call.series (1);
    const int start = fixed ? x.first : call.start ({ x, periods }), bars = call.bars;
    const int period = fixed ? call.period (1) : 0;
    if (start < 0 || (fixed && (period <= 0 || period > highestPeriod (call, x))))
        return call.giveInvalid();

    double* out = call.output();
    int reached = bars;                              // the signals behind mark every bar down to here
    for (int i = bars - 1; i >= start; --i)
    {
        const int from = i - (fixed ? period : nearPeriod (periods[i])) + 1;
        // A signal at bar 10 with a period of 3 marks bars 8, 9 and 10. Going down, the signals
        // seen so far all lie at or after i, so the lowest start among them is enough to decide
        // whether i is marked. With a fixed period, a signal whose stretch would begin before
        // start marks nothing.
        if (isSet (x[i]) && (! fixed || from >= start))
            reached = std::min (reached, from);
        out[i] = reached <= i ? 1.0 : 0.0;
    }
    call.give (start);
}

namespace {

// A signal silences the bars that follow it, or those before it.
void filterSignals (FormulaCall& call, bool backwards)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const bool fixed = call.isNumber (1);
    const Series periods = fixed ? Series() : call.series (1);
    const int start = fixed ? x.first : call.start ({ x, periods }), bars = call.bars;
    if (start < 0)
        return call.giveInvalid();
    // A negative fixed period becomes 0, and then a signal silences no other bar.
    const auto periodAt = [&] (int i) { return std::max (0, fixed ? call.period (1) : roundPeriod (periods[i])); };

    double* out = call.output();
    if (backwards)
    {
        int silent = bars;
        for (int i = bars - 1; i >= start; --i)
        {
            const bool set = isSet (x[i]);
            out[i] = set && i < silent ? 1.0 : 0.0;
            // Here a silenced signal silences others in turn, while going forward only one that
            // passes does. With signals at bars 3, 5 and 7 and a period of 2, backwards leaves
            // only 7, but forwards leaves 3 and 7.
            if (set)
                silent = std::min (silent, i - periodAt (i));
        }
        return call.give (start);
    }

    // Held in long long because a bar number plus a large period can exceed an int.
    long long silentTo = -1;
    for (int i = start; i < bars; ++i)
    {
        const bool passes = i > silentTo && isSet (x[i]);
        out[i] = passes ? 1.0 : 0.0;
        if (passes)
            silentTo = (long long) i + periodAt (i);
    }
    call.give (start);
}

}

void filter (FormulaCall& call)          { filterSignals (call, false); }
void filterBack (FormulaCall& call)      { filterSignals (call, true); }

//==============================================================================
void barsCount (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    double* out = call.output();
    for (int i = x.first; i < call.bars; ++i)
        out[i] = i - x.first + 1;
    call.give (x.first);
}

void barsSinceFirst (FormulaCall& call)
{
    const Series x = call.series (0);
    int first = x.isValid() ? x.first : call.bars;
    // Written as a negated comparison so that a NaN is passed over too. If no signal is found,
    // first ends at bars and nothing is written.
    while (first < call.bars && ! (std::abs (x[first]) >= 1e-6))
        ++first;
    double* out = call.output();
    for (int i = first; i < call.bars; ++i)
        out[i] = i - first;
    call.give (first);
}

void barsSinceLast (FormulaCall& call)
{
    const Series x = call.series (0);
    int first = -1, last = -1;
    double* out = call.output();
    for (int i = x.isValid() ? x.first : call.bars; i < call.bars; ++i)
    {
        if (std::abs (x[i]) > smallestSignal)
        {
            last = i;
            first = first < 0 ? i : first;
        }
        // Before the first signal last is -1 and this number means nothing, but those bars lie
        // before the first handed to give. Without a signal that stays -1.
        out[i] = i - last;
    }
    call.give (first);
}

// Where X holds, V fills the N bars behind it, or before it for N below 0; all others keep Q.
void setValues (FormulaCall& call)
{
    const Series x = call.series (0), others = call.series (1), counts = call.series (2), values = call.series (3);
    const int start = call.start ({ x, others, counts, values }), bars = call.bars;
    if (start < 0)
        return call.giveInvalid();

    double* out = call.output();
    // Bars filled ahead come up later in this same loop; without this mark they would be
    // overwritten with others[i].
    int filled = -1;                                 // up to there by a signal before
    for (int i = start; i < bars; ++i)
    {
        if (! isSet (x[i]))
        {
            if (i > filled)
                out[i] = others[i];
            continue;
        }
        const int n = wholeNumber (counts[i]);
        // The signal bar itself takes V only for a count of 0. With a signal at bar 10 and V of 7,
        // a count of 3 puts 7 on bars 11 to 13 and a count of -3 on bars 7 to 9, while bar 10
        // shows Q.
        out[i] = n == 0 ? values[i] : others[i];
        if (n < 0)
        {
            const int from = int (std::max<long long> (start, (long long) i + n));
            call.work (i - from);
            std::fill (out + from, out + i, values[i]);
        }
        else if (n > 0)
        {
            // Added in long long and cut at the last bar, so a large count neither overflows nor
            // writes past the output.
            const int to = int (std::min<long long> (bars - 1, (long long) i + n));
            call.work (to - i);
            std::fill (out + i + 1, out + to + 1, values[i]);
            filled = std::max (filled, to);
        }
    }
    call.give (start);
}

}
