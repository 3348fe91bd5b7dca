#pragma once

// Live streams: what can be asked for, what comes, and how to subscribe.

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "mdlink/QuoteField.h"
#include "mdlink/records.h"
#include "mdlink/types.h"

namespace la {                           // requests
struct Base {
    std::string code;
    Base () = default;
    Base (std::string c) : code (std::move (c)) {}
    Base (const char* c) : code (c) {}
};
struct Sort : Base {                     // code = block id
    int  sortField = QuoteField::changeRatio;
    bool descending = true;
    int  start = 0, count = 0;           // rows wanted; count 0 = all
};
struct Candlestick : Base {
    int period = 5;                      // 0 1-minute, 1 5-, 2 15-, 3 30-minute, 4 hour, 5 day, 6 week, 7 month, 8 quarter, 9 half year, 10 year
    int exRight = 0;                     // 0 none, 1 forward, 2 backward; counts for periods 6 to 10 only
};
struct OnceCandlestick {
    Candlestick  head;
    int          count = 0;
    std::int32_t time = 2147483647;      // newest bar wanted, seconds since 1970; the largest value = the newest there is
};
}

namespace veltra {                       // what the streams push; callers read them through the converters only
struct FullQuote    { v1::Dyna dyna; v1::FiveOrder five; int status = 0; bool clear = false; };
struct BaseFundFlow { v1::FundFlow flow; };
struct MinChart     { v1::MinHead head; std::vector<v1::HisQuote> minutes, auction; };
struct FundFlowMinChart { v1::MinHead head; std::vector<v1::FundFlow> minutes; };
struct Ticks        { mdlink::TickHead head; std::vector<v1::Tick> ticks; };
struct PriceVolume  { mdlink::PriVolHead head; std::vector<v1::stPriVol> levels; };
struct CandleStick  { la::Candlestick head; std::vector<v1::HisQuote> bars; std::vector<v1::ExRight_t> exRights; };
struct FundFlowCandleStickResponse { la::Candlestick head; std::vector<v1::FundFlow> bars; };
}

namespace mdlink {                       // kinds of stream
struct FetchFullQuote   { using Request = la::Base;        using ReturnT = veltra::FullQuote; };
struct FundFullQuote    { using Request = la::Base;        using ReturnT = veltra::BaseFundFlow; };
struct FetchMinData     { using Request = la::Base;        using ReturnT = veltra::MinChart; };
struct FetchTicks       { using Request = la::Base;        using ReturnT = veltra::Ticks; };
struct FetchPriVol      { using Request = la::Base;        using ReturnT = veltra::PriceVolume; };
struct FetchCandleStick { using Request = la::Candlestick; using ReturnT = veltra::CandleStick; };
struct UnionBlockSort {
    using Request = la::Sort;
    struct ReturnT {
        std::string code; int sortField = 0; bool descending = true;      // of the request
        int total = 0;                                                    // ranked rows of the whole block
        std::vector<std::pair<std::string, double>> rows;                 // code, value of the sort column; from row start on
    };
};
}

template <class T> struct IQuoteStock {
    using Callback = std::function<void (const typename T::ReturnT&, mdlink::getter_indicator)>;
    static std::shared_ptr<IQuoteStock> get (const typename T::Request&);      // defined in the layer for the seven kinds
    virtual ~IQuoteStock () = default;
    virtual std::string subscribe (const Callback&, const Title& columns) = 0; // subscription id, never empty
    virtual void unsubscribe (const std::string& id) = 0;                      // unknown or empty id: nothing
};
