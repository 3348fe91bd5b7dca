// A back-test over five years of days, all shares, six conditions, with other stocks every day: the service's side.

#include "Goals.h"
#include "Requests.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"
#include "mdlink/services.h"
#include "mdlink/strategy.h"

int main ()
{
    using namespace mdlink;
    constexpr std::int64_t morning = 1704421800, midnight = 1704384000, fiveYears = 1826 * 86400ll;      // 2024-01-05 10:30:00 in China
    const std::string user = "10002", name = "80010002";
    services::Options options;
    options.tradePort = -2;
    services::setOptions (options);
    market::setOptions ({ 1, 5000, "" });
    market::setClock (morning);

    const auto conditions = conditionsOf ({ "200101", "200902", "300202,300203", "300102", "400301,400302", "400501" });
    const json rules { { "buyTime", "开盘买入" }, { "holdingPeriod", "1" }, { "holdingLimit", 10 }, { "singleDayBuyLimit", 10 }, { "maximumPosition", 1 },
                       { "sortField", "liangBi" }, { "sort", "desc" }, { "initialCapital", 1000000 }, { "startTime", midnight - fiveYears }, { "endTime", midnight } };
    for (const char* run : { "first", "next" })
    {
        const auto start = std::chrono::steady_clock::now();
        std::promise<void> ready;
        xgcl::subSSE (user, "m", [&] (const std::string&) { ready.set_value(); });
        const std::string id = ask ([&] (const Reply& r) { strategy_mgr::doBackTest (user, name, "", conditions, rules.dump(), "m", r); }).answer["data"]["backtesDocID"];

        const double figures = ask ([&] (const Reply& r) { strategyTrade_data::getTradeStrategyListData ("10001", "80010001", "", r); }).milliseconds;
        ready.get_future().wait();
        const json report = ask ([&] (const Reply& r) { xgcl::getBackTest (name, "", id, r); }).answer;
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
        xgcl::unsubSE (user, "m", {});
        std::printf ("the %s run: %s days, %s closed trades; figures of a running trade meanwhile: %.0f ms\n", run,
                     report["analysis"]["tradeDays"].dump().c_str(), report["analysis"]["pcTimes"].dump().c_str(), figures);
        if (std::string (run) == "first")
            goalAtMost ("backtest.five-years", took.count(), "s", 2.5);
    }
    mdl_fini();
}
