/*
 * Keeps a date bar in step with the market's date. A posted command subscribes to the market time,
 * and its reports go to marketTimeChanged, which decides whether the shown date moves, renews the
 * limits and then calls the owner. lastServerDate ties the steps together: it is unset until the
 * first usable report, and the trade days are looked up only once it is set.
 */
#include "widgets/dates/CDateBarDyna.h"

#include "widgets/MarketFacts.h"

static constexpr int loadCommand = 1001;

CDateBarDyna::CDateBarDyna (const juce::String& placeholder, bool autoLoad)
    : CDateBar (placeholder)
{
    if (autoLoad)
        postCommandMessage (loadCommand);                           // the owner sets the bar up first
}

void CDateBarDyna::handleCommandMessage (int id)
{
    if (id != loadCommand)
        return;
    const juce::Component::SafePointer<CDateBarDyna> alive (this);
    marketTime = marketFacts.watchMarketTime ([alive] (juce::int64 seconds, bool newTradingDay)
    {
        if (alive != nullptr)
            alive->marketTimeChanged (seconds, newTradingDay);
    });
}

juce::int64 CDateBarDyna::getSelectedSeconds (bool zeroForLatest) const
{
    return zeroForLatest && date == lastServerDate ? 0 : secondsOfDate (date);
}

void CDateBarDyna::marketTimeChanged (juce::int64 seconds, bool newTradingDay)
{
    const auto serverDate = dateOfSeconds (seconds);
    // Once both dates are known, a report is dropped unless it announces a new trading day.
    if (serverDate.is_special() || ! (date.is_special() || lastServerDate.is_special() || newTradingDay))
        return;

    const auto unset = date.is_special();
    // An empty bar takes the server's date and notifies. A date set before the first report stays.
    // Later, a date equal to the old server date moves on silently, and a different one is
    // replaced only when keepUserDate is false.
    const auto setByOwner = ! unset && lastServerDate.is_special();
    const auto followed = unset || ! newTradingDay || date == lastServerDate;
    auto notify = unset;
    if (! setByOwner && (followed || ! keepUserDate))
    {
        notify = notify || ! followed;                              // the user's own choice was replaced
        setDate (serverDate);
    }

    // Overwritten only now, since the choice above compares with the previous server date.
    lastServerDate = serverDate;
    // With monthsBack 1 and a server date of 2024-03-15, both limits start on 2024-02-15; a
    // firstDate replaces only the start of the selectable days.
    const auto lower = serverDate - boost::gregorian::months (monthsBack);
    setNavigationLimits (lower, serverDate);
    setDateRange (firstDate.is_special() ? lower : firstDate, serverDate);

    const juce::Component::SafePointer<CDateBarDyna> alive (this);
    if (onServerDate != nullptr)
        onServerDate();
    // onServerDate may have destroyed the bar, so alive is tested before any member is read.
    if (alive != nullptr && notify && onDateChanged != nullptr)
        onDateChanged();
}

// The trading calendar may have arrived after the quote, so it is asked when the calendar opens.
void CDateBarDyna::mouseUp (const juce::MouseEvent& e)
{
    if (! lastServerDate.is_special())
    {
        DaySet days;
        const auto first = firstDate.is_special() ? lastServerDate - boost::gregorian::months (monthsBack) : firstDate;
        for (const auto day : marketFacts.tradeDays (secondsOfDate (first), secondsOfDate (lastServerDate)))
            days.insert (dayKey (dateOfSeconds (day)));
        setEnabledDays (days.empty() ? DaySet { -1 } : days);
    }
    CDateBar::mouseUp (e);
}
