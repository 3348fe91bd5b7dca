#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/trade/AccountTrade.h"
#include "pages/trade/CAddandSubEditor.h"
#include "pages/trade/CTradeInput.h"
#include "pages/trade/OrderRules.h"
#include "pages/trade/TradePrompt.h"
#include "pages/trade/TradeRows.h"

using namespace trade;
static constexpr auto buying = EOperateSimTradeType::buy, selling = EOperateSimTradeType::sell;

TEST (OrderRules, WhatTheExchangeTakes)
{
    const struct { EOperateSimTradeType side; Board board; bool isLimit; double price; juce::int64 quantity, held; const wchar_t* refusal; } cases[] = {
        { selling, Board::main, true, 10, 120, 250, L"一次性卖出所有零股" }, { selling, Board::main, true, 10, 50, 250, nullptr },
        { selling, Board::main, true, 10, 150, 250, nullptr },     { selling, Board::main, true, 10, 250, 250, nullptr },
        { selling, Board::gem, true, 10, 20, 50, L"剩余不足100股" }, { selling, Board::star, true, 10, 100, 150, L"剩余不足200股" },
        { selling, Board::star, true, 10, 150, 150, nullptr },     { selling, Board::star, true, 10, 150, 400, L"应不小于200股" },
        { buying, Board::star, true, 10, 201, 0, nullptr },        { buying, Board::star, true, 10, 199, 0, L"起点为200股" },
        { buying, Board::star, false, 10, 50001, 0, L"上限50000股" }, { buying, Board::gem, true, 10, 300100, 0, L"上限300000股" },
        { buying, Board::main, true, 10, 150, 0, L"100股或其整数倍" }, { buying, Board::main, false, 10, 1000100, 0, L"上限1000000股" },
        { buying, Board::main, true, 9.01, 100, 0, nullptr },      { buying, Board::main, true, 11.01, 100, 0, nullptr },
        { buying, Board::main, true, 11.02, 100, 0, L"涨跌停" },     { buying, Board::main, true, 9.00, 100, 0, L"涨跌停" } };
    for (const auto& c : cases)
    {
        const OrderDraft draft { c.side, c.board, c.isLimit, true, c.price, 11.01, 9.01, c.quantity, c.held };
        const auto refusal = refusalOfPrice (draft) + refusalOfQuantity (draft);
        EXPECT_TRUE (c.refusal == nullptr ? refusal.isEmpty() : refusal.contains (juce::String (c.refusal))) << refusal << " for " << c.quantity << " of " << c.held << " at " << c.price;
    }
    EXPECT_TRUE (refusalOfPrice ({ buying, Board::main, true, true, 10, 0, 0, 100, 0 }).contains (juce::String (L"涨跌停"))) << "no quote, no limits";
}

TEST (OrderRules, EachOrderHasAReferenceOfItsOwn)
{
    std::set<std::string> references;
    for (int i = 0; i < 1000; ++i)
        references.insert (CTradeInput::makeOrderReference());
    EXPECT_EQ (references.size(), 1000u);
}

TEST (OrderRules, HowMuch)
{
    EXPECT_EQ (largestPurchase (10000, 10), 900);
    EXPECT_EQ (largestPurchase (100000, 11), 8800);
    EXPECT_EQ (largestPurchase (5000, 3.21), 1500);
    EXPECT_EQ (largestPurchase (10000, 0), -1);
    EXPECT_EQ (quantityOfPart (Board::star, 900, 3), 300);
    EXPECT_EQ (quantityOfPart (Board::star, 500, 3), 0);
    EXPECT_EQ (quantityOfPart (Board::main, 400, 3), 100);
    EXPECT_EQ (quantityOfPart (Board::main, 250, 1), 250);
}

TEST (OrderRules, ACancelNamesWhatItWouldCancel)
{
    OrderInfo order;
    order.secuCode = "600000";
    order.orderQty = 1000;
    order.matchQty = 300;
    EXPECT_TRUE (cancelQuestion ({ order }).contains (juce::String (L" 700股"))) << cancelQuestion ({ order });
}

TEST (OrderRules, TheBrokersReasons)
{
    for (const auto* told : { L"[251259] no", L"柜台已拒绝，错误代码：251259" })
        EXPECT_EQ (rejectionText (told), juce::String (L"委托失败！\n原因：账户无交易权限"));
    EXPECT_EQ (rejectionText ("251259 120158"), juce::String (L"委托失败！\n原因：委托数量必须是每手股数的整数倍"));
    for (const auto* told : { L"资金不足", L"可用资金不足，可用1120158.50元", L"可用资金不足，可用120158.50元" })
        EXPECT_EQ (rejectionText (told), L"委托失败！\n" + juce::String (told));
    EXPECT_EQ (queryProblem ("资金不足"), juce::String (L"资金不足"));
}

TEST (TradeFields, ANumberStepsWithinItsRange)
{
    const test::Theme theme { 0 };
    CAddandSubEditor editor (juce::Colours::red);
    editor.decimals = 0;
    const struct { double minimum, maximum, step; bool single; double from, up, down; } cases[] = {
        { 100, 1000, 100, false, 0, 100, 0 }, { 100, 1000, 100, false, 150, 200, 100 }, { 100, 1000, 100, false, 950, 1000, 900 },
        { 100, 1000, 100, false, 100, 200, 0 }, { 100, 50, 100, false, 0, 50, 0 }, { 200, 1000, 1, true, 0, 200, 0 },
        { 200, 1000, 1, true, 200, 201, 0 }, { 200, 1000, 1, true, 1000, 1000, 999 }, { 100, 0, 100, false, 0, 0, 0 },
        { 100, 9000000, 100, false, 1234500, 1234600, 1234400 } };
    for (const auto& c : cases)
    {
        editor.setRange (c.minimum, 0, c.maximum, c.step, c.single);
        editor.setValue (c.from);
        editor.stepUp();
        EXPECT_EQ (editor.getValue(), c.up) << c.from << " of " << c.maximum;
        editor.setValue (c.from);
        editor.stepDown();
        EXPECT_EQ (editor.getValue(), c.down) << c.from << " of " << c.maximum;
    }
}

TEST (TradeFields, APromptTakesATextOfAnyLengthAtOnce)
{
    const test::Theme theme { 0 };
    TradeTipComponent tip (true);
    const auto start = juce::Time::getMillisecondCounter();
    tip.setText (juce::String (L"委托失败！\n") + juce::String::repeatedString (juce::String (L"错"), 10000));
    EXPECT_LT (juce::Time::getMillisecondCounter() - start, 2000u);
    EXPECT_TRUE (tip.getText().startsWith (juce::String (L"委托失败！\n错错")));
}

TEST (TradeFields, AMarketOrderHasNoPriceOfNothing)
{
    for (const auto& [price, shown] : { std::pair (0.0, juce::String (L"市价")), { 7.27, "7.27" } })
    {
        OrderInfo order;
        order.orderNetPrice = price;
        EXPECT_EQ (rowOf (order)[7].text, shown);
    }
}

TEST (TradeFields, ImpossibleQuantitiesAreNotShown)
{
    for (const auto& [quantity, shown] : { std::pair (300.0, "300"), { std::nan (""), "--" }, { 1e308, "--" }, { -1e19, "--" } })
    {
        OrderInfo order;
        order.orderQty = order.withdrawQty = quantity;
        const auto row = rowOf (order);
        EXPECT_EQ (row[8].text, shown);
        EXPECT_EQ (row[12].text, shown);
    }
}
