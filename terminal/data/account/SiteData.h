#pragma once

// The sites that the service offers for quotes and for trading: how fast each one answers, which ones are in use.
// Owned by itself, released at the end of the program. Message thread.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include <juce_events/juce_events.h>

#include "data/account/Monitor.h"
#include "settings/SingleInstance.h"

struct SiteRecord
{
    std::string name, host, port;
    std::string delay;                  // milliseconds; empty: it does not answer
    std::string selected;               // "1": in use
    bool best = false;                  // marked: in use once the choice is applied
    bool untried = false;               // not measured yet: nobody knows whether it answers
    bool unchosen = false;              // in use only because it stood first in the list; has not answered yet
    int failures = 0;                   // connections in a row that it did not take

    bool isSameSite (const SiteRecord& other) const  { return name == other.name && host == other.host && port == other.port; }
};

class SiteData final : public SingleInstance<SiteData>, public Monitor, private juce::Timer
{
public:
    enum SiteType { quoteSites = 1, tradeSites = 2 };
    enum Event { quoteListAnswered = 1, tradeListAnswered = 2, measured = 3, marked = 4, applied = 5 };

    std::vector<SiteRecord>& getSites (int type)        { return sites[type]; }
    SiteRecord getCurrentSite (int type);               // in use; empty texts when there is none

    void requestSiteList (int type, bool probeAfter);
    void requestTradeSites (bool probeAfter)            { requestSiteList (tradeSites, probeAfter); }
    void probeSites (int type);                         // connects to every one of them

    bool isAutoSelect() const                           { return autoSelect; }      // the fastest is marked by itself
    void setAutoSelect (bool);
    void chooseSite (int type, int row);                // marks it; one that does not answer cannot be chosen
    void applySelection();                              // the marked sites are in use from now on

    std::function<bool()> isTradeLineUp;                // asked before a site is left; unset: nobody is connected

    bool parseSiteList (const std::string& reply, int type);
    void onDelayMeasured (int type, const std::string& host, const std::string& port, int milliseconds);   // -1: no connection

private:
    friend class SingleInstance<SiteData>;
    SiteData();
    ~SiteData() override;

    void timerCallback() override                       { requestTradeSites (true); }
    void probe (int type, const std::string& host, const std::string& port);
    void loadSettings();
    void saveSettings();

    std::map<int, std::vector<SiteRecord>> sites;
    bool autoSelect = true;
    std::shared_ptr<void> alive = std::make_shared<int>();

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (SiteData)
};
