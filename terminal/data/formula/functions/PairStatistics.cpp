/*
 * Computes covariance, correlation, beta and volatility over a sliding window, afresh for each
 * bar, so no rounding error carries over from one window to the next. For pairs, momentsOf reduces
 * a window to a Moments, and a small function turns that into the result. overPairs runs the
 * windows for two given series, while betaOfReturns first builds returns against the index and
 * then picks bars by the direction of the market. The bar handed to give at the end is the first
 * one with a full window.
 */
#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <vector>

// How two series move together, and how restless one is.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

struct Moments { double covariance = 0, varianceX = 0, varianceY = 0; };

// Both as distances from their first values, so that a constant has no variance at all.
Moments momentsOf (const double* x, const double* y, int n)
{
    // The sum can start at 1 because the first distance is 0. For x of 1, 2, 3 meanX is 1 and
    // varianceX 2/3, since the division is by n and not n - 1. n must be at least 1.
    double meanX = 0, meanY = 0;
    for (int i = 1; i < n; ++i)
    {
        meanX += x[i] - x[0];
        meanY += y[i] - y[0];
    }
    meanX /= n;
    meanY /= n;

    Moments all;
    for (int i = 0; i < n; ++i)
    {
        const double dx = x[i] - x[0] - meanX, dy = y[i] - y[0] - meanY;
        all.covariance += dx * dy;
        all.varianceX += dx * dx;
        all.varianceY += dy * dy;
    }
    all.covariance /= n;
    all.varianceX /= n;
    all.varianceY /= n;
    return all;
}

// A function of the last n pairs; a period that does not fit means all of them.
template <typename Function>
void overPairs (FormulaCall& call, Function&& function)
{
    const Series x = call.series (0), y = call.series (1);
    const int start = call.start ({ x, y }), bars = call.bars;
    if (start < 0 || ! call.isNumber (2) || call.areNumbers())
        return call.giveInvalid();

    int n = call.period (2);
    // With 100 bars and a start of 10, a period of 0 becomes 90, and only the last bar gets a
    // result.
    if (n < 1 || n > bars - start)
        n = bars - start;
    double* out = call.output();
    for (int i = start + n - 1; i < bars; ++i)
    {
        call.work (n);
        out[i] = function (momentsOf (x.values + (i - n + 1), y.values + (i - n + 1), n));
    }
    call.give (start + n - 1);
}

// The second series is the one measured against: 1, 2, 3 over 2, 4, 6 gives 4/3 divided by 8/3, so
// 0.5. A flat second series gives 0.
double slopeOf (const Moments& all)      { return all.varianceY > tiny ? all.covariance / all.varianceY : 0.0; }

// A side of 0 takes every bar of the window, 1 only those where the market rose, -1 only those
// where it fell. A market return of exactly 0 belongs to neither side.
void betaOfReturns (FormulaCall& call, int side)
{
    const auto index = call.otherColumn (call.getSecurity().indexCode, FormulaBars::close);
    const int bars = call.bars, start = index.first, n = call.isNumber (0) ? call.period (0) : 0;
    // There are bars - start - 1 returns, one fewer than closes, and n has to stay below that.
    if (! index.isValid() || n < 2 || n >= bars - start - 1)
        return call.giveInvalid();

    const auto returnsOf = [=] (const double* closes)
    {
        std::vector<double> returns (size_t (bars), 0.0);
        for (int i = start + 1; i < bars; ++i)
            returns[size_t (i)] = std::abs (closes[i - 1]) > tiny ? (closes[i] - closes[i - 1]) / closes[i - 1] : 0.0;
        return returns;
    };
    const auto own = returnsOf (call.column (FormulaBars::close)), market = returnsOf (index.values);

    double* out = call.output();
    std::vector<double> x, y;
    // The first return stands at start + 1, so the first window of n returns ends at start + n.
    for (int i = start + n; i < bars; ++i)
    {
        call.work (n);
        x.clear();
        y.clear();
        for (int k = i - n + 1; k <= i; ++k)
            if (side == 0 || market[size_t (k)] * side > 0)
            {
                x.push_back (own[size_t (k)]);
                y.push_back (market[size_t (k)]);
            }
        out[i] = x.size() < 2 ? 0.0 : slopeOf (momentsOf (x.data(), y.data(), int (x.size())));
    }
    call.give (start + n);
}

}

void correlation (FormulaCall& call)
{
    overPairs (call, [] (const Moments& all)
    {
        const double product = std::sqrt (all.varianceX) * std::sqrt (all.varianceY);
        // When the product is too small to divide by, a moving first series gives 0 and a flat one
        // gives 1.
        return product > tiny ? all.covariance / product : all.varianceX > tiny ? 0.0 : 1.0;
    });
}

void covariance (FormulaCall& call)
{
    overPairs (call, [] (const Moments& all) { return all.covariance; });
}

void betaOfSeries (FormulaCall& call)
{
    // Checked here because overPairs would quietly widen a period that does not fit to all bars,
    // and a slope needs two pairs.
    const int start = call.start ({ call.series (0), call.series (1) });
    const int n = call.isNumber (2) ? call.period (2) : 0;
    if (start < 0 || n < 2 || n > call.bars - start)
        return call.giveInvalid();
    overPairs (call, slopeOf);
}

void beta (FormulaCall& call)            { betaOfReturns (call, 0); }
void betaUp (FormulaCall& call)          { betaOfReturns (call, 1); }
void betaDown (FormulaCall& call)        { betaOfReturns (call, -1); }

void historicalVolatility (FormulaCall& call)
{
    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : 0, periods = call.isNumber (2) ? call.period (2) : 0, bars = call.bars;
    if (! x.isValid() || call.areNumbers() || n <= 0 || periods <= 0 || bars - x.first <= n)
        return call.giveInvalid();

    double* returns = call.scratch();
    for (int i = x.first + 1; i < bars; ++i)
        returns[i] = std::log (x[i] / x[i - 1]);
    double* out = call.output();
    for (int i = x.first + n; i < bars; ++i)
    {
        call.work (n);
        const double* window = returns + (i - n + 1);
        double mean = 0, squares = 0;
        for (int k = 0; k < n; ++k)
            mean += window[k] / n;
        for (int k = 0; k < n; ++k)
            squares += (window[k] - mean) * (window[k] - mean);
        // A deviation of 0.01 per bar with 250 periods becomes about 15.8 percent. With n of 1 the
        // divisor stays 1 and the result is 0.
        out[i] = std::sqrt (squares / std::max (n - 1, 1)) * std::sqrt (double (periods)) * 100.0;
    }
    call.give (x.first + n);
}

}
