/*
 * Turns numbers into display text and back. The formatters and the rounding share fixedText, which
 * ignores the locale; the large units come from one table that writing and reading both walk from
 * the largest down.
 */
#include "data/quotes/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "mdlink/types.h"

namespace {

struct Unit { double size; const wchar_t* name; };
const Unit units[] { { 1e12, L"万亿" }, { 1e8, L"亿" }, { 1e4, L"万" } };

std::string fixedText (double value, int decimals)
{
    // Sign, 309 digits, point and at most 60 decimals make 371 characters.
    char text[400];                              // the largest double has 309 digits
    const auto shown = std::clamp (decimals, 0, 60);
    const auto end = std::to_chars (text, text + sizeof text, value, std::chars_format::fixed, shown).ptr;
    return { text, end };
}

}

bool hasValue (double value)
{
    return std::isfinite (value) && std::abs (value) < std::numeric_limits<double>::max();
}

juce::String formatDecimals (double value, int decimals)
{
    const auto text = fixedText (value, decimals);
    // -0.004 at two decimals comes out as "-0.00" and is shown as "0.00".
    const auto isMinusZero = text.front() == '-' && text.find_first_not_of ("-0.") == std::string::npos;
    return juce::String (isMinusZero ? text.substr (1) : text);
}

juce::String formatAmountText (double value, int decimals, bool decimalsBelowTenThousand)
{
    if (! hasValue (value) || value == double (mdlink::invalidInt64))
        return "--";

    // 123456789 at two decimals stops at 1e8 and gives 1.23亿.
    for (auto& unit : units)
        if (std::abs (value) >= unit.size)
            return formatDecimals (value / unit.size, unit.size == 1e12 ? 2 : decimals) + unit.name;

    return formatDecimals (value, decimalsBelowTenThousand ? decimals : 0);
}

double readAmountText (const juce::String& text)
{
    const auto number = text.getDoubleValue();
    // Order matters: 万亿 also ends in 亿, so 1.5万亿 has to meet 1e12 first.
    for (auto& unit : units)
        if (text.endsWith (juce::String (unit.name)))
            return number * unit.size;
    return number;
}

std::string formatFixed (double value, int decimals)
{
    auto text = fixedText (value, decimals);
    if (! std::isfinite (value))
        return text;

    const auto first = text.front() == '-' ? 1 : 0;
    const auto point = text.find ('.');
    // Works leftwards so that earlier inserts don't shift later positions: 1234567.5 gets commas
    // at 4, then 1. Stopping at first keeps -123456 from becoming "-,123,456".
    for (int at = int (point == std::string::npos ? text.size() : point) - 3; at > first; at -= 3)
        text.insert (size_t (at), 1, ',');
    return text;
}

double roundToDecimals (double value, int decimals)
{
    // Rounds the exact binary value through its text: 1.005 at two decimals gives 1, as the stored
    // double lies just below.
    const auto text = fixedText (value, decimals);
    double rounded = value;
    std::from_chars (text.data(), text.data() + text.size(), rounded);
    return rounded;
}
