// The user's stock groups, the broker channel's list, and what a stock's past rises and falls were like.

#include "mdlink/my_stocks.h"

#include <algorithm>
#include <sstream>

#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"
#include "mdlink/services/Factors.h"
#include "mdlink/services/Service.h"
#include "mdlink/services/Simulation.h"

using namespace mdlink::services;

namespace zxg {

namespace {

constexpr std::size_t mostGroups = 20, mostStocks = 200;
constexpr int defaultGroup = 1;

enum Refusal { refusedNoGroup = 1, refusedName, refusedGroups, refusedStocks, refusedDefault };
constexpr const char* refusals[] = { "", "分组不存在", "分组名称已存在", "分组数量已达上限", "股票数量已达上限", "默认分组不能删除" };

json refuse (int reason, const char* textKey)  { return { { "code", reason }, { textKey, refusals[reason] } }; }

std::vector<std::string> split (const std::string& codes)
{
    std::vector<std::string> found;
    std::istringstream text (codes);
    for (std::string code; std::getline (text, code, ',');)
        if (! code.empty() && std::find (found.begin(), found.end(), code) == found.end())
            found.push_back (code);
    return found;
}

std::string join (const std::vector<std::string>& codes)
{
    std::string text;
    for (const auto& code : codes)
        text.append (text.empty() ? "" : ",").append (code);
    return text;
}

json* findGroup (const User& user, int id)
{
    if (user)
        for (auto& group : (*user.data)["groups"])
            if (group["id"] == id)
                return &group;
    return nullptr;
}

json* findGroup (const User& user, const std::string& name)
{
    for (auto& group : (*user.data)["groups"])
        if (group["name"] == name)
            return &group;
    return nullptr;
}

std::string counted (const json& group, const char* key)  { return std::to_string (group[key].get<int>()); }
void count (json& group, const char* key)                 { group[key] = group[key].get<int>() + 1; }

json groupAnswer (const json& group)
{
    return { { "code", 0 },
             { "data", { { "groupName", group["name"] }, { "id", group["id"] },
                         { "version", counted (group, "version") } } } };
}

// A repeated request must not make a second group.
json addGroup (const User& user, const std::string& name)
{
    if (const auto* known = findGroup (user, name))
        return groupAnswer (*known);
    auto& groups = (*user.data)["groups"];
    if (groups.size() >= mostGroups)
        return refuse (refusedGroups, "data");
    auto& next = (*user.data)["nextGroup"];
    groups.push_back ({ { "id", next }, { "name", name }, { "version", 1 }, { "fullVersion", 1 },
                        { "codes", json::array() } });
    next = next.get<int>() + 1;
    return groupAnswer (groups.back());
}

json renameGroup (const User& user, int id, const std::string& name)
{
    auto* group = findGroup (user, id);
    if (group == nullptr)
        return refuse (refusedNoGroup, "data");
    if (const auto* other = findGroup (user, name); other != nullptr && other != group)
        return refuse (refusedName, "data");
    (*group)["name"] = name;
    count (*group, "version");
    return groupAnswer (*group);
}

json deleteGroup (const User& user, int id)
{
    if (id == defaultGroup)
        return refuse (refusedDefault, "data");
    auto& groups = (*user.data)["groups"];
    for (auto group = groups.begin(); group != groups.end(); ++group)
        if ((*group)["id"] == id)
        {
            groups.erase (group);
            break;
        }
    return { { "code", 0 }, { "data", json::object() } };
}

std::map<std::string, json> listsOf (const User& user)
{
    std::map<std::string, json> lists;
    for (const auto& group : (*user.data)["groups"])
        lists[group["name"]] = group["codes"];
    return lists;
}

// When strategies buy that choose among the user's lists: once a day, and when they begin.
struct Purchases
{
    std::vector<int> daily;                         // second of the day
    std::vector<std::int64_t> starts;

    bool wereMade (std::int64_t from, std::int64_t until) const
    {
        namespace days = mdlink::market::days;
        const int today = days::upTo (until);
        const auto last = [&] (int second) { return days::midnight (days::midnight (today) + second < until ? today : today - 1) + second; };
        return std::any_of (daily.begin(), daily.end(), [&] (int second) { return last (second) >= from; })
            || std::any_of (starts.begin(), starts.end(), [&] (std::int64_t start) { return start >= from && start < until; });
    }
};

Purchases purchasesOf (const User& user)
{
    Purchases found;
    for (const auto& strategy : (*user.data)["strategies"])
        if (usesLists (strategy["tiaoJianTree"]))
        {
            found.starts.push_back (strategy["createTime"].get<std::int64_t>() / 1000);
            if (const auto rules = Rules::read (strategy["huiCeTree"]))
                found.daily.push_back (rules->buying);
        }
    if (! found.starts.empty())
        for (const auto& trade : (*user.data)["trades"])
            if (trade["runTime"] != 0)
                found.starts.push_back (trade["runTime"].get<std::int64_t>() / 1000);
    return found;
}

// What they bought of is kept for as long as one of them reaches back to it. They know a list by its name.
json changeLists (Service& s, const User& user, const std::function<json ()>& change)
{
    const auto purchases = purchasesOf (user);
    if (purchases.starts.empty())
        return change();
    const auto now = s.now(), begun = *std::min_element (purchases.starts.begin(), purchases.starts.end());
    auto before = listsOf (user);
    const auto answer = change();
    auto after = listsOf (user);
    for (const auto& [name, codes] : after)
        before.try_emplace (name, json::array());
    for (const auto& [name, codes] : before)
        if (after.try_emplace (name, json::array()).first->second != codes)
        {
            auto& former = (*user.data)["formerLists"].emplace (name, json::array()).first.value();
            if (purchases.wereMade (former.empty() ? 0 : former.back()["until"].get<std::int64_t>(), now))
                former.push_back ({ { "until", now }, { "codes", codes } });
            while (! former.empty() && former[0]["until"] <= begun)
                former.erase (former.begin());
        }
    return answer;
}

void setCodes (json& group, const std::vector<std::string>& codes)
{
    group["codes"] = codes;
    count (group, "fullVersion");
}

// The broker channel knows one list: the default group.
json changeDefault (Service& s, const User& user, const std::function<void (std::vector<std::string>&)>& change)
{
    auto* group = findGroup (user, defaultGroup);
    if (group == nullptr)
        return refuse (user ? refusedNoGroup : 4, "msg");
    auto codes = (*group)["codes"].get<std::vector<std::string>>();
    change (codes);
    if (codes.size() > mostStocks)
        return refuse (refusedStocks, "msg");
    return changeLists (s, user, [&]
    {
        setCodes (*group, codes);
        return accepted();
    });
}

}

void getAll (In userId, In token, const Reply& reply)
{
    Service::get().ask ("zxg::getAll", { userId, token }, reply, [&] (Service& s)
    {
        json list = json::array();
        if (const auto user = s.user (userId))
            for (const auto& group : (*user.data)["groups"])
                list.push_back ({ { "groupId", group["id"] }, { "groupName", group["name"] },
                                  { "version", counted (group, "version") },
                                  { "fullVersion", counted (group, "fullVersion") },
                                  { "codes", join (group["codes"]) } });
        return json { { "code", 0 }, { "data", list } };
    });
}

void uploadGroup (In userId, In token, operateType type, int groupId, In name, In version, const Reply& reply)
{
    Service::get().ask ("zxg::uploadGroup", { userId, token, std::to_string (type), std::to_string (groupId), name,
                                              version }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return json { { "code", 4 }, { "data", "用户不存在" } };
        return changeLists (s, user, [&]
        {
            return type == groupAdded   ? addGroup (user, name)
                 : type == groupDeleted ? deleteGroup (user, groupId) : renameGroup (user, groupId, name);
        });
    });
}

void uploadStockList (In userId, In token, int groupId, In codes, const Reply& reply)
{
    Service::get().ask ("zxg::uploadStockList", { userId, token, std::to_string (groupId), codes }, reply,
                        [&] (Service& s)
    {
        const auto user = s.user (userId);
        auto* group = findGroup (user, groupId);
        const auto list = split (codes);
        if (group == nullptr || list.size() > mostStocks)
            return refuse (group == nullptr ? refusedNoGroup : refusedStocks, "message");
        return changeLists (s, user, [&]
        {
            setCodes (*group, list);
            return json { { "code", 0 }, { "version", counted (*group, "fullVersion") }, { "message", "" } };
        });
    });
}

void setGroupSort (In userId, In token, const std::vector<int>& groupIds, const Reply& reply)
{
    std::vector<std::string> order;
    for (int id : groupIds)
        order.push_back (std::to_string (id));
    Service::get().ask ("zxg::setGroupSort", { userId, token, join (order) }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return json { { "code", 4 } };
        const auto place = [&] (const json& group)
        {
            return std::find (groupIds.begin(), groupIds.end(), group["id"].get<int>()) - groupIds.begin();
        };
        auto groups = (*user.data)["groups"].get<std::vector<json>>();
        std::stable_sort (groups.begin(), groups.end(),
                          [&] (const json& a, const json& b) { return place (a) < place (b); });
        (*user.data)["groups"] = groups;
        return json { { "code", 0 } };
    });
}

void getStockList (In userId, In token, int zero, In channel, const Reply& reply)
{
    Service::get().ask ("zxg::getStockList", { userId, token, std::to_string (zero), channel }, reply, [&] (Service& s)
    {
        json items = json::array();
        if (const auto* group = findGroup (s.user (userId), defaultGroup))
            for (const std::string code : (*group)["codes"])
                items.push_back ({ { "status", 1 }, { "scode", code.substr (std::min<std::size_t> (2, code.size())) },
                                   { "marketid", code.starts_with ("SZ") ? 2 : 1 } });
        return json { { "code", 0 }, { "data", { { "items", items } } } };
    });
}

// The program sends the whole list in its order; what stands here besides stays behind it.
void addStock (In userId, In token, const std::vector<std::string>& codes, int zero, In channel, const Reply& reply)
{
    Service::get().ask ("zxg::addStock", { userId, token, join (codes), std::to_string (zero), channel }, reply,
                        [&] (Service& s)
    {
        return changeDefault (s, s.user (userId), [&] (auto& list) { list = split (join (codes) + "," + join (list)); });
    });
}

void removeStock (In userId, In token, const std::vector<std::string>& codes, int zero, In channel, const Reply& reply)
{
    Service::get().ask ("zxg::removeStock", { userId, token, join (codes), std::to_string (zero), channel }, reply,
                        [&] (Service& s)
    {
        return changeDefault (s, s.user (userId), [&] (auto& list)
        {
            for (const auto& code : codes)
                std::erase (list, code);
        });
    });
}

void subscribe (In key, const Reply& reply)  { Service::get().subscribe ("zxg", key, "", reply); }
void unsubscribe (In key)                    { Service::get().unsubscribe ("zxg", key, ""); }

}

//==============================================================================
namespace v1 {

static json& cacheOf (Service& s, const std::string& key)
{
    static const auto pattern = json::parse (R"({ "groups": { "*": [ [ "", "" ] ] } })");
    return s.document ("cache/" + key, pattern, [] { return json { { "groups", json::object() } }; })["groups"];
}

void QNdata_getMyStockGroups (In key, std::vector<std::string>& names)
{
    names.clear();
    Service::get().tell ("QNdata_getMyStockGroups", { key }, [&] (Service& s)
    {
        for (const auto& [name, codes] : cacheOf (s, key).items())
            names.push_back (name);
    });
}

void QNdata_getMyStockInfoWithName (In key, In group, int limit, std::vector<ObjInfo>& out)
{
    out.clear();
    Service::get().tell ("QNdata_getMyStockInfoWithName", { key, group, std::to_string (limit) }, [&] (Service& s)
    {
        const auto& groups = cacheOf (s, key);
        const auto found = groups.find (group);
        if (found == groups.end())
            return;
        for (const auto& stock : *found)
        {
            if (int (out.size()) >= limit)
                return;
            const std::string code = stock[0];
            ObjInfo info;
            QNdata_GetGoodsinfo (info, code, 0);
            if (info.code.empty())                                  // not in the market any more
            {
                info.code = code;
                info.name = info.label = stock[1];
                info.shortCode = code.substr (std::min<std::size_t> (2, code.size()));
            }
            out.push_back (std::move (info));
        }
    });
}

void QNdata_clearMyStockInfo (In key)
{
    Service::get().tell ("QNdata_clearMyStockInfo", { key }, [&] (Service& s) { cacheOf (s, key) = json::object(); });
}

void QNdata_putMyStock (In key, const std::map<std::string, std::vector<Minimal>>& groups)
{
    Service::get().tell ("QNdata_putMyStock", { key }, [&] (Service& s)
    {
        json all = json::object();
        for (const auto& [name, stocks] : groups)
        {
            auto& list = all[name] = json::array();
            for (const auto& stock : stocks)
                list.push_back (json::array ({ stock.code, stock.name }));
        }
        cacheOf (s, key) = std::move (all);
    });
}

}

//==============================================================================
namespace mdlink {

namespace {

// All stages of one direction; changes as fractions, what was won above 0.
struct Stages { int count = 0, won = 0; double product = 1, best = 0, sum = 0; };

void add (Stages& stages, double change, double gain)
{
    ++stages.count;
    stages.product *= 1 + change;
    if (gain > 0)
    {
        ++stages.won;
        stages.sum += gain;
        stages.best = std::max (stages.best, gain);
    }
}

// A rising stage runs from the 5-day average crossing above the 10-day average to the crossing below, a falling stage the
// other way round.
Answer historyOf (Service& service, const std::string& code)
{
    constexpr int days = 250, fewest = 20;
    v1::ObjInfo info;
    v1::QNdata_GetGoodsinfo (info, code, 0);
    const bool isStock = ! info.code.empty() && ! info.isIndex();
    const auto bars = isStock ? service.market().bars (code, days) : std::vector<v1::HisQuote> {};
    if (bars.size() < std::size_t (fewest))
        return json { { "msg", "无数据" }, { "state", false } };

    const auto average = [&] (std::size_t end, std::size_t count)
    {
        double sum = 0;
        for (auto i = end - count; i < end; ++i)
            sum += bars[i].close;
        return sum / double (count);
    };
    Stages rising, falling;
    std::size_t start = 0;                                          // bar of the last crossing; 0 = none yet
    bool wasAbove = average (10, 5) > average (10, 10);
    for (std::size_t i = 11; i <= bars.size(); ++i)
    {
        const bool above = average (i, 5) > average (i, 10);
        if (above == wasAbove && i < bars.size())
            continue;
        if (start > 0)
        {
            const double change = bars[i - 1].close / bars[start].close - 1;
            wasAbove ? add (rising, change, change) : add (falling, change, -change);
        }
        start = i - 1;
        wasAbove = above;
    }
    const auto round = [] (double x) { return std::round (x * 100) / 100; };
    const auto percent = [&] (double part, int of) { return of == 0 ? 0.0 : round (100 * part / of); };
    const auto text = [] (double x)
    {
        char buffer[32];
        std::snprintf (buffer, sizeof buffer, "%.1f", x);
        return std::string (buffer);
    };
    const auto date = [&] (const v1::HisQuote& bar) { return market::dateText (bar.time); };
    return json { { "msg", "成功" }, { "state", true }, { "data", { { "list", json::array ({ {
        { "secCode", code }, { "firstDate", date (bars.front()) }, { "latestDate", date (bars.back()) },
        { "days", bars.size() },
        { "totalEarning", round (100 * (rising.product - 1)) }, { "attackTimes", rising.count },
        { "winRatio", text (percent (rising.won, rising.count)) },
        { "maxEarning", round (100 * rising.best) }, { "avgEarningRatio", percent (rising.sum, rising.won) },
        { "avoidTimes", falling.count },
        { "avoidRatio", text (percent (falling.won, falling.count)) }, { "maxAvoidLoss", round (100 * falling.best) },
        { "avgAvoidLoss", percent (falling.sum, falling.won) } } }) } } } };
}

}

void QNdata_getLiShiShouYiTongJi (In code, const Reply& reply)
{
    Service::get().askLater ("QNdata_getLiShiShouYiTongJi", { code }, reply,
                             [code] (Service& s) { return historyOf (s, code); });
}

}
