#pragma once

// One of the user's selection strategies, as the strategy service keeps it.

#include <juce_core/juce_core.h>

struct XgStrategyRecord
{
    bool isEmpty() const                { return id.isEmpty() && name.isEmpty(); }     // what a search without result gives

    juce::String id;                                            // empty: not saved yet
    juce::String name;
    int kind = 2;                                               // 0 择时策略, 1 短线策略, 2 条件策略
    juce::String spareText;
    juce::int64 createTime = 0, updateTime = 0;                 // milliseconds since 1970
    juce::String userId;
    int shenHeStatus = 0;
    juce::String standardLine = "4";                            // place of the benchmark in the back-test's list
    juce::String tradeId;                                       // the trade that runs it
    juce::String tiaoJianTree, huiCeTree, tiaoJianSelectTree;   // conditions, rules and what was chosen: JSON texts
    juce::String reportId;
    bool running = false;                                       // its trade runs
};
