#pragma once

// The option 自定义 of a condition: a range that the user types, with its unit. Message thread.

#include "data/strategy/StrategyFactors.h"
#include "pages/builder/choice/RangeComponent.h"

class CanCustomComponent final : public juce::Component
{
public:
    CanCustomComponent (const st_xgFactor& option, juce::Colour background);

    std::function<void (bool isValid)> onChanged;

    void setValues (const st_xgFactor& chosen)                  { range.setRange ({ chosen.minInputValue, chosen.maxInputValue }); }
    void resetRange()                                           { range.setRange ({ "0", "0" }); }
    st_xgFactor getCondition() const;                           // the option with what was typed

    void resized() override;
    void paint (juce::Graphics& g) override                     { g.fillAll (background); }

private:
    const st_xgFactor option;
    const juce::Colour background;
    juce::Label caption, unit;
    RangeComponent range;
};
