#pragma once

// The built-in market, standing still at a moment of a trading day, for as long as the test runs.

#include <ctime>
#include <string>

#include "mdlink/market.h"
#include "mdlink/mdlink.h"

namespace test {

inline std::int64_t marketTime (const char* text)                  // "2024-01-05 10:30:00"
{
    std::tm t {};
    strptime (text, "%Y-%m-%d %H:%M:%S", &t);
    return timegm (&t) - 8 * 3600;
}

struct BuiltInMarket
{
    explicit BuiltInMarket (const char* time = "2024-01-05 10:30:00", int stocks = 200)
    {
        mdl_fini();
        mdlink::market::Options options;
        options.stocks = stocks;
        options.folder = "";
        mdlink::market::setOptions (options);
        mdlink::market::setClock (marketTime (time));
        mdl_init ("", "");
    }

    ~BuiltInMarket()  { mdl_fini(); }
};

}
