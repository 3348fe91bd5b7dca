#include "data/account/Stun.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <memory>
#include <random>

#include "sys/Log.h"

static constexpr std::string_view cookie { "\x21\x12\xa4\x42", 4 };
static constexpr std::string_view request { "\x00\x01\x00\x00", 4 };
static constexpr std::string_view answer { "\x01\x01", 2 };

static unsigned number (std::string_view bytes, std::size_t at)     // two bytes, the high one first
{
    return static_cast<unsigned char> (bytes[at]) << 8 | static_cast<unsigned char> (bytes[at + 1]);
}

std::optional<MappedAddress> readStunAnswer (std::string_view packet, std::string_view id)
{
    if (packet.size() < 20 || ! packet.starts_with (answer) || packet.substr (4, 4) != cookie || packet.substr (8, 12) != id)
        return {};
    const auto end = std::min<std::size_t> (packet.size(), 20 + number (packet, 2));
    for (std::size_t at = 20; at + 4 <= end;)
    {
        const auto type = number (packet, at), length = number (packet, at + 2);
        const bool plain = type == 0x0001, masked = type == 0x0020;
        if ((plain || masked) && length >= 8 && at + 12 <= end)
        {
            in_addr address {};
            auto* bytes = reinterpret_cast<unsigned char*> (&address);
            for (std::size_t i = 0; i < 4; ++i)
                bytes[i] = static_cast<unsigned char> (packet[at + 8 + i] ^ (masked ? cookie[i] : 0));
            const auto port = static_cast<std::uint16_t> (number (packet, at + 6) ^ (masked ? number (cookie, 0) : 0));
            char text[INET_ADDRSTRLEN] = "";
            inet_ntop (AF_INET, &address, text, sizeof text);
            return port != 0 ? std::optional (MappedAddress { text, port }) : std::nullopt;
        }
        at += 4 + (length + 3) / 4 * 4;
    }
    return {};
}

std::optional<MappedAddress> askStunServer (const std::string& host, std::uint16_t port, int timeoutMs)
{
    addrinfo hints {}, *found = nullptr;
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_DGRAM;
    if (getaddrinfo (host.c_str(), std::to_string (port).c_str(), &hints, &found) != 0)
    {
        sys::logInfo ("no address for " + host);
        return {};
    }
    const std::unique_ptr<addrinfo, decltype (&freeaddrinfo)> address (found, freeaddrinfo);

    // Connected: only this server's packets arrive, and a late answer of another one never counts for it.
    const int link = ::socket (AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    const timeval limit { timeoutMs / 1000, timeoutMs % 1000 * 1000 };
    ::setsockopt (link, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
    std::random_device random;
    std::string id (12, 0);
    std::ranges::generate (id, [&] { return static_cast<char> (random()); });
    const auto packet = std::string (request) + std::string (cookie) + id;

    std::optional<MappedAddress> mapped;
    char reply[500];
    if (::connect (link, address->ai_addr, address->ai_addrlen) == 0
        && ::send (link, packet.data(), packet.size(), 0) == ssize_t (packet.size()))
        if (const auto length = ::recv (link, reply, sizeof reply, 0); length > 0)
            mapped = readStunAnswer ({ reply, std::size_t (length) }, id);
    if (link >= 0)
        ::close (link);
    if (! mapped)
        sys::logInfo ("no port from " + host);
    return mapped;
}
