#include "qntd/Frames.h"

#include <algorithm>
#include <cstring>

namespace qntd {
namespace {

constexpr std::int32_t longestBody = 64 << 20;          // far above the longest history

const Message* find (std::uint32_t id)
{
    const auto found = std::find_if (std::begin (messages), std::end (messages), [id] (const Message& m) { return m.id == id; });
    return found == std::end (messages) ? nullptr : found;
}

std::uint32_t wordAt (const char* bytes)
{
    std::uint32_t word = 0;
    for (int i = 0; i < 4; ++i)
        word = word << 8 | std::uint8_t (bytes[i]);
    return word;
}

}

std::string messageIdName (std::uint32_t id)
{
    const auto* message = find (id);
    return message != nullptr ? message->name : "Unknown";
}

bool isKnownId (std::uint32_t id)
{
    return find (id) != nullptr;
}

bool mayGoOutAgain (std::uint32_t id)
{
    const auto* message = find (id);
    return message != nullptr && message->again;
}

std::string makeFrame (std::uint32_t id, std::string_view body)
{
    std::string frame;
    frame.reserve (headSize + body.size());
    for (const auto word : { id, std::uint32_t (body.size()) })
        for (int shift = 24; shift >= 0; shift -= 8)
            frame += char (word >> shift);
    return frame.append (body);
}

FrameReader::Result FrameReader::read (std::string_view& bytes)
{
    const auto fill = [&] (std::size_t size)
    {
        const auto part = std::min (size - pending.size(), bytes.size());
        pending.append (bytes.substr (0, part));
        bytes.remove_prefix (part);
        return pending.size() == size;
    };

    if (! hasHead)
    {
        if (! fill (headSize)) return more;
        id = wordAt (pending.data());
        length = std::int32_t (wordAt (pending.data() + 4));
        pending.clear();
        body.reset();
        if (length < 0 || length > longestBody) return outOfStep;
        hasHead = true;
    }

    if (! fill (std::size_t (length))) return more;
    if (length > 0)
    {
        body = std::make_shared<MsgNode> (length);
        std::memcpy (body->data.get(), pending.data(), pending.size());
    }
    pending.clear();
    hasHead = false;
    if (pending.capacity() > 1 << 20) pending.shrink_to_fit();
    return whole;
}

}
