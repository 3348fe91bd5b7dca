#include "mdlink/services/Factors.h"

#include <cmath>
#include <sstream>

#include "mdlink/instruments.h"
#include "mdlink/market/TradingDays.h"

namespace mdlink::services {

namespace {

constexpr double none = std::numeric_limits<double>::infinity();
const double unknown = std::nan ("");

// Options are numbered from 1 on each level; a factor's id and those numbers make the id of a leaf.
using Path = std::vector<int>;
constexpr int customOption = 99;
constexpr auto customTitle = "自定义";

std::size_t at (int i)  { return std::size_t (i); }

double growth (const Series& s, int i, int days)
{
    return withoutNoise (100 * (s.close[at (i)] / (days == 1 ? s.reference (i) : s.closeBefore (i, days)) - 1));
}

bool isRise (const Series& s, int i)  { return growth (s, i, 1) > 0; }

double place (const Series& s, int i, const Path& path)
{
    static constexpr int spans[] = { 20, 60, 250 };
    const int days = spans[path[0] - 1];
    if (i + 1 < days)
        return unknown;
    const auto first = s.close.begin() + (i + 1 - days), end = s.close.begin() + (i + 1);
    const auto [low, high] = std::minmax_element (first, end);
    return *high > *low ? 100 * (s.close[at (i)] - *low) / (*high - *low) : unknown;
}

double mainMoney (const Series& s, int i, const Path& path)
{
    static constexpr int spans[] = { 1, 3, 5, 10 };
    const int days = spans[path[0] - 1];
    double sum = 0;
    for (int k = std::max (0, i + 1 - days); k <= i; ++k)
        sum += s.mainNetOn (k);
    return sum;
}

// The market knows no institutions: a figure that is always the same for a stock.
double institutions (const Series& s, int i, const Path& path)
{
    const auto date = market::dateOf (dayTime (s.days[at (i)]));
    unsigned sum = unsigned (path[0]) * 977u + (path[1] == 2 ? 31u * unsigned (date.year * 4 + (date.month - 1) / 3) : 0u);
    for (unsigned char c : s.code)
        sum = sum * 31 + c;
    return double (sum % 80) / 10;
}

double volumeRatio (const Series& s, int i)
{
    return i == s.count() - 1 && ! std::isnan (s.volumeRatio) ? s.volumeRatio : s.volume[at (i)] / s.meanVolumeBefore (i, 5);
}

using Value = double (*) (const Series&, int i, const Path&);

#define VALUE(expression) [] ([[maybe_unused]] const Series& s, [[maybe_unused]] int i, const Path&) -> double { return expression; }

struct Factor
{
    const char* group;
    const char* id;
    const char* title;
    const char* abbr;
    int sectors;                                    // 1 to 3: its options are the sectors of that type
    bool several, andOr;
    const char* unit;                               // of a last option that the user fills in; null = there is none
    int decimals;
    std::vector<std::vector<const char*>> levels;   // titles of the options; the last ones are the tests
    Value value;                                    // with no options: not 0 = holds
    const char* remarks = "";
    int reach = 30, flow = 0;                       // days that the value looks back on; of these, with money flow
    bool amount = false;                            // reads the amount

    bool isLasting () const  { return sectors != 0 || reach == 0; }            // the same on all days
};

const std::vector<Factor>& factors ()
{
    static const std::vector<Factor> table {
        { "选股范围", "1001", "行业板块", "hangYe", 1, true, false, nullptr, 0, {}, nullptr },
        { "选股范围", "1002", "概念板块", "gaiNian", 2, true, true, nullptr, 0, {}, nullptr },
        { "选股范围", "1003", "地域板块", "diYu", 3, true, false, nullptr, 0, {}, nullptr },
        { "选股范围", "1004", "自选股", "ziXuan", 0, false, false, nullptr, 0, {}, nullptr, "", 0 },
        { "价格走势", "2001", "今日涨幅", "zhangFu", 0, true, false, "%", 2, { { "大于0", "大于3%", "大于5%", "小于0" } }, VALUE (growth (s, i, 1)) },
        { "价格走势", "2002", "5日涨幅", "zf5", 0, false, false, "%", 2, { { "大于0", "大于10%", "小于0" } }, VALUE (growth (s, i, 5)) },
        { "价格走势", "2003", "10日涨幅", "zf10", 0, false, false, "%", 2, { { "大于0", "大于10%", "小于0" } }, VALUE (growth (s, i, 10)) },
        { "价格走势", "2004", "20日涨幅", "zf20", 0, false, false, "%", 2, { { "大于0", "大于10%", "小于0" } }, VALUE (growth (s, i, 20)) },
        { "价格走势", "2005", "振幅", "zhenFu", 0, false, false, "%", 2, { { "大于3%", "大于5%" } },
          VALUE (100 * (s.high[at (i)] - s.low[at (i)]) / s.reference (i)) },
        { "价格走势", "2006", "股价位置", "weiZhi", 0, true, true, "%", 0,
          { { "20日", "60日", "250日" }, { "低位", "中位", "高位" } }, place,
          "收盘价在所选期间高低收盘价之间的位置，30%以下为低位，70%以上为高位", 250 },
        { "价格走势", "2007", "均线多头", "duoTou", 0, false, false, nullptr, 0, {}, VALUE (s.average (i, 5) > s.average (i, 10) && s.average (i, 10) > s.average (i, 20)) },
        { "价格走势", "2008", "创60日新高", "xinGao", 0, false, false, nullptr, 0, {},
          VALUE (i >= 59 && s.close[at (i)] > *std::max_element (s.close.begin() + (i - 59), s.close.begin() + i)), "", 60 },
        { "价格走势", "2009", "股价", "guJia", 0, false, false, "元", 2, { { "小于10元", "10元至50元", "大于50元" } }, VALUE (s.close[at (i)]) },
        { "量能与资金", "3001", "换手率", "huanShou", 0, true, false, "%", 2, { { "小于1%", "1%至5%", "大于5%" } }, VALUE (100 * s.volume[at (i)] / s.floatShares) },
        { "量能与资金", "3002", "量比", "liangBi", 0, false, false, "", 2, { { "小于1", "1至2", "大于2" } }, VALUE (volumeRatio (s, i)) },
        { "量能与资金", "3003", "成交额", "chengJiaoE", 0, false, false, "亿", 2, { { "大于1亿", "大于10亿" } }, VALUE (s.amountOn (i)), "", 1, 0, true },
        { "量能与资金", "3004", "放量上涨", "fangLiang", 0, false, false, nullptr, 0, {}, VALUE (isRise (s, i) && volumeRatio (s, i) > 1.5) },
        { "量能与资金", "3005", "主力净额", "zhuLi", 0, true, true, "亿", 2,
          { { "今日", "3日", "5日", "10日" }, { "大于0" } }, mainMoney, "", 10, 10 },
        { "量能与资金", "2194", "机构持仓", "jiGou", 0, true, true, nullptr, 0,
          { { "基金", "社保基金", "券商" }, { "持股比例", "持股变动" }, { ">1%", ">5%" } }, institutions },
        { "估值与财务", "4001", "总市值", "zsz", 0, false, false, "亿", 2, { { "小于100亿", "100亿至500亿", "大于500亿" } }, VALUE (s.close[at (i)] * s.totalShares) },
        { "估值与财务", "4002", "流通市值", "ltsz", 0, false, false, "亿", 2, { { "小于100亿", "100亿至500亿", "大于500亿" } }, VALUE (s.close[at (i)] * s.floatShares) },
        { "估值与财务", "4003", "市盈率", "pe", 0, true, false, "", 2, { { "0至20", "20至50", "大于50" } }, VALUE (s.close[at (i)] / s.eps), "股价与每股收益之比" },
        { "估值与财务", "4004", "市净率", "pb", 0, true, false, "", 2, { { "0至1", "1至3", "大于3" } }, VALUE (s.close[at (i)] / s.navPerShare), "股价与每股净资产之比" },
        { "估值与财务", "4005", "每股收益", "eps", 0, false, false, "元", 2, { { "大于0", "大于1元" } }, VALUE (s.eps), "", 0 },
        { "估值与财务", "4006", "净资产收益率", "roe", 0, false, false, "%", 2, { { "大于0", "大于10%" } }, VALUE (s.roe), "", 0 } };
    return table;
}

#undef VALUE

// The title of an option is its test.
struct Range
{
    double from = -none, to = none;
    bool withFrom = true, withTo = false;

    bool holds (double f) const  { return (withFrom ? f >= from : f > from) && (withTo ? f <= to : f < to); }
};

double number (const std::string& text)
{
    return std::atof (text.c_str()) * (text.find ("亿") != std::string::npos ? 1e8 : 1);
}

std::optional<Range> rangeOf (const std::string& title)
{
    static const std::map<std::string, Range> places { { "低位", { -none, 30 } }, { "中位", { 30, 70, true, true } },
                                                       { "高位", { 70, none, false } } };
    if (const auto found = places.find (title); found != places.end())
        return found->second;
    for (const std::string_view above : { "大于", ">" })
        if (title.starts_with (above))
            return Range { number (title.substr (above.size())), none, false };
    if (title.starts_with ("小于"))
        return Range { -none, number (title.substr (6)) };
    const auto between = title.find ("至");
    return Range { number (title), number (title.substr (between + 3)) };
}

std::string twoDigits (int n)  { return { char ('0' + n / 10), char ('0' + n % 10) }; }

json option (const json& parent, int n, const std::string& title)
{
    return { { "title", title }, { "id", parent["id"].get<std::string>() + twoDigits (n) }, { "pid", parent["id"] },
             { "abbr", parent["abbr"].get<std::string>() + "_" + twoDigits (n) } };
}

void addOptions (json& parent, const Factor& factor, std::size_t level)
{
    json options = json::array();
    const auto& titles = factor.levels[level];
    const bool isLast = level + 1 == factor.levels.size();
    for (int n = 1; n <= int (titles.size()); ++n)
    {
        options.push_back (option (parent, n, titles[at (n - 1)]));
        if (! isLast)
        {
            auto& child = options.back();
            child["hasChild"] = child["mustSelectChild"] = true;
            addOptions (child, factor, level + 1);
        }
    }
    if (isLast && factor.unit != nullptr)
    {
        options.push_back (option (parent, customOption, customTitle));
        options.back().update ({ { "canCustom", true }, { "canCustomUnit", factor.unit },
                                 { "canCustomPointLength", factor.decimals } });
    }
    parent["child"] = std::move (options);
}

json catalogue (const char* firstKey, json groups)  { return { { "code", 0 }, { firstKey, std::move (groups) } }; }

const Factor* findFactor (const std::string& id)
{
    for (const auto& factor : factors())
        if (id.starts_with (factor.id))
            return &factor;
    return nullptr;
}

std::vector<std::string> split (const std::string& text)
{
    std::vector<std::string> parts;
    std::istringstream in (text);
    for (std::string part; std::getline (in, part, ',');)
        if (! part.empty())
            parts.push_back (part);
    return parts;
}

std::string textOf (const json& object, const char* key)
{
    const auto found = object.find (key);
    return found == object.end() ? "" : found->is_string() ? found->get<std::string>() : found->dump();
}

std::function<bool (const Series&, int)> memberTest (std::set<std::string> codes)
{
    const auto shared = std::make_shared<const std::set<std::string>> (std::move (codes));
    return [shared] (const Series& s, int) { return shared->contains (s.code); };
}

std::function<bool (const Series&, int)> listTest (std::vector<Members> lists)
{
    return [lists = std::move (lists)] (const Series& s, int i)
    {
        return std::any_of (lists.begin(), lists.end(), [&] (const Members& list)
        {
            const auto& codes = list.after (s.days.empty() ? 0 : s.days[at (i)]);
            return std::find (codes.begin(), codes.end(), s.code) != codes.end();
        });
    };
}

// The bounds of a custom range are texts, and included; an upper one that is empty or below the lower one means none.
// Numbers stand there when the user's range was not sent.
std::optional<Range> customRange (const json& where)
{
    const auto bound = [&] (const char* key) { return where.contains (key) && where[key].is_string(); };
    if (! bound ("canMinCustom") && ! bound ("canMaxCustom"))
        return {};
    Range range { -none, none, true, true };
    const auto min = textOf (where, "canMinCustom"), max = textOf (where, "canMaxCustom");
    if (! min.empty())
        range.from = std::atof (min.c_str());
    if (! max.empty() && std::atof (max.c_str()) >= range.from)
        range.to = std::atof (max.c_str());
    return range;
}

// One leaf of the catalogue as a test; empty = no such leaf.
std::function<bool (const Series&, int)> leafTest (const std::string& id, const json& where)
{
    const auto* factor = findFactor (id);
    if (factor == nullptr)
        return {};
    Path path;
    for (std::size_t digit = 4; digit + 2 <= id.size(); digit += 2)
        path.push_back (std::atoi (id.substr (digit, 2).c_str()));
    if (factor->sectors != 0)
    {
        std::vector<v1::stBlock> sectors;
        v1::QNdata_GetBlockInfoWithType (factor->sectors, sectors);
        if (path.size() != 1 || path[0] < 1 || path[0] > int (sectors.size()))
            return {};
        const auto& members = sectors[at (path[0] - 1)].stocks;
        return memberTest ({ members.begin(), members.end() });
    }
    if (factor->value == nullptr || path.size() != factor->levels.size())
        return {};
    if (path.empty())
        return [value = factor->value] (const Series& s, int i) { return value (s, i, {}) != 0; };
    for (std::size_t level = 0; level < path.size(); ++level)
    {
        const bool custom = path[level] == customOption && level + 1 == path.size() && factor->unit != nullptr;
        if (! custom && (path[level] < 1 || path[level] > int (factor->levels[level].size())))
            return {};
    }
    const auto range = path.back() == customOption ? customRange (where) : rangeOf (factor->levels.back()[at (path.back() - 1)]);
    if (! range)
        return {};
    return [value = factor->value, path, range = *range] (const Series& s, int i) { return range.holds (withoutNoise (value (s, i, path))); };
}

}

//==============================================================================
json factorCatalogue ()
{
    json groups = json::array();
    for (const auto& factor : factors())
    {
        if (groups.empty() || groups.back()["title"] != factor.group)
            groups.push_back ({ { "title", factor.group }, { "list", json::array() } });
        const bool hasOptions = factor.sectors != 0 || ! factor.levels.empty();
        json entry { { "title", factor.title }, { "id", factor.id }, { "pid", "" }, { "abbr", factor.abbr },
                     { "sectorCode", "" },
                     { "remarks", factor.remarks }, { "blockType", factor.sectors }, { "hasChild", hasOptions },
                     { "mustSelectChild", hasOptions },
                     { "canCustom", factor.unit != nullptr },
                     { "canCustomUnit", factor.unit == nullptr ? "" : factor.unit },
                     { "canCustomPointLength", factor.decimals }, { "childHasMultipleChoices", factor.several },
                     { "hasAndOrShow", factor.andOr },
                     { "defAndOr", factor.sectors == 2 ? 1 : 2 } };
        if (factor.sectors != 0)
        {
            std::vector<v1::stBlock> sectors;
            v1::QNdata_GetBlockInfoWithType (factor.sectors, sectors);
            auto& options = entry["child"] = json::array();
            for (const auto& sector : sectors)
            {
                options.push_back (option (entry, int (options.size()) + 1, sector.blockName));
                options.back()["sectorCode"] = sector.blockId;
            }
        }
        else if (hasOptions)
            addOptions (entry, factor, 0);
        groups.back()["list"].push_back (std::move (entry));
    }
    return catalogue ("data", std::move (groups));
}

struct Priority { const char* group; const char* id; const char* title; const char* abbr; };
constexpr Priority priorities[] = { { "行情", "6001", "涨幅", "zhangFu" }, { "行情", "6002", "成交额", "chengJiaoE" },
                                    { "行情", "6003", "换手率", "huanShouLv" }, { "行情", "6004", "量比", "liangBi" },
                                    { "估值", "6101", "总市值", "zongShiZhi" }, { "估值", "6102", "市盈率", "shiYingLv" } };

json buyPriorityCatalogue ()
{
    json groups = json::array();
    for (const auto& p : priorities)
    {
        if (groups.empty() || groups.back()["title"] != p.group)
            groups.push_back ({ { "title", p.group }, { "list", json::array() } });
        groups.back()["list"].push_back ({ { "id", p.id }, { "pid", "" }, { "title", p.title }, { "abbr", p.abbr },
                                           { "titleType", 0 },
                                           { "hasChild", false }, { "arrangeInOrder", 1 } });
    }
    return catalogue ("data", std::move (groups));
}

Ranking::Ranking (const std::string& sortField) : name (sortField)
{
    struct Row { const char* abbr; double (*value) (const Series&, int); };
    static const Row rows[] = { { "zhangFu", [] (const Series& s, int i) { return growth (s, i, 1); } },
                                { "chengJiaoE", [] (const Series& s, int i) { return s.amountOn (i); } },
                                { "huanShouLv", [] (const Series& s, int i) { return s.volume[at (i)] / s.floatShares; } },
                                { "liangBi", volumeRatio },
                                { "zongShiZhi", [] (const Series& s, int i) { return s.close[at (i)] * s.totalShares; } },
                                { "shiYingLv", [] (const Series& s, int i) { return s.close[at (i)] / s.eps; } } };
    for (const auto& row : rows)
        if (sortField == row.abbr)
            value = row.value;
}

//==============================================================================
namespace {

// On the day on which it is no longer above, as on a chart.
bool crossed (const Series& s, int i, int fast, int slow)
{
    return i > 0 && s.average (i - 1, fast) > s.average (i - 1, slow) && s.average (i, fast) <= s.average (i, slow);
}

struct SellRule { const char* id; const char* title; const char* abbr; const char* parent; bool (*holds) (const Series&, int i); };
constexpr SellRule sellRules[] = {
    { "5001", "均线死叉", "maCross", "", nullptr },
    { "500101", "5日下穿10日", "maCross5_10", "5001", [] (const Series& s, int i) { return crossed (s, i, 5, 10); } },
    { "500102", "10日下穿20日", "maCross10_20", "5001", [] (const Series& s, int i) { return crossed (s, i, 10, 20); } },
    { "5002", "跌破均线", "maBelow", "", nullptr },
    { "500201", "跌破10日", "ma10", "5002", [] (const Series& s, int i) { return s.close[at (i)] < s.average (i, 10); } },
    { "500202", "跌破20日", "ma20", "5002", [] (const Series& s, int i) { return s.close[at (i)] < s.average (i, 20); } },
    { "5003", "创20日新低", "low20", "", [] (const Series& s, int i)
        { return i >= 19 && s.close[at (i)] < *std::min_element (s.close.begin() + (i - 19), s.close.begin() + i); } } };

}

json sellRuleCatalogue ()
{
    json rules = json::array();
    for (const auto& rule : sellRules)
    {
        json entry { { "title", rule.title }, { "id", rule.id }, { "pid", rule.parent }, { "abbr", rule.abbr },
                     { "arrangeInOrder", "1" },
                     { "remarks", "" }, { "type", "0" } };
        if (*rule.parent != 0)
        {
            rules.back()["child"].push_back (std::move (entry));
            continue;
        }
        entry["hasChild"] = rule.holds == nullptr ? 1 : 0;
        if (rule.holds == nullptr)
            entry["child"] = json::array();
        rules.push_back (std::move (entry));
    }
    return catalogue ("data", std::move (rules));
}

// The name of a rule with options means any of them.
bool sellSignal (const std::string& abbr, const Series& s, int i)
{
    for (const auto& rule : sellRules)
        if (abbr == rule.abbr)
        {
            if (rule.holds != nullptr)
                return rule.holds (s, i);
            for (const auto& child : sellRules)
                if (std::string (rule.id) == child.parent && child.holds (s, i))
                    return true;
        }
    return false;
}

//==============================================================================
bool usesLists (const std::string& conditions)  { return conditions.find ("\"1004\"") != std::string::npos; }

const std::vector<std::string>& Members::after (int evening) const
{
    if (former.empty())
        return codes;
    const auto bought = market::days::midnight (market::days::upTo (dayTime (evening)) + 1) + buying;
    for (const auto& [until, then] : former)
        if (bought < until)
            return then;
    return codes;
}

std::optional<Conditions> Conditions::read (const std::string& document, const Groups& groups, std::string* why)
{
    const auto refuse = [&] (const std::string& reason)
    {
        if (why != nullptr)
            *why = reason;
        return std::nullopt;
    };
    const auto root = parseJson (document);
    if (! root.is_object() || ! root.contains ("params") || ! root["params"].is_array())
        return refuse ("参数错误");
    Conditions conditions;
    std::vector<One> costly;                                        // asked last, of whom all else is true
    for (const auto& param : root["params"])
    {
        if (! param.is_object())
            return refuse ("参数错误");
        const int join = std::atoi (textOf (param, "hasAndOr").c_str());
        const bool all = join == 1 || join == 3;
        std::vector<Test> leaves;
        bool lasts = true, isCostly = false;
        json name { join };
        for (const char* key : { "ids", "canMinCustom", "canMaxCustom", "andOrList" })
            name.push_back (param.value (key, json()));
        std::string fault;
        const auto addLeaf = [&] (const std::string& id, const json& where)
        {
            const auto* factor = findFactor (id);
            if (factor == nullptr)
            {
                fault = "选股条件不存在：" + textOf (param, "selectTitle");
                return;
            }
            lasts = lasts && factor->isLasting();
            conditions.reach = std::max (conditions.reach, factor->reach);
            conditions.flow = std::max (conditions.flow, factor->flow);
            isCostly = isCostly || factor->flow > 0 || factor->amount;
            if (std::string (factor->abbr) == "ziXuan")
            {
                std::vector<Members> lists;
                auto names = split (textOf (param, "titles"));
                if (names.empty())
                    names.push_back ("默认");
                for (const auto& name : names)
                {
                    const auto& list = lists.emplace_back (groups (name));
                    lasts = lasts && list.former.empty();
                }
                name.push_back (lists);
                leaves.push_back (listTest (std::move (lists)));
            }
            else if (auto test = leafTest (id, where))
                leaves.push_back (std::move (test));
            else
                fault = std::string ("“") + factor->title + (id.ends_with ("99") && factor->unit != nullptr
                        ? "”的自定义范围不能与其他选项同时选择" : "”没有这个选项");
        };
        if (join >= 3 && param.contains ("andOrList") && param["andOrList"].is_array())
            for (const auto& element : param["andOrList"])
                for (const auto& id : split (textOf (element, "ids")))
                    addLeaf (id, element);
        else
            for (const auto& id : split (textOf (param, "ids")))
                addLeaf (id, param);
        if (! fault.empty() || leaves.empty())
            return refuse (fault.empty() ? "参数错误" : fault);
        Test test = leaves.front();
        if (leaves.size() > 1)
            test = [leaves, all] (const Series& s, int i)
            {
                const auto holds = [&] (const Test& leaf) { return leaf (s, i); };
                return all ? std::all_of (leaves.begin(), leaves.end(), holds) : std::any_of (leaves.begin(), leaves.end(), holds);
            };
        (isCostly ? costly : conditions.parts).push_back ({ name.dump (-1, ' ', false, json::error_handler_t::replace), std::move (test), lasts });
    }
    conditions.parts.insert (conditions.parts.end(), costly.begin(), costly.end());
    if (const auto own = root.find ("selfParams"); own != root.end() && own->is_array())
        for (const auto& param : *own)
            if (param.is_object() && param.value ("abbrs", json()) == "writeTime")
                conditions.time = std::atoll (textOf (param, "value").c_str()) / 1000;
    // From trading days to days of the calendar, with room for holidays and for days on which a share was suspended.
    conditions.reach = conditions.reach * 3 / 2 + 30;
    conditions.flow = conditions.flow == 0 ? 0 : conditions.flow * 3 / 2 + 15;
    return conditions;
}

bool Conditions::mayHold (const Series& s) const
{
    return std::all_of (parts.begin(), parts.end(), [&] (const One& one) { return ! one.lasts || one.test (s, 0); });
}

bool Conditions::holdOn (const Series& s, int i) const
{
    return std::all_of (parts.begin(), parts.end(), [&] (const One& one) { return one.lasts || one.test (s, i); });
}

}
