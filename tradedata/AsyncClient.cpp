#include "qntd/AsyncClient.h"

#include <algorithm>
#include <ctime>
#include <limits>
#include <vector>

#include <boost/asio/connect.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/write.hpp>

#include "qntd/Log.h"

using namespace std::chrono_literals;

namespace qntd {
namespace {

constexpr std::size_t queueLimit = 1000;
constexpr std::size_t mostUnasked = 10;         // in the log: a server may send notices without end
constexpr int writesOfAQuery = 3;               // a query that always costs the line must not keep the rest from going out

double seconds (std::chrono::milliseconds time)  { return double (time.count()) / 1000.0; }

}

struct AsyncClient::Resolver
{
    std::mutex lock;
    AsyncClient* client;
};

AsyncClient::Clock::duration AsyncClient::slept()
{
    const auto sinceStart = [] (clockid_t which)
    {
        timespec time {};
        clock_gettime (which, &time);
        return std::chrono::seconds (time.tv_sec) + std::chrono::nanoseconds (time.tv_nsec);
    };
    return sinceStart (CLOCK_BOOTTIME) - sinceStart (CLOCK_MONOTONIC);
}

AsyncClient::AsyncClient()
    : resolver (new Resolver { {}, this }),
      thread ([this]
      {
          pthread_setname_np (pthread_self(), "qntd");
          io.run();
      })
{
}

AsyncClient::~AsyncClient()
{
    {
        const std::lock_guard guard (resolver->lock);
        resolver->client = nullptr;
    }
    io.stop();
    thread.join();
    writeNotes();
}

//==============================================================================
void AsyncClient::connect (const std::string& newHost, int newPort, ConnectReply callback)
{
    if (newHost.empty() || newPort <= 0 || newPort > 65535)
    {
        logError (fmt::format ("Failed to resolve. host:{}, port:{}", newHost, newPort));
        if (callback) callback (nullptr, Failed, true);
        return;
    }

    boost::asio::post (io, [this, mine = leaveServer(), newHost, newPort, callback = std::move (callback)]() mutable
    {
        if (! isLastWish (mine)) return;
        dropLine();
        host = newHost;
        port = newPort;
        connectCallback = std::move (callback);
        scheduleAttempt (getTimes().firstAttempt);
    });
}

void AsyncClient::close()
{
    boost::asio::post (io, [this, mine = leaveServer()]
    {
        if (! isLastWish (mine)) return;
        dropLine();
        connectCallback = nullptr;
        log().info ("disconnect");
    });
}

// From the call on nothing more goes to the server, though the own thread may just be connecting to it.
std::uint64_t AsyncClient::leaveServer()
{
    const std::lock_guard guard (lock);
    connected = false;
    ++leaving;
    return ++lastWish;
}

// What a callback asks for is carried out after what others ask meanwhile.
bool AsyncClient::isLastWish (std::uint64_t wish)
{
    const std::lock_guard guard (lock);
    --leaving;
    return wish == lastWish;
}

void AsyncClient::send (std::uint32_t id, std::string frame, Reply callback, NameAnswer nameAnswer)
{
    auto request = std::make_unique<Request> (Request { id, std::move (frame), 0, std::move (callback), false, 0, std::move (nameAnswer) });
    {
        const std::lock_guard guard (lock);
        request->number = nextNumber++;
        if (id == logoutId)                     // also when it cannot be sent: a signed-out account never signs itself in
        {
            lastLogout = request->number;
            savedLogin.clear();
        }
        if (id == loginId) refusedUntil = std::min (refusedUntil, request->number);
        if (connected && (request->nameAnswer || waiting.size() < queueLimit))
        {
            auto place = waiting.end();
            if (request->nameAnswer)            // a command: behind a slow broker's lists it would go out at a price of long ago
                while (place != waiting.begin() && mayGoOutAgain ((*std::prev (place))->id)) --place;
            waiting.insert (place, std::move (request));
        }
        else if (connected)
            logError ("send queue is full");
    }

    if (request == nullptr)
        boost::asio::post (io, [this] { pump(); });
    else if (request->callback)
        request->callback (nullptr, NotConnected);
}

void AsyncClient::setReconnectCallback (Reply callback)
{
    const std::lock_guard guard (lock);
    reconnectCallback = std::move (callback);
}

void AsyncClient::setTimes (const Times& newTimes)
{
    const std::lock_guard guard (lock);
    times = newTimes;
}

Times AsyncClient::getTimes()
{
    const std::lock_guard guard (lock);
    return times;
}

//==============================================================================
// A line of the log costs as much as sending a frame. What every request writes waits for a quiet moment, with its time.
template <class... Values>
void AsyncClient::note (fmt::format_string<Values...> text, Values&&... values)
{
    notes.push_back ({ spdlog::log_clock::now(), fmt::format (text, std::forward<Values> (values)...) });
    if (notes.size() > 1) return;
    logTimer.expires_after (std::chrono::milliseconds (100));
    logTimer.async_wait ([this] (const Error&) { writeNotes(); });
}

void AsyncClient::writeNotes()
{
    for (const auto& [time, text] : std::exchange (notes, {}))
        log().log (time, {}, spdlog::level::info, text);
}

void AsyncClient::problem (const std::string& text, std::source_location where)
{
    writeNotes();
    logError (text, where);
}

//==============================================================================
void AsyncClient::scheduleAttempt (std::chrono::milliseconds delay)
{
    log().info ("Will attempt reconnect in : {} seconds.", seconds (delay));
    reconnectTimer.expires_after (delay);
    reconnectTimer.async_wait ([this, mine = line] (const Error& error)
    {
        if (! error && mine == line) attempt();
    });
}

void AsyncClient::attempt()
{
    log().info ("Reconnecting now");
    lastAttempt = Clock::now();

    // A site that swallows everything would hold the attempt for minutes.
    reconnectTimer.expires_after (getTimes().reply);
    reconnectTimer.async_wait ([this, mine = line] (const Error& error)
    {
        if (! error && mine == line) attemptFailed ("no answer");
    });

    Error error;
    const auto address = boost::asio::ip::make_address (host, error);
    if (error)
        lookUp();
    else
        connectTo ({ tcp::endpoint (address, std::uint16_t (port)) });
}

// Names are looked up by a thread that nobody waits for: the system gives no way to stop it.
void AsyncClient::lookUp()
{
    std::thread ([owner = resolver, mine = line, name = host, service = std::to_string (port)]
    {
        Endpoints found;
        try
        {
            boost::asio::io_context own;
            for (const auto& entry : tcp::resolver (own).resolve (name, service))
                found.push_back (entry.endpoint());
        }
        catch (const std::exception&) {}

        const std::lock_guard guard (owner->lock);
        if (auto* client = owner->client)
            boost::asio::post (client->io, [client, mine, found]
            {
                if (mine == client->line) client->connectTo (found);
            });
    }).detach();
}

void AsyncClient::connectTo (const Endpoints& endpoints)
{
    if (endpoints.empty())
    {
        problem (fmt::format ("Failed to resolve. host:{}, port:{}", host, port));
        attemptFailed ("no address");
        return;
    }
    boost::asio::async_connect (socket, endpoints, [this, mine = line] (const Error& error, const tcp::endpoint&)
    {
        if (mine == line) onConnect (error);
    });
}

void AsyncClient::attemptFailed (const std::string& reason)
{
    problem (fmt::format ("Connect failed: {}", reason));
    dropLine();
    scheduleAttempt (getTimes().laterAttempts);
    if (connectCallback) connectCallback (nullptr, Failed, ipv4);
}

void AsyncClient::onConnect (const Error& error)
{
    Error ignored;
    const auto address = socket.remote_endpoint (ignored).address();
    if (error || ignored)
    {
        attemptFailed ((error ? error : ignored).message());
        return;
    }

    reconnectTimer.cancel();
    socket.set_option (tcp::no_delay (true), ignored);
    isUp = true;
    ipv4 = address.is_v4();
    log().info ("Connected to server!");
    log().info ((ipv4 ? "Connected to IPv4 server: " : "Connected to IPv6 server: ") + address.to_string());
    beat();
    read();

    auto told = std::exchange (connectCallback, nullptr);
    {
        const std::lock_guard guard (lock);
        connected = leaving == 0;
        firstOfLine = nextNumber;
        if (! savedLogin.empty())
        {
            told = nullptr;                     // the login's answer tells instead
            auto login = std::make_unique<Request> (Request { loginId, savedLogin, nextNumber++, reconnectCallback, true, 0, {} });
            waiting.push_front (std::move (login));
        }
    }
    if (told) told (nullptr, Ok, ipv4);
    pump();
}

void AsyncClient::beat()
{
    write (makeFrame (heartbeatId, {}));
    heartbeatTimer.expires_after (getTimes().heartbeat);
    heartbeatTimer.async_wait ([this, mine = line] (const Error& error)
    {
        if (! error && mine == line) beat();
    });
}

//==============================================================================
void AsyncClient::pump()
{
    if (! isUp) return;
    bool isOver = false;
    {
        const std::lock_guard guard (lock);
        if (! connected || waiting.empty()) return;
        if (onWire != nullptr)
        {
            const bool isHeldUp = mayGoOutAgain (onWire->id) && std::ranges::any_of (waiting, [] (auto& one) { return one->nameAnswer != nullptr; });
            if (isHeldUp) expectAnswer (times.command);
            return;
        }
        onWire = std::move (waiting.front());
        waiting.pop_front();
        const bool isOfLineBefore = onWire->number < firstOfLine, ages = isOfLineBefore && onWire->id != cancelOrderId;    // it has no price
        isOver = (onWire->number < lastLogout && (onWire->id == loginId || isOfLineBefore))
              || (onWire->number < refusedUntil && onWire->id != loginId)
              || (onWire->nameAnswer && slept() - onWire->sleptBefore + (ages ? Clock::now() - onWire->asked : 0ns) > times.reply);
    }
    if (isOver)                                 // signed out while the request waited for the line, or at a price of long ago
    {
        complete (onWire->timesWritten > 0 ? Failed : NotConnected, nullptr);
        pump();
        return;
    }
    const bool isInDoubt = std::ranges::any_of (nameless, [this] (std::uint32_t id) { return isAnswerId (id); });
    if (isInDoubt && onWire->nameAnswer && onWire->id != cancelOrderId)         // a cancel told wrongly shows in the orders
    {
        dropLine (true);
        scheduleAttempt (0ms);
        return;
    }

    ++onWire->timesWritten;
    unasked = 0;
    answerDue = Clock::time_point::max();
    write (onWire->frame);
    expectAnswer (getTimes().reply);

    note ("------------------------------------------");
    note ("send msg:<{}>. number:{}, size:{}", messageIdName (onWire->id), onWire->number, onWire->frame.size());
}

void AsyncClient::expectAnswer (std::chrono::milliseconds limit)
{
    answerDue = std::min (answerDue, Clock::now() + limit);
    if (! isWatching || answerDue < requestTimer.expiry()) watchAnswer();
}

// The timer runs on from one request to the next: setting it costs as much as a frame.
void AsyncClient::watchAnswer()
{
    isWatching = true;
    requestTimer.expires_at (answerDue);
    requestTimer.async_wait ([this, mine = line] (const Error& error)
    {
        if (error || mine != line) return;
        isWatching = false;
        if (onWire == nullptr) return;
        if (Clock::now() < answerDue)
        {
            watchAnswer();
            return;
        }
        problem ("Timeout occurred!");
        lineFailed ("no answer in time");
    });
}

void AsyncClient::write (const std::string& frame)
{
    outgoing += frame;
    if (beingWritten.empty()) startWrite();
}

void AsyncClient::startWrite()
{
    beingWritten.swap (outgoing);
    boost::asio::async_write (socket, boost::asio::buffer (beingWritten), [this, mine = line] (const Error& error, std::size_t size)
    {
        if (mine != line) return;
        if (error)
        {
            lineFailed (error.message());
            return;
        }
        note ("send ok. bytes_transferred: {}", size);
        beingWritten.clear();
        if (! outgoing.empty()) startWrite();
    });
}

void AsyncClient::read()
{
    socket.async_read_some (boost::asio::buffer (received), [this, mine = line] (const Error& error, std::size_t size)
    {
        if (mine != line) return;
        if (error)
        {
            lineFailed (error.message());
            return;
        }

        for (std::string_view bytes (received.data(), size); ! bytes.empty();)
        {
            const auto result = reader.read (bytes);
            if (result == FrameReader::outOfStep)
            {
                problem (fmt::format ("invalid data size is: {}", reader.length));
                lineFailed ("the stream is out of step");
            }
            if (result == FrameReader::whole) onFrame();
            if (mine != line) return;
        }
        read();
    });
}

// Whether a frame with this id could be the answer to what is on the wire. Which ids the answers have differs from broker to broker.
bool AsyncClient::isAnswerId (std::uint32_t id) const
{
    return id == onWire->id || ! (isKnownId (id) || answersCarryIds);
}

void AsyncClient::onFrame()
{
    const auto id = reader.id;
    const auto length = reader.length;
    const bool carriesId = onWire != nullptr && id == onWire->id;
    answersCarryIds = answersCarryIds || carriesId;

    bool isAnswer = onWire != nullptr && isAnswerId (id), isNamed = false;
    if (isAnswer && onWire->nameAnswer)
    {
        const auto name = reader.body != nullptr ? onWire->nameAnswer (reader.body) : AnswerName();
        isAnswer = name.isReadable;             // else it is that of another, sent twice: the own one follows
        isNamed = carriesId && name.isNamed;
    }
    if (! isAnswer && ++unasked > mostUnasked) return;

    note ("recv head. <{}> id: {}, msg body size: {}", messageIdName (id), id, length);
    if (! isAnswer)
    {
        problem ("nobody waits for this frame");
        return;
    }
    if (length == 0) problem ("invalid data size is: 0");
    if (! isNamed && ! onWire->isSavedLogin)
    {
        nameless.insert (id);
        hasAnswered = true;
    }
    complete (length == 0 ? Failed : Ok, std::move (reader.body));
    pump();
}

void AsyncClient::complete (indicator result, std::shared_ptr<MsgNode> body)
{
    const auto request = std::move (onWire);
    if (request->id == loginId)
        keepLogin (*request, body);
    if (request->callback)
    {
        request->callback (std::move (body), result);
        note ("callback notify");
    }
}

void AsyncClient::keepLogin (const Request& request, const std::shared_ptr<MsgNode>& answer)
{
    if (answer == nullptr) return;
    const auto outcome = getErrorInfo (answer, Login);

    const std::lock_guard guard (lock);
    if (outcome.success && request.number >= lastLogout)
        savedLogin = request.frame;
    else if (! outcome.success && savedLogin == request.frame)
    {
        savedLogin.clear();
        if (request.isSavedLogin) refusedUntil = std::numeric_limits<std::uint64_t>::max();
    }
}

void AsyncClient::changeSavedLogin (const std::function<std::string (std::string_view)>& change)
{
    const std::lock_guard guard (lock);
    if (! savedLogin.empty()) savedLogin = makeFrame (loginId, change (std::string_view (savedLogin).substr (headSize)));
}

//==============================================================================
void AsyncClient::lineFailed (const std::string& reason)
{
    problem (fmt::format ("Exception code : {}", reason));
    const auto pauses = getTimes();
    const bool isYoung = Clock::now() - lastAttempt < pauses.laterAttempts;
    const bool wasInVain = isYoung && (! hasAnswered || onWire != nullptr);                         // no better than a failed attempt
    dropLine (onWire == nullptr || ! onWire->isSavedLogin);     // who cannot sign in again is not let wait
    scheduleAttempt (wasInVain ? pauses.laterAttempts : pauses.firstAttempt);
}

// What has not gone out waits for the next connection, and so do queries. Where none follows at once, the rest ends here: its sender
// learns whether it had gone out.
void AsyncClient::dropLine (bool isRenewed)
{
    writeNotes();
    ++line;
    isUp = isWatching = answersCarryIds = hasAnswered = false;
    nameless.clear();
    Error ignored;
    socket.close (ignored);
    requestTimer.cancel();
    reconnectTimer.cancel();
    heartbeatTimer.cancel();
    outgoing.clear();
    beingWritten.clear();
    reader = {};

    std::vector<std::pair<Reply, indicator>> ended;
    {
        const std::lock_guard guard (lock);
        connected = connected && isRenewed;
        const auto silent = onWire != nullptr && mayGoOutAgain (onWire->id) ? onWire->id : 0;
        if (onWire != nullptr && (onWire->timesWritten == 0 || (silent != 0 && onWire->timesWritten < writesOfAQuery)))
            waiting.push_front (std::move (onWire));
        else if (onWire != nullptr && ! onWire->isSavedLogin)
            ended.push_back ({ onWire->callback, Failed });
        onWire = nullptr;

        std::erase_if (waiting, [&] (const std::unique_ptr<Request>& request)
        {
            if (request->isSavedLogin) return true;         // made anew with the next connection
            if (mayGoOutAgain (request->id) || isRenewed) return false;
            ended.push_back ({ request->callback, NotConnected });
            return true;
        });
        std::ranges::stable_partition (waiting, [silent] (const auto& request) { return request->id != silent; });    // the others have an answer
    }
    for (const auto& [callback, result] : ended)
        if (callback) callback (nullptr, result);
}

}
