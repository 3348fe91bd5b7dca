#pragma once

// The newest bars of one stock, period and adjustment, for one asker. Owned by CK_HistoryDataMgr; message thread.

#include <functional>
#include <memory>

#include <juce_core/juce_core.h>

#include "data/kline/KBars.h"

class K_HistoryData
{
public:
    K_HistoryData (const juce::String& key, const juce::String& code, int period, int exRight);

    bool is (const juce::String& key, const juce::String& code, int period, int exRight) const;
    bool request (int count);                                   // false: they are here; whoever asks later gets newer ones
    bool isLoading() const                                      { return asked != 0 && ! answered; }
    const KBars& getBars() const                                { return bars; }

    std::function<void()> onUpdated;                            // the bars have changed

private:
    void ask (int newestBars);
    void take (const KBars& answer, int newestBars, std::int64_t known);

    const juce::String key, code;
    const int period, exRight;
    int count = 0, loaded = 0;                                  // the most that was asked for, and what has been answered
    std::int64_t lastExRight = 0;                               // that all of the bars know
    std::uint32_t asked = 0;                                    // when, in milliseconds; 0: never
    bool waiting = false, answered = false;
    KBars bars;
    std::shared_ptr<int> token = std::make_shared<int>();
};
