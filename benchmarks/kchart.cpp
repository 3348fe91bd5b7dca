// A K-line chart as an investor has it open: 3,000 day candles with four moving averages over volume, MACD and KDJ, painted into
// a picture only where it asked for it, as a window does; and a series of half a million minute bars. Beside it two open charts
// for web pages, which show the same.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>

#include <malloc.h>

#include "Goals.h"
#include "Painted.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"
#include "pages/kchart/chart/Lite_KChart.h"
#include "sys/Zone.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

constexpr int width = 1600, height = 900, visibleBars = 3000, minuteBars = 500'000, mostBars = 200'000;
constexpr std::int64_t firstDay = 946656000, day = 86400;       // 1 January 2000, 00:00 in the market

// The numbers come from a generator that starts at 1 each time, so equal arguments give equal
// bars. The order of the calls to next() is part of that: one more or one fewer changes what
// follows.
std::vector<v1::HisQuote> makeBars (int count, std::int64_t step)
{
    std::vector<v1::HisQuote> bars (static_cast<size_t> (count));
    std::uint32_t random = 1;
    // The product wraps at 32 bits on purpose. Its upper 24 bits, divided by 2^24, give 0 to just
    // under 1, and less a half that is -0.5 to 0.5. The first call gives about -0.264, which takes
    // the price from 20 to about 19.74.
    const auto next = [&random] { return double ((random = random * 1664525u + 1013904223u) >> 8) / double (1 << 24) - 0.5; };
    double price = 20;
    for (int i = 0; i < count; ++i)
    {
        auto& bar = bars[size_t (i)];
        bar.time = firstDay + i * step;
        bar.open = price;
        // A bar moves the price by 2.5 % at most, and the floor of 2 keeps half a million steps
        // from wearing it down to nothing.
        price = std::max (2.0, price * (1 + next() * 0.05));
        bar.close = price;
        bar.high = std::max (bar.open, bar.close) * (1 + std::abs (next()) * 0.02);
        bar.low = std::min (bar.open, bar.close) * (1 - std::abs (next()) * 0.02);
        bar.volume = std::int64_t (1e6 * (1.5 + next()));
        bar.amount = double (bar.volume) * price;
    }
    return bars;
}

void run (int milliseconds = 5)                      { juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds); }

// Gives the waiting request these bars. The processor time that the chart takes for them: what the market's thread converts,
// and what the message thread then does.
double answer (const char* operation, std::vector<v1::HisQuote> bars, int period, mdlink::getter_indicator status = mdlink::indicatorFailed)
{
    // Goes round until a request of this operation and period is held, and lets the message loop
    // run in between, since the chart may ask only from there. Whoever calls this must have caused
    // such a request, or it does not return.
    for (;; run())
        for (const auto& one : mdlink::market::held())
            if (one.operation == operation && one.kline.head.period == period)
            {
                veltra::CandleStick record;
                // The head is taken from the request, so that the record carries the code and
                // period that were asked for.
                record.head = one.kline.head;
                record.bars = std::move (bars);
                auto start = processorMilliseconds();
                // Converted once more and thrown away, only to measure it: the conversion that the
                // chart gets happens on the market's side, outside of what is measured below.
                KBars (record, CK_Data::forwardAdjusted);
                const double converting = processorMilliseconds() - start;
                mdlink::market::answer (one.id, record, status);
                mdlink::market::settle();
                // Measured afresh from here, which keeps the handing over between the two parts
                // out of the sum.
                start = processorMilliseconds();
                run (1);
                return converting + processorMilliseconds() - start;
            }
}

struct Chart
{
    explicit Chart (std::initializer_list<const char*> main, std::initializer_list<const char*> sub)
    {
        // The var made from it below takes the object over and counts its references, so nothing
        // deletes it here.
        auto* entry = new juce::DynamicObject();
        const auto list = [] (auto names)
        {
            juce::Array<juce::var> all;
            for (const auto* name : names)
                all.add (name);
            return all;
        };
        entry->setProperty ("KCount", visibleBars);
        entry->setProperty ("MainChart", list (main));
        entry->setProperty ("SubChart", list (sub));
        panel.setPageProperties (juce::var (entry));
        panel.setSize (width, height);
        panel.setVisible (true);
        panel.setCode ("SH600000");
        // 500 more bars than are visible, which leaves room to scroll. Setting the code has to
        // come first, as it causes the request that is answered here.
        answer ("FetchCandleStick", makeBars (visibleBars + 500, day), 5);
        run (50);
        painted.after ([] {});
    }

    CK_Data& series()                                { return panel.getPriceBlock().getSeries(); }

    Lite_KChart panel { "bench", {} };
    Painted painted { panel, width, height };
};

void push (double price, std::int64_t time)
{
    veltra::CandleStick record;
    record.head.code = "SH600000";
    record.head.period = 5;
    record.bars.resize (1);
    auto& bar = record.bars[0];
    bar.time = time;
    bar.open = bar.low = price * 0.999;
    bar.close = bar.high = price;
    bar.volume = 2'000'000;
    bar.amount = double (bar.volume) * price;
    // Holding is lifted for the push alone. It is set again afterwards because answer() looks for
    // its requests among the held ones.
    mdlink::market::hold (false);
    mdlink::market::push<mdlink::FetchCandleStick> ("SH600000", record, mdlink::indicatorFailed);
    mdlink::market::settle();
    mdlink::market::hold (true);
}

// Milliseconds a frame; what the script tells of each chart is shown, too.
double quickestWebChart()
{
    // 0 stands for no time yet, both in the loop and in the check after it.
    double quickest = 0;
    auto* told = popen (WEB_CHARTS, "r");
    for (char line[200]; told != nullptr && std::fgets (line, sizeof line, told) != nullptr;)
    {
        double time = 0;
        std::fputs (line, stdout);
        // The first word of a line is skipped and the number behind it read: "one 12.5 ms" gives
        // 12.5. Lines of another form are shown but not counted.
        if (std::sscanf (line, "%*s %lf ms", &time) == 1 && (quickest == 0 || time < quickest))
            quickest = time;
    }
    // The order matters: pclose() gets the pipe only if there is one, and a script that ended with
    // an error makes its times worthless even if some were read.
    if (told == nullptr || pclose (told) != 0 || quickest == 0)
    {
        std::puts ("the web charts were not measured");
        return std::nan ("");
    }
    return quickest;
}

}

int main (int argc, char** argv)
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    mdlink::market::Options options;
    options.stocks = 200;
    options.folder = "";
    mdlink::market::setOptions (options);
    mdlink::market::setClock (firstDay + 10000 * day);
    mdl_init ("", "");
    CFormulaMgr::getInstance()->loadAll();
    // From here on requests wait until answer() serves them, so it must be set before the first
    // chart is made.
    mdlink::market::hold (true);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();

    double candles, frame, scroll, price;
    {
        Chart bare ({}, {});
        candles = bare.painted.median (40, [&] (int) { bare.painted.repaintAll(); });
    }
    {
        Chart chart ({ "MA" }, { "VOL", "MACD", "KDJ" });
        frame = chart.painted.median (40, [&] (int) { chart.painted.repaintAll(); });
        // Ten frames one way and ten the other, a bar at a time. The hundred frames are five such
        // rounds and stay near the place where they began.
        scroll = chart.painted.median (100, [&] (int i) { chart.series().scroll (i % 20 < 10, 1); });
        // Of 3,500 bars 3,000 are shown, so a thousand steps are more than enough to reach the end
        // on this side.
        chart.series().scroll (false, 1000);
        const double last = chart.series().getBars()[chart.series().getBarCount() - 1].close;
        const auto time = chart.series().getTime (chart.series().getBarCount() - 1);
        price = chart.painted.median (60, [&] (int i)
        {
            // Reckoned from the same close each time, so that prices go round and do not drift:
            // from 20 they would be 20, 20.02, 20.04, 20.06, 20.08 and 20 again. The time stays
            // that of the last bar.
            push (last * (1 + (i % 5) * 0.001), time);
            run (1);
        });
        if (argc > 1)                                // what was painted, for a person to look at
        {
            chart.painted.repaintAll();
            chart.painted.after ([] {});
            chart.painted.save (argv[1]);
        }
    }

    auto older = makeBars (minuteBars, 60);
    const std::vector<v1::HisQuote> newest (older.end() - 800, older.end());
    // 499,201 bars remain, numbers 0 to 499,200, and the newest 800 begin with number 499,200 as
    // well.
    older.resize (older.size() - 799);               // the first one that is held comes again
    // What the C library has given out, from its heap and as mappings of their own. Large arrays
    // are often of the second kind, so both are needed.
    const auto used = [] { const auto memory = mallinfo2(); return double (memory.uordblks + memory.hblkhd); };
    auto held = std::make_unique<CK_Data>();
    auto& minutes = *held;
    minutes.setCode ("SH600000");
    minutes.setPeriod (0);
    minutes.subscribe (visibleBars);
    answer ("FetchCandleStick", newest, 0, mdlink::indicatorDone);
    double load = 0;
    while (! older.empty())                          // the market gives no more than this at a time
    {
        // Taken from the newer end, as each request asks for what lies before the oldest bar held:
        // 200,000, again 200,000, then 99,201.
        const auto begin = older.end() - std::min<std::ptrdiff_t> (std::ssize (older), mostBars);
        minutes.request (minutes.getTime (0), mostBars);
        load += answer ("GetKline", { begin, older.end() }, 0, mdlink::indicatorDone);
        older.erase (begin, older.end());
    }
    const int count = minutes.getBarCount();
    // Both readings are taken while the emptied vector still keeps its storage, which therefore
    // cancels out. What remains is what the series itself gives back.
    const double with = used();
    held.reset();
    const double bytes = (with - used()) / count;

    const double rival = quickestWebChart();
    std::printf ("%d visible candles at %d x %d; %d minute bars held\n", visibleBars, width, height, count);
    goalAtMost ("kchart.candles", candles, "ms", 1.5);
    goalAtMost ("kchart.frame", frame, "ms", 3.5);
    goalAtMost ("kchart.scroll", scroll, "ms", 3.5);
    goalAtMost ("kchart.price", price, "ms", 1);
    // The slower of the two is compared: 3 ms against 12 ms of the web chart is 0.25 and just
    // meets the goal.
    goalAtMost ("kchart.rival", std::max (frame, scroll) / rival, "x the quicker web chart's frame", 0.25);
    goalAtMost ("kchart.load", load, "ms", 300);
    goalAtMost ("kchart.memory", bytes, "bytes a bar", 100);
    mdl_fini();
}
