#include "pages/trade/BankTransferAccComponent.h"

#include "data/trade/CTradeData.h"
#include "pages/trade/TradeStyle.h"

static constexpr int formWidth = 310;

BankTransferAccComponent::BankTransferAccComponent()
{
    const auto left = juce::Justification::centredLeft, centre = juce::Justification::centred, right = juce::Justification::centredRight;
    table.setColumns ({ { left, 150, L"资金账号" }, { centre, 100, L"币种" }, { right, 150, L"资金余额" }, { right, 150, L"可用资金" },
                        { right, 150, L"可取资金" }, { right, 150, L"最新市值" }, { right, 200, L"总资产" } });
    table.onCellDoubleClicked = [] (const juce::String&, int) {};
    formView.setViewedComponent (&form, false);
    formView.setScrollBarsShown (true, false);
    formView.setScrollBarThickness (8);
    addAndMakeVisible (formView);
    addAndMakeVisible (table);
    addAndMakeVisible (note);
    queryBankAccounts();
}

void BankTransferAccComponent::queryBankAccounts()
{
    CTradeData::getInstance()->queryBankAcct ([alive = SafePointer<BankTransferAccComponent> (this)]
                                              (bool, const std::string&, const std::vector<BankAcctInfo>& accounts)
    {
        if (alive != nullptr && ! accounts.empty()) alive->form.setBankAccount (accounts.front());
    });
    refreshFund();
}

void BankTransferAccComponent::refreshFund()
{
    const auto* session = CTradeData::getInstance();
    const auto& fund = session->getFundRecord();
    CGenericTable::Row row;
    const auto add = [&row] (const juce::String& text) { row.push_back ({ text, trade::blue, text }); };
    add (juce::String (fund.fundAcctCode));
    add (juce::String (fund.currencyName));
    for (const double value : { fund.cashBalanceAmt, fund.cashAvailableAmt, fund.preferredCapitalAmt, fund.marketValue, fund.grossAssetAmt })
        add (trade::fixed (value));
    table.setRows ({ row });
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
