#pragma once

// The values of some columns for all instruments at once, read from rankings; "领涨股", a name, from the quotes of the sectors.
// Held by a shared pointer; message thread.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/quotes/StockStream.h"

class BlockSortDataMgr : public std::enable_shared_from_this<BlockSortDataMgr>, private juce::Timer
{
public:
    using Done = std::function<void (bool ok)>;

    // done is called once
    void requestValues (const std::vector<std::string>& columnKeys, const std::vector<std::string>& codes, Done, int patience = 10000);
    double getValue (const std::string& code, const std::string& columnKey) const;                   // NaN: not known
    std::string getLeader (const std::string& sector) const;             // its share that rose most; empty: not known

private:
    void take (const std::string& key, const mdlink::UnionBlockSort::ReturnT&, mdlink::getter_indicator);
    void requestLeaders (const std::vector<std::string>& codes);
    void finishWhenComplete();
    void finish (bool ok);
    void timerCallback() override                { finish (false); }

    std::map<std::string, std::unordered_map<std::string, double>> values;
    std::map<std::string, std::shared_ptr<ns_quote::SortStream>> pending;
    std::map<std::string, std::string> leaders;
    std::map<std::string, StockStream<mdlink::FetchFullQuote>> pendingLeaders;
    Done done;
    int requestNumber = 0;
};
