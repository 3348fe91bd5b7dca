#include "data/kline/ChipDistribution.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>

#include "data/formula/BarTimes.h"

namespace {

constexpr double unknownPrice = std::numeric_limits<double>::quiet_NaN(), samePrice = 0.00001, priceStep = 0.01;

std::int64_t dayOf (const std::string& date)
{
    int year = 0, month = 0, day = 0;
    if (std::sscanf (date.c_str(), "%d-%d-%d", &year, &month, &day) != 3)
        return 0;
    return bar_times::dayOfDate ({ year, month, day });
}

bool isPrice (double value)                          { return value > CDataArray::missing && value < CDataArray::nothing; }
long long tenThousandths (double price)              { return (long long) std::floor (price * 10'000 + 0.5); }

}

CapitalTable::CapitalTable (const std::map<std::string, std::int64_t>& byDate)
{
    for (const auto& [date, shares] : byDate)
        entries.emplace_back (dayOf (date), double (shares));
}

double CapitalTable::at (std::int64_t time) const
{
    const auto after = std::upper_bound (entries.begin(), entries.end(), bar_times::dayOf (time),
                                         [] (std::int64_t day, const auto& entry) { return day < entry.first; });
    return after == entries.begin() ? 0.0 : std::prev (after)->second;
}

//==============================================================================
void ChipDistribution::clear()
{
    bins.clear();
    step = highest = lowest = 0;
}

void ChipDistribution::clearChips()
{
    bins.assign (binCount, {});
    step = highest = lowest = 0;
}

void ChipDistribution::calculate (const FormulaBars& bars, int from, int to, const CapitalTable& capital, const Adjust& adjusted)
{
    constexpr double mostTurnover = 0.99f;

    clearChips();
    const double* high = bars.column (FormulaBars::high);
    const double* low = bars.column (FormulaBars::low);
    const double* volume = bars.column (FormulaBars::volume);
    const double* amount = bars.column (FormulaBars::amount);
    const auto counts = [&] (int i) { return isPrice (high[i]) && isPrice (low[i]) && high[i] >= low[i]; };

    bool any = false;
    for (int i = from; i < to; ++i)
        if (counts (i))
        {
            highest = any ? std::max (highest, high[i]) : high[i];
            lowest = any ? std::min (lowest, low[i]) : low[i];
            any = true;
        }
    if (! any)
        return;
    step = std::max ((highest - lowest) / (binCount - 1), priceStep);
    for (int i = 0; i < binCount; ++i)
        bins[size_t (i)].price = highest - (binCount - 1 - i) * step;

    for (int i = from; i < to; ++i)
    {
        const double shares = capital.at (bars.time[size_t (i)]);
        if (! counts (i) || ! (volume[i] > 0) || shares <= 0)
            continue;
        const double kept = 1.0 - std::min (volume[i] / shares, mostTurnover), average = amount[i] / volume[i];
        for (auto& bin : bins)
            bin.volume *= kept;
        addBar (high[i], low[i], adjusted ? adjusted (average, bars.time[size_t (i)]) : average, volume[i]);
    }
}

// A triangle between low and high with its top at the average price.
void ChipDistribution::addBar (double high, double low, double average, double volume)
{
    const double span = high - low;
    const double share = volume / std::max (1.0, std::floor (span / step + 1e-6));
    if (span < step + samePrice)
    {
        // Too narrow for a triangle: the bin at the high, or the next one above.
        const auto place = std::find_if (bins.begin(), bins.end(), [high] (const ChipBin& bin)
                                         { return tenThousandths (bin.price) >= tenThousandths (high); });
        if (place != bins.end())
            place->volume += share;
        return;
    }

    for (auto bin = bins.rbegin(); bin != bins.rend() && bin->price >= low; ++bin)
    {
        if (bin->price > high + samePrice)
            continue;
        const double toHigh = std::abs (high - bin->price), toLow = std::abs (low - bin->price);
        if (bin->price > average - samePrice)
            bin->volume += toHigh > samePrice ? share / (high - average) * toHigh : 0;
        else
            bin->volume += toLow > samePrice ? share / (average - low) * toLow : 0;
    }
}

//==============================================================================
// Whole shares count.
double ChipDistribution::total() const
{
    double sum = 0;
    for (const auto& bin : bins)
        sum += std::floor (bin.volume);
    return sum;
}

double ChipDistribution::averageCost() const
{
    double weighted = 0;
    for (const auto& bin : bins)
        weighted += std::floor (bin.volume) * bin.price;
    const double all = total();
    return all > 0 ? weighted / all : unknownPrice;
}

double ChipDistribution::profitShareAt (double price) const
{
    double below = 0;
    for (const auto& bin : bins)
        below += bin.price <= price + 1e-9 ? std::floor (bin.volume) : 0;
    const double all = total();
    return all > 0 ? below / all : unknownPrice;
}

double ChipDistribution::costAtPercent (double percent) const
{
    const double all = total();
    if (! (all > 0))
        return unknownPrice;
    const double wanted = std::clamp (percent, double (0.001f), double (99.99f));
    const bool fromTop = wanted > 50;
    const double target = (fromTop ? 100 - wanted : wanted) / 100 * all;

    double sum = 0;
    for (size_t i = 0; i < bins.size(); ++i)
    {
        const auto& bin = bins[fromTop ? bins.size() - 1 - i : i];
        sum += std::floor (bin.volume);
        if (sum > target)
        {
            const double back = step * (sum - target) / bin.volume;
            return fromTop ? bin.price + back : bin.price - back;
        }
    }
    return unknownPrice;
}

double ChipDistribution::concentration (double percent, double& high, double& low) const
{
    const double left = (100 - percent) / 2, a = costAtPercent (left), b = costAtPercent (100 - left);
    high = std::max (a, b);
    low = std::min (a, b);
    const double top = std::round (high * 100), bottom = std::round (low * 100);
    return top + bottom > 0 ? (top - bottom) / (top + bottom) * 100 : unknownPrice;
}
