#include "mdlink/market/Basket.h"

#include <numeric>

#include "mdlink/market/Live.h"

namespace mdlink::market {

void Basket::add (const Prices& prices, const Day& day, double floatShares, double weightOfShare)
{
    const double free = floatShares / 100, weight = free * weightOfShare;       // x price in hundredths = yuan
    value += free * double (day.ref);
    weights += weight * double (day.ref);
    if (day.suspended())
        return;
    const auto k = std::size_t (day.shape - &prices.shape (0));
    lots[k] += float (day.lots);
    moneys[k] += float (day.money());
    ranges[k] += float (100 * double (day.lots) * day.range * day.yuan);
    if (day.start + day.range * day.shape->high[steps] > double (day.limitUp) || day.start + day.range * day.shape->low[steps] < double (day.limitDown))
        limited.push_back ({ weight, day });
    else
    {
        offset += weight * (day.start - double (day.ref));
        moves[k] += float (weight * day.range);
    }
}

void Basket::add (const Basket& other)
{
    value += other.value;
    weights += other.weights;
    offset += other.offset;
    for (std::size_t k = 0; k < shapeCount; ++k)
    {
        moves[k] += other.moves[k];
        lots[k] += other.lots[k];
        moneys[k] += other.moneys[k];
        ranges[k] += other.ranges[k];
    }
    limited.insert (limited.end(), other.limited.begin(), other.limited.end());
}

// What goes in and out is the sum of what the members take.
void Basket::direct (WholeDay& whole, const Prices& prices) const
{
    double all = 0;
    for (float one : moneys)
        all += one;
    if (all == 0)
        return;
    auto& shape = whole.shape;
    for (std::size_t k = 0; k < shapeCount; ++k)
    {
        const auto& member = prices.shape (int (k));
        for (std::size_t size = 0; size < shape.traded.size(); ++size)
            shape.traded[size] += moneys[k] / all * member.traded[size];
        const float part = float (moneys[k] / whole.day.money());
        for (std::size_t m = 0; m < shape.net.size(); ++m)
            for (std::size_t size = 0; size < shape.traded.size(); ++size)
                shape.net[m][size] += part * member.net[m][size];
    }
}

// Its amount is the sum of the members', minute by minute.
void Basket::pay (WholeDay& whole, const Prices& prices) const
{
    std::array<float, minutesPerDay + 1> sums {};
    const auto add = [&sums] (const Shape& of, const auto& priceAt)
    {
        sums[0] += of.minuteVolume[0] * priceAt (0);
        for (std::size_t m = 1; m < sums.size(); ++m)
            sums[m] += (of.minuteVolume[m] - of.minuteVolume[m - 1]) * priceAt (m);
    };
    for (std::size_t k = 0; k < shapeCount; ++k)
        if (const auto& of = prices.shape (int (k)); lots[k] > 0)
            add (of, [&] (std::size_t m) { return moneys[k] + ranges[k] * 0.5f * (of.minuteFirst[m] + of.minuteLast[m]); });
    for (const auto& [weight, member] : limited)
    {
        const auto& of = *member.shape;
        const float traded = float (100 * double (member.lots) * member.yuan), start = float (member.start), range = float (member.range),
                    up = float (member.limitUp), down = float (member.limitDown);
        const auto excess = [=] (float path) { const float price = start + range * path; return std::min (up, std::max (down, price)) - price; };
        add (of, [&] (std::size_t m) { return traded * 0.5f * (excess (of.minuteFirst[m]) + excess (of.minuteLast[m])); });
    }

    const auto own = amountsOf (whole.day);
    auto& day = whole.day;
    day.yuan = own.back() > 0 ? std::accumulate (sums.begin(), sums.end(), 0.0) / own.back() : 0;
    double sum = 0;
    for (std::size_t m = 0; m < sums.size(); ++m)
    {
        sum += sums[m];
        whole.shape.worth[m] = own[m] > 0 && day.yuan > 0 ? float (sum / own[m] / day.yuan) : 1;
    }
}

std::shared_ptr<const WholeDay> Basket::make (const Prices& prices, std::int64_t ref, std::int64_t close, double range) const
{
    auto whole = std::make_shared<WholeDay>();
    auto& day = whole->day;
    auto& shape = whole->shape;
    day.value = value;
    day.ref = ref;
    day.start = double (ref);
    day.range = double (ref) * range;
    day.limitUp = std::int64_t (1) << 40;
    day.limitDown = 1;
    day.shape = &shape;

    const double scale = weights > 0 ? 1 / weights / range : 0;
    shape.path.fill (float (offset * scale));
    auto* path = shape.path.data();
    for (std::size_t k = 0; k < shapeCount; ++k)
        if (const float part = float (moves[k] * scale); part != 0)
        {
            const auto* of = prices.shape (int (k)).path.data();
            for (int s = 0; s <= steps; ++s)
                path[s] += part * of[s];
        }
    for (const auto& [weight, member] : limited)
    {
        const float part = float (weight * scale), reference = float (member.ref), start = float (member.start), width = float (member.range),
                    up = float (member.limitUp), down = float (member.limitDown);
        const auto* of = member.shape->path.data();
        for (int s = 0; s <= steps; ++s)
            path[s] += part * (std::min (up, std::max (down, start + width * of[s])) - reference);
    }

    // Whole price units of the members add up to less than one of the whole: its close is the exact one.
    const float rest = float ((double (close) / double (ref) - 1) / range) - path[steps];
    for (int s = 0; s <= steps; ++s)
        path[s] += rest * std::min (1.0f, float (s) / closingAuction);
    shape.end = path[steps];

    float total = 0;
    for (float part : lots)
        total += part;
    day.lots = std::int64_t (total);
    const auto volumeAt = [&] (int step)
    {
        float found = 0;
        for (std::size_t k = 0; k < shapeCount; ++k)
            found += lots[k] * prices.shape (int (k)).volume[std::size_t (step)];
        return total > 0 ? std::min (1.0f, found / total) : 0;
    };
    float before = shape.volume[0] = volumeAt (0);
    const auto& lively = prices.shape (int (std::uint64_t (ref) % shapeCount)).volume;
    for (int first = 0; first < steps; first += stepsPerMinute)     // within a minute partly evenly, partly as any share
    {
        const int last = first + stepsPerMinute;
        const float now = last == steps ? 1.0f : std::max (before, volumeAt (last)), from = lively[std::size_t (first)],
                    width = lively[std::size_t (last)] - from;
        for (int s = first + 1; s < last; ++s)
        {
            const float evenly = float (s - first) / stepsPerMinute, likeAShare = (lively[std::size_t (s)] - from) / width;
            shape.volume[std::size_t (s)] = first < closingAuction ? before + (now - before) * (0.7f * evenly + 0.3f * likeAShare) : before;
        }
        before = shape.volume[std::size_t (last)] = now;
    }
    shape.buy = shape.volume;
    for (std::size_t s = 1; s <= steps; ++s)
        shape.buy[s] = shape.buy[s - 1] + (shape.path[s] >= shape.path[s - 1] ? shape.volume[s] - shape.volume[s - 1] : 0);
    shape.measure();
    pay (*whole, prices);
    direct (*whole, prices);
    const double place = std::clamp (double (shape.end), -1.0, 1.0);
    shape.companion = prices.shape (int ((place + 1) / 2 * (shapeCount - 1) + 0.5)).companion;
    return whole;
}

}
