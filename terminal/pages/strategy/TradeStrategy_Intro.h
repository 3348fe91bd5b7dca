#pragma once

// One trade at a glance: the curve of its returns and its figures. Follows the list of trades. Message thread.

#include "data/strategy/CTradeStrategyDetailData.h"
#include "frame/page/BaseScrollPage.h"
#include "pages/strategy/ST_Data_Component.h"
#include "widgets/curve/CDataGraph.h"

class TradeStrategy_Intro final : public BaseComponent
{
public:
    TradeStrategy_Intro (const juce::String& componentName, const juce::String& secondName);
    ~TradeStrategy_Intro() override;

    void handleMessage (const juce::Message&) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label titleLabel;
    CDataGraph curveGraph;
    BaseScrollPage<ST_Data_Component> summaryPage { {}, {} };
    juce::String planId;
    int changeListener = -1;
    CTradeStrategyDetailData detailData { {} };
};
