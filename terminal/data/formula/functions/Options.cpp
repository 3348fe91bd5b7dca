#include "data/formula/functions/Functions.h"

#include <algorithm>
#include <cmath>

// European options by Black and Scholes, those on futures by Black.

namespace formula_functions {

namespace {

constexpr double twoPi = 6.28318530718;

double density (double x)        { return std::exp (-x * x / 2.0) / std::sqrt (twoPi); }

double normal (double x)
{
    const double k = 1.0 / (1.0 + 0.2316419 * std::abs (x));
    const double tail = density (x) * k * (0.31938153 + k * (-0.356563782 + k * (1.781477937 + k * (-1.821255978 + k * 1.330274429))));
    return x >= 0 ? 1.0 - tail : tail;
}

struct Option
{
    int kind = 0;                                    // 0 call, 1 put; 2 and 3 the same on a future
    double days = 0, price = 0, strike = 0, interest = 0, volatility = 0, dividend = 0;      // the last three in percent

    bool isPut() const           { return (kind & 1) != 0; }
};

struct Terms
{
    explicit Terms (const Option& o)
    {
        t = (std::trunc (o.days) + 1.0) / 365.0;
        r = o.interest / 100.0;
        v = o.volatility / 100.0;
        q = o.kind < 2 ? o.dividend / 100.0 : r;     // a future costs nothing to hold, as if it paid the interest
        price = o.price;
        root = std::sqrt (t);
        d1 = (std::log (price / o.strike) + (v * v / 2.0 + r - q) * t) / (v * root);
        d2 = d1 - v * root;
        paid = q > tiny ? std::exp (-q * t) : 1.0;
        strike = o.strike * std::exp (-r * t);
    }
    double t, r, v, q, price, root, d1, d2, paid, strike;
};

double worth (const Option& o)
{
    const Terms x (o);
    const double held = x.price * x.paid;
    return std::max (0.0, o.isPut() ? x.strike * normal (-x.d2) - held * normal (-x.d1) : held * normal (x.d1) - x.strike * normal (x.d2));
}

double delta (const Option& o)
{
    const Terms x (o);
    return (normal (x.d1) - (o.isPut() ? 1.0 : 0.0)) * x.paid;
}

double gamma (const Option& o)
{
    const Terms x (o);
    return density (x.d1) / (x.price * x.v * x.root) * x.paid;
}

double theta (const Option& o)
{
    const Terms x (o);
    const double side = o.isPut() ? -1.0 : 1.0;
    double decay = -x.price * density (x.d1) * x.v / (2.0 * x.root) * x.paid - side * x.r * x.strike * normal (side * x.d2);
    if (x.q > tiny)
        decay += side * x.q * x.price * x.paid * normal (side * x.d1);
    return decay / 365.0;
}

double vega (const Option& o)
{
    const Terms x (o);
    return x.root * x.price * density (x.d1) * x.paid / 90.0;
}

double rho (const Option& o)
{
    const Terms x (o);
    const double side = o.isPut() ? -1.0 : 1.0;
    return side * x.strike * x.t * normal (side * x.d2) / 365.0;
}

// The volatility at which the option is worth what it costs. Its worth grows with it, so halving finds it.
double impliedVolatility (Option o)
{
    const double cost = o.volatility;
    double low = 0.001, high = 1000.0;
    const auto worthAt = [&o] (double volatility) { o.volatility = volatility; return worth (o); };
    if (! (worthAt (low) <= cost && cost <= worthAt (high)))
        return CDataArray::missing;
    for (int i = 0; i < 60; ++i)
    {
        const double middle = (low + high) / 2.0;
        (worthAt (middle) < cost ? low : high) = middle;
    }
    return (low + high) / 2.0;
}

// (O, T, P, X, I, V, D): T, P, X and V may change from bar to bar.
void ofOption (FormulaCall& call, double (*function) (const Option&))
{
    const auto calculate = [&call, function] (double days, double price, double strike, double volatility)
    {
        if (! (volatility > tiny && price > tiny))
            return tiny;
        return function ({ std::clamp (wholeNumber (call.number (0)), 0, 3), std::max (days, 0.0), price, strike, call.number (4),
                           volatility, call.number (6) });
    };

    if (call.areNumbers())
        return call.giveNumber (calculate (call.number (1), call.number (2), call.number (3), call.number (5)));
    const auto days = call.series (1), price = call.series (2), strike = call.series (3), volatility = call.series (5);
    const int start = call.start ({ days, price, strike, volatility });
    if (start < 0)
        return call.giveInvalid();
    call.work (50LL * call.bars);
    double* out = call.output();
    for (int i = start; i < call.bars; ++i)
        out[i] = calculate (days[i], price[i], strike[i], volatility[i]);
    call.give (start);
}

}

void optionPrice (FormulaCall& call)         { ofOption (call, worth); }
void optionDelta (FormulaCall& call)         { ofOption (call, delta); }
void optionGamma (FormulaCall& call)         { ofOption (call, gamma); }
void optionTheta (FormulaCall& call)         { ofOption (call, theta); }
void optionVega (FormulaCall& call)          { ofOption (call, vega); }
void optionRho (FormulaCall& call)           { ofOption (call, rho); }

void optionVolatility (FormulaCall& call)
{
    call.work (5000LL * call.bars);
    ofOption (call, [] (const Option& o) { return impliedVolatility (o); });
}

}
