#include "mdlink/market/Prices.h"

#include <bit>
#include <numbers>
#include <numeric>

#include "mdlink/market/Workers.h"

namespace mdlink::market {

// Shapes stand in the order of their ends. At either end of the row are those of days that run to a limit, between them the others
// in groups of like ones, of which each day picks its own. Pairs mirror each other. Every eighth pair has the same tide: what moves the
// whole market for some minutes.
static constexpr int runs = 48, alike = 16, tides = 8;

Prices::Prices (std::uint64_t s) : seed (s), shapes (shapeCount)
{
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

// Where the price stood highest and lowest at the end of a minute, a share is traded however few of them change hands: the extremes
// of a day are among its ticks.
static constexpr std::int64_t leastLots = 1000;
static void showExtremes (const Shape& shape, std::vector<double>& weight)
{
    const double least = 1.2 * std::accumulate (weight.begin(), weight.end(), 0.0) / double (leastLots);
    std::size_t highest = 0, lowest = 0;
    for (std::size_t s = 0; s <= steps; ++s)
    {
        highest = shape.path[s] > shape.path[highest] ? s : highest;
        lowest = shape.path[s] < shape.path[lowest] ? s : lowest;
        if (s % stepsPerMinute == 0)
            for (auto extreme : { highest, lowest })
                weight[extreme] = std::max (weight[extreme], least);
    }
}

// The ends of all but the runs lie evenly between -0.875 and 0.875. All shapes together stand still, as pairs do.
void Prices::fill (Shape& shape, int k, const std::vector<double>& busyness) const
{
    const auto key = keyOf ("shape" + std::to_string (k / 2)), own = keyOf ("interest" + std::to_string (k)),
               tide = keyOf ("tide" + std::to_string (k / 2 % tides));
    std::vector<double> walk (steps + 1), weight (steps + 1);
    double interest = 0;
    for (int s = 1; s <= steps; ++s)
    {
        if (s % stepsPerMinute == 1)                                                // comes and goes, at other hours in each shape
            interest = 0.9 * interest + 0.6 * w (own, std::uint64_t (s));
        const bool rests = s > closingAuction && s < steps;
        const double move = 0.6 * w (key, std::uint64_t (2 * s)) + 0.32 * w (tide, std::uint64_t (minuteOf (s)));
        walk[s] = walk[s - 1] + (rests ? 0 : move * std::sqrt (busyness[std::size_t (s)] / 3));
        const double y = u (key, std::uint64_t (2 * s + 1)), moved = s > 40 ? std::abs (walk[s] - walk[s - 40]) / 4 : 1;
        weight[s] = rests ? 0 : busyness[std::size_t (s)] * std::exp (interest) * y * y * (0.4 + 0.6 * moved);    // much while prices move
    }
    weight[0] = 60;
    weight[steps] = 80;

    const int place = std::min (k, shapeCount - 1 - k);
    const double middle = (shapeCount - 1) / 2.0, wildness = k % 2 == 0 ? 0.0125 : -0.0125,
                 end = place < runs ? std::copysign (0.94, k - middle) : 0.875 * (k - middle) / (middle - runs);
    // A run begins mostly in the morning, each at a moment and at a speed of its own: few leaders of a day have the same curve.
    const double begin = 0.02 + 0.8 * std::pow (double (place * 7 % runs) / runs, 2), length = 0.02 + 0.08 * (place * 5 % runs) / runs;
    for (int s = 0; s <= steps; ++s)
    {
        const double x = std::min (1.0, double (s) / closingAuction), noise = wildness * (walk[s] - walk[steps] * x);
        if (place >= runs)
            shape.path[s] = float (noise + end * x);
        else
        {
            const double way = std::clamp ((x - begin) / length, 0.0, 1.0), pauses = 0.07 * std::sin (4 * std::numbers::pi * way);
            shape.path[s] = float ((0.4 - 0.2 * way) * noise + end * (0.9 * (way + pauses) + 0.1 * x));
            weight[s] *= way == 0 ? 1 : way < 1 ? 5 : 0.4;                          // at the limit hardly anybody sells
        }
    }
    showExtremes (shape, weight);

    const double sum = std::accumulate (weight.begin(), weight.end(), 0.0);
    double volumeSoFar = 0, buySoFar = 0;
    for (int s = 0; s <= steps; ++s)
    {
        volumeSoFar += weight[s] / sum;
        if (s == 0 || shape.path[s] >= shape.path[s - 1])
            buySoFar += weight[s] / sum;
        shape.volume[s] = s == steps ? 1.0f : float (volumeSoFar);
        shape.buy[s] = float (buySoFar);
    }
    shape.measure();
    shape.worth.fill (1);
    direct (shape, key);
}

// Money of large orders goes where the price goes, that of small ones the other way, and every shape shares it out differently.
void Prices::direct (Shape& shape, std::uint64_t key) const
{
    auto any = [key, n = 3ull * steps] () mutable { return w (key, ++n); };
    shape.traded = { 0.15 + 0.06 * any(), 0.25 + 0.06 * any(), 0.30 + 0.05 * any(), 0 };
    shape.traded[3] = 1 - shape.traded[0] - shape.traded[1] - shape.traded[2];
    const double ofLargest = 0.5 + 0.3 * any(), ofMiddle = 0.25 + 0.2 * any();
    std::array<double, 4> sum {};
    double before = 0;
    for (std::size_t m = 0; m <= minutesPerDay; ++m)
    {
        const double last = shape.minuteLast[m], force = std::clamp (0.5 * last + 10 * (last - shape.minuteFirst[m]), -1.0, 1.0);
        const double large = 0.12 * force * (shape.minuteVolume[m] - before), part = std::clamp (ofLargest + 0.2 * any(), 0.0, 1.0);
        before = shape.minuteVolume[m];
        sum[0] += large * part;
        sum[1] += large * (1 - part);
        sum[2] -= large * ofMiddle;
        sum[3] -= large * (1 - ofMiddle);
        std::copy (sum.begin(), sum.end(), shape.net[m].begin());
    }
}

Day::Within Day::within (int step) const
{
    step = std::max (0, step);
    const auto minute = std::size_t (minuteOf (step)), before = minute == 0 ? 0 : minute - 1;
    const float from = shape->minuteVolume[before], width = shape->minuteVolume[minute] - from;
    return { minute, before, width > 0 ? (shape->volume[std::size_t (step)] - from) / width : 1 };
}

Sizes Day::netAt (int step) const
{
    Sizes found {};
    if (step < 0 || suspended())
        return found;
    const auto [minute, before, part] = within (step);
    for (std::size_t size = 0; size < found.size(); ++size)
        found[size] = money() * double (shape->net[before][size] + part * (shape->net[minute][size] - shape->net[before][size]));
    return found;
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

// So many of the tides, as one bit each.
static std::uint64_t someTides (std::uint64_t thrown, int count)
{
    do
        thrown = mix (thrown);
    while (std::popcount (thrown % (1 << tides)) != count);
    return thrown % (1 << tides);
}

// Calm and wild times follow each other slowly, and prices grow slowly: the further they are ahead of that, the more they fall.
std::vector<Mood> Prices::moods (int days) const
{
    constexpr double growth = 0.005, pull = 0.01;                                   // of a day, in usual days
    const auto key = keyOf ("market");
    std::vector<Mood> found (std::size_t (std::max (0, days)));
    std::uint64_t sides = 0;
    double temper = 0, ahead = 0;
    for (auto n = key; auto& mood : found)
    {
        const double news = (w (n, 0) + w (n, 1) + w (n, 2)) / std::sqrt (3.0), surprise = 1 + 0.65 * w (n, 6);
        temper = 0.97 * temper + 0.42 * w (n, 3);
        mood.size = std::min (3.2, std::exp (0.6 * temper));
        mood.direction = news * surprise - pull * ahead;
        mood.fashion = w (n, 7);
        mood.overnight = w (n, 4);
        sides ^= someTides (n + 5, tides / 2);                                      // no day looks like the one before
        mood.sides = { sides, sides ^ someTides (~n, tides / 4) };
        ahead += (mood.direction + mood.overnight / 3) * mood.size - growth;
        n += 8;
    }
    return found;
}

static std::int64_t highest (const Traits& t, std::int64_t ref)  { return t.limit > 0 ? std::int64_t (double (ref) * (1 + t.limit) + 0.5) : std::int64_t (1) << 40; }
static std::int64_t lowest (const Traits& t, std::int64_t ref)   { return t.limit > 0 ? std::int64_t (double (ref) * (1 - t.limit) + 0.5) : 1; }

// One throw gives several numbers, 0 <= part < 1.
static double part (std::uint64_t thrown, int number)            { return double (thrown >> (16 * number) & 0xFFFF) * 0x1p-16; }

// Below 5 yuan a share moves less and less: none becomes worthless.
static double usualRange (const Traits& t, std::int64_t ref)     { return t.range * std::min (1.0, 0.002 * double (ref)); }

static constexpr double leastRange = 2;                                             // of a day, in price units: a cheap share moves, too

// In some weeks a share runs to its limit, now and then for several days, if that is not too far for it. On the first of these days
// it opens like any other share and can be had on the way; on the others it opens there, and nobody sells: who buys what has risen
// most, or opened highest, earns no more than others.
static constexpr double farLimit = 0.15;

std::optional<Prices::Move> Prices::run (const Traits& t, int day, std::uint64_t ofWeek, std::uint64_t thrown, double usualRange, double gap)
{
    const double often = 3 * usualRange;                                              // of all weeks: the wilder a share, the more of them
    const double spell = double (ofWeek & 0xFFFFFF) * 0x1p-24;
    const int place = (day & 7) - int (ofWeek >> 24 & 7), others = t.limit > farLimit ? 0 : std::countr_one (ofWeek >> 27 & ofWeek >> 37 & 0xFF);
    if (spell >= often || t.limit == 0 || place < 0 || place > others)
        return {};
    const bool up = spell < often / 2;
    const auto number = std::size_t (thrown >> 48) % runs, shape = up ? shapeCount - 1 - number : number;
    const double way = up ? 1 : -1;
    if (place > 0)
        return Move { 0, 1.5 * t.limit, 1 + 1.5 * t.limit * way, shape, 2 * way };
    const double range = std::min (t.limit, farLimit) * (others > 0 ? 1.4 : 0.35 + 1.15 * part (thrown, 1));
    return Move { way, range, 1 + gap, shape, 2 * way };
}

// Millions of days are asked for at the start: one throw for the day and one for its week.
Prices::Move Prices::moveOf (const Traits& t, int day, std::int64_t ref, const Mood& mood, double wave)
{
    const auto thrown = mix (t.key + 8ull * std::uint64_t (day)), ofWeek = mix (t.key + 8ull * std::uint64_t (day & ~7) + 2);
    const auto choice = thrown >> 48;
    const double away = 1 - double (ref) * t.home, usual = usualRange (t, ref);
    const double agitation = part (ofWeek, 3);
    const double size = mood.size * (0.55 + 0.9 * agitation * agitation) * (0.6 + 0.8 * part (thrown, 1));
    double range = usual * size, start = 1;
    if (range * double (ref) < leastRange)
        range = leastRange / double (ref);
    const double gap = 0.15 * (2 * part (thrown, 2) - 1) + 0.13 * mood.overnight;
    if (t.limit > 0)
        range = std::min ({ range, 1.5 * t.limit, 0.2 });
    if (const auto running = run (t, day, ofWeek, thrown, usual, range * gap))
        return *running;

    const double force = std::clamp (t.market * mood.direction + t.taste * mood.fashion + t.sector * wave + t.own * (2 * part (thrown, 0) - 1)
                                     + 0.01 * std::max (-0.5, away), -1.0, 1.0);
    if (t.limit == 0)
    {
        if (day == t.firstDay)                                                      // its first buyers look for its price
            start = 0.1 + 0.9 / (1 - away);
        range = std::min (2.5 * range, 0.28) * start;
    }
    const auto group = (std::size_t ((force + 1) / 2 * (shapeCount - 1 - 2 * runs) + 0.5) + runs) / alike;
    auto shape = group * alike + (choice >> 3) % alike;
    if (choice % 8 < 6)                                                             // most shares rise and fall together
        shape = (shape & ~std::size_t (1)) | (mood.sides[t.taste > 0] >> shape / 2 % tides & 1);
    return { force, range, start + range * gap, shape, size * force };
}

// A move is talked about for days, a rise more than a fall.
void Prices::remember (Traits& t, const Move& move)
{
    t.interest = 0.7 * t.interest + 0.3 * std::min (1.5, std::abs (move.strength) + 0.3 * move.strength);
}

Day Prices::makeDay (Traits& t, int day, std::int64_t ref, const Mood& mood, double wave) const
{
    const auto move = moveOf (t, day, ref, mood, wave);
    remember (t, move);
    Day d;
    d.ref = ref;
    d.shape = &shapes[move.shape];
    d.range = double (ref) * move.range;
    d.start = double (ref) * move.start;
    d.limitUp = highest (t, ref);
    d.limitDown = lowest (t, ref);
    const double chance = u (t.key, 8ull * std::uint64_t (day) + 4);
    double share = t.turnover * (0.0005 + 0.017 * t.interest * (1 + 2 * t.interest)) * (0.75 + 0.5 * chance);
    if (t.limit > 0 && std::abs (move.start - 1) > t.limit)                         // hardly anybody trades at a limit
        share /= 10;
    if (t.firstDay > 0)                                                             // while it is new, everybody trades it
        share += (0.3 + 0.3 * chance) * std::exp ((t.firstDay - day) / 10.0);
    d.lots = std::max (leastLots, std::int64_t (t.floatShares / 100 * std::min (0.8, share)));
    return d;
}

std::int64_t Prices::closeOf (Traits& t, int day, std::int64_t ref, const Mood& mood, double wave) const
{
    const auto move = moveOf (t, day, ref, mood, wave);
    remember (t, move);
    const auto price = std::int64_t (double (ref) * move.start + double (ref) * move.range * ends[move.shape] + 0.5);
    return std::clamp (price, lowest (t, ref), highest (t, ref));
}

}
