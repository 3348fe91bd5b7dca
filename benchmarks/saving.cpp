// Pages are changed while the disk takes its time: each change saves what the user arranged on the page that he leaves.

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
#include "pages/kchart/install.h"
#include "pages/lists/install.h"
#include "pages/minute/install.h"
#include "pages/mystock/install.h"
#include "pages/stock/install.h"
#include "sys/Writer.h"
#include "widgets/looks/CLookAndFeelMgr.h"

// These stand in front of the system's own.
static std::atomic<int> syncTime { 0 };
static std::atomic<int> syncs { 0 };

static int slowSync()
{
    ++syncs;
    std::this_thread::sleep_for (std::chrono::milliseconds (syncTime));
    return 0;
}

extern "C" int fdatasync (int)  { return slowSync(); }
extern "C" int fsync (int)      { return slowSync(); }

namespace {

struct Figures { double median, longest; };

// From the key until the other page is there and the message thread is free again.
Figures changePages (MainContentComponent& content, int times)
{
    std::vector<double> changes;
    for (int i = 0; i < times; ++i)
    {
        const bool chart = i % 2 == 0;
        const juce::String page (chart ? "stock_detail.json" : "mystock.json");
        const auto start = juce::Time::getMillisecondCounterHiRes();
        content.postMessage (new CallsMessage (messageText ({ { "FunctionNo", int (commands::functionKey) }, { "FunctionKey", chart ? "03" : "06" } })));
        while (content.getContent().getPageName() != page)
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        changes.push_back (juce::Time::getMillisecondCounterHiRes() - start);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (600);       // the user looks at it
    }
    std::sort (changes.begin(), changes.end());
    return { changes[changes.size() / 2], changes.back() };
}

}

int main()
{
    const juce::ScopedJuceInitialiser_GUI gui;
    const test::BuiltInMarket market;
    test::signIn();
    CLookAndFeelMgr::getInstance();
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
        sys::finishWriting();
        syncTime = 300;
        const int before = syncs;
        const auto slow = changePages (content, 10);
        std::printf ("a page change: %.1f ms, longest %.1f; when a sync takes 300 ms: %.1f, longest %.1f (%d syncs)\n",
                     quick.median, quick.longest, slow.median, slow.longest, syncs - before);
        extra = round == 0 ? slow.median - quick.median : std::min (extra, slow.median - quick.median);
    }
    goalAtMost ("saving.page-change", extra, "ms more", 16);
    std::fflush (stdout);
    std::_Exit (0);                                             // the managers' order of the end is the program's matter
}
