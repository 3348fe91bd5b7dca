#pragma once

// Which orders of the account one strategy has placed, by "order number-date". Message thread.

#include <functional>
#include <set>

#include <juce_core/juce_core.h>

#include "data/strategy/StrategyRequests.h"

class CStrategyEntrustMatchData final
{
public:
    std::function<void (const std::set<juce::String>& keys)> onOrderKeys;

    void requestOrders (juce::String planId);
    void refresh()                      { requestOrders (planId); }

private:
    juce::String planId;
    StrategyRequests requests;
};
