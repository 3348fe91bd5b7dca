// Running trades and the account: what they leave to whoever comes by while it is locked, and what they change in it.

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/strategy/StrategyTradeHome.h"
#include "pages/strategy/TradeActions.h"
#include "pages/strategy/TradeLogs_Component.h"
#include "pages/strategy/TradeStrategy_Intro.h"
#include "widgets/dialogs/QNBubble.h"

struct TradesOfAnAccount : Account
{
    ~TradesOfAnAccount() override
    {
        trade.setLocked (false);
        StrategyListMgr::releaseInstance();
        TradeStrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
    }

    void enter()
    {
        connectBroker();
        const auto record = user ("80010001", "123456");
        login->loginTradeAccount (&record, true);
        ASSERT_TRUE (result().first);
        trade.startRefresh();
        ASSERT_TRUE (test::waitFor ([this] { return trade.getFundRecord().grossAssetAmt > 0; }));
        trades.requestStrategyList();
        ASSERT_TRUE (test::waitFor ([this] { return trades.isLoaded(); }));
    }

    const test::Theme dark { 0 };
    TradeStrategyListMgr& trades = *TradeStrategyListMgr::getInstance();
};

TEST_F (TradesOfAnAccount, ShowNoResultsAndStartOrLoseNothingWhileItIsLocked)
{
    enter();
    StrategyTradeHome page ("trades", {}, {});
    test::show (page, 1200, 600);
    TradeStrategy_Intro one ("trade", {});
    TradeLogs_Component log ("log", {});
    for (auto* follower : std::initializer_list<BaseComponent*> { &one, &log })
    {
        test::show (*follower, 1200, 600);
        follower->handleMessage (CallsMessage (R"({"FunctionNo":200,"BlockPath":"s1"})"));
    }
    test::findButton (log, L"批量")->triggerClick();
    const auto isShown = [] (juce::Component& in, const wchar_t* figure)
    {
        const auto isName = [=] (auto& label) { return label.getText() == juce::String (figure); };
        auto* card = test::find<NameValueComponent> (in, [&] (auto& c) { return test::find<juce::Label> (c, isName) != nullptr; });
        return card != nullptr && test::find<juce::Label> (*card, [&] (auto& label) { return ! isName (label); })->getText() != "--";
    };
    const auto shown = [&]
    {
        return int (isShown (page, L"总资产(元)")) + isShown (page, L"持仓资金(元)") + isShown (one, L"累计收益率") + test::find<LogViewport> (log)->isVisible();
    };
    ASSERT_TRUE (test::waitFor ([&] { return shown() == 4; })) << shown();
    trade.setLocked (true);
    EXPECT_EQ (shown(), 0);
    test::keepPicture (test::picture (page), "strategies-locked");

    const auto idle = std::ranges::find_if (trades.getStrategies(), [] (auto& one) { return ! one.isRunning(); });
    ASSERT_NE (idle, trades.getStrategies().end());
    for (const auto& [what, act] : { std::pair ("run", std::function<void()> ([&] { runTrade (idle->id); })),
                                     { "delete", [&] { deleteTrade (idle->id); } }, { "delete several", [&] { deleteTrades ({ idle->id }); } } })
    {
        QNBubble::deleteInstance();
        act();
        EXPECT_TRUE (QNBubble::getInstance()->getText().contains (juce::String (L"已锁定"))) << what;
    }
    EXPECT_TRUE (mdlink::services::calls ("tradeStrategy_mgr::oprStrategy").empty());
    trade.setLocked (false);
    EXPECT_TRUE (test::waitFor ([&] { return shown() == 4; })) << shown();
}

TEST_F (TradesOfAnAccount, EndTheirOpenOrdersWhenTheyAreStopped)
{
    enter();
    ASSERT_TRUE (test::waitFor ([this] { return ! trade.getCancellableOrders().empty(); }));
    tellTradeOutcomes();
    trades.stopAllStrategies();
    EXPECT_TRUE (test::waitFor ([this] { return trade.getCancellableOrders().empty(); })) << "the account shows it at once";
}
