/*
 * Keeps the trades of one stock in order of time and cuts the visible page out of them. subscribe
 * clears, loads the instrument and opens the stream; each update is merged, then the window
 * follows the new count and the listener is told. The search for a second needs both the stored
 * trades and the batch sorted by time.
 */
#include "data/quotes/CTick_Data.h"

#include <algorithm>
#include <cmath>

#include "data/formula/BarTimes.h"
#include "mdlink/instruments.h"
#include "mdlink/kline.h"

void CTick_Data::subscribe (const std::string& code)
{
    if (code.empty())
        return;
    clear();
    preClose = 0;
    known = false;
    info = {};
    v1::QNdata_GetGoodsinfo (info, code, 0);
    // Comes after info is filled, because mergeTicks drops a batch whose code is not that of info.
    openStream (code);
    tell (true);
}

void CTick_Data::openStream (const std::string& code)
{
    stream.follow (code, [this] (const veltra::Ticks& update)
    {
        const auto head = mdlink::helper::to_tickhead (update);
        preClose = head.preClose;
        known = true;
        if (head.clear)
            clear();
        mergeTicks (mdlink::helper::to_tick (update));
        window.follow (count());
        tell (true);
    });
}

void CTick_Data::clear()
{
    ticks.clear();
    window.clear();
}

juce::int64 CTick_Data::handsOf (std::int64_t shares) const
{
    return std::llround (double (shares) / (info.volumeUnit < 1 ? 1 : info.volumeUnit));
}

static std::int64_t dayOf (const v1::Tick& tick)   { return bar_times::dayOf (tick.time); }

void CTick_Data::mergeTicks (const std::vector<v1::Tick>& batch)
{
    if (batch.empty() || batch.front().code != info.code)
        return;
    if (! ticks.empty() && dayOf (ticks.back()) != dayOf (batch.front()))
    {
        // A late batch of an earlier day must not replace the newer one.
        if (dayOf (batch.front()) < dayOf (ticks.back()))
            return;
        ticks.clear();
        window.clear();
    }

    const auto secondOf = [] (std::vector<v1::Tick>& list, std::int64_t time)
    {
        const auto first = std::lower_bound (list.begin(), list.end(), time, [] (auto& t, auto wanted) { return t.time < wanted; });
        return std::pair (first, std::find_if (first, list.end(), [time] (auto& t) { return t.time != time; }));
    };
    const auto inBatch = [&] (std::int64_t time) { return std::count_if (batch.begin(), batch.end(), [time] (auto& t) { return t.time == time; }); };

    // The batch may begin or end within a second: there, each of its trades stands for one that is stored.
    const auto firstTime = batch.front().time, lastTime = batch.back().time;
    const auto [firstBegin, firstEnd] = secondOf (ticks, firstTime);
    const auto [lastBegin, lastEnd] = secondOf (ticks, lastTime);
    // With 3 trades stored for this second and 2 in the batch, the last 2 are replaced and the
    // first stays.
    const auto from = firstEnd - std::min (firstEnd - firstBegin, inBatch (firstTime));
    // At the other end the first ones go: 3 stored and 1 in the batch leave the last 2.
    const auto to = firstTime == lastTime ? lastEnd : lastBegin + std::min (lastEnd - lastBegin, inBatch (lastTime));
    ticks.insert (ticks.erase (from, to), batch.begin(), batch.end());
}

std::vector<v1::Tick> CTick_Data::getVisibleTicks()
{
    if (! window.clamp (int (ticks.size())))
        return {};
    // getEnd is inclusive, hence the 1.
    return { ticks.begin() + window.getStart(), ticks.begin() + window.getEnd() + 1 };
}
