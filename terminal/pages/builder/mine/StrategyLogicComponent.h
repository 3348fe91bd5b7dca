#pragma once

// What a strategy is made of, as chips that wrap: its conditions and its trading model. Folded, each shows its first row. Placed by
// asking for its height at a width. Message thread.

#include <memory>
#include <vector>

#include "frame/page/BaseComponent.h"

// A caption in grey and what it says beside it.
class SingleConditionItem final : public juce::Component
{
public:
    explicit SingleConditionItem (const juce::StringArray& texts);

    int getPreferredWidth() const;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::OwnedArray<juce::Label> labels;
};

class ConditionItems final : public BaseComponent
{
public:
    ConditionItems();

    static constexpr int rowHeight = 36;

    void setConditions (const std::vector<juce::StringArray>&);
    int getRowCount() const                                     { return rowCount; }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    std::vector<std::unique_ptr<SingleConditionItem>> items;
    int rowCount = 0;
};

class StrategyLogicComponent final : public BaseComponent
{
public:
    StrategyLogicComponent();

    void setData (const std::vector<juce::StringArray>& conditions, const std::vector<juce::StringArray>& model);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label conditionsLabel, modelLabel;
    ConditionItems conditions, model;
    CHvButton toggle;
    bool collapsed = true;
};
