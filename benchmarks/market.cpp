// The built-in market with all its stocks: how soon it is there, what it takes, how many updates it sends. And how much it is like
// a real one, reckoned from the quotes and bars that pages get: the aims stand around the figures of Chinese shares.

#include <sys/resource.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <functional>
#include <map>
#include <memory>
#include <numeric>
#include <vector>

#include "Goals.h"
#include "harness/BuiltInMarket.h"
#include "mdlink/instruments.h"
#include "mdlink/market/Live.h"
#include "mdlink/market/Workers.h"

namespace {

using Numbers = std::vector<double>;

// Needs at least one number; an empty list gives 0 / 0, which is not a number.
double mean (const Numbers& x)  { return std::accumulate (x.begin(), x.end(), 0.0) / double (x.size()); }

// Both lists need the same length, as the first one's size drives the loop and the pairs go by
// position. The result lies between -1 and 1. If one list does not vary at all, the divisor is 0
// and the result not a number.
double likeness (const Numbers& a, const Numbers& b)            // correlation
{
    const double meanA = mean (a), meanB = mean (b);
    double both = 0, ofA = 0, ofB = 0;
    for (std::size_t i = 0; i < a.size(); ++i)
    {
        both += (a[i] - meanA) * (b[i] - meanB);
        ofA += (a[i] - meanA) * (a[i] - meanA);
        ofB += (b[i] - meanB) * (b[i] - meanB);
    }
    return both / std::sqrt (ofA * ofB);
}

// Works on its own copy, which it overwrites. Power 2 gives the variance, of which callers take
// the root, and power 4 what kurtosis needs. For 1, 2, 3 the distances are -1, 0, 1 and both
// powers give 2/3.
double deviation (Numbers x, int power = 2)                     // mean power of the distances from the mean
{
    // The mean is taken once, before the first number is overwritten.
    for (double middle = mean (x); double& one : x)
        one = std::pow (one - middle, power);
    return mean (x);
}

std::list<std::string> membersOf (const char* block)
{
    v1::stBlock found;
    v1::QNdata_GetBlockInfo (block, found);
    return found.stocks;
}

Numbers minuteMoves (const std::string& code, std::int64_t day)
{
    Numbers moves;
    mdlink::getHisMin (code, day, [&] (const veltra::MinChart& chart, mdlink::getter_indicator)
    {
        // Differences between neighbours, one fewer than there are minutes; a day with fewer than
        // two yields nothing.
        for (std::size_t m = 1; m < chart.minutes.size(); ++m)
            moves.push_back (chart.minutes[m].price - chart.minutes[m - 1].price);
    });
    // The callback writes into the local list, so it has to be through before that is returned.
    mdlink::market::settle();
    return moves;
}

void compareIndex()
{
    constexpr auto code = "SH000001";
    constexpr std::size_t days = 1000;                          // whose minutes are looked at
    const auto bars = test::kline (test::request (code, 5, 100000)).record.bars;
    Numbers moves, sizes, gaps, curves, others;
    std::vector<Numbers> minutes;
    for (std::size_t i = 1; i < bars.size(); ++i)
    {
        moves.push_back (100 * (bars[i].close / bars[i - 1].close - 1));
        gaps.push_back (100 * (bars[i].open / bars[i - 1].close - 1));
        sizes.push_back (std::abs (moves.back()));
        // Only the last 1,000 bars get past this: of 5,000 those from 4000 on. The moves above are
        // gathered over the whole history.
        if (i + days < bars.size())
            continue;
        minutes.push_back (minuteMoves (code, bars[i].time));
        // Each day's minutes are compared with those of the day before it, which is why the first
        // has no partner.
        if (minutes.size() > 1)
            curves.push_back (likeness (minutes.end()[-2], minutes.back()));
    }
    // The offset has to match the loop above, whose first entry in minutes belongs to bar size -
    // days. This holds as long as there are more than 1,000 bars.
    for (std::size_t k = 0; k < days; ++k)
        others.push_back (likeness (minuteMoves ("SZ399006", bars[bars.size() - days + k].time), minutes[k]));
    goalBetween ("index.deviation", std::sqrt (deviation (moves)), "% a day", 1.08, 1.32);
    goalBetween ("index.rise", *std::max_element (moves.begin(), moves.end()), "% at most", 5.6, 8.4);
    goalBetween ("index.fall", *std::min_element (moves.begin(), moves.end()), "% at most", -7.7, -6.3);
    // The fourth power over the square of the variance. A normal distribution has 3, so the goal
    // asks for clearly more extreme days than that.
    goalBetween ("index.tails", deviation (moves, 4) / std::pow (deviation (moves), 2), "kurtosis", 5, 9);
    // The list without its last against the list without its first pairs each day with the next:
    // of sizes 1, 2, 3 these are 1 with 2 and 2 with 3.
    goalBetween ("index.times", likeness ({ sizes.begin(), sizes.end() - 1 }, { sizes.begin() + 1, sizes.end() }), "size from day to day", 0.2, 0.3);
    goalBetween ("index.gap", std::sqrt (deviation (gaps)), "% at the opening", 0.36, 0.44);
    goalBetween ("index.curves", mean (curves), "likeness of two days", -0.01, 0.01);
    goalBetween ("index.others", mean (others), "likeness of two indices within a day", 0.6, 0.85);
    goalBetween ("index.end", bars.back().close, "points", 3000, 4000);
}

// On days all through the year, up to the day of that time.
void compareDays (std::int64_t last)
{
    // Twenty days, 18 apart, reach back 342 days from the last one.
    constexpr int count = 20, distance = 18;                    // days of the calendar
    int shadows = 0, torn = 0;
    // Counts down from 19 to 0, so the clock moves forward from day to day and ends at the time
    // that was given.
    for (int day = count; --day >= 0;)
    {
        mdlink::market::setClock (last - day * distance * 86400);
        for (const auto& code : membersOf ("qn_1_sec_8"))
        {
            const auto d = mdlink::market::quote (code).dyna;
            const double far = 0.08 * d.preClose;
            // Adds 1 if both shadows are longer than 8 % of the previous close. With that at 10,
            // an open of 10, a last price of 10.1, a high of 11 and a low of 9.1 both are 0.9,
            // above 0.8, and the day counts.
            shadows += d.highPrice - std::max (d.openPrice, d.lastPrice) > far && std::min (d.openPrice, d.lastPrice) - d.lowPrice > far;
            // Shares whose upper limit is 0 are left out, as a price of 0 could otherwise match
            // it.
            torn += d.limitUpPrice > 0 && d.highPrice == d.limitUpPrice && d.lowPrice == d.limitDownPrice;
        }
    }
    goalAtMost ("shares.shadows", double (shadows) / count, "a day with 8 % on both sides", 1);
    goalAtMost ("shares.torn", double (torn) / count, "a day at both limits", 1);
}

// The shares that have risen most by some time of a day stand side by side in charts, and each should tell of its own morning.
void compareLeaders (std::int64_t last)
{
    constexpr int count = 20, distance = 18;
    constexpr std::size_t leaders = 9;
    int different = 0;
    for (int day = count; --day >= 0;)
    {
        mdlink::market::setClock (last - day * distance * 86400);
        // Sorted with the strongest rise first. A multimap keeps shares with equal rises side by
        // side, where a map would drop all but one. Shares that have had only one price so far do
        // not take part.
        std::multimap<double, std::string, std::greater<>> rises;
        for (const auto& code : membersOf ("qn_1_sec_8"))
            if (const auto d = mdlink::market::quote (code).dyna; d.highPrice > d.lowPrice)
                rises.emplace (d.lastPrice / d.preClose, code);
        std::vector<Numbers> curves;
        // Ends by the number of curves alone, and so relies on at least nine shares having moved
        // by that time.
        for (auto one = rises.begin(); curves.size() < leaders; ++one)
        {
            curves.push_back (minuteMoves (one->second, mdlink::market::quote (one->second).dyna.time));
            // A curve counts if none ahead of it is more than 0.9 like it. The first has none
            // ahead and always counts, so a day yields 1 to 9: two leaders that copy an earlier
            // one make it 7.
            different += std::none_of (curves.begin(), curves.end() - 1, [&] (const Numbers& other) { return likeness (other, curves.back()) > 0.9; });
        }
    }
    goalAtLeast ("shares.leaders", double (different) / count, "different curves among the nine leaders of a morning", 7.5);
}

// Every tenth share stands for all.
void followShares()
{
    constexpr int part = 10;
    constexpr std::size_t usual = 20, later = 2;                // days before a strong rise and after it
    // By length of the run, with 4 for four days or more. Place 0 gathers the days that end no run
    // and is not printed.
    int runs[5] {}, number = 0;                                 // days in a row on which a share closed at its upper limit
    Numbers busyness;
    for (const auto& code : membersOf ("qn_1_sec_8"))
    {
        if (number++ % part != 0)
            continue;
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        const auto bars = mdlink::market::dayBars (code, 100000);
        int length = 0;
        // Goes one step past the last bar, so that a run which lasts to the end is counted too;
        // the size is checked before the bar is read. A run ends with the first other day, which
        // adds it to its place and sets the length back to 0. The 0.006 allows for limits rounded
        // to the cent: from 10.03 with a ratio of 0.1 the limit is 11.033, and a close of 11.03
        // still counts.
        for (std::size_t i = 1; i <= bars.size(); ++i)
            if (i < bars.size() && bars[i].close > bars[i - 1].close * (1 + info.limitRatio) - 0.006)
                ++length;
            else
                ++runs[std::min (std::exchange (length, 0), 4)];
        // Begins and ends far enough inside that the 20 days before the rise and the second day
        // after it exist.
        for (std::size_t i = usual; i + later < bars.size(); ++i)
            if (const double rise = bars[i].close / bars[i - 1].close - 1; rise >= 0.07 && rise <= 0.095)
            {
                Numbers before (usual);
                // The twenty bars end just before the day of the rise, whose own volume would lift
                // the measure it is compared with.
                std::transform (&bars[i - usual], &bars[i], before.begin(), [] (const auto& bar) { return double (bar.volume); });
                busyness.push_back (double (bars[i + later].volume) / mean (before));
            }
    }
    // Multiplied by ten, since only each tenth share was looked at: estimates, not counts.
    std::printf ("runs of 2, 3, more days at the upper limit: %d, %d, %d\n", part * runs[2], part * runs[3], part * runs[4]);
    goalBetween ("shares.busyness", mean (busyness), "x the usual volume two days after a strong rise", 1.5, 2.5);
}

void compareFigures()
{
    for (const auto& [name, code, from, to] : { std::tuple { "banks.years", "BK110001", 5, 8 }, { "chips.years", "BK110008", 45, 80 } })
    {
        Numbers years;
        for (const auto& member : membersOf (code))
            years.push_back (mdlink::market::quote (member).dyna.peDynamic);
        // Puts only the middle one in its place, which is enough for the median and is not thrown
        // off by a few extreme ratios as a mean would be.
        std::nth_element (years.begin(), years.begin() + std::ptrdiff_t (years.size() / 2), years.end());
        goalBetween (name, years[years.size() / 2], "price-earnings", from, to);
    }
    double net = 0;
    for (const auto& member : membersOf ("SH000001"))
        net += double (mdlink::market::quote (member).dyna.mainNet);
    // The index should carry the sum of its members' flows, so the quotient has to be 1 but for
    // one percent.
    goalBetween ("index.flow", double (mdlink::market::quote ("SH000001").dyna.mainNet) / net, "x the flow of its members", 0.99, 1.01);
}

//==============================================================================
// What the market teaches whoever judges a strategy, an index or an indicator by it. Every seed has to meet these goals.

namespace market = mdlink::market;

// One world of prices made from a seed, walked through once, with the results kept for the rules
// below. The lists by day have last + 1 places with the day's number as index, so the same place
// means the same day for shares and indices.
struct Years                                                    // all there have been up to 2025
{
    explicit Years (std::uint64_t seed) : world (std::make_shared<const market::Prices> (seed), 5000, last)
    {
        // The list is complete before the work is shared out, as adding to it later would move the
        // entries that are being filled. Each keeps a pointer to its instrument, for which the
        // world stays a member here.
        for (const auto& i : world.instruments())
            if (i.isShareA())
                shares.push_back ({ &i, Numbers (last + 1), Numbers (last + 1) });
        // Each share is written only by the call that has its number. What is counted across
        // shares goes into a separate list instead, and the last function adds such a list to
        // atLimit.
        market::inParallel (int (shares.size()), 64, [] { return Numbers (last + 1); }, [this] (int number, Numbers& limited)
        {
            auto& share = shares[std::size_t (number)];
            double worth = 1;
            world.walk (*share.instrument, [&] (const market::HistoryDay& d)
            {
                const auto day = std::size_t (d.number);
                // An open at either limit does not count as a chance to trade, nor does a day
                // before the share has joined.
                const bool isToBeHad = d.number >= share.instrument->joins && d.day.open() < d.day.limitUp && d.day.open() > d.day.limitDown;
                // Has to come before the next line, while worth still stands at the previous
                // close. With worth 1.5, ref 1000, an open of 1020 and a close of 1050, opened
                // becomes 1.53 and worth then 1.575.
                share.opened[day] = isToBeHad ? worth * double (d.day.open()) / double (d.day.ref) : 0;
                share.worth[day] = worth *= double (d.day.close()) / double (d.day.ref);
                const double price = share.instrument->price (d.day.close());
                share.lowest = std::min (share.lowest, mdlink::helper::to_formaer_kline (share.instrument->exRights, price, market::days::midnight (d.number)));
                limited[day] += ! d.day.suspended() && d.day.close() == d.day.limitUp;
                // The range over the whole day must be a single price, and that price the
                // reference. A suspended day would look the same and is excluded first.
                share.still += ! d.day.suspended() && d.day.highAt (market::steps) == d.day.lowAt (market::steps) && d.day.close() == d.day.ref;
            });
        }, [this] (const Numbers& limited)
        {
            std::transform (limited.begin(), limited.end(), atLimit.begin(), atLimit.begin(), std::plus());
        });
    }

    // One figure of an index for each day, in a list as long as those of the shares; days that are
    // not visited stay 0.
    template <class Figure> Numbers eachDay (const char* index, const Figure& figure) const
    {
        Numbers found (last + 1);
        world.eachWholeDay (world.indexOf (index), 0, last, [&] (int day, const market::WholeDay& whole) { found[std::size_t (day)] = figure (whole.day); });
        return found;
    }

    struct Share
    {
        const market::Instrument* instrument;
        Numbers worth;                                          // by day: what one yuan has become since its first; 0 before that
        Numbers opened;                                         // the same when the day begins; 0 if nobody sells or buys then
        double lowest = 1e9;                                    // price, adjusted
        int still = 0;                                          // days on which it was traded at one price, that of the day before
    };

    // Shared by all seeds, and set before main() starts, since the sizes of the lists depend on
    // it.
    static inline const int last = market::days::upTo (test::marketTime ("2025-12-31 00:00:00"));
    market::World world;
    std::vector<Share> shares;
    Numbers atLimit = Numbers (last + 1);                       // by day: how many closed at their upper one
};

// Takes a copy, as it reorders the numbers, and needs at least one. With an even count it returns
// the upper of the two in the middle: 3 for 1, 2, 3, 4.
double median (Numbers x)
{
    const auto middle = x.begin() + std::ptrdiff_t (x.size() / 2);
    std::nth_element (x.begin(), middle, x.end());
    return *middle;
}

// A fraction, not percent: from 1000 to 1050 is 0.05.
double move (const market::Day& day)  { return double (day.close()) / double (day.ref) - 1; }

double alike (const Years& years, const char* one, const char* other)
{
    return likeness (years.eachDay (one, move), years.eachDay (other, move));
}

// The mean of what comes, of pairs of what has been and what comes.
template <class Pair> double gain (Pair from, Pair to)
{
    return std::accumulate (from, to, 0.0, [] (double sum, const auto& one) { return sum + one.second; }) / double (to - from);
}

// Who always holds the 50 shares that have fallen or risen most, against who holds them all: percent a year, by the rule that is
// farthest off.
double gainOfRules (const Years& years)
{
    constexpr std::ptrdiff_t held = 50;
    // The first day is 250 because the longest look back is 250 days, which keeps now[-seen]
    // within the list. A new purchase is made every five days, so holding periods overlap.
    constexpr int first = 250, pause = 5;
    double most = 0;
    for (const int seen : { 20, 60, 250 })
        for (const int kept : { 20, 60 })
        {
            double all = 0, fallen = 0, risen = 0;
            int times = 0;
            for (int day = first; day + kept <= Years::last; day += pause, ++times)
            {
                std::vector<std::pair<double, double>> found;   // what has been, what comes
                // A worth of 0 marks a day before the share's first, so shares too young for this
                // look back are passed over.
                for (const auto& share : years.shares)
                    if (const auto* now = &share.worth[std::size_t (day)]; now[-seen] > 0)
                        found.emplace_back (now[0] / now[-seen], now[kept] / now[0]);
                // Sorted by what has been, so the first 50 have fallen most and the last 50 risen
                // most.
                std::sort (found.begin(), found.end());
                all += gain (found.begin(), found.end());
                fallen += gain (found.begin(), found.begin() + held);
                risen += gain (found.end() - held, found.end());
            }
            // The mean factor of one holding period, compounded over a year of 245 days: 1.01 in
            // 20 days is raised to 12.25 and gives about 113, that is a gain of 13 %. The 100 it
            // contains drops out when two are subtracted.
            const auto yearly = [=] (double gains) { return 100 * std::pow (gains / times, 245.0 / kept); };
            for (const double rule : { fallen, risen })
                most = std::max (most, std::abs (yearly (rule) - yearly (all)));
        }
    return most;
}

// Who buys the ten shares that opened highest or lowest and sells them at the end of the next day, against who does so with all
// shares: percent each time.
double gainOfMornings (const Years& years)
{
    constexpr std::ptrdiff_t bought = 10;
    double highest = 0, lowest = 0;
    // Starts at 1 and stops before the last day, because both neighbours of the day are read.
    for (std::size_t day = 1; day < std::size_t (Years::last); ++day)
    {
        std::vector<std::pair<double, double>> found;           // the opening, what comes
        // With a worth of 2 the evening before, 2.1 at the opening and 2.31 at the end of the next
        // day, the pair is 1.05 and 1.10.
        for (const auto& share : years.shares)
            if (const double price = share.opened[day]; price > 0)
                found.emplace_back (price / share.worth[day - 1], share.worth[day + 1] / price);
        std::sort (found.begin(), found.end());
        // The mean of the same morning is taken off at once, so that days on which the whole
        // market rose or fell do not count for the rule.
        const double all = gain (found.begin(), found.end());
        lowest += gain (found.begin(), found.begin() + bought) - all;
        highest += gain (found.end() - bought, found.end()) - all;
    }
    return 100 * std::max (std::abs (highest), std::abs (lowest)) / (Years::last - 1);
}

// Of those listed from the start.
template <class Fits> double countShares (const Years& years, const Fits& fits)
{
    // A worth above 0 on the first day means that the share was there from the start. The test
    // gets the factor over the whole time: 10 is tenfold, 0.2 a loss of 80 %.
    return double (std::count_if (years.shares.begin(), years.shares.end(), [&] (const auto& share)
    {
        return share.worth.front() > 0 && fits (share.worth.back() / share.worth.front());
    }));
}

double changeOfTurnover (const Years& years)
{
    auto amounts = years.eachDay ("SH000001", [] (const market::Day& day) { return market::amountOf (day) * day.yuan; });
    // From the end backwards, because each amount is replaced by its change and the one before it
    // must still be an amount: 100, 110, 99 gives 10 % for the third and 10 % for the second.
    for (std::size_t d = amounts.size(); --d > 0;)
        amounts[d] = 100 * std::abs (amounts[d] / amounts[d - 1] - 1);
    return median (std::move (amounts));
}

// The spread of daily factors, averaged over the shares whose first sector is this industry. Those
// listed later are left out, as their zeros would be divided by.
double wildness (const Years& years, const char* industry)
{
    Numbers found;
    for (const auto& [instrument, worth, opened, lowest, still] : years.shares)
        if (worth.front() > 0 && years.world.at (instrument->sectors.front()).code == industry)
        {
            Numbers moves;
            for (std::size_t d = 1; d < worth.size(); ++d)
                moves.push_back (worth[d] / worth[d - 1]);
            found.push_back (std::sqrt (deviation (moves)));
        }
    return mean (found);
}

// How far a day's prices range against how far the day gets: a mean range of 1.8 % with a mean
// move of 1 % is 1.8.
double widthOfDays (const Years& years)
{
    const auto width = [] (const market::Day& day) { return double (day.highAt (market::steps) - day.lowAt (market::steps)) / double (day.ref); };
    return mean (years.eachDay ("SH000001", width)) / mean (years.eachDay ("SH000001", [] (const market::Day& day) { return std::abs (move (day)); }));
}

void compareLessons()
{
    const Years seeds[] { Years (1), Years (2), Years (3) };
    using Y = const Years&;
    // Plain function pointers are enough, as the lambdas in the table capture nothing.
    struct Row { const char* name; double (*value) (Y); const char* unit; double from, to; };
    for (const auto& row : std::initializer_list<Row> {
             { "lesson.rules",    gainOfRules, "% a year by a rule on past prices", 0, 10 },
             { "lesson.mornings", gainOfMornings, "% a purchase by a rule on opening prices", 0, 0.15 },
             { "lesson.tenfold",  [] (Y y) { return countShares (y, [] (double x) { return x >= 10; }); }, "shares that rose tenfold", 1, 100 },
             { "lesson.lost",     [] (Y y) { return countShares (y, [] (double x) { return x <= 0.2; }); }, "shares that lost 80 %", 1, 700 },
             { "lesson.lowest",   [] (Y y) { return std::min_element (y.shares.begin(), y.shares.end(), [] (auto& a, auto& b) { return a.lowest < b.lowest; })->lowest; },
                                  "yuan, the lowest adjusted price", 0.1, 5 },
             { "lesson.still",    [] (Y y) { return std::accumulate (y.shares.begin(), y.shares.end(), 0.0, [] (double sum, auto& share) { return sum + share.still; }); },
                                  "days of a share without any move", 0, 100 },
             { "lesson.boards",   [] (Y y) { return alike (y, "SH000001", "SZ399006"); }, "likeness of old companies to young ones", 0.75, 0.9 },
             { "lesson.sizes",    [] (Y y) { return alike (y, "SH000016", "SH000905"); }, "likeness of large companies to others", 0.65, 0.85 },
             { "lesson.turnover", changeOfTurnover, "% from day to day", 0, 12 },
             { "lesson.banks",    [] (Y y) { return wildness (y, "BK110001") / wildness (y, "BK110008"); }, "x as wild as semiconductors", 0.5, 0.65 },
             { "lesson.width",    widthOfDays, "x the move of a day", 1.5, 2 },
             { "lesson.limits",   [] (Y y) { return median (y.atLimit); }, "shares a day at their upper limit", 20, 80 } })
    {
        Numbers values;
        for (const auto& years : seeds)
            values.push_back (row.value (years));
        std::printf ("%s of each seed: %.3g, %.3g, %.3g\n", row.name, values[0], values[1], values[2]);
        // The seed farthest from the middle of the range is judged, for if it lies inside, the
        // others do too. With 1.5 to 2 the middle is 1.75, and of 1.6, 1.7 and 1.95 the last is
        // taken.
        const auto distance = [&row] (double value) { return std::abs (value - (row.from + row.to) / 2); };
        goalBetween (row.name, *std::max_element (values.begin(), values.end(), [&] (double a, double b) { return distance (a) < distance (b); }),
                     row.unit, row.from, row.to);
    }
}

}

static double seconds (clockid_t clock)
{
    timespec t {};
    clock_gettime (clock, &t);
    return double (t.tv_sec) + double (t.tv_nsec) * 1e-9;
}

int main ()
{
    using namespace mdlink;
    constexpr std::int64_t morning = 1704421800;                              // 2024-01-05 10:30:00 in China
    constexpr int streamCount = 1000, rounds = 300;
    market::setOptions ({ 1, 5000, "" });

    const double before = seconds (CLOCK_MONOTONIC);
    market::setClock (morning);
    // Asked for within the measured time, so that ready means a quote can be had and not only that
    // the clock was set.
    const bool there = ! market::quote ("SH600000").dyna.code.empty();
    const double ready = seconds (CLOCK_MONOTONIC) - before;

    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    const std::vector<std::string> codes (shares.stocks.begin(), shares.stocks.end());
    std::vector<std::shared_ptr<IQuoteStock<FetchFullQuote>>> streams;
    std::atomic<int> updates { 0 };
    for (std::size_t i = 0; i < streamCount; ++i)
    {
        // Spreads the streams evenly over the list: with 5,000 codes it takes each fifth.
        streams.push_back (IQuoteStock<FetchFullQuote>::get (codes[i * codes.size() / streamCount]));
        streams.back()->subscribe ([&] (const veltra::FullQuote&, getter_indicator) { ++updates; }, {});
    }
    market::settle();
    // What came on subscribing is settled and then forgotten, so that only updates caused by the
    // moving clock are counted.
    updates = 0;
    stayOnOneCore();
    const double start = seconds (CLOCK_PROCESS_CPUTIME_ID);                  // of all threads together: what one core would need
    for (int i = 1; i <= rounds; ++i)
    {
        // Three seconds a round, 15 minutes of the market in all. Settling within the loop keeps
        // one round's updates from running into the next.
        market::setClock (morning + 3 * i);
        market::settle();
    }
    const double speed = updates / (seconds (CLOCK_PROCESS_CPUTIME_ID) - start);
    std::printf ("%d updates through %d streams\n", updates.load(), streamCount);

    for (int column : { 199, 43, 1003 })
    {
        la::Sort sort;
        sort.code = "qn_1_sec_19";
        sort.sortField = column;
        const auto stream = IQuoteStock<UnionBlockSort>::get (sort);
        for (const char* run : { "first", "next" })
        {
            const double from = seconds (CLOCK_MONOTONIC);
            // The inner call subscribes and yields the number with which the outer one ends it at
            // once. The second round shows what the same ranking costs when asked for again.
            stream->unsubscribe (stream->subscribe ([] (const UnionBlockSort::ReturnT&, getter_indicator) {}, {}));
            std::printf ("ranking of all by column %d, %s time: %.1f ms\n", column, run, 1000 * (seconds (CLOCK_MONOTONIC) - from));
        }
    }
    // This is the highest use so far and never goes down. It is read before the comparisons below,
    // whose histories would count as the market's memory.
    rusage usage {};
    getrusage (RUSAGE_SELF, &usage);

    // If no quote was there, the time is replaced by one that cannot meet the goal.
    goalAtMost  ("market.ready", there ? ready : 1e9, "s", 0.4);
    goalAtMost  ("market.memory", double (usage.ru_maxrss) / 1024, "MB", 300);
    goalAtLeast ("market.updates", speed, "a second on one core", 100000);

    const test::BuiltInMarket later ("2026-01-01 16:00:00", 5000);
    compareDays (test::marketTime ("2026-12-31 16:00:00"));
    compareLeaders (test::marketTime ("2026-12-31 10:30:00"));
    // compareLeaders() leaves the clock at half past ten; the figures below are to include the
    // whole last day.
    mdlink::market::setClock (test::marketTime ("2026-12-31 16:00:00"));
    compareIndex();
    compareFigures();
    followShares();
    compareLessons();
}
