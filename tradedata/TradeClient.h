#pragma once

// The library's one client: makes the protocol's messages of the caller's records and hands them to the connection.
// Made by the first call into the library, ended with the process.

#include "qntd/AsyncClient.h"
#include "qntd/Frames.h"

namespace qntd {

class TradeClient
{
public:
    static TradeClient& getInstance();
    ~TradeClient();

    template <class Message>
    void sendRequest (std::uint32_t id, const Message& message, Reply callback, NameAnswer nameAnswer = {})
    {
        client->send (id, makeFrame (id, message.SerializeAsString()), std::move (callback), std::move (nameAnswer));
    }

    std::unique_ptr<AsyncClient> client = std::make_unique<AsyncClient>();
};

}
