// "我的策略" with 100 strategies that are half a year old: from the click to the list painted with all figures.

#include <nlohmann/json.hpp>

#include "Goals.h"
#include "data/account/CUserMgr.h"
#include "data/strategy/MyStrategyData.h"
#include "data/strategy/StrategyFigures.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/window/MarketAnswers.h"
#include "harness/BuiltInMarket.h"
#include "harness/SignIn.h"
#include "mdlink/strategy.h"
#include "pages/builder/mine/MyStrategyComponent.h"
#include "settings/CustomMgr.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

namespace {

using json = nlohmann::ordered_json;
// Also the number of rows waitForFigures counts, so the account must hold at least this many
// strategies or each wait lasts its full minute.
constexpr int strategyCount = 100, width = 1600, height = 900;

// No two are alike: one or two conditions, six orders, three ways to sell.
void saveStrategies (const std::string& id, const std::string& name)
{
    const char* leaves[] { "200101", "200201", "200301", "200501", "2007", "2008", "200902", "300102", "300202", "3004", "400102", "400301", "400401", "400501", "400602" };
    const char* orders[] { "zhangFu", "chengJiaoE", "huanShouLv", "liangBi", "zongShiZhi", "shiYingLv" };
    const char* signals[] { "", "maCross5_10", "ma20" };
    for (int i = 0; i < strategyCount; ++i)
    {
        json params { { { "hasAndOr", 2 }, { "ids", leaves[i % 15] } } };
        // The second condition lies i / 15 places after the first: i = 15 takes leaves 0 and 1, i
        // = 31 takes 1 and 3. Up to i = 99 the distance is 1 to 6, so no pair holds a leaf twice
        // or returns in reverse. From i = 120 on the distance is 8, and pairs would repeat with
        // their leaves swapped.
        if (i >= 15)
            params.push_back ({ { "hasAndOr", 2 }, { "ids", leaves[(i + i / 15) % 15] } });
        // The flag and the signal both hang on i % 3, so the flag is 0 exactly where the first
        // entry of signals is taken. The holding period goes through 3 to 9 and is sent as text,
        // while the limits are numbers.
        const json rules { { "buyTime", "开盘买入" }, { "holdingPeriod", std::to_string (3 + i % 7) }, { "holdingLimit", 5 }, { "singleDayBuyLimit", 2 },
                           { "maximumPosition", 2 }, { "sortField", orders[i % 6] }, { "sort", i % 2 ? "asc" : "desc" }, { "initialCapital", 100000 },
                           { "signalsSales", i % 3 ? 1 : 0 }, { "signalsSalesItem", signals[i % 3] }, { "startTime", 1672848000 }, { "endTime", 1688486400 } };
        test::text ([&] (const auto& reply)
        {
            strategy_mgr::saveStrategy (id, name, "", "strategy" + std::to_string (i), 2, json { { "params", params }, { "selfParams", json::array() } }.dump(),
                                        rules.dump(), "{}", "4", "", reply);
        });
    }
}

double now()  { return juce::Time::getMillisecondCounterHiRes(); }

// Until all figures are known.
void waitForFigures()
{
    auto* data = MyStrategyData::getInstance();
    // A row counts as known once its yield has a figure; its other figures are not looked at.
    const auto isFilled = [&]
    {
        int known = 0;
        for (int row = 0; row < strategyCount; ++row)
            known += hasFigure (data->getItem (row).yield);
        return known == strategyCount;
    };
    // Gives up after 60 s without an error, so the caller goes on and the long time shows in its
    // result.
    for (const auto start = now(); ! isFilled() && now() - start < 60000;)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
}

// Times the building of the page, the wait for the figures and the painting. The return value is
// worked out before the page is destroyed, so taking it down is not counted.
double open (juce::Image& picture)
{
    const auto start = now();
    MyStrategyComponent page ("myStrategyList", {});
    page.setSize (width, height);
    page.setVisible (true);
    waitForFigures();
    juce::Graphics g (picture);
    page.paintEntireComponent (g, true);
    return now() - start;
}

}

int main()
{
    std::filesystem::current_path (PROGRAM_FOLDER);
    test::BuiltInMarket market ("2023-07-05 10:30:00", 5000);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    answerMarketFacts();

    test::signIn ("10002", "80010002");
    saveStrategies ("10002", "80010002");
    // The strategies are saved while the clock stands at July 2023 and the clock is moved on
    // afterwards, which is what makes them half a year old. Saving after this line would make them
    // new.
    mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00"));

    // The program asks at the sign-in.
    const auto signedIn = now();
    // This first round puts the figures in place before any page exists, so the first call of open
    // finds them known and its wait ends at once.
    MyStrategyData::getInstance();
    StrategyListMgr::getInstance()->requestStrategyList();
    waitForFigures();
    std::printf ("the figures are there %.1f s after the sign-in\n", (now() - signedIn) / 1000);

    juce::Image picture (juce::Image::ARGB, width, height, true);
    const auto known = open (picture);
    // Drops the figures, so the next page starts with a new MyStrategyData and its time includes
    // asking for them. The page of the first call is already gone by now, as it was local to open.
    MyStrategyData::releaseInstance();
    const auto asked = open (picture);
    goalAtMost ("mystrategies.open", known, "ms to the figures of 100 strategies", 200);
    goalAtMost ("mystrategies.asked-anew", asked, "ms when they are asked for with the page", 200);

    MyStrategyData::releaseInstance();
    StrategyListMgr::releaseInstance();
    TradeStrategyListMgr::releaseInstance();
    StrategySseMgr::releaseInstance();
    CustomMgr::releaseInstance();
    CUserMgr::releaseInstance();
    CLookAndFeelMgr::deleteInstance();
    CImageMgr::deleteInstance();
}
