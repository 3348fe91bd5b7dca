/*
 * Builds the data the service starts with: one document about the users in common, one for a
 * single user, and the patterns that describe both. firstData puts a user's document together, and
 * there the strategies must come before the trades, because firstTrades makes one trade out of
 * each strategy it is given. User 10001 gets strategies, trades, notices and filled groups, 10002
 * gets agreements, and another id little more than an empty group and the message options. Times
 * are counted back from `now` in trading days, so the dates move with the day of the first start.
 */
#include "mdlink/services/FirstState.h"

#include <map>

#include "mdlink/market/TradingDays.h"

namespace mdlink::services {

using market::timeText;

// "trades": has an account at the broker, which also keeps the password.
json firstUsers ()
{
    const auto user = [] (const char* id, const char* name, const char* phone)
    {
        return json { { "id", id }, { "name", name }, { "phone", phone }, { "nickname", "演示用户" }, { "trades", true } };
    };
    // The counters stand one past the ids given out below: users end at 10002, strategies at s2,
    // trades at t2. Whoever adds a first user, strategy or trade must raise its counter too, or
    // the next new one gets an id that is taken.
    return { { "nextId", 10003 }, { "nextStrategy", 3 }, { "nextTrade", 3 }, { "nextReport", 1 },
             { "users", json::array ({ user ("10001", "80010001", "13800000001"), user ("10002", "80010002", "13800000002") }) },
             { "refreshTokens", json::object() } };
}

// Has the keys that firstUsers writes, so the two change together. `salt?` and `password?` are the
// ones that the first users come without. The text is parsed at the first call and then kept, so
// the reference stays valid.
const json& usersPattern ()
{
    static const auto pattern = json::parse (R"({
        "nextId": 0, "nextStrategy": 0, "nextTrade": 0, "nextReport?": 0, "refreshTokens": { "*": "" },
        "users": [ { "id": "", "name": "", "phone": "", "nickname": "", "trades": true, "salt?": "", "password?": "" } ] })");
    return pattern;
}

// Describes what firstData returns. `formerLists?` is not set there, and `report` starts as null
// until uploadFileReport fills in name and time. An entry of `options` goes by position, not by
// key: id, name, number, in the order that setMsgOption writes.
const json& userPattern ()
{
    static const auto pattern = json::parse (R"({
        "groups": [ { "id": 0, "name": "", "version": 0, "fullVersion": 0, "codes": [ "" ] } ], "nextGroup": 0,
        "formerLists?": { "*": [ { "until": 0, "codes": [ "" ] } ] },
        "agreements": [ { "agreementTitle": "", "effectiveDate": "", "agreementMainText": "", "selectStatus": 0 } ],
        "notices": [ { "noticeTime": "", "content": "", "kind": "" } ],
        "options": [ [ "", "", 0 ] ],
        "report?": { "name": "", "time": 0 },
        "strategies": [ { "id": "", "name": "", "createTime": 0, "updateTime": 0, "userId": "", "shenHeStatus": 0, "reportId": "",
                          "standardLine": "", "tiaoJianTree": "", "huiCeTree": "", "tiaoJianSelectTree": "" } ],
        "trades": [ { "id": "", "jymc": "", "xzlj": 0, "ywlx": 0, "yxzt": 0, "createTime": 0, "runTime": 0, "stopTime": 0,
                      "userid": "", "rateRun": "", "zxfa": "" } ] })");
    return pattern;
}

static json group (int id, const char* name, std::initializer_list<const char*> codes)
{
    // The codes go through a vector so that a group without any becomes the empty array []; an
    // empty brace list would turn into an empty object.
    return { { "id", id }, { "name", name }, { "version", 1 }, { "fullVersion", 1 },
             { "codes", json (std::vector<std::string> (codes.begin(), codes.end())) } };
}

//==============================================================================
static json condition (const char* factor, const char* factorId, const char* group, const char* option, const char* ids,
                       const char* abbrs)
{
    // Joins with ">>" and leaves the mark out when nothing follows. The condition 市盈率 with the
    // option 0至20 becomes 估值与财务>>市盈率>>0至20, while 放量上涨 with an empty option ends as 量能与资金>>放量上涨.
    // The keys for custom limits are added just for conditions that have an option.
    const auto text = [] (const std::string& a, const std::string& b) { return b.empty() ? a : a + ">>" + b; };
    json param { { "selectTitle", factor }, { "selectId", factorId } };
    if (*option != 0)
        param.update ({ { "canMinCustom", 0 }, { "canMaxCustom", 0 }, { "customMinValue", 0 },
                        { "customMaxValue", 0 } });
    param.update ({ { "selectDesc", option }, { "selectFullDesc", text (text (group, factor), option) },
                    { "selectItem", text (text (group, factor), option) },
                    { "hasAndOr", 2 }, { "ids", ids }, { "abbrs", abbrs },
                    { "titles", option } });
    return param;
}

// Two sets of rules in one: with `byTime` a holding of 5 days, profit, fall-back and loss limits
// of 10, 5 and -7; without it 10 days, the signal maCross, and limits at the two ends of the
// 32-bit range. Many numbers are kept as text, so a change must keep the type of each value. The
// zeros in startTime and endTime are replaced in firstStrategies.
static json rules (const char* sortField, bool byTime)
{
    json r { { "buyDateMark", 0 }, { "buyDate", "" }, { "buyTime", "开盘买入" }, { "buyTimeMark", "0" },
             { "holdingPeriod", byTime ? "5" : "10" },
             { "holdingLimit", 5 }, { "singleDayBuyLimit", 2 }, { "signalsSales", byTime ? 0 : 1 },
             { "stopProfitLossSales", byTime },
             { "takeProfit", byTime ? "10" : "2147483647" }, { "fallBack", byTime ? "5" : "0" },
             { "stopLoss", byTime ? "-7" : "-2147483648" }, { "fallBackSales", byTime ? 1 : 0 },
             { "fallBackPoint", byTime ? "5" : "0" }, { "tradingPosition", 0 }, { "positionRatio", 10 }, { "maximumPosition", 2 },
             { "sortField", sortField }, { "sort", "desc" },
             { "type", 2 }, { "initialCapital", 100000 }, { "startTime", 0 }, { "endTime", 0 },
             { "signalsSalesItem", byTime ? "" : "maCross" },
             { "signalsSalesItemCondition", 2 }, { "conditionText", "" } };
    return r;
}

// What the detail page shows of the rules.
static std::string shownRules (const char* priority, const char* period, const char* signal, const char* limits)
{
    // A row with an empty value is dropped, except 卖出信号, which stays even when empty. So s1, which
    // has no signal, still gets all eight rows, and s2, which has no limits, gets seven. The key
    // is made a std::string for the comparison because two char pointers would compare by address.
    json lines = json::array();
    for (const auto& [key, value] : std::initializer_list<std::pair<const char*, const char*>> {
             { "买入优先级", priority }, { "买入时机", "开盘买入" }, { "单次最大买入", "2只" }, { "持仓上限", "5只" }, { "单股最大仓位", "20%" },
             { "持有天数", period }, { "卖出信号", signal }, { "止盈止损", limits } })
        if (*value != 0 || std::string (key) == "卖出信号")
            lines.push_back ({ { "key", key }, { "value", value } });
    return json { { "stockFilter", nullptr },
                  { "transactionModel", { { "title", "交易模型" }, { "child", lines } } } }.dump();
}

static json firstStrategies (const std::string& userId, std::int64_t now)
{
    constexpr int age = 120;                                       // trading days
    // Ten o'clock on the day 120 trading days back. The maximum with 0 keeps the index within the
    // calendar: 500 gives 380, but 80 gives 0 and not -40.
    const auto created = market::days::midnight (std::max (0, market::days::upTo (now) - age)) + market::clock (10, 0);
    const auto strategy = [&] (const char* id, const char* name, json params, json r, const std::string& shown)
    {
        const auto own = json::array ({ { { "ids", 66001 }, { "abbrs", "writeTime" }, { "titles", "日期" },
                                          { "value", created * 1000 } },
                                        { { "ids", 66002 }, { "abbrs", "periodicalReport" }, { "titles", "定期报告" },
                                          { "value", "最新" } },
                                        { { "ids", 66004 }, { "abbrs", "zhangDieFu" }, { "titles", "排序" },
                                          { "value", "desc" } } });
        // The tested period begins another 120 trading days before the strategy was made and ends
        // at the midnight of that day. Both stay in seconds, while createTime and updateTime are
        // multiplied to milliseconds.
        r["startTime"] = market::days::midnight (std::max (0, market::days::upTo (created) - age));
        r["endTime"] = market::midnightOf (created);
        // The three trees are stored as JSON text inside the document, which is why they are
        // dumped here: the pattern has strings in their places.
        return json { { "id", id }, { "name", name }, { "createTime", created * 1000 },
                      { "updateTime", created * 1000 }, { "userId", userId },
                      { "shenHeStatus", 0 }, { "standardLine", "4" }, { "reportId", id },
                      { "tiaoJianTree", json { { "params", std::move (params) }, { "selfParams", own },
                                               { "pageSize", 100000 }, { "pageNum", 1 } }.dump() },
                      { "huiCeTree", r.dump() }, { "tiaoJianSelectTree", shown } };
    };
    // What shownRules is given is written by hand and not derived from rules(), so both must be
    // changed together: 5天 belongs to the holdingPeriod "5", the 10%, 5% and -7% to the limits set
    // by `byTime`, and 均线死叉 to maCross.
    return json::array ({
        strategy ("s1", "低估值反弹", json::array ({ condition ("市盈率", "4003", "估值与财务", "0至20", "400301", "pe_01"),
                                                    condition ("今日涨幅", "2001", "价格走势", "大于0", "200101",
                                                               "zhangFu_01") }),
                  rules ("zhangFu", true), shownRules ("涨幅由大到小", "5天", "", "收益率>=10%时继续持有,直到最高收益回落5%时卖出,收益率<= -7%卖出,最高点回落5%卖出")),
        strategy ("s2", "放量突破", json::array ({ condition ("放量上涨", "3004", "量能与资金", "", "3004", "fangLiang"),
                                                  condition ("均线多头", "2007", "价格走势", "", "2007", "duoTou") }),
                  rules ("liangBi", false), shownRules ("量比由大到小", "10天", "均线死叉", "")) });
}

static json firstTrades (const std::string& userId, std::int64_t now, const json& strategies)
{
    // Sixty trading days back is later than the 120 of firstStrategies, so with a long enough
    // calendar the trade starts after its strategy was made.
    const auto running = market::days::midnight (std::max (0, market::days::upTo (now) - 60)) + market::clock (9, 30);
    json trades = json::array();
    for (const auto& strategy : strategies)
    {
        // Asked before the push, so it is true for the first strategy alone. That one becomes t1,
        // which runs and has a runTime; the second becomes t2, which has not been started. Without
        // strategies the result is an empty array.
        const bool first = trades.empty();
        trades.push_back ({ { "id", first ? "t1" : "t2" }, { "jymc", strategy["name"].get<std::string>() + "交易" },
                            { "xzlj", 1 }, { "ywlx", 1 },
                            { "yxzt", first ? 1 : 0 }, { "createTime", strategy["createTime"] },
                            { "runTime", first ? running * 1000 : 0 },
                            { "userid", userId }, { "rateRun", "分钟" }, { "zxfa", strategy["id"] }, { "stopTime", 0 } });
    }
    return trades;
}

//==============================================================================
json firstData (const std::string& userId, std::int64_t now)
{
    const bool first = userId == "10001", demo = first || userId == "10002";
    const auto agreement = [] (const char* title, const char* text, bool isSigned)
    {
        return json { { "agreementTitle", title }, { "effectiveDate", "2024-01-01" }, { "agreementMainText", text },
                      { "selectStatus", isSigned ? 1 : 0 } };
    };
    json data {
        { "groups", json::array ({ group (1, "默认", {}) }) },
        { "nextGroup", 2 },
        { "agreements", json::array() },
        { "notices", json::array() },
        { "options", json::array() },
        { "report", nullptr },
        { "strategies", first ? firstStrategies (userId, now) : json::array() } };
    // Must follow the line that fills in the strategies, since names, ids and creation times are
    // taken from there.
    data["trades"] = firstTrades (userId, now, data["strategies"]);
    // 10001 starts with the first agreement unsigned and the second signed; 10002 has signed both.
    if (demo)
        data["agreements"] = json::array ({
            agreement ("用户服务协议", "本协议约定您使用本软件查看行情、管理自选股和提交委托时双方的权利与义务。使用本软件即表示您已阅读并同意本协议的全部内容。", ! first),
            agreement ("风险揭示书", "证券投资有风险。历史业绩和回测结果不代表未来收益，您应当根据自身的财务状况和风险承受能力独立作出投资决定。", true) });
    for (const auto& [id, name] : { std::pair { "1", "合规风控" }, { "2", "成交消息" }, { "3", "变更报告" }, { "4", "策略通知" } })
        data["options"].push_back ({ id, name, 1 });
    if (first)
    {
        data["groups"] = json::array ({ group (1, "默认", { "SH600000", "SZ000001", "SZ300001", "SH688001" }),
                                        group (2, "观察", { "SH600001", "SZ000002", "SZ002001" }) });
        data["nextGroup"] = 3;
        constexpr auto opening = market::clock (9, 30);
        // The opening is taken off before the day is looked up, so that a day counts from 9:30 on.
        // At 9:00 the time asked for is 23:30 of the day before, and the purchase is not dated
        // into the future; at 10:00 it is 0:30 of the same day.
        const auto opened = market::days::midnight (std::max (0, market::days::upTo (now - opening))) + opening;
        // Sorted by time because requestXxzxData reads the notices from the back to show the
        // newest first. Where the purchase falls depends on the hour: at 10:00 on a trading day
        // the times are 8:00, 9:00 and 9:30, at 15:00 they are 9:30, 13:00 and 14:00.
        std::multimap<std::int64_t, std::pair<const char*, const char*>> notices {
            { now - 7200, { "3", "请在交易前确认您的账户资料已更新" } }, { now - 3600, { "1", "您的账户今日无异常交易行为" } }, { opened, { "2", "买入 岚川银行 100股" } } };
        for (const auto& [time, notice] : notices)
            data["notices"].push_back ({ { "noticeTime", timeText (time) }, { "content", notice.second }, { "kind", notice.first } });
    }
    return data;
}

}
