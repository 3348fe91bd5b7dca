#pragma once

// How prices move: every day of every instrument follows one of 256 shapes, so price, extremes and volume of any moment
// are read without a loop. Pure numbers of a seed; immutable, any thread.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "mdlink/market/BigPages.h"

namespace mdlink::market {

constexpr int steps = 4800;              // of a day, 3 seconds each; 0 = opening match, 2400 = 11:30:00, 4800 = 15:00:00
constexpr int stepsPerMinute = 20;
constexpr int minutesPerDay = 240;       // minute 0 is the opening match
constexpr int closingAuction = 4740;     // 14:57: from here on the price rests until the last step
constexpr int shapeCount = 256;

constexpr int minuteOf (int step)        { return (step + stepsPerMinute - 1) / stepsPerMinute; }
constexpr int firstStepOf (int minute)   { return minute == 0 ? 0 : stepsPerMinute * (minute - 1) + 1; }

inline std::uint64_t mix (std::uint64_t x)
{
    x += 0x9E3779B97F4A7C15ull;
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9ull;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EBull;
    return x ^ (x >> 31);
}
inline double u (std::uint64_t key, std::uint64_t n)  { return double (mix (key + n) >> 11) * 0x1p-53; }   // 0 <= u < 1
inline double w (std::uint64_t key, std::uint64_t n)  { return 2 * u (key, n) - 1; }

// By the size of the orders: super large, large, middle, small.
using Sizes = std::array<double, 4>;

// Per step: the way of the price, its extremes so far, shares of the day's volume; per minute what a bar needs of it.
struct Shape
{
    std::array<float, steps + 1> path, high, low, volume, buy;
    std::array<float, minutesPerDay + 1> minuteHigh, minuteLow, minuteFirst, minuteLast, minuteVolume;   // the last three: at its ends
    std::array<std::array<float, 4>, minutesPerDay + 1> net {};   // money in less out up to the end of a minute, as a share of the day's
    Sizes traded {};                                          // the share of each size in the day's money
    std::array<float, minutesPerDay + 1> worth;               // of what was traded up to the end of a minute, see Day::yuanAt
    float end = 0;
    const Shape* companion = nullptr;                         // moves the leading line of an index

    void measure ();                                          // extremes and minutes, from path and volume
};

// What is the same on all days of an instrument, but for the float shares, which grow with bonus shares, the price it is drawn to,
// which falls with them, and the interest in it.
struct Traits
{
    std::uint64_t key = 0, industry = 0;
    double base = 0;                                          // price that it is drawn to, though hardly
    double home = 0;                                          // 1 / base, of the day
    double range = 0;                                         // usual width of a day
    double limit = 0;                                         // daily limit; 0 = it moves freely
    double market = 0, taste = 0, sector = 0, own = 0;        // what its days follow: the market, fashion, its industry, itself
    double floatShares = 0;
    double turnover = 1;                                      // how eagerly it is traded
    double interest = 0.3;                                    // how strongly it has moved lately: so eagerly it is traded now
    int firstDay = 0;
};

// How the whole market feels on a day.
struct Mood
{
    double direction = 0;                                     // mostly -1 to 1
    double fashion = 0;                                       // -1 to 1: old and cheap industries are in favour, or young and dear ones
    double size = 1;                                          // of all moves, and of what is traded
    double overnight = 0;                                     // what happened before the opening, -1 to 1
    std::array<std::uint64_t, 2> sides {};                    // by tide: which of each pair of mirrored shapes most old ones follow, and
                                                              // most young ones
};

// One day in whole price units. A suspended day has no range and no volume: its price is the reference all day.
struct Day
{
    std::int64_t ref = 0, limitUp = 0, limitDown = 0, lots = 0;   // ref = previous close, after an ex-right event the adjusted one
    double start = 0, range = 0;
    const Shape* shape = nullptr;
    double yuan = 0.01;                                           // that one price unit stands for in an amount
    double value = 0;                                             // of the free shares at the reference price, in yuan

    bool suspended () const                { return range == 0; }
    std::int64_t price (double path) const                        // the limits are above 0: cutting off rounds down
    {
        return std::clamp (std::int64_t (start + range * path + 0.5), limitDown, limitUp);
    }
    std::int64_t at (int step) const       { return price (shape->path[step]); }
    std::int64_t highAt (int step) const   { return price (shape->high[step]); }
    std::int64_t lowAt (int step) const    { return price (shape->low[step]); }
    std::int64_t lotsAt (int step) const   { return std::int64_t (double (lots) * shape->volume[step]); }
    bool rising (int step) const           { return step == 0 || shape->path[step] >= shape->path[step - 1]; }
    std::int64_t open () const             { return at (0); }
    std::int64_t close () const            { return price (shape->end); }
    double money () const                  { return 100 * double (lots) * start * yuan; }          // at the price it starts from, in yuan
    // What one price unit traded so far stood for: in an index or a sector dear shares and cheap ones have their own hours.
    double yuanAt (int step) const
    {
        const auto now = within (step);
        return yuan * (shape->worth[now.before] + now.part * (shape->worth[now.minute] - shape->worth[now.before]));
    }
    Sizes netAt (int step) const;                                 // money in less out so far, in yuan

    struct Within { std::size_t minute, before; float part; };    // how much of what is traded in the minute has come; before: the last one over
    Within within (int step) const;
};

class Prices
{
public:
    explicit Prices (std::uint64_t seed);

    std::uint64_t getSeed () const         { return seed; }
    std::uint64_t keyOf (const std::string&) const;
    const Shape& shape (int number) const  { return shapes[std::size_t (number)]; }

    std::vector<Mood> moods (int days) const;
    static std::vector<double> waves (std::uint64_t key, int days);                  // how an industry moves, -1 to 1

    // A share's day, which the traits remember. day: number of the trading day since the first; ref: its reference price; wave: of its industry.
    Day makeDay (Traits&, int day, std::int64_t ref, const Mood&, double wave) const;
    std::int64_t closeOf (Traits&, int day, std::int64_t ref, const Mood&, double wave) const;    // of that day alone: quicker

private:
    // What a day's close follows from. force: -1 to 1; range and start are shares of the reference price; strength: below 0 when it falls,
    // in usual widths of a day.
    struct Move { double force, range, start; std::size_t shape; double strength; };
    static Move moveOf (const Traits&, int day, std::int64_t ref, const Mood&, double wave);
    static void remember (Traits&, const Move&);
    static std::optional<Move> run (const Traits&, int day, std::uint64_t ofWeek, std::uint64_t thrown, double usualRange, double gap);

    void direct (Shape&, std::uint64_t key) const;
    void fill (Shape&, int number, const std::vector<double>& busyness) const;

    std::uint64_t seed;
    std::array<double, shapeCount> ends {};                                         // of the shapes, side by side
    std::vector<Shape, BigPages<Shape>> shapes;
};

}
