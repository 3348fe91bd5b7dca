#include "mdlink/services/FirstState.h"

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
    return { { "nextId", 10003 }, { "nextStrategy", 3 }, { "nextTrade", 3 },
             { "users", json::array ({ user ("10001", "80010001", "13800000001"), user ("10002", "80010002", "13800000002") }) },
             { "refreshTokens", json::object() } };
}

static json group (int id, const char* name, std::initializer_list<const char*> codes)
{
    return { { "id", id }, { "name", name }, { "version", 1 }, { "fullVersion", 1 }, { "codes", json (std::vector<std::string> (codes.begin(), codes.end())) } };
}

json firstData (const std::string& userId, std::int64_t now)
{
    const bool first = userId == "10001", demo = first || userId == "10002";
    const auto agreement = [] (const char* title, const char* text, bool isSigned)
    {
        return json { { "agreementTitle", title }, { "effectiveDate", "2024-01-01" }, { "agreementMainText", text }, { "selectStatus", isSigned ? 1 : 0 } };
    };
    json data {
        { "groups", json::array ({ group (1, "默认", {}) }) },
        { "nextGroup", 2 },
        { "agreements", json::array() },
        { "notices", json::array() },
        { "options", json::array() },
        { "report", nullptr } };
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
        for (const auto& [kind, content, before] : { std::tuple { "3", "请在交易前确认您的账户资料已更新", 7200 },
                                                     { "1", "您的账户今日无异常交易行为", 3600 }, { "2", "买入 岚川银行 100股", 60 } })
            data["notices"].push_back ({ { "noticeTime", timeText (now - before) }, { "content", content }, { "kind", kind } });
    }
    return data;
}

}
