#include "mdlink/services/Simulation.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <sstream>

#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::services {

namespace {

constexpr double tradeCost = 0.0003, saleCost = 0.0005;
constexpr int lookBack = 260;                       // days before the period that the tests may ask for
constexpr auto noProfitLimit = 2147483647.0, noLossLimit = -2147483648.0;

struct Pick { double rank = 0; const Series* stock = nullptr; };

std::string dealText (const char* verb, const std::string& name, int shares, double price)
{
    char text[200];
    std::snprintf (text, sizeof text, "%s %s %d股 %.2f元", verb, name.c_str(), shares, price);
    return text;
}

class Pass
{
public:
    Pass (const Calendar& c, const Rules& r) : calendar (c), rules (r)  { run.capital = run.cash = r.capital; }

    void day (int number, std::vector<Pick> picks, const std::map<std::string, const Series*>& stocks)
    {
        today = number;
        const auto midnight = calendar.times[std::size_t (number)];
        opening = midnight + market::clock (9, 30);
        closing = midnight + market::clock (15, 0);
        if (rules.buyAtOpen)
            buy (picks, true);
        sell (stocks);
        if (! rules.buyAtOpen)
            buy (picks, false);
        SimulatedDay d { midnight, run.cash, 0, 0 };
        for (const auto& p : run.open)
        {
            d.value += p.shares * p.price;
            d.largest = std::max (d.largest, p.shares * p.price);
        }
        d.equity += d.value;
        run.days.push_back (d);
    }

    Run run;

private:
    void buy (const std::vector<Pick>& picks, bool atOpen)
    {
        const double share = run.equity() * rules.maximumPosition / 10;
        int bought = 0;
        for (const auto& pick : picks)
        {
            if (bought >= rules.singleDayBuyLimit || int (run.open.size()) >= rules.holdingLimit)
                return;
            const auto& s = *pick.stock;
            const int i = s.last (today);
            if (std::any_of (run.open.begin(), run.open.end(), [&] (const Position& p) { return p.code == s.code; }))
                continue;
            const double price = atOpen ? s.open[std::size_t (i)] : s.close[std::size_t (i)];
            const int shares = int (std::min (share, run.cash / (1 + tradeCost)) / price / 100) * 100;
            const auto time = atOpen ? opening : closing;
            if (shares == 0)
            {
                run.log.push_back ({ time, "WARNING", "可用资金不足，未买入 " + s.name });
                continue;
            }
            ++bought;
            pay (shares * price * (1 + tradeCost), shares * price * tradeCost);
            run.deals.push_back ({ s.code, s.name, time, false, shares, price });
            run.log.push_back ({ time, "INFO", dealText ("买入", s.name, shares, price) });
            run.open.push_back ({ s.code, s.name, time, shares, 0, price, s.close[std::size_t (i)],
                                  s.close[std::size_t (i)] });
            note (s, i, price);
        }
    }

    // How purchases at the upper limit went, and what the next day brought.
    void note (const Series& s, int i, double price)
    {
        if (i > 0 && s.limitRatio > 0)
        {
            const double limit = s.close[std::size_t (i) - 1] * (1 + s.limitRatio) - 0.006;
            run.atLimit += price >= limit;
            run.stayedAtLimit += price >= limit && s.close[std::size_t (i)] >= limit;
        }
        if (i + 1 < s.count())
            run.nextDay.push_back (s.close[std::size_t (i) + 1] / s.close[std::size_t (i)] - 1);
    }

    void sell (const std::map<std::string, const Series*>& stocks)
    {
        for (auto p = run.open.begin(); p != run.open.end();)
        {
            const auto& s = *stocks.at (p->code);
            const int i = s.last (today);
            const bool fresh = p->bought == opening;
            p->days += ! fresh;
            p->price = s.close[std::size_t (i)];
            p->best = std::max (p->best, p->price);
            if (fresh || s.days[std::size_t (i)] != today || ! wantsToSell (*p, s, i))
            {
                ++p;
                continue;
            }
            const double money = p->shares * p->price, costs = money * (tradeCost + saleCost);
            pay (costs - money, costs);
            run.deals.push_back ({ p->code, p->name, closing, true, p->shares, p->price });
            run.log.push_back ({ closing, "INFO", dealText ("卖出", p->name, p->shares, p->price) });
            Closed closed;
            static_cast<Position&> (closed) = *p;
            closed.sold = closing;
            closed.profit = money - costs - p->shares * p->cost * (1 + tradeCost);
            run.closed.push_back (closed);
            p = run.open.erase (p);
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

    const Calendar& calendar;
    const Rules& rules;
    int today = 0;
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

// Every stock is read once, on all cores: its bars, and the days on which it is a candidate. Then the days follow in order.
Run simulate (const Market& market, const Conditions& conditions, const Rules& rules, std::int64_t from,
              std::int64_t to)
{
    const int reach = int ((market.now() - std::min (from, market.now())) / 86400) + 2;
    const auto calendar = calendarOf (market, reach + lookBack, false);
    const int first = calendar.upTo (from - 1) + 1, last = calendar.upTo (to);

    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    const std::vector<std::string> codes (shares.stocks.begin(), shares.stocks.end());
    std::vector<Series> stocks (codes.size());
    struct Candidate { int day; double rank; };
    std::vector<std::vector<Candidate>> candidates (codes.size());
    if (first <= last && rules.capital > 0)
        market::inParallel (int (codes.size()), 16, [&] (int n)
        {
            auto series = seriesOf (market, calendar, codes[std::size_t (n)], conditions.needFlows());
            auto& found = candidates[std::size_t (n)];
            for (int day = std::max (first, 1); day <= last; ++day)
                if (const int i = series.last (day - 1); i >= 0 && series.traded (day) && conditions.hold (series, i))
                    found.push_back ({ day, rankValue (rules.sortField, series, i) });
            if (found.empty())
                return;
            for (auto* unused : { &series.high, &series.low, &series.volume, &series.amount, &series.mainNet })
                *unused = {};
            stocks[std::size_t (n)] = std::move (series);
        });

    std::vector<std::vector<Pick>> picks (std::size_t (std::max (0, last + 1)));
    std::map<std::string, const Series*> byCode;
    for (std::size_t n = 0; n < codes.size(); ++n)
        for (const auto& c : candidates[n])
        {
            picks[std::size_t (c.day)].push_back ({ std::isnan (c.rank) ? 0 : c.rank, &stocks[n] });
            byCode[codes[n]] = &stocks[n];
        }
    Pass pass (calendar, rules);
    for (int day = first; day <= last; ++day)
    {
        auto& today = picks[std::size_t (day)];
        std::stable_sort (today.begin(), today.end(),
                [&] (const Pick& a, const Pick& b) { return rules.descending ? a.rank > b.rank : a.rank < b.rank; });
        pass.day (day, std::move (today), byCode);
    }
    return std::move (pass.run);
}

}
