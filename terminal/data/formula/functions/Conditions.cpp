#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <vector>

// Crossings, ranges, and choices by a condition.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

constexpr double holdsFrom = 1e-4;

bool holds (double condition)        { return std::abs (condition) >= holdsFrom; }

// As the operators "<" and ">=": equal averages differ in their last digit, by where they began.
bool isBelow (double a, double b)    { return a <= b - nearlyNothing; }
bool reaches (double a, double b)    { return a > b - nearlyNothing; }

// How many bars up to each one pass a test: a window is the difference of two.
template <typename Test>
std::vector<int> countPassing (const Series& x, int bars, Test&& test)
{
    std::vector<int> counts (size_t (bars) + 1, 0);
    for (int i = 0; i < bars; ++i)
        counts[size_t (i) + 1] = counts[size_t (i)] + (i >= x.first && test (x[i]) ? 1 : 0);
    return counts;
}

}

void cross (FormulaCall& call)
{
    const Series a = call.series (0), b = call.series (1);
    const int start = call.start ({ a, b });
    if (start < 0)
        return call.giveInvalid();

    double* out = call.output();
    out[start] = 0;
    for (int i = start + 1; i < call.bars; ++i)
        out[i] = double (isBelow (a[i - 1], b[i - 1]) & reaches (a[i], b[i]));
    call.give (start);
}

// A crossing after at least N bars below.
void longCross (FormulaCall& call)
{
    if (call.areNumbers())
        return call.giveInvalid();
    const Series a = call.series (0), b = call.series (1), periods = call.series (2);
    const int start = call.start ({ a, b, periods }), both = call.start ({ a, b });
    if (start < 0)
        return call.giveInvalid();

    double* out = call.output();
    int below = 0;                                   // bars in a row before this one with A below B
    for (int i = both; i < call.bars; ++i)
    {
        if (i >= start)
        {
            const int n = wholePeriod (periods[i]);
            out[i] = n > 0 && below >= n && reaches (a[i], b[i]) ? 1.0 : 0.0;
        }
        below = isBelow (a[i], b[i]) ? below + 1 : 0;
    }
    call.give (start);
}

namespace {

template <typename Test>
void threeWay (FormulaCall& call, Test test)
{
    if (call.areNumbers())
        return call.giveNumber (test (call.number (0), call.number (1), call.number (2)) ? 1.0 : 0.0);

    const Series a = call.series (0), b = call.series (1), c = call.series (2);
    const int start = call.start ({ a, b, c });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
        out[i] = test (a[i], b[i], c[i]) ? 1.0 : 0.0;
    call.give (start);
}

}

void between (FormulaCall& call)
{
    threeWay (call, [] (double a, double b, double c) { return (isBelow (b, a) && isBelow (a, c)) || (isBelow (c, a) && isBelow (a, b)); });
}

void inRange (FormulaCall& call)
{
    threeWay (call, [] (double a, double b, double c) { return isBelow (b, a) && isBelow (a, c); });
}

//==============================================================================
void choose (FormulaCall& call)
{
    if (call.isText (1) || call.isText (2))          // one text for all bars: the newest decides
    {
        const double last = call.lastNumber (0);
        return call.giveArgument (last > CDataArray::missing && holds (last) ? 1 : 2);
    }
    if (call.areNumbers())
        return call.giveNumber (call.number (holds (call.number (0)) ? 1 : 2));

    const Series condition = call.series (0), yes = call.series (1), no = call.series (2);
    if (! condition.isValid())
        return call.giveInvalid();
    const int start = condition.first, bars = call.bars;
    double* out = call.output();

    int first = start, i = start;
    const int settled = std::max ({ start, yes.isValid() ? yes.first : bars, no.isValid() ? no.first : bars });
    for (; i < settled; ++i)
    {
        const auto& taken = holds (condition[i]) ? yes : no;
        if (! taken.isValid())
            return call.giveInvalid();
        if (i < taken.first)
            first = taken.first;
        out[i] = i < taken.first ? CDataArray::missing : taken[i];
    }
    for (; i < bars; ++i)
    {
        const double a = yes[i], b = no[i];
        out[i] = holds (condition[i]) ? a : b;
    }
    call.give (first);
}

void valueWhen (FormulaCall& call)
{
    const Series condition = call.series (0), x = call.series (1);
    if (! condition.isValid())
        return call.giveInvalid();

    double* out = call.output();
    double value = 0;
    int first = condition.first;
    for (int i = condition.first; i < call.bars; ++i)
    {
        if (holds (condition[i]))
        {
            if (! x.isValid())
                return call.giveInvalid();
            if (i < x.first)
                first = x.first;
            else
                value = x[i];
        }
        out[i] = value;
    }
    call.give (first);
}

// X held on all bars from B back to A back; B of 0: from the first one.
void heldBetween (FormulaCall& call)
{
    const Series x = call.series (0), nearer = call.series (1), farther = call.series (2);
    const int start = call.start ({ x, nearer, farther }), bars = call.bars;
    if (start < 0)
        return call.giveInvalid();

    const auto held = countPassing (x, bars, [] (double value) { return std::abs (value) > tiny; });
    const auto back = [] (int bar, double count) { return wholeNumber (bar - count); };
    double* out = call.output();
    for (int i = start; i < bars; ++i)
    {
        int from = back (i, farther[i]), to = back (i, nearer[i]);
        if (from == i)
            from = start;
        if (to < from)
            std::swap (from, to);
        out[i] = from >= x.first && to < bars && held[size_t (to) + 1] - held[size_t (from)] == to - from + 1 ? 1.0 : 0.0;
    }
    call.give (start);
}

// A length between two whole numbers means the same as for COUNT.
static int lengthAt (const FormulaCall& call, const Series& periods, int bar)
{
    const double length = std::abs (periods[bar]);
    return call.isNumber (1) ? wholePeriod (length) : wholeNumber (length + 0.5);
}

void anyOf (FormulaCall& call)
{
    const Series x = call.series (0), periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();

    const auto set = countPassing (x, call.bars, [] (double value) { return std::abs (value) > 1e-6; });
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
    {
        const int n = lengthAt (call, periods, i);
        const int from = n > 0 ? std::max (i - n + 1, x.first) : start;
        out[i] = set[size_t (i) + 1] > set[size_t (from)] ? 1.0 : 0.0;
    }
    call.give (start);
}

void allOf (FormulaCall& call)
{
    const Series x = call.series (0), periods = call.series (1);
    const int start = call.start ({ x, periods });
    if (start < 0)
        return call.giveInvalid();

    const auto unset = countPassing (x, call.bars, [] (double value) { return std::abs (value) < 1e-7; });
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
    {
        const int n = lengthAt (call, periods, i);
        const int from = n > 0 ? i - n + 1 : start;
        out[i] = from >= x.first && unset[size_t (i) + 1] == unset[size_t (from)] ? 1.0 : 0.0;
    }
    call.give (start);
}

// Signals of X1 and X2 take turns.
void alternate (FormulaCall& call)
{
    constexpr double signal = 1e-5;
    const Series x = call.series (0), other = call.series (1);
    if (! x.isValid())
        return call.giveInvalid();

    double* out = call.output();
    bool waiting = false;                            // a signal passed, the other one has not come
    for (int i = x.first; i < call.bars; ++i)
    {
        if (other.isValid() && i >= other.first && std::abs (other[i]) > signal)
            waiting = false;
        out[i] = x[i];
        if (std::abs (x[i]) > signal)
        {
            out[i] = waiting ? 0.0 : x[i];
            waiting = true;
        }
    }
    call.give (x.first);
}

}
