#pragma once

// The signed-in user's selection strategies, in the service's order. Message thread.

#include <deque>
#include <utility>
#include <vector>

#include "data/strategy/StrategyList.h"
#include "data/strategy/XgStrategyRecord.h"
#include "settings/SingleInstance.h"

class StrategyListMgr final : public SingleInstance<StrategyListMgr>, public StrategyList
{
public:
    using IdName = std::pair<juce::String, juce::String>;

    const std::deque<XgStrategyRecord>& getStrategies() const       { return strategies; }

    // An empty record when there is none. An empty id finds the first one that is not saved yet.
    const XgStrategyRecord& getStrategyById (const juce::String& id) const;
    juce::String getStrategyName (const juce::String& id) const     { return getStrategyById (id).name; }
    void getStrategyIdNames (std::vector<IdName>&) const;
    const XgStrategyRecord& findUnsavedByName (const juce::String& name) const;
    bool nameExists (const juce::String& name) const;
    bool isStrategyRunning (const XgStrategyRecord&) const;

    int validateName (const juce::String&) const;                   // a Result
    int validateStrategy (const XgStrategyRecord&) const;

    int addStrategy (const XgStrategyRecord&, bool send);           // a Result
    void updateStrategy (const XgStrategyRecord&, bool send);
    void removeStrategy (const juce::String& id, bool send);        // none whose trade runs
    void removeStrategies (const std::vector<juce::String>& ids);

    void followTrades();                                            // which of them are traded, and which run

private:
    friend class SingleInstance<StrategyListMgr>;
    StrategyListMgr();

    void askForList (const StrategyUser&, const mdlink::ServiceCallback&) override;
    void takeList (const juce::Array<juce::var>&) override;
    juce::String failureText (eType_Operator) const override;

    void sendSave (eType_Operator, const XgStrategyRecord&, std::function<void()> undo);
    Accepted takeSaved (const juce::var&);
    std::deque<XgStrategyRecord>::iterator find (const juce::String& id);

    std::deque<XgStrategyRecord> strategies;
};
