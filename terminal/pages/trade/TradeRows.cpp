#include "pages/trade/TradeRows.h"

#include "data/quotes/GoodsInfo.h"
#include "frame/Messages.h"
#include "pages/trade/TradeStyle.h"

namespace trade {

static const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;

juce::String orderStatusText (int code)
{
    static const juce::String texts[] = { L"未报", L"待报", L"已报", L"已报待撤", L"部分待撤", L"部成已撤", L"全部撤单", L"部分成交", L"已成交", L"废单" };
    return juce::isPositiveAndBelow (code, int (std::size (texts))) ? texts[code] : juce::String();
}

juce::String directionText (const std::string& code)     { return isPurchase (code) ? L"证券买入" : L"证券卖出"; }
juce::String marketText (const std::string& exchCode)    { return exchCode == "SSE" ? L"沪A" : L"深A"; }

template <class Record>
static const v1::ObjInfo& infoOf (const Record& r)       { return goodsInfoOf (CTradeData::makeQuoteCode (r.exchCode, r.secuCode).toStdString()); }

static juce::String whole (double quantity)              { return std::abs (quantity) < 1e15 ? juce::String (juce::int64 (quantity)) : juce::String ("--"); }

template <class Order>
static juce::String priceText (const Order& o)           { return o.orderNetPrice == 0 ? juce::String (L"市价") : fixed (o.orderNetPrice); }

template <class Record>
static Field<Record> sideField (int width)
{
    return { { left, width, L"买卖方向" }, [] (auto& r) { return directionText (r.openCloseFlagCode); },
             [] (auto& r) { return isPurchase (r.openCloseFlagCode) ? buy : sell; } };
}

// Today's records and those of earlier days call some of their members differently.
template <class Order, class Text = std::string Order::*>
static Table<Order> orderTable (Text number, Text status, Text remark)
{
    return { { { left, 110, L"委托日期" }, &Order::orderDate },
             { { centre, 110, L"委托时间" }, [] (auto& o) { return juce::String (o.orderTime).substring (0, 8); } },
             { { left, 110, L"证券代码" }, [] (auto& o) { return infoOf (o).shortCode; } },
             { { left, 110, L"证券名称" }, [] (auto& o) { return infoOf (o).name; } },
             sideField<Order> (110),
             { { centre, 110, L"委托类别" }, [] (auto& o) { return o.orderType == "2" ? L"撤单" : L"委托"; } },
             { { right, 100, L"状态说明" }, [status] (auto& o) { return orderStatusText (juce::String (o.*status).getIntValue()); } },
             { { right, 110, L"委托价格" }, priceText<Order> },
             { { right, 110, L"委托数量" }, [] (auto& o) { return whole (o.orderQty); } },
             { { right, 120, L"委托编号" }, number },
             { { right, 110, L"成交数量" }, [] (auto& o) { return whole (o.matchQty); } },
             { { right, 140, L"成交金额" }, [] (auto& o) { return fixed (o.matchQty * o.matchNetPrice); } },
             { { right, 100, L"撤单数量" }, [] (auto& o) { return whole (o.withdrawQty); } },
             { { right, 140, L"股东帐号" }, &Order::secuAcctCode },
             { { left, 100, L"交易所" }, [] (auto& o) { return marketText (o.exchCode); } },
             { { centre, 400, L"备注" }, [remark] (auto& o) { return shortened (juce::String (o.*remark), 200); } } };
}

template <class Match, class Text = std::string Match::*>
static Table<Match> matchTable (Text date, Text time, Text order, Text number)
{
    return { { { left, 100, L"成交日期" }, date },
             { { centre, 100, L"成交时间" }, time },
             { { left, 100, L"证券代码" }, [] (auto& m) { return infoOf (m).shortCode; } },
             { { left, 100, L"证券名称" }, [] (auto& m) { return infoOf (m).name; } },
             sideField<Match> (100),
             { { right, 120, L"委托编号" }, order },
             { { right, 100, L"成交价格" }, [] (auto& m) { return fixed (m.matchNetPrice); } },
             { { right, 100, L"成交数量" }, [] (auto& m) { return whole (m.matchQty); } },
             { { right, 140, L"成交金额" }, [] (auto& m) { return fixed (m.matchQty * m.matchNetPrice); } },
             { { right, 180, L"成交编号" }, number },
             { { right, 120, L"股东帐号" }, &Match::secuAcctCode },
             { { left, 100, L"交易所" }, [] (auto& m) { return marketText (m.exchCode); } } };
}

static const auto orders = orderTable<OrderInfo> (&OrderInfo::orderNO, &OrderInfo::orderStatusCode, &OrderInfo::operateRemarkText);
static const auto pastOrders = orderTable<HisOrderInfo> (&HisOrderInfo::orderNo, &HisOrderInfo::orderStatus, &HisOrderInfo::cancelInfo);
static const auto matches = matchTable<OrderInfo> (&OrderInfo::orderDate, &OrderInfo::orderTime, &OrderInfo::orderNO, &OrderInfo::matchId);
static const auto pastMatches = matchTable<HisMatchInfo> (&HisMatchInfo::matchDate, &HisMatchInfo::matchTime, &HisMatchInfo::orderNo, &HisMatchInfo::matchNo);

Columns orderColumns (int remarkWidth)
{
    auto columns = columnsOf (orders);
    columns.back().width = remarkWidth;
    return columns;
}

Columns matchColumns()                                   { return columnsOf (matches); }

template <class Record>
static CGenericTable::Row rowWithId (const Table<Record>& table, const Record& record, std::initializer_list<std::string> id)
{
    auto row = makeRow (table, record, text);
    for (const auto& part : id) row.id << (row.id.isEmpty() ? "" : "-") << part;
    return row;
}

CGenericTable::Row rowOf (const OrderInfo& o)            { return rowWithId (orders, o, { o.orderNO, o.orderDate, o.exchCode, o.orderType }); }
CGenericTable::Row rowOf (const HisOrderInfo& o)         { return rowWithId (pastOrders, o, { o.orderNo, o.orderDate, o.exchCode, o.orderType }); }
CGenericTable::Row matchRowOf (const OrderInfo& m)       { return rowWithId (matches, m, { m.matchId, m.orderDate, m.exchCode }); }
CGenericTable::Row rowOf (const HisMatchInfo& m)         { return rowWithId (pastMatches, m, { m.matchNo, m.matchDate, m.exchCode }); }

int remarkWidthFor (const std::vector<juce::String>& remarks, const juce::Font& font)
{
    int width = 400;
    for (const auto& remark : remarks)
        if (remark.isNotEmpty()) width = juce::jmax (width, textWidth (font, remark) + 40);
    return juce::jmin (width, 1500);
}

bool isAskedFor (const OrderInfo& o, const Keys& keys)
{
    return keys == Keys { "empty" } || keys.contains (juce::String (o.orderNO) + "-" + juce::String (o.orderDate));
}

void sortNewestFirst (std::vector<OrderInfo>& list)
{
    std::stable_sort (list.begin(), list.end(), [] (const OrderInfo& a, const OrderInfo& b)
    {
        return std::tie (b.orderDate, b.orderTime) < std::tie (a.orderDate, a.orderTime);
    });
}

void openStockOf (const std::string& exchCode, const std::string& secuCode)
{
    PageParams params;
    params.code = CTradeData::makeQuoteCode (exchCode, secuCode);
    openStockDetail ({}, params);
}

juce::String orderText (const qntd::EntrustOrderInfo& o)
{
    return juce::String (isPurchase (o.openCloseFlagCode) ? L"买入 " : L"卖出 ") + juce::String (o.secuCode) + " "
         + juce::String (infoOf (o).name) + "\n"
         + (o.marketPriceTypeCode.empty() ? L"价格" : o.orderNetPrice == 0 ? L"市价委托" : L"市价委托，保护限价")
         + (o.orderNetPrice == 0 ? juce::String() : juce::String (o.orderNetPrice, 2, false)) + L"，数量" + whole (o.orderQty) + L"股\n";
}

juce::String transferText (const qntd::BankTransferReq& t)
{
    return (t.transferDirection == "1" ? L"转入" : L"转出") + fixed (t.occurAmt) + L"元";
}

bool isOfDayBefore (const OrderInfo& asked)
{
    const auto& today = CTradeData::getInstance()->getTodayOrders();
    return std::any_of (today.begin(), today.end(), [&] (const OrderInfo& o)
    {
        return o.orderNO == asked.orderNO && o.exchCode == asked.exchCode && o.orderDate > asked.orderDate;
    });
}

juce::String cancelFailure (const std::string& message, const CancelOrderResp& answer)
{
    return answer.unknown ? juce::String (message) : L"撤单失败！\n" + refusalReason (message, answer);
}

bool isUnsent (const std::string& message)
{
    static const std::set<std::string> own { "entrustOrder request error", "bankTransfer request error", "hisOrder request error", "hisMatch request error" };
    return own.contains (message);
}

juce::String queryProblem (const std::string& message)
{
    return isUnsent (message) ? juce::String (L"交易服务器无响应，请稍后重试") : juce::String (message);
}

juce::String cancelQuestion (const std::vector<OrderInfo>& chosen)
{
    constexpr std::size_t mostNamed = 5;
    const auto count = chosen.size();
    juce::StringArray lines { count > 1 ? L"共有" + juce::String (int (count)) + L"笔委托需要撤单，请确认" : juce::String (L"操作类别：撤单") };
    for (std::size_t i = 0; i < std::min (mostNamed, count); ++i)
    {
        const auto& o = chosen[i];
        lines.add ((isPurchase (o.openCloseFlagCode) ? L"买入 " : L"卖出 ") + juce::String (o.secuCode) + " " + juce::String (infoOf (o).name) + " "
                   + priceText (o) + " " + whole (o.orderQty - o.matchQty) + L"股");
    }
    if (count > mostNamed) lines.add (L"……");
    if (count == 1)        lines.add (L"委托编号:  " + juce::String (chosen.front().orderNO));
    return lines.joinIntoString ("\n");
}

}
