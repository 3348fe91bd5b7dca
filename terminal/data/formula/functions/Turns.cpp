#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "data/formula/functions/Windows.h"

// Where prices turn: the zig-zag with its peaks and troughs, and the parabolic stops.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

struct Point { int bar = 0; double value = 0; };

struct Prices
{
    const double* lows = nullptr;                    // or the one series there is
    const double* highs = nullptr;                   // null: a single series
    int first = 0;
};

class ZigZag
{
public:
    ZigZag (const Prices& p, int count, double change, bool isAbsolute)
        : prices (p), bars (count), limit (isAbsolute ? change : change / 100.0), absolute (isAbsolute)
    {
    }

    double* out = nullptr;                           // draws the line; without it the turns are collected
    bool flat = false;                               // between 0 and 1
    std::vector<Point> peaks, troughs;

    void run()
    {
        last = { prices.first, low (prices.first) };
        candidate = last;
        if (out != nullptr)
            out[last.bar] = flat ? 0.0 : last.value;
        double highest = last.value, lowest = last.value;
        bool decided = false;

        for (int i = prices.first + 1; i < bars; ++i)
        {
            const double l = low (i), h = high (i);
            if (! decided)
            {
                if (l < lowest)
                {
                    lowest = l;
                    candidate = { i, l };
                    rising = false;
                    decided = falls (last.value, l);
                }
                if (h > highest && (! decided || rises (last.value, h)))
                {
                    highest = h;
                    candidate = { i, h };
                    rising = true;
                    decided = rises (last.value, h);
                }
            }
            else if (rising)
            {
                const bool extended = h > candidate.value;
                if (extended)
                    candidate = { i, h };
                if ((! extended || prices.highs == nullptr) && falls (candidate.value, l))
                    turn ({ i, l });
            }
            else if (l < candidate.value)
                candidate = { i, l };
            else if (rises (candidate.value, h))
                turn ({ i, h });
        }

        if (last.bar >= bars - 1)
            return;
        if (out != nullptr || candidate.bar < bars - 1)
            close();
        if (out != nullptr && candidate.bar < bars - 1)
            draw (candidate, { bars - 1, rising ? low (bars - 1) : high (bars - 1) });
    }

private:
    static double apart (double value)               // from 0, by which it may be divided
    {
        constexpr double least = 0.0010000000474974513;
        return value >= 0 && value < 0.001 ? least : value < 0 && value > -0.001 ? -least : value;
    }
    double low (int bar) const           { return apart (prices.lows[bar]); }
    double high (int bar) const          { return prices.highs != nullptr ? apart (prices.highs[bar]) : low (bar); }
    bool falls (double from, double to) const    { return (absolute ? from - to : (from - to) / from) >= limit; }
    bool rises (double from, double to) const    { return (absolute ? to - from : (to - from) / from) >= limit; }

    void turn (const Point& next)
    {
        close();
        last = candidate;
        candidate = next;
        rising = ! rising;
    }

    void close()
    {
        if (out != nullptr)
            draw (last, candidate);
        else
            (rising ? peaks : troughs).push_back (candidate);
    }

    void draw (Point from, Point to)
    {
        if (flat)
        {
            const bool falling = from.value > to.value;
            from.value = falling ? 1 : 0;
            to.value = falling ? 0 : 1;
        }
        if (flat && from.bar == prices.first)
            out[from.bar] = from.value;
        for (int i = from.bar + 1; i < to.bar; ++i)
            out[i] = from.value + (i - from.bar) * (to.value - from.value) / (to.bar - from.bar);
        out[to.bar] = to.value;
    }

    const Prices prices;
    const int bars;
    const double limit;
    const bool absolute;
    Point last, candidate;                           // the last turn, and where the next one may be
    bool rising = true;
};

// A number as first argument names a price: open, high, low, close, or highs and lows together.
bool readPrices (FormulaCall& call, bool priceCodes, Prices& prices)
{
    if (! priceCodes || ! call.isNumber (0))
    {
        const Series x = call.series (0);
        prices = { x.values, nullptr, x.first };
        return x.isValid();
    }

    const int code = call.period (0);
    if (code < 0 || code > 4 || call.bars == 0 || ! (call.number (1) > tiny))
        return false;
    prices.lows = call.column (code == 4 ? int (FormulaBars::low) : code);
    prices.highs = code == 4 ? call.column (FormulaBars::high) : nullptr;
    return true;
}

void zigzag (FormulaCall& call, bool absolute, bool flat)
{
    Prices prices;
    if (! call.isNumber (1) || ! readPrices (call, ! absolute, prices))
        return call.giveInvalid();
    ZigZag line (prices, call.bars, call.number (1), absolute);
    line.out = call.output();
    line.flat = flat;
    line.run();
    call.give (prices.first);
}

void selectTurn (FormulaCall& call, bool absolute, bool peaks, bool distance)
{
    Prices prices;
    const int which = call.isNumber (2) ? call.period (2) : 0;
    const bool priceCode = ! absolute && call.isNumber (0);
    if (! call.isNumber (1) || which < 1 || (call.areNumbers() && ! priceCode) || (! priceCode && call.period (1) < 1)
        || ! readPrices (call, ! absolute, prices))
        return call.giveInvalid();

    ZigZag line (prices, call.bars, call.number (1), absolute);
    line.run();
    const auto& turns = peaks ? line.peaks : line.troughs;
    if (int (turns.size()) < which)
        return call.giveInvalid();

    double* out = call.output();
    for (size_t i = size_t (which - 1); i < turns.size(); ++i)
    {
        const auto& chosen = turns[i + 1 - size_t (which)];
        const int end = i + 1 < turns.size() ? turns[i + 1].bar : call.bars;
        for (int bar = turns[i].bar; bar < end; ++bar)
            out[bar] = distance ? double (bar - chosen.bar) : chosen.value;
    }
    call.give (turns[size_t (which - 1)].bar);
}

}

void zig (FormulaCall& call)                     { zigzag (call, false, false); }
void zigAbsolute (FormulaCall& call)             { zigzag (call, true, false); }
void flatZig (FormulaCall& call)                 { zigzag (call, false, true); }
void flatZigAbsolute (FormulaCall& call)         { zigzag (call, true, true); }
void peak (FormulaCall& call)                    { selectTurn (call, false, true, false); }
void peakBars (FormulaCall& call)                { selectTurn (call, false, true, true); }
void trough (FormulaCall& call)                  { selectTurn (call, false, false, false); }
void troughBars (FormulaCall& call)              { selectTurn (call, false, false, true); }
void peakAbsolute (FormulaCall& call)            { selectTurn (call, true, true, false); }
void peakBarsAbsolute (FormulaCall& call)        { selectTurn (call, true, true, true); }
void troughAbsolute (FormulaCall& call)          { selectTurn (call, true, false, false); }
void troughBarsAbsolute (FormulaCall& call)      { selectTurn (call, true, false, true); }

//==============================================================================
namespace {

struct StopArguments { int n = 0; double step = 0, limit = 0; };

bool readStop (const FormulaCall& call, StopArguments& read)
{
    if (! call.areNumbers())
        return false;
    read = { call.period (0), call.number (1) / 100.0, call.number (2) / 100.0 };
    return read.n > 1 && read.n < call.bars && call.number (1) > tiny && call.number (2) > tiny;
}

void parabolicStop (FormulaCall& call, bool turnsOnly)
{
    StopArguments given;
    if (! readStop (call, given))
        return call.giveInvalid();

    const int n = given.n, bars = call.bars;
    const double* highs = call.column (FormulaBars::high);
    const double* lows = call.column (FormulaBars::low);
    double* highest = call.scratch();
    double* lowest = call.scratch();
    double* other = call.scratch();
    formula_windows::highest (highs, highest, other, 0, bars, n);
    formula_windows::lowest (lows, lowest, other, 0, bars, n);

    double* stops = turnsOnly ? other : call.output();
    double* turns = turnsOnly ? call.output() : nullptr;
    if (turnsOnly)
        std::fill (turns, turns + bars, 0.0);
    bool up = lows[0] + highs[0] >= lows[1] + highs[1];
    double factor = given.step;
    stops[n] = up ? lowest[n - 1] : highest[n - 1];
    const auto mark = [&] (int bar) { if (turnsOnly) turns[bar] = up ? 1.0 : -1.0; };
    mark (n);

    if (n + 1 < bars)
        stops[n + 1] = stops[n] + ((up ? highest[n] : lowest[n]) - stops[n]) * factor;
    for (int i = n + 1; i + 1 < bars; ++i)
    {
        if (up ? stops[i] < lows[i] : stops[i] > highs[i])
        {
            if (up ? highs[i + 1] > highest[i] : lows[i + 1] < lowest[i])
                factor = std::min (factor + given.step, given.limit);
            stops[i + 1] = stops[i] + ((up ? highest[i] : lowest[i]) - stops[i]) * factor;
            continue;
        }
        stops[i + 1] = up ? highest[i] : lowest[i];
        up = ! up;
        factor = given.step;
        mark (i + 1);
    }
    call.give (n);
}

}

void stopAndReverse (FormulaCall& call)          { parabolicStop (call, false); }
void stopTurns (FormulaCall& call)               { parabolicStop (call, true); }

void stopOnBars (FormulaCall& call)
{
    StopArguments given;
    if (! readStop (call, given))
        return call.giveInvalid();

    const int n = given.n;
    const double* highs = call.column (FormulaBars::high);
    const double* lows = call.column (FormulaBars::low);
    double stop = *std::min_element (lows, lows + n), extreme = *std::max_element (highs, highs + n), factor = given.step;
    bool up = true;
    double* out = call.output();
    for (int i = n; i < call.bars; ++i)
    {
        const double low = std::min (lows[i], lows[i - 1]), high = std::max (highs[i], highs[i - 1]);
        const bool reverses = up ? stop > lows[i] : highs[i] > stop;
        if (reverses)
        {
            stop = up ? std::max (extreme - (extreme - low) * given.step, high) : low;
            extreme = up ? lows[i] : highs[i];
            factor = given.step;
            up = ! up;
        }
        else
        {
            if (up ? highs[i] > extreme : lows[i] < extreme)
            {
                extreme = up ? highs[i] : lows[i];
                factor = std::min (factor + given.step, given.limit);
            }
            stop = up ? std::min (stop + (extreme - stop) * factor, low) : std::max (stop - (stop - extreme) * factor, high);
        }
        out[i] = stop;
    }
    call.give (n);
}

}
