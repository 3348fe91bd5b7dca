#pragma once

// The built-in trade server with its accounts, and the faults that a test can give it.

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "mdlink/services.h"

namespace mdlink::services {

class Keeper;
namespace broker { class Books; class Server; }

class TradeBooks {                            // the accounts: cash, positions, orders, matches, transfers
public:
    TradeBooks (const Market&, const std::string& folder, Keeper* = nullptr);       // empty folder = memory only; no keeper: its own
    ~TradeBooks ();
    void set (const std::string& account, const std::string& password, double cash,
              const std::map<std::string, std::int64_t>& positions);    // code, shares; without history; may be sold today
    void addPast (const std::string& account, int orders);              // filled, over the last 20 trading days

    // For the services. Orders carry the plan of the running trade that they belong to; three stand in the first state.
    struct Marked { std::string orderNo, orderDate; };                  // as the trade server sends them
    std::vector<Marked> ordersOf (const std::string& account, const std::string& plan) const;
    void cancelOrdersOf (const std::string& account, const std::string& plan);
    void passOrders (const std::string& account, const std::string& plan, const std::string& to);     // to another plan; "" = to none
    bool fits (const std::string& account, const std::string& password) const;      // false also for an unknown account
    void setPassword (const std::string& account, const std::string& password);     // the same one signs in to the services
    void onMatch (std::function<void (const std::string& account, const std::string& notice)>);   // before a server starts

private:
    friend class TradeServer;
    std::unique_ptr<broker::Books> books;
};

struct Fault {
    enum Kind {
        silence,            // carried out, never answered
        lost,               // neither carried out nor answered
        late,               // answered after `value` ms, or when `answerLate` says so; the server goes on reading
        cut,                // the first `value` bytes of the frame, then closed
        wrongLength,        // length field = `value`, body unchanged
        foreignFrame,       // a whole frame with id `value` and body `text` before the reply
        wrongId,            // the reply carries id `value`
        brokenBody,         // body = `text` (bytes that do not parse, or with invalid UTF-8)
        refuse,             // errorCode `code`, errorMsg `text`; not carried out
        brokerRefuse,       // errorCode "0", brokerErrorCode `code`, brokerErrorMsg `text`; not carried out
        dropBefore,         // closed when the request has come; not carried out
        dropAfter,          // carried out, closed without an answer
        pieces              // the frame in pieces of `value` bytes, 5 ms apart
    };
    Kind kind;
    std::uint32_t id = 0;                     // request it strikes; 0 = any but the heartbeat
    int times = 1;                            // -1 = until clearFaults
    std::int64_t value = 0;
    std::string code {}, text {};
};
struct Seen {
    std::uint32_t id;
    std::map<std::string, std::string> fields;    // "orderQty" → "100", "head.operatorCode" → "80010001"
    std::chrono::steady_clock::time_point at;
    int connection;                               // 1, 2, …
};

class TradeServer {
public:
    // notesRequests: for seen and waitFor, which only tests ask
    TradeServer (const Market&, TradeBooks&, const std::string& tradePasswordKey, bool notesRequests = true);
    ~TradeServer();                           // stops
    int start (const std::string& address, int port);   // once for each address; 0 = any free port; returns the port, 0 = failed
    void stop();                              // closes listener and connections; start may follow
    void fault (const Fault&);                // first fitting one strikes
    void clearFaults();
    void answerLate();                        // now, all that `late` holds back
    void push (const std::string& frame);     // raw bytes to every connection, unasked
    void dropAll();                           // closes the connections, keeps listening
    void match();                             // one round of matching now
    std::vector<Seen> seen() const;           // heartbeats included
    bool waitFor (std::uint32_t id, int count, int milliseconds) const;   // since the server was made

private:
    std::unique_ptr<broker::Server> server;
};
}
