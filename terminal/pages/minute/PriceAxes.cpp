#include "pages/minute/PriceAxes.h"

#include "data/quotes/Numbers.h"

bool MainPercentY::update()
{
    const double base = minutes.getPreClose();
    const int intervals = countIntervals();
    ranges.remove ({});
    if (intervals > 0 && base > 0)
    {
        const double smallestStep = minutes.getInfo().getDecimal() > 2 ? 0.001 : 0.01;   // between two levels
        const bool flat = (minutes.getMax() - minutes.getMin()) / intervals < smallestStep;
        const double reach = flat ? intervals * smallestStep / 2 : 0;
        ranges.update ({}, flat ? base + reach : minutes.getMax(), flat ? base - reach : minutes.getMin(), base);
    }
    const auto range = ranges.getRange();
    return range.max == CalcMaxMinValue::none ? setRange (Min_Data::none, -Min_Data::none)
                                              : setRange (range.max / base - 1, range.min / base - 1);
}

float MainPercentY::lineYOfPrice (double base, double price) const
{
    constexpr double inside = 2;                                 // the frame and half of the thickest line
    return float (juce::jmax (inside, juce::jmin (getHeight() - inside, yOfPrice (base, price))));
}

void MainPercentY::buildLevels()
{
    addMirroredLevels ("0.00%", [this] (double ratio) { return cursorText (ratio).trimCharactersAtStart ("-"); });
}

// After a share's first rise the range reaches as far below its issue price: no price is there.
juce::String MainPercentY::cursorText (double ratio) const
{
    return ratio < -1 ? juce::String() : formatDecimals (ratio * 100, 2) + "%";
}

//======================================================================================================================
void MainNumberY::follow (const MainPercentY& percent)
{
    const double base = percent.getBasePrice();
    if (percent.hasRange())
        setRange ((1 + percent.valueAt (0)) * base, (1 + percent.valueAt (percent.getHeight())) * base);
    else
        setRange (Min_Data::none, -Min_Data::none);
}

void MainNumberY::buildLevels()
{
    addMirroredLevels (cursorText (minutes.getPreClose()), [this] (double price) { return cursorText (price); });
}

// Whole points do for an index, unless its day is so quiet that two levels would read the same.
juce::String MainNumberY::cursorText (double price) const
{
    if (price < 0)
        return {};
    const bool isQuiet = valueAt (0) - valueAt (getHeight()) < countIntervals();
    return formatDecimals (price, minutes.getInfo().isIndex() && ! isQuiet ? 0 : juce::jmax (2, minutes.getInfo().getDecimal()));
}
