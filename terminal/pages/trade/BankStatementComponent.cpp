#include "pages/trade/BankStatementComponent.h"

#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

static const trade::Table<BankTransLogInfo>& logTable()
{
    const auto left = juce::Justification::centredLeft, right = juce::Justification::centredRight;
    static const trade::Table<BankTransLogInfo> table {
        { { left, 150, L"转账日期" }, &BankTransLogInfo::orderDate },
        { { left, 120, L"转账时间" }, &BankTransLogInfo::orderTime },
        { { right, 150, L"转账金额" }, [] (auto& t) { return trade::fixed (t.occurAmt); } },
        { { right, 250, L"业务名称" }, &BankTransLogInfo::transName },
        { { right, 220, L"流水号" }, &BankTransLogInfo::orderNo },
        { { right, 150, L"资金账号" }, [] (auto&) { return CTradeData::getInstance()->getFundRecord().fundAcctCode; } },
        { { left, 400, L"备注" }, &BankTransLogInfo::bankErrorMsg } };
    return table;
}

BankStatementComponent::BankStatementComponent()
{
    trade::setUpLabel (count, {}, juce::Colour (0xff999999));
    table.setColumns (trade::columnsOf (logTable()));
    table.onCellDoubleClicked = [] (const juce::String&, int) {};
    table.showEmptyState (false);                               // nobody knows yet whether there are transfers
    for (auto* child : std::initializer_list<juce::Component*> { &count, &table, &note }) addAndMakeVisible (child);
    queryLog();
}

void BankStatementComponent::queryLog()
{
    auto* session = CTradeData::getInstance();
    session->queryBankAcct ({});
    session->queryBankTransLog ({});
}

void BankStatementComponent::refresh()
{
    const auto& log = CTradeData::getInstance()->getTransferLog();
    if (! log) return;
    std::vector<CGenericTable::Row> rows;
    for (auto entry = log->rbegin(); entry != log->rend(); ++entry)
    {
        auto row = trade::makeRow (logTable(), *entry, trade::buy);
        row.id = juce::String (entry->orderNo) + "-" + juce::String (entry->orderDate);
        rows.push_back (std::move (row));
    }
    table.setRows (rows);
    count.setText (L"共 " + juce::String (int (log->size())) + L" 条", juce::dontSendNotification);
}

void BankStatementComponent::resized()
{
    auto area = getLocalBounds().reduced (10, 16);
    count.setBounds (area.removeFromTop (20));
    table.setBounds (note.takeRoom (area.withTrimmedTop (10)));
}
