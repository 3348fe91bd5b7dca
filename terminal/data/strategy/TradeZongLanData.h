#pragma once

// The user's running trades as a whole and one by one, asked for every three seconds; and the log of one of them, when its page
// asks. What an answer lacks is an empty text, and so are all figures while the trade account is locked. Message thread.

#include <deque>
#include <functional>

#include <juce_events/juce_events.h>

#include "data/strategy/StrategyRequests.h"
#include "data/trade/TradeLock.h"

struct tradeGaiKuang                                            // shares as the services give them, money in yuan
{
    juce::String strategyId;                                    // of the plan
    juce::String strategyTotalReturnRate, benchmarkReturnRate, todayReturnRate, floatProfit, maxDrawdown, positionValue, winRate,
                 sharpeRatio;
    juce::String listPositionValue;
};

struct TradeLogRecord { juce::String strategyId, logLevel, logMessage, queryDate; };

class TradeZongLanData final : private juce::Timer
{
public:
    struct TopData { juce::String todayReturnRate, strategyReturnRate, positionValue, floatProfit; };

    std::function<void()> onOverviewChanged, onLogsChanged;

    void requestOverview();                                     // from then on again and again
    void requestLogs (const juce::String& planId, const juce::String& date, const juce::String& startDate, int levels);

    const TopData& getTopData() const;
    const tradeGaiKuang& getSummaryItem (const juce::String& planId) const;     // an empty one when there is none
    const std::deque<TradeLogRecord>& getLogs() const           { return logs; }
    bool areLogsKnown() const                                   { return logsKnown; }       // false: the last question had no answer

private:
    void timerCallback() override                               { requestOverview(); }
    void parseOverview (const std::string&);
    void parseLogs (const std::string&);

    TopData topData;
    std::deque<tradeGaiKuang> items;
    std::deque<TradeLogRecord> logs;
    bool logsKnown = false;
    std::string userId;
    StrategyRequests overviewRequests, logRequests;
    const TradeLock lock { [this] { if (onOverviewChanged) onOverviewChanged(); } };
};
