#pragma once

// The built-in market, standing still at a moment of a trading day for as long as the test runs; and its answers, fetched in
// one line. The one fixture for everything that needs a market: its own tests, data classes, charts and windows.

#include <ctime>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "mdlink/kline.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"

namespace test {

// Seconds since 1970 of a time in China, "2024-01-05 10:30:00".
inline std::int64_t marketTime (const std::string& text)
{
    std::tm t {};
    strptime (text.c_str(), "%Y-%m-%d %H:%M:%S", &t);
    return timegm (&t) - 8 * 3600;
}

// setClock moves it on and pushes what is due.
struct BuiltInMarket
{
    explicit BuiltInMarket (const std::string& moment = "2024-01-05 10:30:00", int stocks = 200, const std::string& folder = "")
        : time (moment)
    {
        options.stocks = stocks;
        options.folder = folder;
        restart();
    }

    ~BuiltInMarket()  { mdl_fini(); }

    void restart()                                  // ends the layer and starts it again with the same options and time
    {
        mdl_fini();
        mdlink::market::setOptions (options);
        mdlink::market::setClock (marketTime (time));
        mdl_init ("", "");
    }

    mdlink::market::Options options;
    std::string time;
};

// The evening before the last ex-right event of SH600000.
struct ExRightEve : BuiltInMarket
{
    ExRightEve()
    {
        std::vector<v1::ExRight_t> events;
        mdlink::helper::get_exright_stock ("SH600000", events);
        event = events.back();
        mdl_fini();
        mdlink::market::setClock (event.time - 8 * 3600);
        mdl_init ("", "");
    }
    void beginDay()                                 { mdlink::market::setClock (event.time + 9 * 3600); }      // nothing is traded yet
    double after (double price) const               { return (price - event.cash) / (1 + event.bonus); }

    v1::ExRight_t event;
};

//==============================================================================
// K-lines

struct Kline { veltra::CandleStick record; mdlink::getter_indicator indicator = mdlink::indicatorNone; };

inline la::OnceCandlestick request (const std::string& code, int period, int count, std::int64_t until = 2147483647, int exRight = 0)
{
    la::OnceCandlestick r;
    r.head.code = code;
    r.head.period = period;
    r.head.exRight = exRight;
    r.count = count;
    r.time = std::int32_t (until);
    return r;
}

inline Kline kline (const la::OnceCandlestick& request)
{
    Kline answer;
    mdlink::GetKline (request, [&] (const veltra::CandleStick& record, mdlink::getter_indicator indicator) { answer = { record, indicator }; });
    mdlink::market::settle();
    return answer;
}

//==============================================================================
// Services: the text of an answer

inline std::string text (const std::function<void (const mdlink::ServiceCallback&)>& operation)
{
    std::string answer = "never called";
    operation ([&] (const std::string& text, const std::string&, mdlink::getter_indicator) { answer = text; });
    mdlink::market::settle();
    return answer;
}

//==============================================================================
// Live streams

template <class R> struct Received
{
    std::vector<R> records;
    std::vector<mdlink::getter_indicator> indicators;
};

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
    ~Stream()                                       { end(); }
    void end()                                      { stream->unsubscribe (id); }

    Received<typename T::ReturnT> take()            // what has come since the last call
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
