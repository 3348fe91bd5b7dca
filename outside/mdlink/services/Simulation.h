#pragma once

// One pass of a strategy over the trading days of a period: what it buys and sells, and what its money becomes. The same
// bars give the same result.

#include <atomic>
#include <optional>
#include <string>
#include <vector>

#include "mdlink/services/Factors.h"
#include "mdlink/services/Series.h"

namespace mdlink::services {

struct Rules                                        // of a rules document
{
    static std::optional<Rules> read (const std::string& document);

    int buying = 0;                                 // second of the day at which it buys, from the opening on
    int holdingPeriod = 0, holdingLimit = 0, singleDayBuyLimit = 0;
    double maximumPosition = 0;                     // of one stock, in tenths of the capital
    bool signals = false, allSignals = false, profitAndLoss = false, fallBackSales = false;
    std::vector<std::string> sellSignals;
    double takeProfit = 0, stopLoss = 0, fallBack = 0, fallBackPoint = 0;                  // percent
    std::string sortField;
    bool descending = true;
    double capital = 0;
    std::int64_t from = 0, to = 0;
};

struct Deal { std::string code, name; std::int64_t time = 0; bool sale = false; int shares = 0; double price = 0; };

struct Position
{
    std::string code, name;
    std::int64_t bought = 0;                        // moment
    int shares = 0, days = 0;                       // trading days since then
    double paid = 0;                                // purchase price
    double cost = 0, price = 0;                     // the same as the ex-right days since then have changed it; last known price
    double best = 0;                                // highest close since the purchase

    double gain () const                            { return price / cost - 1; }
};

struct Closed : Position { std::int64_t sold = 0; double profit = 0; };      // profit in yuan after costs; price = selling price

struct SimulatedDay { std::int64_t time = 0; double equity = 0, value = 0, largest = 0; };   // value: of all positions

struct LogLine { std::int64_t time = 0; const char* level = "INFO"; std::string text; };

struct Run
{
    double capital = 0, cash = 0, costs = 0;
    std::vector<SimulatedDay> days;
    std::vector<Position> open;
    std::vector<Closed> closed;
    std::vector<Deal> deals;
    std::vector<LogLine> log;
    int tooDear = 0;                                // purchases that the money did not allow
    int tooLarge = 0;                               // purchases that were cut, since the share trades too little
    int atLimit = 0, stayedAtLimit = 0;             // purchases at the upper limit; of them, closed there
    std::vector<double> nextDay;                    // changes on the day after a purchase at the limit
    std::int64_t started = 0;
    std::vector<std::string> waiting;               // names of shares at their upper limit that may still be bought today
    std::int64_t stopped = 0;                       // from this moment on the prices stand still; 0 = it goes on

    double equity () const                          { return days.empty() ? capital : days.back().equity; }
};

// Two moments. A run that begins within a day buys at once, at the prices of that moment; one that ends within a day keeps
// the prices of its end for what it holds.
struct Period { std::int64_t from = 0, to = 0; };  // to 0 = it goes on

std::int64_t afterLunch (std::int64_t moment);      // when trade goes on, for a moment of the lunch break

// None when the service ended meanwhile.
std::optional<Run> simulate (const Market&, const Conditions&, const Rules&, const Period&, const std::atomic<bool>& ended);

}
