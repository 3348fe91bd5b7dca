#pragma once

// "持仓股份": the account's money in one strip, what it holds below. Message thread.

#include <array>

#include "frame/TradeLists.h"
#include "pages/trade/CHoldTable.h"
#include "pages/trade/CTradeRefresh.h"
#include "pages/trade/ListNote.h"
#include "widgets/buttons/CHvButton.h"

class CPositionOverview : public juce::Component
{
public:
    using Values = std::array<double, 5>;                       // balance, available, market value, assets, profit

    CPositionOverview();
    void setValues (const Values&);
    void paint (juce::Graphics&) override;
    void resized() override                                     { currency.setBounds (10, 6, 60, 20); }

private:
    CHvButton currency { juce::String (L"人民币") };
    Values values;
};

class CPositionCom : public TradePositionsPage,
                     public CTradeRefresh
{
public:
    explicit CPositionCom (bool isElsewhere = false);           // than in the terminal

    void refresh() override;
    void paint (juce::Graphics& g) override                     { g.fillAll (juce::Colours::black); }
    void resized() override;

private:
    CPositionOverview overview;
    CHoldTable table;
    ListNote note;
};
