#pragma once

// Control of the built-in market: clock, seed, and the deliveries that wait. For tests, the built-in services and the trade server only.

#include <cstdint>
#include <string>
#include <vector>

#include "mdlink/kline.h"
#include "mdlink/quotes.h"
#include "mdlink/records.h"
#include "mdlink/types.h"

namespace mdlink::market {               // the built-in market; for tests, the built-in services and the trade server only

struct Options {
    std::uint64_t seed = 1;
    int           stocks = 5000;         // A shares, 200 to 5000; most tests take 200
    std::string   folder = "system/mdlink";                         // what is kept between runs; "" = nothing is kept
};
void setOptions (const Options&);        // before mdl_init

std::int64_t now ();                     // market clock, seconds since 1970
void setClock (std::int64_t seconds);    // stops the clock there and pushes what is due; never back while something is subscribed
void runClock ();                        // the machine's clock again

// Answered on the caller's thread. Bars and flows: the last `count` days, oldest first, the running day once it trades
veltra::FullQuote         quote    (const std::string& code);       // of this moment
std::vector<v1::HisQuote> dayBars  (const std::string& code, int count);        // forward adjusted
std::vector<v1::FundFlow> dayFlows (const std::string& code, int count);        // of the same days
double priceAt (const std::string& code, std::int64_t time, std::int64_t asOf); // of a share in the session, forward adjusted to the day of asOf; 0 = none
std::int64_t timeBelow (const std::string& code, double price, std::int64_t from, std::int64_t until);   // within a day: when it first cost less, as that day has it; 0 = never

struct Delivery {                        // one callback that waits to be called
    std::uint64_t       id = 0;          // rising
    std::string         operation;       // "GetKline", "FetchFullQuote", "xldj::getResult", "zxg::getAll" ...
    std::string         code;            // instrument, block or empty
    la::OnceCandlestick kline;           // K-line requests and streams
};
void hold (bool on);                     // on: deliveries wait; off: those that wait go out in their order
std::vector<Delivery> held ();
void release (std::uint64_t id, bool keep = false);                 // also when unsubscribed meanwhile; keep: it can come again
void fail (std::uint64_t id);            // status 2, empty record
void drop (std::uint64_t id);            // the caller never hears of it
template <class R> void answer (std::uint64_t id, const R& record, getter_indicator = indicatorDone);
                                         // this record instead: the callback's own type; service answers: std::string
void settle ();                          // returns when every delivery let go so far has been handled

void refuse (const std::string& operation, const std::string& code, bool on);   // streams that cannot be served

// To all subscribers of the code, once: push<FetchFullQuote> ("SH600000", record). The market itself stays as it is;
// the record may be of another code, day or period than the subscription
template <class T> void push (const std::string& code, const typename T::ReturnT& record, getter_indicator = indicatorDone);
}
