#include "data/quotes/TradeCalendar_Mgr.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/formula/BarTimes.h"
#include "mdlink/instruments.h"
#include "settings/ReadJson.h"
#include "sys/Clock.h"

namespace {

// "2024-01-02", "2024-01-02 00:00:00": 0 when it is no day
std::int64_t timeOf (juce::String day)
{
    if (day.length() >= 10)
        day = day.replaceCharacter (' ', 'T') + "+08:00";
    return juce::Time::fromISO8601 (day).toMilliseconds() / 1000;
}

}

void TradeCalendar_Mgr::start (int newMode)
{
    mode = newMode;
    requestCalendar();
    calendar::subscribe (bindReplyToMessageThread (aliveToken, [this] (auto change, auto, auto)
    {
        if (! change.empty())
            requestCalendar();
    }));
}

void TradeCalendar_Mgr::onMinutes (int periods)
{
    if (mode != 0 && periods % 12 == 0)
        requestCalendar();
}

void TradeCalendar_Mgr::requestCalendar()
{
    const juce::Time today (sys::now() * 1000);
    const juce::Time from (today.getYear() - 2, today.getMonth(), today.getDayOfMonth(), 12, 0);    // 29 February: 1 March
    calendar::QNdata_getCalendarData (
        from.formatted ("%Y-%m-%d").toStdString(),
        bindReplyToMessageThread (aliveToken, [this] (auto answer, auto, auto) { parse (answer); }));
}

void TradeCalendar_Mgr::parse (const std::string& answer)
{
    const auto days = parseJson (juce::String (answer))["data"];
    if (! days.isArray())
        return;

    const auto before = std::exchange (tradeDays, {});
    for (auto& day : *days.getArray())
        if (const auto time = timeOf (day.toString()); time > 0)
            tradeDays.push_back (time);
    if (tradeDays != before)
        onDaysChanged.call();
}

std::int64_t TradeCalendar_Mgr::getLatestTradeDay() const
{
    return tradeDays.empty() ? 0 : tradeDays.back();
}

std::vector<std::int64_t> TradeCalendar_Mgr::getTradeDays (std::int64_t from, std::int64_t to) const
{
    std::vector<std::int64_t> days;
    std::copy_if (tradeDays.begin(), tradeDays.end(), std::back_inserter (days),
                  [first = bar_times::dayOf (from), last = bar_times::dayOf (to)] (auto day)
                  { return first <= bar_times::dayOf (day) && bar_times::dayOf (day) <= last; });
    return days;
}
