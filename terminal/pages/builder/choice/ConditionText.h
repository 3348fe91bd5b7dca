#pragma once

// What a person reads of a choice. An option with its values: 20日:低位 or 5日:1亿-2亿. A range alone: 自定义:5%-10%

#include "data/strategy/StrategyFactors.h"

juce::String describeOption (const st_xgFactor&);
juce::String describeCondition (const st_xgFactor&);            // all options, joined by 且 or 或
