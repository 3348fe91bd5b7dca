/*
 * Passes the calls of TradeBooks and TradeServer on to a broker::Books and a broker::Server, which
 * hold the accounts and do the serving. Both are made in the constructors and held by pointer, so
 * the public classes stay thin and only this code works with the broker types. A TradeServer is
 * built on the Books inside a TradeBooks, so the books have to exist before the server does.
 */
#include "mdlink/trade_server.h"

#include "mdlink/broker/Books.h"
#include "mdlink/broker/Server.h"

namespace mdlink::services {

TradeBooks::TradeBooks (const Market& market, const std::string& folder, Keeper* keeper)
    : books (std::make_unique<broker::Books> (market, folder, keeper)) {}
// Defaulted here because deleting the held Books needs its complete type, which Books.h brings in.
TradeBooks::~TradeBooks() = default;

void TradeBooks::set (const std::string& account, const std::string& password, double cash,
                      const std::map<std::string, std::int64_t>& positions)
{
    books->set (account, password, cash, positions);
}

void TradeBooks::addPast (const std::string& account, int orders) { books->addPast (account, orders); }

std::vector<TradeBooks::Marked> TradeBooks::ordersOf (const std::string& account, const std::string& plan) const
{
    std::vector<Marked> result;
    // Copies each pair of number and date into the public Marked, so callers don't depend on what
    // Books returns.
    for (const auto& [number, date] : books->marked (account, plan)) result.push_back ({ number, date });
    return result;
}

void TradeBooks::cancelOrdersOf (const std::string& account, const std::string& plan) { books->cancelMarked (account, plan); }

void TradeBooks::passOrders (const std::string& account, const std::string& plan, const std::string& to)  { books->passMark (account, plan, to); }

bool TradeBooks::fits (const std::string& account, const std::string& password) const          { return books->fits (account, password); }
void TradeBooks::setPassword (const std::string& account, const std::string& password)         { books->setPassword (account, password); }

// There is one listener at a time: a second call replaces the first, and an empty function leaves
// none.
void TradeBooks::onMatch (std::function<void (const std::string&, const std::string&)> listener) { books->onMatch = std::move (listener); }

//==============================================================================
TradeServer::TradeServer (const Market&, TradeBooks& books, const std::string& tradePasswordKey, bool notesRequests)
    : server (std::make_unique<broker::Server> (*books.books, tradePasswordKey, notesRequests))
{
}

// Defaulted here for the same reason as that of TradeBooks: broker::Server has to be complete.
TradeServer::~TradeServer() = default;
int TradeServer::start (const std::string& address, int port)   { return server->start (address, port); }
void TradeServer::stop()                                        { server->stop(); }
void TradeServer::fault (const Fault& fault)                    { server->fault (fault); }
void TradeServer::clearFaults()                                 { server->clearFaults(); }
void TradeServer::answerLate()                                  { server->answerLate(); }
void TradeServer::push (const std::string& frame)               { server->push (frame); }
void TradeServer::dropAll()                                     { server->dropAll(); }
void TradeServer::match()                                       { server->match(); }
std::vector<Seen> TradeServer::seen() const                     { return server->getSeen(); }

bool TradeServer::waitFor (std::uint32_t id, int count, int milliseconds) const
{
    return server->waitFor (id, count, milliseconds);
}

}
