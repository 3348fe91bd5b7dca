#pragma once

// The signed-in user's automated trades: running ones first, then the newest. Message thread.

#include <deque>
#include <set>
#include <utility>
#include <vector>

#include "data/strategy/StrategyList.h"
#include "data/strategy/TradeStrategyRecord.h"
#include "settings/SingleInstance.h"

class TradeStrategyListMgr final : public SingleInstance<TradeStrategyListMgr>, public StrategyList
{
public:
    static constexpr int maxRunning = 5;

    const std::deque<TradeStrategyRecord>& getStrategies() const    { return trades; }

    // An empty record when there is none.
    const TradeStrategyRecord& getStrategyById (const juce::String& id) const;
    const TradeStrategyRecord& findStrategy (const juce::String& planId) const;
    const TradeStrategyRecord& findUnsavedByName (const juce::String& name) const;
    std::pair<juce::String, juce::String> getStrategyPlan (const juce::String& id) const;      // its id and name
    bool nameExists (const juce::String& name) const;
    bool planInUse (const juce::String& planId) const;
    int countRunning() const;
    bool isTradeRunning (const juce::String& planIdOrId) const;

    int validateName (const juce::String&) const;                   // a Result, as below
    int validateStrategy (const TradeStrategyRecord&) const;

    int addStrategy (const TradeStrategyRecord&, bool send);
    void updateStrategy (const TradeStrategyRecord&, bool send);
    int renameStrategy (const juce::String& id, const juce::String& name, bool send);
    void removeStrategy (const juce::String& id)                    { removeStrategies ({ id }); }
    void removeStrategyByName (const juce::String& name, bool send);
    void removeStrategies (const std::vector<juce::String>& ids);   // one request
    int startStrategy (const juce::String& id);
    void stopStrategy (const juce::String& id);
    void stopAllStrategies();                                       // a failure names those that still run

    void setRunTime (const juce::String& id, juce::int64 time);
    void sortStrategies();                                          // new ones last
    void clearNewFlags();

private:
    friend class SingleInstance<TradeStrategyListMgr>;
    TradeStrategyListMgr();

    void askForList (const StrategyUser&, const mdlink::ServiceCallback&) override;
    void takeList (const juce::Array<juce::var>&) override;
    juce::String failureText (eType_Operator) const override;

    using Place = std::deque<TradeStrategyRecord>::iterator;
    Place find (const juce::String& id);                            // none for an empty id
    void sendUpdate (const TradeStrategyRecord& now, const TradeStrategyRecord& before);
    void sendRun (const TradeStrategyRecord&, bool start);
    void setRunning (const juce::String& id, bool running);
    void setWaiting (const juce::String& id, bool);
    Accepted takeAdded (const juce::var&);
    juce::String runningNames (const std::set<juce::String>* among = nullptr) const;
    void checkStopped();

    std::deque<TradeStrategyRecord> trades;
    std::set<juce::String> toldToStop;                              // by "stop all", until a list has shown that they did
};
