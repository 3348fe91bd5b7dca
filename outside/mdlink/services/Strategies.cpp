// The users' selection strategies, and the trades that run them.

#include "mdlink/strategy.h"

#include "mdlink/services/Runs.h"

using namespace mdlink::services;

namespace {

constexpr std::size_t most = 100;
constexpr int mostRunning = 5;

enum Refusal { refusedArguments = 1, refusedName, refusedCount, refusedUnknown, refusedTraded, refusedSecondTrade };

json refuse (Refusal reason)
{
    static const char* const texts[] = { "", "参数错误", "名称已存在", "数量已达上限", "记录不存在", "该策略已创建策略交易，不能删除！", "该策略已有策略交易" };
    return refused (reason, texts[reason]);
}

json* find (json& list, const char* key, const std::string& value)
{
    for (auto& entry : list)
        if (entry[key] == value)
            return &entry;
    return nullptr;
}

bool isGoodName (const std::string& name)
{
    std::size_t characters = 0;
    for (unsigned char c : name)
        characters += (c & 0xC0) != 0x80;
    return characters >= 1 && characters <= 20;
}

// The count begins anew when the list of users was lost, but never with what stands in this user's list.
std::string newId (Service& s, const char* prefix, const char* counter, json* list = nullptr)
{
    int next = s.users().value (counter, 1);
    std::string id;
    do
        id = prefix + std::to_string (next++);
    while (list != nullptr && find (*list, "id", id) != nullptr);
    s.users()[counter] = next;
    return id;
}

// Why the documents cannot be carried out; "" = they can.
std::string faultOf (const User& user, const std::string& conditions, const std::string& rules)
{
    std::string why;
    read (planOf (user, { { "tiaoJianTree", conditions }, { "huiCeTree", rules } }), &why);
    return why;
}

std::int64_t milliseconds (Service& s)  { return s.now() * 1000; }

// Everybody who follows the user's strategies hears of the change; who made it knows his own address.
void announce (Service& s, const User& user, const char* type, const std::string& mac)
{
    s.afterwards ([&s, id = user.id(), text = "data:" + json { { "type", type }, { "dk", mac } }.dump()] { s.push ("xgcl", id, text); });
}

}

namespace strategy_mgr {

void getStrategyList (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("strategy_mgr::getStrategyList", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        return json { { "code", 0 }, { "data", user ? (*user.data)["strategies"] : json::array() } };
    });
}

void saveStrategy (In userId, In userName, In token, In name, unsigned kind, In tiaoJianTree, In huiCeTree,
                   In tiaoJianSelectTree,
                   In standardLine, In mac, const Reply& reply)
{
    Service::get().ask ("strategy_mgr::saveStrategy",
                        { userId, userName, token, name, std::to_string (kind), tiaoJianTree, huiCeTree,
                                                        tiaoJianSelectTree, standardLine, mac }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refuse (refusedUnknown);
        if (! isGoodName (name))
            return refuse (refusedArguments);
        if (const auto why = faultOf (user, tiaoJianTree, huiCeTree); ! why.empty())
            return refused (refusedArguments, why.c_str());
        auto& list = (*user.data)["strategies"];
        auto* strategy = find (list, "name", name);
        if (strategy == nullptr)
        {
            if (list.size() >= most)
                return refuse (refusedCount);
            const auto id = newId (s, "s", "nextStrategy", &list);
            list.push_back ({ { "id", id }, { "name", name }, { "createTime", milliseconds (s) }, { "updateTime", 0 },
                              { "userId", userId },
                              { "shenHeStatus", 0 }, { "standardLine", "" }, { "reportId", id } });
            strategy = &list.back();
        }
        strategy->update ({ { "updateTime", milliseconds (s) }, { "standardLine", standardLine },
                            { "tiaoJianTree", tiaoJianTree },
                            { "huiCeTree", huiCeTree }, { "tiaoJianSelectTree", tiaoJianSelectTree } });
        announce (s, user, "strategy", mac);
        json data = json::object();
        for (const char* key : { "id", "name", "createTime", "shenHeStatus", "reportId", "userId" })
            data[key] = (*strategy)[key];
        return json { { "code", 0 }, { "data", data } };
    });
}

void delStrategy (In userId, In userName, In token, In strategyId, In mac, const Reply& reply)
{
    Service::get().ask ("strategy_mgr::delStrategy", { userId, userName, token, strategyId, mac }, reply,
                        [&] (Service& s)
    {
        const auto user = s.user (userId);
        auto* strategy = user ? find ((*user.data)["strategies"], "id", strategyId) : nullptr;
        if (strategy == nullptr)
            return refuse (refusedUnknown);
        if (find ((*user.data)["trades"], "zxfa", strategyId) != nullptr)
            return refuse (refusedTraded);
        auto& list = (*user.data)["strategies"];
        list.erase (list.begin() + (strategy - &list[0]));
        announce (s, user, "strategy", mac);
        return accepted();
    });
}

// The reply names the report; an event tells when it is ready.
void doBackTest (In userId, In userName, In token, In conditions, In rules, In mac, const Reply& reply)
{
    Service::get().ask ("strategy_mgr::doBackTest", { userId, userName, token, conditions, rules, mac }, reply,
                        [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refuse (refusedUnknown);
        if (const auto why = faultOf (user, conditions, rules); ! why.empty())
            return refused (refusedArguments, why.c_str());
        const auto id = newId (s, "b", "nextReport");
        s.afterwards ([&s, plan = planOf (user, { { "tiaoJianTree", conditions }, { "huiCeTree", rules } }), id, owner = user.name(),
                       user = userId, mac = mac]
        {
            s.later (Service::slow, [=] (Service& s)
            {
                const auto run = runOf (s, plan);
                if (s.isEnding())
                    return;
                if (run != nullptr)
                    keepReport (owner, id, run);
                const json content { { "reportId", id }, { "status", run != nullptr ? 1 : 2 } };
                s.push ("xgcl", user, "data:" + json { { "type", "huice" }, { "dk", mac },
                                                       { "content", content.dump() } }.dump());
            });
        });
        return json { { "code", 0 }, { "data", { { "backtesDocID", id } } } };
    });
}

}

//==============================================================================
namespace tradeStrategy_mgr {

namespace {

void stop (Service& s, const User& user, json& trade)
{
    if (trade["yxzt"] != 1)
        return;
    s.books().cancelOrdersOf (user.name(), trade["zxfa"]);         // first: it fails when the account cannot be read
    trade["yxzt"] = 0;
    trade["stopTime"] = milliseconds (s);
}

// What is wrong with a trade that is new (no id) or changed; 0 = nothing.
int faultOf (const User& user, const std::string& id, const std::string& name, const std::string& strategy)
{
    auto& trades = (*user.data)["trades"];
    const auto isOther = [&] (const json* trade) { return trade != nullptr && (*trade)["id"] != id; };
    return ! isGoodName (name) ? refusedArguments
         : isOther (find (trades, "jymc", name)) ? refusedName
         : find ((*user.data)["strategies"], "id", strategy) == nullptr ? refusedUnknown
         : isOther (find (trades, "zxfa", strategy)) ? refusedSecondTrade : 0;
}

}

void getStrategyList (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("tradeStrategy_mgr::getStrategyList", { userId, userName, token }, reply, [&] (Service& s)
    {
        json list = json::array();
        if (const auto user = s.user (userId))
            for (const auto& trade : (*user.data)["trades"])
            {
                list.push_back (trade);
                list.back().erase ("stopTime");
            }
        return json { { "code", 0 }, { "data", list } };
    });
}

void addStrategy (In userId, In userName, In token, In jymc, unsigned xzlj, unsigned ywlx, In zxfa, In mac,
                  const Reply& reply)
{
    Service::get().ask ("tradeStrategy_mgr::addStrategy",
            { userId, userName, token, jymc, std::to_string (xzlj), std::to_string (ywlx), zxfa, mac }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refuse (refusedUnknown);
        auto& trades = (*user.data)["trades"];
        if (const int fault = faultOf (user, "", jymc, zxfa); fault != 0 || trades.size() >= most)
            return refuse (fault != 0 ? Refusal (fault) : refusedCount);
        const auto id = newId (s, "t", "nextTrade", &trades);
        trades.push_back ({ { "id", id }, { "jymc", jymc }, { "xzlj", xzlj }, { "ywlx", ywlx }, { "yxzt", 0 },
                            { "createTime", milliseconds (s) },
                            { "runTime", 0 }, { "userid", userId }, { "rateRun", "分钟" }, { "zxfa", zxfa },
                            { "stopTime", 0 } });
        announce (s, user, "change", mac);
        return json { { "code", 0 },
                      { "data", { { "id", id }, { "jymc", jymc }, { "createTime", trades.back()["createTime"] },
                                  { "userId", userId } } } };
    });
}

void modifyStrategy (In userId, In userName, In token, In id, In jymc, unsigned xzlj, unsigned ywlx, In zxfa, In mac,
                     const Reply& reply)
{
    Service::get().ask ("tradeStrategy_mgr::modifyStrategy", { userId, userName, token, id, jymc, std::to_string (xzlj),
            std::to_string (ywlx), zxfa, mac }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        auto* trade = user ? find ((*user.data)["trades"], "id", id) : nullptr;
        if (trade == nullptr)
            return refuse (refusedUnknown);
        if (const int fault = faultOf (user, id, jymc, zxfa))
            return refuse (Refusal (fault));
        if ((*trade)["zxfa"] != zxfa)                               // it begins anew, with its orders
        {
            s.books().passOrders (user.name(), (*trade)["zxfa"], zxfa);
            trade->update ({ { "runTime", (*trade)["yxzt"] == 1 ? milliseconds (s) : 0 }, { "stopTime", 0 } });
        }
        trade->update ({ { "jymc", jymc }, { "xzlj", xzlj }, { "ywlx", ywlx }, { "zxfa", zxfa } });
        announce (s, user, "change", mac);
        return accepted();
    });
}

void delStrategy (In userId, In userName, In token, const std::vector<std::pair<std::string, std::string>>& idAndZxfa,
                  In mac, const Reply& reply)
{
    std::string ids;
    for (const auto& [id, strategy] : idAndZxfa)
        ids.append (ids.empty() ? "" : ",").append (id);
    Service::get().ask ("tradeStrategy_mgr::delStrategy", { userId, userName, token, ids, mac }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refuse (refusedUnknown);
        auto& trades = (*user.data)["trades"];
        for (const auto& [id, strategy] : idAndZxfa)
            if (find (trades, "id", id) == nullptr)
                return refuse (refusedUnknown);
        for (const auto& [id, strategy] : idAndZxfa)
            if (auto* trade = find (trades, "id", id))
            {
                stop (s, user, *trade);
                s.books().passOrders (user.name(), (*trade)["zxfa"], "");
                trades.erase (trades.begin() + (trade - &trades[0]));
            }
        announce (s, user, "change", mac);
        return accepted();
    });
}

void oprStrategy (In userId, In userName, In token, In id, unsigned start, In mac, const Reply& reply)
{
    Service::get().ask ("tradeStrategy_mgr::oprStrategy", { userId, userName, token, id, std::to_string (start), mac },
                        reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        auto* trade = user ? find ((*user.data)["trades"], "id", id) : nullptr;
        if (trade == nullptr)
            return refuse (refusedUnknown);
        if (start == 0)
            stop (s, user, *trade);
        else if ((*trade)["yxzt"] != 1)
        {
            const auto& trades = (*user.data)["trades"];
            if (std::count_if (trades.begin(), trades.end(),
                               [] (const json& t) { return t["yxzt"] == 1; }) >= mostRunning)
                return refuse (refusedCount);
            (*trade)["yxzt"] = 1;
            (*trade)["runTime"] = milliseconds (s);
        }
        announce (s, user, "change", mac);
        return start == 0 ? accepted() : json { { "code", 0 }, { "data", { { "runTime", (*trade)["runTime"] } } } };
    });
}

void stopAllStrategy (In userId, In userName, In token, const Reply& reply)
{
    Service::get().ask ("tradeStrategy_mgr::stopAllStrategy", { userId, userName, token }, reply, [&] (Service& s)
    {
        const auto user = s.user (userId);
        if (! user)
            return refuse (refusedUnknown);
        for (auto& trade : (*user.data)["trades"])
            stop (s, user, trade);
        announce (s, user, "change", "");
        return accepted();
    });
}

}
