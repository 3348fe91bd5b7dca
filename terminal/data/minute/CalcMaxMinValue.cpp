/*
 * Measures every entry as a change from its own base, takes the widest changes up and down, and
 * turns them back into prices with the base of the entry whose key is empty.
 */
#include "data/minute/CalcMaxMinValue.h"

#include <algorithm>
#include <cmath>

void CalcMaxMinValue::update (const std::string& key, double high, double low, double base)
{
    if (high == none || low == -none || ! (base > 0) || ! std::isfinite (high) || ! std::isfinite (low))
        return;
    const auto old = std::ranges::find (entries, key, &Entry::key);
    (old != entries.end() ? *old : entries.emplace_back()) = { key, high, low, base };
}

void CalcMaxMinValue::remove (const std::string& key)
{
    std::erase_if (entries, [&] (const Entry& e) { return e.key == key; });
}

double CalcMaxMinValue::getMainBase() const
{
    const auto main = std::ranges::find (entries, std::string(), &Entry::key);
    return main != entries.end() ? main->base : none;
}

CalcMaxMinValue::Range CalcMaxMinValue::getRange() const
{
    const double base = getMainBase();
    if (base == none)
        return {};
    double up = none, down = -none;
    // With the stock at base 10, 9.9 to 10.5, and an overlay at base 100, 99 to 108, the changes
    // run from -1% to +8%, which gives 9.9 to 10.8.
    for (const auto& e : entries)
    {
        up = std::max (up, e.high / e.base - 1);
        down = std::min (down, e.low / e.base - 1);
    }
    return { (1 + up) * base, (1 + down) * base };
}
