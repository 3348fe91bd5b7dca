#pragma once

// One chosen condition: its name, what was chosen of it, and a cross that takes it back. Message thread.

#include "data/strategy/StrategyFactors.h"
#include "pages/builder/choice/RangeTextComponent.h"

class CreateStrategyData;

class SignalSelectItem final : public juce::Component
{
public:
    SignalSelectItem (CreateStrategyData&, const juce::String& groupKey, const st_xgFactor& condition);

    int layoutForWidth (int);                                   // the height that it needs

private:
    juce::Label title;
    RangeTextComponent description;
    juce::ImageButton removeButton;
};
