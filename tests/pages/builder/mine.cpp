// The user's saved strategies: their list, and the page of one.

#include <gtest/gtest.h>

#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/PageServices.h"
#include "frame/page/BaseScrollPage.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"
#include "pages/builder/CreateStrategyHome.h"
#include "pages/builder/catalogue/SignelCom.h"
#include "pages/builder/mine/MyStrategyComponent.h"
#include "pages/builder/mine/StrategyDeletion.h"
#include "pages/builder/mine/XGStrategyDetailComoponent.h"
#include "pages/builder/mine/install.h"
#include "pages/builder/rules/TurnIcon.h"
#include "widgets/curve/CBlockLabel.h"
#include "widgets/dialogs/QNBubble.h"

namespace services = mdlink::services;

namespace {

juce::String utf8 (const char* text)  { return juce::String::fromUTF8 (text); }

// Stands in for the back-test, which another folder builds.
struct Settings final : BacktestView
{
    BacktestSettings getBacktestSettings() const override                       { return settings; }
    void showSavedSettings() override                                           {}
    void showSaving (bool is) override                                          { isSaving = is; }
    void startReportWait (const juce::String&) override                         {}

    BacktestSettings settings { "SH000300", 1672675200, 1704384000, 100000 };
    bool isSaving = false;
};

struct Mine : Page
{
    explicit Mine (int style = 0) : Page (style)
    {
        test::signIn();
        TradeCalendar_Mgr::getInstance()->start (0);
        StrategyListMgr::getInstance()->requestStrategyList();
        TradeStrategyListMgr::getInstance()->requestStrategyList();
        EXPECT_TRUE (test::waitFor ([] { return StrategyListMgr::getInstance()->isLoaded() && TradeStrategyListMgr::getInstance()->isLoaded(); }));
        pageServices().makeBacktestView = [] (auto*) { return std::make_unique<Settings>(); };
    }

    static void saveThird()
    {
        const auto& first = StrategyListMgr::getInstance()->getStrategies().front();
        XgStrategyRecord third;
        third.name = "third";
        third.tiaoJianTree = first.tiaoJianTree;
        third.huiCeTree = first.huiCeTree;
        third.tiaoJianSelectTree = first.tiaoJianSelectTree;
        ASSERT_EQ (StrategyListMgr::getInstance()->addStrategy (third, true), StrategyList::done);
        auto* data = MyStrategyData::getInstance();
        ASSERT_TRUE (test::waitFor ([&] { return data->getCodes().size() == 3 && ! data->findByCode ("s3").isEmpty(); }));
    }

    static juce::var copyOf (const char* strategy)
    {
        juce::DynamicObject::Ptr opened (new juce::DynamicObject());
        opened->setProperty ("strategy_id", strategy);
        return opened.get();
    }

    static bool saysFailed (CreateStrategyHome& page)           // of all of it
    {
        return test::find<Network_Error> (page, [&] (auto& e) { return e.getParentComponent() == &page && e.isVisible(); }) != nullptr;
    }

    static void choose (CreateStrategyHome& page, const char* title)
    {
        SignelCom* condition = nullptr;
        ASSERT_TRUE (test::waitFor ([&] { return (condition = test::find<SignelCom> (page, [&] (auto& one) { return one.getTitle() == utf8 (title); })) != nullptr; }));
        condition->onClick();
    }

    static void save (CreateStrategyHome& page, const char* name)
    {
        juce::Timer::callAfterDelay (100, [name]
        {
            auto& dialog = *juce::Component::getCurrentlyModalComponent();
            test::find<juce::TextEditor> (dialog)->setText (name);
            test::findButton (dialog, utf8 ("确定"))->onClick();
        });
        test::find<Settings> (page)->onSave();
    }

    ~Mine() override
    {
        pageServices().makeBacktestView = nullptr;
        MyStrategyData::releaseInstance();
        StrategyListMgr::releaseInstance();
        TradeStrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
        TradeCalendar_Mgr::releaseInstance();
        QNBubble::deleteInstance();
    }
};

}

TEST_F (Mine, PageOfAStrategyScrollsThroughAllOfIt)
{
    BaseScrollPage<XGStrategyDetailComoponent> page ("MyStrategyDetail", {});
    test::show (page, 1280, 700);
    ComponentRouter::getInstance()->sendMessage (R"({"TO_COMPONENT_NAME":"MyStrategyDetail","FunctionNo":200,"Code":"s1"})");
    auto* positions = test::find<XGPositionList> (page);
    const auto rowsOf = [] (juce::Component& list) { return test::find<CQuotationViewBase> (list)->getQuotationData()->listSize(); };
    ASSERT_TRUE (test::waitFor ([&] { return rowsOf (*positions) > 0 && rowsOf (*test::find<XGResultList> (page)) > 0; }, 30000));
    test::keepPicture (test::picture (*page.getContent()), "strategy-page");

    auto& table = tableOf (*test::find<CQuotationViewBase> (*positions));
    for (auto at : { juce::Point<float> (100, 250), juce::Point<float> (100, 12), juce::Point<float> (100, 40) })      // below the rows, header, a row
    {
        page.getViewport().setViewPosition (0, positions->getY());
        const auto before = page.getViewport().getViewPositionY();
        auto* peer = page.getPeer();
        peer->handleMouseWheel (juce::MouseInputSource::InputSourceType::mouse, peer->getComponent().getLocalPoint (&table, at),
                                juce::Time::currentTimeMillis(), { 0, -0.5f, false, false, false });
        EXPECT_GT (page.getViewport().getViewPositionY(), before) << at.y;
    }
}

// A list that did not come is no empty one.
TEST_F (Mine, NoStocksForAReason)
{
    const auto tells = [] (juce::Component& list, const char* reason)
    {
        return test::waitFor ([&]
        {
            const auto* state = test::find<emptyData_Component> (list);
            return state->isVisible() && state->getText() == utf8 (reason);
        });
    };
    XGResultList results;
    test::show (results, 1100, 432);
    services::answerNext ("strategy_factor::getStockResult", R"({"code":1,"msg":"条件无法计算"})", mdlink::indicatorDone, 9);
    results.setStrategy (StrategyListMgr::getInstance()->getStrategyById ("s1"));
    EXPECT_TRUE (tells (results, "条件无法计算"));

    const auto data = std::make_shared<XGStrategyDetailData>();
    XGPositionList positions (*data);
    test::show (positions, 1100, 395);
    for (auto [answer, told] : { std::pair ("", "加载失败，请稍后重试"), { R"({"code":0,"data":{"total":0,"list":[]}})", "暂无数据" } })
    {
        services::answerNext ("xgcl::getPosition", answer);
        positions.setStrategy ({});
        EXPECT_TRUE (tells (positions, told)) << told;
    }
}

TEST_F (Mine, EveryTradeKeepsItsOwnRow)
{
    const auto data = std::make_shared<XGStrategyDetailData>();
    XGPositionList positions (*data);
    test::show (positions, 1100, 395);
    services::answerNext ("xgcl::getTradeDetail", R"({"data":{"list":[{"secCode":"SH600000","execTime":"2024-01-02","type":0,"execAvgPrice":10},
        {"secCode":"SZ000001","execTime":"2024-01-03","type":1,"execAvgPrice":20},{"secCode":"SH600000","execTime":"2024-01-04","type":1,"execAvgPrice":30}]}})");
    test::click (*test::findButton (positions, utf8 ("交易明细")), { 50, 12 });
    auto* list = test::find<CQuotationViewWithResult> (positions);
    ASSERT_TRUE (test::waitFor ([&] { return list->getQuotationData()->listSize() == 3; }));
    for (bool newestFirst : { true, false })
    {
        list->sortBy (308, newestFirst);
        juce::String shown;
        for (int row = 0; row < 3; ++row)
            for (auto* key : { "CaoZuo", "ChengJiaoJunJia" })
                shown << list->createCell (codeAt (*list, row), key, row + 1)->text << " ";
        EXPECT_EQ (shown, utf8 (newestFirst ? "卖出 30.00 卖出 20.00 买入 10.00 " : "买入 10.00 卖出 20.00 卖出 30.00 ")) << newestFirst;
    }
}

TEST_F (Mine, WhatIsTradedTodayComesToTradesOfEarlierDays)
{
    services::record (true);
    const auto data = std::make_shared<XGStrategyDetailData>();
    XGPositionList positions (*data);
    test::show (positions, 1100, 395);
    services::answerNext ("xgcl::getTradeDetail", R"({"data":{"list":[{"secCode":"SH600000","execTime":"2024-01-02","type":0,"execAvgPrice":10}]}})");
    test::click (*test::findButton (positions, utf8 ("交易明细")), { 50, 12 });
    ASSERT_TRUE (test::waitFor ([&] { return data->getRows().size() == 1; }));
    positions.setStrategy ({});                                 // as after a trade
    auto& range = *test::find<CDoubleDateBar> (positions);      // it shows the day of that one trade
    range.setStart (Date (2023, 12, 20));
    range.onRangeChanged();
    const auto asked = services::calls ("xgcl::getTradeDetail");
    services::record (false);
    ASSERT_EQ (asked.size(), 3u);
    EXPECT_EQ (asked[0].arguments, asked[1].arguments);
    EXPECT_EQ (asked[1].arguments[4], "") << "nor does it end today: the page may stay open";
    EXPECT_EQ (asked[2].arguments[3], "2023-12-20");
    EXPECT_EQ (asked[2].arguments[4], "") << "he has changed the beginning only";
}

// The page may stay open for days.
TEST_F (Mine, FiguresOfWhatIsHeldGoOn)
{
    const auto data = std::make_shared<XGStrategyDetailData>();
    XGPositionList positions (*data);
    test::show (positions, 1100, 395);
    const auto answer = [] (const char* days)
    {
        const auto held = [&] (const char* code) { return std::string (R"({"secCode":")") + code + R"(","holdingDays":)" + days + "}"; };
        services::answerNext ("xgcl::getPosition", R"({"code":0,"data":{"list":[)" + held ("SH600000") + "," + held ("SZ000001") + "]}}", mdlink::indicatorDone, 100);
    };
    auto& list = *test::find<CQuotationViewWithResult> (positions);
    const auto shows = [&] (const char* days)
    {
        return test::waitFor ([&] { return list.getQuotationData()->listSize() == 2 && list.createCell (codeAt (list, 1), "ChiGuTianShu", 2)->text == days; }, 10000);
    };
    answer ("1");
    positions.setStrategy ({});
    ASSERT_TRUE (shows ("1"));
    ASSERT_TRUE (isFilled (list, 1));
    const auto second = codeAt (list, 1);
    list.selectCode (second);
    answer ("2");
    EXPECT_TRUE (shows ("2"));
    EXPECT_EQ (codeAt (list, 1), second);
    EXPECT_EQ (list.getSelectedCode(), juce::String (second));
    EXPECT_NE (list.getQuotationData()->dynaOf (second), nullptr) << "nor does the table begin anew";
}

TEST_F (Mine, AnIndexThatIsHiddenStaysHidden)
{
    const auto data = std::make_shared<XGStrategyDetailData>();
    XGIncomeOveriew income (*data);
    test::show (income, 1100, 500);
    const auto& graph = *test::find<CDataGraph> (income);
    for (const char* index : { "SH000300", "SZ399006" })
    {
        data->requestProfitReport ("s1", index);
        income.refresh();
        EXPECT_TRUE (graph.isSeries2Visible()) << index;
        const auto hidesIndex = [&] (CBlockLabel& box)
        {
            box.getButton()->onClick();
            if (graph.isSeries2Visible())
                box.getButton()->onClick();
            return ! graph.isSeries2Visible();
        };
        EXPECT_NE (test::find<CBlockLabel> (income, hidesIndex), nullptr) << index;
        income.refresh();                                       // with the next figures
        EXPECT_FALSE (graph.isSeries2Visible()) << index;
    }
}

TEST_F (Mine, TheStrategyThatWasSavedLastIsChosen)
{
    saveThird();
    MyStrategyComponent page ("myStrategyList", {});
    EXPECT_EQ (test::find<CQuotationViewBase> (page)->getSelectedCode(), "s3");
}

TEST_F (Mine, NoStrategyGoesThatIsTraded)
{
    MyStrategyComponent page ("myStrategyList", {});
    test::show (page, 1280, 600);
    const auto strategies = [] { return StrategyListMgr::getInstance()->getStrategies().size(); };
    auto* data = MyStrategyData::getInstance();
    saveThird();

    EXPECT_FALSE (test::findButton (page, utf8 ("删除策略"))->isEnabled());
    data->setAllTicked (true);
    EXPECT_TRUE (test::findButton (page, utf8 ("删除策略"))->isEnabled());
    juce::Timer::callAfterDelay (100, []
    {
        EXPECT_FALSE (QNBubble::getInstance()->getText().contains (utf8 ("不可删除"))) << "it would lie over the question";
        if (auto* question = juce::Component::getCurrentlyModalComponent())
            question->exitModalState (1);
    });
    test::findButton (page, utf8 ("删除策略"))->onClick();
    EXPECT_TRUE (test::waitFor ([&] { return strategies() == 2 && data->findByCode ("s3").isEmpty(); }));
    EXPECT_FALSE (data->findByCode ("s1").isEmpty());

    const auto refusal = [&]
    {
        juce::Timer::callAfterDelay (100, []
        {
            if (auto* question = juce::Component::getCurrentlyModalComponent())
                question->exitModalState (0);
        });
        askToDeleteStrategies ({ data->findByCode ("s1"), data->findByCode ("s2") }, {});
        return QNBubble::getInstance()->getText();
    };
    auto* trades = TradeStrategyListMgr::getInstance();
    for (const int running : { 0, 1, 2 })
    {
        for (const int i : { 1, 2 })
        {
            auto trade = trades->findStrategy ("s" + juce::String (i));
            trade.yxzt = i <= running;
            trades->updateStrategy (trade, false);
        }
        EXPECT_EQ (refusal(), utf8 (running == 2 ? "策略正在运行，不可删除！" : "该策略已创建策略交易，不能删除！")) << running;
    }

    mdlink::market::hold (true);                                // nobody knows yet what is traded
    TradeStrategyListMgr::releaseInstance();
    TradeStrategyListMgr::getInstance()->requestStrategyList();
    EXPECT_EQ (refusal(), utf8 ("策略交易正在加载，请稍候！"));
    mdlink::market::hold (false);
}

// The keys of other lists would open its chart, and put it among the user's stocks.
TEST_F (Mine, AStrategyIsNoStockAndItsDayGoesOn)
{
    MyStrategyComponent page ("myStrategyList", {});
    test::show (page, 1280, 600);
    auto& list = *test::find<CQuotationViewBase> (page);
    ASSERT_TRUE (test::waitFor ([&] { return list.getQuotationData()->listSize() == 2; }));
    services::answerNext ("xgcl::getRevenue", R"({"data":[{"id":"s1","todayYield":0.5}]})", mdlink::indicatorDone, 100);
    EXPECT_TRUE (test::waitFor ([] { return MyStrategyData::getInstance()->findByCode ("s1").todayYield == 0.5; }));        // today goes on
    const auto first = [&] { return list.getQuotationData()->codeInList (0); };
    test::find<CQuotationViewWithResult> (page)->sortBy (QuoteField::yieldToday, true);
    EXPECT_EQ (first(), "s1");
    services::answerNext ("xgcl::getRevenue", R"({"data":[{"id":"s1","todayYield":0.5},{"id":"s2","todayYield":0.6}]})", mdlink::indicatorDone, 100);
    EXPECT_TRUE (test::waitFor ([&] { return first() == "s2"; })) << "the order goes on with it";

    main->commands.clear();
    test::find<CTableView> (list)->getListBox().deselectAllRows();
    for (int key : { juce::KeyPress::downKey, juce::KeyPress::returnKey })
        EXPECT_TRUE (page.keyPressed (juce::KeyPress (key)));
    EXPECT_TRUE (test::waitFor ([this] { return main->lastCode() == "s2"; })) << "keys of the page are for its list";
    list.selectCode ("s2");
    for (int key : { juce::KeyPress::insertKey, juce::KeyPress::F10Key, juce::KeyPress::F5Key })
        EXPECT_TRUE (list.keyPressed (juce::KeyPress (key)));
    ASSERT_TRUE (test::waitFor ([this] { return main->lastCode() == "s2"; }));
    juce::StringArray pages;
    for (auto& command : main->commands)
        pages.addIfNotAlreadyThere (command["Page"].toString());
    pages.removeEmptyStrings();
    EXPECT_EQ (pages.joinIntoString (" "), "my_strategy_detail.json");
}

// The user saves and goes to another page: his strategy stands in the list by then, and is taken out of it again.
TEST_F (Mine, RefusalsAreToldOnEveryPage)
{
    tellStrategyFailures();
    const struct { const char* answer; const char* told; } cases[] {
        { R"({"code":3,"msg":"数量\n已达上限"})", "数量 已达上限" }, { R"({"code":3})", "策略保存失败，请稍后重试！" }, { R"({"code":0,"da)", "操作结果未知，请以列表状态为准！" } };
    for (const auto& c : cases)
    {
        services::answerNext ("strategy_mgr::saveStrategy", c.answer);
        XgStrategyRecord strategy;
        strategy.name = "refused";
        EXPECT_EQ (StrategyListMgr::getInstance()->addStrategy (strategy, true), StrategyList::done);
        EXPECT_TRUE (test::waitFor ([&] { return QNBubble::getInstance()->getText() == utf8 (c.told); })) << c.told;
        EXPECT_FALSE (StrategyListMgr::getInstance()->nameExists ("refused"));
    }
}

TEST_F (Mine, AnotherUserReadsNothingOfThem)
{
    BaseScrollPage<XGStrategyDetailComoponent> page ("MyStrategyDetail", {});
    test::show (page, 1280, 700);
    const auto shows = [&] (const juce::String& text)
    {
        return test::find<juce::Label> (page, [&] (juce::Label& label) { return label.getText().contains (text); }) != nullptr;
    };
    const auto name = StrategyListMgr::getInstance()->getStrategyName ("s2");
    ComponentRouter::getInstance()->sendMessage (R"({"TO_COMPONENT_NAME":"MyStrategyDetail","FunctionNo":200,"Code":"s2"})");
    ASSERT_TRUE (test::waitFor ([&] { return name.isNotEmpty() && shows (name); }));
    UserInfo other;
    other.name = other.id = "10002";
    other.loginType = CUserMgr::accountUser;
    CUserMgr::getInstance()->setCurrentUser (other);
    StrategyListMgr::getInstance()->requestStrategyList();
    EXPECT_TRUE (test::waitFor ([&] { return ! shows (name); }));
}

// A copy takes the place of what is being built: the user is asked when there is something to lose.
TEST_F (Mine, WorkThatIsNotSavedIsKnown)
{
    CreateStrategyHome page ("CreateStrategy", {}, [] { return copyOf ("s1"); });
    page.setPageProperties ({});
    const auto isUnsaved = [&] { return bool (page.getArchiveData()["unsaved"]); };
    SignelCom* condition = nullptr;
    ASSERT_TRUE (test::waitFor ([&]
    {
        condition = test::find<SignelCom> (page, [] (SignelCom& button) { return button.getTitle() == utf8 ("均线多头"); });
        return condition != nullptr && test::find<FilterConComponent> (page)->isVisible();
    }));
    test::runLoop (100);
    EXPECT_FALSE (isUnsaved());
    auto& settings = test::find<Settings> (page)->settings;
    const auto saved = settings;
    for (const auto& changed : { BacktestSettings { "SH000001", saved.startTime, saved.endTime, saved.initialCapital },
                                 { saved.benchmarkCode, saved.startTime + 86400, saved.endTime, saved.initialCapital },
                                 { saved.benchmarkCode, saved.startTime, saved.endTime, 200000 } })
    {
        settings = changed;
        EXPECT_TRUE (isUnsaved()) << changed.benchmarkCode << ' ' << changed.startTime << ' ' << changed.initialCapital;
    }
    settings = saved;
    EXPECT_FALSE (isUnsaved());
    condition->onClick();
    EXPECT_TRUE (isUnsaved());

    CreateStrategyHome fresh ("CreateStrategy", {}, {});
    const auto holdsWork = [&] { return bool (fresh.getArchiveData()["unsaved"]); };
    for (auto* tab : { L"股票筛选", L"买入规则", L"卖出规则" })
        fresh.tabChanged (nullptr, {}, 0, tab);
    SignelCom* rule = nullptr;
    ASSERT_TRUE (test::waitFor ([&]
    {
        rule = test::find<SignelCom> (fresh, [] (SignelCom& button) { return button.getTitle() == utf8 ("创20日新低"); });
        return rule != nullptr;
    }));
    test::runLoop (100);
    EXPECT_FALSE (holdsWork()) << "looked at only";
    rule->onClick();
    EXPECT_TRUE (holdsWork()) << "rules are work, too";
}

// The service may take its time to save a strategy: what the user adds meanwhile is for the next one.
TEST_F (Mine, WorkGoesOnWhileAStrategyIsSaved)
{
    for (const std::string meanwhile : { "nothing", "condition", "dialog" })
    {
        CreateStrategyHome page ("CreateStrategy", {}, {});
        page.tabChanged (nullptr, {}, 0, L"股票筛选");
        choose (page, "均线多头");
        auto& backtest = *test::find<Settings> (page);
        mdlink::market::hold (true);
        save (page, meanwhile.c_str());
        EXPECT_TRUE (backtest.isSaving);
        backtest.onSave();                                      // asks for no name now
        EXPECT_EQ (QNBubble::getInstance()->getText(), utf8 ("策略正在保存，请稍候！"));
        juce::Component dialog;
        if (meanwhile == "condition")
            choose (page, "放量上涨");
        if (meanwhile == "dialog")
        {
            test::show (dialog, 100, 100);
            dialog.enterModalState();
        }
        main->commands.clear();
        mdlink::market::hold (false);
        ASSERT_TRUE (test::waitFor ([&] { return ! backtest.isSaving; }));
        test::runLoop (50);
        EXPECT_EQ (main->commands.isEmpty(), meanwhile != "nothing") << "else the page closes";
        EXPECT_EQ (bool (page.getArchiveData()["unsaved"]), meanwhile == "condition");
    }
}

TEST_F (Mine, AStrategyIsSavedAlsoAfterItsPageHasGone)
{
    for (const std::string answer : { "refused", "lost", "accepted" })
    {
        const auto before = StrategyListMgr::getInstance()->getStrategies().size();
        auto page = std::make_unique<CreateStrategyHome> ("CreateStrategy", juce::String(), BaseComponent::PageState());
        page->tabChanged (nullptr, {}, 0, L"股票筛选");
        choose (*page, "均线多头");
        mdlink::market::hold (true);
        if (answer == "refused")
            services::answerNext ("strategy_mgr::saveStrategy", R"({"code":3})");
        save (*page, answer.c_str());
        const auto left = page->getArchiveData();
        page.reset();
        MyStrategyData::getInstance()->reload();
        EXPECT_EQ (MyStrategyData::getInstance()->getCodes().size(), before) << "a row without a number cannot be used";
        {
            CreateStrategyHome back ("CreateStrategy", {}, [left] { return left; });
            EXPECT_TRUE (test::find<Settings> (back)->isSaving);
        }
        EXPECT_TRUE (left["unsaved"]);
        for (const auto& one : mdlink::market::held())
            if (answer == "lost" && one.operation == "strategy_mgr::saveStrategy")
                mdlink::market::fail (one.id);
        mdlink::market::hold (false);
        ASSERT_TRUE (test::waitFor ([] { return StrategyListMgr::getInstance()->getStrategyById ({}).isEmpty(); }));
        EXPECT_NE (test::waitFor ([&] { return ! left["unsaved"]; }, answer == "refused" ? 100 : 5000), answer == "refused") << answer;
    }
}

// What the user changed before all of it is there would be lost when the rest comes.
TEST_F (Mine, ACopyWaitsForTheSlowestAnswer)
{
    const juce::ScopedValueSetter<int> limit (StrategyList::answerLimit, 100);
    for (const bool isLeft : { false, true })
        for (const std::string last : { "strategy_factor::getXgfactor", "strategy_factor::getBuyPriority", "strategy_factor::getSellRule", "strategy_mgr::getStrategyList" })
        {
            mdlink::market::hold (true);
            StrategyListMgr::releaseInstance();
            StrategyListMgr::getInstance()->requestStrategyList();
            auto page = std::make_unique<CreateStrategyHome> ("CreateStrategy", juce::String(), [] { return copyOf ("s1"); });
            page->setPageProperties ({});
            for (const auto& answer : mdlink::market::held())
                if (answer.operation != last)
                    mdlink::market::release (answer.id);
            mdlink::market::settle();
            test::runLoop (20);
            const auto isThere = [&] { return test::find<FilterConComponent> (*page)->isVisible(); };
            EXPECT_FALSE (isThere()) << last;
            EXPECT_TRUE (test::waitFor ([&] { return saysFailed (*page); })) << last;
            if (isLeft)
            {
                const auto left = page->getArchiveData();
                page.reset();
                mdlink::market::hold (false);
                mdlink::market::settle();
                test::runLoop (20);
                page = std::make_unique<CreateStrategyHome> ("CreateStrategy", juce::String(), [left] { return left; });
                page->setPageProperties ({});
            }
            mdlink::market::hold (false);
            EXPECT_TRUE (test::waitFor (isThere)) << last;
            EXPECT_FALSE (saysFailed (*page)) << last;
            EXPECT_NE (test::find<SignalSelectItem> (*page), nullptr) << last;
            EXPECT_FALSE (page->getArchiveData()["unsaved"]) << last;
        }
}

TEST_F (Mine, ACopyThatDidNotComeIsAskedForAgain)
{
    services::answerNext ("strategy_factor::getSellRule", "", mdlink::indicatorFailed);
    CreateStrategyHome page ("CreateStrategy", {}, [] { return copyOf ("s1"); });
    page.setPageProperties ({});
    EXPECT_TRUE (test::waitFor ([&] { return saysFailed (page); }));
    page.tabChanged (nullptr, {}, 0, L"买入规则");
    EXPECT_TRUE (test::waitFor ([&] { return test::find<FilterConComponent> (page)->isVisible(); }));
    EXPECT_FALSE (saysFailed (page));
}

TEST_F (Mine, WhatWasBegunIsThereWhenItsUserSignsInAgain)
{
    auto page = std::make_unique<CreateStrategyHome> ("CreateStrategy", juce::String(), [] { return copyOf ("s1"); });
    page->setPageProperties ({});
    SignelCom* condition = nullptr;
    ASSERT_TRUE (test::waitFor ([&]
    {
        condition = test::find<SignelCom> (*page, [] (SignelCom& button) { return button.getTitle() == utf8 ("均线多头"); });
        return condition != nullptr && test::find<FilterConComponent> (*page)->isVisible();
    }));
    condition->onClick();
    test::signIn ({}, {});                                          // the broker ends the session, and the page goes
    const auto left = page->getArchiveData();
    page.reset();
    UserInfo visitor;
    visitor.loginType = CUserMgr::visitor;
    CUserMgr::getInstance()->setCurrentUser (visitor);
    EXPECT_TRUE (left["unsaved"]) << "the end of the program would lose it";
    for (const char* user : { "10002", "10001" })
    {
        test::signIn (user);
        CreateStrategyHome next ("CreateStrategy", {}, [left] { return left; });
        next.setPageProperties ({});
        const bool isHis = user == std::string ("10001");
        EXPECT_EQ (bool (left["unsaved"]), isHis) << user;
        EXPECT_EQ (bool (next.getArchiveData()["unsaved"]), isHis) << user;
        EXPECT_EQ (next.getArchiveData()["strategy_id"].toString(), isHis ? "s1" : "") << user;
    }
}

TEST_F (Mine, AStrategyIsCopiedOrDeletedByKeysAlone)
{
    installMyStrategies();
    const auto page = pageServices().panels["MyStrategyDetail"] ({ "MyStrategyDetail", {}, {}, {}, {} });
    test::show (*page, 1280, 700);
    ASSERT_TRUE (test::waitFor ([&] { return page->getPeer()->isFocused(); }));
    for (const auto* button : { "复制并编辑", "删除策略" })
    {
        EXPECT_TRUE (page->keyPressed (juce::KeyPress (juce::KeyPress::tabKey)));      // from the window
        EXPECT_TRUE (test::findButton (*page, utf8 (button))->hasKeyboardFocus (false)) << button;
    }
}

TEST_F (Mine, RulesAreSetByKeysAlone)
{
    CreateStrategyHome page ("CreateStrategy", {}, {});
    page.tabChanged (nullptr, {}, 0, L"卖出规则");
    test::show (page, 1200, 700);
    SignelCom* signal = nullptr;
    ASSERT_TRUE (test::waitFor ([&] { return (signal = test::find<SignelCom> (page, [] (auto& button) { return button.getTitle() == utf8 ("创20日新低"); })) != nullptr; }));
    std::vector<juce::Component*> fields;
    test::find<juce::TextEditor> (*signal->findParentComponentOfClass<SellRuleComponent>(), [&] (auto& field) { return fields.push_back (&field), false; });
    ASSERT_EQ (fields.size(), 5u);
    ASSERT_TRUE (test::waitFor ([&] { fields[0]->grabKeyboardFocus(); return fields[0]->hasKeyboardFocus (false); }));

    const auto tab = [&] { test::press (page, juce::KeyPress (juce::KeyPress::tabKey)); };
    const auto press = [&] (int key) { test::press (page, juce::KeyPress (key)); test::runLoop (20); };
    for (int i = 0; i < 3; ++i)
        tab();
    ASSERT_TRUE (signal->hasKeyboardFocus (false));
    press (juce::KeyPress::spaceKey);
    EXPECT_TRUE (signal->getToggleState());
    press (juce::KeyPress::deleteKey);
    EXPECT_FALSE (signal->getToggleState());
    tab();
    press (juce::KeyPress::spaceKey);                           // 止盈止损
    for (size_t i = 1; i <= fields.size(); ++i)
    {
        tab();
        EXPECT_TRUE (fields[i % fields.size()]->hasKeyboardFocus (false)) << i;
    }
}

// A code that is typed then is for the search: 600000 would make the whole account one share.
TEST_F (Mine, AClickBesideAFieldEndsTypingThere)
{
    CreateStrategyHome page ("CreateStrategy", {}, {});
    test::show (page, 1200, 700);
    for (const auto* tab : { L"买入规则", L"卖出规则" })
    {
        page.tabChanged (nullptr, {}, 0, tab);
        auto* field = test::find<juce::TextEditor> (page, [] (auto& one) { return one.isShowing(); });
        ASSERT_TRUE (test::waitFor ([&] { field->grabKeyboardFocus(); return field->hasKeyboardFocus (false); }));
        test::click (page, { 600, 680 });
        EXPECT_FALSE (field->hasKeyboardFocus (false)) << juce::String (tab);
    }
}
