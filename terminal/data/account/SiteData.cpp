#include "data/account/SiteData.h"

#include <algorithm>

#include "data/Answer.h"
#include "data/account/ConnectLatency.h"
#include "data/account/StationSettingData.h"
#include "mdlink/account.h"
#include "settings/AppConfig.h"
#include "settings/ReadJson.h"

static const std::pair<int, const char*> savedSites[] { { SiteData::quoteSites, "current_site_quote" },
                                                        { SiteData::tradeSites, "current_site_trade" } };

SiteData::SiteData()
{
    loadSettings();
    startTimer (15000);
    requestTradeSites (true);
}

SiteData::~SiteData()
{
    saveSettings();
}

//==============================================================================
// Kept choice

void SiteData::loadSettings()
{
    const auto info = AppConfig::getInstance()->getValue ("site_info");
    autoSelect = info.getProperty ("auto_select", true);
    for (const auto& [type, key] : savedSites)
        if (const auto site = info[key]; site.isObject())
        {
            const auto text = [&site] (const char* name) { return site[name].toString().toStdString(); };
            sites[type].push_back ({ text ("name"), text ("host"), text ("port"), {}, "1", true, true });
        }
}

void SiteData::saveSettings()
{
    auto* info = new juce::DynamicObject;
    const juce::var value (info);
    info->setProperty ("auto_select", autoSelect);
    for (const auto& [type, key] : savedSites)
    {
        const auto site = getCurrentSite (type);
        auto* object = new juce::DynamicObject;
        info->setProperty (key, object);
        for (const auto& [name, text] : { std::pair ("name", site.name), std::pair ("host", site.host), std::pair ("port", site.port) })
            if (! text.empty())
                object->setProperty (name, juce::String::fromUTF8 (text.c_str()));
    }
    AppConfig::getInstance()->setValue ("site_info", value);
}

//==============================================================================
// Lists

void SiteData::requestSiteList (int type, bool probeAfter)
{
    zp_site::getSiteList (type, bindReplyToMessageThread (alive, [this, type, probeAfter] (std::string answer, std::string, auto)
    {
        parseSiteList (answer, type);
        notifyListeners (type);
        if (probeAfter || std::ranges::any_of (sites[type], &SiteRecord::untried))
            probeSites (type);
    }), 1, 100);
}

bool SiteData::parseSiteList (const std::string& reply, int type)
{
    juce::var content;
    if (! readJson (juce::String::fromUTF8 (reply.c_str()), content))
        return false;
    const auto records = content["data"]["records"];
    if (! records.isArray())
        return false;

    const auto before = getCurrentSite (type);
    std::vector<SiteRecord> list;
    auto& known = sites[type];
    for (const auto& element : *records.getArray())
    {
        const auto text = [&element] (const char* name) { return element[name].toString().toStdString(); };
        SiteRecord site { text ("website"), text ("address"), text ("port"), {}, {}, false, true };
        if (const auto old = std::ranges::find_if (known, [&] (const auto& other) { return other.isSameSite (site); }); old != known.end())
            site = *old;
        list.push_back (site);
    }
    if (! autoSelect && ! list.empty() && std::ranges::none_of (list, [] (const auto& site) { return site.selected == "1"; }))
    {
        list.front().selected = std::string ("1");
        list.front().best = true;
    }
    known = std::move (list);

    // The site in use neither answers nor exists any more: whoever is connected must move on.
    if (! before.host.empty() && before.delay.empty() && ! getCurrentSite (type).isSameSite (before))
        notifyListeners (applied);
    return true;
}

SiteRecord SiteData::getCurrentSite (int type)
{
    auto& list = sites[type];
    if (list.empty())
        return {};
    auto current = std::ranges::find (list, "1", &SiteRecord::selected);
    if (current == list.end())
    {
        current = list.begin();
        current->selected = std::string ("1");
        current->unchosen = true;
    }
    return *current;
}

//==============================================================================
// Measurement

void SiteData::probeSites (int type)
{
    for (const auto& site : sites[type])
        probe (type, site.host, site.port);
}

void SiteData::probe (int type, const std::string& host, const std::string& port)
{
    startLatencyProbe (host, std::atoi (port.c_str()),
        [this, owner = std::weak_ptr<void> (alive), type, host, port] (int milliseconds)
        {
            callOwner (owner, [this, type, host, port, milliseconds]
            {
                onDelayMeasured (type, host, port, milliseconds);
                notifyListeners (measured);
                if (const auto site = getCurrentSite (type); site.host == host && site.port == port && site.failures == 1)
                    probe (type, host, port);           // whoever is to sign in there does not wait for the next round
            });
        });
}

void SiteData::onDelayMeasured (int type, const std::string& host, const std::string& port, int milliseconds)
{
    auto& list = sites[type];
    const auto delay = milliseconds < 0 ? std::string() : std::to_string (milliseconds);
    for (auto& site : list)
        if (site.host == host && site.port == port)
        {
            site.delay = delay;
            site.untried = false;
            site.unchosen = site.unchosen && delay.empty();
            site.failures = delay.empty() ? site.failures + 1 : 0;
        }
    if (! autoSelect)
        return;

    SiteRecord* fastest = nullptr;
    for (auto& site : list)
    {
        site.best = false;
        if (! site.delay.empty() && (fastest == nullptr || std::stoi (site.delay) < std::stoi (fastest->delay)))
            fastest = &site;
    }
    if (fastest == nullptr)
        return;
    fastest->best = true;

    // A site that nobody has chosen gives way when it does not answer; another one when it failed twice and nobody is
    // connected to it.
    const auto current = std::ranges::find (list, "1", &SiteRecord::selected);
    if (current == list.end() || current->untried || ! current->delay.empty())
        return;
    const bool isInUse = type == tradeSites && isTradeLineUp && isTradeLineUp();
    if (! current->unchosen && (current->failures < 2 || isInUse))
        return;
    current->selected = std::string ("0");
    fastest->selected = std::string ("1");
    notifyListeners (applied);
}

//==============================================================================
// Choice

void SiteData::setAutoSelect (bool on)
{
    autoSelect = on;
    StationSettingData::getInstance()->notifyListeners (on);
    if (on)
    {
        probeSites (quoteSites);
        probeSites (tradeSites);
        return;
    }
    for (auto& [type, list] : sites)
        for (auto& site : list)
            site.best = site.selected == "1";
    notifyListeners (marked);
}

void SiteData::chooseSite (int type, int row)
{
    auto& list = sites[type];
    if (row < 0 || row >= int (list.size()) || list[std::size_t (row)].delay.empty())
        return;
    for (auto& site : list)
        site.best = false;
    list[std::size_t (row)].best = true;
    notifyListeners (marked);
}

void SiteData::applySelection()
{
    for (auto& [type, list] : sites)
        if (std::ranges::any_of (list, &SiteRecord::best))          // a list without a mark stays as it is
            for (auto& site : list)
                site.selected = std::string (site.best ? "1" : "0");
    saveSettings();
    notifyListeners (applied);
}
