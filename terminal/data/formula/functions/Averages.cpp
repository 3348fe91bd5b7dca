/*
 * Computes the moving averages of the formula language, each reading its arguments from the call
 * and answering with the first valid bar or with giveInvalid. Where a period or factor may vary
 * from bar to bar, a number takes a short way through the shared window helpers and a series gets
 * a loop of its own. The recursive ones start from a seed and build each bar on the result before
 * it, so their loops must run forward.
 */
#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>

#include "data/formula/functions/Windows.h"

// Moving averages. A first argument that is a number stands for a series of it.

namespace formula_functions {

using Series = FormulaCall::Series;

void movingAverage (FormulaCall& call)
{
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    const int bars = call.bars;

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        // A full window must fit: with x valid from bar 3 and a period of 5, the first result is
        // at bar 7.
        if (n <= 0 || n > bars - x.first)
            return call.giveInvalid();
        formula_windows::slidingSum (x.values, call.output(), x.first, bars, n, 1.0 / n);
        return call.give (x.first + n - 1);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0 || lengthOfAverage (periods[start]) > bars - start)
        return call.giveInvalid();
    double* out = call.output();
    // Sums over any stretch let the window change its length at each bar without being added up
    // anew.
    const formula_windows::Sums sums (x.values, x.first, bars);
    int first = start;
    for (int i = start; i < bars; ++i)
    {
        const int n = lengthOfAverage (periods[i]);
        // A window that reaches back before x begins makes this bar invalid, and the results
        // written before it no longer count, since valid bars must run on without a gap.
        if (n > i - x.first + 1)
            first = i + 1;
        else
            out[i] = sums.between (i - n + 1, i + 1) / n;
    }
    call.give (first);
}

void exponentialAverage (FormulaCall& call)
{
    const Series x = call.series (0);
    const int bars = call.bars;
    if (! x.isValid() || x.first >= bars - 1)
        return call.giveInvalid();

    if (call.isNumber (1))
    {
        const int n = call.period (1);
        if (n <= 0)
            return call.giveInvalid();
        double* out = call.output();
        out[x.first] = x[x.first];
        // The two weights add up to 1: a period of 9 gives 0.2 to the new value and 0.8 to the
        // last result. The first value of x is the seed and also the first result.
        formula_windows::recur (x.values, out, x.first + 1, bars, 2.0 / (n + 1.0), (n - 1.0) / (n + 1.0), x[x.first]);
        return call.give (x.first);
    }

    const Series periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0 || lengthOfAverage (periods[start]) > bars - start)
        return call.giveInvalid();
    double* out = call.output();
    out[start] = x[start];
    for (int i = start + 1; i < bars; ++i)
    {
        // A period below 1 would give the last result a negative weight; at 1 the result is x
        // itself.
        const double n = std::max (1.0, periods[i]);
        out[i] = ((n - 1.0) * out[i - 1] + 2.0 * x[i]) / (n + 1.0);
    }
    call.give (start);
}

void smoothedAverage (FormulaCall& call)
{
    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : 0, m = call.isNumber (2) ? call.period (2) : 0;
    // m must be smaller than n, so that part lies between 0 and 1 and the last result keeps some
    // weight.
    if (! x.isValid() || call.areNumbers() || m <= 0 || m >= n || x.first >= call.bars - 1)
        return call.giveInvalid();

    const double part = double (m) / n;
    // With n = 3 and m = 1 a new value counts one third. The seed itself is not given out, so the
    // result begins one bar after x.
    formula_windows::recur (x.values, call.output(), x.first + 1, call.bars, part, 1.0 - part, x[x.first]);
    call.give (x.first + 1);
}

void dynamicAverage (FormulaCall& call)
{
    const Series x = call.series (0);
    if (call.isNumber (1))
    {
        if (! x.isValid())
            return call.giveInvalid();
        // Outside 0 to 1 one of the two weights would be negative. At 0 the result stands still,
        // at 1 it equals x.
        const double part = std::clamp (call.number (1), 0.0, 1.0);
        double* out = call.output();
        out[x.first] = x[x.first];
        formula_windows::recur (x.values, out, x.first + 1, call.bars, part, 1.0 - part, x[x.first]);
        return call.give (x.first);
    }

    const Series parts = call.series (1);
    const int start = call.start ({ x, parts });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    out[start] = x[start];
    for (int i = start + 1; i < call.bars; ++i)
    {
        const double part = std::clamp (parts[i], 0.0, 1.0);
        out[i] = part * x[i] + (1.0 - part) * out[i - 1];
    }
    call.give (start);
}

void weightedAverage (FormulaCall& call)
{
    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : 0;
    if (! x.isValid() || n <= 0 || n > call.bars - x.first)
        return call.giveInvalid();

    double* out = call.output();
    // The sum of the weights 1 to n, so 6 for n = 3, where the newest value counts 3/6. It is
    // worked out in double, as the product could overflow an int.
    const double weights = double (n) * (n + 1.0) / 2.0;
    for (int i = x.first + n - 1; i < call.bars; ++i)
    {
        // The window is added up afresh at each bar, so the work grows with n and is reported as
        // such.
        call.work (n);
        const double* window = x.values + (i - n + 1);
        double sum = 0;
        for (int k = 0; k < n; ++k)
            sum += (k + 1) * window[k];
        out[i] = sum / weights;
    }
    call.give (x.first + n - 1);
}

void recursiveAverage (FormulaCall& call)
{
    if (call.areNumbers())
        return call.giveInvalid();
    const Series x = call.series (0), kept = call.series (1), added = call.series (2);
    const int start = call.start ({ x, kept, added });
    if (start < 0)
        return call.giveInvalid();

    double* out = call.output();
    // The first bar acts as if the result before it were 0. The two factors need not add up to 1:
    // with kept 0.5, added 1 and x at 2, the results are 2 and then 3.
    out[start] = added[start] * x[start];
    for (int i = start + 1; i < call.bars; ++i)
        out[i] = kept[i] * out[i - 1] + added[i] * x[i];
    call.give (start);
}

// Follows a steady move fast and a restless one slowly.
void adaptiveAverage (FormulaCall& call)
{
    constexpr double fastest = 0.60215056, slowest = 0.06451613, still = 1e-4;

    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : 0, bars = call.bars;
    if (! x.isValid() || n <= 0 || n >= bars - x.first)
        return call.giveInvalid();

    double* out = call.output();
    double noise = 0;
    // Holds n - 1 steps; the main loop adds the nth at its first bar and from the next bar on
    // drops the oldest, so noise covers n steps at each result.
    for (int i = x.first + 1; i < x.first + n; ++i)
        noise += std::abs (x[i] - x[i - 1]);
    double before = x[x.first + n - 1];
    for (int i = x.first + n; i < bars; ++i)
    {
        noise += std::abs (x[i] - x[i - 1]);
        if (i > x.first + n)
            noise -= std::abs (x[i - n] - x[i - n - 1]);
        // Prices that hardly move would mean dividing by almost nothing, so they count as a steady
        // move. An efficiency of 1 gives a squared factor of about 0.44, one of 0 about 0.004.
        const double efficiency = noise < still ? 1.0 : (x[i] - x[i - n]) / noise;
        const double factor = efficiency * fastest + slowest;
        out[i] = before += factor * factor * (x[i] - before);
    }
    call.give (x.first + n);
}

}
