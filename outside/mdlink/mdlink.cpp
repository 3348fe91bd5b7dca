// Start and end of the layer, and its configuration.

#include "mdlink/mdlink.h"

#include <charconv>

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/Configuration.h"
#include "mdlink/services/Service.h"
#include "sys/Files.h"
#include "sys/OwnPages.h"

void mdl_init (const std::string&, const std::string&)  { mdlink::market::BuiltInMarket::unstarted().start(); }

void mdl_fini ()
{
    // The services ask the market unless options replace it, so they end before it does.
    mdlink::services::Service::get().end();
    mdlink::market::BuiltInMarket::unstarted().end();
}

void ClearGrpc ()                                       {}      // the built-in market holds no connections

std::tuple<std::string, int, std::string> mdlink::readCfg (const std::string& section, const std::string& key)
{
    const auto value = market::configured (section, key);
    // Without an entry, the trade server is the service's first site, or the empty result when it
    // lists none.
    if (value.empty() && section == "servers" && key == "tradeServer")
    {
        const auto sites = services::Service::get().sites();
        return sites.empty() ? std::tuple (std::string(), 0, std::string()) : std::tuple (sites[0].address, sites[0].port, std::string());
    }
    if (value.empty())
        return { section == "servers" && key == "baseWeb" ? sys::addressOf (sys::programFile ("Page/html")) : "", 0, "" };
    const auto colon = value.rfind (':');
    int port = 0;
    // Text lacking a colon or holding "://" is returned whole with port 0; "host:7001" splits at
    // the last colon into "host" and 7001.
    if (colon == std::string::npos || value.find ("://") != std::string::npos)
        return { value, 0, "" };
    // The port stays 0 when no number follows the colon or when it overflows an int.
    std::from_chars (value.data() + colon + 1, value.data() + value.size(), port);
    return { value.substr (0, colon), port, "" };
}
