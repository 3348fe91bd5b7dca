/*
 * Turns an account into JSON text and back. The members templates list what each record holds;
 * Writer and Reader walk the same lists, one building a tree and the other filling values from it,
 * and toJson and fromJson carry that tree to and from text. Finished days go into a text of their
 * own through Past. readAccount has to come before readPast, which compares with today's orders in
 * the account. A text that cannot be read leaves the caller's account as it was.
 */
#include "mdlink/broker/AccountFile.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

#include <boost/property_tree/json_parser.hpp>

#include "sys/Nesting.h"

namespace mdlink::services::broker {
namespace {

using Tree = boost::property_tree::ptree;

// One list of members for each record serves both ways.
template <class F> void members (Order& o, F f)
{
    f ("number", o.number); f ("date", o.date); f ("time", o.time); f ("reference", o.reference); f ("code", o.code);
    f ("name", o.name); f ("priceType", o.priceType); f ("marketType", o.marketType); f ("mark", o.mark); f ("remark", o.remark);
    f ("withdrawTime", o.withdrawTime); f ("isSale", o.isSale); f ("isCancelEntry", o.isCancelEntry); f ("status", o.status);
    f ("price", o.price); f ("reservedPrice", o.reservedPrice); f ("amount", o.amount); f ("quantity", o.quantity);
    f ("matched", o.matched); f ("withdrawn", o.withdrawn); f ("matches", o.matches); f ("takenFrom", o.takenFrom);
    // Missing in an older book and then left at 0, which lets a market order go to any price.
    f.later ("protection", o.protection);
}

template <class F> void members (Match& m, F f)
{
    f ("number", m.number); f ("order", m.order); f ("reference", m.reference); f ("code", m.code); f ("name", m.name);
    f ("orderDate", m.orderDate); f ("date", m.date); f ("time", m.time); f ("isSale", m.isSale); f ("price", m.price);
    f ("quantity", m.quantity);
}

template <class F> void members (Transfer& t, F f)
{
    f ("number", t.number); f ("date", t.date); f ("time", t.time); f ("isToBank", t.isToBank); f ("amount", t.amount);
    f ("balance", t.balance);
}

template <class F> void members (Position& p, F f)
{
    f ("held", p.held); f ("boughtToday", p.boughtToday); f ("cost", p.cost);
}

template <class F> void members (Account& a, F f)
{
    f ("code", a.code); f ("salt", a.salt); f ("passwordHash", a.passwordHash); f ("day", a.day); f ("mayTradeStar", a.mayTradeStar);
    f ("cash", a.cash); f ("lastNumber", a.lastNumber); f ("positions", a.positions); f ("orders", a.orders);
    f ("matches", a.matches); f ("transfers", a.transfers); f.later ("latestDay", a.latestDay);
    // Writer passes over these two, since writePast writes them; Reader takes them where a book
    // still has them. accepted is not listed, so it is empty after reading.
    f.former ("pastOrders", a.pastOrders); f.former ("pastMatches", a.pastMatches);
}

struct Past { std::vector<Order>& orders; std::vector<Match>& matches; };
template <class F> void members (Past& p, F f)
{
    f ("pastOrders", p.orders); f ("pastMatches", p.matches);
}

struct Writer
{
    // Writer is handed on by value, and through this reference its copies still write into one
    // tree.
    Tree& to;
    template <class T> void operator() (const char* name, T& value)
    {
        to.add_child (name, tree (value));
    }
    template <class T> void later (const char* name, T& value)          { (*this) (name, value); }
    template <class T> void former (const char*, T&)                    {}
    template <class T> static Tree tree (T& value)
    {
        Tree result;
        // A type with a members overload becomes a branch of named entries, another one a plain
        // value; lists and maps go to the overloads below.
        if constexpr (requires { members (value, Writer { result }); }) members (value, Writer { result });
        else                                                            result.put_value (value);
        return result;
    }
    template <class T> static Tree tree (std::vector<T>& list)
    {
        Tree result;
        for (auto& item : list) result.push_back ({ "", tree (item) });
        return result;
    }
    template <class T> static Tree tree (std::map<std::string, T>& map)
    {
        Tree result;
        // push_back takes the key as it is, where add_child would split it at a dot into a path.
        for (auto& [key, item] : map) result.push_back ({ key, tree (item) });
        return result;
    }
};

struct Reader
{
    const Tree& from;
    // get_child throws when the name is missing, and fromJson turns that into false.
    template <class T> void operator() (const char* name, T& value)     { read (from.get_child (name), value); }
    template <class T> void later (const char* name, T& value)          // not yet in older books
    {
        if (from.count (name) > 0) (*this) (name, value);
    }
    template <class T> void former (const char* name, T& value)         { later (name, value); }       // only in older books
    template <class T> static void read (const Tree& tree, T& value)
    {
        if constexpr (requires { members (value, Reader { tree }); }) members (value, Reader { tree });
        else
        {
            require (tree.empty());
            value = tree.get_value<T>();
        }
    }
    template <class T> static void read (const Tree& tree, std::vector<T>& list)
    {
        // An empty list is written as "" and comes back with no text and no children, so it
        // passes; a plain value in place of a list has text and does not.
        require (tree.data().empty());
        for (const auto& [key, item] : tree)
        {
            require (key.empty());
            read (item, list.emplace_back());
        }
    }
    template <class T> static void read (const Tree& tree, std::map<std::string, T>& map)
    {
        require (tree.data().empty());
        for (const auto& [key, item] : tree)
        {
            require (! key.empty());
            read (item, map[key]);
        }
    }
    static void require (bool isSo)
    {
        if (! isSo) throw std::runtime_error ("a value of another kind");
    }
};

template <class T> std::string toJson (T& value)
{
    std::ostringstream text;
    boost::property_tree::write_json (text, Writer::tree (value));
    return text.str();
}

// On false the value may be half filled, so both callers read into something of their own first.
template <class T> bool fromJson (const std::string& json, T& value)
{
    // Asked before the parser runs, which goes one call deeper for each level of nesting.
    if (sys::isJsonTooDeep (json))
        return false;
    try
    {
        Tree tree;
        std::istringstream text (json);
        boost::property_tree::read_json (text, tree);
        Reader::read (tree, value);
        return true;
    }
    catch (const std::exception&)
    {
        return false;
    }
}

// Both lists hold each entry under its own number.
template <class Entry> void leaveOut (std::vector<Entry>& past, const std::vector<Entry>& today)
{
    std::set<std::string> numbers;
    for (const auto& entry : today) numbers.insert (entry.number);
    std::erase_if (past, [&] (const Entry& entry) { return numbers.contains (entry.number); });
}

}

// members takes its record by plain reference to serve both ways; Writer only reads through it, so
// the const_cast changes nothing.
std::string writeAccount (const Account& account)       { return toJson (const_cast<Account&> (account)); }

std::string writePast (const Account& account)
{
    auto& changeable = const_cast<Account&> (account);
    Past past { changeable.pastOrders, changeable.pastMatches };
    return toJson (past);
}

bool readAccount (const std::string& json, Account& account)
{
    Account next;
    if (! fromJson (json, next) || next.code != account.code)
        return false;
    // An open sale of more shares than are free for it could make fill divide by a held count of 0
    // or push it below 0.
    const auto oversold = [&] (const Order& order) { return order.isSale && order.open() > 0 && next.sellable (order.code) < 0; };
    if (std::any_of (next.orders.begin(), next.orders.end(), oversold))
        return false;
    // A book without past orders of its own keeps the past that the account already has.
    if (next.pastOrders.empty())
    {
        next.pastOrders.swap (account.pastOrders);
        next.pastMatches.swap (account.pastMatches);
    }
    account = std::move (next);
    return true;
}

// A program that was killed while a new day began has written the past already, but not yet the account.
bool readPast (const std::string& json, Account& account)
{
    std::vector<Order> orders;
    std::vector<Match> matches;
    Past past { orders, matches };
    if (! fromJson (json, past))
        return false;
    // In that case today's orders are in both texts, and the next startDay would add them to the
    // past a second time.
    leaveOut (orders, account.orders);
    leaveOut (matches, account.matches);
    account.pastOrders = std::move (orders);
    account.pastMatches = std::move (matches);
    return true;
}

}
