#include "mdlink/market/Prices.h"

#include "mdlink/market/Workers.h"

namespace mdlink::market {

Prices::Prices (std::uint64_t s) : seed (s), logarithms (1 << 14), shapes (shapeCount)
{
    for (std::size_t price = 1; price < logarithms.size(); ++price)
        logarithms[price] = std::log (double (price));
    std::vector<double> busyness;                                                  // much is traded at both ends of a day
    for (int s = 0; s <= steps; ++s)
    {
        const double x = double (s) / steps;
        busyness.push_back ((1 + 2 * std::exp (-12 * x) + std::exp (15 * (x - 1))) * 3);
    }
    inParallel (shapeCount, 4, [&] (int number) { fill (shapes[std::size_t (number)], number, busyness); });
    for (std::size_t k = 0; k < shapes.size(); ++k)
    {
        shapes[k].companion = &shapes[(k + 7) % shapes.size()];
        ends[k] = double (shapes[k].end);
    }
}

std::uint64_t Prices::keyOf (const std::string& text) const
{
    auto hash = seed;
    for (unsigned char c : text)
        hash = mix (hash ^ c);
    return hash;
}

// Shape k ends at (2k - 63) / 63.
void Prices::fill (Shape& shape, int k, const std::vector<double>& busyness) const
{
    const auto key = keyOf ("shape" + std::to_string (k));
    std::vector<double> walk (steps + 1), weight (steps + 1);
    double sum = 0;
    for (int s = 0; s <= steps; ++s)
    {
        const double y = u (key, std::uint64_t (2 * s + 1));
        if (s > 0)
            walk[s] = walk[s - 1] + w (key, std::uint64_t (2 * s));
        sum += weight[s] = s == 0 ? 60 : busyness[std::size_t (s)] * y * y;
    }
    double volumeSoFar = 0, buySoFar = 0;
    for (int s = 0; s <= steps; ++s)
    {
        const double x = double (s) / steps;
        shape.path[s] = float (0.0175 * (walk[s] - walk[steps] * x) + (2.0 * k - 63) / 63 * x);
        volumeSoFar += weight[s] / sum;
        if (s == 0 || shape.path[s] >= shape.path[s - 1])
            buySoFar += weight[s] / sum;
        shape.volume[s] = s == steps ? 1.0f : float (volumeSoFar);
        shape.buy[s] = float (buySoFar);
    }
    shape.measure();
}

void Shape::measure ()
{
    high = low = path;
    for (std::size_t s = 1; s <= steps; ++s)
    {
        high[s] = std::max (high[s - 1], path[s]);
        low[s]  = std::min (low[s - 1], path[s]);
    }
    end = path[steps];
    for (int m = 0; m <= minutesPerDay; ++m)
    {
        const auto first = path.begin() + firstStepOf (m), last = path.begin() + stepsPerMinute * m + 1;
        const auto minute = std::size_t (m);
        minuteHigh[minute] = *std::max_element (first, last);
        minuteLow[minute] = *std::min_element (first, last);
        minuteFirst[minute] = *first;
        minuteLast[minute] = *(last - 1);
        minuteVolume[minute] = volume[std::size_t (stepsPerMinute * m)];
    }
}

std::vector<double> Prices::waves (std::uint64_t key, int days)
{
    std::vector<double> found;
    found.reserve (std::size_t (days));
    for (int day = 0; day < days; ++day)
        found.push_back (w (key, std::uint64_t (day)));
    return found;
}

static std::int64_t highest (const Traits& t, std::int64_t ref)  { return t.limit > 0 ? std::int64_t (double (ref) * (1 + t.limit) + 0.5) : std::int64_t (1) << 40; }
static std::int64_t lowest (const Traits& t, std::int64_t ref)   { return t.limit > 0 ? std::int64_t (double (ref) * (1 - t.limit) + 0.5) : 1; }

Day Prices::makeDay (const Traits& t, int day, std::int64_t ref, Waves waves) const
{
    const auto move = moveOf (t, day, ref, waves);
    Day d;
    d.ref = ref;
    d.shape = &shapes[move.shape];
    d.range = double (ref) * move.range;
    d.start = move.start;
    d.limitUp = highest (t, ref);
    d.limitDown = lowest (t, ref);
    d.lots = std::int64_t (t.floatShares / 100
                           * (0.002 + 0.004 * move.range / t.range + 0.015 * std::abs (move.force) * u (t.key, 8ull * std::uint64_t (day) + 4)));
    return d;
}

std::int64_t Prices::closeOf (const Traits& t, int day, std::int64_t ref, Waves waves) const
{
    const auto move = moveOf (t, day, ref, waves);
    const auto price = std::int64_t (move.start + double (ref) * move.range * ends[move.shape] + 0.5);
    return std::clamp (price, lowest (t, ref), highest (t, ref));
}

}
