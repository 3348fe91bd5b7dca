#pragma once

// Other name servers for a computer whose own do not answer: the old ones are remembered in the settings and can be written back.
// What changes the system is in `NetSystem`; where that needs rights which the user lacks, it says so. Message thread, but for
// the functions of `NetSystem`.

#include <functional>
#include <string>
#include <vector>

#include <juce_core/juce_core.h>

struct NetCardInfo
{
    std::string adapterName {}, friendlyName {}, macAddress {}, ipAddress {}, ipMask {}, gateway {};
    std::string primaryDns {}, secondaryDns {};
    bool ethernet = false;
};

std::vector<NetCardInfo> listNetCards();

// What only an administrator may do. All answer false here; a test puts its own in their place.
struct NetSystem
{
    std::function<std::vector<NetCardInfo>()> listCards = &listNetCards;
    std::function<bool (const std::string& adapter, const std::string& primary, const std::string& secondary)> setDnsServers;  // empty: automatic
    std::function<bool (juce::int64 milliseconds)> setClock;
};
NetSystem& netSystem();

// The two public resolvers of the settings, on the first adapter. False: nothing was changed.
bool saveAndSetPublicDns();
bool restoreSavedDns();                             // to each adapter what it had; true also when nothing is remembered
bool setLocalClock (juce::int64 milliseconds);
