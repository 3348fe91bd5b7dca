/*
 * Keeps the instruments looked at in the past seven days, one list for each weekday, newest first
 * and without repeats. The lists are read at construction, and those changed since are written
 * back at destruction. Before a list is read or added to, startNewDay() empties the weekdays that
 * have come round again.
 */
#include "data/quotes/CRecentBrowseDataMgr.h"

#include <algorithm>

#include "data/formula/BarTimes.h"
#include "data/quotes/GoodsInfo.h"
#include "mdlink/instruments.h"
#include "sys/Clock.h"

// the first twenty are on screen: they stay where they are
namespace { constexpr int dayLimit = 100, quietPlaces = 20; }

// 0 is Sunday: day 0 gives 4, day 3 gives 0. The result is also the index into days.
static int weekdayOfDay (std::int64_t day)              { return int ((day + 4) % 7); }      // 1970-01-01 was a Thursday

int weekdayOf (std::int64_t time)
{
    return weekdayOfDay (bar_times::dayOf (time));
}

CRecentBrowseDataMgr::CRecentBrowseDataMgr() : newestDay (bar_times::dayOf (sys::now()))
{
    for (int day = 0; day < 7; ++day)
    {
        auto& list = days[size_t (day)];
        v1::QNdata_getRecentBrowse (day, list, dayLimit);
        // Instruments that have no name in the goods data are dropped.
        std::erase_if (list, [] (auto& info) { return goodsInfoOf (info.code).name.empty(); });
    }
}

CRecentBrowseDataMgr::~CRecentBrowseDataMgr()
{
    for (int day : changedDays)
        v1::QNdata_putRecentBrowseInfo (day, days[size_t (day)]);
}

// The program may run past midnight: what was looked at a week ago is not today's.
void CRecentBrowseDataMgr::startNewDay()
{
    const auto today = bar_times::dayOf (sys::now());
    // Seven days back at most, as each weekday then comes up once. From 100 to 102 it empties days
    // 101 and 102, weekdays 0 and 1.
    for (auto day = std::max (newestDay + 1, today - 6); day <= today; ++day)
    {
        days[size_t (weekdayOfDay (day))].clear();
        changedDays.erase (weekdayOfDay (day));
    }
    // Never goes back, so a clock set back and forward again does not empty a list twice.
    newestDay = std::max (newestDay, today);
}

void CRecentBrowseDataMgr::addRecentBrowse (const v1::ObjInfo& info)
{
    if (info.code.empty())
        return;

    // Must come before the insertion, or the new entry would join last week's list.
    startNewDay();
    const auto today = weekdayOf (sys::now());
    auto& list = days[size_t (today)];
    const auto found = std::find_if (list.begin(), list.end(), [&] (auto& other) { return other.code == info.code; });
    if (found != list.end() && found - list.begin() < quietPlaces)
        return;

    if (found != list.end())
        list.erase (found);
    else if (list.size() >= dayLimit)
        list.resize (dayLimit - 1);
    list.insert (list.begin(), info);
    changedDays.insert (today);
    listeners.call();
}

void CRecentBrowseDataMgr::getDayList (int weekday, std::vector<v1::ObjInfo>& out)
{
    startNewDay();
    // A weekday outside 0 to 6 leaves out as it is.
    if (weekday >= 0 && weekday < 7)
        out = days[size_t (weekday)];
}

void CRecentBrowseDataMgr::getTodayList (std::vector<v1::ObjInfo>& out)
{
    getDayList (weekdayOf (sys::now()), out);
}

void CRecentBrowseDataMgr::clearAll()
{
    v1::QNdata_delRecentBrowse();
    for (auto& day : days)
        day.clear();
    // Otherwise the destructor would write the emptied lists.
    changedDays.clear();
}
