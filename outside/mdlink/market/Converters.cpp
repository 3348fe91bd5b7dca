// From what the layer delivers to the records that callers keep, and prices around ex-right days.

#include "mdlink/kline.h"
#include "mdlink/market/Bars.h"
#include "mdlink/market/BuiltInMarket.h"

namespace mdlink::helper {

v1::Dyna       to_dyna (const veltra::FullQuote& q)                  { return q.dyna; }
v1::FiveOrder  to_fiveorder (const veltra::FullQuote& q)             { return q.five; }
int            to_status (const veltra::FullQuote& q)                { return q.status; }
bool           is_time2clear (const veltra::FullQuote& q)            { return q.clear; }
v1::FundFlow   to_fundflow (const veltra::BaseFundFlow& f)           { return f.flow; }
v1::MinHead    to_minhead (const veltra::MinChart& c)                { return c.head; }
v1::MinHead    to_minhead (const veltra::FundFlowMinChart& c)        { return c.head; }
TickHead       to_tickhead (const veltra::Ticks& t)                  { return t.head; }
PriVolHead     to_pvhead (const veltra::PriceVolume& p)              { return p.head; }
la::Candlestick to_khead (const veltra::CandleStick& k)              { return k.head; }
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowMinChart& c)             { return c.minutes; }
std::vector<v1::FundFlow> to_fundflow (const veltra::FundFlowCandleStickResponse& r)  { return r.bars; }
std::vector<v1::HisQuote> to_min (const veltra::MinChart& c)                          { return c.minutes; }
std::vector<v1::HisQuote> to_minCallAuction (const veltra::MinChart& c)               { return c.auction; }
std::vector<v1::Tick>     to_tick (const veltra::Ticks& t)                            { return t.ticks; }
std::vector<v1::stPriVol> to_privol (const veltra::PriceVolume& p)                    { return p.levels; }
std::vector<v1::HisQuote> to_kline (const veltra::CandleStick& k)                     { return k.bars; }

double to_formaer_kline (const std::vector<v1::ExRight_t>& events, double price, std::int64_t time)
{
    for (const auto& event : events)
        if (event.time > time)
            price = (price - event.cash) / (1 + event.bonus);
    return price;
}

double to_latter_kline (const std::vector<v1::ExRight_t>& events, double price, std::int64_t time)
{
    for (auto event = events.rbegin(); event != events.rend(); ++event)
        if (event->time <= time)
            price = price * (1 + event->bonus) + event->cash;
    return price;
}

static std::vector<v1::HisQuote> adjusted (const veltra::CandleStick& k,
                                           double (*adjust) (const std::vector<v1::ExRight_t>&, double, std::int64_t))
{
    auto bars = k.bars;
    if (! k.exRights.empty())
        for (auto& bar : bars)
            for (double* p : { &bar.open, &bar.high, &bar.low, &bar.close })
                *p = adjust (k.exRights, *p, bar.time);
    return bars;
}

std::vector<v1::HisQuote> to_former_kline (const veltra::CandleStick& k)  { return adjusted (k, to_formaer_kline); }
std::vector<v1::HisQuote> to_latter_kline (const veltra::CandleStick& k)  { return adjusted (k, to_latter_kline); }

void get_exright_stock (const std::string& code, std::vector<v1::ExRight_t>& out)
{
    out = market::exRightsOf (market::BuiltInMarket::get().moment(), code);
}

}
