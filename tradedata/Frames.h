#pragma once

// Frames on the wire: 4 bytes message id and 4 bytes body length, both big-endian, then the body.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "qntd/records.h"

namespace qntd {

enum : std::uint32_t
{
    entrustOrderId = 0x01010100, cancelOrderId = 0x01020100, bankTransferId = 0x01030100,
    loginId = 0x03010100, logoutId = 0x03020100, changePassId = 0x03030100, heartbeatId = 0x04040100
};

constexpr std::size_t headSize = 8;

std::string messageIdName (std::uint32_t id);           // "Unknown" outside the protocol
bool isKnownId (std::uint32_t id);
bool mayGoOutAgain (std::uint32_t id);                  // false: orders, payments, and what a user waits for: login, sign-out

std::string makeFrame (std::uint32_t id, std::string_view body);

// Takes the stream apart. Memory grows with what has arrived, not with what a head promises.
class FrameReader
{
public:
    enum Result { more, whole, outOfStep };

    // Takes from `bytes` up to the end of one frame. whole: id, length and body are set, the body null for length 0.
    // outOfStep: `length` cannot be; nothing behind it can be trusted.
    Result read (std::string_view& bytes);

    std::uint32_t id = 0;
    std::int32_t length = 0;
    std::shared_ptr<MsgNode> body;

private:
    std::string pending;
    bool hasHead = false;
};

}
