#include "data/strategy/StrategyFigures.h"

#include "data/quotes/Numbers.h"

std::uint32_t riseFallColour (double value)
{
    return value > 1e-9 ? risingFigure : value < -1e-9 ? fallingFigure : plainFigure;
}

bool hasFigure (double value)
{
    return hasValue (value) && value != 2147483647.0;
}

juce::String formatStrategyValue (double value, bool percent, bool grouped, int decimals)
{
    if (! hasFigure (value))
        return "--";

    const auto text = grouped ? juce::String (formatFixed (roundToDecimals (value, decimals) + 0.0, decimals))     // never "-0.00"
                              : formatDecimals (value, decimals);
    return percent ? text + "%" : text;
}
