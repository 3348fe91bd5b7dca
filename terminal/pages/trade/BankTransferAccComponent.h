#pragma once

// "银证转账": the transfer form, and the fund account beside it. Message thread.

#include "pages/trade/AccountTrade.h"
#include "pages/trade/CPositionTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"

class BankTransferAccComponent : public juce::Component,
                                 public CTradeRefresh,
                                 public TradeReload
{
public:
    BankTransferAccComponent();

    void queryBankAccounts();
    void refreshFund();
    void refresh() override                                     { refreshFund(); }
    void takeFocus()                                            { form.takeFocus(); }
    void reload() override                                      { queryBankAccounts(); }

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    AccountTrade form;
    juce::Viewport formView;                                    // on a low page the form scrolls
    CPositionTable table;
    ListNote note { { qntd::Fund }, [this] { refreshFund(); resized(); } };
};
