#pragma once

// "卖出规则" of the strategy builder: how long a stock is held, and what ends it earlier. Every change goes to the strategy at
// once, which hands it back. Message thread.

#include <array>

#include "data/strategy/CreateStrategyData.h"
#include "pages/builder/catalogue/ConditionComView.h"
#include "pages/builder/rules/TurnIcon.h"
#include "widgets/buttons/CRadioButton.h"
#include "widgets/inputs/MarkedField.h"

class SellRuleComponent final : public juce::Component, private juce::TextEditor::Listener
{
public:
    explicit SellRuleComponent (CreateStrategyData&);           // which outlives it

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Field
    {
        MarkedField editor;
        juce::Label error;                                      // below it
        juce::String st_sellAll::* value = nullptr;
        int decimals = 0, most = 0;
    };
    enum FieldId { holdDays, takeProfit, takeProfitFallBack, stopLoss, fallBackPoint, fieldCount };

    void textEditorTextChanged (juce::TextEditor&) override;
    Field& fieldOf (juce::TextEditor&);

    void commitSellAll();
    void applySellAll (const st_sellAll&);
    void showErrors();
    juce::Label& addLabel (const wchar_t* text, bool isTitle);

    CreateStrategyData& data;
    st_sellAll sellAll;

    juce::OwnedArray<juce::Label> labels;
    juce::Label &titleLabel, &holdDaysLabel, &signalLabel, &stopProfitLossLabel;
    ConditionComView signalView;
    juce::Component joins;                                      // while there are several signals
    CRadioButton joinAll, joinAny;
    TurnIcon stopProfitLossSwitch;
    std::array<Field, fieldCount> fields;
    std::vector<std::vector<juce::Component*>> rows;            // of 止盈止损, from left to right
    juce::Label* daysUnit = nullptr;
};
