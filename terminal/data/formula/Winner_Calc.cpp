/*
 * Models who holds shares at which price, bar by bar, and answers one question at each bar.
 * compute drives it all: prepare fixes the number of shares and the grid of price buckets, then
 * each bar is added to `now`, and for the questions about older chips the bar `age` places back is
 * added to `before`. Each addition shrinks the older chips by the bar's turnover rate. Answers are
 * read after the bar has been added, so the bar's own buyers count.
 */
#include "data/formula/Winner_Calc.h"

#include <algorithm>
#include <cmath>

namespace {

// Kept in single precision: the figures on the user's screen have always been these.
constexpr double narrowest = 0.01f, fullestBar = 0.99f, almostAll = 0.9999f;
constexpr double lowestPercent = 0.0001f, highestPercent = 99.99f;
constexpr double tiny = 1.1754943508222875e-38;
constexpr int widestSpread = 499, estimateBars = 220;

}

void Winner_Calc::Distribution::clear (int count)
{
    buckets.assign (size_t (count), 0.0);
    // The used range starts out reversed, so loops over it do nothing and the first add sets both
    // ends. This needs a count of at least 2, which compute makes sure of.
    lowestUsed = count - 1;
    highestUsed = 0;
    total = 0;
}

// Everyone sells the same part of what he holds, and the buyers' chips spread evenly over the bar's prices.
void Winner_Calc::Distribution::add (int first, int span, double rate)
{
    const double kept = 1.0 - rate;
    for (int i = lowestUsed; i <= highestUsed; ++i)
        buckets[size_t (i)] *= kept;
    // Follows the sum of the buckets: two bars with a rate of 0.2 give 0.2 and then 0.36. The
    // total stays below 1.
    total = total * kept + rate;

    lowestUsed = std::min (lowestUsed, first);
    highestUsed = std::max (highestUsed, first + span - 1);
    for (int i = first; i < first + span; ++i)
        buckets[size_t (i)] += rate / span;
}

double Winner_Calc::Distribution::upTo (int bucket) const
{
    double sum = 0;
    for (int i = lowestUsed; i <= std::min (bucket, highestUsed); ++i)
        sum += buckets[size_t (i)];
    return sum;
}

//==============================================================================
void Winner_Calc::prepare (const FormulaBars& bars, double capital)
{
    const int size = bars.size();
    const double* volumes = bars.column (FormulaBars::volume);
    shares = capital;
    // Written with a negation so that a NaN is replaced as well. Without a usable capital the
    // shares are estimated from the last bars: 220 bars of equal volume v give 2.2 v, a rate of
    // about 0.45 each.
    if (! (shares >= 1.0))
    {
        shares = 0;
        for (int i = std::max (0, size - estimateBars); i < size; ++i)
            shares += volumes[i] / 100.0;
    }

    double highest = 0;
    bars.highLow (-1, lowest, highest);
    // Prices from 10 to 12 would need steps of 0.004, so the width is 0.01 and there are 202
    // buckets. Wider ranges get wider buckets, which keeps the count at about 501 at most.
    width = std::max ((highest - lowest) / widestSpread, narrowest);
    count = width < 1e300 ? int ((highest - lowest) / width) + 2 : 0;    // 0: prices that are none
}

double Winner_Calc::rateOf (const FormulaBars& bars, int bar) const
{
    const double rate = shares > 0 ? bars.column (FormulaBars::volume)[bar] / shares : fullestBar;
    // A rate below 1 leaves some of the older chips in place. The 0.0 must stand first in max, as
    // that turns a NaN into 0.
    return std::min (fullestBar, std::max (0.0, rate));
}

void Winner_Calc::addBar (Distribution& to, const FormulaBars& bars, int bar) const
{
    const double low = bars.column (FormulaBars::low)[bar], high = bars.column (FormulaBars::high)[bar];
    const int span = std::clamp (int ((high - low) / width), 1, count);
    // Adding 0.9 rounds up nearly always: a low 5.5 widths above the lowest price starts in bucket
    // 6. The upper limit keeps the whole span inside the buckets.
    const int first = std::clamp (int ((low - lowest) / width + 0.9), 0, count - span);
    to.add (first, span, rateOf (bars, bar));
}

// Few bars lie within few buckets, and those depend on prices of years ago: each bar is asked by itself.
double Winner_Calc::winnerSince (const FormulaBars& bars, int from, int to, double price) const
{
    double kept = 1.0, held = 0, inProfit = 0;       // newest first: of the chips of a bar, what its buyers still hold
    for (int i = to; i >= from; --i)
    {
        const double low = bars.column (FormulaBars::low)[i], high = bars.column (FormulaBars::high)[i];
        // With a rate of 0.2 at each bar, the newest bar counts 0.2 and the one before it 0.16.
        const double part = kept * rateOf (bars, i);
        held += part;
        // The test against high comes first, so a bar with equal high and low never reaches the
        // division.
        inProfit += part * (price >= high ? 1.0 : price > low ? (price - low) / (high - low) : 0.0);
        kept -= part;
    }
    return held > tiny ? inProfit / held : 1.0;
}

double Winner_Calc::winnerAt (const Distribution& chips, double price) const
{
    if (chips.total < tiny)
        return 1.0;
    if (! (price >= lowest))
        return 0.0;
    // The cap keeps a huge price within the range of int.
    const int bucket = int (std::min ((price - lowest) / width, 1e6));
    if (bucket >= chips.highestUsed)
        return 1.0;
    // Stays just under 1, which is kept for prices that reach the highest bucket in use.
    return bucket < chips.lowestUsed ? 0.0 : std::min (almostAll, chips.upTo (bucket) / chips.total);
}

double Winner_Calc::costAt (const Distribution& chips, double percent) const
{
    const double part = std::min (highestPercent, std::max (lowestPercent, percent));
    // Walks from the nearer end: 80 percent is looked for from above, with 20 percent of the total
    // as target.
    const bool fromBelow = part <= 50.0;
    const double target = (fromBelow ? part : 100.0 - part) / 100.0 * chips.total;
    const int from = fromBelow ? chips.lowestUsed : chips.highestUsed, step = fromBelow ? 1 : -1;

    double sum = 0;
    for (int i = from; i >= chips.lowestUsed && i <= chips.highestUsed; i += step)
    {
        const double held = chips.buckets[size_t (i)];
        sum += held;
        // Steps back by the part of the bucket that went past the target. From below, with bucket
        // 7 holding 0.1 and the sum 0.04 too far, the place is 6.6.
        if (sum > target)
            return (i - step * (held < tiny ? 0.0 : (sum - target) / held)) * width + lowest;
    }
    return (fromBelow ? chips.highestUsed + 1 : chips.lowestUsed - 1) * width + lowest;
}

//==============================================================================
int Winner_Calc::compute (const FormulaBars& bars, double capital, Question question, const double* arguments, int first,
                          int age, double* out)
{
    const int size = bars.size();
    if (size == 0 || first < 0)
        return -1;

    prepare (bars, capital);
    if (count < 2)
        return -1;
    now.clear (count);
    before.clear (count);
    // Before bar `age` nothing has been added to `before`.
    if (question == olderWinner || question == olderPart)
        first = std::max (first, age);

    double kept = 1.0;                               // of the chips bought before, what their buyers still hold
    for (int i = 0; i < size; ++i)
    {
        addBar (now, bars, i);
        // Relies on the enum's order: olderWinner and olderPart are the two that come after
        // recentWinner.
        if (question > recentWinner)
        {
            kept *= 1.0 - rateOf (bars, i);
            if (i >= age)
            {
                addBar (before, bars, i - age);
                // At bar 5 with an age of 2, `before` ends with bar 3, and kept is what the sales
                // of bars 4 and 5 leave of it.
                kept = 1.0;
                for (int k = i - age + 1; k <= i; ++k)
                    kept *= 1.0 - rateOf (bars, k);
            }
        }
        if (i < first)
            continue;

        switch (question)
        {
            case cost:          out[i] = costAt (now, arguments[i]); break;
            case winner:        out[i] = winnerAt (now, arguments[i]); break;
            case olderWinner:   out[i] = winnerAt (before, arguments[i]); break;
            case olderPart:     out[i] = now.total > tiny ? before.total * kept / now.total : 0.0; break;
            case recentWinner:  out[i] = winnerSince (bars, std::max (0, i - age + 1), i, arguments[i]); break;
        }
    }
    return first < size ? first : -1;
}
