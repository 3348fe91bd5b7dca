// What strategies and their trades have earned, what they hold, and which stocks meet a condition.

#include "mdlink/market/TradingDays.h"
#include "mdlink/market/Workers.h"
#include "mdlink/instruments.h"
#include "mdlink/messages.h"
#include "mdlink/services/FirstState.h"
#include "mdlink/services/Runs.h"
#include "mdlink/strategy.h"

using namespace mdlink::services;
using mdlink::market::dateText;
using mdlink::market::timeText;

namespace {

double rounded (double x, int decimals)
{
    const double scale = std::pow (10, decimals);
    return std::round (x * scale) / scale;
}

json answered (json data)  { return { { "code", 0 }, { "data", std::move (data) } }; }

// Copies of what a figure is made from, taken with the state locked.
std::optional<Plan> strategyPlan (Service& s, const std::string& userName, const std::string& id)
{
    std::lock_guard lock (s.state);
    if (const auto user = s.userNamed (userName))
        for (const auto& strategy : (*user.data)["strategies"])
            if (strategy["id"] == id)
            {
                auto plan = planOf (user, strategy);
                plan.period = { strategy["createTime"].get<std::int64_t>() / 1000, 0 };
                return plan;
            }
    return {};
}

struct TradePlan { std::string id; bool running = false; Plan plan; };

std::vector<TradePlan> tradePlans (Service& s, const std::string& userName)
{
    std::vector<TradePlan> plans;
    std::lock_guard lock (s.state);
    if (const auto user = s.userNamed (userName))
        for (const auto& trade : (*user.data)["trades"])
            for (const auto& strategy : (*user.data)["strategies"])
                if (strategy["id"] == trade["zxfa"] && trade["runTime"] != 0)
                {
                    auto plan = planOf (user, strategy);
                    const bool running = trade["yxzt"] == 1;
                    plan.period = { trade["runTime"].get<std::int64_t>() / 1000, running ? 0 : trade["stopTime"].get<std::int64_t>() / 1000 };
                    plans.push_back ({ trade["zxfa"], running, std::move (plan) });
                }
    return plans;
}

struct Traded { std::shared_ptr<const Run> run; Figures figures; };

std::optional<Traded> tradeOf (Service& s, const std::string& userName, const std::string& planId)
{
    for (const auto& trade : tradePlans (s, userName))
        if (trade.id == planId)
            if (const auto run = runOf (s, trade.plan))
            {
                Traded found { run, figuresSoFar (s.market(), *run, trade.plan.benchmark) };
                found.figures.texts.try_emplace ("start", dateText (trade.plan.period->from));      // before its first close
                return found;
            }
    return {};
}

// Sorted, then cut: pages count from 1, and past the end there is an empty one.
json paged (std::vector<json> rows, const std::string& sortKey, bool ascending, std::uint64_t page, std::uint64_t size)
{
    if (! rows.empty() && rows.front().contains (sortKey))
        std::stable_sort (rows.begin(), rows.end(),
                [&] (const json& a, const json& b) { return ascending ? a[sortKey] < b[sortKey] : b[sortKey] < a[sortKey]; });
    const auto total = rows.size(),
        first = std::min<std::uint64_t> (total, (std::max<std::uint64_t> (1, page) - 1) * size);
    json list = json::array();
    for (auto i = first; i < std::min<std::uint64_t> (total, first + size); ++i)
        list.push_back (std::move (rows[i]));
    return { { "total", total }, { "list", list } };
}

bool within (std::int64_t time, const std::string& from, const std::string& to)
{
    const auto day = dateText (time);
    return (from.empty() || day >= from.substr (0, 10)) && (to.empty() || day <= to.substr (0, 10));
}

}

//==============================================================================
namespace strategyTrade_data {

void getTradeStrategyListData (In userId, In userName, In token, const Reply& reply)
{
    Service::get().askLater ("strategyTrade_data::getTradeStrategyListData", { userId, userName, token }, reply,
                             [name = userName] (Service& s)
    {
        json list = json::object(), top = json::object();
        double value = 0, profit = 0, today = 0, before = 0, total = 0, capital = 0;
        bool running = false, knowsToday = false;
        for (const auto& trade : tradePlans (s, name))
        {
            const auto run = runOf (s, trade.plan);
            if (run == nullptr)
                continue;
            const auto figures = figuresSoFar (s.market(), *run, trade.plan.benchmark);
            auto entry = pick (figures, { { "positionValue", "value" }, { "floatProfit", "floatProfit" },
                                          { "strategyTotalReturnRate", "total" },
                { "benchmarkReturnRate", "benchmarkNow" }, { "todayReturnRate", "today" }, { "maxDrawdown", "maxRetreat" },
                { "winRate", "winRate" }, { "sharpeRatio", "sharpe" } });
            entry["strategyId"] = trade.id;
            list[trade.id] = std::move (entry);
            if (! trade.running)
                continue;
            const auto& v = figures.values;
            running = true;
            value += v.at ("value");
            profit += v.at ("floatProfit");
            total += v.at ("profit");
            capital += run->capital;
            if (const auto earned = v.find ("todayProfit"); earned != v.end())
            {
                knowsToday = true;
                today += earned->second;
                before += v.at ("equity") - earned->second;
            }
        }
        if (running)
        {
            if (knowsToday && before > 0)
                top["todayReturnRate"] = today / before;
            if (capital > 0)
                top["strategyReturnRate"] = total / capital;
            top["positionValue"] = rounded (value, 2);
            top["floatProfit"] = rounded (profit, 2);
        }
        return answered ({ { "topData", top }, { "listData", list } });
    });
}

void getStrategyTradeData (In userId, In userName, In token, In planId, const Reply& reply)
{
    Service::get().askLater ("strategyTrade_data::getStrategyTradeData", { userId, userName, token, planId }, reply,
                             [name = userName, id = planId] (Service& s)
    {
        const auto trade = tradeOf (s, name, id);
        return answered (! trade ? json() : pick (trade->figures, {
            { "strategyTotalReturnRate", "total" }, { "todayProfit", "todayProfit" }, { "strategyProfit", "profit" },
            { "strategyReturnRate", "total" },
            { "benchmarkReturnRate", "benchmarkNow" }, { "maxDrawdown", "maxRetreat" },
            { "annualizedStrategyReturnRate", "annualised" },
            { "annualizedBenchmarkReturnRate", "benchmarkAnnualised" }, { "excessReturnRate", "excessNow" },
            { "annualizedExcessReturnRate", "excessAnnualised" },
            { "winRate", "winRate" }, { "dailyWinRate", "risingRate" }, { "profitableCount", "won" },
            { "lossCount", "lost" }, { "closePositionCount", "closed" },
            { "sharpeRatio", "sharpe" }, { "sortinoRatio", "sortino" }, { "calmarRatio", "calmar" },
            { "startDate", "start" }, { "todayReturnRate", "today" },
            { "floatProfit", "floatProfit" }, { "positionValue", "value" } }));
    });
}

void getStrategyEarnings (In userId, In userName, In token, In planId, const Reply& reply)
{
    Service::get().askLater ("strategyTrade_data::getStrategyEarnings", { userId, userName, token, planId }, reply,
                             [name = userName, id = planId] (Service& s)
    {
        json list = json::array();
        if (const auto trade = tradeOf (s, name, id))
        {
            const auto wide = figuresOf (s.market(), *trade->run, "SH000300").benchmark;
            for (std::size_t i = 0; i < wide.size(); ++i)
                list.push_back ({ { "date", dateText (trade->run->days[i].time) },
                                  { "profitRate", trade->figures.yields[i] }, { "hs300ProfitRate", wide[i] } });
        }
        return answered (list);
    });
}

void getTradeLogsWithStrategy (In userName, In token, In planId, In date, In startDate, unsigned levels,
                               const Reply& reply, unsigned page, unsigned size)
{
    Service::get().askLater ("strategyTrade_data::getTradeLogsWithStrategy",
            { userName, token, planId, date, startDate, std::to_string (levels), std::to_string (page), std::to_string (size) },
                             reply, [name = userName, id = planId, to = date,
                                     from = startDate.empty() ? date : startDate, levels, page, size] (Service& s)
    {
        std::vector<json> rows;
        if (const auto trade = tradeOf (s, name, id))
            for (const auto& line : trade->run->log)
            {
                const unsigned flag = *line.level == 'I' ? 1 : *line.level == 'W' ? 2 : 4;
                if ((levels & flag) != 0 && within (line.time, from, to))
                    rows.push_back ({ { "strategyId", id }, { "logLevel", line.level }, { "logMessage", line.text },
                                      { "queryDate", timeText (line.time) } });
            }
        return answered (paged (std::move (rows), "queryDate", true, page, size)["list"]);
    });
}

void getOrderListWithStrategy (In userName, In token, In planId, const Reply& reply)
{
    Service::get().ask ("strategyTrade_data::getOrderListWithStrategy", { userName, token, planId }, reply,
                        [&] (Service& s)
    {
        json list = json::array();
        if (const auto user = s.userNamed (userName))
            for (const auto& order : s.books().ordersOf (user.name(), planId))
                list.push_back ({ { "orderNo", order.orderNo }, { "orderDate", order.orderDate } });
        return answered (list);
    });
}

}

//==============================================================================
namespace strategy_factor {

namespace {

// Today's bar as the quote has it.
void addToday (Series& s, int day, const veltra::FullQuote& quote)
{
    const auto& d = quote.dyna;
    if (d.openPrice <= 0)
        return;
    if (s.count() == 0)                                             // listed today
        s.issue = d.preClose;
    s.volumeRatio = d.volumeRatio;
    s.add (day, d.openPrice, d.highPrice, d.lowPrice, d.lastPrice, double (d.volume), d.amount, d.mainNet);
}

// How much each share has risen on the last day that traded up to the one asked for; not a number = it does not meet the conditions.
std::vector<double> risesOfFitting (Service& s, const std::vector<std::string>& codes, const Conditions& wanted, std::int64_t& traded)
{
    const auto& market = s.market();
    const auto time = wanted.day() == 0 ? market.now() : wanted.day();
    const auto calendar = calendarOf (market, std::max (0, dayNumber (market.now()) - dayNumber (time)) + 30);
    std::vector<double> rises (codes.size(), std::nan (""));
    const int place = calendar.upTo (time);
    if (place < 0)
        return rises;
    traded = calendar.times[std::size_t (place)];
    const int day = dayNumber (traded);
    const bool running = calendar.running && place == calendar.count() - 1;
    Span span { day, running ? dayNumber (calendar.lastOver()) : day, wanted.lookBack() };
    if (wanted.flowDays() > 0)
        span.flowFrom = day - wanted.flowDays();
    const bool isLatest = dayNumber (calendar.dataDay) - day + span.lookBack <= Shares::mostDays;
    const auto latest = isLatest ? latestShares (market, calendar, span, s.isEnding()) : nullptr;
    if (isLatest && latest == nullptr)
        return rises;
    mdlink::market::inParallel (int (codes.size()), 32, [&] (int n)
    {
        if (s.isEnding())
            return;
        Past own;
        if (latest == nullptr)
            own = pastOf (market, codes[std::size_t (n)], span);
        const auto& past = latest == nullptr ? own : latest->all[std::size_t (n)];
        auto [series, i] = past.last (day);
        if (series == nullptr || ! wanted.mayHold (*series))
            return;
        thread_local Series withToday;                              // keeps its memory from share to share
        if (running)
        {
            withToday = *series;
            addToday (withToday, day, market.quote (series->code));
            series = &withToday;
            i = series->last (day);
        }
        if (i >= 0 && series->days[std::size_t (i)] == day && wanted.holdOn (*series, i))
        {
            const double before = series->reference (i);
            rises[std::size_t (n)] = std::isnan (before) ? 0 : series->close[std::size_t (i)] / before;
        }
    });
    return rises;
}

}

// Whoever asks for the catalogue chooses stocks next: what all selections read is prepared meanwhile.
void getXgfactor (In userId, const Reply& reply)
{
    Service::get().ask ("strategy_factor::getXgfactor", { userId }, reply, [] (Service&) { return factorCatalogue(); });
    Service::get().later (Service::quick, [] (Service& s)
    {
        const auto calendar = calendarOf (s.market(), 2);
        const int day = dayNumber (calendar.lastOver());
        latestShares (s.market(), calendar, { day, day, 0, day - 30 }, s.isEnding());
    });
}
void getBuyPriority (In userId, const Reply& reply)
{
    Service::get().ask ("strategy_factor::getBuyPriority", { userId }, reply,
                        [] (Service&) { return buyPriorityCatalogue(); });
}
void getSellRule (In userId, const Reply& reply)
{
    Service::get().ask ("strategy_factor::getSellRule", { userId }, reply,
                        [] (Service&) { return sellRuleCatalogue(); });
}

// The stocks that meet the conditions at the close of the day asked for, today at this moment; largest rise first.
void getStockResult (In userId, In conditions, const Reply& reply)
{
    Service::get().askLater ("strategy_factor::getStockResult", { userId, conditions }, reply,
                             [userId = userId, document = conditions] (Service& s)
    {
        Plan plan;
        {
            std::lock_guard lock (s.state);
            if (const auto user = s.user (userId))
                plan = planOf (user, { { "tiaoJianTree", "" }, { "huiCeTree", "" } });
        }
        std::string why;
        const auto wanted = Conditions::read (document, [&] (const std::string& name) { return membersOf (plan, name); }, &why);
        if (! wanted)
            return refused (1, why.c_str());
        const auto codes = shareCodes();
        std::int64_t day = 0;
        const auto rises = risesOfFitting (s, codes, *wanted, day);
        std::vector<std::size_t> found;
        for (std::size_t n = 0; n < codes.size(); ++n)
            if (! std::isnan (rises[n]))
                found.push_back (n);
        std::stable_sort (found.begin(), found.end(),
                          [&] (std::size_t a, std::size_t b) { return rises[a] > rises[b]; });
        json list = json::array();
        for (const auto n : found)
            list.push_back ({ { "id", codes[n] }, { "secCode", codes[n].substr (2) } });
        return answered ({ { "dataList", list }, { "writeTime", day * 1000 } });
    });
}

}

//==============================================================================
namespace xgcl {

namespace {

struct Result { Plan plan; std::shared_ptr<const Run> run; };

std::optional<Result> resultOf (Service& s, const std::string& userName, const std::string& id)
{
    const auto plan = strategyPlan (s, userName, id);
    const auto run = plan ? runOf (s, *plan) : nullptr;
    return run == nullptr ? std::nullopt : std::optional (Result { *plan, run });
}

// The report of a back-test, or that of a saved strategy over the period of its own rules.
std::shared_ptr<const Run> reportRun (Service& s, const std::string& userName, const std::string& id)
{
    std::string name;
    {
        std::lock_guard lock (s.state);
        name = s.userNamed (userName).name();
    }
    if (auto run = keptReport (name, id))
        return run;
    auto plan = strategyPlan (s, userName, id);
    if (! plan)
        return nullptr;
    plan->period = {};
    return runOf (s, *plan);
}

}

// The plans are read before the work is shared out: a damaged document is blamed on the thread that reads it.
static json revenueOf (Service& s, const std::string& name, const std::vector<std::string>& ids)
{
    std::vector<std::optional<Plan>> plans;
    for (const auto& id : ids)
        plans.push_back (strategyPlan (s, name, id));
    std::vector<json> found (ids.size());
    mdlink::market::inParallel (int (ids.size()), 1, [&] (int n)
    {
        const auto& plan = plans[std::size_t (n)];
        const auto run = plan && ! s.isEnding() ? runOf (s, *plan) : nullptr;
        if (run == nullptr)
            return;
        found[std::size_t (n)] = { { "id", ids[std::size_t (n)] } };
        found[std::size_t (n)].update (pick (figuresOf (s.market(), *run, plan->benchmark),
                { { "todayYield", "today" }, { "yield", "total" }, { "maxRetreat", "maxRetreat" } }));
    });
    json list = json::array();
    for (auto& entry : found)
        if (! entry.is_null())
            list.push_back (std::move (entry));
    return list;
}

void getRevenue (In userName, In token, const std::vector<std::string>& ids, const Reply& reply)
{
    std::string all;
    for (const auto& id : ids)
        all.append (all.empty() ? "" : ",").append (id);
    Service::get().askLater ("xgcl::getRevenue", { userName, token, all }, reply, [name = userName, ids] (Service& s)
    {
        return answered (revenueOf (s, name, ids));
    });
}

void getProfitReport (In userName, In token, In id, const Reply& reply)
{
    Service::get().askLater ("xgcl::getProfitReport", { userName, token, id }, reply,
                             [name = userName, id = id] (Service& s)
    {
        const auto result = resultOf (s, name, id);
        if (! result)
            return answered (nullptr);
        const auto figures = figuresSoFar (s.market(), *result->run, result->plan.benchmark);
        auto data = pick (figures, { { "todayYield", "today" }, { "yield", "total" },
                                     { "annualizedReturn", "annualised" }, { "positionRatio", "position" },
            { "todayEarnings", "todayProfit" }, { "totalProfit", "profit" }, { "totalAssets", "equity" },
            { "totalMarketValue", "value" }, { "availableFunds", "cash" } });
        data["createTime"] = dateText (result->plan.period->from);
        data.update (pick (figures, { { "benchmarkYield", "benchmarkNow" }, { "benchmarkStart", "benchmarkStart" }, { "winningRate", "winRate" },
                                      { "maxRetreat", "maxRetreat" }, { "profitLossRatio", "profitLossRatio" },
            { "sharpeRatio", "sharpe" }, { "sortinoRatio", "sortino" }, { "kamaRatio", "calmar" } }));
        auto& yields = data["yields"] = json::array();
        for (std::size_t i = 0; i < figures.yields.size(); ++i)
            yields.push_back ({ { "time", dateText (result->run->days[i].time) }, { "yield", figures.yields[i] } });
        return answered (data);
    });
}

// Back-tests are kept; the report of a saved strategy may still have to be made.
static Service::Lane laneFor (const std::string& reportId)  { return reportId.starts_with ("b") ? Service::quick : Service::slow; }

// Nothing is answered before a report is there: its reader goes on asking.
void getBackTest (In userName, In token, In reportId, const Reply& reply)
{
    Service::get().askLater ("xgcl::getBackTest", { userName, token, reportId }, reply,
                             [name = userName, id = reportId] (Service& s)
    {
        const auto run = reportRun (s, name, id);
        return run == nullptr ? failed : Answer (reportOf (s.market(), *run));
    }, laneFor (reportId));
}

void getPosition (In userName, In token, In id, const Reply& reply)
{
    Service::get().askLater ("xgcl::getPosition", { userName, token, id }, reply,
                             [name = userName, id = id] (Service& s)
    {
        const auto result = resultOf (s, name, id);
        if (! result)
            return answered (nullptr);
        const double equity = figuresOf (s.market(), *result->run, result->plan.benchmark).values.at ("equity");
        std::vector<json> rows;
        for (const auto& p : result->run->open)
        {
            const double price = priceOf (s.market(), *result->run, p);
            rows.push_back ({ { "secCode", p.code }, { "costPrice", rounded (p.cost, 2) },
                              { "incomeRatio", rounded (price / p.cost - 1, 4) },
                              { "holdingDays", p.days }, { "positionRatio", rounded (p.shares * price / equity, 4) },
                              { "buyTime", timeText (p.bought) } });
        }
        return answered (paged (std::move (rows), "", true, 1, 100000));
    });
}

void getPositionHistory (In userName, In token, In id, In from, In to, In sortField, bool ascending, const Reply& reply,
                         int page, int size)
{
    Service::get().askLater ("xgcl::getPositionHistory",
            { userName, token, id, from, to, sortField, std::to_string (ascending), std::to_string (page), std::to_string (size) },
                             reply, [name = userName, id = id, from = from, to = to, key = sortField, ascending, page,
                                     size] (Service& s)
    {
        const auto result = resultOf (s, name, id);
        if (! result)
            return answered (nullptr);
        std::vector<json> rows;
        for (const auto& c : result->run->closed)
            if (within (c.sold, from, to))
                rows.push_back ({ { "secCode", c.code }, { "buyTime", timeText (c.bought) },
                                  { "sellTime", timeText (c.sold) }, { "buyPrice", rounded (c.paid, 2) },
                                  { "sellPrice", rounded (c.price, 2) }, { "yingkui", rounded (c.profit, 2) },
                                  { "incomeRatio", rounded (c.gain(), 4) }, { "holdingDays", c.days } });
        return answered (paged (std::move (rows), key, ascending, std::uint64_t (std::max (1, page)),
                                std::uint64_t (std::max (0, size))));
    });
}

void getTradeDetail (In userName, In token, In id, In from, In to, In sortField, bool ascending, const Reply& reply,
                     int page, int size)
{
    Service::get().askLater ("xgcl::getTradeDetail",
            { userName, token, id, from, to, sortField, std::to_string (ascending), std::to_string (page), std::to_string (size) },
                             reply, [name = userName, id = id, from = from, to = to,
                                     key = sortField == "ctime" ? "execTime" : sortField, ascending, page,
                                         size] (Service& s)
    {
        const auto result = resultOf (s, name, id);
        if (! result)
            return answered (nullptr);
        std::vector<json> rows;
        for (const auto& d : result->run->deals)
            if (within (d.time, from, to))
                rows.push_back ({ { "secCode", d.code }, { "execTime", dateText (d.time) }, { "type", d.sale ? 1 : 0 },
                                  { "execVolume", d.shares }, { "execAvgPrice", rounded (d.price, 2) } });
        return answered (paged (std::move (rows), key, ascending, std::uint64_t (std::max (1, page)),
                                std::uint64_t (std::max (0, size))));
    });
}

void getTradeDetailHis (In userName, In token, In reportId, In sortKey, bool ascending, In from, In to,
                        const Reply& reply, std::uint32_t page, std::uint32_t size)
{
    Service::get().askLater ("xgcl::getTradeDetailHis",
            { userName, token, reportId, sortKey, std::to_string (ascending), from, to, std::to_string (page), std::to_string (size) },
                             reply, [name = userName, id = reportId, from = from, to = to, key = sortKey, ascending,
                                     page, size] (Service& s)
    {
        const auto run = reportRun (s, name, id);
        if (run == nullptr)
            return answered (nullptr);
        std::vector<json> rows;
        for (const auto& c : run->closed)
            if (within (c.bought, from, to))
                rows.push_back ({ { "secCode", c.code }, { "secName", c.name }, { "buyTime", dateText (c.bought) },
                                  { "sellTime", dateText (c.sold) },
                                  { "buyPrice", rounded (c.paid, 2) }, { "sellPrice", rounded (c.price, 2) },
                                  { "yield", rounded (100 * c.gain(), 2) } });
        return answered (paged (std::move (rows), key, ascending, page, size));
    }, laneFor (reportId));
}

void subSSE (In userId, In mac, const Event& event)
{
    Service::get().subscribe ("xgcl", userId, mac, replyTo (event));
}

void unsubSE (In userId, In mac, const Event&)  { Service::get().unsubscribe ("xgcl", userId, mac); }

}

//==============================================================================
namespace yxhd {

// The first strategy that everybody finds here, with what it has really earned.
void QNdata_getZhanJi (std::int64_t userId, const mdlink::Reply& reply)
{
    Service::get().askLater ("yxhd::QNdata_getZhanJi", { std::to_string (userId) }, reply, [] (Service& s)
    {
        constexpr std::size_t days = 5;
        const json strategy = firstData ("10001", s.now())["strategies"][0];
        const std::string name = strategy["name"];
        const auto since = strategy["createTime"].get<std::int64_t>() / 1000;
        const auto run = runOf (s, { strategy["tiaoJianTree"], strategy["huiCeTree"], "", Period { since, 0 }, {} });
        if (run == nullptr || run->days.size() <= days)
            return failed;
        char text[200];
        std::snprintf (text, sizeof text, "%s 近%zu日收益%.2f%%", name.c_str(), days,
                       100 * (run->days.back().equity / run->days[run->days.size() - 1 - days].equity - 1));
        return Answer (json { { "data", json { { "ret", text }, { "stockPoolName", name } }.dump() } });
    });
}

}
