#pragma once

// The broker on the network: frames in, frames out, matching every three seconds, and the faults that a test orders.
// One thread of its own does all of it. It serves programs of the user who runs it, and a limited number of them.

#include <condition_variable>
#include <deque>
#include <future>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>

#include "mdlink/broker/Books.h"
#include "mdlink/trade_server.h"

namespace mdlink::services::broker {

class Server
{
public:
    Server (Books&, const std::string& passwordKey, bool notesRequests);
    ~Server();

    int start (const std::string& address, int port);
    void stop();
    void fault (const Fault&);
    void clearFaults();
    void answerLate();
    void push (const std::string& frame);
    void dropAll();
    void match();
    std::vector<Seen> getSeen() const;
    bool waitFor (std::uint32_t id, int count, int milliseconds) const;

private:
    using tcp = boost::asio::ip::tcp;
    struct Connection;
    using Link = std::shared_ptr<Connection>;

    template <class F> auto onThread (F);                           // runs it there and waits
    using Acceptor = std::shared_ptr<tcp::acceptor>;    // its handler may still come after stop
    void accept (const Acceptor&);
    void read (const Link&);
    bool takeFrames (const Link&);
    bool takeRequest (const Link&, std::uint32_t id, const std::string& body);       // false: to be closed
    void reply (const Link&, const Message&, const Answer&, const std::string& requestId, const Fault*);
    void send (const Link&, std::string bytes);
    void write (const Link&);
    void sendInPieces (const Link&, std::string bytes, std::size_t size);
    void close (const Link&);
    void keepTime();
    void note (const Link&, std::uint32_t id, std::map<std::string, std::string> fields);
    std::unique_ptr<Fault> nextFault (std::uint32_t id);

    Books& books;
    const std::string key;
    const bool notesRequests;
    boost::asio::io_context io { 1 };
    boost::asio::steady_timer clock { io };
    std::list<Acceptor> acceptors;
    std::set<Link> links;
    int connections = 0;

    mutable std::mutex lock;                                        // for what follows
    mutable std::condition_variable somethingCame;
    std::vector<Fault> faults;
    std::vector<std::weak_ptr<boost::asio::steady_timer>> lateAnswers;      // on the server's thread
    std::deque<Seen> seen;
    std::map<std::uint32_t, int> counts;

    std::thread thread;
};

}
