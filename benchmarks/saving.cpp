// Pages are changed while the disk takes its time: each change saves what the user arranged on the page that he leaves. And
// orders, each of which waits until it is kept, in an account with a past and in one without.

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>
#include <vector>

#include "Goals.h"
#include "data/account/CUserMgr.h"
#include "frame/Commands.h"
#include "frame/window/MainContentComponent.h"
#include "harness/BuiltInMarket.h"
#include "harness/SignIn.h"
#include "mdlink/broker/Books.h"
#include "pages/kchart/install.h"
#include "pages/lists/install.h"
#include "pages/minute/install.h"
#include "pages/mystock/install.h"
#include "pages/stock/install.h"
#include "sys/Processes.h"
#include "sys/Writer.h"
#include "widgets/looks/CLookAndFeelMgr.h"

// These stand in front of the system's own.
static std::atomic<int> syncTime { 0 };
// Atomic, as a sync may come from another thread than the one that reads the count.
static std::atomic<int> syncs { 0 };

// Nothing reaches the disk, yet the caller is told that it did. The delay is read anew at each
// call, so main can switch between 0 and 300 ms while the program runs.
static int slowSync()
{
    ++syncs;
    std::this_thread::sleep_for (std::chrono::milliseconds (syncTime));
    return 0;
}

extern "C" int fdatasync (int)  { return slowSync(); }
extern "C" int fsync (int)      { return slowSync(); }

namespace {

// Both are in milliseconds.
struct Figures { double median, longest; };

// From the key until the other page is there and the message thread is free again.
Figures changePages (MainContentComponent& content, int times)
{
    std::vector<double> changes;
    for (int i = 0; i < times; ++i)
    {
        // Even steps go to the chart and odd ones back to the user's stocks, so every step leaves
        // a page. The name awaited here must belong to the key sent below.
        const bool chart = i % 2 == 0;
        const juce::String page (chart ? "stock_detail.json" : "mystock.json");
        const auto start = juce::Time::getMillisecondCounterHiRes();
        content.postMessage (new CallsMessage (messageText ({ { "FunctionNo", int (commands::functionKey) }, { "FunctionKey", chart ? "03" : "06" } })));
        // The loop runs in steps of 1 ms, which limits how finely a change is measured. It has no
        // time limit: it ends only when the page is there.
        while (content.getContent().getPageName() != page)
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        changes.push_back (juce::Time::getMillisecondCounterHiRes() - start);
        // The pause comes after the time is taken, so it is not in the figures.
        juce::MessageManager::getInstance()->runDispatchLoopUntil (600);       // the user looks at it
    }
    std::sort (changes.begin(), changes.end());
    // Of ten sorted times this takes the sixth as the median and the last as the longest, so
    // `times` must be at least 1.
    return { changes[changes.size() / 2], changes.back() };
}

// Milliseconds, the median of many.
double orderTime (int past)
{
    using namespace mdlink::services::broker;
    const auto folder = sys::privateFolder();
    std::vector<double> times;
    {
        // The inner block ends the life of `books` before its folder is removed below.
        const std::string account = "80010001";
        Books books ({}, folder, nullptr);
        books.set (account, "123456", 1e7, {});
        books.addPast (account, past);
        Session session { {}, account, {} };
        const Fields order { { "head.operatorCode", account }, { "exchCode", "SSE" }, { "secuCode", "600000" }, { "secuAcctCode", "A800100010" },
                             { "openCloseFlagCode", "1" }, { "orderPriceTypeCode", "0" }, { "orderQty", "100" },
                             { "orderNetPrice", std::to_string (mdlink::market::quote ("SH600000").dyna.limitDownPrice) } };
        for (int i = 0; i < 60; ++i)
        {
            const auto start = juce::Time::getMillisecondCounterHiRes();
            // Both the answer's own code and the broker's inside it must be "0". A refused order
            // would take another path and spoil the median, so the run stops at once.
            if (const auto answer = books.answer (0x01010100, order, session, {}); answer.errorCode != "0" || std::get<std::string> (answer.fields.at ("brokerErrorCode")) != "0")
            {
                std::fputs ("an order was refused\n", stderr);
                std::_Exit (1);
            }
            times.push_back (juce::Time::getMillisecondCounterHiRes() - start);
        }
    }
    sys::fs::remove_all (folder);
    std::sort (times.begin(), times.end());
    return times[times.size() / 2];
}

}

int main()
{
    const juce::ScopedJuceInitialiser_GUI gui;
    const test::BuiltInMarket market;
    test::signIn();
    CLookAndFeelMgr::getInstance();
    // The pages are installed before the window's content is made and asked to show them.
    for (auto* install : { installLists, installKChart, installMinuteChart, installMyStocks, installStockPage })
        install();
    MainContentComponent content;
    content.setSize (1600, 900);
    content.addToDesktop (juce::ComponentPeer::windowAppearsOnTaskbar);
    content.setVisible (true);
    changePages (content, 6);                                   // each page has been there before

    double extra = 0;
    for (int round = 0; round < 3; ++round)
    {
        syncTime = 0;
        const auto quick = changePages (content, 10);
        // Writes left over from the quick changes end here, before the delay is raised, so that
        // they don't burden the slow ones.
        sys::finishWriting();
        syncTime = 300;
        // The difference to this count gives the syncs made during the slow changes alone.
        const int before = syncs;
        const auto slow = changePages (content, 10);
        std::printf ("a page change: %.1f ms, longest %.1f; when a sync takes 300 ms: %.1f, longest %.1f (%d syncs)\n",
                     quick.median, quick.longest, slow.median, slow.longest, syncs - before);
        // The smallest extra of three rounds counts, as chance disturbs a round easily. The first
        // round sets the value, otherwise the initial 0 would win: 9, 4 and 6 ms give 4.
        extra = round == 0 ? slow.median - quick.median : std::min (extra, slow.median - quick.median);
    }
    // Without the delay the remaining writes end quickly, and the orders below are timed without
    // it.
    syncTime = 0;
    sys::finishWriting();
    // Both kinds take turns, and the lowest of five medians is kept for each. With 0.30 ms against
    // 0.25 the ratio is 1.2, within the goal of 1.5.
    double without = 1e9, with = 1e9;
    for (int round = 0; round < 5; ++round)
    {
        without = std::min (without, orderTime (0));
        with = std::min (with, orderTime (5000));
    }
    std::printf ("an order: %.2f ms; after 5,000 of earlier days %.2f\n", without, with);
    goalAtMost ("saving.page-change", extra, "ms more", 16);
    goalAtMost ("saving.order-with-a-past", with / without, "x one without", 1.5);
    // _Exit does not flush the streams, so the results must be written out first.
    std::fflush (stdout);
    std::_Exit (0);                                             // the managers' order of the end is the program's matter
}
