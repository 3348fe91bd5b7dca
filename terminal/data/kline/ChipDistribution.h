#pragma once

// At which prices the shares in circulation were bought, as far as the last bars tell: every bar spreads its volume between its
// low and its high, and takes away from all older ones what changed hands. Plain arithmetic; any thread.

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "data/formula/CFormulaData.h"

struct ChipBin { double price = 0, volume = 0; };

// Shares in circulation from a day on.
class CapitalTable
{
public:
    CapitalTable() = default;
    explicit CapitalTable (const std::map<std::string, std::int64_t>& byDate);       // "2023-06-01"
    double at (std::int64_t time) const;             // 0: not known yet on that day

private:
    std::vector<std::pair<std::int64_t, double>> entries;    // day since 1970
};

class ChipDistribution
{
public:
    static constexpr int binCount = 120, window = 120;       // bars that count

    // The bars from `from` to before `to`. `adjusted` brings a price paid at a time to the adjustment of the bars; empty: none.
    using Adjust = std::function<double (double price, std::int64_t time)>;
    void calculate (const FormulaBars&, int from, int to, const CapitalTable&, const Adjust& adjusted);
    void clear();                                    // no bins at all
    void clearChips();                               // bins without chips: the bars do not tell enough

    const std::vector<ChipBin>& getBins() const      { return bins; }       // by rising price
    double getStep() const                           { return step; }
    double getHighest() const                        { return highest; }
    double getLowest() const                         { return lowest; }

    // Figures; not a number where there are no chips.
    double averageCost() const;
    double profitShareAt (double price) const;       // of the chips, those bought at this price or below: 0 to 1
    double costAtPercent (double percent) const;     // the price below which so many chips were bought
    double concentration (double percent, double& high, double& low) const;  // of the middle chips; small: close together

private:
    void addBar (double high, double low, double average, double volume);
    double total() const;

    std::vector<ChipBin> bins;
    double step = 0, highest = 0, lowest = 0;
};
