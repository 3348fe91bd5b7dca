// The broker has its own tables of the protocol. Each message filled by one side must mean the same to the other.

#include <algorithm>
#include <sstream>

#include "TradeDay.h"
#include "mdlink/broker/Schema.h"
#include "qntd/Frames.h"

using namespace mdlink::services;

namespace {

// Every field of an answer says its own name; a number says it as a number.
std::int64_t numberOf (const std::string& name)
{
    std::int64_t number = 7;
    for (const char c : name) number = (number * 31 + c) % 30000;
    return number;
}

broker::Values named (const std::vector<broker::Field>& fields)
{
    broker::Values values;
    for (const auto& field : fields)
        values[field.name] = field.type == 's' ? broker::Value (field.name) : broker::Value (numberOf (field.name));
    return values;
}

std::shared_ptr<MsgNode> answerTo (std::uint32_t id)
{
    const auto& message = *broker::findMessage (id);
    broker::Answer answer { "0", "errorMsg", named (message.answer), {} };
    if (! message.row.empty()) answer.rows = { named (message.row), {}, named (message.row) };
    const auto body = broker::encodeAnswer (message, answer, "requestId");
    const auto node = std::make_shared<MsgNode> (int (body.size()));
    std::copy (body.begin(), body.end(), node->data.get());
    return node;
}

using Names = std::map<std::string, std::string>;       // members that another field fills; "": none does

void checkMember (const std::string& name, const std::string& value)
{
    EXPECT_TRUE (value == name || value == std::to_string (numberOf (name))) << name << " is " << value;
}
void checkMember (const std::string& name, double value) { EXPECT_EQ (value, name.empty() ? 0 : double (numberOf (name))) << name; }

template <class... Member>
void checkMembers (const std::string& names, const Names& renamed, const Member&... members)
{
    std::istringstream text (names);
    const auto next = [&]
    {
        std::string name;
        std::getline (text >> std::ws, name, ',');
        const auto found = renamed.find (name);
        return found == renamed.end() ? name : found->second;
    };
    (checkMember (next(), members), ...);
}

// Names all members of the record, in their order.
#define CHECK_ROWS(rows, renamed, ...) \
    { \
        const auto list = rows; \
        ASSERT_EQ (list.size(), 3u); \
        const auto& [__VA_ARGS__] = list[2]; \
        checkMembers (#__VA_ARGS__, renamed, __VA_ARGS__); \
    }

}

TEST (Messages, ListsReachTheirRecords)
{
    const Names same;
    CHECK_ROWS (qntd::toFundInfo (answerTo (0x02010100)), same,
                fundAcctCode, cashBalanceAmt, cashAvailableAmt, cashAvailableFrzAmt, preferredCapitalAmt, grossAssetAmt, marketValue)
    CHECK_ROWS (qntd::toPositionInfo (answerTo (0x02020100)), same,
                fundAcctCode, secuAcctCode, exchCode, secuCode, posiBalanceQty, posiQty, posiAvailableQty, posiAvailableFrzQty,
                investCostAmt, investCostPrice, qtyUnitFactorValue, profitAmt, profitRatio)
    CHECK_ROWS (qntd::toAccountInfo (answerTo (0x02030100)), same,
                fundAcctCode, exchCode, secuAcctCode, secuAcctName, masterSecuAcctFlagCode)
    const Names noMatch { { "matchId", "" } };
    CHECK_ROWS (qntd::toOrderInfo (answerTo (0x02050100)), noMatch,
                orderDate, orderTime, orderType, fundAcctCode, currencyCode, orderNO, orderReffCode, exchCode, secuAcctCode,
                secuCode, secuBizTypeCode, buySellFlagCode, bizSubTypeCode, openCloseFlagCode, hedgeFlagCode, coveredFlagCode,
                orderWithdrawFlagCode, orderStatusCode, orderPriceTypeCode, marketPriceTypeCode, orderNetPrice, orderQty, matchId,
                matchQty, matchNetPrice, withdrawQty, withdrawTime, brokerErrorCode, brokerErrorMsg, brokerConfirmTime,
                brokerOrderId, brokerOriginOrderId, operateRemarkText)
    const Names ofMatch { { "orderDate", "matchDate" }, { "orderTime", "matchTime" }, { "orderType", "" }, { "hedgeFlagCode", "" },
                          { "coveredFlagCode", "" }, { "orderWithdrawFlagCode", "" }, { "orderStatusCode", "" },
                          { "orderPriceTypeCode", "" }, { "marketPriceTypeCode", "" }, { "orderNetPrice", "" }, { "orderQty", "" },
                          { "withdrawTime", "" }, { "brokerErrorCode", "" }, { "brokerErrorMsg", "" }, { "brokerConfirmTime", "" },
                          { "operateRemarkText", "" } };
    CHECK_ROWS (qntd::toMatch (answerTo (0x02040100)), ofMatch,
                orderDate, orderTime, orderType, fundAcctCode, currencyCode, orderNO, orderReffCode, exchCode, secuAcctCode,
                secuCode, secuBizTypeCode, buySellFlagCode, bizSubTypeCode, openCloseFlagCode, hedgeFlagCode, coveredFlagCode,
                orderWithdrawFlagCode, orderStatusCode, orderPriceTypeCode, marketPriceTypeCode, orderNetPrice, orderQty, matchId,
                matchQty, matchNetPrice, withdrawQty, withdrawTime, brokerErrorCode, brokerErrorMsg, brokerConfirmTime,
                brokerOrderId, brokerOriginOrderId, operateRemarkText)
    CHECK_ROWS (qntd::toBankAcctInfo (answerTo (0x02060100)), same, fundAcctCode, openDate, bankNo, bankName, bankAcct, bankAcctStatus)
    CHECK_ROWS (qntd::toHisTransRecordInfo (answerTo (0x02070100)), same,
                fundAcctCode, tradeDate, currDate, orderTime, bankNo, bankName, orderNo, transType, sourceFlag, occurAmt,
                bktransStatus, bankErrorCode, bankErrorMsg, orderOccasion)
    CHECK_ROWS (qntd::toBankTransLogInfo (answerTo (0x02080100)), same,
                fundAcctCode, orderDate, orderTime, bankNo, bankName, transName, orderNo, sourceFlag, occurAmt, bktransStatus,
                bankErrorCode, cancelInfo, bankErrorMsg, remark, orderOccasion, cashBalanceAmt)
    CHECK_ROWS (qntd::toHisOrderInfo (answerTo (0x02090100)), same,
                fundAcctCode, currencyCode, orderType, orderNo, orderReffCode, exchCode, secuAcctCode, secuCode, secuBizTypeCode,
                buySellFlagCode, bizSubTypeCode, openCloseFlagCode, orderNetPrice, orderQty, matchQty, matchNetPrice, withdrawQty,
                orderDate, orderTime, orderPriceTypeCode, marketPriceTypeCode, brokerOrderId, brokerOriginOrderId, secuName,
                orderStatus, cancelInfo)
    CHECK_ROWS (qntd::toHisMatchInfo (answerTo (0x020A0100)), same,
                fundAcctCode, currencyCode, orderNo, exchCode, secuAcctCode, secuCode, buySellFlagCode, secuBizTypeCode,
                bizSubTypeCode, openCloseFlagCode, orderDate, matchDate, matchTime, matchQty, matchNetPrice, matchAmt, matchNo,
                occurAmt, fare0, fare1, fare2, standardfare, brokerOrderId, brokerOriginOrderId)
    CHECK_ROWS (qntd::toHisTransFundInfo (answerTo (0x020B0100)), same,
                fundAcctCode, tradeDate, currDate, serialNo, businessFlag, businessName, occurAmt, remark)
    CHECK_ROWS (qntd::toBranchInfo (answerTo (0x020C0100)), same, branchCode, branchName)
    CHECK_ROWS (qntd::toHisSecuFundInfo (answerTo (0x020D0100)), same,
                fundAcctCode, tradeDate, serialNo, exchCode, secuAcctCode, secuCode, secuName, businessFlag, businessName, occurAmt,
                matchQty, matchNetPrice, matchAmt, matchNo, fare0, fare1, fare2, standardfare, remark)
}

TEST (Messages, OutcomesOfOrdersReachTheirRecords)
{
    const auto order = qntd::toEntrustOrder (answerTo (0x01010100));
    checkMembers ("fundAcctCode, tradeDate, orderNO, confirmTime, brokerOrderID, brokerOriginOrderID, orderReffCode, brokerErrorCode, "
                  "brokerErrorMsg", {}, order.fundAcctCode, order.tradeDate, order.orderNO, order.confirmTime, order.brokerOrderID,
                  order.brokerOriginOrderID, order.orderReffCode, order.brokerErrorCode, order.brokerErrorMsg);
    EXPECT_TRUE (order.success && ! order.unknown && order.errorMsg == "errorMsg" && order.reserved.empty());

    const auto cancel = qntd::toCancelOrder (answerTo (0x01020100));
    checkMembers ("fundAcctCode, tradeDate, orderNo, origOrderNo, brokerOrderId, brokerOriginOrderId, brokerErrorCode, brokerErrorMsg",
                  {}, cancel.fundAcctCode, cancel.tradeDate, cancel.orderNo, cancel.origOrderNo, cancel.brokerOrderId,
                  cancel.brokerOriginOrderId, cancel.brokerErrorCode, cancel.brokerErrorMsg);

    const auto transfer = qntd::toBankTransfer (answerTo (0x01030100));
    checkMembers ("fundAcctCode, bankNo, transferDirection, occurAmt, orderNo, orderOccasion", {}, transfer.fundAcctCode,
                  transfer.bankNo, transfer.transferDirection, transfer.occurAmt, transfer.orderNo, transfer.orderOccasion);
}

using MessagesOverTheWire = test::TradeDay;

TEST_F (MessagesOverTheWire, RequestsReachTheServerWhole)
{
    const OperatorInfo head { "80010001", user.operatorPassword, "station", "PC", "type", "request" };
    const qntd::HisOrderReq history { head, "20240101", "20240104", "SSE", "A800100010", "600000" };
    const qntd::HisTransFundReq funds { head, "20240101", "20240104" };
    const std::map<std::string, std::string> account { { "fundAcctCode", "80010001" } },
        days { { "fundAcctCode", "80010001" }, { "startDate", "20240101" }, { "endDate", "20240104" } };
    auto tradeDays = days, bankDays = days;
    tradeDays.insert ({ { "exchCode", "SSE" }, { "secuAcctCode", "A800100010" }, { "secuCode", "600000" } });
    bankDays["bankNo"] = "1001";

    const struct { std::uint32_t id; std::function<void (qntd::Reply)> send; std::map<std::string, std::string> fields; } cases[] {
        { 0x03010100, [&] (auto r) { qntd::login (head, "ufx", r); }, { { "brokerVersionCode", "ufx" }, { "appVersion", "01" } } },
        { 0x01010100, [&] (auto r)
          {
              qntd::entrustOrder ({ head, "reff", "USD", "SSE", "600000", "A800100010", "1", "S1", "A", "2", "1", "MTK", 10.25, 300 }, r);
          },
          { { "orderReffCode", "reff" }, { "fundAcctCode", "80010001" }, { "currencyCode", "CNY" }, { "exchCode", "SSE" },
            { "secuCode", "600000" }, { "secuAcctCode", "A800100010" }, { "buySellFlagCode", "1" }, { "bizSubTypeCode", "S1" },
            { "openCloseFlagCode", "A" }, { "hedgeFlagCode", "2" }, { "orderPriceTypeCode", "1" }, { "marketPriceTypeCode", "MTK" },
            { "orderNetPrice", "10.25" }, { "orderQty", "300" } } },
        { 0x01020100, [&] (auto r) { qntd::cancelOrder (head, "12", "SZSE", r); }, { { "orderNo", "12" }, { "exchCode", "SZSE" } } },
        { 0x01030100, [&] (auto r) { qntd::bankTransfer ({ head, "1001", "1", "secret", 12.5 }, r); },
          { { "fundAcctCode", "80010001" }, { "bankNo", "1001" }, { "transferDirection", "1" }, { "bankPassword", "secret" }, { "occurAmt", "12.5" } } },
        { 0x02010100, [&] (auto r) { qntd::queryFund (head, r); }, account },
        { 0x02020100, [&] (auto r) { qntd::queryPosition (head, r); }, account },
        { 0x02030100, [&] (auto r) { qntd::querySecuAccount (head, r); }, account },
        { 0x02040100, [&] (auto r) { qntd::queryMatch (head, r); }, account },
        { 0x02050100, [&] (auto r) { qntd::queryOrder (head, r); }, account },
        { 0x02060100, [&] (auto r) { qntd::queryBankAcct (head, r); }, account },
        { 0x02070100, [&] (auto r) { qntd::queryHisTransRecord ({ head, "20240101", "20240104", "1001" }, r); }, bankDays },
        { 0x02080100, [&] (auto r) { qntd::queryBankTransLog (head, "1001", r); }, { { "fundAcctCode", "80010001" }, { "bankNo", "1001" } } },
        { 0x02090100, [&] (auto r) { qntd::queryHisOrder (history, r); }, tradeDays },
        { 0x020A0100, [&] (auto r) { qntd::queryHisMatch (history, r); }, tradeDays },
        { 0x020B0100, [&] (auto r) { qntd::queryHisTransFund (funds, r); }, days },
        { 0x020C0100, [&] (auto r) { qntd::queryBranch (head, "v", r); }, { { "brokerVersionCode", "v" } } },
        { 0x020D0100, [&] (auto r) { qntd::queryHisSecuFund (funds, r); }, days },
        { 0x03030100, [&] (auto r) { qntd::modifyPassword (head, "old", "new", r); },
          { { "fundAcctCode", "80010001" }, { "oldPassword", "old" }, { "newPassword", "new" } } },
        { 0x03020100, [&] (auto r) { qntd::logout (head, r); }, {} },
    };
    for (const auto& [id, send, fields] : cases)
    {
        EXPECT_EQ (test::ask (send).indicator, qntd::Ok);
        auto expected = fields;
        expected.insert ({ { "head.operatorCode", "80010001" }, { "head.operatorPassword", user.operatorPassword },
                           { "head.operateStationText", "station" }, { "head.operateWayTypeCode", "PC" },
                           { "head.brokerAcctType", "type" }, { "head.requestId", "request" } });
        const auto seen = server.seen();
        EXPECT_EQ (seen.back().id, id);
        EXPECT_EQ (seen.back().fields, expected) << std::hex << id;
    }
    for (const auto& message : qntd::messages)                  // the protocol has no other
        EXPECT_TRUE (message.id == qntd::heartbeatId || std::ranges::any_of (cases, [&] (auto& one) { return one.id == message.id; }))
            << message.name;
}
