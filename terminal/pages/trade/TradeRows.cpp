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

Columns orderColumns (int remarkWidth)
{
    return { { left, 110, L"委托日期" }, { centre, 110, L"委托时间" }, { left, 110, L"证券代码" }, { left, 110, L"证券名称" },
             { left, 110, L"买卖方向" }, { centre, 110, L"委托类别" }, { right, 100, L"状态说明" }, { right, 110, L"委托价格" },
             { right, 110, L"委托数量" }, { right, 120, L"委托编号" }, { right, 110, L"成交数量" }, { right, 140, L"成交金额" },
             { right, 100, L"撤单数量" }, { right, 140, L"股东帐号" }, { left, 100, L"交易所" }, { centre, remarkWidth, L"备注" } };
}

Columns matchColumns()
{
    return { { left, 100, L"成交日期" }, { centre, 100, L"成交时间" }, { left, 100, L"证券代码" }, { left, 100, L"证券名称" },
             { left, 100, L"买卖方向" }, { right, 120, L"委托编号" }, { right, 100, L"成交价格" }, { right, 100, L"成交数量" },
             { right, 140, L"成交金额" }, { right, 180, L"成交编号" }, { right, 120, L"股东帐号" }, { left, 100, L"交易所" } };
}

// The fifth column is the direction in both sets.
static CGenericTable::Row makeRow (std::initializer_list<juce::String> texts, const std::string& direction)
{
    CGenericTable::Row row;
    for (const auto& one : texts)
        row.push_back ({ one, row.size() != 4 ? text : isPurchase (direction) ? buy : sell, one });
    return row;
}

static const v1::ObjInfo& infoOf (const std::string& exchCode, const std::string& secuCode)
{
    return goodsInfoOf (CTradeData::makeQuoteCode (exchCode, secuCode).toStdString());
}

static juce::String whole (double quantity)              { return std::abs (quantity) < 1e15 ? juce::String (juce::int64 (quantity)) : juce::String ("--"); }

template <class Record>
static CGenericTable::Row orderRow (const Record& o, const std::string& number, const std::string& status, double withdrawn, const std::string& remark)
{
    const auto& info = infoOf (o.exchCode, o.secuCode);
    auto row = makeRow ({ juce::String (o.orderDate), juce::String (o.orderTime).substring (0, 8), juce::String (info.shortCode), juce::String (info.name),
                          directionText (o.openCloseFlagCode), o.orderType == "2" ? L"撤单" : L"委托",
                          orderStatusText (juce::String (status).getIntValue()), o.orderNetPrice == 0 ? juce::String (L"市价") : fixed (o.orderNetPrice), whole (o.orderQty), juce::String (number),
                          whole (o.matchQty), fixed (o.matchQty * o.matchNetPrice), whole (withdrawn), juce::String (o.secuAcctCode),
                          marketText (o.exchCode), shortened (juce::String (remark), 200) }, o.openCloseFlagCode);
    row.id = juce::String (number) + "-" + juce::String (o.orderDate) + "-" + juce::String (o.exchCode) + "-" + juce::String (o.orderType);
    return row;
}

CGenericTable::Row rowOf (const OrderInfo& o)            { return orderRow (o, o.orderNO, o.orderStatusCode, o.withdrawQty, o.operateRemarkText); }
CGenericTable::Row rowOf (const HisOrderInfo& o)         { return orderRow (o, o.orderNo, o.orderStatus, o.withdrawQty, o.cancelInfo); }

template <class Record>
static CGenericTable::Row matchRow (const Record& m, const std::string& date, const std::string& time, const std::string& order, const std::string& number)
{
    const auto& info = infoOf (m.exchCode, m.secuCode);
    auto row = makeRow ({ juce::String (date), juce::String (time), juce::String (info.shortCode), juce::String (info.name), directionText (m.openCloseFlagCode),
                          juce::String (order), fixed (m.matchNetPrice), whole (m.matchQty), fixed (m.matchQty * m.matchNetPrice), juce::String (number),
                          juce::String (m.secuAcctCode), marketText (m.exchCode) }, m.openCloseFlagCode);
    row.id = juce::String (number) + "-" + juce::String (date) + "-" + juce::String (m.exchCode);
    return row;
}

CGenericTable::Row rowOf (const HisMatchInfo& m)         { return matchRow (m, m.matchDate, m.matchTime, m.orderNo, m.matchNo); }
CGenericTable::Row matchRowOf (const OrderInfo& m)       { return matchRow (m, m.orderDate, m.orderTime, m.orderNO, m.matchId); }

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
         + juce::String (infoOf (o.exchCode, o.secuCode).name) + "\n"
         + (o.marketPriceTypeCode.empty() ? L"价格" : o.orderNetPrice == 0 ? L"市价委托" : L"市价委托，保护限价")
         + (o.orderNetPrice == 0 ? juce::String() : juce::String (o.orderNetPrice, 2, false)) + L"，数量" + whole (o.orderQty) + L"股\n";
}

bool isOfDayBefore (const OrderInfo& asked)
{
    const auto& today = CTradeData::getInstance()->getTodayOrders();
    return std::any_of (today.begin(), today.end(), [&] (const OrderInfo& o)
    {
        return o.orderNO == asked.orderNO && o.exchCode == asked.exchCode && o.orderDate != asked.orderDate;
    });
}

juce::String cancelFailure (const std::string& orderNo, const std::string& message, const CancelOrderResp& answer)
{
    return L"撤单，合同编号" + juce::String (orderNo) + "\n" + (answer.unknown ? juce::String (message) : L"撤单失败！\n" + refusalReason (message, answer));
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

juce::String cancelQuestion (const OrderInfo& o)
{
    const auto& info = infoOf (o.exchCode, o.secuCode);
    return juce::String (L"操作类别：撤单\n买卖方向：") + directionText (o.openCloseFlagCode) + L"\n股票代码：" + juce::String (info.shortCode) + " "
         + juce::String (info.name) + L"\n合同编号:  " + juce::String (o.orderNO) + "\n";
}

}
