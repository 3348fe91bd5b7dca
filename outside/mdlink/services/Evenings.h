#pragma once

// What many shares were like on each evening: who met a condition, and how they ranked. The strategies of a user have few
// conditions between them, so each is looked at once and kept for the day. Any thread.

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace mdlink::services {

struct Past;
struct Series;

class Evenings
{
public:
    using Bits = std::vector<std::uint64_t>;        // see place
    using Values = std::vector<double>;
    using Test = std::function<bool (const Series&, int i)>;
    using Value = double (*) (const Series&, int i);

    Evenings (const std::vector<Past>& shares, std::vector<int> days);

    int count () const                              { return int (days.size()); }
    int before (int day) const;                     // number of the last evening before that day; -1 = none
    std::size_t words () const;
    std::size_t place (std::size_t word, int evening) const  { return word * days.size() + std::size_t (evening); }     // of 64 shares

    // name: the same for the same test; lasts: it depends on the share alone
    std::shared_ptr<const Bits> fitting (const std::string& name, const Test&, bool lasts);
    std::shared_ptr<const Values> ranked (const std::string& name, Value);
    std::shared_ptr<const Bits> traded ();

private:
    template <class Each> void walk (const Each& each) const;

    const std::vector<Past>& shares;
    const std::vector<int> days;
    std::mutex lock;
    std::map<std::string, std::shared_ptr<const Bits>> tests;
    std::map<std::string, std::shared_ptr<const Values>> rankings;
};

}
