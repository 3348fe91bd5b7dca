#include "mdlink/market/Live.h"

#include <algorithm>
#include <numeric>
#include <unordered_map>

#include "mdlink/QuoteField.h"

namespace mdlink::market {

namespace {

// Calls with each minute up to the step: volume x (first + last price), in lots and price units.
template <class Each> void eachMinute (const Day& day, int last, const Each& each)
{
    const auto& shape = *day.shape;
    std::int64_t before = 0;
    const auto minute = [&] (std::int64_t lots, std::int64_t a, std::int64_t b)
    {
        each ((lots - before) * (a + b));
        before = lots;
    };
    const int full = last / stepsPerMinute;
    for (std::size_t m = 0; m <= std::size_t (full); ++m)
        minute (std::int64_t (double (day.lots) * shape.minuteVolume[m]), day.price (shape.minuteFirst[m]),
                day.price (shape.minuteLast[m]));
    if (last % stepsPerMinute != 0)
        minute (day.lotsAt (last), day.at (firstStepOf (full + 1)), day.at (last));
}

constexpr double shares = 50;            // of a lot, halved: the two prices stand for their mean

}

std::vector<double> amountsOf (const Day& day, int step)
{
    std::vector<double> sums;
    std::int64_t amount = 0;
    eachMinute (day, step, [&] (std::int64_t money) { sums.push_back (shares * double (amount += money)); });
    return sums;
}

double amountOf (const Day& day, int step)
{
    std::int64_t amount = 0;
    eachMinute (day, step, [&] (std::int64_t money) { amount += money; });
    return shares * double (amount);
}

v1::FundFlow flowOf (const Sizes& traded, const Sizes& net)
{
    static constexpr v1::OrderFlow v1::FundFlow::* sizes[] = { &v1::FundFlow::superLarge, &v1::FundFlow::large, &v1::FundFlow::middle, &v1::FundFlow::small };
    v1::FundFlow f;
    for (std::size_t k = 0; k < traded.size(); ++k)
    {
        auto& size = f.*sizes[k];
        const double most = std::clamp (net[k], -traded[k], traded[k]);             // of a minute with hardly any trade
        size.in  = size.buyTotal  = std::llround ((traded[k] + most) / 2);
        size.out = size.sellTotal = std::llround ((traded[k] - most) / 2);
    }
    f.mainNet = std::llround (mainOf (net));
    return f;
}

// From one throw to the next in a straight line, -1 to 1. x >= 0.
static double drift (std::uint64_t key, double x)
{
    const auto before = std::uint64_t (x);
    const double part = x - double (before);
    return (1 - part) * w (key, before) + part * w (key, before + 1);
}

// The shares that wait at a limit while nobody stands on the other side: more than are traded all day, so none of them has its turn.
static std::int64_t queueAt (const Instrument& i, const Day& day, int minute)
{
    return 100 * std::int64_t (double (day.lots) * (1.5 + 0.4 * drift (i.bookKey + std::uint64_t (day.ref), minute / 30.0)));
}

// The queue at a price: that of the sellers is below zero, and only a limit has one.
static std::int64_t queueAtPrice (const Instrument& i, const Day& day, std::int64_t price, int minute)
{
    return price == day.limitUp ? queueAt (i, day, minute) : price == day.limitDown ? -queueAt (i, day, minute) : 0;
}

// lots: traded when it ends; side: of what is left over beside the queue, -1 to 1; x: how much of the auction has passed.
static AuctionRecord auctioned (std::int64_t price, std::int64_t lots, double side, double x, std::int64_t queue)
{
    const double matched = double (lots) * (0.1 + 0.9 * x * x);
    const auto left = 100 * std::int64_t (matched * side * (2 - x)) + queue;
    return { price, 100 * std::int64_t (matched), std::abs (left), left >= 0 };
}

static constexpr int turns = 2;                                 // so often the side that is left over may change in an auction

AuctionRecord auctionAt (const Instrument& i, const Day& day, int dayNumber, int number)
{
    const double x = double (number) / (auctionRecords - 1), side = drift (i.auctionKey, turns * (dayNumber + x));     // moves the price, too
    const auto price = std::clamp<std::int64_t> (day.open() + std::llround (0.2 * day.range * (1 - x) * side), day.limitDown, day.limitUp);
    const auto queue = double (queueAtPrice (i, day, day.open(), 0)) * std::pow (x, 8);               // most of it comes late
    return auctioned (price, day.lotsAt (0), side, x, std::int64_t (queue));
}

AuctionRecord closingAt (const Instrument& i, const Day& day, int dayNumber, int step)
{
    const double x = double (step - closingAuction) / (steps - closingAuction);
    const auto queue = queueAtPrice (i, day, day.at (step), minuteOf (step));
    const double side = queue != 0 ? 0 : drift (~i.auctionKey, turns * (dayNumber + x));
    return auctioned (day.at (step), day.lots - day.lotsAt (step), side, x, queue);
}

Live::Live (const World& w, const Phase& p, int i)
    : instrument (w.at (i)), day (w.today (i)), step (p.step), world (w), phase (p), index (i) {}

int Live::status () const
{
    if (day.suspended())
        return statusSuspended;
    if (instrument.afterHours() && phase.second >= clock (15, 5) && phase.second < clock (15, 30))
        return statusAfterHours;
    return phase.status;
}

static int auctionNumber (const Phase& phase)  { return (phase.second - clock (9, 15)) / 10; }

std::int64_t Live::units () const
{
    if (step >= 0)
        return day.at (step);
    if (phase.status != statusAuction || day.suspended())
        return day.ref;
    return auctionAt (instrument, day, phase.day, auctionNumber (phase)).price;
}

double Live::money () const
{
    if (! traded())
        return 0;
    if (once && ! instrument.amounts.isKnown())
        return amountOf (day, step);
    const auto& sums = instrument.amounts.get ([this] { return amountsOf (day); });
    const auto minute = std::size_t (minuteOf (step));
    if (minute == 0)
        return sums[0];
    return sums[minute - 1] + shares * double ((lots() - day.lotsAt (stepsPerMinute * (int (minute) - 1))) * (day.at (firstStepOf (int (minute))) + day.at (step)));
}

double Live::average () const
{
    const auto v = volume();
    return v > 0 ? money() / v / instrument.scale() : 0;
}

double Live::lastVolume () const
{
    if (! traded())
        return 0;
    int s = step;                                    // the last step with trades
    while (s > 0 && day.lotsAt (s) == day.lotsAt (s - 1))
        --s;
    return 100 * double (day.lotsAt (s) - (s > 0 ? day.lotsAt (s - 1) : 0));
}

double Live::outerVolume () const
{
    if (step < 0)
        return 0;
    return std::min (volume(), 100 * std::floor (double (day.lots) * day.shape->buy[std::size_t (step)]));
}

double Live::volumeRatio () const
{
    if (step < 0 || instrument.lotsPerMinute == 0)
        return 0;
    return double (lots()) / std::max (1, minuteOf (step)) / instrument.lotsPerMinute;
}

double Live::since (int before) const
{
    return traded() ? double (units()) / double (day.at (std::max (0, step - before))) - 1 : 0;
}

std::int64_t Live::tradeCount () const
{
    if (! traded())
        return 0;
    const auto add = [this] (std::int64_t count, int first, int last)
    {
        auto before = first > 0 ? day.lotsAt (first - 1) : 0;
        for (int s = first; s <= last; ++s)
            if (const auto now = day.lotsAt (s); now > before)
            {
                count += 1 + (now - before) / 5;
                before = now;
            }
        return count;
    };
    const auto& trades = instrument.trades.get ([&]
    {
        std::vector<int> sums { int (add (0, 0, 0)) };
        for (int m = 1; m <= minutesPerDay; ++m)
            sums.push_back (int (add (sums.back(), firstStepOf (m), m * stepsPerMinute)));
        return sums;
    });
    const int minute = minuteOf (step);
    return minute == 0 ? trades[0] : add (trades[std::size_t (minute) - 1], firstStepOf (minute), step);
}

Live::Members Live::members () const
{
    Members found;
    double best = -1e9;
    for (int m : instrument.members)
    {
        if (world.at (m).isIndex())
            continue;
        const Day& d = world.today (m);
        const auto price = step >= 0 ? d.at (step) : Live (world, phase, m).units();
        ++(price > d.ref ? found.rising : price < d.ref ? found.falling : found.flat);
        found.worth += world.at (m).price (price) * world.at (m).totalShares;
        if (const double change = double (price) / double (d.ref); change > best)
        {
            best = change;
            found.leading = &world.at (m);
        }
    }
    return found;
}

std::int64_t Live::afterHoursVolume () const
{
    if (! instrument.afterHours() || phase.second < clock (15, 5))
        return 0;
    return 100 * std::int64_t (double (day.lots) * 0.002 * std::min (1.0, (phase.second - clock (15, 5)) / 1500.0));
}

const Instrument::PastFlow& Live::past () const
{
    return instrument.pastFlow.get ([this]
    {
        Instrument::PastFlow flow;
        std::int64_t sum = 0;
        int number = phase.day, traded = 0;
        for (auto [count, kept] : { std::pair { 2, &flow.net2 }, { 4, &flow.net4 }, { 9, &flow.net9 } })
        {
            while (traded < count && number > instrument.firstDay)
                if (const auto d = world.dayOf (index, --number); ! d->suspended())
                {
                    sum += std::llround (mainOf (d->netAt (steps)));
                    ++traded;
                }
            *kept = sum;
        }
        return flow;
    });
}

v1::FundFlow Live::flow () const
{
    auto f = flowOf (amount() * day.shape->traded, day.netAt (step));
    f.code = instrument.code;
    f.name = instrument.name;
    f.time = phase.quoteTime (instrument.afterHours());
    f.mainNet3Day  = f.mainNet + past().net2;
    f.mainNet5Day  = f.mainNet + past().net4;
    f.mainNet10Day = f.mainNet + past().net9;
    f.strength      = ofValue (double (f.mainNet));
    f.strength3Day  = ofValue (double (f.mainNet3Day));
    f.strength5Day  = ofValue (double (f.mainNet5Day));
    f.strength10Day = ofValue (double (f.mainNet10Day));
    return f;
}

void Live::addAuction (v1::FiveOrder& f) const
{
    const auto r = closing() ? closingAt (instrument, day, phase.day, step) : auctionAt (instrument, day, phase.day, auctionNumber (phase));
    f.phaseCode = 23;
    f.auctionBuyVolume  = r.matched + (r.buy ? r.unmatched : 0);
    f.auctionSellVolume = r.matched + (r.buy ? 0 : r.unmatched);
    f.buyPrices[0] = f.sellPrices[0] = instrument.price (r.price);
    f.buyVolumes[0] = f.auctionBuyVolume;
    f.sellVolumes[0] = f.auctionSellVolume;
}

// The last price is the best offer while the price rises, else the best bid; at a limit the other side is empty.
void Live::addLevels (v1::FiveOrder& f) const
{
    const auto p = day.at (step);
    const bool onlyBuy = p == day.limitUp, onlySell = p == day.limitDown;
    const bool offered = onlySell || (! onlyBuy && day.rising (step));          // the last price stands on the selling side
    for (int level = 0; level < 5; ++level)
    {
        const auto volumeAt = [&] (std::int64_t price)
        {
            if (price == p && (onlyBuy || onlySell))
                return queueAt (instrument, day, minuteOf (step));
            return 100 * (1 + std::int64_t (0.004 * double (day.lots) * u (instrument.bookKey, std::uint64_t (price * 4096 + step / stepsPerMinute))));
        };
        if (const auto price = p - level - (offered ? 1 : 0); ! onlySell && price >= day.limitDown)
        {
            f.buyPrices[level] = instrument.price (price);
            f.buyVolumes[level] = volumeAt (price);
        }
        if (const auto price = p + level + (offered ? 0 : 1); ! onlyBuy && price <= day.limitUp)
        {
            f.sellPrices[level] = instrument.price (price);
            f.sellVolumes[level] = volumeAt (price);
        }
    }
}

v1::FiveOrder Live::five () const
{
    v1::FiveOrder f;
    f.code = instrument.code;
    f.name = instrument.name;
    f.time = phase.quoteTime (instrument.afterHours());
    f.preClose = preClose();
    f.limitUpPrice = limitUp();
    f.limitDownPrice = limitDown();
    f.phaseCode = std::uint8_t (status());
    if (instrument.isIndex() || day.suspended())
        return f;
    if (phase.status == statusAuction || closing())
        addAuction (f);
    else if (step >= 0)
        addLevels (f);

    const auto buy = double (std::accumulate (f.buyVolumes, f.buyVolumes + 5, std::int64_t (0))),
               sell = double (std::accumulate (f.sellVolumes, f.sellVolumes + 5, std::int64_t (0)));
    f.orderDiff = buy - sell;
    f.orderRatio = buy + sell > 0 ? (buy - sell) / (buy + sell) * 100 : 0;
    return f;
}

veltra::FullQuote Live::quote () const
{
    veltra::FullQuote q;
    q.status = status();
    q.clear = phase.status == statusClear;
    q.five = five();
    auto& d = q.dyna;
    d.code = instrument.code;
    d.name = instrument.name;
    d.time = q.five.time;
    d.lastPrice = last();
    d.preClose = preClose();
    d.openPrice = open();
    d.highPrice = high();
    d.lowPrice = low();
    const double amount = money();
    d.volume = std::int64_t (volume());
    d.amount = amount * day.yuanAt (step);
    d.averagePrice = d.volume > 0 ? amount / double (d.volume) / instrument.scale() : 0;
    d.tradeCount = tradeCount();
    d.volumePerTrade = d.tradeCount > 0 ? d.volume / d.tradeCount : 0;
    d.lastVolume = std::int64_t (lastVolume());
    d.outerVolume = outerVolume();
    d.innerVolume = double (d.volume) - d.outerVolume;
    d.change = change();
    d.changeRatio = changeRatio();
    d.riseSpeed = d.change5Min = change5Min();
    d.change1Min = change1Min();
    d.amplitude = amplitude();
    d.orderRatio = q.five.orderRatio;
    d.volumeRatio = volumeRatio();
    if (instrument.isIndex())
    {
        const auto m = members();
        d.risingCount = m.rising;
        d.fallingCount = m.falling;
        d.flatCount = m.flat;
        if (m.leading != nullptr && instrument.type == v1::objSector)
            d.leadingCode = m.leading->code;
        d.totalMarketValue = m.worth;
    }
    else
        d.totalMarketValue = totalMarketValue();
    d.limitUpPrice = q.five.limitUpPrice;
    d.limitDownPrice = q.five.limitDownPrice;
    d.change3Day = change3Day();
    d.change5Day = change5Day();
    d.change10Day = change10Day();
    d.change20Day = change20Day();
    d.turnoverRate = turnoverRate();
    d.peDynamic = peDynamic();
    d.pbRatio = pbRatio();
    d.floatMarketValue = floatMarketValue();
    d.mainNet = std::llround (mainNet());
    d.afterHoursVolume = afterHoursVolume();
    d.afterHoursAmount = double (d.afterHoursVolume) * instrument.price (day.close());
    return q;
}

using Figure = double (Live::*) () const;

static const std::unordered_map<int, Figure>& figures ()
{
    using F = QuoteField;
    static const std::unordered_map<int, Figure> table {
        { F::lastPrice, &Live::last },            { F::currentPrice, &Live::last },                 { F::previousClose, &Live::preClose },
        { F::openPrice, &Live::open },            { F::highPrice, &Live::high },                    { F::lowPrice, &Live::low },
        { F::volume, &Live::volume },             { F::amount, &Live::amount },                     { F::lastVolume, &Live::lastVolume },
        { F::innerVolume, &Live::innerVolume },   { F::outerVolume, &Live::outerVolume },           { F::change, &Live::change },
        { F::changeRatio, &Live::changeRatio },   { F::riseSpeed, &Live::change5Min },              { F::amplitude, &Live::amplitude },
        { F::averagePrice, &Live::average },      { F::orderRatio, &Live::orderRatio },             { F::volumeRatio, &Live::volumeRatio },
        { F::risingCount, &Live::rising },        { F::fallingCount, &Live::falling },              { F::limitUpPrice, &Live::limitUp },
        { F::limitDownPrice, &Live::limitDown },  { F::change3Day, &Live::change3Day },             { F::change5Day, &Live::change5Day },
        { F::change10Day, &Live::change10Day },   { F::change20Day, &Live::change20Day },           { F::change1Min, &Live::change1Min },
        { F::change5Min, &Live::change5Min },     { F::turnoverRate, &Live::turnoverRate },         { F::peDynamic, &Live::peDynamic },
        { F::pbRatio, &Live::pbRatio },           { F::floatMarketValue, &Live::floatMarketValue }, { F::totalMarketValue, &Live::totalMarketValue },
        { F::mainNet, &Live::mainNet },           { F::mainNetToday, &Live::mainNet },              { F::mainNet3Day, &Live::mainNet3Day },
        { F::mainNet5Day, &Live::mainNet5Day },   { F::mainNet10Day, &Live::mainNet10Day },         { F::strength, &Live::strength },
        { F::strength3Day, &Live::strength3Day }, { F::strength5Day, &Live::strength5Day },         { F::strength10Day, &Live::strength10Day } };
    return table;
}

bool knowsColumn (int column)  { return figures().contains (column); }

double columnValue (const Live& live, int column)
{
    // Prices and turnover of a day without trades, price-earnings and price-to-book of an index: a quote says 0 where there is none.
    using F = QuoteField;
    static constexpr int emptyAtZero[] { F::openPrice, F::highPrice, F::lowPrice, F::averagePrice, F::turnoverRate, F::peDynamic, F::pbRatio };
    const auto found = figures().find (column);
    const double value = found == figures().end() ? invalidDouble : (live.*found->second)();
    return value == 0 && std::find (std::begin (emptyAtZero), std::end (emptyAtZero), column) != std::end (emptyAtZero) ? invalidDouble : value;
}

}
