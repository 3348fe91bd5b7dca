#pragma once

// The one way to delete saved strategies: none that is traded goes, and the user is asked. Waits for his answer. And what he is
// told when the service refuses to delete or to save one. Message thread.

#include <vector>

#include "data/strategy/MyStrategyData.h"

bool askToDeleteStrategies (const std::vector<MyStrategyItem>&, const juce::String& question);      // true: some are going

void tellStrategyFailures();                                    // from now on, on whichever page he is
