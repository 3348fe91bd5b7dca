// The terminal with a broker that does as the test says.

#include "data/quotes/TradeCalendar_Mgr.h"
#include "frame/PageServices.h"
#include "frame/page/BaseContent.h"
#include "harness/Account.h"
#include "harness/Find.h"
#include "harness/SignIn.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "mdlink/broker/Schema.h"
#include "mdlink/instruments.h"
#include "mdlink/trade_server.h"
#include "pages/trade/BankTransferAccComponent.h"
#include "pages/trade/COperateSimCancel.h"
#include "pages/trade/COperateSimTradeView.h"
#include "pages/trade/CMarketingCom.h"
#include "pages/trade/CPositionCom.h"
#include "pages/trade/CTodayCommissPage.h"
#include "pages/trade/CTradeCom.h"
#include "pages/trade/HistoryPages.h"
#include "pages/trade/PositionStockComponent.h"
#include "pages/trade/TradeOutcomes.h"
#include "pages/trade/TradePrompt.h"
#include "sys/Clock.h"
#include "widgets/dialogs/QNBubble.h"

using namespace std::chrono_literals;
using mdlink::services::Fault;

namespace {

constexpr std::uint32_t entrust = 0x01010100, cancel = 0x01020100, transfer = 0x01030100, pastOrders = 0x02090100;

struct TradeTerminal : Account
{
    TradeTerminal()
    {
        qntd::setTimes ({ 600ms, 10ms, 50ms, 60s });
        books.set ("80010001", "123456", 500000, { { "SH600000", 1000 }, { "SZ000001", 500 } });
        trade.makeStationText = [] (bool) { return std::string ("PC;test"); };
        trade.refreshPeriod = trade.fillTime = 100000;
        const auto answered = std::make_shared<bool>();             // also by the server that the settings name
        trade.start ([answered] (bool ok) { *answered = ok; });
        trade.connectServer ("127.0.0.1", server.start ("127.0.0.1", 0));
        EXPECT_TRUE (test::waitFor ([&] { return *answered && qntd::isConnected(); }));
        EXPECT_TRUE (signIn ("123456"));
        trade.startRefresh();
        EXPECT_TRUE (test::waitFor ([this] { return trade.getPositionRows().size() == 2 && trade.getFundRecord().cashAvailableAmt == 500000; }));
        terminal = std::make_unique<CTradeCom>();
        test::show (*terminal, 1280, 400);
        pageServices().mainContent = terminal.get();
        EXPECT_TRUE (test::waitFor ([this] { return terminal->getCurrentPage() != nullptr; }));
    }

    ~TradeTerminal() override
    {
        terminal.reset();
        trade.setLocked (false);
    }

    bool signIn (const char* password)
    {
        const auto answer = std::make_shared<int> (-1);             // told again after each cut line
        trade.login ("80010001", password, [answer] (bool ok, auto, auto) { *answer = ok; });
        return test::waitFor ([&] { return *answer >= 0; }) && *answer == 1;
    }

    template <class Page> Page& open (TradeItem item)
    {
        terminal->openMenuItem (item);
        return dynamic_cast<Page&> (*terminal->getCurrentPage());
    }

    // What became of an order: it stands in the window's corner.
    static TradeTipComponent* findOutcome()
    {
        for (int i = juce::Desktop::getInstance().getNumComponents(); --i >= 0;)
            if (auto* tip = dynamic_cast<TradeTipComponent*> (juce::Desktop::getInstance().getComponent (i)); tip != nullptr && tip->isVisible()) return tip;
        return nullptr;
    }

    static juce::String outcome()
    {
        const auto* tip = findOutcome();
        return tip != nullptr ? tip->getText() : juce::String();
    }

    // The next dialogs and outcomes are answered so; what they said stays in `said`.
    void answerDialogs (std::vector<std::pair<int, std::function<void()>>> answers)
    {
        if (answers.empty()) return;
        juce::Timer::callAfterDelay (20, [this, answers]
        {
            auto* dialog = juce::Component::getCurrentlyModalComponent();
            auto* shown = dialog != nullptr ? dialog : findOutcome();
            if (shown == nullptr || shown->getNumChildComponents() == 0) return answerDialogs (answers);
            const auto* view = test::find<juce::TextEditor> (*shown);
            said.add (view != nullptr ? view->getText() : shown->getName());
            if (view != nullptr) { EXPECT_LE (view->getTextHeight(), view->getHeight()) << "a line is cut of: " << view->getText(); }
            if (const auto& before = answers.front().second) before();
            const int result = answers.front().first;
            answerDialogs ({ answers.begin() + 1, answers.end() });
            if (result >= 0 && dialog != nullptr) dialog->exitModalState (result);
            else if (result >= 0)                 test::findButton (*shown, L"确认")->triggerClick();
        });
    }

    std::vector<std::map<std::string, std::string>> arrived (std::uint32_t id) const
    {
        std::vector<std::map<std::string, std::string>> found;
        for (const auto& one : server.seen())
            if (one.id == id) found.push_back (one.fields);
        return found;
    }

    // Fills in the form as it stands and presses its button.
    void submit (juce::Component& page, const char* quantity)
    {
        auto* amount = test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 0; });
        auto* price = test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 2; });
        ASSERT_TRUE (test::waitFor ([&] { return price->getValue() > 0; })) << "the first quote gives the price";
        amount->setValue (juce::String (quantity).getDoubleValue());
        test::findButton (page, L"买入")->triggerClick();
    }

    static void choosePriceType (juce::Component& page, const juce::String& name)
    {
        auto& types = *test::find<juce::ComboBox> (page);
        for (int i = 0; i < types.getNumItems(); ++i)
            if (types.getItemText (i) == name) types.setSelectedItemIndex (i, juce::sendNotificationSync);
    }

    void press (int key)                    { test::press (*terminal, juce::KeyPress (key)); }

    void type (const char* text)
    {
        for (; *text != 0; ++text) test::press (*terminal, juce::KeyPress (*text, {}, juce::juce_wchar (*text)));
        test::runLoop (20);
    }

    static CAddandSubEditor& field (juce::Component& page, int decimals)
    {
        return *test::find<CAddandSubEditor> (page, [decimals] (auto& editor) { return editor.decimals == decimals; });
    }

    const test::Theme theme { 0 };
    mdlink::services::TradeBooks books { {}, "" };
    mdlink::services::TradeServer server { {}, books, "" };
    std::unique_ptr<CTradeCom> terminal;
    juce::StringArray said;
};

}

TEST_F (TradeTerminal, SendsWhatWasConfirmedAndTellsWhatBecameOfIt)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    answerDialogs ({ { 1, {} }, { 1, {} } });
    field (page, 0).takeFocus();
    for (const char key : std::string ("200.6")) test::press (*terminal, juce::KeyPress (key, {}, juce::juce_wchar (key)));
    test::findButton (page, L"买入")->onClick();                     // a busy terminal gets the click in one go with the keys
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2; }));
    EXPECT_TRUE (said[1].startsWith (juce::String (L"买入 600000 ")) && said[1].contains (juce::String (L"数量200股\n委托已提交,合同号是"))) << said[1];
    EXPECT_TRUE (test::find<HistoryEditor> (page)->isEmpty()) << "for the next order";
    ASSERT_EQ (arrived (entrust).size(), 1u);
    const auto order = arrived (entrust).front();
    for (const auto& [field, value] : { std::pair ("secuCode", "600000"), { "exchCode", "SSE" }, { "openCloseFlagCode", "1" }, { "buySellFlagCode", "1" },
                                        { "bizSubTypeCode", "S1" }, { "orderPriceTypeCode", "0" }, { "orderQty", "200" } })
        EXPECT_EQ (order.at (field), value) << field;
    EXPECT_FALSE (order.contains ("marketPriceTypeCode") && ! order.at ("marketPriceTypeCode").empty());

    // Not confirmed: nothing goes out. Refused: the reason. No answer: no word of a failure, and one order at the broker.
    const struct { std::vector<std::pair<int, std::function<void()>>> answers; std::optional<Fault> fault; std::size_t sent; const wchar_t* told; } cases[] = {
        { { { 2, {} } }, {}, 1, L"买入交易确认" },
        { { { 1, {} }, { 1, {} } }, Fault { Fault::refuse, entrust, 1, 0, "251259", "251259" }, 2, L"委托失败！\n原因：账户无交易权限" },
        { { { 1, {} }, { 1, {} } }, Fault { Fault::brokerRefuse, entrust, 1, 0, "-5", "" }, 3, L"委托失败！\n柜台已拒绝，错误代码：-5" },
        { { { 1, {} }, { 1, {} } }, Fault { Fault::brokerRefuse, entrust, 1, 0, "0", "" }, 4, L"委托已提交" },    // without a number
        { { { 1, {} }, { 1, {} } }, Fault { Fault::silence, entrust }, 5, L"委托结果未知，请先查看当日委托，确认后再操作！" },
        { { { 1, {} }, { 1, {} } }, Fault { Fault::dropAfter, entrust }, 6, L"委托结果未知，请先查看当日委托，确认后再操作！" } };
    for (const auto& c : cases)
    {
        ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected() && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        said.clear();
        if (c.fault) server.fault (*c.fault);
        page.getContent().setStockCode ("SH600000");
        answerDialogs (c.answers);
        submit (page, "100");
        ASSERT_TRUE (test::waitFor ([&] { return said.size() == int (c.answers.size()); })) << c.told;
        EXPECT_TRUE (said[said.size() - 1].endsWith (juce::String (c.told))) << said[said.size() - 1];
        test::runLoop (300);
        EXPECT_EQ (arrived (entrust).size(), c.sent) << c.told;
    }
}

TEST_F (TradeTerminal, TheQuestionIsReadWhenItsScreenHasGone)
{
    const auto& screens = juce::Desktop::getInstance().getDisplays();
    if (screens.displays.size() < 2) GTEST_SKIP() << "there is one only";
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    answerDialogs ({ { 0, [&]
    {
        auto& question = *juce::Component::getCurrentlyModalComponent();
        const auto isWhole = [&] { return screens.getRectangleList (true).containsRectangle (question.getScreenBounds()); };
        ASSERT_TRUE (test::waitFor ([&] { return question.getPeer()->isFocused(); }));
        question.setTopLeftPosition (screens.displays[1].userArea.getCentre());
        EXPECT_EQ (std::system ("xrandr --delmonitor right"), 0);
        EXPECT_TRUE (test::waitFor ([&] { return screens.displays.size() == 1 && isWhole(); })) << question.getScreenBounds().toString();
        test::runLoop (300);                                        // the desktop may move it, too
        EXPECT_TRUE (isWhole()) << question.getScreenBounds().toString();
    } } });
    submit (page, "100");
    EXPECT_TRUE (test::waitFor ([this] { return said.size() == 1 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
}

TEST_F (TradeTerminal, TellsWhatBecameOfAnOrderWhoseFormHasGone)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 200 });
    answerDialogs ({ { 1, {} }, { 1, {} } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; }));
    auto* next = test::findButton (open<COperateSimTradeView> (TradeItem::buy), L"买入");
    EXPECT_TRUE (test::waitFor ([&] { return next->getButtonText() == juce::String (L"委托处理中…"); }));
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2; }));
    EXPECT_TRUE (said[1].contains (juce::String (L"委托已提交"))) << said[1];
    EXPECT_EQ (next->getButtonText(), juce::String (L"买入"));

    // Nothing went out at all: said so, and not in the session's own words.
    ASSERT_TRUE (test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }));
    said.clear();
    auto& again = open<COperateSimTradeView> (TradeItem::buy);
    again.getContent().setStockCode ("SH600000");
    answerDialogs ({ { 1, [this] { server.stop(); test::waitFor ([] { return ! qntd::isConnected(); }); } }, { 1, {} } });
    submit (again, "100");
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2; }));
    EXPECT_TRUE (said[1].contains (juce::String (L"未提交"))) << said[1];
}

TEST_F (TradeTerminal, HeldStocksStandInTheOrderThatTheirHeaderShows)
{
    books.set ("80010001", "123456", 500000, { { "SH600000", 100 }, { "SH600001", 100 }, { "SH600002", 100 }, { "SZ000001", 100 }, { "SZ000002", 100 } });
    trade.queryPosition();
    ASSERT_TRUE (test::waitFor ([this] { return trade.getPositionRows().size() == 5; }));
    PositionStockComponent panel ("PositionStockList");
    test::show (panel, 900, 300);
    auto& quotes = *test::find<CQuotationViewBase> (panel)->getQuotationData();
    EXPECT_TRUE (test::waitFor ([&]
    {
        double before = 1e9;
        for (int row = 0; row < 5; ++row)
        {
            const auto* quote = quotes.dynaOf (quotes.getCodeAt (row));
            if (quote == nullptr || quote->changeRatio > before) return false;
            before = quote->changeRatio;
        }
        return true;
    }));
}

TEST_F (TradeTerminal, AnOutcomeTakesNoDigitOfTheNextOrder)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    auto& quantity = field (page, 0);
    quantity.takeFocus();
    const auto type = [&] (int typed)
    {
        ASSERT_EQ (std::system ("xdotool key 1 &"), 0);
        EXPECT_TRUE (test::waitFor ([&] { return quantity.getText().length() == typed; })) << typed;
    };
    tellOutcome ("of the one before", true);
    type (1);
    ASSERT_TRUE (test::waitFor ([] { return findOutcome() != nullptr; }));
    auto& button = *test::findButton (*findOutcome(), L"确认");
    int typed = 1;
    for (const auto& at : { findOutcome()->getScreenPosition() + juce::Point (9, 9), button.getScreenBounds().getCentre() })
        for (const auto* click : { "", " click 1" })                // the display gives keys to what lies under the mouse
        {
            ASSERT_EQ (std::system (("xdotool mousemove " + std::to_string (at.x) + " " + std::to_string (at.y) + click).c_str()), 0);
            test::runLoop (100);
            type (++typed);
        }
    EXPECT_EQ (outcome(), "");
}

TEST_F (TradeTerminal, AnOutcomeStaysUntilItWasReadOrGivesWay)
{
    const auto isTold = [] (const char* text) { return test::waitFor ([=] { return outcome() == text; }); };
    tellOutcome ("sent");
    EXPECT_TRUE (isTold ("sent"));
    test::runLoop (1100);
    tellOutcome ("refused", true);
    EXPECT_TRUE (isTold ("refused")) << "in place of the success";
    tellOutcome ("sent");
    test::runLoop (1100);
    tellOutcome ("unknown", true);
    EXPECT_TRUE (isTold ("refused\nunknown"));
    terminal->showLockScreen();
    EXPECT_EQ (outcome(), "");
    tellOutcome ("late");
    EXPECT_EQ (outcome(), "");
    trade.setLocked (false);
    EXPECT_TRUE (isTold ("refused\nunknown\nlate"));

    // The second click of a double-click leaves the next one unread.
    const auto clicked = juce::Time::getMillisecondCounter();
    test::click (*test::findButton (*findOutcome(), L"确认"), { 5, 5 });
    tellOutcome ("next", true);
    EXPECT_TRUE (isTold ("next"));
    EXPECT_GE (juce::Time::getMillisecondCounter() - clicked, juce::uint32 (juce::MouseEvent::getDoubleClickTimeout()));

    trade.logout ({});
    test::runLoop (100);
    EXPECT_EQ (outcome(), "next") << "the session's end tells nobody what became of his order";
    EXPECT_TRUE (signIn ("123456"));
    EXPECT_TRUE (isTold ("")) << "and the next user nothing of the one before";
}

// The case in which nothing may be repeated: nobody knows what became of the order.
TEST_F (TradeTerminal, ReturnPressedAgainAndAgainSendsOneOrder)
{
    const auto press = [this] { terminal->getPeer()->handleKeyPress (juce::KeyPress (juce::KeyPress::returnKey)); };
    const auto pressOnceCalm = [&]
    {
        test::runLoop (1000);
        press();
    };
    const auto hammer = [&]
    {
        ASSERT_EQ (std::system ("xdotool keydown Return"), 0);
        test::runLoop (1200);                                       // longer than a key waits before it repeats
        const bool isOpen = juce::Component::getCurrentlyModalComponent() != nullptr;
        ASSERT_EQ (std::system ("xdotool keyup Return"), 0);
        ASSERT_TRUE (isOpen) << "one key held down";
        for (int i = 0; i < 5; ++i)
        {
            press();
            test::runLoop (20);
        }
        EXPECT_NE (juce::Component::getCurrentlyModalComponent(), nullptr) << "one key pressed again and again";
        pressOnceCalm();
    };
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto* button = test::findButton (page, L"买入");
    page.getContent().setStockCode ("SH600000");
    server.fault ({ Fault::silence, entrust });
    terminal->getPeer()->grabFocus();
    button->grabKeyboardFocus();                                    // as a click does
    answerDialogs ({ { -1, hammer } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; }));
    said.clear();
    answerDialogs ({ { -1, {} }, { -1, {} } });
    int presses = 0;
    bool isOver = false;
    const std::function<void()> goOn = [&]                          // while it is under way, and when nobody knows what became of it
    {
        const bool isOpen = juce::Component::getCurrentlyModalComponent() != nullptr;
        press();
        if (++presses < 8) button->triggerClick();
        isOver = presses >= 8 && ! isOpen;
        if (! isOver) juce::Timer::callAfterDelay (600, goOn);
    };
    goOn();
    EXPECT_TRUE (test::waitFor ([&] { return isOver; }, 15000));
    EXPECT_TRUE (said[0].contains (juce::String (L"处理中"))) << said[0];
    EXPECT_TRUE (test::find<HistoryEditor> (page)->isEmpty()) << "who wants it twice types it twice";
    EXPECT_EQ (arrived (entrust).size(), 1u);
}

// By somebody who does not look up.
TEST_F (TradeTerminal, TheNextOrderTypedIntoAQuestionConfirmsNothing)
{
    const auto typeOn = [this] (std::vector<int> keys)
    {
        for (const int key : keys)
        {
            terminal->getPeer()->handleKeyPress (juce::KeyPress (key, {}, juce::juce_wchar (key)));
            test::runLoop (450);
        }
    };
    using Key = juce::KeyPress;
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    const auto isOpen = [] { EXPECT_NE (juce::Component::getCurrentlyModalComponent(), nullptr); };
    answerDialogs ({ { 2, [&] { typeOn ({ '6', Key::tabKey, Key::returnKey, Key::tabKey, Key::spaceKey, Key::returnKey }); isOpen(); } } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
    EXPECT_TRUE (arrived (entrust).empty());

    const auto goToButton = [&]
    {
        auto* button = test::findButton (*juce::Component::getCurrentlyModalComponent(), L"买入确认");
        for (int i = 0; i < 5 && ! button->hasKeyboardFocus (false); ++i) typeOn ({ Key::tabKey });
        typeOn ({ Key::spaceKey });
    };
    answerDialogs ({ { -1, goToButton } });
    submit (page, "100");
    EXPECT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; })) << "by the button that Tab leads to";
}

// Nor does what follows a refusal of the form itself change the order that was refused, or search for a stock.
TEST_F (TradeTerminal, TheNextOrderTypedAfterARefusalIsTakenAsOne)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    for (const auto* quantity : { "1000000000", "150" })            // more than the money buys; no whole lot
    {
        page.getContent().setStockCode ("SH600000");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        field (page, 0).setValue (juce::String (quantity).getDoubleValue());
        test::findButton (page, L"买入")->grabKeyboardFocus();
        juce::Timer::callAfterDelay (600, [this] { press (juce::KeyPress::returnKey); });
        press (juce::KeyPress::returnKey);
        test::runLoop (800);
        EXPECT_TRUE (test::waitFor ([&] { return code.hasKeyboardFocus (false); })) << quantity;
        type ("000001");
        EXPECT_EQ (code.getText(), "000001") << quantity;
    }
    EXPECT_TRUE (arrived (entrust).empty());
}

TEST_F (TradeTerminal, AReturnTooManyMakesNoPriceOfTheNextCode)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    page.getContent().setStockCode ("SH600000");
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 500 });
    answerDialogs ({ { 1, {} }, { 1, {} } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([&] { return said.size() == 1 && code.hasKeyboardFocus (false); }));
    press (juce::KeyPress::returnKey);
    type ("000001");
    EXPECT_EQ (code.getText(), "000001");
    press (juce::KeyPress::returnKey);
    EXPECT_TRUE (field (page, 2).hasKeyboardFocus (true)) << "this one leads on";
    EXPECT_TRUE (test::waitFor ([this] { return said.size() == 2; }));
}

TEST_F (TradeTerminal, TakesAWholeOrderByKeysAndIsReadyForTheNext)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    auto& price = field (page, 2);
    auto& quantity = field (page, 0);
    auto* list = test::find<HistoryKeyboardspirit> (page);
    ASSERT_TRUE (code.hasKeyboardFocus (false));
    for (const int key : { juce::KeyPress::returnKey, juce::KeyPress::tabKey })
    {
        type ("600000");
        EXPECT_TRUE (list->isVisible());
        press (key);
        EXPECT_EQ (code.getText(), "600000");
        EXPECT_TRUE (price.hasKeyboardFocus (true)) << key;
        ASSERT_TRUE (test::waitFor ([&] { return price.getValue() > 0; }));
        press (key);
        if (key == juce::KeyPress::returnKey) press (key);          // one too many: there is no quantity yet
        type ("100");
        EXPECT_EQ (quantity.getText(), "100");
        press (key);
        EXPECT_TRUE (test::findButton (page, L"买入")->hasKeyboardFocus (false));
        said.clear();
        answerDialogs ({ { 1, {} }, { 1, {} } });
        press (juce::KeyPress::returnKey);
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        EXPECT_TRUE (test::waitFor ([&] { return code.hasKeyboardFocus (false); })) << "for the next order";
        EXPECT_TRUE (code.isEmpty() && quantity.getText().isEmpty());
        test::runLoop (300);
        EXPECT_TRUE (test::find<CStockInfoFiveTrade> (page)->getLevels().code.empty()) << "its levels follow no stock";
    }
    EXPECT_EQ (arrived (entrust).size(), 2u);

    page.getContent().setStockCode ("SH600000");
    test::find<CStockInfoFiveTrade> (page)->onPriceSelected (price.getValue());
    EXPECT_TRUE (quantity.hasKeyboardFocus (true)) << "how many at that price?";
    for (const auto* part : { L"全仓", L"1/2", L"1/3", L"1/4", L"1/5" })
    {
        test::click (*test::findButton (page, part), { 5, 5 });
        EXPECT_TRUE (quantity.hasKeyboardFocus (true) && ! list->isVisible()) << part;
    }
    code.grabKeyboardFocus();
    EXPECT_FALSE (list->isVisible()) << "nobody types a code";
}

// At the best price of the other side an order is filled, at the best of its own it waits.
TEST_F (TradeTerminal, APriceTypeIsWhatItIsCalled)
{
    for (const auto& [name, isFilled] : { std::pair (L"对手方最优价格", true), { L"本方最优价格", false } })
    {
        auto& page = open<COperateSimTradeView> (TradeItem::buy);
        page.getContent().setStockCode ("SH600000");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        choosePriceType (page, name);
        field (page, 0).setValue (100);
        said.clear();
        answerDialogs ({ { 1, {} }, { 1, {} } });
        test::findButton (page, L"买入")->triggerClick();
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        trade.queryOrder (false);
        EXPECT_TRUE (test::waitFor ([&] { return trade.getTodayOrders().size() == (isFilled ? 1u : 2u) && trade.getCancellableOrders().size() == (isFilled ? 0u : 1u); })) << said[1];
    }
}

TEST_F (TradeTerminal, AShareInItsFirstDaysHasNoLimits)
{
    for (const auto* type : { L"对手方最优价格", L"限价委托" })
    {
        auto& page = open<COperateSimTradeView> (TradeItem::buy);
        page.getContent().setStockCode ("SZ000001");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        auto quote = mdlink::market::quote ("SZ000001");
        quote.five.limitUpPrice = quote.five.limitDownPrice = 0;
        mdlink::market::push<mdlink::FetchFullQuote> ("SZ000001", quote);
        ASSERT_TRUE (test::waitFor ([&] { return test::find<CStockInfoFiveTrade> (page)->getLevels().limitUpPrice == 0; }));
        choosePriceType (page, type);
        field (page, 0).setValue (100);
        said.clear();
        answerDialogs ({ { 1, {} }, { 1, {} } });
        test::findButton (page, L"买入")->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return said.size() == 2; })) << said[0];
    }
    EXPECT_EQ (arrived (entrust).size(), 2u);
}

TEST_F (TradeTerminal, AQuantityOfAnyLengthStaysAsTypedAndIsRefused)
{
    for (const auto& [item, button, refusal] : { std::tuple (TradeItem::buy, L"买入", L"超出最大可买数量"), { TradeItem::sell, L"卖出", L"超出最大可卖数量" } })
    {
        auto& page = open<COperateSimTradeView> (item);
        page.getContent().setStockCode ("SH600000");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        for (const auto* typed : { "1000000", "100000000000000000000000000000" })
        {
            field (page, 0).clear();
            field (page, 0).takeFocus();
            type (typed);
            EXPECT_EQ (field (page, 0).getText(), typed);
            QNBubble::getInstance()->setVisible (false);
            test::findButton (page, button)->onClick();
            EXPECT_TRUE (QNBubble::getInstance()->isVisible());
            EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (refusal)) << typed;
        }
    }
    auto& quantity = field (*terminal->getCurrentPage(), 0);
    quantity.clear();
    test::find<juce::TextEditor> (quantity)->insertTextAtCaret ("100.00");         // from a table
    EXPECT_TRUE (test::waitFor ([&] { return quantity.getText() == "100"; })) << quantity.getText();
    EXPECT_TRUE (arrived (entrust).empty());
}

// Whoever types faster than the market answers.
TEST_F (TradeTerminal, TheFirstQuoteLeavesAloneWhatIsBeingTyped)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& price = field (page, 2);
    const auto quote = [&] (const char* code)
    {
        mdlink::market::hold (false);
        EXPECT_TRUE (test::waitFor ([&] { return test::find<CStockInfoFiveTrade> (page)->getLevels().code == code; }));
        test::runLoop (50);
    };
    mdlink::market::hold (true);
    type ("600000");
    press (juce::KeyPress::returnKey);
    press (juce::KeyPress::tabKey);
    type ("1");
    quote ("SH600000");
    type ("00");
    EXPECT_GT (price.getValue(), 0);
    EXPECT_EQ (field (page, 0).getText(), "100");

    mdlink::market::hold (true);
    page.getContent().setStockCode ("SZ000001");
    price.takeFocus();
    quote ("SZ000001");
    type ("9.9");
    EXPECT_EQ (price.getText(), "9.9") << "in place of the quote's, not behind it";
}

TEST_F (TradeTerminal, AnAccountIsCalledMissingOnlyWhenTheBrokerHasNone)
{
    constexpr std::uint32_t accounts = 0x02030100;
    const mdlink::services::broker::Values shenzhen { { "secuAcctCode", "0800100010" }, { "exchCode", "SZSE" } };
    const auto list = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (accounts), { "0", "", {}, { shenzhen } }, "");
    const std::pair<Fault, const wchar_t*> cases[] = { { { .kind = Fault::refuse, .id = accounts, .times = -1, .code = "5", .text = "busy" }, L"未能从交易服务器取得数据" },
                                                       { { .kind = Fault::brokenBody, .id = accounts, .times = -1, .text = list }, L"未开立上海A股账户" } };
    for (const auto& [fault, told] : cases)
    {
        trade.logout ({});
        server.clearFaults();
        server.fault (fault);
        EXPECT_TRUE (signIn ("123456"));
        trade.startRefresh();
        ASSERT_TRUE (test::waitFor ([this] { return trade.getFundRecord().cashAvailableAmt > 0; }));
        auto& page = open<COperateSimTradeView> (TradeItem::buy);
        page.getContent().setStockCode ("SH600000");
        said.clear();
        answerDialogs ({ { 1, {} } });
        submit (page, "100");
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1; })) << told;
        EXPECT_TRUE (said[0].startsWith (juce::String (told))) << said[0];
    }
}

// None before the auction, and none of yesterday evening in the morning.
TEST_F (TradeTerminal, ThePriceThatTheFormFillsInIsOneOfToday)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& price = field (page, 2);
    const auto at = [&] (const char* time)
    {
        mdlink::market::setClock (test::marketTime (time));
        EXPECT_TRUE (test::waitFor ([&]
        {
            const auto now = fiveLevelsOf (mdlink::market::quote ("SH600000")), shown = test::find<CStockInfoFiveTrade> (page)->getLevels();
            return shown.time == now.time && shown.sellPrices[0] == now.sellPrices[0];
        })) << time;
        test::runLoop (50);
        return price.getText();
    };
    mdlink::market::setClock (test::marketTime ("2024-01-08 09:05:00"));
    page.getContent().setStockCode ("SH600000");
    EXPECT_EQ (at ("2024-01-08 09:06:00"), "");
    const auto first = at ("2024-01-08 10:00:00");
    EXPECT_GT (first.getDoubleValue(), 0);
    EXPECT_EQ (at ("2024-01-08 14:00:00"), first);
    EXPECT_EQ (at ("2024-01-09 09:05:00"), first);
    const auto next = at ("2024-01-09 10:00:00");
    EXPECT_NE (next, first);
    price.takeFocus();
    type (first.toRawUTF8());
    EXPECT_EQ (at ("2024-01-10 10:00:00"), first) << "the user's own";
}

TEST_F (TradeTerminal, WhatIsHalfTypedGoesOnAfterANotice)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    auto& quantity = field (page, 0);
    for (const auto& [before, after] : { std::pair ("1", "100"), { "", "00" } })
    {
        quantity.setValue (200);
        quantity.takeFocus();
        type (before);
        answerDialogs ({ { 1, {} } });
        showTradePrompt ("?");
        ASSERT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (true); }));
        test::runLoop (100);
        type ("00");
        EXPECT_EQ (quantity.getText(), juce::String (after) == "00" ? "0" : after) << "what was marked still is";
    }
}

TEST_F (TradeTerminal, ACodeChoosesItsOwnStock)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    auto& list = *test::find<HistoryKeyboardspirit> (page);
    const auto isChosen = [&] { return test::find<CStockInfoFiveTrade> (page)->getStockCode(); };
    type ("60000");                                                 // its list is there
    code.setText (" 000001\n", false);                              // a busy terminal hears later that something was pasted
    press (juce::KeyPress::returnKey);
    EXPECT_EQ (isChosen(), "SZ000001");
    EXPECT_EQ (code.getText(), "000001");

    code.grabKeyboardFocus();
    type ("60000");
    press (juce::KeyPress::downKey);
    press (juce::KeyPress::returnKey);
    EXPECT_EQ (isChosen(), "SH600001") << "the marked row";

    // By mouse: one click takes a row, the second one of a double-click hits nothing, and the keys are where the next one belongs.
    code.grabKeyboardFocus();
    type ("60000");
    const auto at = terminal->getLocalPoint (&list, juce::Point<float> (60, 2 * 24 + 12));
    for (int i = 0; i < 2; ++i) test::click (*terminal, at);
    EXPECT_EQ (isChosen(), "SH600002");
    EXPECT_FALSE (list.isVisible());
    EXPECT_TRUE (field (page, 0).hasKeyboardFocus (true));
    for (int i = 0; i < 2; ++i)                                     // the box has the keys already the second time
    {
        test::click (code, { 60, 10 });
        test::runLoop (juce::MouseEvent::getDoubleClickTimeout() + 50);
        EXPECT_EQ (code.getHighlightedText(), "600002");
    }

    const juce::String told (L"“999999”未找到匹配项");
    for (const auto& goOn : std::initializer_list<std::function<void()>> { [&] { press (juce::KeyPress::returnKey); }, [&] { test::findButton (page, L"买入")->onClick(); } })
    {
        code.grabKeyboardFocus();
        code.selectAll();
        type ("999999");
        QNBubble::getInstance()->setVisible (false);
        goOn();
        EXPECT_TRUE (QNBubble::getInstance()->isVisible());
        EXPECT_EQ (QNBubble::getInstance()->getText(), told);
        EXPECT_EQ (code.getText(), "999999");
    }
}

// A busy terminal gets several keys in one go.
TEST_F (TradeTerminal, KeysThatComeAllAtOnceMakeTheSameOrder)
{
    const auto typeAtOnce = [this] (const char* text)
    {
        for (; *text != 0; ++text) test::press (*terminal, juce::KeyPress (*text, {}, juce::juce_wchar (*text)));
    };
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 2).takeFocus();
    typeAtOnce ("9.9");
    press (juce::KeyPress::tabKey);
    typeAtOnce ("1200");
    test::runLoop (50);
    EXPECT_EQ (field (page, 2).getText(), "9.9");
    EXPECT_EQ (field (page, 0).getText(), "1200");

    auto& code = *test::find<HistoryEditor> (page);
    code.grabKeyboardFocus();
    for (const auto& goOn : std::initializer_list<std::function<void()>> { [&] { press (juce::KeyPress::returnKey); }, [&] { test::findButton (page, L"买入")->onClick(); } })
    {
        page.getContent().setStockCode ("SH600000");
        code.insertTextAtCaret ("000001");                          // pasted
        goOn();
        EXPECT_EQ (test::find<CStockInfoFiveTrade> (page)->getLevels().code, "") << "the form shows " << code.getText();
    }
}

TEST_F (TradeTerminal, OnlyTheLeftButtonOpensASale)
{
    auto& page = open<CPositionCom> (TradeItem::positions);
    ASSERT_TRUE (test::waitFor ([&] { return test::find<CHoldTable> (page)->getNumRows() == 2; }));
    auto* rows = test::find<juce::TableListBox> (page);
    const auto at = terminal->getLocalPoint (rows, rows->getCellPosition (3, 0, true).getCentre().toFloat());
    for (const auto button : { juce::ModifierKeys::rightButtonModifier, juce::ModifierKeys::leftButtonModifier })
    {
        EXPECT_NE (dynamic_cast<CPositionCom*> (terminal->getCurrentPage()), nullptr);
        test::click (*terminal, at, button);
        test::runLoop (50);
    }
    ASSERT_NE (dynamic_cast<COperateSimTradeView*> (terminal->getCurrentPage()), nullptr);
    test::click (*terminal, at);                                    // the second one of a double-click
    EXPECT_TRUE (field (*terminal->getCurrentPage(), 0).hasKeyboardFocus (true)) << "it brings its stock: how many?";
}

TEST_F (TradeTerminal, AHeldStocksFiguresStandUnderTheirCaptions)
{
    auto& table = *test::find<CHoldTable> (open<CPositionCom> (TradeItem::positions));
    const auto shown = [&] (const wchar_t* caption)
    {
        const auto& header = table.getListBox().getHeader();
        for (int i = 0; i < header.getNumColumns (false); ++i)
            if (header.getColumnName (header.getColumnIdOfIndex (i, false)) == juce::String (caption)) return table.getRows()[0][std::size_t (i)].text.getDoubleValue();
        return 0.0;
    };
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 2 && shown (L"当前价") > 0; }));
    const double quantity = shown (L"证券数量"), price = shown (L"当前价"), cost = shown (L"成本价");
    EXPECT_EQ (quantity, 1000);
    EXPECT_NEAR (shown (L"最新市值"), quantity * price, 0.01);
    EXPECT_NEAR (shown (L"浮动盈亏"), quantity * (price - cost), quantity * 0.0051);       // the cost is rounded
    EXPECT_NEAR (shown (L"盈亏比例%"), 100 * (price / cost - 1), 0.1);
}

TEST_F (TradeTerminal, ATransferCarriesThePasswordThatItAsksFor)
{
    auto& form = *test::find<AccountTrade> (open<BankTransferAccComponent> (TradeItem::transfer));
    bool isBankThere = false;                                       // the page has asked for it first
    trade.queryBankAcct ([&] (bool success, const std::string&, auto&) { isBankThere = success; });
    ASSERT_TRUE (test::waitFor ([&] { return isBankThere; }));
    for (const bool toBroker : { true, false })
    {
        form.setDirection (toBroker);
        const bool asksForTheBanks = test::find<juce::Label> (form, [] (auto& label) { return label.getText() == juce::String (L"银行密码"); }) != nullptr;
        for (const auto& [hidden, typed] : { std::pair (false, "100"), { true, toBroker ? "888888" : "123456" } })
            test::find<juce::TextEditor> (form, [hidden] (auto& editor) { return (editor.getPasswordCharacter() != 0) == hidden; })->setText (typed);
        if (! toBroker) server.fault ({ Fault::silence, transfer });
        answerDialogs ({ { 1, {} }, { 1, {} } });
        test::findButton (form, L"转账")->triggerClick();
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        EXPECT_FALSE (said[1].contains (juce::String (L"失败"))) << said[1];             // nor is it known of the one without an answer
        said.clear();
        EXPECT_EQ (! arrived (transfer).back()["bankPassword"].empty(), asksForTheBanks);
    }
}

TEST_F (TradeTerminal, PastOrdersAreOfManyDaysAndLeadToTheirStock)
{
    struct Main : BaseComponent
    {
        using BaseComponent::BaseComponent;
        void handleMessage (const juce::Message& message) override  { text = static_cast<const CallsMessage&> (message).text; }
        juce::String text;
    } main ("MAINCOMPONENT", {});
    books.addPast ("80010001", 45);
    auto& table = *test::find<CPositionTable> (open<CHisCommissPage> (TradeItem::pastOrders));
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() > 0; }));
    const auto asked = arrived (pastOrders).back();
    EXPECT_LT (asked.at ("startDate"), asked.at ("endDate"));
    table.onCellDoubleClicked ({}, 0);
    ASSERT_TRUE (test::waitFor ([&] { return main.text.isNotEmpty(); }));
    EXPECT_TRUE (juce::JSON::parse (main.text)["Code"].toString().endsWith (table.getRows()[0][2].text)) << main.text;
}

// In a terminal left on over night, yesterday's orders are those of today's list no longer.
TEST_F (TradeTerminal, PastOrdersReachToYesterdayInTheMorning)
{
    auto& calendar = *TradeCalendar_Mgr::getInstance();
    calendar.start (1);
    const auto isDay = [&] (const char* day)
    {
        mdlink::market::setClock (test::marketTime (std::string (day) + " 09:00:00"));
        return test::waitFor ([&] { return calendar.getLatestTradeDay() == test::marketTime (std::string (day) + " 00:00:00"); });
    };
    ASSERT_TRUE (isDay ("2024-01-08"));
    auto& page = open<CHisCommissPage> (TradeItem::pastOrders);
    const auto lastDays = [this]
    {
        juce::StringArray days;
        for (const auto& one : arrived (pastOrders)) days.add (one.at ("endDate"));
        return days.joinIntoString (" ");
    };
    ASSERT_TRUE (isDay ("2024-01-09"));
    EXPECT_TRUE (test::waitFor ([&] { return lastDays() == "20240107 20240108"; })) << lastDays();

    auto& bar = *test::find<CDateBar> (page);
    bar.setDate (Date (2024, 1, 2));                                // the user looks at other days
    ASSERT_TRUE (isDay ("2024-01-10"));
    test::runLoop (100);
    EXPECT_EQ (lastDays(), "20240107 20240108");
    test::click (bar, { 20, 10 });
    ASSERT_TRUE (test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() != nullptr; }));
    test::click (*test::find<CGregorianCalendarCell> (*juce::Component::getCurrentlyModalComponent(), [] (auto& cell) { return cell.getDay() == 9; }), { 20, 12 });
    EXPECT_TRUE (test::waitFor ([&] { return bar.getDateText() == "20240109" && juce::Component::getCurrentlyModalComponent() == nullptr; }));

    server.fault ({ .kind = Fault::refuse, .id = pastOrders, .code = "5", .text = "busy" });
    page.reload();
    EXPECT_TRUE (test::waitFor ([&] { return test::find<juce::Label> (page, [] (auto& label) { return label.getText().endsWith ("busy"); }) != nullptr; }));
    EXPECT_EQ (juce::Component::getCurrentlyModalComponent(), nullptr) << "it stands in no order's way";
    terminal.reset();
    TradeCalendar_Mgr::releaseInstance();
}

TEST_F (TradeTerminal, NoQuestionOpensBeforeARefusalWasRead)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 0).setValue (100);
    auto* button = test::findButton (page, L"买入");
    for (const auto* text : { "refused", "sent" }) tellOutcome (text, text == juce::String ("refused"));
    const auto others = [&]
    {
        tellOutcome ("meanwhile", true);
        EXPECT_EQ (outcome(), "");
    };
    answerDialogs ({ { 0, {} } });
    button->onClick();
    EXPECT_TRUE (test::waitFor ([] { return outcome() == "refused\nsent"; })) << "back to the form, and unread";
    juce::Timer::callAfterDelay (50, [&] { answerDialogs ({ { 1, others }, { 1, {} }, { 2, {} } }); });
    button->onClick();
    EXPECT_EQ (said.joinIntoString (" "), juce::String (L"refused\nsent refused\nsent meanwhile 买入交易确认"));
    test::runLoop (100);
    EXPECT_EQ (outcome(), "");
}

TEST_F (TradeTerminal, TheNextOrderWaitsForTheAnswerToTheLast)
{
    qntd::setTimes ({ 10s, 10ms, 50ms, 60s });                      // there is time to type the next one on a busy machine, too
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 2000 });
    answerDialogs ({ { 1, {} } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; }));
    page.getContent().setStockCode ("SH600000");
    const auto waits = [&]
    {
        auto* dialog = juce::Component::getCurrentlyModalComponent();
        const auto text = [dialog] { return test::find<juce::TextEditor> (*dialog)->getText(); };
        auto* confirm = test::findButton (*dialog, L"确认");
        EXPECT_TRUE (text().contains (juce::String (L"处理中"))) << text();
        test::runLoop (450);
        confirm->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return text().contains (juce::String (L"委托已提交")); })) << text();
        EXPECT_TRUE (dialog->isCurrentlyModal());
        const auto picture = test::picture (*dialog);
        test::keepPicture (picture, "trade-answered");
        EXPECT_TRUE (test::hasColour (picture, juce::Colour (0xff555555)));
        test::runLoop (450);
        confirm->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return ! dialog->isCurrentlyModal(); }));
    };
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 0).setValue (200);
    answerDialogs ({ { -1, waits }, { 1, {} } });
    test::findButton (page, L"委托处理中…")->triggerClick();
    EXPECT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 2; }));
}

TEST_F (TradeTerminal, WhoGoesBackWhileAnOrderIsUnderWayFindsNoneToSendTwice)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto* button = test::findButton (page, L"买入");
    page.getContent().setStockCode ("SH600000");
    server.fault ({ Fault::silence, entrust });
    answerDialogs ({ { 1, {} } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; }));
    answerDialogs ({ { 0, {} } });
    button->onClick();
    ASSERT_TRUE (test::waitFor ([] { return outcome().contains (juce::String (L"结果未知")); }));
    EXPECT_TRUE (test::find<HistoryEditor> (page)->isEmpty());
}

TEST_F (TradeTerminal, AnotherStockTakesNothingFromTheOneBefore)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto* price = test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 2; });
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return price->getValue() > 0; }));
    mdlink::market::hold (true);                                    // no quote of the next one
    page.getContent().setStockCode ("SZ000001");
    test::runLoop (50);
    EXPECT_EQ (price->getValue(), 0);
    price->setValue (10);
    answerDialogs ({ { 1, {} } });
    test::find<CAddandSubEditor> (page, [] (auto& editor) { return editor.decimals == 0; })->setValue (100);
    test::findButton (page, L"买入")->triggerClick();
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1; }));
    EXPECT_TRUE (said[0].contains (juce::String (L"涨跌停"))) << said[0];
    mdlink::market::hold (false);
    EXPECT_TRUE (arrived (entrust).empty());
    auto* levels = test::find<CStockInfoFiveTrade> (page);
    ASSERT_TRUE (test::waitFor ([&] { return levels->getLevels().code == "SZ000001"; }));
    test::runLoop (50);
    EXPECT_EQ (price->getValue(), 10) << "the first quote comes after the user has typed his price";

    auto* code = test::find<HistoryEditor> (page);
    for (const auto& key : { juce::KeyPress (juce::KeyPress::returnKey), juce::KeyPress ('6', {}, '6') }) code->keyPressed (key);
    EXPECT_EQ (code->getText(), "6") << "after a Return too many, too, the next code takes the place of this one";

    page.getContent().setStockCode ("SH900901");                    // the account pays in yuan
    test::findButton (page, L"买入")->triggerClick();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == juce::String (L"暂不支持买卖B股"); }));
}

TEST_F (TradeTerminal, CancelsTheOrderThatWasAskedAbout)
{
    const auto place = [this] (const char* code, const char* exchange)
    {
        qntd::EntrustOrderInfo order;
        order.operatorInfo = trade.getOperatorInfo();
        order.orderReffCode = "T" + std::to_string (arrived (entrust).size());
        order.exchCode = exchange;
        order.secuCode = code;
        order.secuAcctCode = trade.findShareholderAccount (exchange == std::string ("SSE") ? "SH600000" : "SZ000001").secuAcctCode;
        order.openCloseFlagCode = order.buySellFlagCode = order.hedgeFlagCode = "1";
        order.bizSubTypeCode = "S1";
        order.orderPriceTypeCode = "0";
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, (exchange == std::string ("SSE") ? "SH" : "SZ") + std::string (code), 0);
        order.orderNetPrice = info.limitDown;                       // nobody sells so low
        order.orderQty = 100;
        std::string number;
        trade.entrustOrder (order, [&] (bool, auto&, const EntrustOrderResp& answer) { number = answer.orderNO; });
        EXPECT_TRUE (test::waitFor ([&] { return ! number.empty(); }));
        trade.queryOrder (false);
        EXPECT_TRUE (test::waitFor ([&] { return std::ranges::any_of (trade.getCancellableOrders(), [&] (auto& o) { return o.orderNO == number; }); }));
        return number;
    };
    const auto first = place ("600000", "SSE");
    auto& page = open<COperateSimCancel> (TradeItem::cancel);
    auto& table = *test::find<COperateSimCancelTable> (page);
    ASSERT_EQ (table.getNumRows(), 1);
    table.setAllChecked (true);

    // A newer order takes its place in the list while the question is open.
    answerDialogs ({ { 1, [&] { place ("000001", "SZSE"); EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 2; })); } } });
    table.cancelChecked();
    ASSERT_TRUE (test::waitFor ([this] { return arrived (cancel).size() == 1; }));
    EXPECT_TRUE (said[0].contains (juce::String (first)));
    EXPECT_EQ (arrived (cancel).front().at ("orderNo"), first);
    EXPECT_EQ (arrived (cancel).front().at ("exchCode"), "SSE");
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1; })) << "the other one stays";

    place ("600000", "SSE");
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 2; }));
    test::findButton (page, L"全选中")->onClick();
    page.takeFocus();
    said.clear();
    const auto last = [&] { place ("600000", "SSE"); EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 3; })); };
    answerDialogs ({ { 1, last }, { 1, {} } });
    press (juce::KeyPress::returnKey);
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1; })) << "each of them";
    EXPECT_TRUE (test::waitFor ([&] { return page.hasKeyboardFocus (true); })) << "back from the question";
    press (juce::KeyPress::returnKey);
    ASSERT_EQ (said.size(), 2);
    EXPECT_TRUE (said[1].startsWith (juce::String (L"请选择"))) << said[1];
}

// The broker numbers each day anew: what was ticked or asked about yesterday is no order of today.
TEST_F (TradeTerminal, CancelsNothingOfAnotherDay)
{
    auto& page = open<COperateSimCancel> (TradeItem::cancel);
    auto& table = *test::find<COperateSimCancelTable> (page);
    const auto showDay = [&] (const char* day, const char* code, const char* side)
    {
        const mdlink::services::broker::Values order { { "orderNO", "5001" }, { "orderDate", day }, { "exchCode", "SSE" }, { "secuCode", code },
                                                       { "secuAcctCode", "A800100010" }, { "openCloseFlagCode", side }, { "orderStatusCode", "2" } };
        const auto& answer = *mdlink::services::broker::findMessage (0x02050100);
        server.clearFaults();
        server.fault ({ .kind = Fault::brokenBody, .id = 0x02050100, .times = -1, .text = mdlink::services::broker::encodeAnswer (answer, { "0", "", {}, { order } }, "") });
        trade.queryOrder (false);
        ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1 && table.getRows()[0][1].text == day; }));
    };
    showDay ("20240105", "600000", "1");
    table.setAllChecked (true);
    answerDialogs ({ { 1, [&] { showDay ("20240108", "600000", "A"); } }, { 1, {} }, { 1, {} } });
    table.cancelChecked();                                          // the day changes while its question is open
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 2; }));
    EXPECT_TRUE (said[1].contains ("5001")) << said[1];
    table.cancelChecked();
    ASSERT_EQ (said.size(), 3);
    EXPECT_TRUE (said[2].startsWith (juce::String (L"请选择"))) << said[2];
    test::runLoop (100);
    EXPECT_TRUE (arrived (cancel).empty());
}

TEST_F (TradeTerminal, TheRefreshButtonAsksTheBrokerOnce)
{
    terminal->openMenuItem (TradeItem::orders);
    ASSERT_TRUE (test::waitFor ([this] { return ! arrived (0x02010100).empty(); }));
    test::runLoop (100);
    const auto before = arrived (0x02050100).size();
    server.fault ({ .kind = Fault::late, .id = 0x02020100, .value = 200 });
    for (int i = 0; i < 3; ++i) test::findButton (*terminal, L"刷新")->onClick();
    test::runLoop (500);
    EXPECT_EQ (arrived (0x02050100).size(), before + 1);
}

// Its second click meets whatever row lies below the dialog.
TEST_F (TradeTerminal, ADoubleClickOnAConfirmationOpensNoChart)
{
    auto& page = open<CPositionCom> (TradeItem::positions);
    int charts = 0;
    terminal->onChartWanted = [&] { ++charts; };
    answerDialogs ({ { 1, {} } });
    showTradePrompt ("?", true);
    page.onRowClick ("SH600000");
    EXPECT_EQ (charts, 0);
    test::runLoop (juce::MouseEvent::getDoubleClickTimeout() + 50);
    page.onRowClick ("SH600000");
    EXPECT_EQ (charts, 1);
}

// It would take the keys.
TEST_F (TradeTerminal, AClickOnAHeldStockOpensNoChartWhileAnOrderIsTyped)
{
    auto& page = open<COperateSimTradeView> (TradeItem::sell);
    int charts = 0;
    terminal->onChartWanted = [&] { ++charts; };
    ASSERT_TRUE (test::waitFor ([&] { return test::find<CHoldTable> (page)->getNumRows() == 2; }));
    auto* rows = test::find<juce::TableListBox> (page);
    const auto at = rows->getCellPosition (1, 0, true).getCentre().toFloat();
    for (auto* next : std::initializer_list<juce::Component*> { test::find<HistoryEditor> (page), test::findButton (page, L"卖出"), nullptr })
    {
        test::click (*rows->getComponentAt (at), rows->getComponentAt (at)->getLocalPoint (rows, at));
        if (next != nullptr) next->grabKeyboardFocus();
        test::runLoop (juce::MouseEvent::getDoubleClickTimeout() + 100);
        EXPECT_EQ (charts, next != nullptr ? 0 : 1);
    }
}

TEST_F (TradeTerminal, NoQuestionOutlivesTheSession)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    answerDialogs ({ { -1, [this]
    {
        server.fault ({ .kind = Fault::refuse, .id = 0x03010100, .code = "-61", .text = "-61" });
        server.dropAll();
    } } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1; }));
    EXPECT_TRUE (test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }));
    EXPECT_TRUE (trade.getOperatorInfo().operatorCode.empty());
    EXPECT_TRUE (arrived (entrust).empty());
    if (auto* dialog = juce::Component::getCurrentlyModalComponent()) dialog->exitModalState (0);
}

// Whoever looks there whether his order went out must not take an old list for the answer.
TEST_F (TradeTerminal, EachPageSaysThatItsListMayBeOld)
{
    const std::pair<TradeItem, std::uint32_t> pages[] { { TradeItem::orders, 0x02050100 }, { TradeItem::cancel, 0x02050100 }, { TradeItem::matches, 0x02040100 },
                                                        { TradeItem::positions, 0x02010100 }, { TradeItem::positions, 0x02020100 }, { TradeItem::buy, 0x02020100 },
                                                        { TradeItem::transfer, 0x02010100 }, { TradeItem::transferLog, 0x02080100 } };
    bool isLogThere = false;                                        // the other lists came with the sign-in
    trade.queryBankTransLog ([&] (bool success, const std::string&, auto&) { isLogThere = success; });
    ASSERT_TRUE (test::waitFor ([&] { return isLogThere; }));
    for (const auto& [item, question] : pages)
    {
        SCOPED_TRACE (int (item));
        terminal->openMenuItem (item);
        auto* note = test::find<ListNote> (*terminal->getCurrentPage());
        ASSERT_TRUE (test::waitFor ([&] { return note->getText().isEmpty() && note->getHeight() == 0; }));
        server.fault ({ .kind = Fault::refuse, .id = question, .times = -1, .code = "5", .text = "busy" });
        const auto askAgain = [this]
        {
            trade.refreshAll();
            if (auto* page = dynamic_cast<TradeReload*> (terminal->getCurrentPage())) page->reload();
        };
        askAgain();
        EXPECT_TRUE (test::waitFor ([&] { return note->getHeight() > 0; }));
        EXPECT_TRUE (note->getText().contains (juce::Time (sys::now() * 1000).formatted ("%H:"))) << note->getText();
        test::keepPicture (test::picture (*terminal), "trade-old-" + juce::String (int (item)));
        server.clearFaults();
        askAgain();
        EXPECT_TRUE (test::waitFor ([&] { return note->getHeight() == 0; }));
    }
}

// Whoever looks there in doubt must not read "none" as "it did not go out".
TEST_F (TradeTerminal, EachListNamesWhatIsUnderWayAndWhatItMisses)
{
    qntd::EntrustOrderInfo order;
    order.operatorInfo = trade.getOperatorInfo();
    order.exchCode = "SSE";
    order.secuCode = "600000";
    order.openCloseFlagCode = "1";
    order.orderNetPrice = 10;
    order.orderQty = 100;
    const struct { TradeItem page; std::uint32_t id; std::function<void()> send; const wchar_t* underWay; const wchar_t* missed; } cases[] {
        { TradeItem::orders, entrust, [&] { trade.entrustOrder (order, {}); }, L"委托处理中…", L"价格10.00，数量100股：结果未知" },
        { TradeItem::transferLog, transfer, [&] { trade.bankTransfer ({ order.operatorInfo, "1001", "1", "x", 100 }, {}); }, L"转账处理中…", L"转入100.00元：结果未知" } };
    for (const auto& c : cases)
    {
        ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
        terminal->openMenuItem (c.page);
        auto* note = test::find<ListNote> (*terminal->getCurrentPage());
        ASSERT_TRUE (test::waitFor ([&] { return note->getHeight() == 0; }));
        server.fault ({ .kind = Fault::silence, .id = c.id });
        c.send();
        EXPECT_EQ (note->getText(), juce::String (c.underWay));
        EXPECT_GT (note->getHeight(), 0);
        EXPECT_TRUE (test::waitFor ([&] { return note->getText().contains (juce::String (c.missed)); })) << note->getText();
        test::keepPicture (test::picture (*terminal), "trade-missed-" + juce::String (int (c.page)));
    }
}

TEST_F (TradeTerminal, AListInAnotherPageFollowsTheAccount)
{
    CTodayCommissPage page (true, true);
    page.loadRows ({ "empty" });                                    // all of them
    auto& table = *test::find<CPositionTable> (page);
    ASSERT_EQ (table.getNumRows(), 0);
    const mdlink::services::broker::Values order { { "orderNO", "1" }, { "exchCode", "SSE" }, { "secuCode", "600000" }, { "secuAcctCode", "A800100010" } };
    const auto& answer = *mdlink::services::broker::findMessage (0x02050100);
    server.fault ({ .kind = Fault::brokenBody, .id = 0x02050100, .times = -1, .text = mdlink::services::broker::encodeAnswer (answer, { "0", "", {}, { order } }, "") });
    trade.refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1; }));
}

TEST_F (TradeTerminal, ReturnOpensWhatWasClickedInTheMenu)
{
    auto& menu = *test::find<TradeMenu> (*terminal);
    menu.takeFocus();
    test::click (*test::findButton (menu, L"当日委托"), { 20, 10 });
    const auto showsOrders = [this] { return dynamic_cast<CTodayCommissPage*> (terminal->getCurrentPage()) != nullptr; };
    ASSERT_TRUE (test::waitFor (showsOrders));
    test::press (menu, juce::KeyPress (juce::KeyPress::returnKey));
    test::runLoop (50);
    EXPECT_TRUE (showsOrders());
}

TEST_F (TradeTerminal, OnEachPageItIsAsSmallAndAsLockedAsOnTheLast)
{
    terminal.reset();
    test::signIn();
    trade.setTradePanelWanted (true);
    juce::TextEditor list;
    pageServices().mainContent = &list;
    for (const int expected : { 1, 0 })
    {
        int layout = -1;
        CMarketingCom panel ("StockTrade", {});
        panel.callbackD = [&] (int wanted) { layout = wanted; };
        test::show (panel, 1280, 400);
        EXPECT_TRUE (test::waitFor ([&] { return layout == expected; })) << layout;
        if (expected == 0) continue;
        panel.addAndMakeVisible (list);
        auto& menu = *test::find<TradeMenu> (panel);
        menu.takeFocus();
        ASSERT_TRUE (menu.hasKeyboardFocus (true));
        test::find<CUpDownBtn> (panel)->triggerClick();
        EXPECT_TRUE (test::waitFor ([&] { return layout == 0; })) << "its arrow makes it small";
        EXPECT_TRUE (list.hasKeyboardFocus (true)) << "Up and Down are the list's again";
    }

    // Beside a list, too, what is typed is the password, and nobody reads it in the search.
    trade.setLocked (true);
    {
        CMarketingCom panel ("StockTrade", {});
        test::show (panel, 1280, 400);
        auto& password = *test::find<juce::TextEditor> (*test::find<CLockCom> (panel));
        EXPECT_TRUE (test::waitFor ([&] { return password.hasKeyboardFocus (false); }));
        password.giveAwayKeyboardFocus();
        EXPECT_TRUE (panel.keyPressed (juce::KeyPress ('9', {}, '9')));
        EXPECT_EQ (password.getText(), "9");
        password.giveAwayKeyboardFocus();
        EXPECT_FALSE (panel.keyPressed (juce::KeyPress (juce::KeyPress::downKey)));

        test::find<CLockCom> (panel)->checkPassword();
        for (const char digit : std::string ("123456")) panel.keyPressed (juce::KeyPress (digit, {}, juce::juce_wchar (digit)));
        EXPECT_EQ (password.getText(), "123456") << "it takes the place of the refused one";

        test::find<CTradeCom> (panel)->setSize (1280, 0);                                  // the list has all the room
        EXPECT_FALSE (panel.keyPressed (juce::KeyPress ('6', {}, '6')));
    }

    // Until he goes on to the list: then it is a stock that he searches for.
    for (auto* type : { "List", "StockTrade" })
        pageServices().panels[type] = [] (auto& r) -> std::unique_ptr<BaseComponent>
        {
            return r.name == "StockTrade" ? std::make_unique<CMarketingCom> (r.name, r.title) : std::make_unique<BaseComponent> (r.name, r.title);
        };
    {
        BaseContent page;
        page.buildPage (juce::JSON::parse (R"({"RESIZEBAR":1,"HIGHTPERCENT":0.5,"FIRSTCOMPONENT":{"CONTENTNAME":"List"},"SECONDCOMPONENT":{"CONTENTNAME":"StockTrade"}})"), {});
        test::show (page, 1280, 800);
        auto& lock = *test::find<CLockCom> (page);
        ASSERT_TRUE (test::waitFor ([&] { return lock.getHeight() > 0; }));
        const juce::KeyPress six ('6', {}, '6');
        EXPECT_TRUE (page.offerToTradePanel (six));
        test::click (*page.getFirst()->getPanel(), { 50, 50 });
        EXPECT_FALSE (page.offerToTradePanel (six));
        EXPECT_FALSE (page.awaitsText());
        test::click (lock, { 50, 50 });
        EXPECT_TRUE (page.offerToTradePanel (six));
        EXPECT_TRUE (page.awaitsText());
    }
    for (auto* type : { "List", "StockTrade" }) pageServices().panels.erase (type);
    CTradeFactory::releaseInstance();
}

// The broker ends the session behind the lock: that is told more than once, and the lock has gone by then.
TEST_F (TradeTerminal, TheEndOfALockedSessionLeavesTheKeysWhereTheyAre)
{
    terminal->showLockScreen();
    juce::TextEditor search;
    test::show (search, 200, 30);
    search.grabKeyboardFocus();
    ASSERT_TRUE (search.hasKeyboardFocus (false));
    trade.logout ({});
    ASSERT_TRUE (test::waitFor ([this] { return test::find<CLockCom> (*terminal) == nullptr; }));
    test::runLoop (50);
    EXPECT_TRUE (search.hasKeyboardFocus (false));
}

TEST_F (TradeTerminal, TheLockHoldsUntilThePasswordComes)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    answerDialogs ({ { -1, [this] { terminal->showLockScreen(); } } });      // it locks while the confirmation is open
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1 && juce::Component::getCurrentlyModalComponent() == nullptr; }));

    auto* lock = test::find<CLockCom> (*terminal);
    ASSERT_NE (lock, nullptr);
    const auto isClosed = [&]
    {
        for (auto* child : terminal->getChildren())
            if (child->isVisible() != (child == lock)) return false;
        return trade.isLocked();
    };
    EXPECT_TRUE (isClosed());
    EXPECT_FALSE (signIn ("wrong"));
    trade.startRefresh();                                           // as at every event of the user manager
    server.dropAll();
    ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
    terminal->openMenuItem (TradeItem::orders);
    EXPECT_EQ (showTradePrompt (L"?", true), 0);
    test::runLoop (100);
    EXPECT_TRUE (isClosed());
    EXPECT_TRUE (arrived (entrust).empty());

    auto* password = test::find<juce::TextEditor> (*lock);
    for (const auto* typed : { "123457", "123456" })
    {
        EXPECT_TRUE (isClosed());
        password->setText (typed);
        lock->checkPassword();
        test::runLoop (50);
    }
    EXPECT_FALSE (trade.isLocked());
    EXPECT_EQ (test::find<CLockCom> (*terminal), nullptr);
    EXPECT_TRUE (terminal->getCurrentPage()->isVisible());
    EXPECT_TRUE (terminal->hasKeyboardFocus (true)) << "what is typed next is for the trading terminal";
}
