/*
 * Converts between seconds since 1970, calendar days at UTC+8 and their text forms; input that
 * gives no day becomes not-a-date, which the reverse conversions turn into 0 or an empty string.
 */
#include "widgets/dates/Dates.h"

#include "sys/Clock.h"

static constexpr juce::int64 secondsPerDay = 24 * 3600, chinaTime = 8 * 3600;
static const Date epoch { 1970, 1, 1 };

Date today()
{
    return dateOfSeconds (sys::now());
}

Date dateOfSeconds (juce::int64 seconds)
{
    // Rounding down, where integer division would round towards zero, keeps times before 1970 on
    // the right day. 57600 + 28800 = 86400 gives day 1, 1970-01-02.
    const auto day = (juce::int64) std::floor (double (seconds + chinaTime) / (double) secondsPerDay);
    // Checked before the addition, because boost throws for a date outside the years it supports.
    if (day < (firstPossibleDate - epoch).days() || day > (lastPossibleDate - epoch).days())
        return {};
    return epoch + boost::gregorian::days ((long) day);
}

juce::int64 secondsOfDate (const Date& date)
{
    return date.is_special() ? 0 : (date - epoch).days() * secondsPerDay - chinaTime;
}

Date parseDate (const juce::String& text)
{
    auto parts = juce::StringArray::fromTokens (text.trim(), "-", {});
    if (parts.size() == 1 && parts[0].length() == 8)
        parts = { parts[0].substring (0, 4), parts[0].substring (4, 6), parts[0].substring (6) };
    // getIntValue stops at the first character that is no digit, so "3x" would otherwise pass as
    // 3.
    if (parts.size() != 3 || ! parts.joinIntoString ({}).containsOnly ("0123456789"))
        return {};
    try
    {
        return Date ((unsigned short) parts[0].getIntValue(), (unsigned short) parts[1].getIntValue(),
                     (unsigned short) parts[2].getIntValue());
    }
    catch (const std::out_of_range&)                                // no such day
    {
        return {};
    }
}

juce::String compactDateText (const Date& date)
{
    return date.is_special() ? juce::String() : juce::String (boost::gregorian::to_iso_string (date));
}

juce::String dateText (const Date& date)
{
    return date.is_special() ? juce::String() : juce::String (boost::gregorian::to_iso_extended_string (date));
}
