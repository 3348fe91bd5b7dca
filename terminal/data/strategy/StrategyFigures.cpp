#include "data/strategy/StrategyFigures.h"

#include <limits>

#include "data/quotes/Numbers.h"

std::uint32_t riseFallColour (double value)
{
    return value > 1e-9 ? risingFigure : value < -1e-9 ? fallingFigure : plainFigure;
}

bool hasFigure (double value)
{
    return hasValue (value) && value != 2147483647.0;
}

double figureOf (const juce::var& value)
{
    const auto isNumber = [] (const juce::String& text) { return text.containsOnly ("+-.0123456789eE") && text.containsAnyOf ("0123456789"); };
    const bool known = value.isInt() || value.isInt64() || value.isDouble() || (value.isString() && isNumber (value.toString()));
    return known && hasFigure (value) ? double (value) : std::numeric_limits<double>::quiet_NaN();
}

juce::String figureText (const juce::var& value)
{
    return hasFigure (figureOf (value)) ? value.toString() : juce::String();
}

juce::String formatStrategyValue (double value, bool percent, bool grouped, int decimals)
{
    if (! hasFigure (value))
        return "--";

    const auto text = grouped ? juce::String (formatFixed (roundToDecimals (value, decimals) + 0.0, decimals))     // never "-0.00"
                              : formatDecimals (value, decimals);
    return percent ? text + "%" : text;
}
