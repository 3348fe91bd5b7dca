#pragma once

// The one connection to the trade server. Any thread may call; everything on the wire, and every callback but a refusal,
// is done by one thread of its own. One request is on the wire at a time.
//
// A new line is taken
// - when `connect` names a server, and again after each attempt that fails;
// - soon after one that is cut, out of step or without an answer in time; later if it was young and had answered nothing or owed an
//   answer: the cut may be the server's answer, each time;
// - at once before a command, but for a cancel, when an answer has come that could be taken for its own if it comes again.

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>

#include "qntd/Frames.h"
#include "qntd/Log.h"
#include "qntd/qntd.h"

namespace qntd {

// What the answer to a command says of itself.
struct AnswerName
{
    bool isReadable = false;                    // and does not name another request
    bool isNamed = false;                       // it repeats what only this command had
};
using NameAnswer = std::function<AnswerName (const std::shared_ptr<MsgNode>&)>;

class AsyncClient
{
public:
    AsyncClient();
    ~AsyncClient();                             // ends what is under way; not on its own thread

    void connect (const std::string& host, int port, ConnectReply);
    void close();
    void send (std::uint32_t id, std::string frame, Reply, NameAnswer = {});
    void changeSavedLogin (const std::function<std::string (std::string_view body)>&);
    void setReconnectCallback (Reply);
    void setTimes (const Times&);
    bool isConnected()                          { const std::lock_guard guard (lock); return connected; }
    bool isOwnThread() const                    { return std::this_thread::get_id() == thread.get_id(); }

private:
    using Clock = std::chrono::steady_clock;
    using tcp = boost::asio::ip::tcp;
    using Error = boost::system::error_code;

    static Clock::duration slept();             // by the computer, since its start: the clock stands still then

    struct Request
    {
        std::uint32_t id = 0;
        std::string frame;
        std::uint64_t number = 0;
        Reply callback;
        bool isSavedLogin = false;              // sent by the client itself after a cut line
        int timesWritten = 0;
        NameAnswer nameAnswer;                  // of commands: an answer that does not fit leaves the outcome unknown
        Clock::time_point asked = Clock::now();
        Clock::duration sleptBefore = slept();
    };

    struct Resolver;                            // how a look-up that outlives the client finds out
    using Endpoints = std::vector<tcp::endpoint>;

    std::uint64_t leaveServer();
    Times getTimes();

    // All below runs on the own thread.
    bool isLastWish (std::uint64_t);
    void scheduleAttempt (std::chrono::milliseconds delay);
    void attempt();
    void lookUp();
    void connectTo (const Endpoints&);
    void onConnect (const Error&);
    void attemptFailed (const std::string& reason);
    void beat();
    void pump();
    void expectAnswer (std::chrono::milliseconds);
    void watchAnswer();
    void write (const std::string& frame);
    void startWrite();
    void read();
    bool isAnswerId (std::uint32_t) const;
    void onFrame();
    void complete (indicator, std::shared_ptr<MsgNode>);
    void keepLogin (const Request&, const std::shared_ptr<MsgNode>&);
    void lineFailed (const std::string& reason);
    void dropLine (bool isRenewed = false);
    template <class... Values> void note (fmt::format_string<Values...>, Values&&...);
    void writeNotes();
    void problem (const std::string&, std::source_location = std::source_location::current());

    boost::asio::io_context io { 1 };
    tcp::socket socket { io };
    boost::asio::steady_timer requestTimer { io }, reconnectTimer { io }, heartbeatTimer { io }, logTimer { io };

    std::string host;
    int port = 0;
    ConnectReply connectCallback;
    bool ipv4 = true;
    std::uint64_t line = 0;                     // rises with each connection and attempt: handlers of an earlier one do nothing
    bool isUp = false, isWatching = false;
    bool answersCarryIds = false;               // so a frame with an id of no request is a notice
    std::size_t unasked = 0;                    // frames since the last request that nobody waited for
    std::set<std::uint32_t> nameless;           // ids of answers without a name: come again, one could be taken for that of a later command
    bool hasAnswered = false;                   // with one of them; that to the saved login, which begins each new line, is none
    Clock::time_point answerDue, lastAttempt;
    std::unique_ptr<Request> onWire;
    std::string outgoing, beingWritten;
    std::array<char, 1 << 16> received;
    FrameReader reader;
    std::vector<std::pair<spdlog::log_clock::time_point, std::string>> notes;

    std::mutex lock;                            // for what follows; never held while a callback runs
    bool connected = false;                     // also while a lost line is renewed, until an attempt fails
    int leaving = 0;                            // calls of connect and close that are not carried out yet
    std::uint64_t lastWish = 0;                 // number of the last one: an earlier one counts no more
    std::deque<std::unique_ptr<Request>> waiting;
    std::uint64_t nextNumber = 0, lastLogout = 0;
    std::uint64_t firstOfLine = 0;              // number of the first request asked for on this connection
    std::uint64_t refusedUntil = 0;             // number of the next login: what was asked before it is for an account no longer let in
    std::string savedLogin;                     // frame of the last login that the server accepted
    Reply reconnectCallback;
    Times times;

    std::shared_ptr<Resolver> resolver;
    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work { io.get_executor() };
    std::thread thread;
};

}
