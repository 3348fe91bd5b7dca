#include "mdlink/market/Clock.h"

#include <time.h>

#include "mdlink/market/TradingDays.h"

namespace mdlink::market {

std::int64_t Clock::machineMilliseconds ()
{
    timespec t {};
    clock_gettime (CLOCK_BOOTTIME, &t);
    return std::int64_t (t.tv_sec) * 1000 + t.tv_nsec / 1000000;
}

std::int64_t Clock::now () const
{
    const auto fixed = stoppedAt.load();
    return fixed != 0 ? fixed : (machineMilliseconds() + offset) / 1000;
}

void Clock::startAt (std::int64_t time)
{
    offset = time * 1000 - machineMilliseconds();
    stoppedAt = 0;
}

void Clock::stopAt (std::int64_t time)   { stoppedAt = time; }
void Clock::run ()                       { stoppedAt = 0; }
int Clock::untilNextSecond () const      { return int (1000 - (machineMilliseconds() + offset) % 1000); }

std::int64_t Clock::chooseStart (std::int64_t machine, std::int64_t last)
{
    const auto alive = [] (std::int64_t time)
    {
        const auto second = time - midnightOf (time);
        return days::isTrading (time) && ((second >= clock (9, 15) && second < clock (11, 30))
                                          || (second >= clock (13, 0) && second < clock (15, 0)));
    };
    if (alive (machine) && machine >= last)
        return machine;
    if (last == 0)
        return days::midnight (days::phase (machine).day) + clock (10, 0);
    if (alive (last))
        return last;
    const int day = days::upTo (last);
    const bool ahead = days::isTrading (last) && last - midnightOf (last) < clock (10, 0);
    return days::midnight (std::min (days::count() - 1, ahead ? day : day + 1)) + clock (10, 0);
}

}
