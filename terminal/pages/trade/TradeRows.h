#pragma once

// Orders and matches as the tables show them: columns, texts for the broker's codes, rows. A row's id tells its record apart
// from all others; its stock is the key of no cell, so pages keep their records beside the rows. Message thread.

#include <set>

#include "data/trade/CTradeData.h"
#include "widgets/table/CGenericTable.h"

namespace trade {

using Columns = std::vector<CGenericTable::Column>;
using Rows = std::vector<CGenericTable::Row>;

// A table is the list of its columns: how each looks, and what it says of a record.
template <class Record>
struct Field
{
    using Text = std::function<juce::String (const Record&)>;
    using Colour = std::function<juce::Colour (const Record&)>;
    Field (CGenericTable::Column c, Text t, Colour k = nullptr) : column (std::move (c)), text (std::move (t)), colour (std::move (k)) {}

    CGenericTable::Column column;
    Text text;
    Colour colour;                                              // none: the row's
};
template <class Record> using Table = std::vector<Field<Record>>;

template <class Record>
Columns columnsOf (const Table<Record>& table)
{
    Columns columns;
    for (const auto& field : table) columns.push_back (field.column);
    return columns;
}

template <class Record>
CGenericTable::Row makeRow (const Table<Record>& table, const Record& record, juce::Colour colour)
{
    CGenericTable::Row row;
    for (const auto& field : table)
    {
        const auto text = field.text (record);
        row.push_back ({ text, field.colour ? field.colour (record) : colour, text });
    }
    return row;
}

juce::String orderStatusText (int code);
inline bool isPurchase (const std::string& openCloseFlagCode)   { return openCloseFlagCode == "1"; }
juce::String directionText (const std::string& openCloseFlagCode);
juce::String marketText (const std::string& exchCode);

Columns orderColumns (int remarkWidth);
Columns matchColumns();

CGenericTable::Row rowOf (const OrderInfo&);
CGenericTable::Row rowOf (const HisOrderInfo&);
CGenericTable::Row rowOf (const HisMatchInfo&);
CGenericTable::Row matchRowOf (const OrderInfo&);

int remarkWidthFor (const std::vector<juce::String>& remarks, const juce::Font&);       // 400 to 1500

// Which of today's records a page inside another one shows: by order number and date; "empty" alone stands for all.
using Keys = std::set<juce::String>;
bool isAskedFor (const OrderInfo&, const Keys&);
void sortNewestFirst (std::vector<OrderInfo>&);

void openStockOf (const std::string& exchCode, const std::string& secuCode);

// Which order it is, for what is told of it: side, stock, price and quantity.
juce::String orderText (const qntd::EntrustOrderInfo&);
juce::String transferText (const qntd::BankTransferReq&);

// The session's own words for a request that did not reach the broker.
bool isUnsent (const std::string& message);
juce::String queryProblem (const std::string& message);         // what is told of a query that failed

// Why an order, cancel or transfer failed: the broker's reason, or its code where it gives none.
template <class Answer>
juce::String refusalReason (const std::string& message, const Answer& answer)
{
    if (isUnsent (message)) return L"未提交：与交易服务器的连接已断开，请稍后重试";
    const auto text = juce::String (message).trim();
    if (text.isNotEmpty()) return text;
    auto code = answer.errorCode;
    if constexpr (requires { answer.brokerErrorCode; })
        if (code.empty() || code == "0") code = answer.brokerErrorCode;
    return code.empty() ? juce::String (L"柜台已拒绝，未返回原因") : L"柜台已拒绝，错误代码：" + juce::String (code);
}

// What a cancel asks before it goes out, and what is told when it failed. The broker numbers each day anew: while the question
// stands open, its number may have gone to an order of the next one.
juce::String cancelQuestion (const std::vector<OrderInfo>&);
bool isOfDayBefore (const OrderInfo&);
juce::String cancelFailure (const std::string& message, const CancelOrderResp&);

}
