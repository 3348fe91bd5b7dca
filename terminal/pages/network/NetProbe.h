#pragma once

// Echo requests and name queries, one after the other, on a socket of its own. Blocks its thread.

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class NetProbe
{
public:
    enum Result { success = 0, noAddress = 1, notOpen = 2, notSent = 3, timedOut = 4 };
    struct Reply { int sequence = 0, roundTrip = 0, dataBytes = 0, timeToLive = 0; };

    explicit NetProbe (bool pings);             // else it asks for names
    ~NetProbe();
    NetProbe (const NetProbe&) = delete;

    std::function<bool()> isWanted = [] { return true; };      // false: what waits gives up

    bool isOpen() const                         { return socket >= 0; }
    void startHost()                            { sequence = 0; }

    int ping (const std::string& address, Reply&, int timeoutMs);
    int queryDns (const std::string& server, const std::string& domain, std::vector<std::string>& addresses,
                  std::vector<std::string>& names, int timeoutMs, int& elapsed);

    // What goes over the wire
    struct DnsAnswer { std::vector<std::string> addresses, names; };
    static std::string echoRequest (std::uint16_t id, std::uint16_t sequence, std::uint32_t clock);
    static std::string dnsQuery (std::uint16_t id, const std::string& domain);              // empty: no name that can be asked for
    static std::optional<DnsAnswer> readDnsAnswer (std::string_view, std::uint16_t id);     // none: not the answer, or damaged

private:
    bool connectTo (const std::string& address, int port) const;

    int socket = -1;
    bool isRaw = false;                         // then the system gives the IP header too, and keeps our number
    const std::uint16_t probeId;
    std::uint16_t sequence = 0;
};
