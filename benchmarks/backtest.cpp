// A back-test over five years of days, all shares, six conditions, with other stocks every day: from the click to the painted report,
// and how long the window stood still meanwhile.

#include "Goals.h"
#include "data/account/CUserMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "frame/window/MarketAnswers.h"
#include "harness/BuiltInMarket.h"
#include "harness/SignIn.h"
#include "harness/Find.h"
#include "mdlink/strategy.h"
#include "pages/backtest/CStrategyBacktest.h"
#include "pages/backtest/CStrategyBacktestView.h"
#include "settings/CustomMgr.h"
#include "widgets/dialogs/QNBubble.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

constexpr int width = 1600, height = 900;
// trim() keeps a leaf only when its id stands in this list. An id that the catalogue does not have
// matches nothing and does no harm.
const juce::StringArray leaves { "200101", "200902", "300202", "300203", "300102", "400301", "400302", "30050101" };

// What is left of a factor when only those leaves are chosen.
bool trim (st_xgFactor& factor)
{
    if (factor.children.empty())
        return leaves.contains (factor.id);
    // Works from the bottom up: a child's own list is shortened before the verdict on that child,
    // so a group whose leaves have all gone goes too, and perhaps its parent after it.
    std::erase_if (factor.children, [] (auto& child) { return ! trim (child); });
    return ! factor.children.empty();
}

void buildStrategy (CreateStrategyData& strategy)
{
    // Each factor is taken as a copy, since trim() cuts branches out of what it is given and the
    // catalogue has to stay whole.
    for (const auto& group : strategy.getFactorCatalogue())
        for (auto factor : group.items)
            if (trim (factor))
                strategy.addSelectedCondition (group.key, factor);
    strategy.setBuyRules ({ {}, L"开盘买入", "10", "10", "10", "0" });
    // front() and back() need entries to be there; main() builds the strategy only once both
    // catalogues have arrived.
    const auto& prices = strategy.getBuyPriorityCatalogue().front();
    strategy.setBuyPriority (prices.key, prices.items.back());
    st_sellAll sell;
    sell.holdingPeriod = "1";
    strategy.setSellRules (sell);
}

void runLoopUntil (const std::function<bool()>& done, double& longestStall)
{
    const auto now = [] { return juce::Time::getMillisecondCounterHiRes(); };
    // Gives up after 60 seconds without a word, so the caller sees a failure only as a very long
    // time.
    for (auto before = now(), end = before + 60000; ! done() && before < end;)
    {
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        const auto after = now();
        // A round is asked to last 1 ms. If a message handler holds the thread for 40 ms, the
        // round takes at least 40, and that is the stall. The value only grows here; the caller
        // sets it back to 0.
        longestStall = std::max (longestStall, after - before);
        before = after;
    }
}

}

int main()
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    test::BuiltInMarket market ("2024-01-05 10:30:00", 5000);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    answerMarketFacts();
    test::signIn ("10002", "80010002");
    TradeCalendar_Mgr::getInstance()->start (0);
    {
        // The scope around this ends the view and the strategy before the singletons are released
        // at the end of main().
        double stall = 0;
        const auto strategy = std::make_shared<CreateStrategyData>();
        strategy->requestFactorCatalogue();
        strategy->requestBuyPriorityCatalogue();
        runLoopUntil ([&] { return ! strategy->getFactorCatalogue().empty() && ! strategy->getBuyPriorityCatalogue().empty(); }, stall);
        buildStrategy (*strategy);

        // The view gets a bare pointer. Declared after the strategy, it is destroyed first.
        CStrategyBacktestView view (strategy.get());
        view.onBackTest = [&]
        {
            const auto midnight = test::marketTime ("2024-01-05 00:00:00");
            // 1826 days are five years with one leap day, 2020: the test runs from 2019-01-05 to
            // 2024-01-05, in seconds.
            strategy->runBackTest ("SH000300", midnight - 1826 * 86400ll, midnight, 1000000);
        };
        // Joins the two halves: the click starts the run through onBackTest, and the accepted id
        // sends the view waiting for that report.
        strategy->onBackTestAccepted = [&] (auto& id, auto&) { view.startReportWait (id); };
        view.setSize (width, height);
        view.setVisible (true);

        for (const char* run : { "first", "next" })
        {
            // Forgets the stalls of loading the catalogues or of the run before.
            stall = 0;
            const auto start = juce::Time::getMillisecondCounterHiRes();
            test::findButton (view, L"回测一下")->onClick();
            const auto isShown = [&]
            {
                return test::find<CStrategyBacktest> (view) != nullptr
                    && test::find<juce::Label> (view, [] (juce::Label& label) { return label.getText().startsWith (juce::String (L"回测周期 ")); }) != nullptr;
            };
            runLoopUntil (isShown, stall);
            juce::Image picture (juce::Image::ARGB, width, height, true);
            juce::Graphics g (picture);
            view.paintEntireComponent (g, true);
            // Read after the painting, so the time covers the click, the wait and one whole frame.
            const auto took = (juce::Time::getMillisecondCounterHiRes() - start) / 1000;

            std::printf ("the %s run: %.2f s; the window stood still for %.0f ms at most\n", run, took, stall);
            // Only the first run is held against the aims; the next one is just printed.
            if (juce::String (run) == "first")
            {
                goalAtMost ("backtest.five-years", took, "s from the click to the report", 3);
                goalAtMost ("backtest.window", stall, "ms without an answer to the user", 50);
            }
        }
    }
    StrategyListMgr::releaseInstance();
    StrategySseMgr::releaseInstance();
    TradeCalendar_Mgr::releaseInstance();
    CustomMgr::releaseInstance();
    CUserMgr::releaseInstance();
    QNBubble::deleteInstance();
    CLookAndFeelMgr::deleteInstance();
    CImageMgr::deleteInstance();
}
