// The terminal's pages around the order form, and its lock.

#include "TradeTerminal.h"

#include "data/quotes/TradeCalendar_Mgr.h"
#include "frame/Commands.h"
#include "frame/ComponentRouter.h"
#include "frame/Messages.h"
#include "frame/page/BaseContent.h"
#include "harness/SignIn.h"
#include "mdlink/broker/Schema.h"
#include "mdlink/instruments.h"
#include "pages/trade/BankTransferAccComponent.h"
#include "pages/trade/COperateSimCancel.h"
#include "pages/trade/CMarketingCom.h"
#include "pages/trade/CPositionCom.h"
#include "pages/trade/CTodayCommissPage.h"
#include "pages/trade/HistoryPages.h"
#include "pages/trade/PositionStockComponent.h"
#include "sys/Clock.h"
#include "widgets/dialogs/QNBubble.h"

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

TEST_F (TradeTerminal, OnlyTheLeftButtonOpensASale)
{
    auto& page = open<CPositionCom> (TradeItem::positions);
    ASSERT_TRUE (test::waitFor ([&] { return test::find<CHoldTable> (page)->getNumRows() == 2; }));
    auto* rows = test::find<juce::TableListBox> (page);
    const auto at = terminal->getLocalPoint (rows, rows->getCellPosition (3, 0, true).getCentre().toFloat());
    test::click (*terminal, at, juce::ModifierKeys::rightButtonModifier);
    test::runLoop (50);
    EXPECT_NE (dynamic_cast<CPositionCom*> (terminal->getCurrentPage()), nullptr);
    test::doubleClick (*terminal, at);
    ASSERT_NE (dynamic_cast<COperateSimTradeView*> (terminal->getCurrentPage()), nullptr);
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
    auto& amount = *test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() == 0; });
    auto& password = *test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() != 0; });
    EXPECT_TRUE (amount.hasKeyboardFocus (false)) << "nobody should read in the stock search what is typed here";
    const auto enter = [this] (const std::string& text)             // all in one go
    {
        for (const char key : text) test::press (*terminal, juce::KeyPress (key, {}, juce::juce_wchar (key)));
        press (juce::KeyPress::returnKey);
    };
    const struct { bool toBroker; Fault fault; const wchar_t* told; } cases[] {
        { true, { .kind = Fault::late, .id = transfer, .value = 300 }, L"转入100元\n转账请求已提交" },
        { false, { Fault::silence, transfer }, L"转出100元\n转账结果未知" },
        { true, { .kind = Fault::refuse, .id = transfer, .code = "5", .text = "busy" }, L"转入\n转账提交失败" } };     // the amount may be a password
    for (const auto& [toBroker, fault, told] : cases)
    {
        ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
        form.setDirection (toBroker);
        const bool asksForTheBanks = test::find<juce::Label> (form, [] (auto& label) { return label.getText() == juce::String (L"银行密码"); }) != nullptr;
        amount.grabKeyboardFocus();
        enter ("1000");
        enter (toBroker ? "888888" : "123456");
        EXPECT_TRUE (test::findButton (form, L"转账")->hasKeyboardFocus (false));
        said.clear();
        answerDialogs ({ { 0, {} } });
        for (int i = 0; i < 2; ++i) press (juce::KeyPress::returnKey);
        ASSERT_TRUE (test::waitFor ([&] { return amount.hasKeyboardFocus (false); })) << "back from one question";
        test::click (amount, { 60, 10 });
        enter ("100");
        enter ({});
        server.fault (fault);
        answerDialogs ({ { 1, {} }, { 1, {} } });
        press (juce::KeyPress::returnKey);
        if (fault.kind == Fault::silence) { EXPECT_TRUE (test::waitFor ([&] { return test::findButton (form, L"转账处理中…") != nullptr; })); }
        const bool isRefused = fault.kind == Fault::refuse;
        ASSERT_TRUE (test::waitFor ([&] { return said.size() >= 2 && (isRefused ? password : amount).hasKeyboardFocus (false); }));
        enter ({});
        type ("70");                                                // of the next one, or of the right password: nobody should read that
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 3; }));
        EXPECT_TRUE (said[2].startsWith (juce::String (told))) << said[2];
        EXPECT_EQ (! arrived (transfer).back()["bankPassword"].empty(), asksForTheBanks);
        EXPECT_EQ (amount.getText(), isRefused ? "100" : "70");
        EXPECT_EQ (password.getText(), isRefused ? "70" : "");
    }
    terminal->takeFocus();                                          // as after the lock
    EXPECT_TRUE (password.isEmpty() && password.hasKeyboardFocus (false)) << "the amount stands there";
}

TEST_F (TradeTerminal, WhatIsTypedInAFormIsNothingToSearchFor)
{
    BaseContent around;
    around.addAndMakeVisible (*terminal);
    test::show (around, 1280, 400);
    auto& page = open<BankTransferAccComponent> (TradeItem::transfer);
    auto& password = *test::find<juce::TextEditor> (page, [] (auto& editor) { return editor.getPasswordCharacter() != 0; });
    auto& amount = *test::find<juce::TextEditor> (page, [] (auto& editor) { return editor.getPasswordCharacter() == 0; });
    const auto typedAfter = [&] (juce::Component& last)
    {
        last.grabKeyboardFocus();
        test::runLoop (20);
        last.giveAwayKeyboardFocus();                               // to the window's own buttons
        return typeIntoForm (juce::KeyPress ('7', {}, '7'));
    };
    EXPECT_TRUE (typedAfter (password));
    EXPECT_EQ (password.getText(), "7");
    auto& direction = *test::find<juce::ComboBox> (page);
    for (auto* next : { &amount, &password })                       // the first that is empty: nobody reads a password in place of the amount
    {
        direction.setSelectedId (3 - direction.getSelectedId(), juce::sendNotificationSync);
        EXPECT_TRUE (typedAfter (direction));
        EXPECT_EQ (next->getText(), "7");
    }
    EXPECT_EQ (amount.getText(), "7");
    amount.grabKeyboardFocus();
    for (int i = 0; i < 2; ++i) test::press (*terminal, { juce::KeyPress::tabKey, juce::ModifierKeys::shiftModifier, 0 });
    EXPECT_TRUE (! amount.hasKeyboardFocus (false) && isFormAwaited()) << "back to the menu";
    auto& funds = *test::find<juce::TableListBox> (page);
    test::click (funds, { 50, 50 });
    EXPECT_FALSE (typedAfter (funds));
    EXPECT_FALSE (typedAfter (field (open<COperateSimTradeView> (TradeItem::buy), 0).getBox())) << "a code to look at, not a quantity";
}

// Else it would go out again, by somebody who believes that the last one has failed. An order has time to be answered meanwhile.
TEST_F (TradeTerminal, ATransferWaitsUntilTheLastOneWasReadButForNoOrder)
{
    auto& form = *test::find<AccountTrade> (open<BankTransferAccComponent> (TradeItem::transfer));
    auto& amount = *test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() == 0; });
    auto& password = *test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() != 0; });
    ASSERT_TRUE (test::waitFor ([&] { return test::find<juce::Label> (form, [] (auto& label) { return label.getText() == juce::String (L"演示银行"); }) != nullptr; }));
    server.fault ({ .kind = Fault::late, .id = entrust, .value = 60000 });
    trade.entrustOrder ({}, {});
    ASSERT_TRUE (trade.isOrderUnderWay());
    tellOutcome ("unknown", true);
    const juce::String before (L"本笔尚未提交，之前的结果：\n"), question (L"你确定要转入100元吗？\n银行：演示银行");
    const struct { std::vector<std::pair<int, std::function<void()>>> answers; juce::String told; } cases[] {
        { { { 0, {} } }, before + "unknown" }, { { { 1, {} }, { 0, {} } }, before + "unknown " + question }, { { { 0, {} } }, question } };
    for (const auto& c : cases)
    {
        amount.setText ("100");
        said.clear();
        answerDialogs (c.answers);
        test::findButton (form, L"转账")->triggerClick();
        ASSERT_TRUE (test::waitFor ([&] { return said.size() == int (c.answers.size()) && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        EXPECT_EQ (said.joinIntoString (" "), c.told);
        auto& next = c.told.contains (question) ? amount : password;          // after what was told, he may type that without a look
        EXPECT_TRUE (test::waitFor ([&] { return next.hasKeyboardFocus (false); })) << c.told;
    }
    EXPECT_TRUE (arrived (transfer).empty());
}

TEST_F (TradeTerminal, ATransferNeedsItsBank)
{
    constexpr std::uint32_t banks = 0x02060100;
    const auto none = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (banks), { "0", "", {}, {} }, "");
    server.fault ({ .kind = Fault::silence, .id = banks });
    auto& page = open<BankTransferAccComponent> (TradeItem::transfer);
    auto& form = *test::find<AccountTrade> (page);
    const auto press = [&]
    {
        test::find<juce::TextEditor> (form, [] (auto& editor) { return editor.getPasswordCharacter() == 0; })->setText ("100");
        test::findButton (form, L"转账")->triggerClick();
    };
    press();
    EXPECT_TRUE (test::waitFor ([] { return QNBubble::getInstance()->getText() == juce::String (L"正在查询银行账户，请稍候"); }));

    const struct { Fault fault; const wchar_t* told; } cases[] {
        { { .kind = Fault::refuse, .id = banks, .code = "5", .text = "busy" }, L"转账未提交：未取得银行账户信息，请点击“刷新”后重试。" },
        { { .kind = Fault::brokenBody, .id = banks, .text = none }, L"资金账号尚未绑定银行账户，请联系券商办理" },
        { { .kind = Fault::late, .id = banks, .value = 1 }, L"你确定要转入100元吗？\n银行：演示银行" } };
    int asked = 1;
    for (const auto& [fault, told] : cases)
    {
        server.fault (fault);
        if (asked > 1) page.reload();                                   // the first question goes out again by itself
        ASSERT_TRUE (server.waitFor (banks, ++asked, 5000));
        bool isAnswered = false;                                        // after the page's own question
        trade.queryHisMatch ({ trade.getOperatorInfo(), "", "", "", "", "" }, [&] (auto&&...) { isAnswered = true; });
        ASSERT_TRUE (test::waitFor ([&] { return isAnswered; }));
        said.clear();
        answerDialogs ({ { 0, {} } });
        press();
        ASSERT_TRUE (test::waitFor ([this] { return said.size() == 1 && juce::Component::getCurrentlyModalComponent() == nullptr; }));
        EXPECT_EQ (said[0], juce::String (told));
    }
    EXPECT_TRUE (arrived (transfer).empty());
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

// Brokers list the banks in any order, and the page asks again after the password was typed.
TEST_F (TradeTerminal, ATransferGoesToTheBankThatTheFormShows)
{
    constexpr std::uint32_t banks = 0x02060100;
    const auto list = [this] (std::initializer_list<std::pair<const char*, const char*>> accounts)
    {
        std::vector<mdlink::services::broker::Values> rows;
        for (const auto& [number, name] : accounts) rows.push_back ({ { "bankNo", number }, { "bankName", name } });
        server.clearFaults();
        server.fault ({ .kind = Fault::brokenBody, .id = banks, .times = -1,
                        .text = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (banks), { "0", "", {}, rows }, "") });
    };
    const std::pair first { "1001", "甲银行" }, second { "1002", "乙银行" };
    list ({ first, second });
    auto& page = open<BankTransferAccComponent> (TradeItem::transfer);
    const auto shows = [&] (const char* name) { return test::find<juce::Label> (page, [=] (auto& label) { return label.getText() == juce::String::fromUTF8 (name); }) != nullptr; };
    ASSERT_TRUE (test::waitFor ([&] { return shows (first.second); }));
    const struct { std::initializer_list<std::pair<const char*, const char*>> listed; std::pair<const char*, const char*> expected; } cases[] {
        { { second, first }, first }, { { second }, second } };
    for (const auto& [listed, expected] : cases)
    {
        list (listed);
        page.reload();
        bool isAnswered = false;                                    // after the page's own question
        trade.queryBankAcct ([&] (auto&&...) { isAnswered = true; });
        ASSERT_TRUE (test::waitFor ([&] { return isAnswered; }));
        EXPECT_TRUE (shows (expected.second));
        test::find<juce::TextEditor> (page, [] (auto& editor) { return editor.getPasswordCharacter() == 0; })->setText ("100");
        said.clear();
        const auto before = arrived (transfer).size();
        answerDialogs ({ { 1, {} }, { 1, {} } });
        test::findButton (page, L"转账")->triggerClick();
        ASSERT_TRUE (test::waitFor ([&] { return said.size() == 2 && arrived (transfer).size() == before + 1; }));
        EXPECT_TRUE (said[0].contains (juce::String::fromUTF8 (expected.second))) << said[0];
        EXPECT_EQ (arrived (transfer).back().at ("bankNo"), expected.first);
    }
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

    tellOutcome ("the order was sent");
    EXPECT_TRUE (test::waitFor ([] { return outcome().isNotEmpty(); }));
    test::runLoop (1100);
    // A newer order takes its place in the list while the question is open.
    answerDialogs ({ { 1, [&] { place ("000001", "SZSE"); EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 2; })); } } });
    server.fault ({ .kind = Fault::late, .id = cancel, .value = 300 });
    table.cancelChecked();
    ASSERT_TRUE (test::waitFor ([this] { return arrived (cancel).size() == 1; }));
    EXPECT_TRUE (said[0].contains (juce::String (first)) && said[0].contains (juce::String (L" 100股"))) << said[0];
    EXPECT_EQ (test::find<ListNote> (page)->getText(), juce::String (L"撤单处理中…"));
    EXPECT_EQ (outcome(), "the order was sent");
    EXPECT_TRUE (test::waitFor ([&] { return outcome() == L"撤单已提交,合同号是" + juce::String (first); })) << outcome();
    EXPECT_EQ (test::find<ListNote> (page)->getText(), "");
    EXPECT_EQ (arrived (cancel).front().at ("orderNo"), first);
    EXPECT_EQ (arrived (cancel).front().at ("exchCode"), "SSE");
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1; })) << "the other one stays";

    place ("600000", "SSE");
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 2; }));
    test::findButton (page, L"全选中")->onClick();
    page.takeFocus();
    said.clear();
    const auto last = [&] { place ("600000", "SSE"); EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 3; })); };
    answerDialogs ({ { 1, last } });
    press (juce::KeyPress::returnKey);
    EXPECT_TRUE (test::waitFor ([&] { return table.getNumRows() == 1; })) << "each of them";
    EXPECT_TRUE (said[0].startsWith (juce::String (L"共有2笔委托需要撤单，请确认\n买入 "))) << said[0];
    EXPECT_EQ (juce::StringArray::fromLines (said[0]).size(), 3) << said[0];
    EXPECT_TRUE (test::waitFor ([&] { return page.hasKeyboardFocus (true); })) << "back from the question";
    answerDialogs ({ { 1, {} } });
    press (juce::KeyPress::returnKey);
    ASSERT_EQ (said.size(), 2);
    EXPECT_TRUE (said[1].startsWith (juce::String (L"请选择"))) << said[1];
}

// Whoever ticks the next one at once ticks that one.
TEST_F (TradeTerminal, NoOrderMovesUnderTheMouse)
{
    auto& table = *test::find<COperateSimCancelTable> (open<COperateSimCancel> (TradeItem::cancel));
    const auto shows = [&] (const juce::String& expected)
    {
        return test::waitFor ([&]
        {
            juce::String rows;
            for (const auto& row : table.getRows()) rows << (rows.isEmpty() ? "" : " ") << row[0].text;
            return rows == expected;
        });
    };
    const auto answer = [&] (std::initializer_list<std::array<const char*, 3>> orders)
    {
        std::vector<mdlink::services::broker::Values> rows;
        for (const auto& [number, time, status] : orders)
            rows.push_back ({ { "orderNO", number }, { "orderDate", "20240105" }, { "orderTime", time }, { "exchCode", "SSE" }, { "secuCode", "600000" },
                              { "secuAcctCode", "A800100010" }, { "openCloseFlagCode", "1" }, { "orderStatusCode", status } });
        server.clearFaults();
        server.fault ({ .kind = Fault::brokenBody, .id = 0x02050100, .times = -1,
                        .text = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (0x02050100), { "0", "", {}, rows }, "") });
        trade.queryOrder (false);
    };
    for (const auto& [column, forwards] : { std::pair (0, true), { 4, false }, { 1, false } })       // as they come, by status, by number
    {
        SCOPED_TRACE (column);
        table.sortOrderChanged (column, forwards);
        answer ({ { "5001", "10:00:00", "2" }, { "5002", "10:01:00", "2" }, { "5003", "10:02:00", "2" } });
        ASSERT_TRUE (shows ("5003 5002 5001"));
        point (table.getScreenBounds().getCentre());
        answer ({ { "5001", "10:00:00", "2" }, { "5002", "10:01:00", "2" }, { "5003", "10:02:00", "6" }, { "5004", "10:03:00", "2" } });
        EXPECT_TRUE (shows ("5003 5002 5001 5004"));
        table.setAllChecked (true);
        said.clear();
        answerDialogs ({ { 0, {} } });
        table.cancelChecked();
        EXPECT_TRUE (said[0].startsWith (juce::String (L"共有3笔"))) << said[0];
        point ({ 1599, 999 });
        EXPECT_TRUE (shows ("5004 5002 5001"));
    }
}

// One notice for one wish: nobody reads forty, a few at a time, before the next order.
TEST_F (TradeTerminal, CancelsThatFailAreToldTogether)
{
    constexpr std::uint32_t orders = 0x02050100;
    std::vector<mdlink::services::broker::Values> rows;
    for (int number = 5001; number <= 5040; ++number)
        rows.push_back ({ { "orderNO", std::to_string (number) }, { "orderDate", "20240105" }, { "exchCode", "SSE" }, { "secuCode", "600000" },
                          { "secuAcctCode", "A800100010" }, { "openCloseFlagCode", "1" }, { "orderStatusCode", "2" } });
    server.fault ({ .kind = Fault::brokenBody, .id = orders, .times = -1,
                    .text = mdlink::services::broker::encodeAnswer (*mdlink::services::broker::findMessage (orders), { "0", "", {}, rows }, "") });
    server.fault ({ .kind = Fault::refuse, .id = cancel, .times = -1, .code = "5", .text = "busy" });
    auto& table = *test::find<COperateSimCancelTable> (open<COperateSimCancel> (TradeItem::cancel));
    trade.queryOrder (false);
    ASSERT_TRUE (test::waitFor ([&] { return table.getNumRows() == 40; }));
    table.setAllChecked (true);
    answerDialogs ({ { 1, {} } });
    table.cancelChecked();
    ASSERT_TRUE (test::waitFor ([] { return outcome().isNotEmpty(); }));
    EXPECT_EQ (arrived (cancel).size(), 40u);
    EXPECT_TRUE (outcome().startsWith (juce::String (L"撤单（委托编号5001、5002、")) && outcome().endsWith ("busy")) << outcome();
    EXPECT_EQ (outcome().indexOf (juce::String (L"撤单失败")), outcome().lastIndexOf (juce::String (L"撤单失败")));
}

// The broker numbers each day anew: what was ticked or asked about yesterday is no order of today.
TEST_F (TradeTerminal, CancelsNothingOfAnotherDay)
{
    auto& page = open<COperateSimCancel> (TradeItem::cancel);
    auto& table = *test::find<COperateSimCancelTable> (page);
    const auto showDay = [&] (const std::string& day, const char* code, const char* side, const std::string& another = "none")
    {
        std::vector<mdlink::services::broker::Values> orders;
        for (const auto& date : { day, another })
            if (date != "none")
                orders.push_back ({ { "orderNO", "5001" }, { "orderDate", date }, { "exchCode", "SSE" }, { "secuCode", code }, { "secuAcctCode", "A800100010" },
                                    { "openCloseFlagCode", side }, { "orderStatusCode", date == day ? "2" : "8" } });
        const auto& answer = *mdlink::services::broker::findMessage (0x02050100);
        server.clearFaults();
        server.fault ({ .kind = Fault::brokenBody, .id = 0x02050100, .times = -1, .text = mdlink::services::broker::encodeAnswer (answer, { "0", "", {}, orders }, "") });
        trade.queryOrder (false);
        ASSERT_TRUE (test::waitFor ([&] { return trade.getTodayOrders().size() == orders.size() && table.getNumRows() == 1 && table.getRows()[0][1].text == juce::String (day); }));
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

    // Some brokers list that number's order of yesterday, too, or repeat it without a date.
    std::size_t cancels = 0;
    for (const char* another : { "20240105", "" })
    {
        showDay ("20240108", "600000", "A", another);
        table.setAllChecked (true);
        answerDialogs ({ { 1, {} } });
        table.cancelChecked();
        EXPECT_TRUE (test::waitFor ([&] { return arrived (cancel).size() == cancels + 1 && ! trade.isCancelUnderWay(); })) << "beside " << another;
        cancels = arrived (cancel).size();
    }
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

// Its second click would meet the next dialog, or the list below.
TEST_F (TradeTerminal, TheSecondClickOnAConfirmationDoesNothing)
{
    auto& page = open<COperateSimTradeView> (TradeItem::sell);
    int charts = 0;
    terminal->onChartWanted = [&] { ++charts; };
    ASSERT_TRUE (test::waitFor ([&] { return test::find<CHoldTable> (page)->getNumRows() == 2; }));
    auto* rows = test::find<juce::TableListBox> (page);
    const auto at = terminal->getLocalPoint (rows, rows->getCellPosition (1, 0, true).getCentre());
    terminal->setTopLeftPosition (0, 300);                          // there is room for the questions above the list
    const auto click = [&]
    {
        auto& dialog = *juce::Component::getCurrentlyModalComponent();
        auto& button = *test::findButton (dialog, L"确认");
        test::runLoop (700);                                        // the second one of the click before has come by then
        EXPECT_TRUE (dialog.isCurrentlyModal());
        dialog.setTopLeftPosition (dialog.getPosition() + terminal->localPointToGlobal (at) - button.getScreenBounds().getCentre());
        test::doubleClick (button, button.getLocalBounds().getCentre().toFloat());
    };
    for (int i = 0; i < 2; ++i)
    {
        answerDialogs ({ { -1, click } });
        EXPECT_EQ (showTradePrompt ("?", true), 1);
    }
    test::runLoop (700);
    EXPECT_EQ (charts, 0);
    EXPECT_TRUE (test::find<HistoryEditor> (page)->hasKeyboardFocus (false));
    test::click (*terminal, at.toFloat());
    EXPECT_TRUE (test::waitFor ([&] { return charts == 1; }));
}

// What is typed next would go on as the quantity of the order before.
TEST_F (TradeTerminal, AfterAKeyHasClosedAQuestionTheNextClickCounts)
{
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    auto& code = *test::find<HistoryEditor> (page);
    test::click (code, { 60, 10 });
    field (page, 0).takeFocus();
    answerDialogs ({ { -1, [] { EXPECT_EQ (std::system ("xdotool key Escape"), 0); } } });
    EXPECT_EQ (showTradePrompt ("?", true), 0);
    EXPECT_TRUE (test::waitFor ([&] { return field (page, 0).hasKeyboardFocus (true); }));
    test::click (*terminal, terminal->getLocalPoint (&code, juce::Point<float> (60, 10)));
    EXPECT_TRUE (code.hasKeyboardFocus (true));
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
    const auto place = rows->localPointToGlobal (at).roundToInt();
    test::useDisplay ("mousemove " + juce::String (place.x) + " " + juce::String (place.y)
                      + " mousedown 1 sleep 0.1 mouseup 1 sleep 0.1 mousedown 1 sleep 0.4 mouseup 1");
    test::runLoop (juce::MouseEvent::getDoubleClickTimeout() + 100);
    EXPECT_EQ (charts, 1) << "a slow double-click takes it over";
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
        auto& list = *test::find<CGenericTable> (*terminal->getCurrentPage());
        const auto place = list.getPosition();
        server.fault ({ .kind = Fault::refuse, .id = question, .times = -1, .code = "5", .text = "busy" });
        const auto askAgain = [this]
        {
            trade.refreshAll();
            if (auto* page = dynamic_cast<TradeReload*> (terminal->getCurrentPage())) page->reload();
        };
        askAgain();
        EXPECT_TRUE (test::waitFor ([&] { return note->getHeight() > 0; }));
        EXPECT_TRUE (note->getText().contains (juce::Time (sys::now() * 1000).formatted ("%H:"))) << note->getText();
        EXPECT_EQ (list.getPosition(), place) << "no row moves from under the mouse";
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

    order.orderQty = 200;
    server.fault ({ .kind = Fault::dropBefore, .id = entrust });
    cases[0].send();
    terminal->openMenuItem (TradeItem::orders);
    auto* note = test::find<ListNote> (*terminal->getCurrentPage());
    const auto names = [&] (const wchar_t* quantity) { return note->getText().contains (juce::String (quantity)); };
    EXPECT_TRUE (test::waitFor ([&] { return names (L"100股：结果未知") && names (L"200股：结果未知"); })) << note->getText();
    EXPECT_TRUE (test::waitFor ([&] { return note->getHeight() > 50; }));
    test::keepPicture (test::picture (*terminal), "trade-missed-two");

    // What else is true hides none of it, and many leave the list its place.
    ASSERT_TRUE (test::waitFor ([] { return qntd::isConnected(); }));
    server.fault ({ .kind = Fault::refuse, .id = 0x02050100, .times = -1, .code = "5", .text = "busy" });
    trade.refreshAll();
    EXPECT_TRUE (test::waitFor ([&] { return names (L"未能从交易服务器取得最新数据") && names (L"200股：结果未知"); })) << note->getText();
    server.fault ({ .kind = Fault::dropBefore, .id = entrust, .times = -1 });
    for (int more = 0; more < 7; ++more) cases[0].send();
    EXPECT_TRUE (names (L"委托处理中…") && names (L"200股：结果未知")) << note->getText();
    EXPECT_LE (note->getHeight(), 80);                              // the lowest page has 160
    EXPECT_TRUE (test::waitFor ([&] { return names (L"9笔委托结果未知") && ! trade.isOrderUnderWay(); }, 15000)) << note->getText();
    test::runLoop (50);
    EXPECT_GT (note->getHeight(), 80) << "each of them can be read";
    test::keepPicture (test::picture (*terminal), "trade-missed-many");
    terminal->setSize (1280, 230);                                  // as low as in the smallest window
    for (const auto item : { TradeItem::orders, TradeItem::cancel, TradeItem::positions, TradeItem::buy })
    {
        terminal->openMenuItem (item);
        test::runLoop (50);
        EXPECT_GE (test::find<ListNote> (*terminal->getCurrentPage())->getHeight(), 26) << int (item);
        EXPECT_GE (test::find<CGenericTable> (*terminal->getCurrentPage())->getHeight(), 100) << "two rows on page " << int (item);
        test::keepPicture (test::picture (*terminal), "trade-missed-low-" + juce::String (int (item)));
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
        ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "StockTrade" }, { "FunctionNo", commands::showWholeTerminal } }));
        ASSERT_TRUE (test::waitFor ([&] { return layout == 1; }));
        postOpenStockDetail (1);
        EXPECT_TRUE (test::waitFor ([&] { return layout == 0; })) << "who asks for the K-lines wants to see them";
    }

    // On another page what is typed is a stock, until he goes to the lock: then it is the password, and nobody reads it in the search.
    trade.setLocked (true);
    {
        CMarketingCom panel ("StockTrade", {});
        test::show (panel, 1280, 400);
        auto& password = *test::find<juce::TextEditor> (*test::find<CLockCom> (panel));
        test::runLoop (100);
        leaveForms();                                               // as with every page
        EXPECT_FALSE (password.hasKeyboardFocus (false) || typeIntoForm (juce::KeyPress ('6', {}, '6')));
        test::click (password, { 50, 10 });
        test::runLoop (20);
        password.giveAwayKeyboardFocus();
        EXPECT_TRUE (typeIntoForm (juce::KeyPress ('9', {}, '9')));
        EXPECT_EQ (password.getText(), "9");
        password.giveAwayKeyboardFocus();
        EXPECT_FALSE (typeIntoForm (juce::KeyPress (juce::KeyPress::downKey)));

        test::find<CLockCom> (panel)->checkPassword();
        for (const char digit : std::string ("123456")) typeIntoForm (juce::KeyPress (digit, {}, juce::juce_wchar (digit)));
        EXPECT_EQ (password.getText(), "123456") << "it takes the place of the refused one";

        test::find<CTradeCom> (panel)->setSize (1280, 0);                                  // the list has all the room
        EXPECT_FALSE (typeIntoForm (juce::KeyPress ('6', {}, '6')));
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
        page.getFirst()->getPanel()->setWantsKeyboardFocus (true);
        test::click (lock, { 50, 50 });
        EXPECT_TRUE (typeIntoForm (six));
        test::click (*page.getFirst()->getPanel(), { 50, 50 });
        EXPECT_FALSE (typeIntoForm (six));
        EXPECT_FALSE (isFormAwaited());
        test::click (lock, { 50, 50 });
        EXPECT_TRUE (typeIntoForm (six));
        EXPECT_TRUE (isFormAwaited());

        ComponentRouter::getInstance()->sendMessage (messageText ({ { "TO_COMPONENT_NAME", "StockTrade" }, { "FunctionNo", commands::showWholeTerminal } }));
        ASSERT_TRUE (test::waitFor ([&] { return lock.getHeight() == page.getHeight(); }));
        test::findButton (lock, L"取消")->triggerClick();
        ASSERT_TRUE (test::waitFor ([&] { return lock.getHeight() < page.getHeight(); }));
        EXPECT_FALSE (lock.getBounds().isEmpty() || isFormAwaited()) << "he has closed it, though it is in sight";
    }
    for (auto* type : { "List", "StockTrade" }) pageServices().panels.erase (type);
    CTradeFactory::releaseInstance();
}

// Ten idle minutes lock it, wherever the keys are. Who comes back types his password, and nobody reads it in the search.
TEST_F (TradeTerminal, WhatIsTypedAfterTheLockIsThePassword)
{
    BaseContent page, place;
    juce::Component list, otherWindow;
    juce::XEmbedComponent webPage;                                  // it would read the password
    MyEditor search (false);
    const juce::ScopedValueSetter<MyEditor*> shared (sharedSearchBox, &search);
    for (auto* one : { &list, &otherWindow }) one->setWantsKeyboardFocus (true);
    test::show (otherWindow, 100, 50);
    test::show (page, 1280, 800);                                   // last: the desktop gives the keys to each new window, some time
    page.addAndMakeVisible (list);
    page.addAndMakeVisible (search);
    page.addAndMakeVisible (webPage);
    page.addAndMakeVisible (place);
    place.addAndMakeVisible (*terminal);
    list.setBounds (0, 0, 1280, 400);
    place.setBounds (0, 400, 1280, 400);
    terminal->setSize (1280, 400);
    auto& order = field (open<COperateSimTradeView> (TradeItem::buy), 0).getBox();
    const std::pair<juce::Component*, bool> cases[] { { &list, false }, { &otherWindow, false }, { &order, true }, { &search, false }, { &webPage, true } };
    for (const auto& [owner, isInTerminal] : cases)
    {
        ASSERT_TRUE (test::waitFor ([owner = owner] { owner->grabKeyboardFocus(); return owner->hasKeyboardFocus (false); }));
        trade.setLocked (true);
        auto& password = *test::find<juce::TextEditor> (*test::find<CLockCom> (*terminal));
        test::runLoop (50);
        EXPECT_EQ (password.hasKeyboardFocus (false), isInTerminal);
        EXPECT_EQ (owner->hasKeyboardFocus (false), ! isInTerminal);
        const juce::KeyPress one ('1', {}, '1');
        EXPECT_TRUE (juce::Component::getCurrentlyFocusedComponent()->keyPressed (one) || typeIntoForm (one));
        EXPECT_EQ (password.getText(), "1");
        test::click (list, { 900, 300 });                           // the other window lies elsewhere
        EXPECT_FALSE (typeIntoForm (juce::KeyPress ('6', {}, '6'))) << "a stock";
        trade.setLocked (false);
        ASSERT_TRUE (test::waitFor ([this] { return test::find<CLockCom> (*terminal) == nullptr; }));
    }

    place.setSize (1280, 0);                                        // he has closed the terminal, and reads on
    ASSERT_TRUE (test::waitFor ([&] { webPage.grabKeyboardFocus(); return webPage.hasKeyboardFocus (false); }));
    trade.setLocked (true);
    test::runLoop (50);
    EXPECT_TRUE (webPage.hasKeyboardFocus (false));
    trade.setLocked (false);
    ASSERT_TRUE (test::waitFor ([this] { return test::find<CLockCom> (*terminal) == nullptr; }));
    place.setSize (1280, 400);

    // He was elsewhere when it locked: the keys come back to the search, where he had left them.
    const auto goTo = [] (juce::Component& window) { test::useDisplay ("windowfocus " + juce::String (juce::int64 (window.getWindowHandle()))); };
    ASSERT_TRUE (test::waitFor ([&] { search.grabKeyboardFocus(); return search.hasKeyboardFocus (false); }));
    goTo (otherWindow);
    ASSERT_FALSE (search.hasKeyboardFocus (false));
    trade.setLocked (true);
    goTo (page);
    ASSERT_TRUE (test::waitFor ([&] { return search.hasKeyboardFocus (false); }));
    search.keyPressed (juce::KeyPress ('1', {}, '1'));
    EXPECT_EQ (test::find<juce::TextEditor> (*test::find<CLockCom> (*terminal))->getText(), "1");
    EXPECT_TRUE (search.isEmpty());
    trade.setLocked (false);
    ASSERT_TRUE (test::waitFor ([this] { return test::find<CLockCom> (*terminal) == nullptr; }));
    test::runLoop (100);
    EXPECT_TRUE (test::waitFor ([&] { return search.hasKeyboardFocus (false); })) << "the next code is no quantity of the order that waits below";
}

// The broker ends the session behind the lock: that is told more than once, and the lock has gone by then.
TEST_F (TradeTerminal, TheEndOfALockedSessionLeavesTheKeysWhereTheyAre)
{
    terminal->showLockScreen();
    juce::TextEditor search;
    test::show (search, 200, 30);
    sys::gui::moveKeysTo (search);
    ASSERT_TRUE (search.hasKeyboardFocus (false));
    trade.logout ({});
    ASSERT_TRUE (test::waitFor ([this] { return test::find<CLockCom> (*terminal) == nullptr; }));
    test::runLoop (50);
    EXPECT_TRUE (search.hasKeyboardFocus (false));
}

TEST_F (TradeTerminal, ReturnsTooManyAfterUnlockingSendNothing)
{
    const auto returnsLeadTo = [this] (const wchar_t* button)
    {
        terminal->showLockScreen();
        auto* lock = test::find<CLockCom> (*terminal);
        test::find<juce::TextEditor> (*lock)->setText ("123456");
        lock->checkPassword();
        EXPECT_TRUE (test::waitFor ([this] { return terminal->getCurrentPage()->hasKeyboardFocus (true); }));
        for (int i = 0; i < 5; ++i) press (juce::KeyPress::returnKey);
        return test::findButton (*terminal->getCurrentPage(), button)->hasKeyboardFocus (true) || juce::Component::getCurrentlyModalComponent() != nullptr;
    };
    auto& page = open<COperateSimTradeView> (TradeItem::buy);
    page.getContent().setStockCode ("SH600000");
    field (page, 0).setValue (100);
    EXPECT_FALSE (returnsLeadTo (L"买入"));
    EXPECT_EQ (field (page, 0).getText(), "100");

    auto& form = *test::find<AccountTrade> (open<BankTransferAccComponent> (TradeItem::transfer));
    for (const bool isHidden : { false, true })
        test::find<juce::TextEditor> (form, [isHidden] (auto& editor) { return (editor.getPasswordCharacter() != 0) == isHidden; })->setText ("100");
    EXPECT_FALSE (returnsLeadTo (L"转账"));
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
    EXPECT_TRUE (test::waitFor (isClosed)) << "a double-click on the confirmation is over, too";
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
