#include "pages/trade/BankTransferAccComponent.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeRows.h"
#include "pages/trade/TradeStyle.h"

static constexpr int formWidth = 310;

static const trade::Table<FundRecord>& fundTable()
{
    const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;
    static const trade::Table<FundRecord> table {
        { { left, 150, L"资金账号" }, &FundRecord::fundAcctCode },
        { { centre, 100, L"币种" }, &FundRecord::currencyName },
        { { right, 150, L"资金余额" }, [] (auto& f) { return trade::fixed (f.cashBalanceAmt); } },
        { { right, 150, L"可用资金" }, [] (auto& f) { return trade::fixed (f.cashAvailableAmt); } },
        { { right, 150, L"可取资金" }, [] (auto& f) { return trade::fixed (f.preferredCapitalAmt); } },
        { { right, 150, L"最新市值" }, [] (auto& f) { return trade::fixed (f.marketValue); } },
        { { right, 200, L"总资产" }, [] (auto& f) { return trade::fixed (f.grossAssetAmt); } } };
    return table;
}

BankTransferAccComponent::BankTransferAccComponent()
{
    table.setColumns (trade::columnsOf (fundTable()));
    table.onCellDoubleClicked = [] (const juce::String&, int) {};
    formView.setViewedComponent (&form, false);
    formView.setScrollBarsShown (true, false);
    formView.setScrollBarThickness (8);
    formView.setWantsKeyboardFocus (false);
    addAndMakeVisible (formView);
    addAndMakeVisible (table);
    addAndMakeVisible (note);
    queryBankAccounts();
}

void BankTransferAccComponent::queryBankAccounts()
{
    auto* session = CTradeData::getInstance();
    form.setNoBank ({});
    session->queryBankAcct ([alive = SafePointer<BankTransferAccComponent> (this)]
                            (bool success, const std::string&, const std::vector<BankAcctInfo>& accounts)
    {
        if (alive == nullptr) return;
        if (! accounts.empty()) alive->form.setBankAccounts (accounts);
        else                    alive->form.setNoBank (success ? L"资金账号尚未绑定银行账户，请联系券商办理" : L"转账未提交：未取得银行账户信息，请点击“刷新”后重试。");
    });
    session->queryBankTransLog ({});                            // what stands there before a transfer is another one
    refreshFund();
}

void BankTransferAccComponent::refreshFund()
{
    const auto* session = CTradeData::getInstance();
    const auto& fund = session->getFundRecord();
    table.setRows ({ trade::makeRow (fundTable(), fund, trade::blue) });
    form.setFundTexts (juce::String (fund.currencyName), trade::fixed (fund.cashAvailableAmt));
    form.setWaiting (session->isTransferUnderWay());            // also one of a form that has gone
}

void BankTransferAccComponent::resized()
{
    auto area = getLocalBounds();
    formView.setBounds (area.removeFromLeft (formWidth));
    form.setSize (formWidth - (getHeight() < AccountTrade::neededHeight ? formView.getScrollBarThickness() : 0), juce::jmax (getHeight(), AccountTrade::neededHeight));
    table.setBounds (note.takeRoom (area.withTrimmedRight (20).reduced (0, 10)));
}
