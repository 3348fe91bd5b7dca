#pragma once

// Bars by hand, and a market whose answers the test gives itself.

#include <vector>

#include "data/kline/CK_Data.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"

namespace test {

constexpr std::int64_t day = 86400;

inline v1::HisQuote bar (std::int64_t time, double open, double close)
{
    v1::HisQuote made;
    made.time = time;
    made.open = open;
    made.close = close;
    made.high = std::max (open, close);
    made.low = std::min (open, close);
    made.volume = 100;
    made.amount = 100 * close;
    return made;
}

inline v1::HisQuote bar (std::int64_t time, double close)          { return bar (time, close, close); }

inline std::vector<v1::HisQuote> bars (std::int64_t first, int count, std::int64_t step = day)
{
    std::vector<v1::HisQuote> made;
    for (int i = 0; i < count; ++i)
        made.push_back (bar (first + i * step, 10 + (i % 7) * 0.1));
    return made;
}

// The market holds everything back; each answer is written by the test.
struct OwnAnswers : BuiltInMarket
{
    OwnAnswers()   { mdlink::market::hold (true); }
    ~OwnAnswers()  { mdlink::market::hold (false); }

    static mdlink::market::Delivery find (const std::string& operation)      // the latest of its kind; id 0: none waits
    {
        mdlink::market::Delivery found;
        for (const auto& one : mdlink::market::held())
            if (one.operation == operation)
                found = one;
        return found;
    }

    static void answer (const std::string& operation, std::vector<v1::HisQuote> bars, mdlink::getter_indicator status = mdlink::indicatorDone,
                        std::vector<v1::ExRight_t> events = {})
    {
        waitFor ([&] { return find (operation).id != 0; });
        const auto waiting = find (operation);
        veltra::CandleStick record;
        record.head = waiting.kline.head;
        record.bars = std::move (bars);
        record.exRights = std::move (events);
        mdlink::market::answer (waiting.id, record, status);
        mdlink::market::settle();
        runLoop (1);
    }
};

}
