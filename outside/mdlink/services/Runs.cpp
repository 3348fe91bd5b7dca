#include "mdlink/services/Runs.h"

#include <array>
#include <deque>

#include "mdlink/market/BuiltInMarket.h"
#include "mdlink/market/TradingDays.h"

namespace mdlink::services {

namespace {

constexpr std::size_t mostRuns = 400, mostDeals = 200000, mostReports = 20;

struct Kept { std::string key; std::shared_ptr<const Run> run; };

std::mutex mutex;                                   // guards what follows
std::deque<Kept> runs;                              // newest first
std::map<std::string, std::deque<Kept>> reports;    // by user, newest first
int keptFor = 0;                                    // start of the layer that they belong to

void forgetOldStart ()
{
    if (const int start = market::BuiltInMarket::unstarted().starts(); keptFor != start)
    {
        keptFor = start;
        runs.clear();
        reports.clear();
    }
}

std::shared_ptr<const Run> find (const std::deque<Kept>& all, const std::string& key)
{
    for (const auto& kept : all)
        if (kept.key == key)
            return kept.run;
    return nullptr;
}

}

Plan planOf (const User& user, const json& strategy)
{
    static const char* const indices[] = { "SH000001", "SZ399001", "SZ399006", "SH000016", "SH000300", "SH000905" };
    const int line = std::atoi (strategy.value ("standardLine", "4").c_str());
    Plan plan { strategy["tiaoJianTree"], strategy["huiCeTree"], indices[line >= 0 && line < 6 ? line : 4], {}, {} };
    for (const auto& group : (*user.data)["groups"])
        plan.groups[group["name"]].codes = group["codes"].get<std::vector<std::string>>();
    const json formerLists = user.data->value ("formerLists", json::object());
    for (const auto& [name, lists] : formerLists.items())
        for (const auto& list : lists)
            plan.groups[name].former.emplace_back (list["until"].get<std::int64_t>(), list["codes"].get<std::vector<std::string>>());
    return plan;
}

// What a strategy has done stays, however its user changes his lists later. A back-test asks what those of today would have earned.
Members membersOf (const Plan& plan, const std::string& name)
{
    const auto group = plan.groups.find (name);
    auto members = group == plan.groups.end() ? Members {} : group->second;
    std::erase_if (members.former, [&] (const auto& list) { return ! plan.period || list.first <= afterLunch (plan.period->from); });
    return members;
}

std::optional<std::pair<Conditions, Rules>> read (const Plan& plan, std::string* why)
{
    auto rules = Rules::read (plan.rules);
    auto conditions = Conditions::read (plan.conditions, [&] (const std::string& name)
    {
        auto members = membersOf (plan, name);
        members.buying = rules ? rules->buying : 0;
        return members;
    }, why);
    if (conditions && ! rules && why != nullptr)
        *why = "参数错误";
    if (! conditions || ! rules)
        return {};
    return std::pair (std::move (*conditions), std::move (*rules));
}

// What changes a run that goes on: another trading day with its ex-right events, and the moments at which it trades.
static std::array<std::int64_t, 4> stageOf (const Market& market, const Rules& rules)
{
    const auto calendar = calendarOf (market, 2);
    const auto now = market.now();
    return { calendar.dataDay, calendar.lastOver(), now >= calendar.dataDay + rules.buying && calendar.running,
             now >= calendar.dataDay + market::clock (13, 0) };
}

std::shared_ptr<const Run> runOf (Service& service, const Plan& plan)
{
    const auto& market = service.market();
    const auto documents = read (plan);
    if (! documents)
        return nullptr;
    const auto& [conditions, rules] = *documents;
    const auto stage = stageOf (market, rules);
    const auto lastClose = stage[1] + market::clock (15, 0);
    const auto period = plan.period ? *plan.period
                      : Period { rules.from, std::min (lastClose, market::midnightOf (rules.to) + market::clock (15, 0)) };
    json parts { plan.conditions, plan.rules, plan.groups, period.from, period.to };
    if (period.to == 0)
        parts.push_back (stage);
    const auto key = parts.dump (-1, ' ', false, json::error_handler_t::replace);
    const auto ofThisMinute = key + std::to_string (market.now() / 60);         // later its waiting orders may have been filled
    {
        std::lock_guard lock (mutex);
        forgetOldStart();
        for (const auto& one : { key, ofThisMinute })
            if (auto run = find (runs, one))
                return run;
    }
    auto made = simulate (market, conditions, rules, period, service.isEnding());
    if (! made)
        return nullptr;
    const auto run = std::make_shared<const Run> (std::move (*made));
    std::lock_guard lock (mutex);
    runs.push_front ({ run->waiting.empty() ? key : ofThisMinute, run });
    std::size_t deals = 0;
    for (std::size_t n = 0; n < runs.size(); ++n)
        if ((deals += runs[n].run->deals.size()) > mostDeals || n >= mostRuns)
            runs.resize (std::max<std::size_t> (1, n));
    return run;
}

void keepReport (const std::string& user, const std::string& id, std::shared_ptr<const Run> run)
{
    std::lock_guard lock (mutex);
    forgetOldStart();
    auto& own = reports[user];
    own.push_front ({ id, std::move (run) });
    if (own.size() > mostReports)
        own.pop_back();
}

std::shared_ptr<const Run> keptReport (const std::string& user, const std::string& id)
{
    std::lock_guard lock (mutex);
    forgetOldStart();
    return find (reports[user], id);
}

json reportOf (const Market& market, const Run& run)
{
    const auto figures = figuresOf (market, run, "SH000300");
    json yields = json::array();
    for (std::size_t i = 0; i < run.days.size(); ++i)
        yields.push_back ({ { "time", market::dateText (run.days[i].time) }, { "yield", figures.yields[i] } });
    return { { "code", 0 }, { "analysis", pick (figures, {
        { "startDate", "start" }, { "endDate", "end" }, { "initialCapital", "capital" },
        { "availableFunds", "equityAtClose" },
        { "totalProfit", "profitAtClose" }, { "totalCommission", "costs" }, { "totalRevenue", "totalAtClose" },
        { "excessRevenue", "excess" },
        { "annualizedReturn", "annualised" }, { "maxRetreat", "maxRetreat" }, { "annualizedVolatility", "volatility" },
        { "sharpeRatio", "sharpe" },
        { "sortinoRatio", "sortino" }, { "kamaRatio", "calmar" }, { "treynorRatio", "treynor" },
        { "profitLossRatio", "profitLossRatio" },
        { "shortOfMoneyTimes", "tooDear" }, { "shortOfVolumeTimes", "tooLarge" }, { "pcTimes", "closed" }, { "profitTimes", "won" }, { "lossTimes", "lost" },
        { "dailyVolatilityRate", "risingRate" }, { "winningRate", "winRate" },
        { "tradeDays", "days" }, { "emptyDays", "emptyDays" }, { "riskDays", "risingDays" },
        { "fallDays", "fallingDays" },
        { "maxSingleProfit", "bestProfit" }, { "avgSingleProfit", "averageProfit" }, { "maxSingleLoss", "worstLoss" },
        { "avgSingleLoss", "averageLoss" },
        { "avgHoldingDays", "daysHeld" }, { "avgPosition", "averagePosition" },
        { "maxSinglePositionRatio", "largestPosition" },
        { "maxSingleRise", "bestDay" }, { "maxSingleFall", "worstDay" }, { "maxRiseDays", "risingRun" },
        { "maxFallDays", "fallingRun" },
        { "maxRetreatSustainDays", "retreatDays" }, { "maxRetreatDay", "retreatDay" },
        { "maxRetreatWeek", "retreatWeek" },
        { "maxRetreatMonth", "retreatMonth" }, { "maxProfitStock", "bestStock" },
        { "maxRetreatCycleStart", "retreatStart" },
        { "maxRetreatCycleEnd", "retreatEnd" }, { "golpeTimes", "atLimit" }, { "sealingPlateRate", "stayedAtLimit" },
        { "nextDayIncr", "nextDay" } }) },
             { "yieldVos", yields } };
}

}
