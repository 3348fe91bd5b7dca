#pragma once

// What each kind of stream pushes between two moments. One feed for each subscription; it remembers what was delivered.

#include <map>
#include <vector>

#include "mdlink/market/Bars.h"
#include "mdlink/market/Live.h"

namespace mdlink::market {

// next: fills the record with what is new since `from` (null: all there is). False: nothing to push.
template <class T> struct Feed;

template <> struct Feed<FetchFullQuote>
{
    static constexpr const char* name = "FetchFullQuote";
    bool next (const la::Base&, const Moment* from, const Moment& to, veltra::FullQuote&, getter_indicator&);
};

template <> struct Feed<FundFullQuote>
{
    static constexpr const char* name = "FundFullQuote";
    bool next (const la::Base&, const Moment* from, const Moment& to, veltra::BaseFundFlow&, getter_indicator&);
};

template <> struct Feed<UnionBlockSort>
{
    static constexpr const char* name = "UnionBlockSort";
    bool next (const la::Sort&, const Moment* from, const Moment& to, UnionBlockSort::ReturnT&, getter_indicator&);
    std::vector<std::pair<std::string, double>> last;
};

template <> struct Feed<FetchMinData>
{
    static constexpr const char* name = "FetchMinData";
    bool next (const la::Base&, const Moment* from, const Moment& to, veltra::MinChart&, getter_indicator&);
    std::vector<double> closes;                     // previous closes of the days delivered so far
    int lastDay = -1;                               // the newest of them
};

template <> struct Feed<FetchTicks>
{
    static constexpr const char* name = "FetchTicks";
    bool next (const la::Base&, const Moment* from, const Moment& to, veltra::Ticks&, getter_indicator&);
};

template <> struct Feed<FetchPriVol>
{
    static constexpr const char* name = "FetchPriVol";
    bool next (const la::Base&, const Moment* from, const Moment& to, veltra::PriceVolume&, getter_indicator&);
    std::map<std::int64_t, v1::stPriVol> levels;    // by price in whole units
};

template <> struct Feed<FetchCandleStick>
{
    static constexpr const char* name = "FetchCandleStick";
    static constexpr int firstBars = 800;           // callers ask for no history of their own until the user pages back
    bool next (const la::Candlestick&, const Moment* from, const Moment& to, veltra::CandleStick&, getter_indicator&);
    std::int64_t lastTime = 0;
    bool older = false;
};

// Nothing in the market differs between the two.
bool sameState (const Phase&, const Phase&);

}
