#include "mdlink/market/Configuration.h"

#include <boost/property_tree/ini_parser.hpp>

#include <filesystem>
#include <sstream>

#include "mdlink/mdlink.h"
#include "sys/Files.h"
#include "sys/Notice.h"

namespace mdlink::market {

std::string configured (const std::string& section, const std::string& key)
{
    const auto file = sys::programFile ("system/mdlink.ini");
    boost::property_tree::ptree all;
    if (std::error_code error; std::filesystem::symlink_status (file, error).type() == std::filesystem::file_type::not_found)   // as usual
        return {};
    try
    {
        boost::property_tree::read_ini (file.string(), all);
    }
    catch (const boost::property_tree::ini_parser_error& fault)
    {
        sys::tellOnce ("system/mdlink.ini" + (fault.line() > 0 ? "第" + std::to_string (fault.line()) + "行有误" : std::string ("无法读取"))
                       + "，其中的设置都不起作用。\n请更正后重新启动程序。");
        all.put ("servers.tradeServer", "127.0.0.1:1");             // it may name a broker: no other gets an order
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
