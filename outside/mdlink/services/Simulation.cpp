/*
 * Replays a set of trading rules over past days and returns the deals, positions, log and daily
 * equity that come of it. simulate() chooses the trading days and has Candidates read which shares
 * qualify on each. It then hands the days in rising order to Pass, which takes ranked shares from
 * Candidates, buys during the day and sells at the close. Reading must come before the first
 * offer, and days may not be skipped or repeated, because positions are aged and adjusted as they
 * go by. Cash, positions and log gather in one Run, which is dropped if the service ends
 * meanwhile.
 */
#include "mdlink/services/Simulation.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdio>
#include <limits>
#include <memory>
#include <sstream>

#include "mdlink/broker/Account.h"
#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"

namespace mdlink::services {

namespace {

// Shares of the money dealt: a purchase pays the first, a sale pays both. 10000 yuan cost 3 to buy
// and 8 to sell.
constexpr double tradeCost = 0.0003, saleCost = 0.0005;
// The tolerance in comparisons with a limit price, so that a rounding error in the computed limit
// cannot hide that a price has reached it.
constexpr double slight = 0.001;                    // prices are whole hundredths
constexpr double volumeShare = 0.1;                 // of the last day's volume: more would not have been filled at that price
// For a missing limit: gains in percent do not get there, so the comparisons in wantsToSell need
// no case of their own.
constexpr auto noProfitLimit = 2147483647.0, noLossLimit = -2147483648.0;

std::string dealText (const char* verb, const std::string& name, int shares, double price)
{
    char text[200];
    std::snprintf (text, sizeof text, "%s %s %d股 %.2f元", verb, name.c_str(), shares, price);
    return text;
}

// The tiny addition keeps a quotient such as 299.9999999999 from losing a lot. 350 shares stay 350
// for a STAR code and become 300 otherwise; 150 become 0 and 100. 0 means that the least quantity
// is not reached.
int wholeLots (double quantity, const std::string& code)
{
    const int shares = int (quantity + 1e-9);
    return ! broker::isStar (code) ? shares / 100 * 100 : shares >= 200 ? shares : 0;
}

// The shares that may be bought, day by day: how each ranks, and its past.
class Candidates
{
public:
    Candidates (const Market& m, const Rules& r) : market (m), rules (r), ranking (r.sortField) {}

    // For purchases on these days. False when the service ended meanwhile.
    bool read (const Calendar& calendar, const Conditions& conditions, int first, int last, const std::atomic<bool>& ended)
    {
        firstDay = first;
        // Without an earlier day this is 0, which matches no evening, so rank() finds no candidate
        // for the first day.
        eveningBefore = first > 0 ? dayNumber (calendar.times[std::size_t (first) - 1]) : 0;
        for (int day = first; day <= last; ++day)
            dates.push_back (dayNumber (calendar.times[std::size_t (day)]));
        constexpr int holidays = 12;                               // the first purchases look at a day before the first one
        lastOver = dayNumber (calendar.lastOver());
        Span span { dates.front() - holidays, std::min (dates.back(), lastOver), conditions.lookBack() };
        if (conditions.flowDays() > 0)
            span.flowFrom = span.first - conditions.flowDays();
        // A span that is short enough is served from the shared latest shares and their bit sets.
        // A longer one is read share by share below and ranked into a table. offer() tells the two
        // apart by whether `evenings` is null.
        if (lastOver - span.first + span.lookBack <= Shares::mostDays)
        {
            const auto latest = latestShares (market, calendar, span, ended);
            if (latest == nullptr)
                return false;
            // This pointer shares ownership of the whole of `latest` while pointing at its list,
            // so what was taken from it stays alive as long as this object.
            all = { latest, &latest->all };
            shares = all->size();
            evenings = latest->evenings.get();
            for (const auto& one : conditions.all())
                fitting.push_back (evenings->fitting (one.name, one.test, one.lasts));
            if (fitting.empty())                                    // who has a past
                fitting.push_back (evenings->fitting ("", [] (const Series&, int) { return true; }, true));
            traded = evenings->traded();
            if (ranking.value != nullptr)
                ranked = evenings->ranked (ranking.name, ranking.value);
            return ! ended;
        }
        const auto codes = shareCodes();
        shares = codes.size();
        // The memory is not initialised: rank() fills the column of its share first. After an
        // early end some columns stay unset, but then read() returns false and the table must not
        // be used.
        ranks = std::make_unique_for_overwrite<double[]> (shares * dates.size());
        const auto made = std::make_shared<std::vector<Past>> (codes.size());
        // No lock is needed: share n writes its own column of the ranks and its own place in
        // `made`.
        market::inParallel (int (codes.size()), 16, [&] (int n)
        {
            if (ended)
                return;
            thread_local std::vector<market::ShareDay> days;       // keeps its memory from share to share
            auto past = pastOf (market, codes[std::size_t (n)], span, std::move (days));
            const bool isCandidate = rank (n, past, conditions);
            days = past.takeSource();
            // The place of a share that is never a candidate stays empty instead of being removed,
            // so that numbers in the ranks and in `all` keep meaning the same share.
            if (! isCandidate)
                return;
            // Gives back memory once the ranks are made. Whoever looks at these pasts later finds
            // these four series empty.
            for (auto& s : past.stretches)
            {
                s.high = s.low = {};
                s.amount = s.mainNet = {};
            }
            (*made)[std::size_t (n)] = std::move (past);
        });
        all = made;
        return ! ended;
    }

    // Offers so many shares, the first to be bought first, until `take` has enough.
    template <class Take> void offer (int day, std::size_t count, const Take& take)
    {
        found.clear();
        // The sort is ascending, so a descending rank is negated: 5 and 9 become -5 and -9, and 9
        // comes first. A share without a value goes last in both directions. Equal ranks are
        // ordered by share number, which keeps runs repeatable.
        const auto add = [&] (double rank, int n) { found.emplace_back (std::isnan (rank) ? HUGE_VAL : rules.descending ? -rank : rank, n); };
        if (evenings == nullptr)
        {
            // One row for each day from the first that was read, so `day` must lie within the
            // range given to read().
            const double* rank = &ranks[std::size_t (day - firstDay) * shares];
            for (int n = 0; n < int (shares); ++n)
                if (! std::isnan (rank[n]))
                    add (rank[n] == unranked ? std::nan ("") : rank[n], n);
        }
        else
            eachFitting (day, add);
        // Sorting goes in groups and stops with `take`: for a count of 20 the groups are 8, 8 and
        // 4, each the lowest of what is left.
        constexpr std::ptrdiff_t few = 8;                           // are enough on most days
        const auto last = found.begin() + std::ptrdiff_t (std::min (count, found.size()));
        for (auto next = found.begin(); next != last;)
        {
            const auto end = next + std::min (few, last - next);
            std::partial_sort (next, end, found.end());
            for (; next != end; ++next)
                if (! take (next->second))
                    return;
        }
    }

    // The reference stays valid after read(), and Pass relies on that: it keeps the address and
    // recognises a held share by it.
    const Past& at (int n) const    { return (*all)[std::size_t (n)]; }

private:
    static constexpr double unranked = std::numeric_limits<double>::max();

    // A share that did not trade on the evening before is left out: its last figures may be long out of date.
    template <class Add> void eachFitting (int day, const Add& add) const
    {
        const int date = dates[std::size_t (day - firstDay)], evening = evenings->before (date);
        if (evening < 0)
            return;
        for (std::size_t w = 0; w < evenings->words(); ++w)
        {
            // A word holds 64 shares for one evening, and the next place is the same shares one
            // evening later. On a day that is over a share must have traded then too; on a later
            // day this cannot be known yet, and purchasePrice asks the quote.
            const auto place = evenings->place (w, evening);
            auto bits = (*traded)[place];
            if (date <= lastOver)
                bits &= (*traded)[place + 1];
            for (const auto& one : fitting)
                bits &= (*one)[place];
            // Takes the set bits from the lowest up, clearing each: in word 1, bit 3 is share 67.
            // The check against `shares` leaves out spare bits of the last word.
            for (; bits != 0; bits &= bits - 1)
                if (const auto n = w * 64 + std::size_t (std::countr_zero (bits)); n < shares)
                    add (ranked == nullptr ? 0 : (*ranked)[std::size_t (evening) * shares + n], int (n));
        }
    }

    // Who meets the conditions at the close before a day, and trades on it; on a day that is not over the quote tells.
    bool rank (int n, const Past& past, const Conditions& conditions)
    {
        for (std::size_t d = 0; d < dates.size(); ++d)              // here, on all threads: so much fresh memory is slow
            ranks[d * shares + std::size_t (n)] = std::nan ("");
        bool any = false;
        std::size_t day = 0;
        // `day` runs on across the stretches and never goes back, so both they and the dates have
        // to be in rising order.
        for (std::size_t k = 0; k < past.stretches.size(); ++k)
        {
            const auto& s = past.stretches[k];
            // The last stretch has no successor; the large number lies beyond any date.
            const int next = k + 1 < past.stretches.size() ? past.starts[k + 1] : 1 << 30;         // its first day is bought for by this one
            int i = day < dates.size() ? s.last (dates[day] - 1) : 0;
            // The days of a hopeless stretch are still stepped over, or the next stretch would
            // judge them by the wrong figures.
            if (! conditions.mayHold (s))
                while (day < dates.size() && dates[day] <= next)
                    ++day;
            for (; day < dates.size() && dates[day] <= next; ++day)
            {
                while (i + 1 < s.count() && s.days[std::size_t (i) + 1] < dates[day])
                    ++i;
                // On the first day of the next stretch the bar of that day is not in this one, so
                // the past is asked; otherwise the bar after `i` must carry the date.
                const bool traded = dates[day] > lastOver || (dates[day] == next ? past.traded (next)
                                                              : i + 1 < s.count() && s.days[std::size_t (i) + 1] == dates[day]);
                const int evening = day > 0 ? dates[day - 1] : eveningBefore;
                // The last bar must be that of the trading day just before. A share that was
                // suspended then has an older one and is passed over.
                if (i < 0 || s.days[std::size_t (i)] != evening || ! traded || ! conditions.holdOn (s, i))
                    continue;
                const double value = ranking.value == nullptr ? 0 : ranking.value (s, i);
                ranks[day * shares + std::size_t (n)] = std::isnan (value) ? unranked : value;
                any = true;
            }
        }
        return any;
    }

    const Market& market;
    const Rules& rules;
    const Ranking ranking;
    std::size_t shares = 0;
    std::vector<int> dates;
    std::vector<std::pair<double, int>> found;      // rank, turned so that the lowest comes first; share
    std::shared_ptr<const std::vector<Past>> all;
    std::unique_ptr<double[]> ranks;                // by day, then by share; not a number = no candidate

    Evenings* evenings = nullptr;                   // of the latest shares: instead of the ranks
    std::vector<std::shared_ptr<const Evenings::Bits>> fitting;
    std::shared_ptr<const Evenings::Bits> traded;
    std::shared_ptr<const Evenings::Values> ranked;
    int firstDay = 0, lastOver = 0, eveningBefore = 0;              // the last one: before the first day
};

// The account on its way through the days. run.open and `held` describe the same positions at the
// same index, so they must grow and shrink together.
class Pass
{
public:
    Pass (const Market& m, const Rules& r, Candidates& c) : market (m), rules (r), candidates (c)
    {
        run.capital = run.cash = r.capital;
    }

    // What happens on a day between two moments.
    void day (int number, std::int64_t midnight, std::int64_t from, std::int64_t to)
    {
        beginDay (midnight);
        opening = midnight + market::clock (9, 30);
        closing = midnight + market::clock (15, 0);
        // A start within the lunch break counts from 13:00, and one at or after the close leaves
        // just the adjustments of beginDay for this day.
        from = afterLunch (from);
        if (from >= closing)
            return;
        if (const auto time = std::max (from, midnight + rules.buying); time <= to)
            buy (number, time, std::min (to, closing));
        // A day that is cut off before its close has purchases but no sales and no entry in the
        // equity; its waiting orders stay open.
        if (to < closing)
            return;
        endOrders (closing);
        sell();
        // Equity starts as the cash, and the value of the positions is added below: cash 40000
        // with positions of 30000 and 25000 gives value 55000, largest 30000, equity 95000.
        SimulatedDay d { midnight, run.cash, 0, 0 };
        for (const auto& p : run.open)
        {
            d.value += p.shares * p.price;
            d.largest = std::max (d.largest, p.shares * p.price);
        }
        d.equity += d.value;
        run.days.push_back (d);
    }

    // Dividends and bonus shares of what is held; from here on its prices are those of this day.
    void beginDay (std::int64_t midnight)
    {
        date = dayNumber (midnight);
        // Counts trading days after the purchase: 0 on the day itself, 1 on the next.
        for (auto& p : run.open)
            ++p.days;
        for (std::size_t k = 0; k < run.open.size(); ++k)
            for (const auto& event : held[k].past->rights)
                if (dayNumber (event.time) == date)
                {
                    auto& p = run.open[k];
                    // Dividend and bonus both count from the shares held before, so they are
                    // worked out before p.shares changes.
                    const double dividend = p.shares * event.cash;
                    const int bonus = int (p.shares * event.bonus + 0.5);
                    char text[200];
                    std::snprintf (text, sizeof text, "%s 派息%.2f元，送股%d股", p.name.c_str(), dividend, bonus);
                    run.log.push_back ({ midnight + market::clock (9, 0), "INFO", text });
                    run.cash += dividend;
                    // What was received lowers what was paid, so the profit at the sale includes
                    // it.
                    held[k].paid -= dividend;
                    p.shares += bonus;
                    // Keeps the worth unchanged. With 0.50 cash and 0.25 bonus shares, 10.50
                    // becomes 8.00: 1000 shares worth 10500 turn into 1250 worth 10000, and 500 in
                    // cash. Without this the drop would look like a loss to the selling rules.
                    for (double* price : { &p.cost, &p.price, &p.best })
                        *price = (*price - event.cash) / (1 + event.bonus);
                }
    }

    void stop (std::int64_t moment)                 // within a day or after it
    {
        endOrders (moment);
        run.stopped = moment;
        // Within trading hours the positions get the price of that moment; one without a price
        // keeps its last. Before any day was passed both bounds are 0 and nothing is priced.
        if (moment >= opening && moment < closing && market.price != nullptr)
            for (auto& p : run.open)
                if (const double price = market.price (p.code, moment, moment); price > 0)
                    p.price = price;
    }

    Run run;

private:
    // Beside each open position. paid: for the shares and their costs, less dividends
    struct Held { const Past* past; double paid, limit; bool atLimit, fresh; };    // fresh: bought at its limit, and the next day is to come

    double purchasePrice (const Past& past, std::int64_t time) const            // 0 = it does not trade
    {
        const auto [s, i] = past.last (date);
        const bool isOver = i >= 0 && s->days[std::size_t (i)] == date;
        const double open = isOver ? s->open[std::size_t (i)] : market.quote (s->code).dyna.openPrice;
        // At the opening, or without a source of minute prices, the opening price serves. One that
        // is not positive is passed on as it is, since the caller reads it as not trading.
        return time == opening || open <= 0 || market.price == nullptr ? open : market.price (s->code, time, time);
    }

    // Nobody sells a share at its upper limit before it leaves it. 0 = it has not yet.
    std::int64_t timeOfSellers (const Past& past, double limit, std::int64_t time, std::int64_t until) const
    {
        // `still` holds the days without sellers and must be sorted for this search. Without a
        // source of minute prices the order is taken as filled at once.
        const auto [s, i] = past.last (date);
        if (i >= 0 && std::binary_search (s->still.begin(), s->still.end(), date))
            return 0;
        return market.timeBelow == nullptr ? time : market.timeBelow (past.latest().code, limit, time, until);
    }

    // Clearing the list keeps stop() from logging the same orders again after the close. No money
    // goes back, since waiting orders never touched run.cash.
    void endOrders (std::int64_t moment)
    {
        for (const auto& name : run.waiting)
            run.log.push_back ({ moment, "WARNING", name + " 涨停，买入委托未成交" });
        run.waiting.clear();
    }

    void buy (int day, std::int64_t time, std::int64_t until)
    {
        // With 5 positions allowed, 3 open and 3 purchases a day, there is room for 2.
        const int room = std::min (rules.singleDayBuyLimit, rules.holdingLimit - int (run.open.size()));
        if (room <= 0)
            return;
        constexpr std::size_t suspended = 50;                      // more than there are on a day that is not over
        // maximumPosition counts in tenths: 2 of an equity of 100000 allows 20000 for a share.
        // Taken once, so that the day's own purchases do not change it.
        const double share = run.equity() * rules.maximumPosition / 10;
        double frozen = 0;                                         // money of orders that nobody fills
        int ordered = 0, tooDear = 0;
        // Enough to pass over every share already held and to reach the day's limits of orders and
        // of shares that are too dear, besides the suspended ones. For limits of 5 and 2 this is
        // 59.
        candidates.offer (day, std::size_t (rules.holdingLimit) + 2 * std::size_t (rules.singleDayBuyLimit) + suspended, [&] (int n)
        {
            if (ordered == room || tooDear == rules.singleDayBuyLimit)
                return false;
            const auto& past = candidates.at (n);
            if (std::any_of (held.begin(), held.end(), [&] (const Held& h) { return h.past == &past; }))
                return true;
            const double price = purchasePrice (past, time);            // that of a minute long ago takes a while
            if (price <= 0)
                return true;
            const auto& s = past.latest();
            // The division leaves money for the costs: 10003 in cash buys for 10000. A share of
            // 20000 at 15.30 gives 1307, hence 1300 in lots of 100.
            const int affordable = wholeLots (std::min (share, (run.cash - frozen) / (1 + tradeCost)) / price, s.code);
            if (affordable == 0)
            {
                ++tooDear;
                ++run.tooDear;
                run.log.push_back ({ time, "WARNING", "单股仓位或可用资金不足以买入最低数量，未买入 " + s.name });
                return true;
            }
            // The volume is that of the last bar before today, which may lie in an earlier stretch
            // than the latest. A volume of 8540 allows 854, hence 800.
            const auto [then, i] = past.last (date - 1);
            const int shares = std::min (affordable, wholeLots (volumeShare * then->volume[std::size_t (i)], s.code));
            if (shares < affordable)
            {
                ++run.tooLarge;
                run.log.push_back ({ time, "WARNING", shares == 0 ? "成交量过小，未买入 " + s.name
                                    : s.name + " 买入数量超过上一交易日成交量的10%，减至" + std::to_string (shares) + "股" });
            }
            if (shares == 0)
                return true;
            const auto [series, last] = past.last (date);
            // The limit follows from the close before today, so today's own bar, if it is there
            // already, is stepped over.
            const int before = last >= 0 && series->days[std::size_t (last)] == date ? last - 1 : last;
            const double limit = series->limitAfter (before, 1) - slight;
            // An order counts whether it is filled or not, so one that waits at the limit uses up
            // a place of the day.
            ++ordered;
            const auto filled = price >= limit ? timeOfSellers (past, limit, time, until) : time;       // a new share has no limit
            if (filled != time)
                run.log.push_back ({ time, "INFO", s.name + " 涨停，买入委托等待成交" });
            // The money stays in run.cash but is withheld from the later purchases of this round.
            if (filled == 0)
            {
                frozen += shares * price * (1 + tradeCost);
                run.waiting.push_back (s.name);
                return true;
            }
            pay (shares * price * (1 + tradeCost), shares * price * tradeCost);
            run.deals.push_back ({ s.code, s.name, filled, false, shares, price });
            run.log.push_back ({ filled, "INFO", dealText ("买入", s.name, shares, price) });
            run.open.push_back ({ s.code, s.name, filled, shares, 0, price, price, price, price });
            // `paid` includes the costs: 1000 shares at 10 are entered as 10003.
            held.push_back ({ &past, shares * price * (1 + tradeCost), limit, price >= limit, price >= limit });
            run.atLimit += price >= limit;
            return true;
        });
    }

    // Runs at the close. The index moves on for a share that is kept; after a sale the next one
    // has slipped into its place.
    void sell ()
    {
        for (std::size_t k = 0; k < run.open.size();)
        {
            auto& p = run.open[k];
            auto& h = held[k];
            const auto [s, i] = h.past->last (date);
            const bool today = p.bought >= opening, traded = s->days[std::size_t (i)] == date;
            const double close = s->close[std::size_t (i)];
            if (today)
            {
                run.stayedAtLimit += h.atLimit && close >= h.limit;
                // The highest price starts with the close of the first day, even if that is below
                // the purchase price.
                p.best = close;
            }
            else if (h.fresh && traded)
            {
                // Must come before p.price is overwritten: it still holds the previous close,
                // adjusted for rights. A suspended share waits for its next trading day.
                run.nextDay.push_back (close / p.price - 1);
                h.fresh = false;
            }
            p.price = close;
            p.best = std::max (p.best, close);
            const bool fell = close <= s->limitAfter (i - 1, -1) + slight;             // to its limit: nobody buys it
            // Shares bought today cannot be sold before the next day. One at its lower limit is
            // kept too and looked at again at the next close. The price and the highest price are
            // already today's, as wantsToSell needs them.
            if (today || ! traded || fell || ! wantsToSell (p, *s, i))
            {
                ++k;
                continue;
            }
            const double money = p.shares * p.price, costs = money * (tradeCost + saleCost);
            // A negative payment raises the cash: 10000 less costs of 8 adds 9992.
            pay (costs - money, costs);
            run.deals.push_back ({ p.code, p.name, closing, true, p.shares, p.price });
            run.log.push_back ({ closing, "INFO", dealText ("卖出", p.name, p.shares, p.price) });
            Closed closed;
            static_cast<Position&> (closed) = p;
            closed.sold = closing;
            // Bought for 10003 and sold for 11000 with costs of 8.80, the profit is 988.20.
            closed.profit = money - costs - h.paid;
            run.closed.push_back (closed);
            run.open.erase (run.open.begin() + std::ptrdiff_t (k));
            held.erase (held.begin() + std::ptrdiff_t (k));
        }
    }

    // One reason is enough: the holding period, the signals, or the limits on profit and loss. A
    // period of 1 sells at the close of the day after the purchase.
    bool wantsToSell (const Position& p, const Series& s, int i) const
    {
        if (rules.holdingPeriod > 0 && p.days >= rules.holdingPeriod)
            return true;
        const auto signal = [&] (const std::string& abbr) { return sellSignal (abbr, s, i); };
        // The check for an empty list matters, as all_of is true for one and would sell
        // everything.
        if (rules.signals && ! rules.sellSignals.empty()
            && (rules.allSignals ? std::all_of (rules.sellSignals.begin(), rules.sellSignals.end(), signal)
                                 : std::any_of (rules.sellSignals.begin(), rules.sellSignals.end(), signal)))
            return true;
        if (! rules.profitAndLoss)
            return false;
        // In percent of the adjusted cost, like the limits: a highest price of 12 on a cost of 10
        // is 20.
        const double gain = 100 * p.gain(), best = 100 * (p.best / p.cost - 1);
        if (gain <= rules.stopLoss)
            return true;
        // With a fall-back the take-profit only arms the sale: at 15 and 5, a best gain of 20
        // sells once the gain is 15 or less. Without one, reaching 15 sells.
        if (rules.fallBack > 0 ? best >= rules.takeProfit && gain <= best - rules.fallBack : gain >= rules.takeProfit)
            return true;
        // Measured from the highest price, whatever the gain: 5 percent below 12 sells at 11.40 or
        // less.
        return rules.fallBackSales && rules.fallBackPoint > 0 && p.price <= p.best * (1 - rules.fallBackPoint / 100);
    }

    void pay (double money, double costs)
    {
        run.cash -= money;
        run.costs += costs;
    }

    const Market& market;
    const Rules& rules;
    Candidates& candidates;
    std::vector<Held> held;
    // Set by beginDay; prices, limits and sales all look up their bars by it, so it has to run
    // first.
    int date = 0;
    std::int64_t opening = 0, closing = 0;
};

}

// 11:30 and 12:10 become 13:00, while 11:29 and 14:00 stay as they are.
std::int64_t afterLunch (std::int64_t moment)
{
    const auto midnight = market::midnightOf (moment), afternoon = midnight + market::clock (13, 0);
    return moment >= midnight + market::clock (11, 30) ? std::max (moment, afternoon) : moment;
}

std::optional<Rules> Rules::read (const std::string& document)
{
    const auto root = parseJson (document);
    if (! root.is_object())
        return {};
    // Numbers and booleans are taken as their text, so 5 and "5" read alike; a missing key gives
    // an empty text, which becomes 0 as a number.
    const auto text = [&] (const char* key) -> std::string
    {
        const auto found = root.find (key);
        return found == root.end() ? "" : found->is_string() ? found->get<std::string>() : found->dump();
    };
    const auto value = [&] (const char* key) { return std::atof (text (key).c_str()); };
    Rules r;
    int hour = 0, minute = 0;                       // "开盘买入" has none
    std::sscanf (text ("buyTime").c_str(), "%d:%d", &hour, &minute);
    // A text without a time leaves 0:00, which is raised to the opening at 9:30.
    r.buying = std::clamp (market::clock (hour, minute), market::clock (9, 30), market::clock (15, 0));
    r.holdingPeriod = int (value ("holdingPeriod"));
    r.holdingLimit = int (value ("holdingLimit"));
    r.singleDayBuyLimit = int (value ("singleDayBuyLimit"));
    r.maximumPosition = std::clamp (value ("maximumPosition"), 0.0, 10.0);
    r.signals = value ("signalsSales") == 1;
    r.allSignals = value ("signalsSalesItemCondition") == 1;
    r.profitAndLoss = text ("stopProfitLossSales") == "true";
    r.fallBackSales = value ("fallBackSales") == 1;
    // An empty limit differs from 0: a stop-loss of 0 sells at the first close without a gain, an
    // empty one does not act.
    const auto limit = [&] (const char* key, double without) { return text (key).empty() ? without : value (key); };
    r.takeProfit = limit ("takeProfit", noProfitLimit);
    r.stopLoss = limit ("stopLoss", noLossLimit);
    r.fallBack = value ("fallBack");
    r.fallBackPoint = value ("fallBackPoint");
    r.sortField = text ("sortField");
    r.descending = text ("sort") != "asc";
    // The default stands in for a missing key only. An unreadable value gives 0, and simulate then
    // deals in nothing.
    r.capital = root.contains ("initialCapital") ? value ("initialCapital") : 100000;
    r.from = std::int64_t (value ("startTime"));
    r.to = std::int64_t (value ("endTime"));
    std::istringstream signals (text ("signalsSalesItem"));
    for (std::string abbr; std::getline (signals, abbr, ',');)
        if (! abbr.empty())
            r.sellSignals.push_back (abbr);
    return r;
}

// An end of 0 or in the future means that the simulation is still running: it is worked out up to
// now and not marked as stopped. No result is returned when the service ends meanwhile.
std::optional<Run> simulate (const Market& market, const Conditions& conditions, const Rules& rules, const Period& period,
                             const std::atomic<bool>& ended)
{
    const auto now = market.now(), from = std::min (period.from, now);
    const bool goesOn = period.to == 0 || period.to > now;
    const auto to = goesOn ? now : period.to;
    // The length reaches from the start to today with a little over, because the first purchase
    // needs the evening before it.
    const auto calendar = calendarOf (market, dayNumber (now) - dayNumber (from) + 2);
    // From the first trading day on or after the date of `from` to the last one up to `to`. If
    // none lies between, `first` exceeds `last` and the run keeps its capital untouched.
    const int first = calendar.upTo (market::midnightOf (from) - 1) + 1, last = calendar.upTo (to);

    Candidates candidates (market, rules);
    Pass pass (market, rules, candidates);
    pass.run.started = from;
    if (first <= last && rules.capital > 0)
    {
        if (! candidates.read (calendar, conditions, first, last, ended))
            return {};
        for (int day = first; day <= last && ! ended; ++day)
            pass.day (day, calendar.times[std::size_t (day)], from, to);
        if (goesOn && calendar.dataDay > calendar.times.back())    // today's prices are there before today's first trade
            pass.beginDay (calendar.dataDay);
    }
    if (! goesOn)
        pass.stop (to);
    return ended ? std::nullopt : std::optional (std::move (pass.run));
}

}
