/*
 * Turns a simulated run into named figures: numbers in values, dates and names in texts, and the
 * cumulative returns of the run and of an index. reckon fills one Figures step by step, and later
 * steps read what earlier ones stored: addToday first, then addIndex, addRetreat, addDays and
 * addYear. They read mostly with operator[], so a step moved too early would find 0 and raise no
 * error. Quotients may become infinite or not a number on the way, as reckon drops such entries at
 * the end. pick then copies chosen figures into JSON.
 */
#include "mdlink/services/Figures.h"

#include <algorithm>
#include <cmath>

#include "mdlink/market/TradingDays.h"

namespace mdlink::services {

namespace {

// Returns of a day are scaled to a year of 250 days, and 2 % a year is taken off before a return
// is set against its risk.
constexpr double yearDays = 250, freeYield = 0.02;
using Numbers = std::vector<double>;

// An empty list gives 0 / 0, which is not a number; callers count on this, as the figure then
// disappears in reckon.
double mean (const Numbers& x)
{
    double sum = 0;
    for (double v : x)
        sum += v;
    return sum / double (x.size());
}

// Divides by n, not n - 1: 0.01 and 0.03 give 0.01. A single value gives 0, so a ratio over it is
// not finite and is dropped.
double deviation (const Numbers& x)
{
    const double m = mean (x);
    double sum = 0;
    for (double v : x)
        sum += (v - m) * (v - m);
    return std::sqrt (sum / double (x.size()));
}

// How the index moved while the money did: from the close before the first day, or from the moment within it at which the run began,
// on each day, and from the last close to this moment or that of the stop.
struct Moves { Numbers days; double since = 0, start = 0; };         // start: the price from which it counts

// The days of the result match run.days one to one; a day for which the index has no close keeps
// 0.
Moves movesOf (const Market& market, const std::string& index, const Run& run)
{
    // 0 stands for an unknown price, and the tests for > 0 below then fall back to the closes.
    const auto priceAt = [&] (std::int64_t moment) { return market.price == nullptr ? 0 : market.price (index, moment, moment); };
    const auto today = market::midnightOf (run.stopped != 0 ? run.stopped : market.now());
    const auto first = run.days.empty() ? today : run.days.front().time;
    // Without days the closes up to the day before are read, so that the last of them becomes the
    // base for since.
    const auto last = run.days.empty() ? today - 1 : run.days.back().time;         // what has moved since counts from the close then
    // A run begun after 09:30 of its first day must not be measured against a move of the index
    // that came before it.
    const double start = run.started > first + market::clock (9, 30) ? priceAt (run.started) : 0;
    Moves moves { Numbers (run.days.size(), 0), 0 };
    constexpr int holidays = 12 * 86400;                            // so long may the close before lie back
    double before = 0;
    std::size_t day = 0;
    for (const auto& [time, close] : closesOf (market, index, first - holidays, last))
    {
        if (time == first && start > 0)
            before = start;
        // Both lists run forward in time, so one index is enough; closes before the first day only
        // set the base.
        while (day < run.days.size() && run.days[day].time < time)
            ++day;
        if (day < run.days.size() && run.days[day].time == time && before > 0)
        {
            moves.days[day] = close / before - 1;
            if (day == 0)
                moves.start = before;
        }
        before = close;
    }
    // The close of this day is already among the days; going on would count its move twice.
    if (today <= last)
        return moves;
    if (run.days.empty() && start > 0)
        before = start;
    if (const double now = run.stopped != 0 ? priceAt (run.stopped) : market.quote (index).dyna.lastPrice; now > 0 && before > 0)
        moves.since = now / before - 1;
    return moves;
}

// Compounds rather than adds: 0.1 and -0.1 give 0.1 and then -0.01.
Numbers cumulated (const Numbers& changes)
{
    Numbers total;
    double product = 1;
    for (double change : changes)
        total.push_back ((product *= 1 + change) - 1);
    return total;
}

// 0.1 in 125 days becomes 1.1 squared less 1, that is 0.21. days must not be 0.
double annualised (double total, std::size_t days)  { return std::pow (1 + total, yearDays / double (days)) - 1; }

// The largest fall within one span of the calendar, as a positive number. The close before it belongs to it.
double worstSpan (const Run& run, int period)
{
    double worst = 0, high = run.capital;
    int span = -1;
    for (std::size_t i = 0; i < run.days.size(); ++i)
    {
        const int own = market::days::firstOfSpan (market::days::upTo (run.days[i].time), period);
        // A new span starts from the last close of the one before, not from the older peak. The
        // first span starts from the capital.
        if (i > 0 && own != span)
            high = run.days[i - 1].equity;
        span = own;
        high = std::max (high, run.days[i].equity);
        worst = std::max (worst, 1 - run.days[i].equity / high);
    }
    return worst;
}

int longest (const Numbers& changes, double sign)
{
    int run = 0, best = 0;
    for (double change : changes)
        best = std::max (best, run = change * sign > 0 ? run + 1 : 0);
    return best;
}

// Measures each day against the highest equity so far. Capital 100 and equities 110, 99, 120, 114
// give 0.1, from day 0 to day 1; the later fall of 0.05 is smaller and changes nothing.
void addRetreat (double capital, const std::vector<SimulatedDay>& days, Figures& f)
{
    double peak = capital, worst = 0;
    // A peak at -1 is the capital before the first day. It has no date, so the first day's is
    // shown, yet it counts in retreatDays: a fall on day 0 lasts 1 day.
    std::ptrdiff_t peakDay = -1, from = -1, to = -1;
    for (std::ptrdiff_t i = 0; i < std::ptrdiff_t (days.size()); ++i)
    {
        const double equity = days[std::size_t (i)].equity;
        if (equity > peak)
        {
            peak = equity;
            peakDay = i;
        }
        else if (1 - equity / peak > worst)
        {
            worst = 1 - equity / peak;
            from = peakDay;
            to = i;
        }
    }
    if (! days.empty())
        f.values["maxRetreat"] = worst;
    if (to < 0)
        return;
    f.texts["retreatStart"] = market::dateText (days[std::size_t (std::max<std::ptrdiff_t> (0, from))].time);
    f.texts["retreatEnd"] = market::dateText (days[std::size_t (to)].time);
    f.values["retreatDays"] = double (to - from);
}

// A trade that ends at exactly 0 counts as lost. Without closed trades the rates and means are not
// numbers and only the counts remain.
void addClosed (const Run& run, Figures& f)
{
    Numbers profits, losses, held;
    const Closed* best = nullptr;
    for (const auto& c : run.closed)
    {
        (c.profit > 0 ? profits : losses).push_back (c.profit);
        held.push_back (c.days);
        if (best == nullptr || c.profit > best->profit)
            best = &c;
    }
    f.values["closed"] = double (run.closed.size());
    f.values["won"] = double (profits.size());
    f.values["lost"] = double (losses.size());
    f.values["winRate"] = double (profits.size()) / double (run.closed.size());
    // Losses are negative, hence the sign: a mean gain of 0.06 and a mean loss of -0.03 give 2.
    f.values["profitLossRatio"] = mean (profits) / -mean (losses);
    f.values["averageProfit"] = mean (profits);
    f.values["averageLoss"] = mean (losses);
    f.values["bestProfit"] = profits.empty() ? std::nan ("") : *std::max_element (profits.begin(), profits.end());
    f.values["worstLoss"] = losses.empty() ? std::nan ("") : *std::min_element (losses.begin(), losses.end());
    f.values["daysHeld"] = std::round (mean (held) * 100) / 100;    // it is shown with all its digits
    if (best != nullptr)
        f.texts["bestStock"] = best->name;
}

constexpr auto liveFrom = market::clock (9, 15);                   // from the opening auction on the prices are those of the day

// Its days and, while one runs, this moment or that of the stop as one more close.
std::vector<SimulatedDay> daysSoFar (const Market& market, const Run& run, const Figures& f)
{
    auto days = run.days;
    const auto moment = run.stopped != 0 ? run.stopped : market.now(), midnight = market::midnightOf (moment);
    // at() needs equity and value from addToday. The 0 is the largest position, which is not
    // worked out for a day still running.
    if (market::days::isTrading (moment) && moment >= midnight + liveFrom && moment < midnight + market::clock (15, 0))
        days.push_back ({ midnight, f.values.at ("equity"), f.values.at ("value"), 0 });
    return days;
}

// The positions at this moment, or at the one at which the run was stopped. From 08:30 until trade begins the figures of the
// day are not known; after the day of a stop there are none.
void addToday (const Market& market, const Run& run, Figures& f)
{
    double value = 0, cost = 0;
    for (const auto& p : run.open)
    {
        value += p.shares * priceOf (market, run, p);
        cost += p.shares * p.cost;
    }
    const double equity = run.cash + value;
    f.values["value"] = value;
    f.values["floatProfit"] = value - cost;
    f.values["equity"] = equity;
    f.values["cash"] = run.cash;
    f.values["position"] = value / equity;
    f.values["total"] = equity / run.capital - 1;
    f.values["profit"] = equity - run.capital;

    // The day is that of a quote, not of the clock: while the quote is still from the last trading
    // day, that day's profit is told.
    const auto today = market::midnightOf (market.quote ("SH600000").dyna.time), now = market.now(), second = now - market::midnightOf (now);
    if ((run.stopped != 0 && run.stopped < today)
        || (market::days::isTrading (now) && second >= market::clock (8, 30) && second < liveFrom))
        return;
    const bool isOver = ! run.days.empty() && run.days.back().time >= today;               // its close stands among the days
    // Once the day has closed, its own close must not be the base: with closes 104 and 106 the
    // base is 104. On the first day it is the capital.
    const double before = ! isOver ? run.equity() : run.days.size() > 1 ? run.days[run.days.size() - 2].equity : run.capital;
    f.values["todayProfit"] = (isOver ? run.equity() : equity) - before;
    f.values["today"] = f.values["todayProfit"] / before;
}

// The first change is against the capital, so the changes compounded give the whole return.
Numbers changesOf (double before, const std::vector<SimulatedDay>& days)
{
    Numbers changes;
    for (const auto& day : days)
    {
        changes.push_back (day.equity / before - 1);
        before = day.equity;
    }
    return changes;
}

void addIndex (const Moves& index, Figures& f)
{
    auto& v = f.values;
    f.benchmark = cumulated (index.days);
    // The finished days and the move since are compounded: 0.02 and 0.01 give 0.0302.
    v["benchmarkNow"] = (1 + (f.benchmark.empty() ? 0 : f.benchmark.back())) * (1 + index.since) - 1;
    v["benchmarkStart"] = index.start > 0 ? index.start : std::nan ("");
    v["excessNow"] = v["total"] - v["benchmarkNow"];
}

// days must not be empty, and changes must have one entry for each of them. Its last entry may be
// the present moment instead of a close.
void addDays (const Run& run, const std::vector<SimulatedDay>& days, const Numbers& changes, Figures& f)
{
    const auto count = [] (const auto& all, auto test) { return double (std::count_if (all.begin(), all.end(), test)); };
    Numbers positions, largest;
    for (const auto& day : days)
    {
        positions.push_back (day.value / day.equity);
        largest.push_back (day.largest / day.equity);
    }
    auto& v = f.values;
    v["totalAtClose"] = days.back().equity / run.capital - 1;
    v["profitAtClose"] = run.equity() - run.capital;
    v["equityAtClose"] = run.equity();
    v["excess"] = v["totalAtClose"] - v["benchmarkNow"];
    v["risingDays"] = count (changes, [] (double c) { return c > 0; });
    v["fallingDays"] = count (changes, [] (double c) { return c < 0; });
    v["emptyDays"] = count (days, [] (const SimulatedDay& day) { return day.value == 0; });
    v["risingRate"] = v["risingDays"] / double (days.size());
    const auto [worst, best] = std::minmax_element (changes.begin(), changes.end());
    v["bestDay"] = *best > 0 ? *best : std::nan ("");               // the largest fall is no rise
    v["worstDay"] = *worst < 0 ? *worst : std::nan ("");
    v["risingRun"] = longest (changes, 1);
    v["fallingRun"] = longest (changes, -1);
    // If even the worst day rose, the fall is 0 and not negative.
    v["retreatDay"] = std::max (0.0, -*worst);
    v["retreatWeek"] = worstSpan (run, 6);
    v["retreatMonth"] = worstSpan (run, 7);
    v["averagePosition"] = mean (positions);
    v["largestPosition"] = *std::max_element (largest.begin(), largest.end());
    f.texts["start"] = market::dateText (days.front().time);
    f.texts["end"] = market::dateText (days.back().time);
}

// What is reckoned for a year, and the ratios that rest on it. wide: how the whole market moved on the same days
void addYear (const Numbers& changes, const Numbers& wide, Figures& f)
{
    // wide must be as long as changes, for the covariance pairs them by index.
    const auto n = changes.size();
    const double own = mean (changes), all = mean (wide);
    double covariance = 0;
    for (std::size_t i = 0; i < n; ++i)
        covariance += (changes[i] - own) * (wide[i] - all) / double (n);
    Numbers falls;
    std::copy_if (changes.begin(), changes.end(), std::back_inserter (falls), [] (double c) { return c < 0; });

    auto& v = f.values;
    const double year = annualised (v["totalAtClose"], n), over = year - freeYield, risk = deviation (changes) * std::sqrt (yearDays);
    v["annualised"] = year;
    v["benchmarkAnnualised"] = annualised (v["benchmarkNow"], n);
    v["excessAnnualised"] = year - v["benchmarkAnnualised"];
    v["volatility"] = risk;
    v["sharpe"] = over / risk;
    // Without a falling day, or with just one, the deviation is not a number or 0, and the ratio
    // is dropped.
    v["sortino"] = over / (deviation (falls) * std::sqrt (yearDays));
    v["calmar"] = year / v["maxRetreat"];
    // Covariance over variance tells how strongly the run follows the market: 2 if it moves twice
    // as far. Both divide by n, so they fit together.
    v["treynor"] = over / (covariance / std::pow (deviation (wide), 2));
}

}

double priceOf (const Market& market, const Run& run, const Position& position)
{
    // After a stop the live quote no longer counts, and the price kept in the position is used; so
    // too when the quote has none.
    const double last = run.stopped != 0 ? 0 : market.quote (position.code).dyna.lastPrice;
    return last > 0 ? last : position.price;
}

// `fewest`: from so many days on it tells what is reckoned for a year.
static Figures reckon (const Market& market, const Run& run, const std::string& benchmark, std::size_t fewest)
{
    Figures f;
    addToday (market, run, f);
    const auto days = daysSoFar (market, run, f);
    const auto changes = changesOf (run.capital, days);
    for (const auto& day : run.days)
        f.yields.push_back (day.equity / run.capital - 1);
    addIndex (movesOf (market, benchmark, run), f);
    addRetreat (run.capital, days, f);
    addClosed (run, f);

    auto& v = f.values;
    v["capital"] = run.capital;
    v["costs"] = run.costs;
    v["days"] = double (days.size());
    if (! days.empty())
        addDays (run, days, changes, f);
    if (! days.empty() && days.size() >= fewest)
    {
        // The market for these ratios is this index, whichever benchmark was asked for.
        const auto broad = movesOf (market, "SH000300", run);
        auto wide = broad.days;
        // days may hold one entry more than run.days, the running day; its market move is the one
        // since the last close.
        wide.resize (days.size(), broad.since);
        addYear (changes, wide, f);
    }
    v["tooDear"] = run.tooDear;
    v["tooLarge"] = run.tooLarge;
    v["atLimit"] = run.atLimit;
    v["stayedAtLimit"] = double (run.stayedAtLimit) / run.atLimit;
    v["nextDay"] = mean (run.nextDay);
    // From here on a missing key means that the figure is not known, so readers have to look it up
    // with find.
    std::erase_if (v, [] (const auto& entry) { return ! std::isfinite (entry.second); });
    return f;
}

// The two differ in when yearly figures appear: here from the first day, in figuresSoFar from 20
// days, as a few days raised to a year give wild numbers.
Figures figuresOf (const Market& market, const Run& run, const std::string& benchmark)       { return reckon (market, run, benchmark, 1); }
Figures figuresSoFar (const Market& market, const Run& run, const std::string& benchmark)    { return reckon (market, run, benchmark, 20); }

// Whole numbers without a fraction.
static json shown (double x)
{
    // 12.0 becomes 12 and 12.5 stays. The bound keeps the cast within the range of the integer.
    return x == std::floor (x) && std::abs (x) < 1e15 ? json (std::int64_t (x)) : json (x);
}

// Each entry pairs the key to write with the name of the figure. Numbers are looked up before
// texts, and a name found in neither leaves no key.
json pick (const Figures& figures, std::initializer_list<Entry> entries)
{
    json object = json::object();
    for (const auto& [key, name] : entries)
        if (const auto value = figures.values.find (name); value != figures.values.end())
            object[key] = shown (value->second);
        else if (const auto text = figures.texts.find (name); text != figures.texts.end())
            object[key] = text->second;
    return object;
}

}
