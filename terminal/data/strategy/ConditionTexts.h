#pragma once

// What a saved strategy is made of, as lines to read: its conditions and its trading model. Any thread.

#include <vector>

#include "data/strategy/XgStrategyRecord.h"

struct ConditionTexts
{
    explicit ConditionTexts (const XgStrategyRecord&);          // texts that cannot be read give no lines

    std::vector<juce::StringArray> conditions, model;           // a caption and what it says, where it says anything
};
