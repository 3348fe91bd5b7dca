#include "data/account/TerminalInfo.h"

#include <arpa/inet.h>
#if defined (__x86_64__) || defined (__i386__)
 #include <cpuid.h>
#endif

#include <algorithm>
#include <cstdio>

#include <juce_core/juce_core.h>

#include "data/account/Stun.h"
#include "settings/Constants.h"
#include "settings/ReadJson.h"
#include "sys/Files.h"
#include "sys/Log.h"
#include "sys/gui/Http.h"

static const std::string unknown = "NA";

std::string getStationText (bool v4)
{
    const std::string fields[] { kTerminalSystemType, getPublicIp (v4), getStunPort(), getLocalIpv4(), getMacAddress(),
                                 getVolumeSerialText(), getComputerName(), getCpuIdText(), getSystemDiskInfo(),
                                 getSystemVolumeInfo(), getClientVersionText() };
    std::string text;
    for (const auto& field : fields)
        text.append (field).append (1, ';');
    text.pop_back();
    return text;
}

std::string getPublicIp (bool v4)
{
    const auto& address = sys::setting (v4 ? "publicIpV4" : "publicIpV6");
    const auto stream = address.empty() ? nullptr : sys::gui::openHttp (juce::String (address), 3000);
    if (stream == nullptr)
        return unknown;
    char answer[64];
    const int length = stream->read (answer, sizeof answer);
    std::string ip (answer, std::size_t (std::max (0, length)));
    std::erase_if (ip, [] (char c) { return c == '\n' || c == '\r'; });
    if (isValidIpAddress (ip, v4))
        return ip;
    sys::logError ("public address: no valid answer");
    return unknown;
}

std::string getStunPort()
{
    const auto servers = parseJson (juce::String (sys::setting ("stunServers")));
    for (int i = 0; i < servers.size(); ++i)
        if (const auto mapped = askStunServer (servers[i].toString().toStdString(), 19302, 3000))
            return std::to_string (mapped->port);
    return unknown;
}

std::string getLocalIpv4()
{
    for (const auto& adapter : sys::adapters())
        if (adapter.up && (adapter.ethernet || adapter.wireless))
            for (const auto& address : adapter.ipv4)
                if (address != "127.0.0.1" && address != "0.0.0.0")
                    return address;
    return unknown;
}

std::string getMacAddress()
{
    std::string ethernet, wireless;
    for (const auto& adapter : sys::adapters())
    {
        if (adapter.mac.empty() || ! adapter.up || ! (adapter.ethernet || adapter.wireless) || isVirtualAdapter (adapter.description))
            continue;
        if (adapter.hasGateway)
            return adapter.mac;
        (adapter.ethernet ? ethernet : wireless) = adapter.mac;
    }
    return ethernet.empty() ? wireless : ethernet;
}

std::string getVolumeSerialText (std::uint32_t serial)
{
    auto text = serial == 0 ? std::string() : std::to_string (serial);
    for (std::size_t at = 4; at < text.size(); at += 5)
        text.insert (at, 1, '_');
    return text;
}

std::string getComputerName()  { return sys::hostName(); }

std::string getCpuIdText()
{
    unsigned a = 0, b = 0, c = 0, d = 0;
#if defined (__x86_64__) || defined (__i386__)
    __get_cpuid (0, &a, &b, &c, &d);
#endif
    char text[40];
    std::snprintf (text, sizeof text, "%08X%08X%08X%08X", a, b, c, d);
    return text;
}

std::string getSystemDiskInfo()
{
    const auto volume = sys::systemVolume();
    return "/^" + volume.type + "^" + (volume.freeBytes == 0 ? "" : std::to_string (volume.freeBytes >> 30) + "G");
}

std::string getSystemVolumeInfo (std::uint32_t serial)
{
    char text[16] = "";
    if (serial != 0)
        std::snprintf (text, sizeof text, "%04X-%04X", serial >> 16, serial & 0xffff);
    return text;
}

std::string getClientVersionText()  { return std::string ("ZP;V") + PROGRAM_VERSION; }

bool isValidIpAddress (const std::string& text, bool v4)
{
    unsigned char address[16];
    return inet_pton (v4 ? AF_INET : AF_INET6, text.c_str(), address) == 1;
}

bool isVirtualAdapter (const std::string& description)
{
    static const char* const words[] { "VMware", "Virtual", "VPN", "TAP", "Tunnel", "Loopback", "Microsoft Wi-Fi Direct",
                                       "Hyper-V", "Bluetooth", "VirtualBox", "TAP-Windows" };
    static const char* const cards[] { "00-50-56", "00-0C-29", "00-05-69" };
    const auto text = juce::String::fromUTF8 (description.c_str());
    return std::ranges::any_of (words, [&] (const char* word) { return text.containsIgnoreCase (word); })
        || std::ranges::any_of (cards, [&] (const char* card) { return text.contains (card); });
}
