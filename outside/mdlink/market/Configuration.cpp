#include "mdlink/market/Configuration.h"

#include <boost/property_tree/ini_parser.hpp>

#include <sstream>

#include "mdlink/mdlink.h"
#include "sys/Files.h"

namespace mdlink::market {

std::string configured (const std::string& section, const std::string& key)
{
    boost::property_tree::ptree all;
    try
    {
        boost::property_tree::read_ini (sys::programFile ("system/mdlink.ini").string(), all);
    }
    catch (const boost::property_tree::ini_parser_error&)          // usually there is no such file
    {
        return {};
    }
    const auto part = all.find (section);
    if (part == all.not_found())
        return {};
    const auto entry = part->second.find (key);
    return entry == part->second.not_found() ? std::string() : entry->second.data();
}

// late=zxg::getAll 3000, upgrade::requestUpgrade 500
void setConfiguredFaults (Deliveries& deliveries)
{
    const auto entries = [] (const char* key)
    {
        std::vector<std::istringstream> found;
        std::istringstream all (configured ("services", key));
        for (std::string entry; std::getline (all, entry, ',');)
            found.emplace_back (entry);
        return found;
    };
    std::map<std::string, std::chrono::milliseconds> late;
    std::set<std::string> failed;
    std::string operation;
    int delay = 0;
    for (auto& entry : entries ("late"))
        if (entry >> operation >> delay)
            late[operation] = std::chrono::milliseconds (delay);
    for (auto& entry : entries ("failed"))
        if (entry >> operation)
            failed.insert (operation);
    deliveries.setFaults (std::move (late), std::move (failed));
}

}
