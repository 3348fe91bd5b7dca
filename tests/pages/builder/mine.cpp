// The user's saved strategies: their list, and the page of one.

#include <gtest/gtest.h>

#include "data/quotes/TradeCalendar_Mgr.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/page/BaseScrollPage.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "mdlink/services.h"
#include "pages/builder/mine/MyStrategyComponent.h"
#include "pages/builder/mine/XGStrategyDetailComoponent.h"
#include "widgets/dialogs/QNBubble.h"

namespace {

juce::String utf8 (const char* text)  { return juce::String::fromUTF8 (text); }

struct Mine : Page
{
    explicit Mine (int style = 0) : Page (style)
    {
        UserInfo user;
        user.name = "80010001";
        user.id = "10001";
        user.loginType = CUserMgr::accountUser;
        CUserMgr::getInstance()->setCurrentUser (user);
        TradeCalendar_Mgr::getInstance()->start (0);
        StrategyListMgr::getInstance()->requestStrategyList();
        TradeStrategyListMgr::getInstance()->requestStrategyList();
        EXPECT_TRUE (test::waitFor ([] { return StrategyListMgr::getInstance()->isLoaded() && TradeStrategyListMgr::getInstance()->isLoaded(); }));
    }

    ~Mine() override
    {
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
    ComponentRouter::getInstance()->sendMessage (R"({"TO_COMPONENT_NAME":"MyStrategyDetail","FunctionNo":200,"Code":"s2"})");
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
