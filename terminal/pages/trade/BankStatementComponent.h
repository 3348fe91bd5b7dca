#pragma once

// "转账流水": what became of today's transfers, as the broker tells it. Message thread.

#include "data/trade/CTradeData.h"
#include "pages/trade/CPositionTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"

class BankStatementComponent : public juce::Component,
                               public CTradeRefresh,
                               public TradeReload
{
public:
    BankStatementComponent();

    void refresh() override;
    void reload() override                                      { queryLog(); }
    void queryLog();

    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    juce::Label count;
    CPositionTable table;
    ListNote note { { qntd::BankTransLog }, [this] { refresh(); resized(); } };
};
