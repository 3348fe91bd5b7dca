/*
 * Keeps the common top and bottom of several named series, one entry for each name. An accepted
 * update or a removal recomputes both ends over the entries, and the listener hears of it later
 * through the message loop. setMainRange starts over with the main series alone and only sets
 * dirty; the next accepted updateSeries passes the news on.
 */
#include "data/kline/CCalc_MaxMinValue.h"


#include <algorithm>

#include "data/kline/SeriesFunctions.h"

void CCalc_MaxMinValue::setMainRange (double max, double min, double base)
{
    entries = { { {}, max, min, base, inPrice } };
    maximum = max;
    minimum = min;
    dirty = true;
}

void CCalc_MaxMinValue::updateSeries (const std::string& name, double max, double min, int kind, double base)
{
    // A refused range leaves an earlier entry of that name as it was.
    if (max >= std::numeric_limits<double>::max() || max <= noValue || min <= noValue)
        return;
    const Entry entry { name, max, min, base, kind };
    const auto place = std::find_if (entries.begin(), entries.end(), [&] (const Entry& e) { return e.name == name; });
    if (place != entries.end())
        *place = entry;
    else
        entries.push_back (entry);

    const auto before = std::pair (maximum, minimum);
    recompute();
    // dirty forces a notice even when the new entry leaves both ends where setMainRange put them.
    if (dirty || before != std::pair (maximum, minimum))
        triggerAsyncUpdate();
    dirty = false;
}

void CCalc_MaxMinValue::removeSeries (const std::string& name)
{
    if (entries.empty())
        return;
    const auto place = std::find_if (entries.begin(), entries.end(), [&] (const Entry& e) { return e.name == name; });
    if (place != entries.end())
        entries.erase (place);
    recompute();
    triggerAsyncUpdate();
}

double CCalc_MaxMinValue::mainBase() const
{
    for (const auto& entry : entries)
        if (entry.name.empty() && entry.kind == inPrice)
            return entry.base;
    return noValue;
}

void CCalc_MaxMinValue::recompute()
{
    maximum = minimum = noValue;
    const double base = mainBase();
    for (const auto& entry : entries)
    {
        double max = entry.max, min = entry.min;
        if (max <= noValue || min <= noValue)
            continue;
        if (entry.kind == inPercent)
        {
            if (base <= noValue || base == 0 || entry.base <= noValue || entry.base == 0)
                continue;                            // no percentage without something to compare with
            // Converts through the change since the first bar: a maximum of 22 on a base of 20 is
            // 10 percent up, which on a main base of 10 stands at 11.
            max = max / entry.base * base;
            min = min / entry.base * base;
        }
        // The first usable entry replaces noValue; a plain std::min would stay at the lowest
        // double.
        maximum = maximum <= noValue ? max : std::max (maximum, max);
        minimum = minimum <= noValue ? min : std::min (minimum, min);
    }
}

void CCalc_MaxMinValue::handleAsyncUpdate()
{
    if (listener != nullptr)
        listener->rangeChanged (*this);
}
