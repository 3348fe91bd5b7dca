#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <random>
#include <vector>

// One value from one or two: arithmetic, rounding, signs.

namespace formula_functions {

using Series = FormulaCall::Series;

namespace {

constexpr double largest = std::numeric_limits<double>::max(), largestPower = std::numeric_limits<float>::max();

template <typename Function>
void ofOne (FormulaCall& call, Function function)
{
    if (call.isNumber (0))
        return call.giveNumber (function (call.number (0)));
    const Series x = call.series (0);
    if (! x.isValid())
        return call.giveInvalid();
    double* out = call.output();
    for (int i = x.first; i < call.bars; ++i)
        out[i] = function (x[i]);
    call.give (x.first);
}

template <typename Function>
void ofTwo (FormulaCall& call, Function function)
{
    if (call.areNumbers())
        return call.giveNumber (function (call.number (0), call.number (1)));
    const Series a = call.series (0), b = call.series (1);
    const int start = call.start ({ a, b });
    if (start < 0)
        return call.giveInvalid();
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
        out[i] = function (a[i], b[i]);
    call.give (start);
}

// Anything above minus infinity has a logarithm of some kind.
double logarithm (double x, double (*function) (double))
{
    return x < std::numeric_limits<double>::lowest() ? -100.0 : function (x);
}

double whole (double x)                  { return std::trunc (settled (x)); }

double remainder (double a, double b)
{
    const double divisor = whole (b);
    return divisor == 0 ? 0.0 : std::fmod (whole (a), divisor);
}

}

void reverse (FormulaCall& call)         { ofOne (call, [] (double x) { return -x; }); }
void absolute (FormulaCall& call)        { ofOne (call, [] (double x) { return std::abs (x); }); }
void negation (FormulaCall& call)        { ofOne (call, [] (double x) { return whole (x) == 0 ? 1.0 : 0.0; }); }
void roundUp (FormulaCall& call)         { ofOne (call, [] (double x) { return std::ceil (settled (x)); }); }
void roundDown (FormulaCall& call)       { ofOne (call, [] (double x) { return std::floor (settled (x)); }); }
void wholePart (FormulaCall& call)       { ofOne (call, whole); }
void fraction (FormulaCall& call)        { ofOne (call, [] (double x) { return settled (x) - whole (x); }); }
void roundHalf (FormulaCall& call)       { ofOne (call, [] (double x) { return std::round (settled (2 * x) / 2); }); }
void sine (FormulaCall& call)            { ofOne (call, [] (double x) { return std::sin (x); }); }
void cosine (FormulaCall& call)          { ofOne (call, [] (double x) { return std::cos (x); }); }
void tangent (FormulaCall& call)         { ofOne (call, [] (double x) { return std::tan (x); }); }
void arcSine (FormulaCall& call)         { ofOne (call, [] (double x) { return std::asin (std::clamp (x, -1.0, 1.0)); }); }
void arcCosine (FormulaCall& call)       { ofOne (call, [] (double x) { return std::acos (std::clamp (x, -1.0, 1.0)); }); }
void arcTangent (FormulaCall& call)      { ofOne (call, [] (double x) { return std::atan (x); }); }
void decimalLogarithm (FormulaCall& call) { ofOne (call, [] (double x) { return logarithm (x, std::log10); }); }
void naturalLogarithm (FormulaCall& call) { ofOne (call, [] (double x) { return logarithm (x, std::log); }); }
void squareRoot (FormulaCall& call)      { ofOne (call, [] (double x) { return std::sqrt (std::max (0.0, x)); }); }

void exponential (FormulaCall& call)
{
    constexpr double highestExponent = 80;
    if (call.isNumber (0) && call.number (0) > highestExponent)
        return call.giveNumber (largest);
    ofOne (call, [] (double x) { return std::min (std::exp (x), largest); });
}

// A series is coarser: its values carry the rounding of prices.
void sign (FormulaCall& call)
{
    const double least = call.isNumber (0) ? 1e-6 : 5e-5;
    ofOne (call, [least] (double x) { return x > least ? 1.0 : x < -least ? -1.0 : 0.0; });
}

void randomNumber (FormulaCall& call)
{
    if (! call.isNumber (0))
        return call.giveInvalid();
    thread_local std::minstd_rand generator;
    const int highest = std::max (std::abs (wholeNumber (std::round (call.number (0)))), 1);
    call.giveNumber (std::uniform_int_distribution<int> (1, highest) (generator));
}

void larger (FormulaCall& call)          { ofTwo (call, [] (double a, double b) { return b > a || a != a ? b : a; }); }
void smaller (FormulaCall& call)         { ofTwo (call, [] (double a, double b) { return b < a || a != a ? b : a; }); }

void modulo (FormulaCall& call)
{
    if (call.isNumber (1) && ! call.isNumber (0))
    {
        const double divisor = call.period (1);
        return ofOne (call, [divisor] (double x) { return remainder (x, divisor); });
    }
    ofTwo (call, remainder);
}

void power (FormulaCall& call)
{
    constexpr double highestExponent = 10'000;
    if (call.isNumber (1))
    {
        const double exponent = std::min (call.number (1), highestExponent);
        return ofOne (call, [exponent] (double x) { return std::min (std::pow (x, exponent), largestPower); });
    }
    ofTwo (call, [] (double x, double exponent) { return std::min (std::pow (x, exponent), largestPower); });
}

// The series without its waves shorter than N bars. The straight line from its first to its last value is taken out
// first: a wave has no beginning and no end.
void smoothWaves (FormulaCall& call)
{
    const Series x = call.series (0);
    const int n = call.isNumber (1) ? call.period (1) : 0, bars = call.bars, count = x.isValid() ? bars - x.first : 0;
    if (n < 1 || count < 3)
        return call.giveInvalid();

    const double start = x[x.first], rise = (x[bars - 1] - start) / (count - 1);
    std::vector<double> rest (static_cast<size_t> (count)), cosines (static_cast<size_t> (count)), sines (static_cast<size_t> (count));
    double mean = 0;
    for (int i = 0; i < count; ++i)
    {
        const auto at = size_t (i);
        rest[at] = x[x.first + i] - start - rise * i;
        mean += rest[at] / count;
        cosines[at] = std::cos (2.0 * std::numbers::pi * i / count);
        sines[at] = std::sin (2.0 * std::numbers::pi * i / count);
    }

    double* out = call.output() + x.first;
    for (int i = 0; i < count; ++i)
        out[i] = start + rise * i + mean;
    for (int wave = 1; wave <= std::min (count / n, count / 2); ++wave)
    {
        call.work (4LL * count);
        double a = 0, b = 0;
        for (int i = 0, angle = 0; i < count; ++i, angle = (angle + wave) % count)
        {
            a += rest[size_t (i)] * cosines[size_t (angle)];
            b += rest[size_t (i)] * sines[size_t (angle)];
        }
        const double share = (wave * 2 == count ? 1.0 : 2.0) / count;
        for (int i = 0, angle = 0; i < count; ++i, angle = (angle + wave) % count)
            out[i] += share * (a * cosines[size_t (angle)] + b * sines[size_t (angle)]);
    }
    call.give (x.first);
}

}
