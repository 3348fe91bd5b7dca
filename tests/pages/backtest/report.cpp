// A back-test from the click to its report, and what the user reads when there is none.

#include <gtest/gtest.h>

#include "data/strategy/CreateStrategyData.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "frame/PageServices.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"
#include "pages/backtest/CStrategyBacktest.h"
#include "pages/backtest/CStrategyBacktestView.h"
#include "widgets/dialogs/QNBubble.h"

namespace services = mdlink::services;

namespace {

juce::String utf8 (const char* text)  { return juce::String::fromUTF8 (text); }

struct Backtests : Page
{
    Backtests()
    {
        test::signIn();

        int loaded = 0;
        holder->onFactorsLoaded = holder->onBuyPrioritiesLoaded = [&] { ++loaded; };
        holder->requestFactorCatalogue();
        holder->requestBuyPriorityCatalogue();
        EXPECT_TRUE (test::waitFor ([&] { return loaded == 2; }));
        holder->onFactorsLoaded = holder->onBuyPrioritiesLoaded = nullptr;
        choose (utf8 ("大于0"));
        holder->setBuyRules ({ {}, utf8 ("开盘买入"), "2", "5", "20", "0" });
        const auto& prices = holder->getBuyPriorityCatalogue().front();
        holder->setBuyPriority (prices.key, prices.items.front());

        view = std::make_unique<CStrategyBacktestView> (holder.get());
        view->onBackTest = [this]
        {
            const auto s = view->getBacktestSettings();
            holder->runBackTest (s.benchmarkCode, test::marketTime (from), test::marketTime (to), s.initialCapital);
        };
        holder->onBackTestAccepted = [this] (auto& id, auto&) { view->startReportWait (id); };
        test::show (*view, 1172, 700);
        run = test::findButton (*view, utf8 ("回测一下"));
    }

    ~Backtests() override
    {
        view = nullptr;
        holder = nullptr;
        StrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
        QNBubble::deleteInstance();
    }

    // The one condition: how much the stocks rose on the day.
    void choose (const juce::String& option)
    {
        for (const auto& group : holder->getFactorCatalogue())
            for (auto factor : group.items)
                if (factor.title == utf8 ("今日涨幅"))
                {
                    std::erase_if (factor.children, [&] (auto& child) { return child.title != option; });
                    holder->addSelectedCondition (group.key, factor);
                }
    }

    // Not as the second click of a double-click.
    void clickRun()
    {
        const juce::Point at (20, 16);
        EXPECT_TRUE (test::waitFor ([&] { return view->getComponentAt (view->getLocalPoint (run, at)) == run; }));
        test::click (*run, at.toFloat());
    }

    bool shows (const juce::String& text) const
    {
        return test::find<juce::Label> (*view, [&] (juce::Label& label) { return label.isShowing() && label.getText().contains (text); }) != nullptr;
    }

    CStrategyBacktest* report() const  { return test::find<CStrategyBacktest> (*view); }

    std::shared_ptr<CreateStrategyData> holder = std::make_shared<CreateStrategyData>();
    std::unique_ptr<CStrategyBacktestView> view;
    juce::Button* run = nullptr;
    std::string from = "2023-07-03 00:00:00", to = "2024-01-04 00:00:00";
};

}

TEST_F (Backtests, ReportComesWithItsTrades)
{
    ASSERT_TRUE (run->isEnabled());
    clickRun();
    ASSERT_TRUE (test::waitFor ([&] { return report() != nullptr && shows (utf8 ("回测周期 2023-07-03 - 2024-01-04")); }, 30000));
    auto& history = *test::find<CStrategyHistoryTrans> (*report());
    ASSERT_TRUE (test::waitFor ([&] { return test::findButton (history, "2") != nullptr; }));
    test::runLoop (300);
    test::keepPicture (test::picture (*view), "backtest");
    test::keepPicture (test::picture (*report()), "backtest-report");

    services::record (true);
    report()->findParentComponentOfClass<juce::Viewport>()->setViewPosition (0, 100000);
    test::click (*test::findButton (history, "2"), { 10, 10 });
    ASSERT_TRUE (test::waitFor ([] { return ! services::calls ("xgcl::getTradeDetailHis").empty(); }));
    auto& table = *test::find<juce::TableListBox> (history);
    table.getHeader().setSortColumnId (8, false);
    ASSERT_TRUE (test::waitFor ([] { return services::calls ("xgcl::getTradeDetailHis").size() == 2; }));
    const auto sorted = services::calls ("xgcl::getTradeDetailHis").back().arguments;
    EXPECT_EQ (sorted[3], "yield");
    EXPECT_EQ (sorted[sorted.size() - 2], "1");                 // from the first page on
    services::record (false);

    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() > 0; }));
    services::answerNext ("xgcl::getTradeDetailHis", "", mdlink::indicatorFailed);
    test::click (*test::findButton (history, "2"), { 10, 10 });
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 0; })) << "trades of another page";
    test::click (table.getHeader(), table.getHeader().getColumnPosition (7).getCentre().toFloat());
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() > 0; })) << "another order asks again";
}

TEST_F (Backtests, ReportBelongsToWhatItWasRunWith)
{
    juce::String from, to;
    test::find<CDoubleDateBar> (*view)->getDateTexts (from, to);
    clickRun();
    const auto isThere = [&] { return report() != nullptr && shows (utf8 ("回测周期 2023-07-03 - 2024-01-04")); };
    ASSERT_TRUE (test::waitFor (isThere, 30000));

    // The next run's period is chosen: the trades of this one stay.
    test::find<CDoubleDateBar> (*view)->setDates ("2023-12-04", "2024-01-04");
    services::record (true);
    test::find<juce::TableListBox> (*report())->getHeader().setSortColumnId (8, false);
    ASSERT_TRUE (test::waitFor ([] { return ! services::calls ("xgcl::getTradeDetailHis").empty(); }));
    const auto asked = services::calls ("xgcl::getTradeDetailHis").back().arguments;
    EXPECT_EQ (asked[5], from.toStdString());
    services::record (false);

    EXPECT_FALSE (shows (utf8 ("策略已修改")));
    auto rules = holder->getBuyRules();
    rules.holdingLimit = "3";
    holder->setBuyRules (rules);
    EXPECT_TRUE (shows (utf8 ("策略已修改")));

    // The user looks at another page and comes back.
    view = nullptr;
    view = std::make_unique<CStrategyBacktestView> (holder.get());
    test::show (*view, 1172, 700);
    EXPECT_TRUE (test::waitFor (isThere));
    EXPECT_TRUE (shows (utf8 ("策略已修改")));
    test::find<CDoubleDateBar> (*view)->getDateTexts (from, to);
    EXPECT_EQ (from, "2023-12-04");
}

TEST_F (Backtests, ARunGoesOnWhileItsUserLooksAtAnotherPage)
{
    BacktestWait::noticeTime = 100;
    for (const bool isBackBefore : { true, false })
    {
        mdlink::market::hold (true);
        clickRun();
        const StrategyNotices notices = *holder;
        view = nullptr;
        holder->setNotices ({});
        const auto accept = []
        {
            mdlink::market::hold (false);
            mdlink::market::settle();
            test::runLoop (20);
        };
        if (! isBackBefore)
            accept();
        holder->onBackTestAccepted = notices.onBackTestAccepted;
        view = std::make_unique<CStrategyBacktestView> (holder.get());
        view->onBackTest = [this] { holder->runBackTest ("SH000300", test::marketTime (from), test::marketTime (to), 100000); };
        test::show (*view, 1172, 700);
        run = test::findButton (*view, utf8 ("回测一下"));
        EXPECT_TRUE (test::findButton (*view, utf8 ("停止回测"))->isVisible()) << isBackBefore;
        if (isBackBefore)
            accept();
        EXPECT_TRUE (test::waitFor ([&] { return report() != nullptr; }, 30000)) << isBackBefore;
    }
}

// A copied strategy is tested as it was.
TEST_F (Backtests, SettingsOfASavedStrategyComeBack)
{
    const BacktestSettings saved { "SZ399006", test::marketTime ("2023-03-01 00:00:00"), test::marketTime ("2023-06-01 00:00:00"), 50000 };
    holder->setBacktestSettings (saved);
    view->showSavedSettings();
    const auto shown = view->getBacktestSettings();
    EXPECT_EQ (shown.benchmarkCode, saved.benchmarkCode);
    EXPECT_EQ (shown.startTime, saved.startTime);
    EXPECT_EQ (shown.initialCapital, saved.initialCapital);
}

TEST_F (Backtests, ErrorEmptyReportAndGivingUpAreToldApart)
{
    const struct { const char* answer; const char* shown; } refusals[] {
        { R"({"code":1,"msg":"参数错误"})", "参数错误" }, { R"({"code":1})", "回测请求失败" }, { "", "回测请求失败" } };
    for (const auto& r : refusals)
    {
        services::answerNext ("strategy_mgr::doBackTest", r.answer);
        clickRun();
        EXPECT_TRUE (test::waitFor ([&] { return shows (utf8 (r.shown)); })) << r.answer;
    }
    EXPECT_EQ (report(), nullptr);

    clickRun();
    test::click (*test::findButton (*view, utf8 ("停止回测")), { 20, 16 });
    EXPECT_TRUE (shows (utf8 ("回测已停止")));
    mdlink::market::settle();                                   // its report is there
    test::runLoop (50);
    EXPECT_EQ (report(), nullptr);
    EXPECT_TRUE (shows (utf8 ("回测已停止")));

    auto& capital = *test::find<juce::TextEditor> (*view);
    capital.setText ("100");
    capital.grabKeyboardFocus();
    test::press (capital, juce::KeyPress (juce::KeyPress::returnKey));
    EXPECT_TRUE (test::waitFor ([&] { return report() != nullptr && shows (utf8 ("资金不足，没有买入")); }, 30000));
    from = "2023-12-30 00:00:00";                               // a weekend
    to = "2023-12-31 00:00:00";
    clickRun();
    EXPECT_TRUE (test::waitFor ([&] { return report() != nullptr && shows (utf8 ("没有已收盘的交易日")); }, 30000));
    from = "2023-07-03 00:00:00";
    to = "2024-01-04 00:00:00";
    capital.setText ("100000");

    holder->clearSelectedConditions();
    EXPECT_FALSE (run->isEnabled());
    choose (utf8 ("自定义"));
    auto factor = holder->getSelectedGroups().front().items.front();
    factor.children.front().minInputValue = "900";              // no stock rises as much
    factor.children.front().maxInputValue = "950";
    holder->addSelectedCondition (holder->getSelectedGroups().front().key, factor);
    clickRun();
    EXPECT_TRUE (test::waitFor ([&] { return report() != nullptr && shows (utf8 ("没有符合条件的交易")); }, 30000));
}

TEST_F (Backtests, ADoubleClickRunsOne)
{
    services::record (true);
    test::doubleClick (*run, { 20, 16 });
    EXPECT_EQ (services::calls ("strategy_mgr::doBackTest").size(), 1u);
    services::record (false);
}

// The user runs one, changes his mind and runs another: what the service says of the first is about other conditions.
TEST_F (Backtests, OnlyTheLatestRunIsShown)
{
    const auto accepted = [] (const char* id) { return std::string (R"({"code":0,"data":{"backtesDocID":")") + id + R"("}})"; };
    const struct { const char* what; bool givenUp; std::string first; } cases[] {
        { "accepted after the second", false, accepted ("b901") }, { "refused after the second", false, R"({"code":3,"msg":"first"})" },
        { "given up, then accepted", true, accepted ("b901") } };
    for (const auto& c : cases)
    {
        mdlink::market::hold (true);
        services::answerNext ("strategy_mgr::doBackTest", c.first);
        clickRun();
        if (c.givenUp)
            test::click (*test::findButton (*view, utf8 ("停止回测")), { 20, 16 });
        services::answerNext ("strategy_mgr::doBackTest", accepted ("b902"));
        clickRun();
        auto held = mdlink::market::held();
        std::erase_if (held, [] (auto& delivery) { return delivery.operation != "strategy_mgr::doBackTest"; });
        ASSERT_EQ (held.size(), 2u) << c.what;
        mdlink::market::release (held[1].id);
        mdlink::market::settle();
        test::runLoop (20);
        mdlink::market::hold (false);
        mdlink::market::settle();
        test::runLoop (20);
        EXPECT_FALSE (shows ("first")) << c.what;

        for (const char* id : { "b901", "b902" })
        {
            StrategySseMgr::getInstance()->notifyListeners ("{\"type\":\"huice\",\"dk\":\"" + CUserMgr::getInstance()->getMacAddress()
                                                            + "\",\"content\":\"{\\\"reportId\\\":\\\"" + id + "\\\",\\\"status\\\":1}\"}");
            EXPECT_EQ (report() != nullptr, id == std::string ("b902")) << c.what << ' ' << id;
        }
    }
}

TEST_F (Backtests, CapitalIsCorrectedWhileItIsTyped)
{
    auto& editor = *test::find<juce::TextEditor> (*view);
    const struct { const char* typed; const char* shown; int capital; bool warning; } cases[] {
        { "0123", "123", 123, false }, { "1500.00", "1500.", 1500, false }, { "123456789", "100000000", 100000000, false }, { "0", "0", 0, true }, { "99", "99", 99, true }, { "100", "100", 100, false } };
    for (const auto& c : cases)
    {
        editor.setText (c.typed);
        EXPECT_TRUE (test::waitFor ([&] { return holder->getInitialCapital() == c.capital; })) << c.typed;
        EXPECT_EQ (editor.getText(), c.shown);
        EXPECT_EQ (shows (utf8 ("请输入100到")), c.warning) << c.typed;
        EXPECT_EQ (run->isEnabled(), ! c.warning);
    }
}
