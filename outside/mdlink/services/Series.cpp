#include "mdlink/services/Series.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

#include "mdlink/instruments.h"
#include "mdlink/market/Bars.h"
#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::services {

int Calendar::upTo (std::int64_t time) const
{
    return int (std::upper_bound (times.begin(), times.end(), time) - times.begin()) - 1;
}

std::int64_t Calendar::lastOver () const
{
    const int over = count() - running;
    return over > 0 ? times[std::size_t (over) - 1] : 0;
}

static bool isBuiltIn (const Market& market)
{
    const auto* bars = market.bars.target<std::vector<v1::HisQuote> (*) (const std::string&, int)>();
    return bars != nullptr && *bars == market::dayBars;
}

Calendar calendarOf (const Market& market, int days)
{
    Calendar calendar;
    if (isBuiltIn (market))
    {
        const auto phase = market::BuiltInMarket::get().moment().phase;
        const int last = phase.day - (phase.step < 0);
        for (int day = std::max (0, last - days + 1); day <= last; ++day)
            calendar.times.push_back (market::days::midnight (day));
        calendar.running = last == phase.day && phase.step < market::steps;
        calendar.dataDay = market::days::midnight (phase.day);
        return calendar;
    }
    for (const auto& bar : market.bars ("SH600000", days))
        calendar.times.push_back (bar.time);
    calendar.running = ! calendar.times.empty() && market.now() < calendar.times.back() + market::clock (15, 0);
    calendar.dataDay = market::midnightOf (market.quote ("SH600000").dyna.time);
    return calendar;
}

void Series::add (int day, double o, double h, double l, double c, double v, double money, double flow)
{
    days.push_back (day);
    if (l == h)
        still.push_back (day);
    open.push_back (o);
    high.push_back (h);
    low.push_back (l);
    close.push_back (c);
    volume.push_back (float (v));
    amount.push_back (float (money));
    mainNet.push_back (float (flow));
}

int Series::last (int day) const  { return int (std::upper_bound (days.begin(), days.end(), day) - days.begin()) - 1; }

bool Series::traded (int day) const
{
    const int i = last (day);
    return i >= 0 && days[std::size_t (i)] == day;
}

// What a new share has gained since its issue is its growth in the days before there are enough of them.
double Series::closeBefore (int i, int n) const  { return i < n ? issue : close[std::size_t (i - n)]; }

// An ex-right day begins with a whole price, too.
double Series::reference (int i) const
{
    const double before = closeBefore (i, 1);
    return i == start ? std::round (100 * before) / 100 : before;
}

double Series::average (int i, int n) const
{
    if (i + 1 < n)
        return std::nan ("");
    double sum = 0;
    for (int k = i - n + 1; k <= i; ++k)
        sum += close[std::size_t (k)];
    return withoutNoise (sum / n);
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

double Series::limitAfter (int i, int way) const
{
    constexpr int freeDays = 5;                                    // of a new share
    if (i < 0 || limitRatio <= 0 || (i + 1 < freeDays && ! std::isnan (issue)))
        return std::nan ("");
    return std::floor (std::round (100 * close[std::size_t (i)]) * (1 + way * limitRatio) + 0.5) / 100;
}

double Series::amountOn (int i) const
{
    auto& known = amount[std::size_t (i)];
    if (std::isnan (known) && source != nullptr)
        known = float (market::amountOf (source[i].day) * source[i].day.yuan);
    return known;
}

double Series::mainNetOn (int i) const
{
    auto& known = mainNet[std::size_t (i)];
    if (std::isnan (known) && source != nullptr)
        known = float (market::mainOf (source[i].day.netAt (market::steps)));
    return known;
}

//==============================================================================
Past::Bar Past::last (int day) const
{
    auto k = stretches.size();
    while (k > 1 && starts[k - 1] > day)
        --k;
    return k == 0 ? Bar {} : Bar { &stretches[k - 1], stretches[k - 1].last (day) };
}

bool Past::traded (int day) const
{
    const auto [series, i] = last (day);
    return i >= 0 && series->days[std::size_t (i)] == day;
}

std::vector<market::ShareDay> Past::takeSource ()
{
    for (auto& s : stretches)
        s.source = nullptr;
    return std::exchange (source, {});
}

namespace {

// What all readers of the latest shares may ask for.
void workOutMoney (const Past& past, const Span& span)
{
    constexpr int pause = 16;                                      // so long may the last bar before a day lie back
    for (std::size_t k = 0; k < past.stretches.size(); ++k)
    {
        const auto& s = past.stretches[k];
        const int first = std::max (span.first, past.starts[k]) - pause;
        for (int i = s.count() - 1; i >= 0 && s.days[std::size_t (i)] >= std::min (first, span.flowFrom); --i)
        {
            if (s.days[std::size_t (i)] >= first)
                s.amountOn (i);
            if (s.days[std::size_t (i)] >= span.flowFrom)
                s.mainNetOn (i);
        }
    }
}

void reserve (Series& s, std::size_t count)
{
    s.days.reserve (count);
    for (auto* v : { &s.open, &s.high, &s.low, &s.close })
        v->reserve (count);
    for (auto* v : { &s.volume, &s.amount, &s.mainNet })
        v->reserve (count);
}

// Thousands of histories are read at once: the built-in market gives them without a record for each day.
void readBuiltIn (Past& past, const Series& share, const Span& span, std::vector<market::ShareDay> memory)
{
    const auto moment = market::BuiltInMarket::get().moment();
    const auto* instrument = moment.world->find (share.code);
    if (instrument == nullptr || instrument->isIndex())
        return;
    past.rights = instrument->exRights;
    const auto number = [] (int day) { return market::days::upTo (dayTime (std::min (day, 30000))); };
    past.source = market::shareDaysOf (*moment.world, *instrument, number (span.first - span.lookBack - 1) + 1, number (span.last),
                                       std::move (memory));
    const auto& found = past.source;
    std::vector<int> dates;
    for (const auto& day : found)
        dates.push_back (dayNumber (market::days::midnight (day.number)));

    past.starts.push_back (0);
    const auto& reports = instrument->reports;                     // ex-right days are among theirs
    for (const auto& report : reports)
        if (dayNumber (report.time) > span.first)
            past.starts.push_back (dayNumber (report.time));
    for (std::size_t k = 0; k < past.starts.size(); ++k)
    {
        const int start = std::max (span.first, past.starts[k]), end = k + 1 < past.starts.size() ? past.starts[k + 1] : 1 << 30;
        if (k > 0 && start - span.lookBack > span.last)
            break;
        auto& s = past.stretches.emplace_back (share);
        std::vector<v1::ExRight_t> before;                         // whose prices have changed by the beginning of the stretch
        for (const auto& event : past.rights)
            if (dayNumber (event.time) <= start)
                before.push_back (event);
            else
            {
                s.floatShares /= 1 + event.bonus;
                s.totalShares /= 1 + event.bonus;
            }
        const auto known = std::find_if (reports.rbegin(), reports.rend(), [start] (const auto& r) { return dayNumber (r.time) <= start; });
        for (double* figure : { &s.eps, &s.navPerShare })
            *figure *= known->earnings / reports.back().earnings;
        const auto first = std::lower_bound (dates.begin(), dates.end(), start - span.lookBack) - dates.begin();
        const auto last = std::lower_bound (dates.begin(), dates.end(), end) - dates.begin();
        s.start = int (std::lower_bound (dates.begin(), dates.end(), start) - dates.begin() - first);
        reserve (s, std::size_t (std::max<std::ptrdiff_t> (0, last - first) + 1));
        s.source = found.data() + first;
        for (auto row = first; row < last; ++row)
        {
            auto day = found[std::size_t (row)];
            double reference = instrument->price (day.day.ref);
            if (const auto time = dayTime (dates[std::size_t (row)]); ! before.empty() && before.back().time > time)
                for (double* p : { &day.open, &day.high, &day.low, &day.close, &reference })
                    *p = helper::to_formaer_kline (before, *p, time);
            if (day.number == instrument->firstDay)
                s.issue = reference;
            s.add (dates[std::size_t (row)], day.open, day.high, day.low, day.close, day.volume, std::nan (""), std::nan (""));
        }
    }
    past.starts.resize (past.stretches.size());
}

void readBars (Series& s, const Market& market, const Span& span)
{
    const int first = span.first - span.lookBack, count = dayNumber (market.now()) - first + 2;
    const auto flows = span.flowFrom <= span.last ? market.flows (s.code, count) : std::vector<v1::FundFlow> {};
    auto flow = flows.begin();
    for (const auto& bar : market.bars (s.code, count))
    {
        const int day = dayNumber (bar.time);
        if (day < first || day > span.last)
            continue;
        while (flow != flows.end() && flow->time < bar.time)
            ++flow;
        s.add (day, bar.open, bar.high, bar.low, bar.close, double (bar.volume), bar.amount,
               flow != flows.end() && flow->time == bar.time ? double (flow->mainNet) : 0);
    }
}

}

Past pastOf (const Market& market, const std::string& code, const Span& span, std::vector<market::ShareDay> memory)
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
    Past past;
    if (isBuiltIn (market))
        readBuiltIn (past, s, span, std::move (memory));
    else
    {
        readBars (s, market, span);
        past.starts.push_back (0);
        past.stretches.push_back (std::move (s));
    }
    return past;
}

std::vector<std::pair<std::int64_t, double>> closesOf (const Market& market, const std::string& index, std::int64_t from, std::int64_t to)
{
    std::vector<std::pair<std::int64_t, double>> closes;
    if (! isBuiltIn (market))
    {
        for (const auto& bar : market.bars (index, dayNumber (market.now()) - dayNumber (from) + 1))
            if (bar.time >= from && bar.time <= to)
                closes.emplace_back (bar.time, bar.close);
        return closes;
    }
    const auto moment = market::BuiltInMarket::get().moment();
    const int found = moment.world->indexOf (index), over = moment.phase.day - (moment.phase.step < market::steps);
    if (found < 0)
        return closes;
    for (int day = std::max (moment.world->at (found).firstDay, market::days::upTo (from)); day <= std::min (over, market::days::upTo (to)); ++day)
        closes.emplace_back (market::days::midnight (day), moment.world->closeOf (found, day));
    return closes;
}

std::vector<std::string> shareCodes ()
{
    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    return { shares.stocks.begin(), shares.stocks.end() };
}

// Not within the function: they must outlive the service's threads when the process ends.
static std::mutex latestLock;                                      // who else wants them waits until they are there
static std::shared_ptr<const Shares> latest;
static std::pair<int, std::int64_t> latestFor;                     // start of the layer, data day

std::shared_ptr<const Shares> latestShares (const Market& market, const Calendar& calendar, Span span,
                                            const std::atomic<bool>& ended)
{
    constexpr int usual = 210, usualLookBack = 120;                // half a year, averages of 60 days
    std::lock_guard lock (latestLock);
    span.last = dayNumber (calendar.lastOver());
    const std::pair state { market::BuiltInMarket::unstarted().starts(), calendar.dataDay };
    if (latest != nullptr && (latestFor != state || latest->span.last != span.last))
        latest = nullptr;
    if (latest != nullptr && latest->span.first <= span.first && latest->span.lookBack >= span.lookBack
        && latest->span.flowFrom <= std::max (span.flowFrom, span.first - span.lookBack))
        return latest;
    span.first = std::min (span.first, span.last - usual);
    span.lookBack = std::max (span.lookBack, usualLookBack);
    if (latest != nullptr)
    {
        span.first = std::min (span.first, latest->span.first);
        span.lookBack = std::max (span.lookBack, latest->span.lookBack);
        span.flowFrom = std::min (span.flowFrom, latest->span.flowFrom);
    }
    latest = nullptr;
    const auto codes = shareCodes();
    auto made = std::make_shared<Shares>();
    made->span = span;
    made->all.resize (codes.size());
    market::inParallel (int (codes.size()), 16, [&] (int n)
    {
        if (ended)
            return;
        thread_local std::vector<market::ShareDay> days;           // keeps its memory from share to share
        auto& past = made->all[std::size_t (n)];
        past = pastOf (market, codes[std::size_t (n)], span, std::move (days));
        workOutMoney (past, span);
        days = past.takeSource();
    });
    if (ended)
        return nullptr;
    std::vector<int> days;
    for (const auto time : calendarOf (market, span.last - span.first + 10).times)
        if (const int day = dayNumber (time); day >= span.first && day <= span.last)
            days.push_back (day);
    made->evenings = std::make_unique<Evenings> (made->all, std::move (days));
    latestFor = state;
    return latest = made;
}

}
