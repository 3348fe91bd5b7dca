#pragma once

// One automated trade: a selection strategy (its plan) that runs on the user's money.

#include <juce_core/juce_core.h>

struct TradeStrategyRecord
{
    bool isRunning() const              { return yxzt == 1; }

    juce::String id;                                            // empty: the service has not confirmed it yet
    juce::String jymc;                                          // its name
    int xzlj = 1;                                               // made from 1 factors, 2 AI, 3 code
    int ywlx = 1;                                               // business type of the account
    int yxzt = 0;                                               // 1 running
    juce::int64 createTime = 0, runTime = 0;                    // milliseconds since 1970; never ran: 0
    juce::String userid;
    juce::String rateRun { juce::CharPointer_UTF8 ("分钟") };
    juce::String zxfa, planName;                                // the selection strategy's id and name
    bool isNew = false;                                         // made while the list is shown
    bool isWaiting = false;                                     // started or stopped, and the service has not said yes yet
};
