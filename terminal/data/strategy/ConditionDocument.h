#pragma once

// The chosen conditions as the document that travels to the strategy services and is kept with a saved strategy, and back.

#include <optional>

#include "data/strategy/StrategyFactors.h"

juce::String rangeText (const st_xgFactor&);                                                   // that the user typed: 1亿-2亿
juce::var describeConditions (const std::vector<FactorGroup>& selected);                       // its "params"
juce::var buildSelfParams (juce::int64 writeTime);                                             // the day asked for, in ms
juce::String refreshSelfParamsTime (const juce::String& document, juce::int64 writeTime);

// One element of "params"; none = it cannot be read. What the catalogue knows is taken from there, the rest from the texts.
std::optional<std::pair<juce::String, st_xgFactor>> readCondition (const juce::var& param, const std::vector<FactorGroup>& catalogue);
