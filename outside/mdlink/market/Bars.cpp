/*
 * Turns the market's days into bars, money flows, minute records and auction records, each cut at
 * the step or second a Phase gives, so that a running day shows no more than has happened. barsOf
 * is the entry for bars: periods below 5 go to minuteBars, 5 to 10 to longBars. Both collect from
 * the newest bar back, note in `older` that more exists, and reverse the result at the end.
 * toCandles and toFlows then dress those bars as answers, while pastMinutes joins minutesOf,
 * auctionOf and minuteHead into the chart of one day. Nothing is kept here between calls.
 */
#include "mdlink/market/Bars.h"

#include <charconv>
#include <iterator>
#include <numeric>
#include <optional>

namespace mdlink::market {

namespace {

// Period codes below this one index `intraday`; from here to 10 they index `longest` once this is
// subtracted.
constexpr int dayPeriod = 5;
struct Intraday { int minutes, days; };                                       // length of a bar; trading days of history
// The position is the period code, so the order matters. Period 1, for example, has bars of 5
// minutes and reaches 240 trading days back, the running one included.
constexpr Intraday intraday[] = { { 1, 60 }, { 5, 240 }, { 15, 480 }, { 30, 480 }, { 60, 480 } };

// Shares traded after hours up to `second` of the day: none until 15:05, then rising evenly over
// 1500 seconds to 0.2% of the day's lots. The cast cuts to whole lots before they become shares.
// With 1,000,000 lots, 15:17:30 is halfway: 1,000 lots, or 100,000 shares.
std::int64_t afterHoursVolume (const Instrument& i, const Day& day, int second)
{
    return ! i.afterHours() || second <= clock (15, 5) ? 0
           : 100 * std::int64_t (double (day.lots) * 0.002 * std::min (1.0, (second - clock (15, 5)) / 1500.0));
}

// A day other than the running one counts as finished. That holds for later days too, so callers
// have to keep those out themselves.
Phase phaseOn (int day, const Phase& now)  { return day == now.day ? now : days::endOf (day); }

Sizes operator+ (Sizes a, const Sizes& b)
{
    for (std::size_t size = 0; size < a.size(); ++size)
        a[size] += b[size];
    return a;
}

// All minutes first to last as one bar, prices unadjusted.
Bar barOf (const Instrument& i, const Day& day, const std::vector<double>& amounts, int first, int last, int step)
{
    Bar bar;
    auto& q = bar.quote;
    const auto& shape = *day.shape;
    // `end` is the last step the bar covers: its own end, or the current step while it still runs.
    // `lastFull` is the last minute complete by then.
    const int end = std::min (step, last * stepsPerMinute), lastFull = end / stepsPerMinute;
    float high = shape.path[std::size_t (end)], low = high;
    // Complete minutes have their extremes ready. Only the steps of a minute still running have to
    // be read from the path, in the loop after this one: with `end` two steps into minute 11,
    // minutes up to 10 come from here and two steps from there.
    for (int m = first; m <= lastFull; ++m)
    {
        high = std::max (high, shape.minuteHigh[std::size_t (m)]);
        low  = std::min (low, shape.minuteLow[std::size_t (m)]);
    }
    for (int s = std::max (firstStepOf (first), lastFull * stepsPerMinute + 1); s <= end; ++s)
    {
        high = std::max (high, shape.path[std::size_t (s)]);
        low  = std::min (low, shape.path[std::size_t (s)]);
    }
    q.open  = i.price (day.at (firstStepOf (first)));
    q.high  = i.price (day.price (high));
    q.low   = i.price (day.price (low));
    q.close = i.price (day.at (end));
    // Lots are running totals of the day, so the bar is the difference of two of them. A bar that
    // starts at minute 0 subtracts nothing and so keeps what was traded at the opening. Amount and
    // net below follow the same pattern, which makes the bars of a day add up to its total.
    q.volume = 100 * (day.lotsAt (end) - (first == 0 ? 0 : day.lotsAt ((first - 1) * stepsPerMinute)));
    q.amount = amounts[std::size_t (minuteOf (end))] * day.yuanAt (end)
               - (first == 0 ? 0 : amounts[std::size_t (first) - 1] * day.yuanAt ((first - 1) * stepsPerMinute));
    bar.traded = q.amount * shape.traded;
    bar.net = day.netAt (end);
    if (first > 0)
        bar.net = bar.net + -1 * day.netAt ((first - 1) * stepsPerMinute);
    // The day's value belongs to its reference price and moves with the price: at 1100 against a
    // reference of 1000 it is 1.1 times as much. toFlows divides by it.
    bar.value = day.value * double (day.at (end)) / double (day.ref);
    return bar;
}

// The day as it stands at `phase`. Without `flow`, `traded` and `net` keep their defaults, so bars
// meant for toFlows have to be asked for with it.
Bar dayBarOf (const Instrument& i, const HistoryDay& d, const Phase& phase, bool flow)
{
    Bar bar;
    auto& q = bar.quote;
    q.open  = i.price (d.day.open());
    q.high  = i.price (d.day.highAt (phase.step));
    q.low   = i.price (d.day.lowAt (phase.step));
    q.close = i.price (d.day.at (phase.step));
    q.volume = 100 * d.day.lotsAt (phase.step);
    q.amount = amountOf (d.day, phase.step) * d.day.yuanAt (phase.step);
    if (flow)
    {
        bar.traded = q.amount * d.day.shape->traded;
        bar.net = d.day.netAt (phase.step);
    }
    bar.value = d.day.value * double (d.day.at (phase.step)) / double (d.day.ref);
    // This goes by the second and not by the step, since these trades come after the session. They
    // are priced at the close, which shows nothing early: until 15:05 the volume is 0 and so is
    // the amount.
    q.afterHoursVolume = afterHoursVolume (i, d.day, phase.second);
    q.afterHoursAmount = double (q.afterHoursVolume) * i.price (d.day.close());
    return bar;
}

// `next` has to be the later one. The open stays that of the first day, the close and the value
// become those of the last, and the rest is summed or widened.
void addTo (Bar& sum, const Bar& next)
{
    auto& q = sum.quote;
    q.high = std::max (q.high, next.quote.high);
    q.low  = std::min (q.low, next.quote.low);
    q.close = next.quote.close;
    q.volume += next.quote.volume;
    q.amount += next.quote.amount;
    q.afterHoursVolume += next.quote.afterHoursVolume;
    q.afterHoursAmount += next.quote.afterHoursAmount;
    sum.traded = sum.traded + next.traded;
    sum.net = sum.net + next.net;
    sum.value = next.value;
}

// Stands for "no limit": tradedDays then neither reserves by the count nor reaches the size at
// which it drops days.
constexpr std::size_t all = 1 << 20;

// The last days with trades, at least `count` of them where there are so many. What is older is dropped on the way: whole
// histories in memory would cost more than the walk.
std::vector<HistoryDay> tradedDays (const Moment& now, const Instrument& i, int first, int last, std::size_t count)
{
    std::vector<HistoryDay> found;
    if (count < all)
        found.reserve (std::min<std::size_t> (2 * count, std::size_t (now.phase.day + 1)));
    now.world->walk (i, [&] (const HistoryDay& d)
    {
        // Suspended days have no bar, nor has the running day before its first step.
        if (d.day.suspended() || (d.number == now.phase.day && now.phase.step < 0))
            return;
        // Dropping waits until twice the count is held, so that the days aren't moved at each
        // step. For a count of 3, the seventh day finds six held, the oldest three go, and it
        // becomes the fourth. The result can therefore be longer than `count`. This relies on the
        // walk going from old to new.
        if (found.size() >= 2 * count)
            found.erase (found.begin(), found.end() - std::ptrdiff_t (count));
        found.push_back (d);
    }, first, last);
    return found;
}

// 1 adjusts forward, 2 backward, and other values leave the prices alone. Volumes and amounts are
// not touched.
void adjust (v1::HisQuote& q, const std::vector<v1::ExRight_t>& events, std::int64_t time, int exRight)
{
    if (exRight == 1 || exRight == 2)
        for (double* p : { &q.open, &q.high, &q.low, &q.close })
            *p = exRight == 1 ? helper::to_formaer_kline (events, *p, time) : helper::to_latter_kline (events, *p, time);
}

// Built from the newest back, so that only what is asked for is computed.
Bars minuteBars (const Moment& now, const Instrument& i, int period, const Wanted& wanted)
{
    Bars found;
    const auto [length, reach] = intraday[period];
    // The reach counts the running day: on day 1000 with a reach of 60 the first is 941, or the
    // instrument's first day if that is later.
    const int first = std::max (i.firstDay, now.phase.day - reach + 1), index = now.world->indexOf (i);
    // An index gets its days one by one in the loop below, as they are needed. A share's days come
    // from a walk and are collected beforehand, without the suspended ones.
    const auto traded = i.isIndex() ? std::vector<HistoryDay> {} : tradedDays (now, i, first, now.phase.day, all);
    const auto count = i.isIndex() ? now.phase.day - first + (now.phase.step < 0 ? 0 : 1) : int (traded.size());
    for (int k = count; --k >= 0;)
    {
        const int number = i.isIndex() ? first + k : traded[std::size_t (k)].number, step = phaseOn (number, now.phase).step;
        // Even the first minute is too late, so the whole day is passed over without computing its
        // amounts.
        if (days::minuteTime (number, 1) > wanted.notAfter)
            continue;
        // Keeps the index's day alive while `day` refers to it.
        const auto whole = i.isIndex() ? now.world->dayOf (index, number) : nullptr;
        const Day& day = whole != nullptr ? *whole : traded[std::size_t (k)].day;
        const auto amounts = amountsOf (day, step);
        // Starts at the newest bar already begun. With 5-minute bars, minute 10 gives (10 - 1) / 5
        // = 1, the bar of minutes 6 to 10, and minute 11 gives 2. Minute 0 counts as 1 and falls
        // into bar 0.
        for (int b = (std::max (1, minuteOf (step)) - 1) / length; b >= 0; --b)
        {
            // A bar bears the time of its last minute, also while it is still running.
            const auto time = days::minuteTime (number, (b + 1) * length);
            if (time > wanted.notAfter)
                continue;
            // This bar exists but isn't wanted, which is just what `older` reports. Going back in
            // time, all others would be older still, so the search ends.
            if (time < wanted.notBefore || int (found.bars.size()) == wanted.count)
            {
                found.older = true;
                std::reverse (found.bars.begin(), found.bars.end());
                return found;
            }
            // Minute 0 belongs to the first bar, which thus spans 0 to 5 where the next spans 6 to
            // 10.
            found.bars.push_back (barOf (i, day, amounts, b == 0 ? 0 : b * length + 1, (b + 1) * length, step));
            found.bars.back().quote.time = time;
        }
    }
    std::reverse (found.bars.begin(), found.bars.end());
    return found;
}

// A day on the way to its bar: that of a share is made when it is wanted, those of an index or a sector many at a time.
struct Traded { int number = 0; HistoryDay share; std::optional<Bar> whole; };

// Leaves `whole` empty, so longBars computes a share's bar only for days that end up in the
// answer.
std::vector<Traded> sharesDays (const std::vector<HistoryDay>& found)
{
    std::vector<Traded> days;
    days.reserve (found.size());
    for (const auto& d : found)
        days.push_back ({ d.number, d, {} });
    return days;
}

std::vector<Traded> wholeDays (const Moment& now, const Instrument& i, int period, int last, const Wanted& wanted)
{
    static constexpr int longest[] = { 1, 5, 23, 66, 132, 262 };              // trading days in a bar, from the day to the year
    if (last == now.phase.day && now.phase.step < 0)
        --last;
    // Leaves room for one bar more than asked for, so that longBars can tell whether older ones
    // exist: ten weeks reach (10 + 1) * 5 = 55 days back from `last`. The sum is in 64 bits
    // because a very large count would overflow an int.
    auto first = std::int64_t (last) - (std::int64_t (wanted.count) + 1) * longest[period - dayPeriod];
    // Goes back to the start of the span that holds notBefore and one day further, again so that
    // an older bar can be noticed.
    if (wanted.notBefore > 0)
        first = std::max<std::int64_t> (first, days::firstOfSpan (std::max (0, days::upTo (wanted.notBefore)), period) - 1);
    const int begin = int (std::max<std::int64_t> (i.firstDay, first));
    if (last < begin)
        return {};
    // Sized beforehand because each day is written at its own place, so the order of the calls
    // doesn't matter. dayBarOf reads only the day itself, hence the zeros in the HistoryDay.
    std::vector<Traded> found (std::size_t (last - begin + 1));
    now.world->eachWholeDay (now.world->indexOf (i), begin, last, [&] (int place, const WholeDay& whole)
    {
        const int number = begin + place;
        found[std::size_t (place)] = { number, {}, dayBarOf (i, { number, whole.day, 0, 0, 0 }, phaseOn (number, now.phase), wanted.flow) };
    });
    return found;
}

Bars longBars (const Moment& now, const Instrument& i, const la::Candlestick& head, const Wanted& wanted)
{
    Bars found;
    const bool daily = head.period == dayPeriod;
    // Longer bars are not cut at notAfter here: a week begun by then may run past it and needs its
    // later days too. They are tested by their start further down.
    const int last = daily ? std::min (days::upTo (wanted.notAfter), now.phase.day) : now.phase.day;
    // For daily bars one share day more than wanted is enough to set `older`. Longer bars of a
    // share take its whole history, as suspensions leave open how many days a span has.
    const auto traded = i.isIndex() ? wholeDays (now, i, head.period, last, wanted)
                                    : sharesDays (tradedDays (now, i, 0, last, daily ? std::size_t (wanted.count) + 1 : all));
    if (daily)
        found.bars.reserve (std::min (traded.size(), std::size_t (wanted.count)));
    std::int64_t end = std::int64_t (traded.size());
    while (end > 0)
    {
        // Each round takes the newest day left, finds the first day of its week, month or longer
        // span, and gathers back to there. [begin, end) is then one bar.
        const int firstDay = days::firstOfSpan (traded[std::size_t (end) - 1].number, head.period);
        auto begin = end;
        while (begin > 0 && traded[std::size_t (begin) - 1].number >= firstDay)
            --begin;
        // The time comes from the calendar, so it is that of the span's first day even if the
        // share was suspended on it.
        const auto time = days::midnight (firstDay);
        if (time <= wanted.notAfter)
        {
            if (time < wanted.notBefore || int (found.bars.size()) == wanted.count)
            {
                found.older = true;
                break;
            }
            Bar bar;
            for (auto k = begin; k < end; ++k)
            {
                const auto& d = traded[std::size_t (k)];
                auto one = d.whole ? *d.whole : dayBarOf (i, d.share, phaseOn (d.number, now.phase), wanted.flow);
                // Each day is adjusted by its own date before it is added. Otherwise a week with
                // an ex-right day in it would mix two price levels in its high and low. Daily bars
                // stay unadjusted, since toCandles sends the events along with them.
                adjust (one.quote, i.exRights, days::midnight (d.number), head.period > dayPeriod ? head.exRight : 0);
                // The first day becomes the bar instead of being added to an empty one, whose
                // prices would take part in the high and low.
                k == begin ? void (bar = one) : addTo (bar, one);
            }
            bar.quote.time = time;
            found.bars.push_back (bar);
        }
        end = begin;
    }
    std::reverse (found.bars.begin(), found.bars.end());
    return found;
}

}

// An unknown code, a period outside 0 to 10 or a count of 0 or less gives no bars. The helpers
// index their tables by period without a test of their own and rely on this one.
Bars barsOf (const Moment& now, const la::Candlestick& head, const Wanted& wanted)
{
    const auto* i = now.world->find (head.code);
    if (i == nullptr || head.period < 0 || head.period > 10 || wanted.count <= 0)
        return {};
    auto found = head.period < dayPeriod ? minuteBars (now, *i, head.period, wanted)
                                         : longBars (now, *i, head, wanted);
    for (auto& bar : found.bars)
        bar.quote.code = i->code;
    return found;
}

// There is no Phase here, so each day is given as finished, even one still running. Suspended days
// are left out, so a position in the result is no day number. A caller can move an old vector in
// as `found` to reuse its memory.
std::vector<ShareDay> shareDaysOf (const World& world, const Instrument& i, int first, int last, std::vector<ShareDay> found)
{
    found.clear();
    // The range may be empty or reversed; a negative size would turn into a huge one.
    found.reserve (std::size_t (std::max (0, last - first + 1)));
    world.walk (i, [&] (const HistoryDay& d)
    {
        if (d.day.suspended())
            return;
        const Day& day = d.day;
        found.push_back ({ d.number, i.price (day.open()), i.price (day.highAt (steps)), i.price (day.lowAt (steps)),
                           i.price (day.close()), 100 * double (day.lots), day });
    }, first, last);
    return found;
}

std::vector<v1::ExRight_t> exRightsOf (const Moment& now, const std::string& code)
{
    const auto* i = now.world->find (code);
    return i == nullptr ? std::vector<v1::ExRight_t> {} : i->exRights;
}

veltra::CandleStick toCandles (const Moment& now, const la::Candlestick& head, const Bars& found)
{
    veltra::CandleStick answer;
    answer.head = head;
    // Up to the day the bars are unadjusted and the receiver needs the events to adjust them.
    // Longer bars have been adjusted already.
    if (head.period <= dayPeriod)
        answer.exRights = exRightsOf (now, head.code);
    answer.bars.reserve (found.bars.size());
    for (const auto& bar : found.bars)
        answer.bars.push_back (bar.quote);
    return answer;
}

// The sums of several days stand on day bars only.
veltra::FundFlowCandleStickResponse toFlows (const Moment& now, const la::Candlestick& head, const Bars& found)
{
    veltra::FundFlowCandleStickResponse answer;
    answer.head = head;
    const auto* i = now.world->find (head.code);
    if (i == nullptr || found.bars.empty())
        return answer;
    std::vector<std::int64_t> nets;                                          // by day; one without trades doesn't count
    // Fetches up to nine days before the first bar, so that its 10-day sum is complete as well.
    // The time less one second keeps the first bar itself out.
    if (head.period == dayPeriod)
        for (const auto& bar : barsOf (now, head, { 9, found.bars.front().quote.time - 1, 0, true }).bars)
            nets.push_back (std::llround (mainOf (bar.net)));
    for (const auto& bar : found.bars)
    {
        auto f = flowOf (bar.traded, bar.net);
        f.code = i->code;
        f.name = i->name;
        f.time = bar.quote.time;
        // In percent of the instrument's value at that bar: a net of 5 million on a value of 1
        // billion gives 0.5.
        const auto ofValue = [&] (std::int64_t money) { return double (money) / bar.value * 100; };
        f.strength = ofValue (f.mainNet);
        if (head.period == dayPeriod)
        {
            // Added bar by bar, so `nets` ends with the day at hand when lastDays sums its tail.
            // With fewer days than asked for, it sums those there are.
            nets.push_back (f.mainNet);
            const auto lastDays = [&nets] (std::ptrdiff_t count)
            {
                return std::accumulate (nets.end() - std::min (count, std::ssize (nets)), nets.end(), std::int64_t (0));
            };
            // The assignment stores the sum and hands it on to the percentage.
            f.strength3Day  = ofValue (f.mainNet3Day = lastDays (3));
            f.strength5Day  = ofValue (f.mainNet5Day = lastDays (5));
            f.strength10Day = ofValue (f.mainNet10Day = lastDays (10));
        }
        answer.bars.push_back (f);
    }
    return answer;
}

// The number of minute records so far, minute 0 included; 0 before the first step. After-hours
// minutes count as soon as they begin, hence the + 59: at 15:07:30 it is (150 + 59) / 60 = 3, and
// from 15:30 on it stays at 25.
int minutesUntil (const Instrument& i, const Phase& phase)
{
    if (phase.step < 0)
        return 0;
    const int after = i.afterHours() ? std::clamp ((phase.second - clock (15, 5) + 59) / 60, 0, 25) : 0;
    return minuteOf (phase.step) + 1 + after;
}

// One record every 10 seconds from 9:15, the first at once: 9:15:25 gives 25 / 10 + 1 = 3, those
// of :00, :10 and :20.
int auctionsUntil (const Phase& phase)
{
    if (phase.status == statusClear)
        return 0;
    return phase.status == statusAuction ? (phase.second - clock (9, 15)) / 10 + 1 : auctionRecords;
}

// Records from firstMinute on, so a caller can ask for just the new ones. The last one may be a
// minute still running.
std::vector<v1::HisQuote> minutesOf (const Instrument& i, const HistoryDay& d, const Phase& until, int firstMinute)
{
    std::vector<v1::HisQuote> found;
    const Day& day = d.day;
    const int count = minutesUntil (i, until);
    if (day.suspended() || count <= firstMinute)
        return found;
    found.reserve (std::size_t (count - firstMinute));
    static const char* const main[] = { "SH000001", "SZ399001", "SZ399006", "SH000688" };
    const bool leads = std::find (std::begin (main), std::end (main), i.code) != std::end (main);
    // The averages run over the whole day, so a later start has to begin with what was traded
    // before it. The minimum keeps a start after hours from pointing past the last step.
    double total = firstMinute == 0 ? 0 : amountOf (day, std::min (until.step, (firstMinute - 1) * stepsPerMinute));
    for (int m = firstMinute; m < count; ++m)
    {
        auto& q = found.emplace_back();
        q.code = i.code;
        if (m > minutesPerDay)                                               // after hours, at the close
        {
            // Counts from 1, so the first after-hours record bears 15:06 and holds what was traded
            // in the minute up to then.
            const int minute = m - minutesPerDay;
            q.time = days::midnight (d.number) + clock (15, 5) + 60 * minute;
            q.price = i.price (day.close());
            q.average = total / double (100 * day.lots) / i.scale();
            q.afterHoursVolume = afterHoursVolume (i, day, std::min (until.second, clock (15, 5 + minute)))
                                 - afterHoursVolume (i, day, clock (15, 4 + minute));
            q.afterHoursAmount = double (q.afterHoursVolume) * q.price;
            continue;
        }
        const int end = std::min (until.step, m * stepsPerMinute);
        const auto lotsBefore = m == 0 ? 0 : day.lotsAt ((m - 1) * stepsPerMinute);
        const auto a = day.at (firstStepOf (m)), p = day.at (end);
        const double before = m == 0 ? 0 : total * day.yuanAt ((m - 1) * stepsPerMinute);
        // A minute's trades count at the mean of its first and last price: 10 lots from 1000 to
        // 1010 add 1000 * 1005 = 1,005,000. This is in the raw price unit; yuanAt and scale
        // convert it below.
        total += 100 * double (day.lotsAt (end) - lotsBefore) * double (a + p) / 2;
        q.time = days::minuteTime (d.number, m);
        q.price = i.price (p);
        q.volume = 100 * (day.lotsAt (end) - lotsBefore);
        // The difference of two converted totals, so the amounts of the minutes add up to that of
        // the day.
        q.amount = total * day.yuanAt (end) - before;
        // Until something has been traded there is nothing to divide by, and the price stands in
        // for the average.
        q.average = day.lotsAt (end) > 0 ? total / double (100 * day.lotsAt (end)) / i.scale() : q.price;
        if (leads)
        {
            // Takes 80% of the move away from the reference and adds a little of the companion's
            // path, so this line keeps near the index without copying it.
            q.leading = (double (day.ref) + 0.8 * double (p - day.ref)
                         + 0.03 * day.range * day.shape->companion->path[std::size_t (end)]) / i.scale();
            // The move of the last five minutes in percent of the day's range, or since step 0
            // early in the day: 10 up with a range of 200 gives 5.
            q.bullBear = 100 * double (p - day.at (std::max (0, end - 5 * stepsPerMinute))) / day.range;
        }
    }
    return found;
}

std::vector<v1::HisQuote> auctionOf (const Instrument& i, const HistoryDay& d, int first, int count)
{
    std::vector<v1::HisQuote> found;
    if (! d.day.suspended())
        for (int n = first; n < count; ++n)
        {
            const auto r = auctionAt (i, d.day, d.number, n);
            auto& q = found.emplace_back();
            q.code = i.code;
            q.time = days::midnight (d.number) + clock (9, 15) + 10 * n;
            q.price = i.price (r.price);
            q.volume = r.matched;
            // In auction records this field holds the unmatched quantity, not trades after the
            // close.
            q.afterHoursVolume = r.unmatched;
            q.marker = r.buy;
            q.markerKind = 2;
        }
    return found;
}

// The closes are packed into the code, each followed by a comma: 10.5 and SH600000 become
// "10.5,SH600000". to_chars writes the shortest text that reads back as the same number.
v1::MinHead minuteHead (const Instrument& i, const std::vector<double>& closes, const Phase& phase, int status, double preClose)
{
    v1::MinHead head;
    for (double close : closes)
    {
        char text[32];
        head.code.append (text, std::to_chars (text, text + sizeof text, close).ptr);
        head.code += ',';
    }
    head.code += i.code;
    head.date = std::int32_t (days::midnight (phase.day));
    head.status = std::uint8_t (status);
    head.preClose = preClose;
    return head;
}

veltra::MinChart pastMinutes (const Moment& now, const std::string& code, std::int64_t time)
{
    veltra::MinChart chart;
    const auto* i = now.world->find (code);
    const int number = days::upTo (time);
    // An unknown code, a day without trading, one still to come or one before the instrument's
    // first gives an empty chart.
    if (i == nullptr || ! days::isTrading (time) || number > now.phase.day || number < i->firstDay)
        return chart;
    const int index = now.world->indexOf (code);
    const auto day = now.world->dayOf (index, number);
    const HistoryDay d { number, *day, 0, 0, 0 };
    const auto phase = phaseOn (number, now.phase);
    chart.minutes = minutesOf (*i, d, phase);
    chart.auction = auctionOf (*i, d, 0, auctionsUntil (phase));
    // The head is filled only if there are records, so before the running day's auction it stays
    // empty. For the running day the status is the instrument's own, for a past one that of the
    // day's end.
    if (! chart.minutes.empty() || ! chart.auction.empty())
        chart.head = minuteHead (*i, { i->price (d.day.ref) }, phase, number == now.phase.day ? Live (*now.world, now.phase, index).status() : phase.status,
                                 i->price (d.day.ref));
    return chart;
}

}
