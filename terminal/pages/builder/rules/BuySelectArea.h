#pragma once

// The figure by which the stocks that can be bought are ranked, and in which direction. Message thread.

#include "data/strategy/CreateStrategyData.h"
#include "widgets/dialogs/emptyData_Component.h"
#include "widgets/looks/buyComboBoxLookAndFeel.h"

class BuySelectArea final : public juce::Component
{
public:
    explicit BuySelectArea (CreateStrategyData&);
    ~BuySelectArea() override;

    void refresh();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void directionChosen();

    CreateStrategyData& data;
    buyComboBoxLookAndFeel look;
    juce::Label title, priorityCaption, directionCaption, weightCaption, priorityBox, weightBox;
    juce::ComboBox directionBox;
    emptyData_Component emptyState;
};
