#pragma once

// One instrument at one moment: every figure of its quote, alone or together. Cheap to make, any thread.

#include <memory>

#include "mdlink/market/TradingDays.h"
#include "mdlink/market/World.h"
#include "mdlink/quotes.h"

namespace mdlink::market {

// A moment together with the market it falls into. Whoever holds it can answer later what was asked now.
struct Moment
{
    std::shared_ptr<const World> world;
    Phase phase;
};

// In price units x shares.
double amountOf (const Day&, int step = steps);
std::vector<double> amountsOf (const Day&, int step = steps);       // up to the end of each minute, of the last one up to the step

// Money flow of a span, in yuan: what was traded, and what came in less what went out.
v1::FundFlow flowOf (const Sizes& traded, const Sizes& net);
inline Sizes operator* (double amount, Sizes parts)
{
    for (double& part : parts)
        part *= amount;
    return parts;
}
constexpr double mainOf (const Sizes& net)          { return net[0] + net[1]; }

class Live
{
public:
    Live (const World&, const Phase&, int index);

    const Instrument& instrument;
    const Day& day;
    const int step;                      // -1 before the opening match
    bool once = false;                   // asked for one figure of many instruments: keeps nothing for the next time

    int status () const;                 // trading status of this instrument

    double last () const                 { return instrument.price (units()); }
    double preClose () const             { return instrument.price (day.ref); }
    double open () const                 { return traded() ? instrument.price (day.open()) : 0; }
    double high () const                 { return traded() ? instrument.price (day.highAt (step)) : 0; }
    double low () const                  { return traded() ? instrument.price (day.lowAt (step)) : 0; }
    double volume () const               { return 100 * double (lots()); }
    double amount () const               { return money() * day.yuanAt (step); }
    double average () const;
    double lastVolume () const;
    double innerVolume () const          { return volume() - outerVolume(); }
    double outerVolume () const;
    double change () const               { return instrument.price (units() - day.ref); }
    double changeRatio () const          { return double (units() - day.ref) / double (day.ref) * 100; }
    double amplitude () const            { return (high() - low()) / preClose() * 100; }
    double volumeRatio () const;
    double limitUp () const              { return hasLimits() ? instrument.price (day.limitUp) : 0; }
    double limitDown () const            { return hasLimits() ? instrument.price (day.limitDown) : 0; }
    double change3Day () const           { return instrument.change2 * growth() - 1; }
    double change5Day () const           { return instrument.change4 * growth() - 1; }
    double change10Day () const          { return instrument.change9 * growth() - 1; }
    double change20Day () const          { return instrument.change19 * growth() - 1; }
    double change1Min () const           { return since (stepsPerMinute); }
    double change5Min () const           { return since (5 * stepsPerMinute); }
    double turnoverRate () const         { return volume() / instrument.floatShares * 100; }
    double peDynamic () const            { return instrument.isIndex() ? 0 : last() / instrument.eps; }
    double pbRatio () const              { return instrument.isIndex() ? 0 : last() / instrument.navPerShare; }
    double floatMarketValue () const     { return day.value * growth(); }
    double totalMarketValue () const     { return instrument.isIndex() ? members().worth : last() * instrument.totalShares; }
    double orderRatio () const           { return five().orderRatio; }
    double rising () const               { return members().rising; }
    double falling () const              { return members().falling; }
    double mainNet () const              { return mainOf (day.netAt (step)); }
    double mainNet3Day () const          { return mainNet() + double (past().net2); }
    double mainNet5Day () const          { return mainNet() + double (past().net4); }
    double mainNet10Day () const         { return mainNet() + double (past().net9); }
    double strength () const             { return ofValue (mainNet()); }
    double strength3Day () const         { return ofValue (mainNet3Day()); }
    double strength5Day () const         { return ofValue (mainNet5Day()); }
    double strength10Day () const        { return ofValue (mainNet10Day()); }

    v1::FiveOrder five () const;
    v1::FundFlow flow () const;
    veltra::FullQuote quote () const;

    std::int64_t afterHoursVolume () const;

private:
    bool traded () const                 { return step >= 0 && ! day.suspended(); }
    bool closing () const                { return step >= closingAuction && step < steps; }
    bool hasLimits () const              { return ! instrument.isIndex() && day.limitDown > 1; }
    std::int64_t lots () const           { return step < 0 ? 0 : day.lotsAt (step); }
    std::int64_t units () const;         // last price
    double growth () const               { return double (units()) / double (day.ref); }
    double since (int before) const;
    double ofValue (double money) const  { return money / floatMarketValue() * 100; }
    std::int64_t tradeCount () const;
    double money () const;               // the amount in price units x shares
    const Instrument::PastFlow& past () const;
    void addAuction (v1::FiveOrder&) const;
    void addLevels (v1::FiveOrder&) const;

    struct Members { int rising = 0, falling = 0, flat = 0; double worth = 0; const Instrument* leading = nullptr; };   // worth: with all shares, in yuan
    Members members () const;

    const World& world;
    const Phase& phase;
    const int index;
};

// What would be traded if an auction ended now, and what would be left over.
struct AuctionRecord { std::int64_t price = 0, matched = 0, unmatched = 0; bool buy = false; };
constexpr int auctionRecords = 61;
AuctionRecord auctionAt (const Instrument&, const Day&, int day, int number);       // of the opening, 0 to 60
AuctionRecord closingAt (const Instrument&, const Day&, int day, int step);         // of the closing, at the price that rests

// The value by which a list is ranked; the lowest double where there is none.
double columnValue (const Live&, int column);
bool knowsColumn (int column);

}
