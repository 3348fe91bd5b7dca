// The busy minute on a full screen: 50 rows, 20 new quotes a second for each, painted. Then the market's own pushes, from
// their arrival until order and values are on screen, and the list scrolled through.

#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include <juce_gui_basics/juce_gui_basics.h>

#include "Goals.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"
#include "pages/lists/StockListComponent.h"
#include "pages/lists/install.h"
#include "sys/gui/WindowManager.h"
#include "widgets/looks/CLookAndFeelMgr.h"

using namespace mdlink;

namespace {

constexpr int quotesASecond = 20, duration = 20;

double seconds (clockid_t clock)
{
    timespec t {};
    clock_gettime (clock, &t);
    return double (t.tv_sec) + double (t.tv_nsec) * 1e-9;
}

double residentMegabytes()
{
    long pages = 0, resident = 0;
    if (auto* file = std::fopen ("/proc/self/statm", "r"))
    {
        if (std::fscanf (file, "%ld %ld", &pages, &resident) != 2)
            resident = 0;
        std::fclose (file);
    }
    return double (resident) * 4096 / 1048576;
}

struct Load
{
    double processor = 0, longest = 0, growth = 0;
};

// Runs the message loop and measures how long it was away each time.
Load run (int length)
{
    Load load;
    const auto memory = residentMegabytes();
    const auto start = seconds (CLOCK_THREAD_CPUTIME_ID), end = seconds (CLOCK_MONOTONIC) + length;
    while (seconds (CLOCK_MONOTONIC) < end)
    {
        const auto before = seconds (CLOCK_THREAD_CPUTIME_ID);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        load.longest = std::max (load.longest, 1000 * (seconds (CLOCK_THREAD_CPUTIME_ID) - before));
    }
    load.processor = (seconds (CLOCK_THREAD_CPUTIME_ID) - start) / length;
    load.growth = residentMegabytes() - memory;
    return load;
}

// Lies over the list and sees what is painted below it.
struct PaintWatch final : juce::Component
{
    PaintWatch()                                 { setInterceptsMouseClicks (false, false); }
    void paint (juce::Graphics&) override        { last = seconds (CLOCK_MONOTONIC); }
    double last = 0;
};

double median (std::vector<double> values)
{
    std::nth_element (values.begin(), values.begin() + std::ptrdiff_t (values.size() / 2), values.end());
    return values[values.size() / 2];
}

// Milliseconds from the end of a push to the last thing painted for it.
double pushToScreen (juce::Component& list)
{
    PaintWatch watch;
    list.addAndMakeVisible (watch);
    watch.setBounds (list.getLocalBounds());
    std::atomic<double> arrived { 0 };
    const auto stream = IQuoteStock<FetchFullQuote>::get ("SH000001");       // followed last, so told last
    const auto id = stream->subscribe ([&] (const veltra::FullQuote&, getter_indicator) { arrived = seconds (CLOCK_MONOTONIC); }, {});
    run (1);

    std::vector<double> delays;
    for (int push = 1; push <= 10; ++push)
    {
        arrived = 0;
        std::thread market ([push] { market::setClock (1704421800 + 60 * push); });
        const auto end = seconds (CLOCK_MONOTONIC) + 0.5;
        while (seconds (CLOCK_MONOTONIC) < end)
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        market.join();
        delays.push_back (1000 * (watch.last - arrived));
        run (1);                                                 // until changed prices are no longer marked
    }
    stream->unsubscribe (id);
    return median (delays);
}

// Processor milliseconds of the message thread for a frame of a list that is dragged by its scroll bar.
double scrolledFrame (StockListComponent& list)
{
    auto* table = dynamic_cast<CTableController*> (list.getChildComponent (0));
    std::vector<double> frames;
    for (int row = 0; table != nullptr && row < 3000; row += 10)
    {
        const auto before = seconds (CLOCK_THREAD_CPUTIME_ID);
        table->scrollToRow (row);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (16);
        frames.push_back (1000 * (seconds (CLOCK_THREAD_CPUTIME_ID) - before));
    }
    return frames.empty() ? 1000 : median (frames);
}

}

int main()
{
    juce::ScopedJuceInitialiser_GUI messageThread;
    market::setOptions ({ 1, 5000, "" });
    market::setClock (1704421800);                               // 2024-01-05 10:30:00 in China
    sys::gui::followWindowManager();
    CLookAndFeelMgr::getInstance();
    installLists();

    auto list = std::make_unique<StockListComponent> ("ReportList", "");
    list->setPageProperties (juce::JSON::parse (R"({"defaultBlock":"HS_A","QuotationViewType":40})"));
    list->setSize (1920, 50 * 25 + 40);
    juce::ResizableWindow window ("lists", true);               // as in the program, whose window knows whether it is minimised
    window.setOpaque (true);
    window.setContentNonOwned (list.get(), true);
    window.setVisible (true);
    run (2);

    std::vector<std::string> visible;
    list->getQuotationData()->copyVisibleCodes (visible);
    std::vector<veltra::FullQuote> quotes;
    for (auto& code : visible)
        quotes.push_back (market::quote (code));

    const auto idle = run (3);
    std::atomic<bool> going { true };
    std::thread sender ([&]
    {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; going; ++i)
        {
            auto& quote = quotes[size_t (i) % quotes.size()];
            quote.dyna.lastPrice = quote.dyna.preClose * (1 + 0.01 * (i % 7 - 3));
            quote.dyna.change = quote.dyna.lastPrice - quote.dyna.preClose;
            quote.dyna.volume += 100 * 1234;
            quote.dyna.amount += 1e6;
            market::push<FetchFullQuote> (quote.dyna.code, quote);
            std::this_thread::sleep_until (start + std::chrono::microseconds (1000000 / (int (quotes.size()) * quotesASecond)) * (i + 1));
        }
    });
    run (3);                                                     // until everything has been painted once
    const auto busy = run (duration);
    going = false;
    sender.join();
    std::printf ("%zu rows; the idle window takes %.3f of a core\n", visible.size(), idle.processor);

    goalAtMost ("lists.processor", busy.processor - idle.processor, "of a core", 0.1);
    goalAtMost ("lists.frame", busy.longest, "ms, the longest turn of the message thread", 16);
    goalAtMost ("lists.memory", busy.growth, "MB more at the end", 2);
    goalAtMost ("lists.push", pushToScreen (*list), "ms from a push to its order and values on screen", 30);
    goalAtMost ("lists.scroll", scrolledFrame (*list), "ms a frame", 5);
    window.clearContentComponent();
    list = nullptr;
    mdl_fini();
}
