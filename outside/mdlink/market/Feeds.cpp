/*
 * Compares the market at two moments and turns the difference into a record to push; without a
 * first moment it gives a full answer. Quotes and fund flows are rebuilt whole when something has
 * changed, ticks and price levels are gathered from the steps in between, and minutes and candles
 * go on from the last ones delivered. What a feed remembers fits only if `from` is the moment that
 * its previous call had as `to`. For an unknown code the two quote feeds stay silent, while the
 * others answer once and then push nothing.
 */
#include "mdlink/market/Feeds.h"

#include <algorithm>

namespace mdlink::market {

namespace {

// In seconds this is more than 30,000 years, later than the time of any bar.
constexpr std::int64_t endOfTime = std::int64_t (1) << 40;

// The auction moves in steps of ten seconds: 9:16:05 is 65 seconds after 9:15 and gives step 6.
int auctionStep (const Phase& p)     { return p.status == statusAuction ? (p.second - clock (9, 15)) / 10 : 0; }
// Three seconds a step: 15:05:07 gives 2. Times before 15:05 would come out negative and are held
// at 0.
int afterHoursStep (const Phase& p)  { return std::max (0, (p.second - clock (15, 5)) / 3); }

// An instrument stands still while it is suspended, and after 15:00 unless it has after-hours trading.
bool changed (const World& world, int index, const Phase& from, const Phase& to)
{
    // Comes before the test for suspension, since a suspended instrument too needs a new record
    // when the day or the session changes.
    if (from.day != to.day || from.status != to.status)
        return true;
    if (world.today (index).suspended())
        return false;
    return from.step != to.step || auctionStep (from) != auctionStep (to)
           || (world.at (index).afterHours() && afterHoursStep (from) != afterHoursStep (to));
}

// The steps with trades after `first`, each as a tick.
template <class Each> void eachTick (const Day& day, int first, int last, const Each& each)
{
    if (day.suspended())
        return;
    // lotsAt is a running total, so a step's own lots are the difference from the one before. With
    // totals of 100, 100 and 130 and `first` at 1, step 1 is passed over and step 2 gives 30. From
    // step 0 the count begins at nothing, and the opening lots form a tick of their own.
    auto before = first > 0 ? day.lotsAt (first - 1) : 0;
    // When no step is new, `first` is greater than `last` and nothing is called.
    for (int s = first; s <= last; ++s)
        if (const auto now = day.lotsAt (s); now > before)
        {
            each (s, now - before);
            before = now;
        }
}

int firstNew (const Moment* from, const Moment& to)
{
    // A new day begins again at step 0, and so does a day whose step was still -1.
    return from == nullptr || from->phase.day != to.phase.day ? 0 : from->phase.step + 1;
}

}

// Judges the market as a whole, so the after-hours step counts without asking whether an
// instrument trades then. Where this is true, `changed` is false for every instrument.
bool sameState (const Phase& a, const Phase& b)
{
    return a.day == b.day && a.status == b.status && a.step == b.step && auctionStep (a) == auctionStep (b)
           && afterHoursStep (a) == afterHoursStep (b);
}

bool Feed<FetchFullQuote>::next (const la::Base& request, const Moment* from, const Moment& to,
                                 veltra::FullQuote& quote, getter_indicator&)
{
    const int index = to.world->indexOf (request.code);
    if (index < 0 || (from != nullptr && ! changed (*to.world, index, from->phase, to.phase)))
        return false;
    quote = Live (*to.world, to.phase, index).quote();
    return true;
}

bool Feed<FundFullQuote>::next (const la::Base& request, const Moment* from, const Moment& to,
                                veltra::BaseFundFlow& record, getter_indicator&)
{
    const int index = to.world->indexOf (request.code);
    if (index < 0 || (from != nullptr && ! changed (*to.world, index, from->phase, to.phase)))
        return false;
    record.flow = Live (*to.world, to.phase, index).flow();
    return true;
}

bool Feed<UnionBlockSort>::next (const la::Sort& request, const Moment* from, const Moment& to,
                                 UnionBlockSort::ReturnT& answer, getter_indicator&)
{
    // Filled in before the block is looked up, so that even the answer for an unknown block tells
    // which request it belongs to.
    answer.code = request.code;
    answer.sortField = request.sortField;
    answer.descending = request.descending;
    const auto* block = to.world->findBlock (request.code);
    if (block == nullptr)
        return from == nullptr;

    std::vector<std::pair<double, int>> ranked;                      // members stand by code: equal values keep that order
    ranked.reserve (block->members.size());
    for (int m : block->members)
    {
        Live live (*to.world, to.phase, m);
        live.once = true;
        ranked.emplace_back (columnValue (live, request.sortField), m);
    }
    // For an unknown column the members stay in the order of the block, whatever direction was
    // asked for.
    if (knowsColumn (request.sortField))
        std::stable_sort (ranked.begin(), ranked.end(), [&] (const auto& a, const auto& b)
        {
            // Two members without a value must compare as equal, as the sort needs a strict order;
            // the test for unequal values sees to that.
            if (a.first == invalidDouble || b.first == invalidDouble)       // what has no value comes last either way
                return a.first != b.first && b.first == invalidDouble;
            return request.descending ? a.first > b.first : a.first < b.first;
        });

    answer.total = int (ranked.size());
    // A start past the end gives an empty page and not an error. Of 30 members, a start of 25 with
    // a count of 10 gives 5 rows, and a count of 0 or less gives all rows from the start on.
    const int first = std::clamp (request.start, 0, answer.total);
    const int count = request.count <= 0 ? answer.total - first : std::min (request.count, answer.total - first);
    answer.rows.reserve (std::size_t (count));
    for (int r = first; r < first + count; ++r)
        answer.rows.emplace_back (to.world->at (ranked[std::size_t (r)].second).code, ranked[std::size_t (r)].first);
    // Only the page asked for is compared, by code and value, so a change elsewhere in the ranking
    // is not pushed.
    if (from != nullptr && answer.rows == last)
        return false;
    last = answer.rows;
    return true;
}

// A push without any record clears the day at its receiver, so the current minute is repeated when only the session changes.
bool Feed<FetchMinData>::next (const la::Base& request, const Moment* from, const Moment& to, veltra::MinChart& chart,
                               getter_indicator&)
{
    const int index = to.world->indexOf (request.code);
    if (index < 0)
        return from == nullptr;
    const auto& i = to.world->at (index);
    const auto& phase = to.phase;
    const bool newDay = from != nullptr && from->phase.day != phase.day;
    if (from != nullptr && ! newDay && ! changed (*to.world, index, from->phase, phase))
        return false;

    // Besides the data day: at first the four before it, later the rest of days that the clock slept through.
    for (int number = std::max (0, from == nullptr ? phase.day - 4 : from->phase.day); number <= phase.day; ++number)
    {
        const auto found = to.world->dayOf (index, number);
        if (found == nullptr)
            continue;
        const HistoryDay day { number, *found, 0, 0, 0 };
        const bool isDataDay = number == phase.day;
        // A day that has passed is filled up to its end, the data day only up to the current
        // moment.
        const auto until = isDataDay ? phase : days::endOf (number);
        int first = 0;
        if (from != nullptr && number == from->phase.day && from->phase.step >= 0)
        {
            // The first minute that was not complete at `from`. At step 2 * stepsPerMinute minute
            // 2 is done and the feed goes on with 3; one step earlier it is minute 2 again.
            first = from->phase.step / stepsPerMinute + 1;
            // After 15:05 the step no longer tells how far the minutes have come, so their count
            // is used. Until 15:30 the last one may still grow and is sent again.
            if (const int begun = minutesUntil (i, from->phase); from->phase.second > clock (15, 5))
                first = begun - (from->phase.second < clock (15, 30) ? 1 : 0);
            if (isDataDay)
                first = std::min (first, minutesUntil (i, phase) - 1);
        }
        const auto minutes = minutesOf (i, day, until, first);
        // `closes` gets one entry a day however often that day is pushed, and none for a day
        // without minutes.
        if (! minutes.empty() && number > lastDay)
        {
            lastDay = number;
            closes.push_back (i.price (day.day.ref));
        }
        chart.minutes.insert (chart.minutes.end(), minutes.begin(), minutes.end());
        if (isDataDay)
            chart.auction = auctionOf (i, day, from == nullptr || newDay ? 0 : auctionsUntil (from->phase), auctionsUntil (phase));
    }
    // A new day goes out even when it has no minutes yet, because the empty record is what clears
    // the chart.
    if (from != nullptr && ! newDay && chart.minutes.empty() && chart.auction.empty())
        return false;
    // Made last, as it needs the closes added in the loop.
    chart.head = minuteHead (i, closes, phase, Live (*to.world, phase, index).status(), i.price (to.world->today (index).ref));
    return true;
}

bool Feed<FetchTicks>::next (const la::Base& request, const Moment* from, const Moment& to, veltra::Ticks& record,
                             getter_indicator&)
{
    const int index = to.world->indexOf (request.code);
    if (index < 0)
        return from == nullptr;
    const auto& i = to.world->at (index);
    const Day& day = to.world->today (index);
    record.head = { i.code, i.price (day.ref), from != nullptr && from->phase.day != to.phase.day };
    // The day knows its later steps too, so the end of the morning can be marked when that tick is
    // first sent. The search goes back over steps without trades, which have no tick to carry the
    // mark.
    int beforeNoon = steps / 2;                                     // the last tick of the morning
    while (beforeNoon > 0 && day.lotsAt (beforeNoon) == day.lotsAt (beforeNoon - 1))
        --beforeNoon;
    eachTick (day, firstNew (from, to), to.phase.step, [&] (int s, std::int64_t lots)
    {
        auto& tick = record.ticks.emplace_back();
        tick.code = i.code;
        tick.time = s == 0 ? days::midnight (to.phase.day) + clock (9, 25) : days::stepTime (to.phase.day, s);
        tick.price = i.price (day.at (s));
        tick.volume = 100 * lots;
        // At least one trade: 12 lots count as 3, 4 lots as 1.
        tick.tradeCount = 1 + lots / 5;
        tick.direction = day.rising (s);
        tick.kind = s == 0 ? 2 : 0;
        tick.boundary = s == 0 || s == beforeNoon;
    });
    return from == nullptr || record.head.clear || ! record.ticks.empty();
}

bool Feed<FetchPriVol>::next (const la::Base& request, const Moment* from, const Moment& to,
                              veltra::PriceVolume& record, getter_indicator&)
{
    const int index = to.world->indexOf (request.code);
    if (index < 0)
        return from == nullptr;
    const auto& i = to.world->at (index);
    const Day& day = to.world->today (index);
    record.head = { i.code, i.price (day.ref), from != nullptr && from->phase.day != to.phase.day };
    if (record.head.clear)
        levels.clear();
    // Several steps may hit one price, which then appears once, with its total for the day and not
    // the increase. The pointers stay valid because a map does not move its elements when others
    // are added.
    std::map<std::int64_t, const v1::stPriVol*> touched;
    eachTick (day, firstNew (from, to), to.phase.step, [&] (int s, std::int64_t lots)
    {
        const auto price = day.at (s);
        // The key is the price in whole units; doubles that differ by rounding would split a
        // level.
        auto& level = levels[price];
        level.price = i.price (price);
        (s == 0 ? level.otherVolume : day.rising (s) ? level.buyVolume : level.sellVolume) += 100 * lots;
        touched[price] = &level;
    });
    for (const auto& [price, level] : touched)
        record.levels.push_back (*level);
    return from == nullptr || record.head.clear || ! record.levels.empty();
}

bool Feed<FetchCandleStick>::next (const la::Candlestick& request, const Moment* from, const Moment& to,
                                   veltra::CandleStick& record,
                                   getter_indicator& indicator)
{
    const int index = to.world->indexOf (request.code);
    const bool newDay = from != nullptr && from->phase.day != to.phase.day;     // before its first price it may bring an ex-right event
    // Within a day there is no bar to push before the first price or during a suspension. A new
    // day passes this test even then.
    if (from != nullptr && (index < 0 || ! changed (*to.world, index, from->phase, to.phase)
                            || (! newDay && (to.phase.step < 0 || to.world->today (index).suspended()))))
        return false;
    const auto bars = barsOf (to, request, { firstBars, endOfTime, lastTime });
    record = toCandles (to, request, bars);
    // Only the first answer settles whether there is older history; later pushes repeat it.
    if (from == nullptr)
        older = bars.older;
    // An empty answer leaves the time as it was, so the next push goes on from the last bar
    // delivered.
    if (! record.bars.empty())
        lastTime = record.bars.back().time;
    // Failed is no error here: it says that nothing older than the first answer can be had.
    indicator = older ? indicatorDone : indicatorFailed;
    return from == nullptr || ! record.bars.empty();
}

}
