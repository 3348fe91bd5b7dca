#pragma once

// The one way to delete saved strategies: none that is traded goes, and the user is asked. Waits for his answer. Message thread.

#include <vector>

#include "data/strategy/MyStrategyData.h"

bool askToDeleteStrategies (const std::vector<MyStrategyItem>&, const juce::String& question);      // true: some are going
