// facts MOMENT STOCKS: what the built-in market says of every share at that moment, one JSON object a line.

#include <cstdio>
#include <cstdlib>

#include "harness/BuiltInMarket.h"
#include "mdlink/instruments.h"

int main (int, char** arguments)
{
    const test::BuiltInMarket market (arguments[1], std::atoi (arguments[2]));
    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    std::vector<v1::stBlock> concepts;
    v1::QNdata_GetBlockInfoWithType (2, concepts);

    for (const auto& figures : v1::QNdata_getFin ({ shares.stocks.begin(), shares.stocks.end() }))
    {
        const auto bars = mdlink::market::dayBars (figures->code, 61);
        if (bars.empty())
            continue;
        std::printf ("{\"code\": \"%s\", \"day\": %lld, \"amount\": %.2f, \"eps\": %.10g, \"closes\": [", figures->code.c_str(),
                     (long long) bars.back().time, bars.back().amount, std::isnan (figures->eps) ? 0 : figures->eps);
        for (const auto& bar : bars)
            std::printf ("%s%.10g", &bar == &bars.front() ? "" : ", ", bar.close);
        std::printf ("], \"concepts\": [");
        const char* comma = "";
        for (const auto& concept_ : concepts)
            for (const auto& code : concept_.stocks)
                if (code == figures->code)
                    std::printf ("%s\"%s\"", std::exchange (comma, ", "), concept_.blockName.c_str());
        std::puts ("]}");
    }
}
