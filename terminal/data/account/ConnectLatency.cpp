#include "data/account/ConnectLatency.h"

#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <memory>

#include "data/Background.h"

int measureConnectLatency (const std::string& host, int port, int timeoutMs)
{
    if (port <= 0 || port > 65535)
        return -1;
    addrinfo hints {}, *found = nullptr;
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_STREAM;
    if (getaddrinfo (host.c_str(), std::to_string (port).c_str(), &hints, &found) != 0)
        return -1;
    const std::unique_ptr<addrinfo, decltype (&freeaddrinfo)> address (found, freeaddrinfo);

    const int link = ::socket (AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (link < 0)
        return -1;
    const timeval limit { timeoutMs / 1000, timeoutMs % 1000 * 1000 };
    ::setsockopt (link, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);     // bounds connect too
    const auto start = std::chrono::steady_clock::now();
    const bool connected = ::connect (link, address->ai_addr, address->ai_addrlen) == 0;
    const auto elapsed = std::chrono::steady_clock::now() - start;
    ::close (link);
    return connected ? int (std::chrono::ceil<std::chrono::milliseconds> (elapsed).count()) : -1;       // 0 = not measured
}

void startLatencyProbe (const std::string& host, int port, std::function<void (int)> done)
{
    runInBackground ([host, port, done = std::move (done)]() -> std::function<void()>
    {
        return [done, milliseconds = measureConnectLatency (host, port, 3000)]
        {
            if (done)
                done (milliseconds);
        };
    });
}
