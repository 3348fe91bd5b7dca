#pragma once

// "买入规则" of the strategy builder: what to rank by, and the settings for buying. Message thread.

#include "pages/builder/catalogue/ConditionComView.h"
#include "pages/builder/rules/BuySelectArea.h"
#include "pages/builder/rules/BuySet.h"

class BuyRuleComponent final : public juce::Component
{
public:
    explicit BuyRuleComponent (CreateStrategyData&);            // which outlives it

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void showPriority();

    ConditionComView catalogue;
    BuySelectArea selectArea;
    BuySet settings;
};
