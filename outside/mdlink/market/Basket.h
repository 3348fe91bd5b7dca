#pragma once

// What the members of an index or a sector do together on one day: at every step the mean of their changes, weighted by the
// value of their shares. Members that follow the same shape move as one; only those that meet a limit are looked at alone.

#include <array>
#include <memory>
#include <vector>

#include "mdlink/market/Prices.h"

namespace mdlink::market {

// A day with a shape of its own: never copied.
struct WholeDay
{
    WholeDay () = default;
    WholeDay (const WholeDay&) = delete;

    Day day;
    Shape shape;
};

class Basket
{
public:
    void add (const Prices&, const Day&, double floatShares, double weight);     // of a free share
    void add (const Basket&);

    // ref and close: of the whole; range: the usual width of its day.
    std::shared_ptr<const WholeDay> make (const Prices&, std::int64_t ref, std::int64_t close, double range) const;

private:
    void direct (WholeDay&, const Prices&) const;
    void pay (WholeDay&, const Prices&) const;

    struct Limited { double weight = 0; Day day; };

    double value = 0, weights = 0, offset = 0;
    std::array<float, shapeCount> moves {}, lots {}, moneys {}, ranges {};      // the last: what is traded x the range, in yuan
    std::vector<Limited> limited;
};

}
