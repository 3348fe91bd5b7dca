#pragma once

// What the machine says about itself: network adapters, system volume, names.

#include <cstdint>
#include <string>
#include <vector>

namespace sys {

struct Adapter {
    std::string name, description;                  // description: "Virtual " + name without a device behind it
    bool up = false, ethernet = false, wireless = false, hasGateway = false;
    std::string mac, mask, gateway;                 // mac: 12 upper-case hex digits
    std::vector<std::string> ipv4, dns;
};
std::vector<Adapter> adapters();                    // in system order, without the loopback device

struct Volume { std::string type; std::uint32_t serial = 0; std::uint64_t freeBytes = 0; };
Volume systemVolume();
std::string hostName();                             // at most 15 characters
std::string systemName();                           // "Debian GNU/Linux 12 (bookworm)"
std::string deviceId();                             // 32 hex digits, made once for each installation

}
