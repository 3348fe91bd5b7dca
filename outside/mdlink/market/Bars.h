#pragma once

// K-lines and their money flow, from one minute to a year. Pure functions of a moment, any thread.

#include "mdlink/kline.h"
#include "mdlink/market/Live.h"

namespace mdlink::market {

struct Bar
{
    v1::HisQuote quote;
    Sizes traded {}, net {};                                   // money flow in yuan, when asked for
    double value = 0;                                          // of the free shares at the close, in yuan
};

struct Bars
{
    std::vector<Bar> bars;                                     // oldest first
    bool older = false;                                        // there are bars before the first
};

// The newest `count` bars whose time lies between the two, both included.
struct Wanted { int count = 0; std::int64_t notAfter = 0, notBefore = 0; bool flow = false; };
Bars barsOf (const Moment&, const la::Candlestick&, const Wanted&);

veltra::CandleStick toCandles (const Moment&, const la::Candlestick&, const Bars&);
veltra::FundFlowCandleStickResponse toFlows (const Moment&, const la::Candlestick&, const Bars&);
std::vector<v1::ExRight_t> exRightsOf (const Moment&, const std::string& code);

// The days of one share for those who read thousands of shares: nothing but numbers, suspended days left out, oldest first.
// Amount and money flow cost more than all the rest: whoever needs them asks the day.
// memory: that of the share before, for the answer.
struct ShareDay { int number = 0; double open = 0, high = 0, low = 0, close = 0, volume = 0; Day day; };
std::vector<ShareDay> shareDaysOf (const World&, const Instrument&, int first, int last, std::vector<ShareDay> memory = {});

// One record a minute; live minutes of type 9 go on to 15:30.
std::vector<v1::HisQuote> minutesOf (const Instrument&, const HistoryDay&, const Phase& until, int firstMinute = 0);
std::vector<v1::HisQuote> auctionOf (const Instrument&, const HistoryDay&, int first, int count);
int minutesUntil (const Instrument&, const Phase&);           // number of minutes that have begun
int auctionsUntil (const Phase&);
v1::MinHead minuteHead (const Instrument&, const std::vector<double>& closes, const Phase&, int status, double preClose);
veltra::MinChart pastMinutes (const Moment&, const std::string& code, std::int64_t time);

}
