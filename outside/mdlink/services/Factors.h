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

// A condition document, read once and then asked of every stock and day.
class Conditions
{
public:
    using Groups = std::function<std::vector<std::string> (const std::string& name)>;      // codes of a group of the user

    static std::optional<Conditions> read (const std::string& document, const Groups&);    // none = unreadable

    bool hold (const Series&, int i) const;         // at the close of bar i; all of them
    bool needFlows () const                         { return flows; }
    std::int64_t day () const                       { return time; }                       // seconds; 0 = none named

private:
    using Test = std::function<bool (const Series&, int i)>;

    std::vector<Test> tests;
    bool flows = false;
    std::int64_t time = 0;
};

double rankValue (const std::string& sortField, const Series&, int i);                     // not a number = none
bool sellSignal (const std::string& abbr, const Series&, int i);

}
