#pragma once

// The other end of one connection, byte by byte.

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>

#include "harness/Loopback.h"

namespace test {

constexpr std::uint32_t orderId = 0x01010100, cancelId = 0x01020100, transferId = 0x01030100, fundId = 0x02010100, positionId = 0x02020100,
                        loginId = 0x03010100, heartbeatId = 0x04040100;

inline std::string fromHex (const std::string& digits)
{
    std::string bytes;
    for (std::size_t i = 0; i + 1 < digits.size(); i += digits[i] == ' ' ? 1 : 2)
        if (digits[i] != ' ') bytes += char (std::stoi (digits.substr (i, 2), nullptr, 16));
    return bytes;
}

class Wire
{
public:
    Wire()
    {
        listener = ::socket (AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        port = test::listenOnLoopback (listener);
    }

    ~Wire()
    {
        drop();
        ::close (listener);
    }

    bool accept (int milliseconds = 10000)
    {
        drop();
        if (! isReadable (listener, milliseconds)) return false;
        connection = ::accept (listener, nullptr, nullptr);
        return connection >= 0;
    }

    void drop()
    {
        if (connection >= 0) ::close (connection);
        connection = -1;
    }

    void send (const std::string& bytes) { (void) ! ::send (connection, bytes.data(), bytes.size(), MSG_NOSIGNAL); }

    // The next whole frame, without the heartbeats between; "" when the line ends or nothing comes.
    std::string frame (bool withHeartbeats = false)
    {
        for (;;)
        {
            auto bytes = read (8);
            if (bytes.size() < 8) return {};
            bytes += read (std::size_t (std::uint8_t (bytes[6])) << 8 | std::uint8_t (bytes[7]));
            if (withHeartbeats || bytes[0] != 4) return bytes;
        }
    }

    int port = 0;

private:
    static bool isReadable (int descriptor, int milliseconds)
    {
        pollfd entry { descriptor, POLLIN, 0 };
        return ::poll (&entry, 1, milliseconds) > 0;
    }

    std::string read (std::size_t size)
    {
        std::string bytes;
        while (bytes.size() < size && isReadable (connection, 10000))
        {
            char part[4096];
            const auto got = ::recv (connection, part, std::min (size - bytes.size(), sizeof part), 0);
            if (got <= 0) break;
            bytes.append (part, std::size_t (got));
        }
        return bytes;
    }

    int listener = -1, connection = -1;
};

}
