#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

namespace test {

// On a free port of this machine, which it returns.
inline int listenOnLoopback (int socket)
{
    sockaddr_in address {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl (INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    ::bind (socket, reinterpret_cast<sockaddr*> (&address), size);
    ::listen (socket, 5);
    ::getsockname (socket, reinterpret_cast<sockaddr*> (&address), &size);
    return ntohs (address.sin_port);
}

}
