// The stocks that the user looked at lately, a list for each weekday, kept between runs as codes.

#include <array>
#include <mutex>
#include <sstream>

#include "mdlink/instruments.h"
#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Records.h"
#include "mdlink/market/TradingDays.h"
#include "sys/Files.h"

namespace v1 {

using namespace mdlink::market;

namespace {

struct DayList { std::string date; std::vector<std::string> codes; };
std::mutex mutex;                                            // guards what follows
std::array<DayList, 7> days;
int readAt = 0;                                              // start of the layer for which they were read
std::error_code unreadable;                                  // why the file is left as it is

std::string path ()  { return BuiltInMarket::get().file ("recent"); }

// The file has a line for each weekday: its date and its codes.
void read ()
{
    if (readAt == BuiltInMarket::get().starts())
        return;
    readAt = BuiltInMarket::get().starts();
    days = {};
    std::istringstream file (path().empty() ? std::string() : sys::readFile (path(), &unreadable).value_or (""));
    std::string line;
    for (auto& day : days)
    {
        if (! std::getline (file, line))
            break;
        std::istringstream words (line);
        words >> day.date;
        for (std::string code; words >> code;)
            day.codes.push_back (code);
    }
}

void write ()
{
    if (path().empty() || unreadable)
        return;
    std::string text;
    for (const auto& day : days)
    {
        text += day.date;
        for (const auto& code : day.codes)
            text += " " + code;
        text += "\n";
    }
    sys::replaceFile (path(), text);
}

// The latest day that fell on that weekday, today included: nothing older comes back.
std::string latest (int weekday)
{
    const auto now = BuiltInMarket::get().now();
    return dateText (now - (dateOf (now).weekday - weekday + 7) % 7 * 86400);
}

}

void QNdata_getRecentBrowse (int weekday, std::vector<ObjInfo>& out, int limit)
{
    out.clear();
    if (weekday < 0 || weekday > 6)
        return;
    const auto world = BuiltInMarket::get().moment().world;
    std::lock_guard lock (mutex);
    read();
    const auto& day = days[std::size_t (weekday)];
    if (day.date != latest (weekday))
        return;
    for (const auto& code : day.codes)
        if (const int index = world->indexOf (code); index >= 0 && int (out.size()) < limit)
            out.push_back (infoOf (*world, index));
}

void QNdata_putRecentBrowseInfo (int weekday, const std::vector<ObjInfo>& list)
{
    if (weekday < 0 || weekday > 6)
        return;
    std::lock_guard lock (mutex);
    read();
    auto& day = days[std::size_t (weekday)];
    day = { latest (weekday), {} };
    for (const auto& info : list)
        if (! info.code.empty() && info.code.find_first_of (" \n") == std::string::npos)
            day.codes.push_back (info.code);
    write();
}

void QNdata_delRecentBrowse ()
{
    std::lock_guard lock (mutex);
    read();
    days = {};
    write();
}

}
