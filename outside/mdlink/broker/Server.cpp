/*
 * Accepts TCP connections, cuts their bytes into frames, has the books answer each request and
 * sends the answer back, altered if a fault was ordered. Connections, timers and calls into the
 * books belong to the one thread that runs io; public methods that need them post their work there
 * and wait. Faults and noted requests are shared under a mutex instead. A request passes from read
 * through takeFrames and takeRequest to reply, send and write. A connection counts as open while
 * it is in links, which handlers that come late check before they act.
 */
#include "mdlink/broker/Server.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <sstream>

#include <boost/asio/buffer.hpp>
#include <boost/asio/write.hpp>

#include "sys/Log.h"

namespace mdlink::services::broker {
namespace {

using boost::asio::ip::tcp;
using Error = boost::system::error_code;

constexpr std::uint32_t heartbeat = 0x04040100, firstOrderGroup = 0x01;
// longestRequest limits the body alone, without the eight bytes of the header.
constexpr std::size_t headSize = 8, longestRequest = 1 << 16, requestsKept = 5000;
// mostUnread is 64 MiB for each connection.
constexpr std::size_t mostConnections = 64, mostUnread = 64 << 20;     // the terminal needs its files and its memory

// Highest byte first, so 00 00 01 02 gives 258. The cast to an unsigned byte keeps values from
// 0x80 up from spreading their sign over the word. The caller makes sure that four bytes are
// there.
std::uint32_t wordAt (const std::string& bytes, std::size_t at)
{
    std::uint32_t word = 0;
    for (std::size_t i = 0; i < 4; ++i) word = word << 8 | std::uint8_t (bytes[at + i]);
    return word;
}

std::string word (std::uint32_t value)
{
    return { char (value >> 24), char (value >> 16), char (value >> 8), char (value) };
}

// The length in the header counts the body only, so a frame without a body ends in four zero
// bytes.
std::string frame (std::uint32_t id, const std::string& body) { return word (id) + word (std::uint32_t (body.size())) + body; }

// Every user of the machine reaches this port; the system's table tells whose connection it is.
bool isOfThisUser (const tcp::socket& socket)
{
    const auto text = [] (const tcp::endpoint& end)
    {
        char written[16];
        const auto bytes = end.address().to_v4().to_bytes();
        std::snprintf (written, sizeof written, "%02X%02X%02X%02X:%04X", bytes[3], bytes[2], bytes[1], bytes[0], end.port());
        return std::string (written);
    };
    Error error;
    const auto there = socket.remote_endpoint (error), here = error ? there : socket.local_endpoint (error);
    if (error || ! there.address().is_v4()) return false;

    for (int attempt = 0; attempt < 5; ++attempt)           // a line can be passed over while others come and go
    {
        std::ifstream table ("/proc/net/tcp");
        std::string line, number, from, to, state, queues, timer, retries;
        // The first line holds the column titles.
        std::getline (table, line);
        while (std::getline (table, line))
        {
            std::istringstream entry (line);
            unsigned user = 0;
            // Both ends of a local connection have a line here. The one wanted starts from the
            // peer's address, since its user is the owner of the client's socket. A peer that is
            // not found in five readings is refused.
            if (entry >> number >> from >> to >> state >> queues >> timer >> retries >> user && from == text (there) && to == text (here))
                return user == getuid();
        }
    }
    return false;
}

}

// State of one client, used on the server's thread. The handlers hold it through a shared pointer,
// so its buffers outlive a close until the last handler has run.
struct Server::Connection
{
    explicit Connection (tcp::socket s) : socket (std::move (s)) {}

    tcp::socket socket;
    int number = 0;
    Session session;
    std::array<char, 16384> chunk;
    // incoming keeps the start of a frame until the rest arrives. outgoing collects what is to be
    // sent, while beingWritten belongs to the write under way and must not change until that ends.
    std::string incoming, outgoing, beingWritten;
    bool isEnding = false;                              // closed once everything has gone out
};

Server::Server (Books& b, const std::string& passwordKey, bool notes)
    : books (b), key (passwordKey.empty() ? "Pz5bUgQu1YdWg2PtFpOq6s==" : passwordKey), notesRequests (notes)
{
    // Comes before the thread: run returns when there is nothing to wait for, and the pending
    // clock is what keeps it going.
    keepTime();
    thread = std::thread ([this] { io.run(); });
}

Server::~Server()
{
    // The order matters. stop needs the thread to carry out its work, and after io.stop a posted
    // task would not run and the wait for it would not end.
    stop();
    io.stop();
    thread.join();
}

template <class F>
auto Server::onThread (F f)
{
    // The task can stay on the caller's stack because get waits until it has run. An exception in
    // f reaches the caller through the future. A call from the server's own thread would wait for
    // itself forever.
    std::packaged_task<decltype (f())()> task (std::move (f));
    auto result = task.get_future();
    boost::asio::post (io, [&task] { task(); });
    return result.get();
}

// Orders are tried every three seconds.
void Server::keepTime()
{
    // The timer fires once, so each round sets the next, three seconds after the matching is done.
    // A cancelled wait ends the chain.
    clock.expires_after (std::chrono::seconds (3));
    clock.async_wait ([this] (const boost::system::error_code& error)
    {
        if (error) return;
        books.match();
        keepTime();
    });
}

//==============================================================================
int Server::start (const std::string& address, int port)
{
    // Returns the port really in use, so port 0 lets the system choose one, and returns 0 on
    // failure. Each successful call adds another listener.
    return onThread ([&]
    {
        try
        {
            const tcp::endpoint endpoint (boost::asio::ip::make_address (address), std::uint16_t (port));
            acceptors.push_back (std::make_shared<tcp::acceptor> (io, endpoint, true));
            accept (acceptors.back());
            return int (acceptors.back()->local_endpoint().port());
        }
        catch (const std::exception&)                   // taken, or no such address
        {
            return 0;
        }
    });
}

void Server::stop()
{
    // Only listeners and connections go. The thread and the clock carry on, so start can be called
    // again.
    onThread ([this]
    {
        for (auto& acceptor : acceptors)
        {
            boost::system::error_code ignored;
            acceptor->close (ignored);
        }
        acceptors.clear();
        while (! links.empty()) close (*links.begin());
    });
}

void Server::dropAll()
{
    // Takes the first one again and again because close removes it from the set. The listeners
    // stay, so clients can connect anew.
    onThread ([this] { while (! links.empty()) close (*links.begin()); });
}

void Server::push (const std::string& bytes)
{
    onThread ([&] { for (const auto& link : links) send (link, bytes); });
}

void Server::answerLate()
{
    onThread ([this]
    {
        // The list is emptied first. A timer that has already fired is gone with its handler, so
        // its weak pointer gives nothing.
        for (const auto& answer : std::exchange (lateAnswers, {}))
            if (const auto timer = answer.lock()) timer->cancel();          // it answers now
    });
}

void Server::match()
{
    onThread ([this] { books.match(); });
}

void Server::accept (const Acceptor& acceptor)
{
    acceptor->async_accept ([this, acceptor] (const boost::system::error_code& error, tcp::socket socket)
    {
        // Closing the acceptor also brings this handler, which must then not accept again.
        if (! acceptor->is_open()) return;
        // The table is read last, only for a good socket and while there is room. A refused socket
        // closes when the handler lets go of it.
        if (! error && links.size() < mostConnections && isOfThisUser (socket))
        {
            boost::system::error_code ignored;
            // Small frames go out at once and are not held back to be joined with later ones.
            socket.set_option (tcp::no_delay (true), ignored);
            const auto link = std::make_shared<Connection> (std::move (socket));
            link->number = ++connections;
            links.insert (link);
            read (link);
        }
        accept (acceptor);
    });
}

void Server::close (const Link& link)
{
    // The link may be a reference into the set itself, as in stop, and erasing would destroy it.
    // The copy keeps the connection alive to the end of the method.
    const auto kept = link;
    links.erase (kept);
    boost::system::error_code ignored;
    kept->socket.shutdown (tcp::socket::shutdown_both, ignored);
    kept->socket.close (ignored);
}

//==============================================================================
void Server::read (const Link& link)
{
    link->socket.async_read_some (boost::asio::buffer (link->chunk), [this, link] (const Error& error, std::size_t size)
    {
        // The connection may have been closed while this read was waiting.
        if (! links.contains (link)) return;
        if (! error) link->incoming.append (link->chunk.data(), size);
        if (error || ! takeFrames (link)) close (link);
        else                              read (link);
    });
}

bool Server::takeFrames (const Link& link)
{
    // One read may bring several frames or part of one. With a length of 20, nothing is taken
    // until 28 bytes are there, and what is left over waits for the next read.
    auto& bytes = link->incoming;
    while (bytes.size() >= headSize && ! link->isEnding)
    {
        const auto id = wordAt (bytes, 0);
        const std::size_t length = wordAt (bytes, 4);
        // Checked before the body has arrived, so that an oversized request is not collected
        // first. Exactly 65536 bytes are still accepted.
        if (length > longestRequest)
        {
            sys::logError ("trade server: a request is too long");
            return false;
        }
        if (bytes.size() < headSize + length) break;
        const auto body = bytes.substr (headSize, length);
        bytes.erase (0, headSize + length);
        if (! takeRequest (link, id, body)) return false;
    }
    return true;
}

bool Server::takeRequest (const Link& link, std::uint32_t id, const std::string& body)
{
    // A heartbeat is noted but gets no answer and uses up no fault.
    if (id == heartbeat && body.empty())
    {
        note (link, id, {});
        return true;
    }
    const auto* message = findMessage (id);
    const auto fields = message != nullptr ? decodeRequest (*message, body) : std::nullopt;
    if (! fields)
    {
        sys::logError ("trade server: a request cannot be read");
        return false;
    }

    // Taken only after the request has been decoded, so unreadable requests leave the ordered
    // faults as they are.
    const auto fault = nextFault (id);
    const auto struck = [&] (auto... kinds) { return fault != nullptr && ((fault->kind == kinds) || ...); };
    Answer answer;
    // The two refusals, lost and dropBefore leave the books untouched. With the other kinds,
    // silence and dropAfter among them, the request is carried out even if the client hears
    // nothing of it.
    if (struck (Fault::refuse))
        answer = { fault->code, fault->text, {}, {} };
    else if (struck (Fault::brokerRefuse))
        answer.fields = { { "brokerErrorCode", fault->code }, { "brokerErrorMsg", fault->text } };
    else if (! struck (Fault::lost, Fault::dropBefore))
        answer = books.answer (id, *fields, link->session, key);

    note (link, id, *fields);                           // now that it is carried out: a test may look at the book
    if (struck (Fault::dropBefore, Fault::dropAfter)) return false;
    if (! struck (Fault::lost, Fault::silence))
    {
        const auto requestId = fields->find ("head.requestId");
        reply (link, *message, answer, requestId == fields->end() ? "" : requestId->second, fault.get());
    }
    // Requests whose id starts with 01 are matched right away and need not wait for the clock.
    // After a dropAfter the method has already returned, and the clock does it.
    if (id >> 24 == firstOrderGroup) books.match();
    return true;
}

void Server::reply (const Link& link, const Message& message, const Answer& answer, const std::string& requestId, const Fault* fault)
{
    auto body = encodeAnswer (message, answer, requestId);
    auto id = message.id;
    if (fault == nullptr)
    {
        send (link, frame (id, body));
        return;
    }

    // These two act before the frame is built, so the header still gives the true length of the
    // body.
    if (fault->kind == Fault::wrongId)    id = std::uint32_t (fault->value);
    if (fault->kind == Fault::brokenBody) body = fault->text;
    auto bytes = frame (id, body);
    switch (fault->kind)
    {
        case Fault::late:
        {
            const auto timer = std::make_shared<boost::asio::steady_timer> (io, std::chrono::milliseconds (fault->value));
            // The handler holds its own timer, which would otherwise end here and cancel the wait.
            // It ignores the error code, and that is how answerLate gets the answer sent early.
            timer->async_wait ([this, link, bytes, timer] (const boost::system::error_code&) { send (link, bytes); });
            lateAnswers.push_back (timer);
            return;
        }
        case Fault::cut:
            // Set before sending, so that the write handler closes the connection once the
            // shortened frame is out. No further requests are taken from it.
            link->isEnding = true;
            bytes.resize (std::min (bytes.size(), std::size_t (fault->value)));
            break;
        case Fault::wrongLength:
            // Bytes 4 to 7 are the length; the body keeps its real size.
            bytes.replace (4, 4, word (std::uint32_t (fault->value)));
            break;
        case Fault::foreignFrame:
            bytes = frame (std::uint32_t (fault->value), fault->text) + bytes;
            break;
        case Fault::pieces:
            // At least one byte at a time, since a size of 0 would never come to an end.
            sendInPieces (link, bytes, std::size_t (std::max<std::int64_t> (1, fault->value)));
            return;
        default:
            break;
    }
    send (link, bytes);
}

void Server::sendInPieces (const Link& link, std::string bytes, std::size_t size)
{
    // Twenty bytes with a size of 8 go out as 8, 8 and 4, five milliseconds apart.
    send (link, bytes.substr (0, size));
    if (bytes.size() <= size) return;
    const auto timer = std::make_shared<boost::asio::steady_timer> (io, std::chrono::milliseconds (5));
    timer->async_wait ([this, link, rest = bytes.substr (size), size, timer] (const boost::system::error_code&)
    {
        sendInPieces (link, rest, size);
    });
}

void Server::send (const Link& link, std::string bytes)
{
    if (! links.contains (link)) return;
    // Looks at what is already waiting, so one message may take the queue over the limit and the
    // next one closes the connection.
    if (link->outgoing.size() > mostUnread)             // asks, and never reads
    {
        close (link);
        return;
    }
    link->outgoing += bytes;
    // Only one write may run at a time. If one is under way, its handler picks up the new bytes.
    if (link->beingWritten.empty()) write (link);
}

void Server::write (const Link& link)
{
    // Leaves outgoing empty and ready for more while the write reads from the other string.
    link->beingWritten.swap (link->outgoing);
    const auto bytes = boost::asio::buffer (link->beingWritten);
    boost::asio::async_write (link->socket, bytes, [this, link] (const Error& error, std::size_t)
    {
        // Comes first, because send takes an empty beingWritten as the sign that no write is
        // running.
        link->beingWritten.clear();
        if (! links.contains (link)) return;
        if (error || (link->isEnding && link->outgoing.empty())) close (link);
        else if (! link->outgoing.empty())                      write (link);
    });
}

//==============================================================================
void Server::note (const Link& link, std::uint32_t id, std::map<std::string, std::string> fields)
{
    // Without notes getSeen stays empty and waitFor runs into its time limit.
    if (! notesRequests) return;
    {
        const std::lock_guard guard (lock);
        seen.push_back ({ id, std::move (fields), std::chrono::steady_clock::now(), link->number });
        // Only the newest 5000 requests are kept, but counts goes on over all of them.
        if (seen.size() > requestsKept) seen.pop_front();
        ++counts[id];
    }
    somethingCame.notify_all();
}

std::unique_ptr<Fault> Server::nextFault (std::uint32_t id)
{
    const std::lock_guard guard (lock);
    // The oldest fault that fits wins, and an id of 0 fits any request. One with times 2 serves
    // two requests and is then removed; with times 0 it stays until clearFaults.
    for (auto fault = faults.begin(); fault != faults.end(); ++fault)
        if (fault->id == 0 || fault->id == id)
        {
            // Copied before the erase, and the copy can be used without the lock.
            auto result = std::make_unique<Fault> (*fault);
            if (fault->times > 0 && --fault->times == 0) faults.erase (fault);
            return result;
        }
    return nullptr;
}

void Server::fault (const Fault& fault)
{
    const std::lock_guard guard (lock);
    faults.push_back (fault);
}

void Server::clearFaults()
{
    // A fault already handed out by nextFault still takes its course.
    const std::lock_guard guard (lock);
    faults.clear();
}

std::vector<Seen> Server::getSeen() const
{
    const std::lock_guard guard (lock);
    return { seen.begin(), seen.end() };
}

bool Server::waitFor (std::uint32_t id, int count, int milliseconds) const
{
    std::unique_lock guard (lock);
    // Counts from the creation of the server, so to wait for a second request of the same id, ask
    // for 2. Requests that came before the call count too, and it then returns at once. False
    // means that the time ran out.
    return somethingCame.wait_for (guard, std::chrono::milliseconds (milliseconds), [&]
    {
        const auto found = counts.find (id);
        return found != counts.end() && found->second >= count;
    });
}

}
