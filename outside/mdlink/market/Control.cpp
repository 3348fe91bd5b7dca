// The controls of "mdlink/market.h".

#include "mdlink/market.h"

#include "mdlink/instruments.h"
#include "mdlink/market/Bars.h"
#include "mdlink/market/BuiltInMarket.h"

namespace mdlink::market {

void setOptions (const Options& options)   { BuiltInMarket::unstarted().setOptions (options); }
std::int64_t now ()                        { return BuiltInMarket::get().now(); }
void setClock (std::int64_t time)          { BuiltInMarket::unstarted().setClock (time); }
void runClock ()                           { BuiltInMarket::get().runClock(); }

veltra::FullQuote quote (const std::string& code)
{
    const auto moment = BuiltInMarket::get().moment();
    const int index = moment.world->indexOf (code);
    return index < 0 ? veltra::FullQuote {} : Live (*moment.world, moment.phase, index).quote();
}

static la::Candlestick dayHead (const std::string& code)
{
    la::Candlestick head;
    head.code = code;
    return head;
}

std::vector<v1::HisQuote> dayBars (const std::string& code, int count)
{
    const auto moment = BuiltInMarket::get().moment();
    const auto head = dayHead (code);
    return helper::to_former_kline (toCandles (moment, head,
                                               barsOf (moment, head, { count, moment.phase.quoteTime (true) })));
}

std::vector<v1::FundFlow> dayFlows (const std::string& code, int count)
{
    const auto moment = BuiltInMarket::get().moment();
    const auto head = dayHead (code);
    return toFlows (moment, head, barsOf (moment, head, { count, moment.phase.quoteTime (true), 0, true })).bars;
}

double priceAt (const std::string& code, std::int64_t time, std::int64_t asOf)
{
    const auto moment = BuiltInMarket::get().moment();
    const int index = moment.world->indexOf (code), number = days::upTo (time);
    const auto day = index < 0 ? nullptr : moment.world->dayOf (index, number);
    const auto phase = days::phase (time);
    if (day == nullptr || day->suspended() || phase.day != number || phase.step < 0)
        return 0;
    auto events = exRightsOf (moment, code);
    std::erase_if (events, [&] (const auto& event) { return event.time > asOf; });
    return helper::to_formaer_kline (events, moment.world->at (index).price (day->at (phase.step)), days::midnight (number));
}

std::int64_t timeBelow (const std::string& code, double price, std::int64_t from, std::int64_t until)
{
    const auto moment = BuiltInMarket::get().moment();
    const int index = moment.world->indexOf (code), number = days::upTo (from), last = days::phase (until).step;
    const auto day = index < 0 ? nullptr : moment.world->dayOf (index, number);
    if (day != nullptr && ! day->suspended())
        for (int step = std::max (0, days::phase (from).step); step <= last; ++step)
            if (moment.world->at (index).price (day->at (step)) < price)
                return days::stepTime (number, step);
    return 0;
}

void hold (bool on)                            { BuiltInMarket::get().deliveries.hold (on); }
std::vector<Delivery> held ()                  { return BuiltInMarket::get().deliveries.held(); }
void release (std::uint64_t id, bool keep)
{
    BuiltInMarket::get().deliveries.letGo (id, keep, [] (Waiting& w) { w.call(); });
}
void fail (std::uint64_t id)
{
    BuiltInMarket::get().deliveries.letGo (id, false, [] (Waiting& w) { w.fail(); });
}
void drop (std::uint64_t id)                   { BuiltInMarket::get().deliveries.letGo (id, false, nullptr); }
void settle ()                                 { BuiltInMarket::get().deliveries.settle(); }
void refuse (const std::string& operation, const std::string& code, bool on)
{
    BuiltInMarket::get().refuse (operation, code, on);
}

template <class R> void answer (std::uint64_t id, const R& record, getter_indicator indicator)
{
    BuiltInMarket::get().deliveries.letGo (id, false,
            [record, indicator] (Waiting& w) { w.answer (typeid (R), &record, indicator); });
}

template void answer (std::uint64_t, const std::string&, getter_indicator);
template void answer (std::uint64_t, const veltra::FullQuote&, getter_indicator);
template void answer (std::uint64_t, const veltra::BaseFundFlow&, getter_indicator);
template void answer (std::uint64_t, const veltra::MinChart&, getter_indicator);
template void answer (std::uint64_t, const veltra::Ticks&, getter_indicator);
template void answer (std::uint64_t, const veltra::PriceVolume&, getter_indicator);
template void answer (std::uint64_t, const veltra::CandleStick&, getter_indicator);
template void answer (std::uint64_t, const veltra::FundFlowCandleStickResponse&, getter_indicator);
template void answer (std::uint64_t, const UnionBlockSort::ReturnT&, getter_indicator);
template void answer (std::uint64_t, const std::pair<std::string, v1::NewsAnswer>&, getter_indicator);

}
