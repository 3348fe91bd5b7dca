// From what the layer delivers to the records that callers keep, and prices around ex-right days.

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "mdlink/kline.h"
#include "mdlink/market/Bars.h"
#include "mdlink/market/BuiltInMarket.h"

namespace mdlink::helper {

namespace {

// One number that no market knows freezes a chart, ends a division or spoils a sum: it comes out as 0, "nothing there".
constexpr double highestPrice = 1e7, largestSum = 1e15;
// Times are in seconds, so one in milliseconds such as 1700000000000 lies beyond this limit and
// comes out as 0.
constexpr std::int64_t lastSecond = 4102444800;                                 // of the year 2099

// Each number is compared as a double and replaced in place, whatever its own type. The limit
// itself still passes and the sign does not count: with 1e7 as the limit, 1e7 and -3.5 stay and
// 1.2e7 becomes 0. Turned round to "> most ? N() : numbers", the test would let NaN through.
template <class... N> void bound (double most, N&... numbers)
{
    ((numbers = std::abs (double (numbers)) <= most ? numbers : N()), ...);     // neither is NaN
}

void bound (v1::Dyna& q)
{
    bound (double (lastSecond), q.time);
    bound (highestPrice, q.lastPrice, q.preClose, q.openPrice, q.highPrice, q.lowPrice, q.averagePrice, q.limitUpPrice, q.limitDownPrice);
    bound (largestSum, q.volume, q.amount, q.tradeCount, q.volumePerTrade, q.lastVolume, q.innerVolume, q.outerVolume, q.mainNet,
           q.afterHoursVolume, q.afterHoursAmount);
}

void bound (v1::FiveOrder& q)
{
    bound (double (lastSecond), q.time);
    bound (highestPrice, q.preClose, q.limitUpPrice, q.limitDownPrice);
    for (int i = 0; i < 5; ++i)
    {
        bound (highestPrice, q.buyPrices[i], q.sellPrices[i]);
        bound (largestSum, q.buyVolumes[i], q.sellVolumes[i]);
    }
    bound (largestSum, q.auctionBuyVolume, q.auctionSellVolume);
}

void bound (v1::HisQuote& q)
{
    bound (double (lastSecond), q.time);
    bound (highestPrice, q.price, q.open, q.high, q.low, q.close, q.average, q.leading, q.bullBear);
    bound (largestSum, q.volume, q.amount, q.afterHoursVolume, q.afterHoursAmount);
    // Comes after the prices are bounded, since a NaN would make the comparisons of minmax
    // meaningless. A low of 10.2 and a high of 10.4 with an open of 10.0 and a close of 10.5
    // become 10.0 and 10.5. With a list, minmax returns values and not references, so both fields
    // can be overwritten here.
    std::tie (q.low, q.high) = std::minmax ({ q.low, q.open, q.close, q.high });        // charts make room for these two
}

// The net amounts may be negative, and a large outflow is cut off at the same size as an inflow.
void bound (v1::FundFlow& f)
{
    bound (double (lastSecond), f.time);
    bound (largestSum, f.mainNet, f.mainNet3Day, f.mainNet5Day, f.mainNet10Day);
    for (auto* flow : { &f.superLarge, &f.large, &f.middle, &f.small })
        bound (largestSum, flow->in, flow->out, flow->buyTotal, flow->sellTotal);
}

void bound (v1::Tick& t)
{
    bound (double (lastSecond), t.time);
    bound (highestPrice, t.price);
    bound (largestSum, t.volume, t.tradeCount);
}

void bound (v1::stPriVol& level)
{
    bound (highestPrice, level.price);
    bound (largestSum, level.buyVolume, level.sellVolume, level.otherVolume);
}

void bound (v1::MinHead& head)      { bound (highestPrice, head.preClose); }
void bound (TickHead& head)         { bound (highestPrice, head.preClose); }
void bound (PriVolHead& head)       { bound (highestPrice, head.preClose); }

// Takes its argument by value, so the caller's record stays as it was and a temporary is moved,
// not copied. A container has its elements bounded one by one, anything else is bounded as a
// whole. The overload of bound for a new type in v1 must stand above this template, because
// argument lookup searches v1 and not this namespace.
template <class Record> Record bounded (Record record)
{
    if constexpr (requires { record.begin(); })
        for (auto& one : record)
            bound (one);
    else
        bound (record);
    return record;
}

}

v1::Dyna       to_dyna (const veltra::FullQuote& q)                  { return bounded (q.dyna); }
v1::FiveOrder  to_fiveorder (const veltra::FullQuote& q)             { return bounded (q.five); }
int            to_status (const veltra::FullQuote& q)                { return q.status; }
bool           is_time2clear (const veltra::FullQuote& q)            { return q.clear; }
v1::FundFlow   to_fundflow (const veltra::BaseFundFlow& f)           { return bounded (f.flow); }
v1::MinHead    to_minhead (const veltra::MinChart& c)                { return bounded (c.head); }
v1::MinHead    to_minhead (const veltra::FundFlowMinChart& c)        { return bounded (c.head); }
TickHead       to_tickhead (const veltra::Ticks& t)                  { return bounded (t.head); }
PriVolHead     to_pvhead (const veltra::PriceVolume& p)              { return bounded (p.head); }
la::Candlestick to_khead (const veltra::CandleStick& k)              { return k.head; }
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowMinChart& c)             { return bounded (c.minutes); }
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowCandleStickResponse& r)  { return bounded (r.bars); }
std::vector<v1::HisQuote> to_min (const veltra::MinChart& c)                          { return bounded (c.minutes); }
std::vector<v1::HisQuote> to_minCallAuction (const veltra::MinChart& c)               { return bounded (c.auction); }
std::vector<v1::Tick>     to_tick (const veltra::Ticks& t)                            { return bounded (t.ticks); }
std::vector<v1::stPriVol> to_privol (const veltra::PriceVolume& p)                    { return bounded (p.levels); }
std::vector<v1::HisQuote> to_kline (const veltra::CandleStick& k)                     { return bounded (k.bars); }

// Brings an old price down to the level of today by applying the events after its time, in the
// order of the list, oldest first. With cash 0.2 and bonus 0.2 a price of 12.2 becomes (12.2 -
// 0.2) / 1.2 = 10. A bar at the very time of an event already trades without the right and is left
// alone.
double to_formaer_kline (const std::vector<v1::ExRight_t>& events, double price, std::int64_t time)
{
    for (const auto& event : events)
        if (event.time > time)
            price = (price - event.cash) / (1 + event.bonus);
    bound (highestPrice, price);
    return price;
}

// The inverse: events up to and including the bar's time are undone, newest first. For a price of
// 10 after an event with cash 0.2 and bonus 0.2 and a newer one with cash 1 alone, this gives 11
// and then 13.4; the other order would give 13.2.
double to_latter_kline (const std::vector<v1::ExRight_t>& events, double price, std::int64_t time)
{
    for (auto event = events.rbegin(); event != events.rend(); ++event)
        if (event->time <= time)
            price = price * (1 + event->bonus) + event->cash;
    bound (highestPrice, price);
    return price;
}

// Works on a copy, so the delivered bars keep their raw prices. Only the four prices change, not
// the average or the volumes. Each bar is adjusted by its own time, and bounding afterwards also
// puts low and high in order again.
static std::vector<v1::HisQuote> adjusted (const veltra::CandleStick& k,
                                           double (*adjust) (const std::vector<v1::ExRight_t>&, double, std::int64_t))
{
    auto bars = k.bars;
    if (! k.exRights.empty())
        for (auto& bar : bars)
            for (double* p : { &bar.open, &bar.high, &bar.low, &bar.close })
                *p = adjust (k.exRights, *p, bar.time);
    return bounded (std::move (bars));
}

std::vector<v1::HisQuote> to_former_kline (const veltra::CandleStick& k)  { return adjusted (k, to_formaer_kline); }
std::vector<v1::HisQuote> to_latter_kline (const veltra::CandleStick& k)  { return adjusted (k, to_latter_kline); }

// Replaces what the caller had in the list, with the events known at the current moment.
void get_exright_stock (const std::string& code, std::vector<v1::ExRight_t>& out)
{
    out = market::exRightsOf (market::BuiltInMarket::get().moment(), code);
}

}
