#include "mdlink/services/Series.h"

#include <algorithm>
#include <cmath>

#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"

namespace mdlink::services {

int Calendar::upTo (std::int64_t time) const
{
    return int (std::upper_bound (times.begin(), times.end(), time) - times.begin()) - 1;
}

Calendar calendarOf (const Market& market, int days, bool withToday)
{
    Calendar calendar;
    for (const auto& bar : market.bars ("SH600000", days + 1))
        calendar.times.push_back (bar.time);
    const bool running = ! calendar.times.empty() && market.now() < calendar.times.back() + market::clock (15, 0);
    if (running && ! withToday)
        calendar.times.pop_back();
    if (calendar.count() > days)
        calendar.times.erase (calendar.times.begin(), calendar.times.end() - days);
    return calendar;
}

int Series::last (int day) const  { return int (std::upper_bound (days.begin(), days.end(), day) - days.begin()) - 1; }

bool Series::traded (int day) const
{
    const int i = last (day);
    return i >= 0 && days[std::size_t (i)] == day;
}

double Series::average (int i, int n) const
{
    if (i + 1 < n)
        return std::nan ("");
    double sum = 0;
    for (int k = i - n + 1; k <= i; ++k)
        sum += close[std::size_t (k)];
    return sum / n;
}

double Series::meanVolumeBefore (int i, int n) const
{
    if (i < n)
        return std::nan ("");
    double sum = 0;
    for (int k = i - n; k < i; ++k)
        sum += volume[std::size_t (k)];
    return sum / n;
}

Series seriesOf (const Market& market, const Calendar& calendar, const std::string& code, bool withFlows)
{
    Series s;
    s.code = code;
    v1::ObjInfo info;
    v1::QNdata_GetGoodsinfo (info, code, 0);
    s.name = info.name;
    s.limitRatio = info.limitRatio;
    if (const auto finance = v1::QNdata_getFin ({ code }); ! finance.empty())
    {
        const auto& f = *finance.front();
        s.floatShares = f.floatShares;
        s.totalShares = f.totalShares;
        s.eps = f.eps;
        s.navPerShare = f.navPerShare;
        s.roe = f.roe;
    }
    const int count = calendar.count() + 1;                        // one more: the running day may not be in the calendar
    const auto flows = withFlows ? market.flows (code, count) : std::vector<v1::FundFlow> {};
    auto flow = flows.begin();
    for (const auto& bar : market.bars (code, count))
    {
        const int day = calendar.upTo (bar.time);
        if (day < 0 || calendar.times[std::size_t (day)] != bar.time)
            continue;
        s.days.push_back (day);
        s.open.push_back (bar.open);
        s.high.push_back (bar.high);
        s.low.push_back (bar.low);
        s.close.push_back (bar.close);
        s.volume.push_back (double (bar.volume));
        s.amount.push_back (bar.amount);
        while (flow != flows.end() && flow->time < bar.time)
            ++flow;
        s.mainNet.push_back (flow != flows.end() && flow->time == bar.time ? double (flow->mainNet) : 0);
    }
    return s;
}

}
