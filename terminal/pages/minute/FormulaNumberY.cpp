/*
 * Turns the extremes of an indicator into the range of its axis and writes the labels of the
 * levels. update() sets the range, buildLevels() picks a unit from its top, and cursorText()
 * divides by that unit, so the unit has to be known before a label is made.
 */
#include "pages/minute/FormulaNumberY.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "widgets/looks/Colours.h"

static constexpr int titleRoom = 20;                 // kept free above the highest value
static constexpr double longestNumber = 1e6;

bool FormulaNumberY::update()
{
    if (std::exchange (builtFor, formula.getName()) != formula.getName())
        setRange (Min_Data::none, -Min_Data::none);              // the same numbers may read otherwise now
    const double max = formula.getMax(), min = formula.getMin();
    if (max == Min_Data::none || getHeight() <= titleRoom)
        return setRange (Min_Data::none, -Min_Data::none);
    // The range is stretched so that the highest value lies 20 pixels below the upper edge: with a
    // height of 120 and values from 0 to 100, top becomes 120 and 100 is at y = 20. The check
    // above keeps the divisor positive.
    return setRange (min + (max - min) * getHeight() / (getHeight() - titleRoom), min);
}

void FormulaNumberY::buildLevels()
{
    // Leaves at most six digits before the point: a top of 25,000,000 gives 10^(7-5) = 100, so it
    // reads 250000 beside "X100".
    unit = top > longestNumber ? std::pow (10.0, std::floor (std::log10 (top)) - 5) : 1;
    if (unit > 1)
        levels.push_back ({ getHeight() - 7.0, "X" + juce::String (juce::int64 (unit)), colours::minuteAxisText, YScalePoint::noLine });
    const int intervals = countIntervals();
    for (int i = 1; i < intervals; ++i)
    {
        // Counted from the lower edge, with both edges left out: 4 intervals in 120 pixels give y
        // = 90, 60 and 30.
        const double y = getHeight() - i * double (getHeight()) / intervals;
        levels.push_back ({ y, cursorText (valueAt (y)), colours::minuteAxisText });
    }
}

juce::String FormulaNumberY::cursorText (double value) const
{
    const auto& name = formula.getName();
    const int decimals = name == "VOL" || name == "CJE" || name == "FIFLOW" ? 0 : name == "MACD" ? 3 : 2;
    return formatDecimals (value / unit, decimals);
}
