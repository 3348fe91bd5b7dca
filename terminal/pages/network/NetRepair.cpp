#include "pages/network/NetRepair.h"

#include "settings/AppConfig.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/Machine.h"

NetSystem& netSystem()
{
    static NetSystem system;
    return system;
}

std::vector<NetCardInfo> listNetCards()
{
    std::vector<NetCardInfo> cards;
    for (auto& adapter : sys::adapters())
    {
        NetCardInfo card;
        card.adapterName = adapter.name;
        card.friendlyName = adapter.description.empty() ? adapter.name : adapter.description;
        for (std::size_t i = 0; i < adapter.mac.size(); i += 2)
            card.macAddress.append (i == 0 ? "" : "-").append (adapter.mac, i, 2);
        card.ipAddress = adapter.ipv4.empty() ? std::string() : adapter.ipv4[0];
        card.ipMask = adapter.mask;
        card.gateway = adapter.gateway;
        card.primaryDns = adapter.dns.empty() ? std::string() : adapter.dns[0];
        card.secondaryDns = adapter.dns.size() < 2 ? std::string() : adapter.dns[1];
        card.ethernet = adapter.ethernet;
        cards.push_back (card);
    }
    return cards;
}

static bool setDnsServers (const std::string& adapter, const std::string& primary, const std::string& secondary)
{
    const auto& set = netSystem().setDnsServers;
    return set && set (adapter, primary, secondary);
}

bool saveAndSetPublicDns()
{
    const auto resolvers = parseJson (juce::String (sys::setting ("repairDnsServers")));
    const auto primary = resolvers[0].toString().toStdString(), secondary = resolvers[1].toString().toStdString();
    const auto cards = netSystem().listCards();
    if (cards.empty() || primary.empty())
        return false;

    juce::Array<juce::var> saved;
    for (auto& card : cards)
        if (card.primaryDns != primary)
        {
            juce::DynamicObject::Ptr entry = new juce::DynamicObject;
            entry->setProperty ("adapter_name", juce::String (card.adapterName));
            if (card.primaryDns.empty() || card.primaryDns == "0.0.0.0")
                entry->setProperty ("auto_dns", true);
            else
                entry->setProperty ("dns_addr", juce::String (card.primaryDns));
            if (! card.secondaryDns.empty())
                entry->setProperty ("dns_addr_2", juce::String (card.secondaryDns));
            saved.add (entry.get());
        }

    if (! saved.isEmpty())
        AppConfig::getInstance()->setValue ("DNS", saved);
    return setDnsServers (cards[0].adapterName, primary, secondary);
}

bool restoreSavedDns()
{
    const auto saved = AppConfig::getInstance()->getValue ("DNS");
    bool all = true;
    for (int i = 0; i < saved.size(); ++i)
    {
        const auto text = [&] (const char* key) { return saved[i][key].toString().toStdString(); };
        all = setDnsServers (text ("adapter_name"), text ("dns_addr"), text ("dns_addr_2")) && all;
    }
    return all;
}

bool setLocalClock (juce::int64 milliseconds)
{
    sys::logInfo ("system time : " + juce::Time (milliseconds).formatted ("%Y-%m-%d %H:%M:%S").toStdString());
    const auto& set = netSystem().setClock;
    return set && set (milliseconds);
}
