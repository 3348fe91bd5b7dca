#include "Market.h"

#include "sys/Zone.h"

#include <ctime>

namespace test {

std::int64_t at (const std::string& text)
{
    std::tm t {};
    strptime (text.c_str(), "%Y-%m-%d %H:%M:%S", &t);
    return timegm (&t) - 28800;
}

Market::Market (const std::string& t, int stocks, const std::string& folder) : time (t)
{
    options.stocks = stocks;
    options.folder = folder;
    restart();
}

Market::~Market ()  { mdl_fini(); }

void Market::restart ()
{
    mdl_fini();
    mdlink::market::setOptions (options);
    mdlink::market::setClock (at (time));
    mdl_init ("", "");
}

la::OnceCandlestick request (const std::string& code, int period, int count, std::int64_t until, int exRight)
{
    la::OnceCandlestick r;
    r.head.code = code;
    r.head.period = period;
    r.head.exRight = exRight;
    r.count = count;
    r.time = std::int32_t (until);
    return r;
}

Kline kline (const la::OnceCandlestick& request)
{
    Kline answer;
    mdlink::GetKline (request, [&] (const veltra::CandleStick& record, mdlink::getter_indicator indicator) { answer = { record, indicator }; });
    mdlink::market::settle();
    return answer;
}

std::string text (const std::function<void (const mdlink::ServiceCallback&)>& operation)
{
    std::string answer = "never called";
    operation ([&] (const std::string& text, const std::string&, mdlink::getter_indicator) { answer = text; });
    mdlink::market::settle();
    return answer;
}

}
