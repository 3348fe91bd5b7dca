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
    inParallel (shapeCount, 4, [&] (int number) { shapes[std::size_t (number)] = makeShape (number, busyness); });
    for (std::size_t k = 0; k < shapes.size(); ++k)
        shapes[k].companion = &shapes[(k + 7) % shapes.size()];
}

std::uint64_t Prices::keyOf (const std::string& text) const
{
    auto hash = seed;
    for (unsigned char c : text)
        hash = mix (hash ^ c);
    return hash;
}

// Shape k ends at (2k - 63) / 63.
Shape Prices::makeShape (int k, const std::vector<double>& busyness) const
{
    Shape shape;
    for (auto* v : { &shape.path, &shape.volume, &shape.buy })
        v->resize (steps + 1);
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
    return shape;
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
        minuteHigh.push_back (*std::max_element (first, last));
        minuteLow.push_back (*std::min_element (first, last));
        minuteFirst.push_back (*first);
        minuteLast.push_back (*(last - 1));
        minuteVolume.push_back (volume[std::size_t (stepsPerMinute * m)]);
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

Day Prices::makeDay (const Traits& t, int day, std::int64_t ref, Waves waves, bool withVolume) const
{
    const std::uint64_t n = 8ull * std::uint64_t (day);
    const double home = 0.25 * (t.logBase - logarithm (ref));                       // holds the price near its base
    const double z = std::clamp (t.market * waves.market + t.sector * waves.industry + t.own * w (t.key, n) + home, -1.0, 1.0);
    double r = t.range * (0.6 + 0.8 * u (t.key, n + 1));
    if (t.limit > 0 && u (t.key, n + 2) < 0.03)
        r = 2 * t.limit;                                                            // a day that may close at the limit
    Day d;
    d.ref = ref;
    d.shape = &shapes[std::size_t ((z + 1) / 2 * (shapeCount - 1) + 0.5)];
    d.range = double (ref) * r;
    d.start = double (ref) + 0.2 * d.range * w (t.key, n + 3);
    d.limitUp   = t.limit > 0 ? std::int64_t (double (ref) * (1 + t.limit) + 0.5) : std::int64_t (1) << 40;
    d.limitDown = t.limit > 0 ? std::int64_t (double (ref) * (1 - t.limit) + 0.5) : 1;
    if (withVolume)
        d.lots = std::int64_t (t.floatShares / 100
                               * (0.002 + 0.004 * r / t.range + 0.015 * std::abs (z) * u (t.key, n + 4)));
    return d;
}

}
