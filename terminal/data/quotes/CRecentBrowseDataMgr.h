#pragma once

// The stocks that the user looked at, a list for each weekday, the latest first. One instance; message thread.

#include <array>
#include <cstdint>
#include <functional>
#include <set>
#include <vector>

#include "data/CallbackList.h"
#include "mdlink/records.h"
#include "settings/SingleInstance.h"

class CRecentBrowseDataMgr final : public SingleInstance<CRecentBrowseDataMgr>
{
public:
    void addRecentBrowse (const v1::ObjInfo&);                           // now
    // 0 = Sunday; another number leaves out as it is
    void getDayList (int weekday, std::vector<v1::ObjInfo>& out);
    void getTodayList (std::vector<v1::ObjInfo>& out);
    void clearAll();

    int addListener (std::function<void()> changed)                      { return listeners.add (std::move (changed)); }
    void removeListener (int id)                                         { listeners.remove (id); }

private:
    friend class SingleInstance<CRecentBrowseDataMgr>;
    CRecentBrowseDataMgr();
    ~CRecentBrowseDataMgr();
    void startNewDay();

    std::array<std::vector<v1::ObjInfo>, 7> days;
    std::set<int> changedDays;
    std::int64_t newestDay;                      // that has a list, in days since 1970
    CallbackList<> listeners { 1 };
};

int weekdayOf (std::int64_t time);               // of the exchange's day, 0 = Sunday
