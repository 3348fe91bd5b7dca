// News of a stock, and the pools of stocks that rose most.

#include <cstdio>

#include <nlohmann/json.hpp>

#include "mdlink/instruments.h"
#include "mdlink/market/Requests.h"
#include "mdlink/market/TradingDays.h"

namespace mdlink::market {

namespace {

constexpr int newsDays = 250, poolSize = 20, holdingDays = 5, oldestPool = 250;

using Items = std::list<std::pair<std::string, std::string>>;

// For an address.
std::string escaped (const std::string& text)
{
    std::string all;
    char byte[4];
    for (const unsigned char c : text)
        all.append (byte, std::size_t (std::snprintf (byte, sizeof byte, "%%%02X", c)));
    return all;
}

// Latest first. Some come before the market opens, some in the evening; none before its time.
Items newsOn (const Instrument& i, std::uint64_t key, std::int64_t midnight, std::int64_t now)
{
    struct Kind { const char* title; const char* page; };
    constexpr auto article = "10/xw/news.html", notice = "10/gg/notice.html";
    static constexpr Kind kinds[] = {
        { "获机构调研", article },             { "关于召开股东大会的公告", notice },     { "所在行业景气回升", article },
        { "业绩预告", notice },                { "拟增加科技投入", article },           { "关于股份回购进展的公告", notice },
        { "举行投资者交流会", article },       { "关于签订重大合同的公告", notice },     { "管理层谈明年计划", article },
        { "董事会决议公告", notice },          { "获多家券商关注", article },           { "关于获得政府补助的公告", notice },
        { "与高校共建实验室", article },       { "关于持股5%以上股东减持计划的公告", notice }, { "融资余额近期上升", article },
        { "关于变更会计师事务所的公告", notice } };
    std::vector<std::int64_t> times;
    for (std::uint64_t n = 0; n < 1 + std::uint64_t (3 * u (key, 1)); ++n)
        times.push_back (midnight + clock (7, 30) + 60 * int (840 * u (key, 3 + n)));
    std::sort (times.begin(), times.end());
    Items items;
    for (std::size_t n = 0; n < times.size() && times[n] <= now; ++n)
    {
        const auto& kind = kinds[(std::size_t (double (std::size (kinds)) * u (key, 2)) + 5 * n) % std::size (kinds)];
        const auto title = i.name + kind.title;
        items.emplace_front (title, std::string ("#localfile#/") + kind.page + "?code=" + i.code + "&day="
                                        + timeText (times[n]).substr (0, 16).replace (10, 1, "%20") + "&n=" + std::to_string (n + 1)
                                        + "&title=" + escaped (title));
    }
    return items;
}

v1::NewsAnswer newsOf (const Moment& now, std::int64_t time, const std::string& code)
{
    v1::NewsAnswer answer;
    const auto* i = now.world->find (code);
    if (i == nullptr || i->isIndex())
        return answer;
    const auto key = now.world->prices().keyOf (i->code + "news");
    const auto add = [&] (std::int64_t midnight, std::uint64_t day)
    {
        if (auto items = newsOn (*i, mix (key + day), midnight, time); ! items.empty())
            answer[std::uint64_t (midnight) * 1000] = std::move (items);
    };
    for (int day = std::max (i->firstDay, now.phase.day - newsDays + 1); day <= now.phase.day; ++day)
        if (u (key, std::uint64_t (day)) < 0.04)
            add (days::midnight (day), std::uint64_t (day));
    const auto today = days::midnight (now.phase.day);
    add (today - dateOf (today).weekday * 86400, 0);                  // a Sunday: no bar shows it
    return answer;
}

double round2 (double x)  { return std::round (x * 100) / 100; }
double round4 (double x)  { return std::round (x * 10000) / 10000; }

// The shares that had risen most in five days when trade ended `back` trading days before the world's data day, bought at
// the beginning of the rise. Sold at that end, or still held at the last price.
std::string poolOf (const World& world, const Phase& phase, int back, bool sold)
{
    struct Row { double growth; int index; };
    std::vector<Row> rows;
    for (int i = 0; i < int (world.instruments().size()) && world.at (i).isShareA(); ++i)
    {
        double growth = 1;
        for (int b = back; b < back + holdingDays; ++b)
            if (const Day& d = world.past (i, b); d.shape != nullptr)
                growth *= double (d.close()) / double (d.ref);
        if (! world.today (i).suspended())
            rows.push_back ({ growth, i });
    }
    const auto count = std::min (rows.size(), std::size_t (poolSize));
    std::partial_sort (rows.begin(), rows.begin() + std::ptrdiff_t (count), rows.end(), [] (const Row& a, const Row& b)
    {
        return a.growth != b.growth ? a.growth > b.growth : a.index < b.index;
    });

    const int end = phase.day - back;
    const auto closing = [] (int day) { return timeText (days::midnight (std::max (0, day)) + clock (15, 0)); };
    nlohmann::ordered_json list = nlohmann::ordered_json::array();
    for (std::size_t r = 0; r < count; ++r)
    {
        const Live live (world, phase, rows[r].index);
        const auto& i = live.instrument;
        const double reference = back == 0 ? i.price (live.day.close()) : live.preClose();
        const double cost = round2 (reference / rows[r].growth), price = live.last();
        list.push_back ({ { "secCode", i.code }, { "presentPrice", price }, { "zhangfu", round2 (live.changeRatio()) },
                          { "hugeNet1Day", live.mainNet() }, { "hugeNet3Day", live.mainNet3Day() },
                          { "hugeNet5Day", live.mainNet5Day() },
                          { "sectorStrength", round2 (Live (world, phase, i.sectors.front()).changeRatio()) },
                          { "flag", 1 },
                          { "cost_price", cost }, { "incomeRatio", round4 (price / cost - 1) },
                          { "holdingDays", holdingDays + back },
                          { "positionRatio", 0.05 }, { "buyTime", closing (end - holdingDays) },
                          { "sellTime", sold ? closing (end) : "" },
                          { "yingkui", round2 ((price - cost) * 1000) } });
    }
    return nlohmann::ordered_json { { "creatTime", closing (end) }, { "stockList", list } }.dump();
}

}

}

namespace v1 {

void QNdata_getNews (const std::string& code,
                     const std::function<void (const std::string&, const NewsAnswer&)>& callback)
{
    using namespace mdlink::market;
    using Record = std::pair<std::string, NewsAnswer>;
    if (callback == nullptr)
        return;
    auto& market = BuiltInMarket::get();
    market.answer<Record> ({ 0, "QNdata_getNews", code, {} },
        [callback, code] (const Record& r, mdlink::getter_indicator) { callback (r.first.empty() ? code : r.first, r.second); },
        [code, now = market.moment(), time = market.now()] { return std::pair (Record (code, newsOf (now, time, code)), mdlink::indicatorDone); });
}

}

namespace xldj {

using namespace mdlink::market;

void getResult (const mdlink::ServiceCallback& callback)
{
    answerText ("xldj::getResult", "", callback, [now = BuiltInMarket::get().moment()]
    {
        return std::pair (poolOf (*now.world, now.phase, now.phase.status == statusClosed ? 0 : 1, false),
                          mdlink::indicatorDone);
    });
}

void getResultToBack (int resultId, const mdlink::ServiceCallback& callback)
{
    answerText ("xldj::getResultToBack", "", callback,
                [resultId, &market = BuiltInMarket::get(), now = BuiltInMarket::get().moment()]
    {
        const int day = now.phase.day - resultId;
        if (resultId < 1 || resultId > oldestPool || day < 0)
            return std::pair (std::string ("{\"stockList\":[]}"), mdlink::indicatorDone);
        return std::pair (poolOf (*market.worldAsOf (day), days::endOf (day), 0, true), mdlink::indicatorDone);
    });
}

}
