#include "sys/Machine.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <net/if_arp.h>
#include <openssl/rand.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <mutex>
#include <sstream>

#include "sys/Files.h"

namespace sys {

static std::string addressText (const sockaddr* address)
{
    char text[INET_ADDRSTRLEN] = "";
    if (address != nullptr)
        inet_ntop (AF_INET, &reinterpret_cast<const sockaddr_in*> (address)->sin_addr, text, sizeof text);
    return text;
}

static std::string firstLine (const fs::path& file)
{
    const auto text = readFile (file).value_or ("");
    return text.substr (0, text.find ('\n'));
}

static std::vector<std::string> nameServers()
{
    std::vector<std::string> servers;
    std::istringstream lines (readFile ("/etc/resolv.conf").value_or (""));
    for (std::string line; std::getline (lines, line);)
    {
        std::istringstream words (line);
        std::string key, address;
        if (words >> key >> address && key == "nameserver")
            servers.push_back (address);
    }
    return servers;
}

// The default route of an adapter, if it has one.
static std::string gatewayOf (const std::string& adapter)
{
    std::istringstream lines (readFile ("/proc/net/route").value_or (""));
    for (std::string line; std::getline (lines, line);)
    {
        std::istringstream words (line);
        std::string name, target, gateway;
        if (! (words >> name >> target >> gateway) || name != adapter || target != "00000000" || gateway == "00000000")
            continue;
        sockaddr_in address {};
        address.sin_addr.s_addr = static_cast<in_addr_t> (std::strtoul (gateway.c_str(), nullptr, 16));
        return addressText (reinterpret_cast<const sockaddr*> (&address));
    }
    return {};
}

static Adapter describe (const std::string& name, unsigned flags)
{
    const auto device = fs::path ("/sys/class/net") / name;
    std::error_code error;
    Adapter adapter;
    adapter.name = name;
    adapter.description = fs::exists (device / "device", error) ? name : "Virtual " + name;
    adapter.up = (flags & IFF_UP) != 0 && (flags & IFF_RUNNING) != 0;
    adapter.wireless = fs::exists (device / "wireless", error);
    adapter.ethernet = ! adapter.wireless && std::atoi (firstLine (device / "type").c_str()) == ARPHRD_ETHER;
    adapter.gateway = gatewayOf (name);
    adapter.hasGateway = ! adapter.gateway.empty();
    for (const char c : firstLine (device / "address"))
        if (c != ':')
            adapter.mac += static_cast<char> (std::toupper (static_cast<unsigned char> (c)));
    adapter.dns = nameServers();
    return adapter;
}

std::vector<Adapter> adapters()
{
    std::vector<Adapter> found;
    ifaddrs* list = nullptr;
    if (getifaddrs (&list) != 0)
        return found;
    for (const auto* one = list; one != nullptr; one = one->ifa_next)
    {
        if ((one->ifa_flags & IFF_LOOPBACK) != 0)
            continue;
        auto known = std::find_if (found.begin(), found.end(), [&] (const Adapter& a) { return a.name == one->ifa_name; });
        if (known == found.end())
            known = found.insert (found.end(), describe (one->ifa_name, one->ifa_flags));
        if (one->ifa_addr == nullptr || one->ifa_addr->sa_family != AF_INET)
            continue;
        known->ipv4.push_back (addressText (one->ifa_addr));
        if (known->mask.empty())
            known->mask = addressText (one->ifa_netmask);
    }
    freeifaddrs (list);
    return found;
}

Volume systemVolume()
{
    Volume volume;
    struct statvfs state {};
    if (::statvfs ("/", &state) == 0)
    {
        const std::uint64_t id = state.f_fsid;
        volume.serial = static_cast<std::uint32_t> (id ^ (id >> 32));
        volume.freeBytes = static_cast<std::uint64_t> (state.f_bavail) * state.f_frsize;
    }
    std::istringstream mounts (readFile ("/proc/mounts").value_or (""));
    for (std::string line; std::getline (mounts, line);)
    {
        std::istringstream words (line);
        std::string device, folder, type;
        if (words >> device >> folder >> type && folder == "/")
            volume.type = type;                         // the last one mounted there is the one in use
    }
    return volume;
}

std::string hostName()
{
    char name[256] = "";
    gethostname (name, sizeof name - 1);
    return std::string (name).substr (0, 15);
}

std::string systemName()
{
    std::istringstream lines (readFile ("/etc/os-release").value_or (""));
    for (std::string line; std::getline (lines, line);)
    {
        if (! line.starts_with ("PRETTY_NAME="))
            continue;
        auto name = line.substr (12);
        std::erase_if (name, [] (char c) { return c == '"' || c == '\''; });
        return name;
    }
    return "Linux";
}

std::string deviceId()
{
    static std::mutex lock;
    const std::lock_guard guard (lock);
    const auto file = userFolder ({}) / "device.id";
    const auto known = readFile (file).value_or ("");
    if (known.size() == 32 && known.find_first_not_of ("0123456789abcdef") == known.npos)
        return known;

    unsigned char bytes[16] {};
    RAND_bytes (bytes, sizeof bytes);
    std::string id;
    for (const auto byte : bytes)
        for (const int digit : { byte >> 4, byte & 15 })
            id += "0123456789abcdef"[digit];
    replaceFile (file, id);
    return id;
}

}
