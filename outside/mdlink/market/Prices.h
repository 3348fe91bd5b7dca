#pragma once

// How prices move: every day of every instrument follows one of 64 shapes, so price, extremes and volume of any moment
// are read without a loop. Pure numbers of a seed; immutable, any thread.

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

#include "mdlink/market/BigPages.h"

namespace mdlink::market {

constexpr int steps = 4800;              // of a day, 3 seconds each; 0 = opening match, 2400 = 11:30:00, 4800 = 15:00:00
constexpr int stepsPerMinute = 20;
constexpr int minutesPerDay = 240;       // minute 0 is the opening match
constexpr int shapeCount = 64;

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

// Per step: the way of the price, its extremes so far, shares of the day's volume; per minute what a bar needs of it.
struct Shape
{
    std::array<float, steps + 1> path, high, low, volume, buy;
    std::array<float, minutesPerDay + 1> minuteHigh, minuteLow, minuteFirst, minuteLast, minuteVolume;   // the last three: at its ends
    float end = 0;
    const Shape* companion = nullptr;                         // moves the leading line of an index

    void measure ();                                          // extremes and minutes, from path and volume
};

// What is the same on all days of an instrument, but for the float shares, which grow with bonus shares.
struct Traits
{
    std::uint64_t key = 0, industry = 0;
    double base = 0, range = 0, limit = 0, market = 0, sector = 0, own = 0, floatShares = 0;
    double logBase = 0;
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
};

class Prices
{
public:
    explicit Prices (std::uint64_t seed);

    std::uint64_t getSeed () const         { return seed; }
    std::uint64_t keyOf (const std::string&) const;
    const Shape& shape (int number) const  { return shapes[std::size_t (number)]; }

    // A share's day. day: number of the trading day since the first; ref: its reference price; waves: how the whole market and
    // the industry move on that day, -1 to 1.
    struct Waves { double market = 0, industry = 0; };
    Day makeDay (const Traits&, int day, std::int64_t ref, Waves) const;
    std::int64_t closeOf (const Traits&, int day, std::int64_t ref, Waves) const;    // of that day alone: quicker
    static std::vector<double> waves (std::uint64_t key, int days);
    std::vector<double> marketWaves (int days) const  { return waves (keyOf ("market"), days); }

private:
    void fill (Shape&, int number, const std::vector<double>& busyness) const;
    double logarithm (std::int64_t price) const
    {
        return price < std::int64_t (logarithms.size()) ? logarithms[std::size_t (price)] : std::log (double (price));
    }

    // What a day's close follows from.
    struct Move { double force, range, start; std::size_t shape; };
    Move moveOf (const Traits& t, int day, std::int64_t ref, Waves waves) const
    {
        const std::uint64_t n = 8ull * std::uint64_t (day);
        const double home = 0.25 * (t.logBase - logarithm (ref));                   // holds the price near its base
        const double z = std::clamp (t.market * waves.market + t.sector * waves.industry + t.own * w (t.key, n) + home, -1.0, 1.0);
        double r = t.range * (0.6 + 0.8 * u (t.key, n + 1));
        if (t.limit > 0 && u (t.key, n + 2) < 0.03)
            r = 2 * t.limit;                                                        // a day that may close at the limit
        const double range = double (ref) * r;
        return { z, r, double (ref) + 0.2 * range * w (t.key, n + 3), std::size_t ((z + 1) / 2 * (shapeCount - 1) + 0.5) };
    }

    std::uint64_t seed;
    std::array<double, shapeCount> ends {};                                         // of the shapes, side by side
    std::vector<double> logarithms;      // of low prices: millions are asked for at the start
    std::vector<Shape, BigPages<Shape>> shapes;
};

}
