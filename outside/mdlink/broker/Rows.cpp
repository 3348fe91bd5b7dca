#include "mdlink/broker/Rows.h"

#include <cstdlib>

namespace mdlink::services::broker {
namespace {

double yuan (Money money) { return double (money) / 100; }

// What orders and matches say alike.
Values tradeRow (const Account& account, const std::string& stock, bool isSale, const std::string& order,
                 const std::string& reference)
{
    return { { "fundAcctCode", account.code }, { "currencyCode", "CNY" }, { "orderNO", order }, { "orderNo", order },
             { "orderReffCode", reference }, { "exchCode", exchangeOf (stock) }, { "secuAcctCode", account.shareholderOf (stock) },
             { "secuCode", stock.substr (2) }, { "secuBizTypeCode", "S1" }, { "buySellFlagCode", "1" },
             { "bizSubTypeCode", "S1" }, { "openCloseFlagCode", isSale ? "A" : "1" }, { "hedgeFlagCode", "1" },
             { "brokerOrderId", order }, { "brokerOriginOrderId", order } };
}

}

Values rowOf (const Account& account, const Order& order)
{
    auto row = tradeRow (account, order.code, order.isSale, order.number, order.reference);
    const std::string status (1, order.status);
    row.merge (Values {
        { "orderDate", order.date }, { "orderTime", order.time }, { "secuName", order.name },
        { "orderWithdrawFlagCode", order.withdrawn > 0 ? "1" : "0" }, { "orderStatusCode", status }, { "orderStatus", status },
        { "orderPriceTypeCode", order.priceType }, { "marketPriceTypeCode", order.marketType },
        { "orderNetPrice", yuan (order.price) }, { "orderQty", order.quantity }, { "matchQty", order.matched },
        { "matchNetPrice", order.matched > 0 ? yuan (order.amount) / double (order.matched) : 0.0 },
        { "withdrawQty", order.withdrawn }, { "withdrawTime", order.withdrawTime }, { "brokerErrorMsg", order.remark },
        { "cancelInfo", order.remark }, { "brokerConfirmTime", order.time }, { "orderType", order.isCancelEntry ? "2" : "1" } });
    return row;
}

Values rowOf (const Account& account, const Match& match)
{
    auto row = tradeRow (account, match.code, match.isSale, match.order, match.reference);
    const double amount = yuan (match.price * match.quantity);
    row.merge (Values {
        { "orderDate", match.orderDate }, { "matchDate", match.date }, { "tradeDate", match.date }, { "matchTime", match.time },
        { "secuName", match.name }, { "matchId", match.number }, { "matchNo", match.number },
        { "serialNo", std::int64_t (std::atoll (match.number.c_str())) }, { "matchQty", match.quantity },
        { "matchNetPrice", yuan (match.price) }, { "matchNetAmt", amount }, { "matchAmt", amount },
        { "occurAmt", match.isSale ? amount : -amount }, { "businessFlag", std::int64_t (match.isSale ? 2 : 1) },
        { "businessName", match.isSale ? "证券卖出" : "证券买入" } });
    return row;
}

Values rowOf (const Account& account, const Transfer& transfer)
{
    const std::string name = transfer.isToBank ? "证券转银行" : "银行转证券";
    return { { "fundAcctCode", account.code }, { "orderDate", transfer.date }, { "tradeDate", transfer.date },
             { "currDate", transfer.date }, { "orderTime", transfer.time }, { "bankNo", "1001" }, { "bankName", "演示银行" },
             { "transName", name }, { "businessName", name }, { "businessFlag", std::int64_t (transfer.isToBank ? 2 : 1) },
             { "orderNo", transfer.number }, { "serialNo", std::int64_t (std::atoll (transfer.number.c_str())) },
             { "transType", transfer.isToBank ? "2" : "1" }, { "sourceFlag", "0" }, { "occurAmt", yuan (transfer.amount) },
             { "bktransStatus", "2" }, { "bankErrorMsg", "交易成功" }, { "orderOccasion", transfer.date },
             { "cashBalanceAmt", yuan (transfer.balance) } };
}

Values positionRow (const Account& account, const std::string& stock, const Position& position, double lastPrice)
{
    const double cost = yuan (position.cost), profit = double (position.held) * lastPrice - cost;
    return { { "fundAcctCode", account.code }, { "secuAcctCode", account.shareholderOf (stock) },
             { "exchCode", exchangeOf (stock) }, { "secuCode", stock.substr (2) }, { "posiBalanceQty", position.held },
             { "posiQty", position.held }, { "posiAvailableQty", account.sellable (stock) },
             { "posiAvailableFrzQty", account.inOpenSales (stock) }, { "investCostAmt", cost },
             { "investCostPrice", cost / double (position.held) }, { "qtyUnitFactorValue", std::int64_t (1) },
             { "profitAmt", profit }, { "profitRatio", cost > 0 ? profit / cost * 100 : 0.0 } };
}

Values fundRow (const Account& account, double marketValue)
{
    const double cash = yuan (account.cash), frozen = yuan (account.frozen());
    return { { "fundAcctCode", account.code }, { "cashBalanceAmt", cash }, { "cashAvailableAmt", cash - frozen },
             { "cashAvailableFrzAmt", frozen }, { "preferredCapitalAmt", cash - frozen }, { "grossAssetAmt", cash + marketValue },
             { "marketValue", marketValue } };
}

std::vector<Values> shareholderRows (const Account& account)
{
    std::vector<Values> rows;
    for (const std::string market : { "SH", "SZ" })
        rows.push_back ({ { "fundAcctCode", account.code }, { "exchCode", exchangeOf (market) },
                          { "secuAcctCode", account.shareholderOf (market) }, { "secuAcctName", market == "SH" ? "沪A" : "深A" },
                          { "instiTypeCode", "0" }, { "secuAcctStatusCode", "0" }, { "masterSecuAcctFlagCode", "1" } });
    return rows;
}

Values bankRow (const Account& account)
{
    return { { "fundAcctCode", account.code }, { "openDate", account.day }, { "bankNo", "1001" }, { "bankName", "演示银行" },
             { "bankAcct", "6200000080010001" }, { "bankAcctStatus", "0" } };
}

bool fits (const Values& row, const Fields& request, const std::string& dateField)
{
    const auto asked = [&] (const char* name)
    {
        const auto found = request.find (name);
        return found == request.end() ? std::string() : found->second;
    };
    const auto& date = std::get<std::string> (row.at (dateField));
    if (date < asked ("startDate") || (! asked ("endDate").empty() && date > asked ("endDate"))) return false;
    for (const auto* name : { "exchCode", "secuAcctCode", "secuCode", "bankNo" })
        if (const auto text = asked (name); ! text.empty())
            if (const auto found = row.find (name); found != row.end() && std::get<std::string> (found->second) != text) return false;
    return true;
}

}
