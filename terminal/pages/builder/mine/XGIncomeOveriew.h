#pragma once

// A strategy's returns beside those of its index: figures and curves. The page owns the data. Message thread.

#include "data/strategy/XGStrategyDetailData.h"
#include "frame/page/BaseComponent.h"
#include "widgets/cards/NameValueCards.h"
#include "widgets/curve/CDataGraph.h"

class XGIncomeOveriew final : public BaseComponent
{
public:
    explicit XGIncomeOveriew (XGStrategyDetailData&);

    void refresh();                                             // from the data
    void paint (juce::Graphics&) override                       {}
    void resized() override;

private:
    XGStrategyDetailData& data;
    juce::Label titleLabel;
    juce::String benchmarkName;                                 // as the legend has it
    NameValueCardsH cards;
    CDataGraph graph;
};
