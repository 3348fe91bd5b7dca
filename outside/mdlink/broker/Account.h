#pragma once

// One trade account: its money, shares, orders and transfers, and the rules by which they change. Money in whole
// hundredths of a yuan. The owner locks.

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "mdlink/broker/Schema.h"
#include "mdlink/quotes.h"

namespace mdlink::services::broker {

using Money = std::int64_t;
using Fields = std::map<std::string, std::string>;      // of a request
std::string fieldOf (const Fields&, const std::string& name);       // empty: it has none

using Quotes = std::function<veltra::FullQuote (const std::string& code)>;
using ExRights = std::function<void (const std::string& code, std::vector<v1::ExRight_t>&)>;

std::string dayText (std::int64_t time);                // "20240105" and "09:31:05", China time
std::string clockText (std::int64_t time);

struct Order
{
    std::string number, date, time, reference, code, name, priceType, marketType, mark, remark, withdrawTime;
    bool isSale = false, isCancelEntry = false;
    char status = '2';
    Money price = 0, reservedPrice = 0, amount = 0;     // reserved: what an open purchase may cost at most
    Money protection = 0;                               // the price that a market order goes up or down to; 0: any
    std::int64_t quantity = 0, matched = 0, withdrawn = 0, matches = 0;
    std::string takenFrom;                              // the levels it was last tried against: each is taken once

    std::int64_t open() const   { return status == '2' || status == '7' ? quantity - matched : 0; }
};

struct Match
{
    std::string number, order, reference, code, name, orderDate, date, time;
    bool isSale = false;
    Money price = 0;
    std::int64_t quantity = 0;
};

struct Transfer
{
    std::string number, date, time;
    bool isToBank = false;
    Money amount = 0, balance = 0;
};

struct Position { std::int64_t held = 0, boughtToday = 0; Money cost = 0; };

struct Account
{
    std::string code, salt, passwordHash, day;
    std::string latestDay;                              // `day`, unless the clock was set back since
    std::string accepted;                               // the last head that was: hashing a password takes a while
    bool mayTradeStar = true;
    Money cash = 0;
    std::int64_t lastNumber = 100000;
    std::map<std::string, Position> positions;
    std::vector<Order> orders, pastOrders;              // today's; those before
    std::vector<Match> matches, pastMatches;
    std::vector<Transfer> transfers;

    void takeRights (const ExRights&, const std::string& newDay);       // before it starts: of all days since the last one
    void startDay (const std::string& newDay);          // nothing when it is that day already
    Answer place (const Fields&, const Quotes&, std::int64_t now);
    Answer cancel (const Fields&, std::int64_t now);
    Answer transfer (const Fields&, bool passwordFits, std::int64_t now);
    void cancelMarked (const std::string& mark, std::int64_t now);
    std::vector<Match> match (const Quotes&, std::int64_t now);         // one round; what was matched

    Money frozen() const;
    std::int64_t inOpenSales (const std::string& stock) const;
    std::int64_t sellable (const std::string& stock) const;
    std::string nextNumber()                            { return std::to_string (++lastNumber); }

    std::string shareholderOf (const std::string& stock) const;         // of the stock's exchange

private:
    void tryOrder (Order&, const veltra::FullQuote&, std::int64_t now, std::vector<Match>&);
    void fill (Order&, Money price, std::int64_t quantity, std::int64_t now, std::vector<Match>&);
    void withdraw (Order&, std::int64_t now);
};

std::string exchangeOf (const std::string& stock);      // "SSE", "SZSE"
bool isStar (const std::string& stock);
bool isChiNext (const std::string& stock);

}
