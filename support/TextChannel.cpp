/*
 * Sends and receives records over a Unix stream socket without waiting, each as a fixed head
 * followed by its text. send adds to `outgoing`, and flush writes as much as the socket takes.
 * receive collects bytes in `incoming`, cuts whole records from it and leaves a partial one for
 * the next call. A broken connection or an impossible length closes the channel for good.
 */
#include "sys/TextChannel.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "sys/Log.h"

namespace sys {

// Before each text: id, window, length.
struct Head { std::int32_t id; std::uint32_t window, length; };
static constexpr std::size_t longestText = 64 << 20;
static constexpr std::size_t longestTurn = 4 << 20;     // one call of receive never keeps its thread longer

std::array<int, 2> TextChannel::open()
{
    std::array<int, 2> ends { -1, -1 };
    if (::socketpair (AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends.data()) != 0)
        return { -1, -1 };
    return ends;
}

TextChannel::TextChannel (int descriptor) : socket (descriptor), connected (descriptor >= 0)
{
    ::fcntl (socket, F_SETFL, ::fcntl (socket, F_GETFL) | O_NONBLOCK);
}

TextChannel::~TextChannel()
{
    if (socket >= 0)
        ::close (socket);
}

bool TextChannel::isOpen() const    { return connected; }
int TextChannel::descriptor() const { return socket; }

// Shut down but not closed: the number stays taken until the destructor, so whoever polls it
// cannot meet another file under it.
void TextChannel::end()
{
    connected = false;
    incoming.clear();
    outgoing.clear();
    ::shutdown (socket, SHUT_RDWR);
}

void TextChannel::send (const Record& record)
{
    if (! connected)
        return;
    if (record.text.size() > longestText)
    {
        logError ("text too long for the browser channel");
        return;
    }
    const Head head { record.id, record.window, static_cast<std::uint32_t> (record.text.size()) };
    // Raw bytes in the machine's own order, which is enough as both ends of a socketpair are on
    // one machine.
    outgoing.append (reinterpret_cast<const char*> (&head), sizeof head);
    outgoing += record.text;
    flush();
}

bool TextChannel::flush()
{
    std::size_t sent = 0;
    while (connected && sent < outgoing.size())
    {
        // Without MSG_NOSIGNAL a write after the other side has gone would raise SIGPIPE.
        const auto count = ::send (socket, outgoing.data() + sent, outgoing.size() - sent, MSG_NOSIGNAL);
        if (count > 0)
            sent += static_cast<std::size_t> (count);
        else if (errno == EAGAIN)
            break;
        else if (errno != EINTR)
            end();
    }
    // end() may have emptied the text; erasing from 0 is allowed even then.
    outgoing.erase (0, sent);
    return outgoing.empty();
}

std::vector<Record> TextChannel::receive()
{
    std::vector<Record> records;
    char block[65536];
    bool ended = false;
    // What goes beyond the limit stays in the socket and keeps the descriptor readable for the
    // next call.
    for (std::size_t total = 0; connected && ! ended && total < longestTurn;)
    {
        const auto count = ::recv (socket, block, sizeof block, 0);
        if (count > 0)
        {
            incoming.append (block, static_cast<std::size_t> (count));
            total += static_cast<std::size_t> (count);
        }
        else if (count < 0 && errno == EAGAIN)
            break;
        else
            ended = count == 0 || errno != EINTR;
    }

    std::size_t at = 0;
    Head head {};
    while (incoming.size() - at >= sizeof head)
    {
        // Copied, because a head can begin at any byte and need not be aligned.
        std::memcpy (&head, incoming.data() + at, sizeof head);
        if (head.length > longestText)
        {
            logError ("browser channel closed: impossible length");
            ended = true;
            break;
        }
        if (incoming.size() - at - sizeof head < head.length)
            break;
        records.push_back ({ head.id, head.window, incoming.substr (at + sizeof head, head.length) });
        at += sizeof head + head.length;
    }
    // Once after the loop, so the rest is not moved for every record.
    incoming.erase (0, at);
    // Last, since end() clears `incoming`; records that arrived whole before it are still
    // returned.
    if (ended)
        end();
    return records;
}

}
