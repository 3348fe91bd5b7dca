#include "mdlink/services/Evenings.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "mdlink/market/Workers.h"
#include "mdlink/services/Series.h"

namespace mdlink::services {

constexpr std::size_t mostTests = 300;                             // tests that are kept: 80 KB each for half a year

Evenings::Evenings (const std::vector<Past>& s, std::vector<int> d) : shares (s), days (std::move (d)) {}

std::size_t Evenings::words () const        { return (shares.size() + 63) / 64; }
int Evenings::before (int day) const        { return int (std::lower_bound (days.begin(), days.end(), day) - days.begin()) - 1; }

// Calls with every share and evening: (share, evening, series, its last bar, whether the series is a new one). 64 shares stay on one thread, since their bits
// stand in one word.
template <class Each> void Evenings::walk (const Each& each) const
{
    market::inParallel (int (words()), 1, [&] (int word)
    {
        for (auto n = std::size_t (word) * 64; n < std::min (shares.size(), std::size_t (word + 1) * 64); ++n)
        {
            const auto& past = shares[n];
            std::size_t evening = 0;
            for (std::size_t k = 0; k < past.stretches.size(); ++k)
            {
                const auto& s = past.stretches[k];
                const int end = k + 1 < past.stretches.size() ? past.starts[k + 1] : 1 << 30;
                int i = evening < days.size() ? s.last (days[evening]) : 0;
                bool isNew = true;
                for (; evening < days.size() && days[evening] < end; ++evening)
                {
                    while (i + 1 < s.count() && s.days[std::size_t (i) + 1] <= days[evening])
                        ++i;
                    if (i >= 0)
                        each (n, evening, s, i, std::exchange (isNew, false));
                }
            }
        }
    });
}

std::shared_ptr<const Evenings::Bits> Evenings::fitting (const std::string& name, const Test& test, bool lasts)
{
    const std::lock_guard guard (lock);
    if (const auto known = tests.find (name); known != tests.end())
        return known->second;
    if (tests.size() >= mostTests)
        tests.clear();
    const auto bits = std::make_shared<Bits> (days.size() * words());
    auto* words = bits->data();
    const auto mark = [&] (std::size_t n, std::size_t evening, bool fits) { words[place (n / 64, int (evening))] |= std::uint64_t (fits) << (n % 64); };
    std::vector<char> known (lasts ? shares.size() : 0);
    if (lasts)
        walk ([&] (std::size_t n, std::size_t evening, const Series& s, int i, bool isNew)
        {
            if (isNew)
                known[n] = test (s, i);
            mark (n, evening, known[n]);
        });
    else
        walk ([&] (std::size_t n, std::size_t evening, const Series& s, int i, bool) { mark (n, evening, test (s, i)); });
    return tests[name] = bits;
}

std::shared_ptr<const Evenings::Bits> Evenings::traded ()
{
    const std::lock_guard guard (lock);
    auto& known = tests["traded"];
    if (known == nullptr)
    {
        const auto bits = std::make_shared<Bits> (days.size() * words());
        walk ([&] (std::size_t n, std::size_t evening, const Series& s, int i, bool)
        {
            (*bits)[place (n / 64, int (evening))] |= std::uint64_t (s.days[std::size_t (i)] == days[evening]) << (n % 64);
        });
        known = bits;
    }
    return known;
}

std::shared_ptr<const Evenings::Values> Evenings::ranked (const std::string& name, Value value)
{
    const std::lock_guard guard (lock);
    auto& known = rankings[name];
    if (known == nullptr)
    {
        const auto values = std::make_shared<Values> (days.size() * shares.size(), std::nan (""));
        walk ([&] (std::size_t n, std::size_t evening, const Series& s, int i, bool) { (*values)[evening * shares.size() + n] = value (s, i); });
        known = values;
    }
    return known;
}

}
