#include "pages/network/NetProbe.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>

static constexpr std::size_t echoSize = 44, longestName = 253, longestLabel = 63;
static constexpr int patience = 50;                         // milliseconds until it is asked again whether anybody still waits
static constexpr int mostJumps = 16;                        // of compressed names; a loop has no end

static std::uint32_t clockMs()
{
    using namespace std::chrono;
    return std::uint32_t (duration_cast<milliseconds> (steady_clock::now().time_since_epoch()).count());
}

static std::uint32_t number (std::string_view bytes, std::size_t at, int size)         // zeros beyond the end
{
    std::uint32_t value = 0;
    for (int i = 0; i < size; ++i)
        value = value << 8 | (at + std::size_t (i) < bytes.size() ? static_cast<unsigned char> (bytes[at + std::size_t (i)]) : 0u);
    return value;
}

static void add (std::string& to, std::uint32_t value, int size)
{
    for (int i = size; --i >= 0;)
        to += char (value >> (8 * i) & 0xff);
}

NetProbe::NetProbe (bool pings) : probeId (std::uint16_t (getpid()))
{
    socket = ::socket (AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, pings ? int (IPPROTO_ICMP) : 0);
    if (socket < 0 && pings)
    {
        socket = ::socket (AF_INET, SOCK_RAW | SOCK_CLOEXEC, IPPROTO_ICMP);
        isRaw = true;
    }
    const int on = 1;
    if (socket >= 0)
        ::setsockopt (socket, IPPROTO_IP, IP_RECVTTL, &on, sizeof on);
}

NetProbe::~NetProbe()
{
    if (socket >= 0)
        ::close (socket);
}

// A connected socket hears nobody but the one it asked.
bool NetProbe::connectTo (const std::string& address, int port) const
{
    sockaddr_in to {};
    to.sin_family = AF_INET;
    to.sin_port = htons (std::uint16_t (port));
    return ::inet_pton (AF_INET, address.c_str(), &to.sin_addr) == 1 && ::connect (socket, reinterpret_cast<sockaddr*> (&to), sizeof to) == 0;
}

// The next datagram, with the time-to-live that the system tells beside it; empty after a moment without one.
static std::string receive (int socket, std::uint32_t start, int timeoutMs, int& timeToLive)
{
    pollfd waiting { socket, POLLIN, 0 };
    const int left = timeoutMs - int (clockMs() - start);
    if (left <= 0 || ::poll (&waiting, 1, std::min (left, patience)) <= 0)
        return {};

    std::string data (1024, '\0');
    alignas (cmsghdr) char beside[64];
    iovec place { data.data(), data.size() };
    msghdr message {};
    message.msg_iov = &place;
    message.msg_iovlen = 1;
    message.msg_control = beside;
    message.msg_controllen = sizeof beside;
    const auto size = ::recvmsg (socket, &message, 0);
    data.resize (size > 0 ? std::size_t (size) : 0);
    for (auto* entry = CMSG_FIRSTHDR (&message); size > 0 && entry != nullptr; entry = CMSG_NXTHDR (&message, entry))
        if (entry->cmsg_level == IPPROTO_IP && entry->cmsg_type == IP_TTL)
            timeToLive = *reinterpret_cast<const int*> (CMSG_DATA (entry));
    return data;
}

//==============================================================================
// Echo

std::string NetProbe::echoRequest (std::uint16_t id, std::uint16_t sequence, std::uint32_t clock)
{
    std::string request;
    add (request, 0x0800, 2);                               // echo request, code 0
    add (request, 0, 2);
    add (request, id, 2);
    add (request, sequence, 2);
    add (request, clock, 4);
    request.resize (echoSize);

    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < request.size(); i += 2)
        sum += number (request, i, 2);
    sum = (sum >> 16) + (sum & 0xffff);
    sum = ~(sum + (sum >> 16));
    request[2] = char (sum >> 8 & 0xff);
    request[3] = char (sum & 0xff);
    return request;
}

int NetProbe::ping (const std::string& address, Reply& reply, int timeoutMs)
{
    if (address.empty())
        return noAddress;
    if (! isOpen())
        return notOpen;

    const auto start = clockMs();
    const auto request = echoRequest (probeId, ++sequence, start);
    if (! connectTo (address, 0) || ::send (socket, request.data(), request.size(), 0) != ssize_t (request.size()))
        return notSent;

    while (isWanted() && int (clockMs() - start) < timeoutMs)
    {
        int timeToLive = 0;
        const auto received = receive (socket, start, timeoutMs, timeToLive);
        const std::size_t header = isRaw ? (number (received, 0, 1) & 0xf) * 4 : 0;
        if (received.size() < header + 12 || number (received, header, 1) != 0 || number (received, header + 6, 2) != sequence
            || (isRaw && number (received, header + 4, 2) != probeId))
            continue;

        reply = { sequence, int (clockMs() - number (received, header + 8, 4)), int (received.size() - header) - 12, timeToLive };
        return success;
    }
    return timedOut;
}

//==============================================================================
// Names

std::string NetProbe::dnsQuery (std::uint16_t id, const std::string& domain)
{
    std::string name;
    for (std::size_t at = 0; at <= domain.size();)
    {
        const auto end = std::min (domain.find ('.', at), domain.size());
        if (end - at > longestLabel)
            return {};
        if (end > at)
        {
            name += char (end - at);
            name += domain.substr (at, end - at);
        }
        at = end + 1;
    }
    if (name.empty() || name.size() > longestName + 1)
        return {};

    std::string query;
    for (const std::uint32_t field : { std::uint32_t (id), 0x0100u, 1u, 0u, 0u, 0u })
        add (query, field, 2);
    query += name + '\0';
    add (query, 1, 2);                                      // addresses,
    add (query, 1, 2);                                      // of the internet
    return query;
}

// Moves `at` behind the name. False: it leaves the message or never ends.
static bool readName (std::string_view message, std::size_t& at, std::string& name)
{
    std::size_t from = at;
    for (int jumps = 0; from < message.size();)
    {
        const auto length = number (message, from, 1);
        if (length >= 64)
        {
            if (jumps++ == 0)
                at = from + 2;
            if (jumps > mostJumps || from + 2 > message.size())
                return false;
            from = number (message, from, 2) & 0x3fff;
            continue;
        }
        from += 1 + length;
        if (length == 0 || from > message.size())
        {
            if (jumps == 0)
                at = from;
            return length == 0;
        }
        if (! name.empty())
            name += '.';
        name += message.substr (from - length, length);
        if (name.size() > longestName)
            return false;
    }
    return false;
}

std::optional<NetProbe::DnsAnswer> NetProbe::readDnsAnswer (std::string_view message, std::uint16_t id)
{
    const auto answers = number (message, 6, 2);
    if (message.size() < 12 || number (message, 0, 2) != id || (number (message, 2, 2) & 0xfb7f) != 0x8100 || answers == 0)
        return {};

    std::size_t at = 12;
    std::string name;
    for (auto questions = number (message, 4, 2); questions > 0; --questions, at += 4)
        if (! readName (message, at, name = {}))
            return {};

    DnsAnswer result;
    for (std::uint32_t i = 0; i < answers; ++i)
    {
        if (! readName (message, at, name = {}) || at + 10 > message.size())
            return {};
        const auto type = number (message, at, 2), size = number (message, at + 8, 2);
        std::size_t data = at + 10;
        at = data + size;
        if (at > message.size())
            return {};
        if (type == 1 && size == 4)
            result.addresses.push_back (std::to_string (number (message, data, 1)) + "." + std::to_string (number (message, data + 1, 1)) + "."
                                        + std::to_string (number (message, data + 2, 1)) + "." + std::to_string (number (message, data + 3, 1)));
        else if (type == 5)
        {
            if (! readName (message, data, name = {}))
                return {};
            result.names.push_back (name);
        }
    }
    return result;
}

int NetProbe::queryDns (const std::string& server, const std::string& domain, std::vector<std::string>& addresses,
                        std::vector<std::string>& names, int timeoutMs, int& elapsed)
{
    const auto query = dnsQuery (probeId, domain);
    if (! isOpen() || query.empty())
        return notOpen;

    const auto start = clockMs();
    elapsed = timeoutMs + 1;
    if (! connectTo (server, 53) || ::send (socket, query.data(), query.size(), 0) != ssize_t (query.size()))
        return timedOut;

    while (isWanted() && int (clockMs() - start) < timeoutMs)
    {
        int timeToLive = 0;
        if (const auto answer = readDnsAnswer (receive (socket, start, timeoutMs, timeToLive), probeId))
        {
            elapsed = int (clockMs() - start);
            addresses.insert (addresses.end(), answer->addresses.begin(), answer->addresses.end());
            names.insert (names.end(), answer->names.begin(), answer->names.end());
            return success;
        }
    }
    return timedOut;
}
