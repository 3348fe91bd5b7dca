// What the pages of running trades leave to whoever comes by while the account is locked.

#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/strategy/StrategyTradeHome.h"
#include "pages/strategy/TradeActions.h"
#include "widgets/dialogs/QNBubble.h"

struct LockedStrategies : Account
{
    ~LockedStrategies() override
    {
        trade.setLocked (false);
        StrategyListMgr::releaseInstance();
        TradeStrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
    }

    const test::Theme dark { 0 };
};

TEST_F (LockedStrategies, ShowNoMoneyAndStartNothing)
{
    connectBroker();
    const auto record = user ("80010001", "123456");
    login->loginTradeAccount (&record, true);
    ASSERT_TRUE (result().first);
    trade.startRefresh();
    ASSERT_TRUE (test::waitFor ([this] { return trade.getFundRecord().grossAssetAmt > 0; }));
    auto& trades = *TradeStrategyListMgr::getInstance();
    trades.requestStrategyList();
    ASSERT_TRUE (test::waitFor ([&] { return trades.isLoaded(); }));

    StrategyTradeHome page ("trades", {}, {});
    test::show (page, 1200, 600);
    const auto assets = [&]
    {
        const auto* card = test::find<NameValueComponent> (page, [] (auto& one) { return test::find<juce::Label> (one, [] (auto& l) { return l.getText() == juce::String (L"总资产(元)"); }) != nullptr; });
        return test::find<juce::Label> (const_cast<NameValueComponent&> (*card), [] (auto& l) { return l.getText() != juce::String (L"总资产(元)"); })->getText();
    };
    EXPECT_NE (assets(), "--");
    trade.setLocked (true);
    EXPECT_EQ (assets(), "--");
    test::keepPicture (test::picture (page), "strategies-locked");

    const auto idle = std::ranges::find_if (trades.getStrategies(), [] (auto& one) { return ! one.isRunning(); });
    ASSERT_NE (idle, trades.getStrategies().end());
    runTrade (idle->id);
    EXPECT_TRUE (QNBubble::getInstance()->getText().contains (juce::String (L"已锁定")));
    EXPECT_TRUE (mdlink::services::calls ("tradeStrategy_mgr::oprStrategy").empty());
    trade.setLocked (false);
    EXPECT_NE (assets(), "--");
}
