#pragma once

// A small market with a clock that stands still, and answers fetched in one line.

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "mdlink/instruments.h"
#include "mdlink/kline.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"

namespace test {

// Seconds since 1970 of a time in China.
std::int64_t at (const std::string& text);          // "2024-01-05 10:30:00"

class Market : public testing::Test
{
protected:
    explicit Market (const std::string& time = "2024-01-05 10:30:00", int stocks = 200, const std::string& folder = "");
    ~Market () override;

    void restart ();                                // ends the layer and starts it again with the same options and time

    mdlink::market::Options options;
    std::string time;
};

template <class R> struct Received
{
    std::vector<R> records;
    std::vector<mdlink::getter_indicator> indicators;
};

struct Kline { veltra::CandleStick record; mdlink::getter_indicator indicator; };
la::OnceCandlestick request (const std::string& code, int period, int count, std::int64_t until = 2147483647, int exRight = 0);
Kline kline (const la::OnceCandlestick&);
std::string text (const std::function<void (const mdlink::ServiceCallback&)>& operation);

// A live stream whose pushes are collected. Read them after settle.
template <class T> class Stream
{
public:
    explicit Stream (const typename T::Request& request) : stream (IQuoteStock<T>::get (request))
    {
        id = stream->subscribe ([data = data] (const typename T::ReturnT& r, mdlink::getter_indicator i)
        {
            data->records.push_back (r);
            data->indicators.push_back (i);
        }, {});
    }
    ~Stream ()                                      { end(); }
    void end ()                                     { stream->unsubscribe (id); }

    Received<typename T::ReturnT> take ()           // what has come since the last call
    {
        mdlink::market::settle();
        return std::exchange (*data, {});
    }

private:
    std::shared_ptr<Received<typename T::ReturnT>> data = std::make_shared<Received<typename T::ReturnT>>();
    std::shared_ptr<IQuoteStock<T>> stream;
    std::string id;
};

}
