// The built-in market with all its stocks: how soon it is there, what it takes, how many updates it sends.

#include <sys/resource.h>

#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <vector>

#include "Goals.h"
#include "mdlink/instruments.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"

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
    mdl_fini();
}
