#include "mdlink/services/Simulation.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <sstream>

#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::services {

namespace {

constexpr double tradeCost = 0.0003, saleCost = 0.0005;
constexpr auto noProfitLimit = 2147483647.0, noLossLimit = -2147483648.0;

std::string dealText (const char* verb, const std::string& name, int shares, double price)
{
    char text[200];
    std::snprintf (text, sizeof text, "%s %s %d股 %.2f元", verb, name.c_str(), shares, price);
    return text;
}

// The shares that may be bought, day by day: how each ranks, and its past.
class Candidates
{
public:
    Candidates (const Market& m, const Rules& r) : market (m), rules (r), ranking (r.sortField) {}

    // For purchases on these days. asOf: whose prices count. False when the service ended meanwhile.
    bool read (const Calendar& calendar, const Conditions& conditions, int first, int last, int asOf, const std::atomic<bool>& ended)
    {
        codes = shareCodes();
        firstDay = first;
        dates.clear();
        for (int day = first; day <= last; ++day)
            dates.push_back (dayNumber (calendar.times[std::size_t (day)]));
        ranks.assign (codes.size() * dates.size(), std::nan (""));

        Span span { dates.front() - conditions.lookBack(), std::min (dates.back(), dayNumber (calendar.lastOver())), asOf };
        if (const int money = std::max (conditions.moneyDays(), ranking.money ? 15 : 0); money > 0)
            span.moneyFrom = dates.front() - money;
        if (asOf >= dayNumber (calendar.dataDay) && span.last - span.first <= Shares::mostDays)
        {
            const auto latest = latestShares (market, calendar, span, ended);
            if (latest == nullptr)
                return false;
            all = { latest, &latest->all };
            market::inParallel (int (codes.size()), 64, [&] (int n) { rank (n, (*all)[std::size_t (n)], conditions, span.last); });
            return ! ended;
        }
        const auto made = std::make_shared<std::vector<Series>> (codes.size());
        market::inParallel (int (codes.size()), 16, [&] (int n)
        {
            if (ended)
                return;
            auto s = seriesOf (market, codes[std::size_t (n)], span);
            if (! rank (n, s, conditions, span.last))
                return;
            s.high = s.low = {};
            s.volume = s.amount = s.mainNet = {};
            (*made)[std::size_t (n)] = std::move (s);
        });
        all = made;
        return ! ended;
    }

    std::vector<int> best (int day, std::size_t count) const       // the first to be bought first
    {
        const double* rank = &ranks[std::size_t (day - firstDay) * codes.size()];
        std::vector<int> found;
        for (int n = 0; n < int (codes.size()); ++n)
            if (! std::isnan (rank[n]))
                found.push_back (n);
        count = std::min (count, found.size());
        std::partial_sort (found.begin(), found.begin() + std::ptrdiff_t (count), found.end(), [&] (int a, int b)
        {
            return rank[a] != rank[b] ? (rules.descending ? rank[a] > rank[b] : rank[a] < rank[b]) : a < b;
        });
        found.resize (count);
        return found;
    }

    const Series& at (int n) const  { return (*all)[std::size_t (n)]; }

private:
    // Who meets the conditions at the close before a day, and trades on it; on a day that is not over the quote tells.
    bool rank (int n, const Series& s, const Conditions& conditions, int lastOver)
    {
        if (s.days.empty() || ! conditions.mayHold (s))
            return false;
        bool any = false;
        int i = -1;
        for (std::size_t day = 0; day < dates.size(); ++day)
        {
            while (i + 1 < s.count() && s.days[std::size_t (i) + 1] < dates[day])
                ++i;
            const bool traded = dates[day] > lastOver || (i + 1 < s.count() && s.days[std::size_t (i) + 1] == dates[day]);
            if (i < 0 || ! traded || ! conditions.holdOn (s, i))
                continue;
            const double value = ranking.value == nullptr ? 0 : ranking.value (s, i);
            ranks[day * codes.size() + std::size_t (n)] = ! std::isnan (value) ? value : rules.descending ? -HUGE_VAL : HUGE_VAL;
            any = true;
        }
        return any;
    }

    const Market& market;
    const Rules& rules;
    const Ranking ranking;
    std::vector<std::string> codes;
    std::vector<int> dates;
    std::shared_ptr<const std::vector<Series>> all;
    std::vector<double> ranks;                      // by day, then by share; not a number = no candidate
    int firstDay = 0;
};

class Pass
{
public:
    // asOf: a moment of the day whose prices count
    Pass (const Market& m, const Rules& r, const Candidates& c, std::int64_t moment) : market (m), rules (r), candidates (c), asOf (moment)
    {
        run.capital = run.cash = r.capital;
    }

    // What happens on a day between two moments.
    void day (int number, std::int64_t midnight, std::int64_t from, std::int64_t to)
    {
        date = dayNumber (midnight);
        opening = midnight + market::clock (9, 30);
        closing = midnight + market::clock (15, 0);
        if (from >= midnight + market::clock (11, 30) && from < midnight + market::clock (13, 0))
            from = midnight + market::clock (13, 0);
        if (from >= closing)
            return;
        if (rules.buyAtOpen && std::max (from, opening) <= to)
            buy (number, std::max (from, opening));
        if (to < closing)
            return;
        sell();
        if (! rules.buyAtOpen)
            buy (number, closing);
        SimulatedDay d { midnight, run.cash, 0, 0 };
        for (const auto& p : run.open)
        {
            d.value += p.shares * p.price;
            d.largest = std::max (d.largest, p.shares * p.price);
        }
        d.equity += d.value;
        run.days.push_back (d);
    }

    void stop (std::int64_t moment)                 // within a day or after it
    {
        run.stopped = moment;
        if (moment >= opening && moment < closing && market.price != nullptr)
            for (auto& p : run.open)
                if (const double price = market.price (p.code, moment, asOf); price > 0)
                    p.price = price;
    }

    Run run;

private:
    struct Held { const Series* past; double limit; bool atLimit, fresh; };     // beside each open position

    double purchasePrice (const Series& s, int i, std::int64_t time) const      // 0 = it does not trade
    {
        const bool isOver = i >= 0 && s.days[std::size_t (i)] == date;
        if (time == closing)
            return isOver ? s.close[std::size_t (i)] : 0;
        const double open = isOver ? s.open[std::size_t (i)] : market.quote (s.code).dyna.openPrice;
        return time == opening || open <= 0 || market.price == nullptr ? open : market.price (s.code, time, asOf);
    }

    void buy (int day, std::int64_t time)
    {
        const int room = std::min (rules.singleDayBuyLimit, rules.holdingLimit - int (run.open.size()));
        if (room <= 0)
            return;
        constexpr std::size_t suspended = 50;                      // more than there are on a day that is not over
        const double share = run.equity() * rules.maximumPosition / 10;
        int bought = 0, tooDear = 0;
        for (const int n : candidates.best (day, std::size_t (rules.holdingLimit) + 2 * std::size_t (rules.singleDayBuyLimit) + suspended))
        {
            if (bought == room || tooDear == rules.singleDayBuyLimit)
                return;
            const auto& s = candidates.at (n);
            if (std::any_of (held.begin(), held.end(), [&] (const Held& h) { return h.past == &s; }))
                continue;
            const int i = s.last (date);
            const double price = purchasePrice (s, i, time);
            if (price <= 0)
                continue;
            const int shares = int (std::min (share, run.cash / (1 + tradeCost)) / price / 100 + 1e-9) * 100;
            if (shares == 0)
            {
                ++tooDear;
                run.log.push_back ({ time, "WARNING", "可用资金不足，未买入 " + s.name });
                continue;
            }
            ++bought;
            pay (shares * price * (1 + tradeCost), shares * price * tradeCost);
            run.deals.push_back ({ s.code, s.name, time, false, shares, price });
            run.log.push_back ({ time, "INFO", dealText ("买入", s.name, shares, price) });
            run.open.push_back ({ s.code, s.name, time, shares, 0, price, price, price });

            const int before = i >= 0 && s.days[std::size_t (i)] == date ? i - 1 : i;
            const double limit = before < 0 || s.limitRatio <= 0 ? HUGE_VAL : s.close[std::size_t (before)] * (1 + s.limitRatio) - 0.006;
            held.push_back ({ &s, limit, price >= limit, true });
            run.atLimit += price >= limit;
            run.stayedAtLimit += price >= limit && time == closing;
        }
    }

    void sell ()
    {
        for (std::size_t k = 0; k < run.open.size();)
        {
            auto& p = run.open[k];
            auto& h = held[k];
            const auto& s = *h.past;
            const int i = s.last (date);
            const bool today = p.bought >= opening, traded = s.days[std::size_t (i)] == date;
            const double close = s.close[std::size_t (i)];
            if (today)
            {
                run.stayedAtLimit += h.atLimit && close >= h.limit;
                p.best = close;
            }
            else if (h.fresh && traded)
            {
                run.nextDay.push_back (close / p.price - 1);
                h.fresh = false;
            }
            p.days += ! today;
            p.price = close;
            p.best = std::max (p.best, close);
            if (today || ! traded || ! wantsToSell (p, s, i))
            {
                ++k;
                continue;
            }
            const double money = p.shares * p.price, costs = money * (tradeCost + saleCost);
            pay (costs - money, costs);
            run.deals.push_back ({ p.code, p.name, closing, true, p.shares, p.price });
            run.log.push_back ({ closing, "INFO", dealText ("卖出", p.name, p.shares, p.price) });
            Closed closed;
            static_cast<Position&> (closed) = p;
            closed.sold = closing;
            closed.profit = money - costs - p.shares * p.cost * (1 + tradeCost);
            run.closed.push_back (closed);
            run.open.erase (run.open.begin() + std::ptrdiff_t (k));
            held.erase (held.begin() + std::ptrdiff_t (k));
        }
    }

    bool wantsToSell (const Position& p, const Series& s, int i) const
    {
        if (rules.holdingPeriod > 0 && p.days >= rules.holdingPeriod)
            return true;
        const auto signal = [&] (const std::string& abbr) { return sellSignal (abbr, s, i); };
        if (rules.signals && ! rules.sellSignals.empty()
            && (rules.allSignals ? std::all_of (rules.sellSignals.begin(), rules.sellSignals.end(), signal)
                                 : std::any_of (rules.sellSignals.begin(), rules.sellSignals.end(), signal)))
            return true;
        if (! rules.profitAndLoss)
            return false;
        const double gain = 100 * p.gain(), best = 100 * (p.best / p.cost - 1);
        if (gain <= rules.stopLoss)
            return true;
        if (rules.fallBack > 0 ? best >= rules.takeProfit && gain <= best - rules.fallBack : gain >= rules.takeProfit)
            return true;
        return rules.fallBackSales && rules.fallBackPoint > 0 && p.price <= p.best * (1 - rules.fallBackPoint / 100);
    }

    void pay (double money, double costs)
    {
        run.cash -= money;
        run.costs += costs;
    }

    const Market& market;
    const Rules& rules;
    const Candidates& candidates;
    const std::int64_t asOf;
    std::vector<Held> held;
    int date = 0;
    std::int64_t opening = 0, closing = 0;
};

}

std::optional<Rules> Rules::read (const std::string& document)
{
    const auto root = json::parse (document, nullptr, false);
    if (! root.is_object())
        return {};
    const auto text = [&] (const char* key) -> std::string
    {
        const auto found = root.find (key);
        return found == root.end() ? "" : found->is_string() ? found->get<std::string>() : found->dump();
    };
    const auto value = [&] (const char* key) { return std::atof (text (key).c_str()); };
    Rules r;
    r.buyTime = text ("buyTime");
    r.buyAtOpen = r.buyTime.empty() || r.buyTime == "开盘买入";
    r.holdingPeriod = int (value ("holdingPeriod"));
    r.holdingLimit = int (value ("holdingLimit"));
    r.singleDayBuyLimit = int (value ("singleDayBuyLimit"));
    r.maximumPosition = std::clamp (value ("maximumPosition"), 0.0, 10.0);
    r.signals = value ("signalsSales") == 1;
    r.allSignals = value ("signalsSalesItemCondition") == 1;
    r.profitAndLoss = text ("stopProfitLossSales") == "true";
    r.fallBackSales = value ("fallBackSales") == 1;
    const auto limit = [&] (const char* key, double without) { return text (key).empty() ? without : value (key); };
    r.takeProfit = limit ("takeProfit", noProfitLimit);
    r.stopLoss = limit ("stopLoss", noLossLimit);
    r.fallBack = value ("fallBack");
    r.fallBackPoint = value ("fallBackPoint");
    r.sortField = text ("sortField");
    r.descending = text ("sort") != "asc";
    r.capital = value ("initialCapital");
    r.from = std::int64_t (value ("startTime"));
    r.to = std::int64_t (value ("endTime"));
    std::istringstream signals (text ("signalsSalesItem"));
    for (std::string abbr; std::getline (signals, abbr, ',');)
        if (! abbr.empty())
            r.sellSignals.push_back (abbr);
    return r;
}

std::optional<Run> simulate (const Market& market, const Conditions& conditions, const Rules& rules, const Period& period,
                             const std::atomic<bool>& ended)
{
    const auto now = market.now(), from = std::min (period.from, now);
    const bool goesOn = period.to == 0 || period.to > now;
    const auto to = goesOn ? now : period.to;
    const auto calendar = calendarOf (market, dayNumber (now) - dayNumber (from) + 2);
    const int first = calendar.upTo (market::midnightOf (from) - 1) + 1, last = calendar.upTo (to);

    Candidates candidates (market, rules);
    Pass pass (market, rules, candidates, to);
    if (first <= last && rules.capital > 0)
    {
        if (! candidates.read (calendar, conditions, first, last, dayNumber (to), ended))
            return {};
        for (int day = first; day <= last && ! ended; ++day)
            pass.day (day, calendar.times[std::size_t (day)], from, to);
    }
    if (! goesOn)
        pass.stop (to);
    return ended ? std::nullopt : std::optional (std::move (pass.run));
}

}
