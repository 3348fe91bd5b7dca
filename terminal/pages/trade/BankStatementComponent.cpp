#include "pages/trade/BankStatementComponent.h"

#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

BankStatementComponent::BankStatementComponent()
{
    const auto left = juce::Justification::centredLeft, right = juce::Justification::centredRight;
    trade::setUpLabel (count, {}, juce::Colour (0xff999999));
    table.setColumns ({ { left, 150, L"转账日期" }, { left, 120, L"转账时间" }, { right, 150, L"转账金额" }, { right, 250, L"业务名称" },
                        { right, 220, L"流水号" }, { right, 150, L"资金账号" }, { left, 400, L"备注" } });
    table.onCellDoubleClicked = [] (const juce::String&, int) {};
    table.showEmptyState (false);                               // nobody knows yet whether there are transfers
    for (auto* child : std::initializer_list<juce::Component*> { &count, &table, &note }) addAndMakeVisible (child);
    queryLog();
}

void BankStatementComponent::queryLog()
{
    auto* session = CTradeData::getInstance();
    session->queryBankAcct ({});
    session->queryBankTransLog ([alive = SafePointer<BankStatementComponent> (this)]
                                (bool success, const std::string&, const std::vector<BankTransLogInfo>& log)
    {
        if (success && alive != nullptr) alive->show (log);
    });
}

void BankStatementComponent::show (const std::vector<BankTransLogInfo>& log)
{
    const juce::String account (CTradeData::getInstance()->getFundRecord().fundAcctCode);
    std::vector<CGenericTable::Row> rows;
    for (auto entry = log.rbegin(); entry != log.rend(); ++entry)
    {
        CGenericTable::Row row;
        for (const auto& text : { juce::String (entry->orderDate), juce::String (entry->orderTime), trade::fixed (entry->occurAmt), juce::String (entry->transName),
                                  juce::String (entry->orderNo), account, juce::String (entry->bankErrorMsg) })
            row.push_back ({ text, trade::buy, text });
        row.id = juce::String (entry->orderNo) + "-" + juce::String (entry->orderDate);
        rows.push_back (std::move (row));
    }
    table.setRows (rows);
    count.setText (L"共 " + juce::String (int (log.size())) + L" 条", juce::dontSendNotification);
}

void BankStatementComponent::resized()
{
    auto area = getLocalBounds().reduced (10, 16);
    count.setBounds (area.removeFromTop (20));
    table.setBounds (note.takeRoom (area.withTrimmedTop (10)));
}
