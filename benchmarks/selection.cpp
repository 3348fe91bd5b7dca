// Choosing stocks among all shares: the service's side, and from the click to the painted list. The figures of a hundred saved
// strategies that are half a year old.

#include <algorithm>

#include "Goals.h"
#include "Requests.h"
#include "data/account/CUserMgr.h"
#include "data/strategy/CreateStrategyData.h"
#include "frame/window/MarketAnswers.h"
#include "harness/Find.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"
#include "mdlink/services.h"
#include "mdlink/strategy.h"
#include "pages/builder/chosen/FilterConComponent.h"
#include "widgets/looks/CLookAndFeelMgr.h"

// Ten conditions chosen on the builder's page: milliseconds from "查看结果" until the first rows stand painted with their prices.
static double clickToList (const juce::String& user)
{
    // Relative paths are looked up from here on in the program's folder.
    std::filesystem::current_path (PROGRAM_FOLDER);
    juce::ScopedJuceInitialiser_GUI gui;
    CLookAndFeelMgr::getInstance();
    answerMarketFacts();
    UserInfo info;
    info.name = info.id = user.toStdString();
    info.loginType = CUserMgr::accountUser;
    CUserMgr::getInstance()->setCurrentUser (info);

    const auto data = std::make_shared<CreateStrategyData>();
    // The page is given a reference to `data`, which therefore has to outlive it.
    auto page = std::make_unique<FilterConComponent> (*data);
    page->setSize (1600, 900);
    juce::Image picture (juce::Image::ARGB, 1600, 900, true);
    // Keeps the message loop turning until the condition holds. After ten seconds it gives up
    // without telling, and the caller goes on either way.
    const auto waitFor = [] (auto condition)
    {
        for (const auto end = juce::Time::getMillisecondCounter() + 10000; ! condition() && juce::Time::getMillisecondCounter() < end;)
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
    };

    data->requestFactorCatalogue();
    // The catalogue arrives while the loop runs, and the conditions below are picked from it.
    waitFor ([&] { return ! data->getFactorCatalogue().empty(); });
    const std::set<juce::String> chosen { L"今日涨幅", L"5日涨幅", L"20日涨幅", L"振幅", L"股价", L"换手率", L"量比", L"成交额", L"市盈率", L"每股收益" };
    for (auto& group : data->getFactorCatalogue())
        for (auto condition : group.items)
            if (chosen.contains (condition.title))
            {
                // `condition` is a copy, so removing the options with a range of the user's own
                // leaves the catalogue as it was.
                std::erase_if (condition.children, [] (auto& option) { return option.isCustomRange(); });
                data->addSelectedCondition (group.key, condition);
            }

    auto& list = *test::find<CQuotationViewComponent> (*page)->getQuotationData();
    auto* button = test::findButton (*page, L"查看结果");
    std::vector<double> times;
    for (int n = 0; n < 11; ++n)
    {
        bool answered = false;
        // The handler in place is kept and wrapped, so that it still does its work before the
        // answer is noted. It is put back at the end of each turn, because the wrapper refers to
        // variables of this turn.
        const auto show = data->onAllResultsCheckedChanged;
        data->onAllResultsCheckedChanged = [&] { show(); answered = true; };
        const auto start = juce::Time::getMillisecondCounterHiRes();
        button->onClick();
        // An answer alone is not enough: the list must have rows, and the first and the tenth must
        // have their prices, which stand for the rows between them.
        waitFor ([&] { return answered && list.listSize() > 0 && list.dynaOf (list.getCodeAt (0)) != nullptr && list.dynaOf (list.getCodeAt (9)) != nullptr; });
        juce::Graphics g (picture);
        page->paintEntireComponent (g, true);
        times.push_back (juce::Time::getMillisecondCounterHiRes() - start);
        data->onAllResultsCheckedChanged = show;
    }
    std::printf ("%zu stocks in the list\n", data->getResultRows().size());
    // Puts the sixth smallest of eleven times, their median, at index 5.
    std::nth_element (times.begin(), times.begin() + 5, times.end());
    // The page goes before the managers that were set up for it.
    page = nullptr;
    CUserMgr::releaseInstance();
    CLookAndFeelMgr::deleteInstance();
    return times[5];
}

int main ()
{
    using namespace mdlink;
    constexpr std::int64_t morning = 1704421800, halfYear = 183 * 86400;      // 2024-01-05 10:30:00 in China
    const std::string user = "10002", name = "80010002";
    services::Options options;
    options.tradePort = -2;
    services::setOptions (options);
    market::setOptions ({ 1, 5000, "" });
    // The clock is set back by 183 days while the strategies are saved, and forward again
    // afterwards. So their figures span half a year.
    market::setClock (morning - halfYear);

    const char* leaves[] = { "200101", "200201", "300201", "300202", "400301", "400302", "2007", "200901", "200902", "400502", "300101",
                             "300102", "400101", "2008", "3004", "400401", "400402", "200501", "200103" };
    std::vector<std::string> ids;
    for (int n = 0; n < 100; ++n)
    {
        // The rules vary with n: the holding period runs from 1 to 9, and the field to sort by
        // alternates.
        const json rules { { "buyTime", "开盘买入" }, { "holdingPeriod", std::to_string (n % 9 + 1) }, { "holdingLimit", 5 }, { "singleDayBuyLimit", 2 },
                           { "maximumPosition", 2 }, { "sortField", n % 2 == 0 ? "zhangFu" : "liangBi" }, { "sort", "desc" }, { "initialCapital", 100000 } };
        // Three leaves for each strategy, by a fixed rule, so every run has the same ones. For n =
        // 0 the places are 0, 7 and 14 % 13 = 1, which gives 200101, 200901 and 200201. Two places
        // can coincide, as for n = 6, where the first two are both 6.
        std::vector<const char*> chosen;
        for (int k = 0; k < 3; ++k)
            chosen.push_back (leaves[(n * (k + 1) + k * 7) % 13]);
        const auto saved = ask ([&] (const Reply& r)
        {
            strategy_mgr::saveStrategy (user, name, "", "策略" + std::to_string (n), 0, conditionsOf (chosen), rules.dump(), "{}", "4", "", r);
        });
        // The ids are kept in order to ask for the figures of all hundred at once.
        ids.push_back (saved.answer["data"]["id"]);
    }
    market::setClock (morning);

    const auto ten = conditionsOf ({ "200101", "200201,200203", "200501,200501", "200902,200901", "300101,300102", "300201,300202,300203", "300301", "30050101", "400301,400302,400303", "400501" });
    const auto select = [&] { return ask ([&] (const Reply& r) { strategy_factor::getStockResult (user, ten, r); }); };
    ask ([&] (const Reply& r) { strategy_factor::getXgfactor (user, r); });   // opens the page
    // The first choice is timed by itself and only printed; the goal rests on the 21 repeated
    // ones.
    const auto first = select();
    std::printf ("%zu stocks chosen, the first time in %.0f ms (%.0f of one core)\n", first.answer["data"]["dataList"].size(), first.milliseconds, first.allCores);
    std::vector<double> times;
    for (int n = 0; n < 21; ++n)
        times.push_back (select().milliseconds);
    // Of 21 times, index 10 is the exact middle.
    std::nth_element (times.begin(), times.begin() + 10, times.end());

    const auto revenue = [&] { return ask ([&] (const Reply& r) { xgcl::getRevenue (name, "", ids, r); }); };
    // The goal uses this first call. The second, made while printing, shows only what a repetition
    // takes.
    const auto figures = revenue();
    std::printf ("figures of %zu strategies: %.0f ms of one core; again: %.1f ms\n", figures.answer["data"].size(), figures.allCores, revenue().milliseconds);

    goalAtMost ("selection.ten-conditions", times[10], "ms", 40);
    goalAtMost ("selection.hundred-strategies", figures.milliseconds, "ms", 150);
    // Runs after the service has been measured, as it changes the working directory and brings up
    // the user interface.
    goalAtMost ("selection.click-to-list", clickToList (user), "ms", 100);
    mdl_fini();
}
