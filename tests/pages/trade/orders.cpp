// An order: typed, asked about, sent, and what became of it.

#include "TradeTerminal.h"

#include "mdlink/broker/Schema.h"
#include "pages/trade/BankTransferAccComponent.h"
#include "pages/trade/TradeOutcomes.h"
#include "sys/Clock.h"
#include "widgets/dialogs/QNBubble.h"

TEST_F (TradeTerminal, SendsWhatWasConfirmedAndTellsWhatBecameOfIt)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    answerDialogs ({ { 1, {} }, { 1, {} } });
    field (page, 0).takeFocus();
    for (const char key : std::string ("200.00")) test::press (*terminal, juce::KeyPress (key, {}, juce::juce_wchar (key)));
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

    // Some desktops go on for a while with the free parts of two unequal screens that stood there before.
    for (const char* free : { "true", "xprop -root -f _GTK_WORKAREAS_D0 32c -set _GTK_WORKAREAS_D0 '0, 914, 1280, 1024, 1280, 0, 1600, 1000'" })
    {
        SCOPED_TRACE (free);
        said.clear();
        answerDialogs ({ { 0, [&]
        {
            auto& question = *juce::Component::getCurrentlyModalComponent();
            const auto asked = question.getScreenBounds();
            const auto isWhole = [&] { return screens.getRectangleList (true).containsRectangle (question.getScreenBounds().withSize (asked.getWidth(), asked.getHeight())); };
            ASSERT_TRUE (test::waitFor ([&] { return question.getPeer()->isFocused(); }));
            question.setTopLeftPosition (screens.displays[1].userArea.getCentre());
            EXPECT_EQ (std::system (free), 0);
            EXPECT_EQ (std::system ("xrandr --delmonitor right"), 0);
            EXPECT_TRUE (test::waitFor ([&] { return screens.displays.size() == 1 && isWhole(); })) << question.getScreenBounds().toString();
            test::runLoop (300);                                    // the desktop may move it, too
            EXPECT_TRUE (isWhole()) << question.getScreenBounds().toString();
            EXPECT_EQ (question.getHeight(), asked.getHeight());
        } } });
        submit (page, "100");
        EXPECT_TRUE (test::waitFor ([this] { return said.size() == 1 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        ASSERT_EQ (std::system ("xrandr --setmonitor right 1600/400x1000/250+1600+0 none"), 0);
        ASSERT_TRUE (test::waitFor ([&] { return screens.displays.size() == 2; }));
    }
}

TEST_F (TradeTerminal, TellsWhatBecameOfAnOrderWhoseFormHasGone)
{
    qntd::setTimes ({ 60s, 10ms, 50ms, 60s });
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 60000 });
    answerDialogs ({ { 1, {} }, { 1, {} } });
    submit (page, "100");
    ASSERT_TRUE (test::waitFor ([this] { return arrived (entrust).size() == 1; }));
    auto* next = test::findButton (open<COperateSimTradeView> (TradeItem::buy), L"买入");
    EXPECT_TRUE (test::waitFor ([&] { return next->getButtonText() == juce::String (L"委托处理中…"); }));
    server.answerLate();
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
    const auto point = [] (juce::Point<int> at, const char* click)
    {
        ASSERT_EQ (std::system (("xdotool mousemove " + std::to_string (at.x) + " " + std::to_string (at.y) + click).c_str()), 0);
        test::runLoop (100);
    };
    const auto corner = findOutcome()->getScreenPosition() + juce::Point (9, 9);
    for (const auto& at : { corner, button.getScreenBounds().getCentre() })
        for (const auto* click : { "", " click 1" })                // the display gives keys to what lies under the mouse
        {
            point (at, click);
            type (++typed);
        }
    EXPECT_EQ (outcome(), "");

    // The one that was clicked gives way to the next while a digit is on its way.
    tellOutcome ("another", true);
    ASSERT_TRUE (test::waitFor ([] { return outcome() == "another"; }));
    point (corner, "");                                             // by now the display, too, has it there: the click is not for the page
    point (corner, " click 1");
    ASSERT_EQ (std::system ("xdotool key 1"), 0);
    tellOutcome ("and one more", true);
    EXPECT_TRUE (test::waitFor ([&] { return quantity.getText().length() == typed + 1; }));
}

TEST_F (TradeTerminal, AnOutcomeOfYesterdayHasItsDate)
{
    tellOutcome ("refused", true);
    EXPECT_TRUE (test::waitFor ([] { return outcome() == "refused"; }));
    const auto now = sys::now();
    sys::useClock ([=] { return now + 86400; });
    EXPECT_TRUE (test::waitFor ([=] { return outcome() == juce::Time (now * 1000).formatted ("%m-%d %H:%M ") + "refused"; })) << outcome();
    sys::useClock ({});
}

TEST_F (TradeTerminal, AnOutcomeStaysUntilItWasReadOrGivesWay)
{
    const auto isTold = [] (const char* text) { return test::waitFor ([=] { return outcome() == text; }); };
    tellOutcome ("sent");
    EXPECT_TRUE (isTold ("sent"));
    test::runLoop (1500);
    tellOutcome ("refused", true);
    EXPECT_TRUE (isTold ("refused")) << "in place of the success";
    tellOutcome ("sent");
    EXPECT_TRUE (isTold ("refused\nsent"));
    EXPECT_TRUE (test::waitFor ([] { return outcome() == "refused"; }, 15000)) << "nobody has to close what went well";
    tellOutcome ("sent");
    test::runLoop (1500);
    tellOutcome ("unknown", true);
    EXPECT_TRUE (isTold ("refused\nunknown"));
    terminal->showLockScreen();
    EXPECT_EQ (outcome(), "");
    tellOutcome ("late");
    EXPECT_EQ (outcome(), "");
    trade.setLocked (false);
    EXPECT_TRUE (isTold ("refused\nunknown\nlate"));

    const auto confirm = [] { test::click (*test::findButton (*findOutcome(), L"确认"), { 5, 5 }); };
    confirm();
    test::runLoop (500);
    EXPECT_EQ (outcome(), "refused\nunknown\nlate") << "a click meant for what it has just covered";
    confirm();
    tellOutcome ("next", true);
    EXPECT_TRUE (isTold ("next"));

    trade.logout ({});
    test::runLoop (100);
    EXPECT_EQ (outcome(), "next") << "the session's end tells nobody what became of his order";
    EXPECT_TRUE (signIn ("123456"));
    EXPECT_TRUE (isTold ("next"));
    terminal->showLockScreen();
    trade.logout ({});
    ASSERT_TRUE (test::waitFor ([this] { return ! trade.isLocked(); }));
    test::runLoop (100);
    EXPECT_EQ (outcome(), "") << "who stands before a locked terminal may be anybody";
    EXPECT_TRUE (signIn ("123456"));
    EXPECT_TRUE (isTold ("next"));
    books.set ("80010002", "222222", 500, {});
    EXPECT_TRUE (signIn ("222222", "80010002"));
    EXPECT_TRUE (isTold ("")) << "and the next user nothing of the one before";
}

// The longest that still fits, in the corner and before the next order; the others follow.
TEST_F (TradeTerminal, ManyOutcomesAreReadInTurn)
{
    for (const char* one : { "1", "2", "3", "4", "5", "6" }) tellOutcome (juce::String (one) + "\nfailed\nbecause\nof it", true);
    juce::String read;
    while (findOutcome() != nullptr)
    {
        test::runLoop (600);                                        // what the framework puts off has come by then
        const auto shown = outcome();
        ASSERT_TRUE (shown.isNotEmpty());
        for (const auto& line : juce::StringArray::fromLines (shown))
            if (line.length() == 1) read += line;
        test::doubleClick (*test::findButton (*findOutcome(), L"确认"), { 5, 5 });      // it leaves the next one unread
    }
    EXPECT_EQ (read, "123456");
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
        test::runLoop (1200);                                       // longer than a key waits before it repeats
        ASSERT_EQ (std::system ("xdotool click 4"), 0);             // the wheel turns meanwhile
        test::runLoop (200);
        const bool isOpen = juce::Component::getCurrentlyModalComponent() != nullptr;
        ASSERT_EQ (std::system ("xdotool keyup Return key --repeat 5 --delay 20 Return"), 0);
        ASSERT_TRUE (isOpen) << "one key held down";
        test::runLoop (100);
        EXPECT_NE (juce::Component::getCurrentlyModalComponent(), nullptr) << "one key pressed again and again";
        pressOnceCalm();
    };
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto* button = test::findButton (page, L"买入");
    page.getContent().setStockCode ("SH600000");
    server.fault ({ Fault::silence, entrust });
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 0).setValue (100);
    terminal->getPeer()->grabFocus();
    button->grabKeyboardFocus();                                    // as a click does
    answerDialogs ({ { -1, hammer } });
    ASSERT_EQ (std::system ("xdotool keydown Return"), 0);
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

// The keys are where it is to be mended. Letters begin the next order, and so does a whole code.
TEST_F (TradeTerminal, WhatIsTypedAfterARefusalMendsTheOrderOrIsTheNext)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    const struct { double price, quantity; int decimals; const char* mended; } cases[] {      // no price; beyond the limits; too many; no whole lot
        { 0, 100, 2, "9.9" }, { 99, 100, 2, "9.9" }, { {}, 1e9, 0, "300" }, { {}, 150, 0, "300" } };
    for (const auto& c : cases)
        for (const std::string typed : { c.mended, "000001", "PAYH" })
        {
            page.getContent().setStockCode ("SH600000");
            ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
            if (c.decimals > 0) field (page, 2).setValue (c.price);
            field (page, 0).setValue (c.quantity);
            test::findButton (page, L"买入")->grabKeyboardFocus();
            juce::Timer::callAfterDelay (600, [this] { if (juce::Component::getCurrentlyModalComponent() != nullptr) press (juce::KeyPress::returnKey); });
            press (juce::KeyPress::returnKey);
            test::runLoop (800);
            auto& refused = field (page, c.decimals);
            EXPECT_TRUE (test::waitFor ([&] { return refused.hasKeyboardFocus (true); })) << c.quantity;
            type (typed.c_str());
            EXPECT_EQ ((typed == c.mended ? refused.getText() : code.getText()).toStdString(), typed) << c.quantity;
        }
    EXPECT_TRUE (arrived (entrust).empty());
}

// Its answer may be quicker than the question's window goes.
TEST_F (TradeTerminal, WhatIsTypedAfterTheBrokersRefusalMendsTheOrderOrIsTheNext)
{
    for (const int delay : { 0, 300 })
        for (const char* typed : { "300", "000001", "PAYH" })
        {
            auto& page = open<COperateSimTradeView> (TradeItem::buy);
            page.getContent().setStockCode ("SH600000");
            auto& code = *test::find<HistoryEditor> (page);
            auto& quantity = field (page, 0);
            if (delay > 0) server.fault ({ .kind = Fault::late, .id = entrust, .value = delay });
            const auto before = arrived (entrust).size();
            answerDialogs ({ { 1, [this] { books.set ("80010001", "123456", 0, {}); } } });       // there is no money for it
            submit (page, "100");
            ASSERT_TRUE (test::waitFor ([&] { return outcome().isNotEmpty(); }));
            EXPECT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (true); })) << delay;
            test::runLoop (100);                                    // the desktop, too, has given the keys back
            type (typed);
            EXPECT_EQ (typed == std::string ("300") ? quantity.getText() : code.getText(), typed) << delay;
            EXPECT_EQ (arrived (entrust).size(), before + 1);
            forgetOutcomes();
            books.set ("80010001", "123456", 500000, {});
            trade.queryFund();
            ASSERT_TRUE (test::waitFor ([this] { return trade.getFundRecord().cashAvailableAmt == 500000; }));
        }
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
        type ("60000");
        EXPECT_TRUE (list->isVisible());
        type ("0");
        EXPECT_TRUE (code.hasKeyboardFocus (false) && ! list->isVisible()) << "it would cover the fields";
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
        price.takeFocus();
        test::click (*test::findButton (page, part), { 5, 5 });
        EXPECT_TRUE (quantity.hasKeyboardFocus (true) && ! list->isVisible()) << part;
    }
    code.grabKeyboardFocus();
    EXPECT_FALSE (list->isVisible()) << "nobody types a code";
    code.clear();
    test::click (code, { 50, 10 });
    EXPECT_TRUE (list->isVisible());
    EXPECT_TRUE (code.keyPressed (juce::KeyPress (juce::KeyPress::escapeKey)) && ! list->isVisible());
    for (const int key : { juce::KeyPress::F5Key, juce::KeyPress::escapeKey }) EXPECT_FALSE (code.keyPressed (juce::KeyPress (key))) << "the window's";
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
        EXPECT_TRUE (test::waitFor ([&, &isFilled = isFilled] { return trade.getTodayOrders().size() == (isFilled ? 1u : 2u) && trade.getCancellableOrders().size() == (isFilled ? 0u : 1u); })) << said[1];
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

TEST_F (TradeTerminal, AQuantityTypedAfterTheQuestionTakesThePlaceOfTheOldOne)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SZ000001");
    auto& quantity = field (page, 0);
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    quantity.takeFocus();
    type ("100");
    for (const int back : { 0, 2 })                                 // Escape, and its button
    {
        press (juce::KeyPress::returnKey);
        answerDialogs ({ { back, {} } });
        press (juce::KeyPress::returnKey);
        ASSERT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (true); }));
        test::runLoop (200);                                        // the desktop, too, has given the keys back
        type ("200");
        EXPECT_EQ (quantity.getText(), "200");
    }
    press (juce::KeyPress::returnKey);
    answerDialogs ({ { 0, {} } });
    press (juce::KeyPress::returnKey);
    ASSERT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (true); }));
    test::runLoop (200);
    type ("600000");
    EXPECT_EQ (test::find<HistoryEditor> (page)->getText(), "600000") << "the next order";
    quantity.takeFocus();
    for (const bool slips : { true, false })                        // or lands beside it
    {
        if (slips) test::drag (quantity, { 60, 10 }, { 66, 10 });
        else       test::click (*test::find<CStockInfoFiveTrade> (page), { 5, 5 });
        type ("300");
        EXPECT_EQ (quantity.getText(), "300") << slips;
    }
    EXPECT_TRUE (arrived (entrust).empty());
}

TEST_F (TradeTerminal, AQuantityOfAnyLengthStaysAsTypedAndIsRefused)
{
    for (const auto& [item, button, refusal] : { std::tuple (TradeItem::buy, L"买入", L"超出最大可买数量"), { TradeItem::sell, L"卖出", L"超出最大可卖数量" } })
    {
        auto& page = open<COperateSimTradeView> (item);
        for (const auto* typed : { "600000", "6000000", "100000000000000000000000000000" })        // 600000 is a stock's code, too
        {
            page.getContent().setStockCode ("SH600000");
            ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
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
    EXPECT_TRUE (test::waitFor ([&] { return quantity.getValue() == 100; })) << quantity.getText();
    EXPECT_TRUE (arrived (entrust).empty());
}

// It may have been meant as a price.
TEST_F (TradeTerminal, AQuantityKeepsItsPointAndIsRefusedWithAFraction)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    auto& quantity = field (page, 0);
    const auto paste = [&] { test::find<juce::TextEditor> (quantity)->insertTextAtCaret ("100.00"); };
    const auto byKeys = [&] { type ("100.00"); };
    const struct { std::function<void()> start; std::vector<int> keys; const char* then; double kept; } cases[] = {
        { byKeys, {}, "", 100 }, { byKeys, {}, "5", 100.005 }, { paste, {}, "5", 100.005 }, { byKeys, { juce::KeyPress::homeKey }, "2", 2100 },
        { byKeys, { juce::KeyPress::backspaceKey, juce::KeyPress::backspaceKey }, "35", 100.35 },
        { byKeys, { juce::KeyPress::backspaceKey, juce::KeyPress::backspaceKey, juce::KeyPress::backspaceKey }, "0", 1000 } };
    for (const auto& c : cases)
    {
        quantity.clear();
        quantity.takeFocus();
        c.start();
        test::runLoop (20);
        for (int key : c.keys) press (key);
        type (c.then);
        EXPECT_EQ (quantity.getValue(), c.kept) << c.then;
        press (juce::KeyPress::returnKey);
        EXPECT_EQ (quantity.getValue(), c.kept) << c.then;
        if (c.kept == std::floor (c.kept)) continue;
        QNBubble::getInstance()->setVisible (false);
        test::findButton (page, L"买入")->onClick();
        EXPECT_EQ (QNBubble::getInstance()->getText(), juce::String (L"买入数量必须是整数")) << c.then;
        EXPECT_TRUE (QNBubble::getInstance()->isVisible());
    }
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
    type ("9.");
    test::click (*test::findButton (*terminal, L"刷新"), { 20, 10 });
    type ("9");
    EXPECT_EQ (price.getText(), "9.9") << "in place of the quote's, not behind it";
}

TEST_F (TradeTerminal, AnAccountIsCalledMissingOnlyWhenTheBrokerHasNone)
{
    constexpr std::uint32_t accounts = 0x02030100;
    const mdlink::services::broker::Values shenzhen { { "secuAcctCode", "0800100010" }, { "exchCode", "SZSE" } };
    const auto list = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (accounts), { "0", "", {}, { shenzhen } }, "");
    const std::pair<Fault, const wchar_t*> cases[] = { { { .kind = Fault::refuse, .id = accounts, .times = -1, .code = "5", .text = "busy" }, L"委托未提交：未取得股东账户信息，请点击“刷新”后重试。" },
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
        const bool isMissing = fault.kind == Fault::brokenBody;     // then another stock would do, else the same order a little later
        EXPECT_TRUE (test::waitFor ([&] { return test::find<HistoryEditor> (page)->hasKeyboardFocus (false) == isMissing && page.hasKeyboardFocus (true); })) << told;
    }
}

TEST_F (TradeTerminal, WhatTheBrokerHasNotToldRefusesNoOrder)
{
    trade.logout ({});
    for (const std::uint32_t list : { 0x02010100, 0x02020100 }) server.fault ({ .kind = Fault::refuse, .id = list, .times = -1, .code = "5", .text = "busy" });
    EXPECT_TRUE (signIn ("123456"));
    trade.startRefresh();
    ASSERT_TRUE (test::waitFor ([this] { return trade.areShareholderAccountsKnown(); }));
    for (const auto& [item, button] : { std::pair (TradeItem::buy, L"买入"), { TradeItem::sell, L"卖出" } })
    {
        auto& page = open<COperateSimTradeView> (item);
        page.getContent().setStockCode ("SH600000");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        EXPECT_EQ (test::find<juce::Label> (page, [] (auto& label) { return label.getText() == "0.00"; }), nullptr);
        field (page, 0).setValue (100);
        said.clear();
        answerDialogs ({ { 0, {} } });
        test::findButton (page, button)->triggerClick();
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1; })) << QNBubble::getInstance()->getText();
        EXPECT_EQ (said[0], juce::String (button) + juce::String (L"交易确认"));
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
    const auto next = at ("2024-02-07 10:00:00");
    EXPECT_EQ (next.getDoubleValue(), fiveLevelsOf (mdlink::market::quote ("SH600000")).sellPrices[0]);
    const juce::String own (next.getDoubleValue() + 0.1, 2);
    price.takeFocus();
    type (own.toRawUTF8());
    EXPECT_EQ (at ("2024-02-08 10:00:00"), own) << "the user's own";
}

// At the price of the moment the exchange would cancel it as soon as the market has moved.
TEST_F (TradeTerminal, AMarketOrderIsProtectedByTheDaysLimit)
{
    const auto now = [] { return fiveLevelsOf (mdlink::market::quote ("SH600000")); };
    for (const bool isPurchase : { true, false })
    {
        mdlink::market::setClock (test::marketTime ("2024-01-08 10:00:00"));
        auto& page = open<COperateSimTradeView> (isPurchase ? TradeItem::buy : TradeItem::sell);
        page.getContent().setStockCode ("SH600000");
        auto& price = field (page, 2);
        const auto limit = [&] { return isPurchase ? now().limitUpPrice : now().limitDownPrice; };
        const auto best = [&] { return isPurchase ? now().sellPrices[0] : now().buyPrices[0]; };
        EXPECT_TRUE (test::waitFor ([&] { return price.getValue() == best(); }));
        price.setValue (best() + 0.01);                             // from the five levels
        choosePriceType (page, L"五档即成剩撤");
        EXPECT_EQ (price.getValue(), limit());
        test::find<CStockInfoFiveTrade> (page)->onPriceSelected (best());
        EXPECT_EQ (price.getValue(), limit()) << "a double-click on a level";
        mdlink::market::setClock (test::marketTime ("2024-01-09 10:00:00"));
        EXPECT_TRUE (test::waitFor ([&] { return price.getValue() == limit(); })) << price.getValue() << " for " << limit();
        choosePriceType (page, L"限价委托");
        EXPECT_EQ (price.getValue(), best());
    }
}

// The market moves, for a share in its first days.
static FiveLevelRecord withoutLimits (juce::Component& page, double by)
{
    auto quote = mdlink::market::quote ("SH600000");
    const auto before = test::find<CStockInfoFiveTrade> (page)->getLevels();
    quote.five.limitUpPrice = quote.five.limitDownPrice = 0;
    for (std::size_t i = 0; i < std::size (quote.five.sellPrices); ++i)
    {
        quote.five.sellPrices[i] = std::round (before.sellPrices[i] * by * 100) / 100;
        quote.five.buyPrices[i] = std::round (before.buyPrices[i] * by * 100) / 100;
    }
    mdlink::market::push<mdlink::FetchFullQuote> ("SH600000", quote);
    const auto shown = [&] { return test::find<CStockInfoFiveTrade> (page)->getLevels(); };
    EXPECT_TRUE (test::waitFor ([&] { return shown().limitUpPrice == 0 && shown().sellPrices[0] == quote.five.sellPrices[0]; }));
    return shown();
}

TEST_F (TradeTerminal, ADoubleClickTakesThePriceThatItsFirstClickMet)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    auto& price = field (page, 2);
    ASSERT_TRUE (test::waitFor ([&] { return price.getValue() > 0; }));
    const auto met = withoutLimits (page, 1).sellPrices[4];
    auto& levels = *test::find<CStockInfoFiveTradeView> (page);
    const auto pause = juce::MouseEvent::getDoubleClickTimeout();
    juce::MouseEvent::setDoubleClickTimeout (60000);
    for (const double by : { 1.01, 1.0 })
    {
        test::picture (levels);                                     // it knows what it has painted
        test::click (levels, { 100, 10 });
        withoutLimits (page, by);
    }
    juce::MouseEvent::setDoubleClickTimeout (pause);
    EXPECT_EQ (price.getValue(), met);
}

// The exchange takes it up to 2 % beyond the other side, as that stands when the order comes.
TEST_F (TradeTerminal, WithoutADailyLimitAMarketOrderFollowsTheMarket)
{
    for (const bool isPurchase : { true, false })
    {
        auto& page = open<COperateSimTradeView> (isPurchase ? TradeItem::buy : TradeItem::sell);
        page.getContent().setStockCode ("SH600000");
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        withoutLimits (page, 1);
        choosePriceType (page, L"五档即成剩撤");
        const auto levels = withoutLimits (page, isPurchase ? 1.05 : 0.95);
        const double best = (isPurchase ? levels.sellPrices : levels.buyPrices)[0];
        field (page, 0).setValue (100);
        answerDialogs ({ { 1, {} } });
        const auto before = arrived (entrust).size();
        test::findButton (page, isPurchase ? L"买入" : L"卖出")->triggerClick();
        ASSERT_TRUE (test::waitFor ([&] { return arrived (entrust).size() > before; }));
        const double room = (std::stod (arrived (entrust).back().at ("orderNetPrice")) / best - 1) * (isPurchase ? 100 : -100);
        EXPECT_GT (room, 1.9);
        EXPECT_LE (room, 2);
    }
}

// Also the one that the form had filled in, once he has typed it, and for another type of market order.
TEST_F (TradeTerminal, TheUsersOwnProtectionStays)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    auto& price = field (page, 2);
    ASSERT_TRUE (test::waitFor ([&] { return price.getValue() > 0; }));
    withoutLimits (page, 1);
    choosePriceType (page, L"五档即成剩撤");
    const auto own = price.getText();
    price.takeFocus();
    type (own.toRawUTF8());
    withoutLimits (page, 0.99);
    choosePriceType (page, L"五档即成转限价");
    EXPECT_EQ (price.getText(), own);
    field (page, 0).setValue (100);
    answerDialogs ({ { 1, {} } });
    test::findButton (page, L"买入")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return arrived (entrust).size() == 1; }));
    EXPECT_EQ (std::stod (arrived (entrust)[0].at ("orderNetPrice")), own.getDoubleValue());
}

TEST_F (TradeTerminal, APartOfTheMoneyIsThatOfTheMoment)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    withoutLimits (page, 1);
    choosePriceType (page, L"五档即成剩撤");
    test::findButton (page, L"全仓")->triggerClick();
    auto& quantity = field (page, 0);
    ASSERT_TRUE (test::waitFor ([&] { return quantity.getValue() > 0; }));
    const double before = quantity.getValue();
    withoutLimits (page, 1.1);
    page.getContent().refreshPositions();
    EXPECT_EQ (quantity.getValue(), before) << "he may be at work there";
    withoutLimits (page, 1.1);
    answerDialogs ({ { 1, {} } });
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 300 });
    test::findButton (page, L"买入")->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return arrived (entrust).size() == 1; })) << QNBubble::getInstance()->getText();
    const double sent = std::stod (arrived (entrust)[0].at ("orderQty"));
    EXPECT_LT (sent, before * 0.87) << "what the question names is what the money is good for then";
    EXPECT_GT (sent, before * 0.78);
    EXPECT_TRUE (test::waitFor ([&] { return quantity.getText().isEmpty(); }));
}

TEST_F (TradeTerminal, ANumberTakesThePlaceOfTheOneBefore)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    auto& quantity = field (page, 0);
    const auto dialog = [&]
    {
        answerDialogs ({ { 1, {} } });
        showTradePrompt ("?");
        EXPECT_TRUE (test::waitFor ([&] { return quantity.hasKeyboardFocus (true); }));
        test::runLoop (100);                                        // the desktop, too, has given the keys back
    };
    const auto click = [&] { test::click (*test::find<juce::TextEditor> (quantity), { 60, 10 }); };
    const auto escape = [this] { press (juce::KeyPress::escapeKey); };
    quantity.takeFocus();
    for (const auto& goOn : std::initializer_list<std::function<void()>> { dialog, click, escape })
    {
        type ("100");
        goOn();
        type ("200");
        EXPECT_EQ (quantity.getText(), "200");
        quantity.takeFocus();
    }

    // But for one who has looked at another program's window.
    auto& code = *test::find<HistoryEditor> (page);
    for (auto* box : std::initializer_list<juce::TextEditor*> { &quantity.getBox(), &code })
    {
        mend (*box);
        type ("600");
        terminal->getPeer()->handleFocusLoss();
        terminal->getPeer()->handleFocusGain();
        type ("000");
        EXPECT_EQ (box->getText(), "600000");
    }
}

TEST_F (TradeTerminal, WhereNobodySellsTheFormFillsInTheLimit)
{
    for (const auto item : { TradeItem::buy, TradeItem::sell })
    {
        auto& page = open<COperateSimTradeView> (item);
        page.getContent().setStockCode ("SH600000");
        auto& levels = *test::find<CStockInfoFiveTrade> (page);
        ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
        auto record = levels.getLevels();
        const bool isPurchase = item == TradeItem::buy;
        const double limit = isPurchase ? record.limitUpPrice : record.limitDownPrice;
        record.time += 24 * 60 * 60;
        record.buyPrices[0] = isPurchase ? limit : 0;
        record.sellPrices[0] = isPurchase ? 0 : limit;
        levels.onLevels (record);
        EXPECT_EQ (field (page, 2).getValue(), limit);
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
    for (const auto digit : juce::String (L"６０００００")) test::press (*terminal, juce::KeyPress (int (digit), {}, digit));
    press (juce::KeyPress::returnKey);
    EXPECT_EQ (isChosen(), "SH600000") << "as a Chinese keyboard writes it";

    code.grabKeyboardFocus();
    type ("60000");
    press (juce::KeyPress::downKey);
    press (juce::KeyPress::returnKey);
    EXPECT_EQ (isChosen(), "SH600001") << "the marked row";

    // By mouse: one click takes a row, the second one of a double-click hits nothing, and the keys are where the next one belongs.
    code.grabKeyboardFocus();
    type ("60000");
    const auto at = terminal->getLocalPoint (&list, juce::Point<float> (60, 2 * 24 + 12));
    test::doubleClick (*terminal, at);
    EXPECT_EQ (isChosen(), "SH600002");
    EXPECT_FALSE (list.isVisible());
    EXPECT_TRUE (field (page, 0).hasKeyboardFocus (true));
    for (int i = 0; i < 2; ++i)                                     // the box has the keys already the second time
    {
        test::click (code, { 60, 10 });
        test::runLoop (juce::MouseEvent::getDoubleClickTimeout() + 50);
        EXPECT_EQ (code.getHighlightedText(), "600002");
    }

    type ("600001");
    press (juce::KeyPress::backspaceKey);
    type ("0");
    auto& quantity = field (page, 0);
    test::click (*terminal, terminal->getLocalPoint (&quantity, juce::Point<float> (60, 10)));
    type ("300");
    EXPECT_EQ (isChosen() + " " + quantity.getText(), "SH600000 300") << "without a Return";
    code.grabKeyboardFocus();
    type ("600");
    test::findButton (page, L"买入")->onClick();
    EXPECT_EQ (isChosen(), "") << "the first of many";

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

        // By somebody who does not look up: how many of it, and the next order.
        type ("600");
        press (juce::KeyPress::returnKey);
        EXPECT_EQ (isChosen(), "");
        type ("000001");
        press (juce::KeyPress::returnKey);
        EXPECT_EQ (isChosen(), "SZ000001");
    }
    code.grabKeyboardFocus();
    for (const char* typed : { "999999", "60000" })
    {
        type (typed);
        press (juce::KeyPress::returnKey);
    }
    press (juce::KeyPress::downKey);
    press (juce::KeyPress::returnKey);
    EXPECT_EQ (isChosen(), "SH600001") << "by somebody who does";
}

TEST_F (TradeTerminal, UpAndDownDoAsPlusAndMinusBesideTheNumber)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 0).takeFocus();
    type ("300");
    for (const auto& [key, shown] : { std::pair (juce::KeyPress::upKey, "400"), { juce::KeyPress::downKey, "300" } })
    {
        press (key);
        EXPECT_EQ (field (page, 0).getText(), shown);
    }
    type ("5");
    EXPECT_EQ (field (page, 0).getText(), "5");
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
    const juce::String before (L"本笔尚未提交，之前的结果：\n");
    EXPECT_EQ (said.joinIntoString (" "), before + "refused\nsent " + before + "refused\nsent " + before + L"meanwhile 买入交易确认");
    test::runLoop (100);
    EXPECT_EQ (outcome(), "");

    const auto read = [] { test::runLoop (500); };
    said.clear();
    tellOutcome ("refused", true);
    answerDialogs ({ { 0, read }, { 2, {} } });
    for (int i = 0; i < 2; ++i) button->onClick();
    EXPECT_EQ (said.joinIntoString (" "), before + L"refused 买入交易确认") << "once, though it was closed by its cross";
    tellOutcome ("unknown", true);
    answerDialogs ({ { -1, [&] { read(); terminal->showLockScreen(); } } });
    button->onClick();
    trade.setLocked (false);
    EXPECT_TRUE (test::waitFor ([] { return outcome() == "unknown"; })) << "closed by the lock: he may have been away";
}

TEST_F (TradeTerminal, NobodyOrdersOrTransfersBeforeHeHasSigned)
{
    const auto asked = [this] (juce::Component& page, const wchar_t* button, bool refuses)
    {
        said.clear();
        pageServices().refusesAgreements = [&] { said.add ("agreements"); return refuses; };
        if (! refuses) answerDialogs ({ { 0, {} } });
        test::findButton (page, button)->onClick();
        pageServices().refusesAgreements = nullptr;
        return said.joinIntoString (" ");
    };
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    ASSERT_TRUE (test::waitFor ([&] { return field (page, 2).getValue() > 0; }));
    field (page, 0).setValue (100);
    EXPECT_EQ (asked (page, L"买入", true), "agreements");
    EXPECT_EQ (asked (page, L"买入", false), juce::String (L"agreements 买入交易确认"));

    auto& form = *test::find<AccountTrade> (open<BankTransferAccComponent> (TradeItem::transfer));
    ASSERT_TRUE (test::waitFor ([&] { return test::find<juce::Label> (form, [] (auto& label) { return label.getText() == juce::String (L"演示银行"); }) != nullptr; }));
    test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() == 0; })->setText ("100");
    EXPECT_EQ (asked (form, L"转账", true), "agreements");
    EXPECT_TRUE (asked (form, L"转账", false).startsWith (juce::String (L"agreements 你确定要转入100元吗")));
}

TEST_F (TradeTerminal, TheNextOrderWaitsForTheAnswerToTheLast)
{
    qntd::setTimes ({ 60s, 10ms, 50ms, 60s });
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 60000 });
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
        server.answerLate();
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
    field (page, 0).setValue (100);                                 // the same once more
    answerDialogs ({ { -1, waits }, { 1, {} } });
    test::findButton (page, L"委托处理中…")->grabKeyboardFocus();
    press (juce::KeyPress::returnKey);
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
