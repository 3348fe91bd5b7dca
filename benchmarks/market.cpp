// The built-in market with all its stocks: how soon it is there, what it takes, how many updates it sends. And how much it is like
// a real one, reckoned from the quotes and bars that pages get: the aims stand around the figures of Chinese shares.

#include <sys/resource.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <memory>
#include <numeric>
#include <vector>

#include "Goals.h"
#include "harness/BuiltInMarket.h"
#include "mdlink/instruments.h"

namespace {

using Numbers = std::vector<double>;

double mean (const Numbers& x)  { return std::accumulate (x.begin(), x.end(), 0.0) / double (x.size()); }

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

double deviation (Numbers x, int power = 2)                     // mean power of the distances from the mean
{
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
        for (std::size_t m = 1; m < chart.minutes.size(); ++m)
            moves.push_back (chart.minutes[m].price - chart.minutes[m - 1].price);
    });
    mdlink::market::settle();
    return moves;
}

void compareIndex()
{
    constexpr auto code = "SH000001";
    constexpr std::size_t days = 1000;                          // whose minutes are looked at
    const auto bars = test::kline (test::request (code, 5, 100000)).record.bars;
    Numbers moves, sizes, gaps, curves, before;
    for (std::size_t i = 1; i < bars.size(); ++i)
    {
        moves.push_back (100 * (bars[i].close / bars[i - 1].close - 1));
        gaps.push_back (100 * (bars[i].open / bars[i - 1].close - 1));
        sizes.push_back (std::abs (moves.back()));
        if (i + days < bars.size())
            continue;
        auto curve = minuteMoves (code, bars[i].time);
        if (! before.empty())
            curves.push_back (likeness (before, curve));
        before = std::move (curve);
    }
    goalBetween ("index.deviation", std::sqrt (deviation (moves)), "% a day", 1.08, 1.32);
    goalBetween ("index.rise", *std::max_element (moves.begin(), moves.end()), "% at most", 5.6, 8.4);
    goalBetween ("index.fall", *std::min_element (moves.begin(), moves.end()), "% at most", -7.7, -6.3);
    goalBetween ("index.tails", deviation (moves, 4) / std::pow (deviation (moves), 2), "kurtosis", 5, 9);
    goalBetween ("index.times", likeness ({ sizes.begin(), sizes.end() - 1 }, { sizes.begin() + 1, sizes.end() }), "size from day to day", 0.2, 0.3);
    goalBetween ("index.gap", std::sqrt (deviation (gaps)), "% at the opening", 0.36, 0.44);
    goalBetween ("index.curves", mean (curves), "likeness of two days", -0.01, 0.01);
    goalBetween ("index.end", bars.back().close, "points", 3000, 4000);
}

// On days all through the year, up to the day of that time.
void compareDays (std::int64_t last)
{
    constexpr int count = 20, distance = 18;                    // days of the calendar
    int shadows = 0, torn = 0;
    for (int day = count; --day >= 0;)
    {
        mdlink::market::setClock (last - day * distance * 86400);
        for (const auto& code : membersOf ("qn_1_sec_8"))
        {
            const auto d = mdlink::market::quote (code).dyna;
            const double far = 0.08 * d.preClose;
            shadows += d.highPrice - std::max (d.openPrice, d.lastPrice) > far && std::min (d.openPrice, d.lastPrice) - d.lowPrice > far;
            torn += d.limitUpPrice > 0 && d.highPrice == d.limitUpPrice && d.lowPrice == d.limitDownPrice;
        }
    }
    goalAtMost ("shares.shadows", double (shadows) / count, "a day with 8 % on both sides", 1);
    goalAtMost ("shares.torn", double (torn) / count, "a day at both limits", 1);
}

// How often shares closed at their limit on several days in a row.
void countRuns()
{
    constexpr int part = 10;                                    // every tenth share stands for all
    int runs[5] {}, number = 0;
    for (const auto& code : membersOf ("qn_1_sec_8"))
    {
        if (number++ % part != 0)
            continue;
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        const auto bars = mdlink::market::dayBars (code, 100000);
        int length = 0;
        for (std::size_t i = 1; i <= bars.size(); ++i)
            if (i < bars.size() && bars[i].close > bars[i - 1].close * (1 + info.limitRatio) - 0.006)
                ++length;
            else
                ++runs[std::min (std::exchange (length, 0), 4)];
    }
    std::printf ("runs of 2, 3, more days at the upper limit: %d, %d, %d\n", part * runs[2], part * runs[3], part * runs[4]);
}

void compareFigures()
{
    for (const auto& [name, code, from, to] : { std::tuple { "banks.years", "BK110001", 5, 8 }, { "chips.years", "BK110008", 45, 80 } })
    {
        Numbers years;
        for (const auto& member : membersOf (code))
            years.push_back (mdlink::market::quote (member).dyna.peDynamic);
        std::nth_element (years.begin(), years.begin() + std::ptrdiff_t (years.size() / 2), years.end());
        goalBetween (name, years[years.size() / 2], "price-earnings", from, to);
    }
    double net = 0;
    for (const auto& member : membersOf ("SH000001"))
        net += double (mdlink::market::quote (member).dyna.mainNet);
    goalBetween ("index.flow", double (mdlink::market::quote ("SH000001").dyna.mainNet) / net, "x the flow of its members", 0.99, 1.01);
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
    const bool there = ! market::quote ("SH600000").dyna.code.empty();
    const double ready = seconds (CLOCK_MONOTONIC) - before;

    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    const std::vector<std::string> codes (shares.stocks.begin(), shares.stocks.end());
    std::vector<std::shared_ptr<IQuoteStock<FetchFullQuote>>> streams;
    std::atomic<int> updates { 0 };
    for (std::size_t i = 0; i < streamCount; ++i)
    {
        streams.push_back (IQuoteStock<FetchFullQuote>::get (codes[i * codes.size() / streamCount]));
        streams.back()->subscribe ([&] (const veltra::FullQuote&, getter_indicator) { ++updates; }, {});
    }
    market::settle();
    updates = 0;
    stayOnOneCore();
    const double start = seconds (CLOCK_PROCESS_CPUTIME_ID);                  // of all threads together: what one core would need
    for (int i = 1; i <= rounds; ++i)
    {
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
            stream->unsubscribe (stream->subscribe ([] (const UnionBlockSort::ReturnT&, getter_indicator) {}, {}));
            std::printf ("ranking of all by column %d, %s time: %.1f ms\n", column, run, 1000 * (seconds (CLOCK_MONOTONIC) - from));
        }
    }
    rusage usage {};
    getrusage (RUSAGE_SELF, &usage);

    goalAtMost  ("market.ready", there ? ready : 1e9, "s", 0.4);
    goalAtMost  ("market.memory", double (usage.ru_maxrss) / 1024, "MB", 300);
    goalAtLeast ("market.updates", speed, "a second on one core", 100000);

    const test::BuiltInMarket later ("2026-01-01 16:00:00", 5000);
    compareDays (test::marketTime ("2026-12-31 16:00:00"));
    compareIndex();
    compareFigures();
    countRuns();
}
