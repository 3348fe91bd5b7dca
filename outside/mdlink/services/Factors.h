#pragma once

// The catalogues of stock selection and the tests behind them: what a stock can be chosen by, ranked by and sold by.

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "mdlink/services/Documents.h"
#include "mdlink/services/Series.h"

namespace mdlink::services {

json factorCatalogue ();
json buyPriorityCatalogue ();
json sellRuleCatalogue ();

bool usesLists (const std::string& conditions);     // of the user

// What a list of stocks holds, and what it held until some moments, the earliest first.
struct Members
{
    Members (std::vector<std::string> c = {}) : codes (std::move (c)) {}

    const std::vector<std::string>& after (int evening) const;     // when the next trading day's purchases are made

    std::vector<std::string> codes;
    std::vector<std::pair<std::int64_t, std::vector<std::string>>> former;
    int buying = 0;                                 // second of the day
};
inline void to_json (json& object, const Members& members)  { object = { members.codes, members.former, members.buying }; }

// A condition document, read once and then asked of every stock and day.
class Conditions
{
public:
    using Groups = std::function<Members (const std::string& name)>;                       // of a group of the user

    // None = it cannot be answered; then `why` is for the user.
    static std::optional<Conditions> read (const std::string& document, const Groups&, std::string* why = nullptr);

    bool mayHold (const Series&) const;             // what is the same on all days
    bool holdOn (const Series&, int i) const;       // the rest, at the close of bar i
    bool hold (const Series& s, int i) const        { return mayHold (s) && holdOn (s, i); }
    int lookBack () const                           { return reach; }                      // days that the tests go back, by the calendar
    int flowDays () const                           { return flow; }                       // of these, with money flow; 0 = without
    std::int64_t day () const                       { return time; }                       // seconds; 0 = none named

    using Test = std::function<bool (const Series&, int i)>;
    struct One { std::string name; Test test; bool lasts = false; };                       // name: the same for the same test
    const std::vector<One>& all () const            { return parts; }

private:
    std::vector<One> parts;
    int reach = 30, flow = 0;
    std::int64_t time = 0;
};

// What purchases are ordered by.
struct Ranking
{
    explicit Ranking (const std::string& sortField);

    std::string name;
    double (*value) (const Series&, int i) = nullptr;                                      // null = by code; not a number = last
};
bool sellSignal (const std::string& abbr, const Series&, int i);

}
