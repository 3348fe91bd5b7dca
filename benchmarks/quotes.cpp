// Quotes on their way from the market to a list, the order of a list, and the search.

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include <juce_events/juce_events.h>

#include "Goals.h"
#include "data/quotes/CQuotationData.h"
#include "mdlink/instruments.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"

using namespace mdlink;

namespace {

// These are 50 rows with 20 quotes a second each, which makes 1,000 a second in all: one push
// every 1,000 microseconds, and 10,000 for the ten seconds.
constexpr int visibleRows = 50, quotesASecond = 20;              // the busy minute

// The caller's clock decides what is counted: CLOCK_MONOTONIC gives elapsed time, the thread clock
// the CPU time of the calling thread alone, the process clock that of all threads. Only the
// difference of two readings of one clock means anything.
double seconds (clockid_t clock)
{
    timespec t {};
    clock_gettime (clock, &t);
    return double (t.tv_sec) + double (t.tv_nsec) * 1e-9;
}

struct Counter : ns_quote::CQuotationData::Listener
{
    void quoteChanged (const std::string&) override { ++notices; }
    long notices = 0;
};

// Quotes are made before the clock starts, so that only pushing them is measured. The codes are
// taken in turn, so `codes` must not be empty.
std::vector<veltra::FullQuote> prepare (const std::vector<std::string>& codes, int count)
{
    std::vector<veltra::FullQuote> quotes;
    for (int i = 0; i < count; ++i)
    {
        auto quote = market::quote (codes[size_t (i) % codes.size()]);
        // With 50 codes the same one returns after 50 steps, and 50 % 7 is 1, so the addition
        // differs from that code's last one: quote 0 adds nothing, quote 50 adds 0.01, quote 100
        // adds 0.02.
        quote.dyna.lastPrice += 0.01 * (i % 7);
        quote.dyna.change = quote.dyna.lastPrice - quote.dyna.preClose;
        quote.dyna.volume += 100 * i;
        quotes.push_back (quote);
    }
    return quotes;
}

// The shortest run counts, since other work on the machine can only lengthen one.
template <class Work> double bestOf (int times, Work work)       // milliseconds
{
    double best = 1e9;
    for (int i = 0; i < times; ++i)
    {
        const auto start = seconds (CLOCK_MONOTONIC);
        work();
        best = std::min (best, 1000 * (seconds (CLOCK_MONOTONIC) - start));
    }
    return best;
}

}

int main (int, char**)
{
    juce::ScopedJuceInitialiser_GUI messageThread;
    market::setOptions ({ 1, 5000, "" });
    market::setClock (1704421800);                               // 2024-01-05 10:30:00 in China
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_19", all);
    const std::vector<std::string> codes (all.stocks.begin(), all.stocks.end());
    // Takes the codes at 100 to 149, so the block must hold at least 150.
    const std::vector<std::string> visible (codes.begin() + 100, codes.begin() + 100 + visibleRows);

    Counter counter;
    auto list = std::make_shared<ns_quote::CQuotationData>();
    list->setListener (&counter);
    list->setCodes (codes, false);
    list->subscribeQuotes (visible);
    const auto run = [] (int milliseconds) { juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds); };
    run (300);

    auto idle = seconds (CLOCK_THREAD_CPUTIME_ID);               // what the loop of this program takes by itself
    run (2000);
    // Two seconds of idling times five stand for the ten seconds of the busy run.
    idle = (seconds (CLOCK_THREAD_CPUTIME_ID) - idle) * 5;

    // The busy minute, ten seconds of it.
    const auto prepared = prepare (visible, visibleRows * quotesASecond * 10);
    counter.notices = 0;
    // This clock covers the message thread only, so the sender's own work stays out. Both readings
    // must be taken on this thread.
    auto busy = seconds (CLOCK_THREAD_CPUTIME_ID);
    std::thread sender ([&]
    {
        const auto start = std::chrono::steady_clock::now();
        for (size_t i = 0; i < prepared.size(); ++i)
        {
            // Each quote is due at a time counted from the start, so a late one does not delay the
            // rest: number 2,500 is due after 2.5 s.
            std::this_thread::sleep_until (start + std::chrono::microseconds (1000000 / (visibleRows * quotesASecond)) * i);
            market::push<FetchFullQuote> (prepared[i].dyna.code, prepared[i]);
        }
    });
    run (10000);
    busy = seconds (CLOCK_THREAD_CPUTIME_ID) - busy - idle;
    sender.join();
    std::printf ("%zu quotes in ten seconds, %ld notices\n", prepared.size(), counter.notices);

    // As fast as they go.
    stayOnOneCore();
    // Here the CPU time of all threads counts. The 20 rounds push 200,000 quotes, so the goal
    // below allows them one second.
    auto rush = seconds (CLOCK_PROCESS_CPUTIME_ID);
    for (int round = 0; round < 20; ++round)
    {
        for (auto& quote : prepared)
            market::push<FetchFullQuote> (quote.dyna.code, quote);
        market::settle();
        run (1);
    }
    rush = seconds (CLOCK_PROCESS_CPUTIME_ID) - rush;

    // One quote for every code, so that each row has values to be sorted by.
    for (auto& quote : prepare (codes, int (codes.size())))
    {
        auto row = std::make_shared<quote_data::stFullQuote>();
        row->dyna = quote.dyna;
        list->putQuote (row);
    }
    double slowest = 0;
    for (auto [name, field] : { std::pair ("code", -2), { "name", -3 }, { "price", 33 }, { "change", 199 }, { "amount", 43 } })
    {
        // Each run sorts a fresh copy, otherwise the later ones would get a list already in order.
        // The copying is part of the time.
        const auto time = bestOf (5, [&, f = field] { auto sorted = codes; list->sortCodes (sorted, f, true); });
        std::printf ("%zu rows by %s: %.2f ms\n", codes.size(), name, time);
        slowest = std::max (slowest, time);
    }

    // Keeps the slowest text, each judged by the best of its five runs.
    double key = 0;
    for (auto* text : { "6", "60", "600", "6000", "l", "lc", "lcyh", "岚", "银行", "sh6", "zzz" })
        key = std::max (key, bestOf (5, [&] { v1::QNdata_SpiritChange (text, 10, 63); }));

    goalAtMost  ("quotes.message-thread", busy / 10, "of its time in the busy minute", 0.1);
    goalAtLeast ("quotes.updates", 20.0 * double (prepared.size()) / rush, "a second on one core", 200000);
    goalAtMost  ("quotes.sort", slowest, "ms for all instruments", 5);
    goalAtMost  ("quotes.search", key, "ms a key", 5);
    // Lets go of the list before the library is shut down.
    list = nullptr;
    mdl_fini();
}
