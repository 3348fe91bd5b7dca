#include "TradeDay.h"

using TradingDay = test::TradeDay;

TEST_F (TradingDay, BuysCancelsSellsAndTransfers)
{
    ASSERT_TRUE (qntd::getErrorInfo (login().body, qntd::Login).success);
    const auto accounts = all (qntd::querySecuAccount, qntd::toAccountInfo);
    ASSERT_EQ (accounts.size(), 2u);
    EXPECT_EQ (accounts[0].secuAcctCode, "A800100010");

    const auto bought = place (order ("1", 10.02, 300));            // 100 at 10.01, 100 at 10.02, 100 wait
    ASSERT_TRUE (bought.success);
    EXPECT_EQ (bought.brokerErrorCode, "0");

    auto orders = all (qntd::queryOrder, qntd::toOrderInfo);
    ASSERT_EQ (orders.size(), 1u);
    EXPECT_EQ (orders[0].orderStatusCode, "7");
    EXPECT_EQ (orders[0].matchQty, 200);
    EXPECT_DOUBLE_EQ (orders[0].matchNetPrice, 10.015);
    EXPECT_DOUBLE_EQ (all (qntd::queryFund, qntd::toFundInfo)[0].cashAvailableAmt, 500000 - 2003 - 1002);

    const auto cancelled = qntd::toCancelOrder (
        test::ask ([&] (qntd::Reply reply) { qntd::cancelOrder (user, bought.orderNO, "SSE", reply); }).body);
    EXPECT_TRUE (cancelled.success);
    EXPECT_EQ (cancelled.origOrderNo, bought.orderNO);
    orders = all (qntd::queryOrder, qntd::toOrderInfo);
    ASSERT_EQ (orders.size(), 2u);
    EXPECT_EQ (orders[0].orderStatusCode, "5");
    EXPECT_EQ (orders[0].withdrawQty, 100);
    EXPECT_EQ (orders[1].orderType, "2");
    EXPECT_EQ (orders[1].orderStatusCode, "6");
    EXPECT_EQ (orders[1].matchQty, 0);

    EXPECT_EQ (place (order ("A", 9.99, 1100)).brokerErrorCode, "300006");      // today's purchase stays until tomorrow
    EXPECT_TRUE (place (order ("A", 9.99, 100)).success);
    const auto positions = all (qntd::queryPosition, qntd::toPositionInfo);
    ASSERT_EQ (positions.size(), 2u);
    EXPECT_EQ (positions[0].posiQty, 1100);
    EXPECT_EQ (positions[0].posiAvailableQty, 900);

    const qntd::BankTransferReq transfer { user, "1001", "2", "", 1234.56 };
    EXPECT_TRUE (qntd::toBankTransfer (test::ask ([&] (qntd::Reply reply) { qntd::bankTransfer (transfer, reply); }).body).success);
    EXPECT_DOUBLE_EQ (all (qntd::queryFund, qntd::toFundInfo)[0].cashBalanceAmt, 500000 - 2003 + 999 - 1234.56);

    books.addPast ("80010001", 45);
    const qntd::HisOrderReq past { user, "20231201", "20240105", "", "", "" };
    const auto orders45 = qntd::toHisOrderInfo (test::ask ([&] (qntd::Reply reply) { qntd::queryHisOrder (past, reply); }).body);
    const auto matches45 = qntd::toHisMatchInfo (test::ask ([&] (qntd::Reply reply) { qntd::queryHisMatch (past, reply); }).body);
    ASSERT_EQ (orders45.size(), 45u);
    ASSERT_EQ (matches45.size(), 45u);
    EXPECT_LT (orders45.front().orderDate, orders45.back().orderDate);
    EXPECT_EQ (matches45[7].orderNo, orders45[7].orderNo);
    EXPECT_DOUBLE_EQ (matches45[7].matchAmt, matches45[7].matchNetPrice * matches45[7].matchQty);
}
