#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "frame/PageServices.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/services.h"
#include "pages/strategy/CreateTradeComponent.h"
#include "pages/strategy/CTrustMatch.h"
#include "pages/strategy/LogViewport.h"
#include "pages/strategy/StrategyTradeHome.h"
#include "pages/strategy/TradeActions.h"
#include "pages/strategy/TradeLogs_Component.h"
#include "sys/Clock.h"
#include "sys/gui/FileChoice.h"
#include "widgets/dialogs/QNBubble.h"

namespace services = mdlink::services;
using juce::String;

struct TradePages : testing::Test
{
    TradePages()
    {
        services::record (true);
        signIn ("10001");
    }

    ~TradePages() override
    {
        StrategyListMgr::releaseInstance();
        TradeStrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    static void signIn (const char* id)
    {
        test::signIn (id, id);
    }

    static void load (const char* list)
    {
        services::answerNext ("tradeStrategy_mgr::getStrategyList", list);
        TradeStrategyListMgr::getInstance()->requestStrategyList();
    }

    // Answers the next question with yes, after something else has happened.
    static void meanwhile (std::function<void()> happens)
    {
        juce::Timer::callAfterDelay (100, [happens]
        {
            happens();
            juce::Timer::callAfterDelay (200, []
            {
                if (auto* question = juce::Component::getCurrentlyModalComponent())
                    question->exitModalState (1);
            });
        });
    }

    const test::Theme dark { 0 };
    const test::BuiltInMarket market;
};

constexpr const char* before = R"({"code":0,"data":[{"id":"t1","jymc":"A","zxfa":"s1","yxzt":1,"createTime":2},{"id":"t2","jymc":"B","zxfa":"s2","yxzt":1,"createTime":1}]})";
constexpr const char* after = R"({"code":0,"data":[{"id":"t1","jymc":"A","zxfa":"s1","yxzt":1,"createTime":1},{"id":"t2","jymc":"B","zxfa":"s2","yxzt":1,"createTime":2}]})";

// The question goes on for as long as the user thinks; the list does not wait for him.
TEST_F (TradePages, StopTheTradeThatTheQuestionWasAbout)
{
    auto& trades = *TradeStrategyListMgr::getInstance();
    load (before);
    ASSERT_TRUE (test::waitFor ([&] { return trades.isLoaded(); }));

    meanwhile ([] { load (after); });
    stopTrade ("t1");
    EXPECT_EQ (trades.getStrategies().front().id, "t2") << "another order";
    ASSERT_EQ (services::calls ("tradeStrategy_mgr::oprStrategy").size(), 1u);
    EXPECT_EQ (services::calls ("tradeStrategy_mgr::oprStrategy")[0].arguments[3], "t1");

    meanwhile ([] { signIn ("10002"); });
    stopAllTrades();
    EXPECT_TRUE (services::calls ("tradeStrategy_mgr::stopAllStrategy").empty()) << "these are somebody else's";
}

TEST_F (TradePages, TabLeadsThroughANewTradeToItsConfirmation)
{
    CreateTradeComponent dialog;
    test::show (dialog, 400, 240);
    auto* ok = test::findButton (dialog, L"确 定");
    ok->setEnabled (true);                                      // as with all fields filled in
    ASSERT_TRUE (test::waitFor ([&] { dialog.grabKeyboardFocus(); return dialog.hasKeyboardFocus (true); }));
    for (int field = 0; field < 4; ++field)
        test::press (dialog, juce::KeyPress (juce::KeyPress::tabKey));
    EXPECT_TRUE (ok->hasKeyboardFocus (false));
}

TEST_F (TradePages, AreSortedByTheirColumns)
{
    load (before);
    StrategyTradeHome page ("StrategyTradeHome", {}, {});
    test::show (page, 1500, 800);
    auto& list = *test::find<StrategyRowsView> (page);
    String opened;
    const auto first = [&] { return list.getQuotationData()->codeInList (0); };
    ASSERT_TRUE (test::waitFor ([&] { return list.getQuotationData()->listSize() == 2; }));
    auto& header = test::find<CTableView> (list)->getHeader();
    for (const auto* expected : { "t1", "t2" })                 // the newest first, then the oldest
    {
        test::click (header, header.getColumnPosition (9).getCentre().toFloat());
        EXPECT_TRUE (test::waitFor ([&] { return first() == expected; })) << expected;
    }

    list.onOpenRow = [&] (const String& id) { opened = id; };
    for (int key : { juce::KeyPress::homeKey, juce::KeyPress::downKey, juce::KeyPress::returnKey })
        EXPECT_TRUE (page.keyPressed (juce::KeyPress (key)));
    EXPECT_EQ (opened, "t1") << "keys of the page are for its list";
}

TEST_F (TradePages, ShowTheOrdersAndMatchesOfTheStrategy)
{
    struct Rows final : TradeListPage
    {
        explicit Rows (String& out) : seen (out)        { postCommandMessage (1); }
        void handleCommandMessage (int) override        { if (onLoad) onLoad(); }
        void loadRows (const std::set<String>& keys) override
        {
            seen.clear();
            for (auto& key : keys)
                seen << key << " ";
        }
        String& seen;
    };
    String orders, matches;
    pageServices().makeTodayOrders = [&] { return std::make_unique<Rows> (orders); };
    pageServices().makeTodayMatches = [&] { return std::make_unique<Rows> (matches); };
    services::answerNext ("strategyTrade_data::getOrderListWithStrategy",
                          R"({"data":[{"orderNo":"7","orderDate":"20240105"},{"orderNo":"7","orderDate":"20240105"},{"orderNo":"8","orderDate":""}]})", mdlink::indicatorDone, 9);
    {
        CTrustMatch panel;
        panel.setStrategy ("s1");
        EXPECT_TRUE (test::waitFor ([&] { return orders == "7-20240105 "; })) << orders;
        test::findButton (panel, L"成交")->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return matches == "7-20240105 "; })) << matches;
        for (auto& call : services::calls ("strategyTrade_data::getOrderListWithStrategy"))
            EXPECT_EQ (call.arguments[2], "s1");

        panel.setStrategy ({});                                 // the trade has been deleted
        orders = "none yet";
        test::findButton (panel, L"委托")->triggerClick();
        mdlink::market::settle();
        test::runLoop (50);
        EXPECT_EQ (orders, "none yet") << "orders of a trade that is gone";
    }
    pageServices().makeTodayOrders = {};
    pageServices().makeTodayMatches = {};
}

TEST_F (TradePages, LayOutTheirLogAsFarAsItIsRead)
{
    std::deque<TradeLogRecord> records (120, { "s1", "warning", "a\r\nb", "2024-01-05" });
    const auto pages = TradeLogs_Component::makePages (records);
    ASSERT_EQ (pages.size(), 3u);
    EXPECT_TRUE (pages[0]->getText().startsWith ("2024-01-05 - WARNING - ab\n\n"));
    const int lines[] { 101, 99, 37 };                          // 51, 50 and 19 records, an empty line between them
    for (size_t i = 0; i < 3; ++i)
        EXPECT_EQ (juce::StringArray::fromLines (pages[i]->getText().trimEnd()).size(), lines[i]) << i;

    LogViewport view;
    view.setSize (300, 200);
    view.setPages (pages);
    EXPECT_EQ (view.getShownPages(), 1);
    view.getViewport().setViewPositionProportionately (0, 1);
    EXPECT_EQ (view.getShownPages(), 2);

    // Of a new text as high as the old one the viewport tells nothing.
    const auto line = [] { auto page = std::make_shared<juce::AttributedString>(); page->append ("x", juce::Font (14.0f)); return page; };
    view.setPages ({ line() });
    view.setPages ({ line(), line(), line() });
    EXPECT_EQ (view.getShownPages(), 3);

    TextEntry entry;
    entry.text = std::make_shared<juce::AttributedString>();
    entry.text->append (String::repeatedString (String (L"买"), 400), juce::Font (14.0f));
    entry.layout (300);
    EXPECT_GT (entry.lines.getNumLines(), 10);
    for (int i = 0; i < entry.lines.getNumLines(); ++i)
        EXPECT_LE (entry.lines.getLine (i).getLineBoundsX().getEnd(), 300.0f);
}

TEST_F (TradePages, KeepTheLogLinesThatAreReadInPlace)
{
    const auto log = [] (int lines)
    {
        std::deque<TradeLogRecord> records;
        for (int i = 0; i < lines; ++i)
            records.push_back ({ "s1", "info", String (i) + String::repeatedString (String (L"买入"), i % 20), "2024-01-05" });
        return TradeLogs_Component::makePages (records);
    };
    const auto pixels = [] (LogViewport& view)
    {
        const auto text = view.createComponentSnapshot ({ 285, 100 });                  // without the scroll bar
        juce::MemoryOutputStream data;
        juce::PNGImageFormat().writeImageToStream (text, data);
        return data.getMemoryBlock();
    };
    LogViewport view;
    view.setSize (300, 100);
    view.setPages (log (200));
    for (const int y : { 507, 1800 })                           // within the first page, and further down
    {
        view.getViewport().setViewPosition (0, y);
        const auto read = pixels (view);
        for (const int lines : { 200, 201, 207, 240 })      // no gap between two pages comes into sight
        {
            view.setPages (log (lines));
            EXPECT_EQ (pixels (view), read) << y << ", " << lines;
        }
        view.getViewport().setViewPosition (0, 0);
        view.setPages (log (260));
        EXPECT_EQ (view.getViewport().getViewPositionY(), 0) << "whoever reads the newest goes on with it";
        view.setPages (log (200));
    }
    view.getViewport().setViewPosition (0, 507);
    view.setPages (log (20));
    EXPECT_EQ (view.getViewport().getViewPositionY(), 0) << "another text";
}

TEST_F (TradePages, ExportTheLogThatIsShown)
{
    const auto folder = juce::File::getSpecialLocation (juce::File::tempDirectory).getNonexistentChildFile ("logs", {});
    const auto file = folder.getChildFile ("BatchLog.txt");
    juce::File chosen = file;
    sys::gui::useFileChooser ([&] (bool, auto&&...) { return chosen; });
    services::answerNext ("strategyTrade_data::getTradeLogsWithStrategy", R"({"data":[]})");
    load (R"({"code":0,"data":[{"id":"t1","jymc":"A","zxfa":"s1","yxzt":1,"runTime":1699200000000}]})");
    ASSERT_TRUE (test::waitFor ([] { return TradeStrategyListMgr::getInstance()->findStrategy ("s1").runTime != 0; }));
    TradeLogs_Component page ("TradeLogs", {});
    test::show (page, 800, 600);
    page.handleMessage (CallsMessage (R"({"FunctionNo":200,"BlockPath":"s1"})"));       // runs for two months: a file holds one

    auto& day = *test::find<CDateBarDyna> (page);
    day.marketTimeChanged (sys::now(), true);
    test::click (day, { 20, 10 });
    CCalendar* calendar = nullptr;
    for (int i = 0; i < juce::Desktop::getInstance().getNumComponents() && calendar == nullptr; ++i)
        calendar = test::find<CCalendar> (*juce::Desktop::getInstance().getComponent (i));
    ASSERT_NE (calendar, nullptr);
    for (int i = 0; i < 999 && calendar->prevMonthButton->isEnabled(); ++i)
        calendar->prevMonthButton->onClick();
    EXPECT_EQ (calendar->getCaption(), juce::String (L"2023年11月")) << "its first one";
    calendar->dateSelected (day.getDate());
    auto* log = test::find<LogViewport> (page);
    auto* button = test::findButton (page, L"导出数据");
    mdlink::market::hold (true);
    test::findButton (page, L"批量")->triggerClick();
    button->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText().startsWith (juce::String (L"交易日志尚未加载")); }));
    EXPECT_FALSE (file.exists());
    mdlink::market::hold (false);
    ASSERT_TRUE (test::waitFor ([&] { return test::find<emptyData_Component> (page)->isVisible(); }));
    services::answerNext ("strategyTrade_data::getTradeLogsWithStrategy",               // the trade goes on
                          R"({"data":[{"logLevel":"info","logMessage":"first","queryDate":"09:30"},{"logLevel":"ERROR","logMessage":"second","queryDate":"09:31"}]})",
                          mdlink::indicatorDone, 100);
    ASSERT_TRUE (test::waitFor ([&] { return log->getShownPages() == 1 && log->isVisible(); }));

    const auto clickUntil = [&] (const std::function<bool()>& done)       // the log may just be asked for anew
    {
        return test::waitFor ([&] { if (! done()) button->triggerClick(); return done(); });
    };
    ASSERT_TRUE (clickUntil ([&] { return file.existsAsFile(); }));
    EXPECT_EQ (file.loadFileAsString(), "09:31 - ERROR - second\n\n09:30 - INFO - first\n\n");

    chosen = folder;                                            // cannot be written
    EXPECT_TRUE (clickUntil ([] { return QNBubble::getInstance()->getText() == L"导出失败"; }));
    sys::gui::useFileChooser ({});
    folder.deleteRecursively();
}
