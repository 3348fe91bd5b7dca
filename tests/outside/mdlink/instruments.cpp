// Instruments, search, trading days, news, pools, and what is kept between runs.

#include "Market.h"

#include <filesystem>
#include <fstream>
#include <map>

#include "mdlink/market/Clock.h"

using namespace test;

namespace {

struct Instruments : Market {};

std::string codes (const std::vector<v1::ObjInfo>& list)
{
    std::string all;
    for (const auto& info : list)
        all += (all.empty() ? "" : " ") + info.code;
    return all;
}

TEST_F (Instruments, Search)
{
    v1::QNdata_updateFunctionKeyInfo ({ "60", "61" }, { "沪深A股涨幅排名", "上证A股涨幅排名" }, 9001);
    v1::QNdata_updateFormulaInfo ({ "MACD", "LC" }, { "MACD", "量差" }, 9002);
    struct Row { const char* text; int limit, mask; const char* found; };
    for (const auto& row : std::initializer_list<Row> {
             { "60", 4, 63, "60 SH600000 SH600001 SH600002" }, { "60", 2, 57, "SH600000 SH600001" }, { "lcyh", 1, 1, "SH600000" },
             { "岚川银行", 5, 63, "SH600000 SH900901" }, { "sh6000", 1, 63, "SH600000" }, { " \u3000600000\u00a0\r\n", 1, 63, "SH600000" }, { "000001", 3, 63, "SZ000001 SH000001" },
             { "000001", 3, 1, "SZ000001" }, { "bk110001", 5, 63, "BK110001" }, { "macd", 5, 63, "MACD" }, { "", 5, 63, "" }, { "LC", 1, 4, "量差" } })
        EXPECT_EQ (codes (v1::QNdata_SpiritChange (row.text, row.limit, row.mask)), row.found) << row.text << " " << row.mask;
    v1::QNdata_updateFunctionKeyInfo ({}, {}, 9001);
    EXPECT_EQ (codes (v1::QNdata_SpiritChange ("60", 1, 63)), "SH600000");
}

// Else a buyer could not tell by the name which one he buys.
TEST (ShareNames, TellAllSharesApart)
{
    const BuiltInMarket market ("2024-01-05 10:30:00", 5000);
    std::map<std::string, std::string> codesByName;
    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    for (const auto& code : shares.stocks)
    {
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        const auto [first, isNew] = codesByName.emplace (info.name, code);
        EXPECT_TRUE (isNew) << info.name << " is " << code << " and " << first->second;
    }
    EXPECT_GT (codesByName.size(), 4000u);
}

TEST_F (Instruments, NeighboursStayOnTheirBoard)
{
    struct Row { const char* code; int step; const char* found; };
    for (const auto& row : std::initializer_list<Row> {
             { "SH600000", 0, "SH600000" }, { "SH600000", 1, "SH600001" }, { "SH600000", -1, "" }, { "SH600079", 1, "SH603001" }, { "SZ000002", -1, "SZ000001" },
             { "SZ300036", 1, "SZ301001" }, { "SH000001", 1, "SH000016" }, { "BK110020", 1, "" }, { "nothing", 1, "" } })
    {
        v1::ObjInfo info;
        info.name = "earlier";
        v1::QNdata_GetGoodsinfo (info, row.code, row.step);
        EXPECT_EQ (info.code, row.found) << row.code;
        EXPECT_EQ (info.name.empty(), info.code.empty()) << row.code;
    }
}

TEST_F (Instruments, CalendarEndsWithTheDataDay)
{
    const auto days = [] { return text ([] (const auto& reply) { calendar::QNdata_getCalendarData ("2023-12-30", reply); }); };
    EXPECT_EQ (days(), R"({"data":["2024-01-02","2024-01-03","2024-01-04","2024-01-05"]})");
    std::string pushed;
    calendar::subscribe ([&] (const std::string& t, const std::string&, mdlink::getter_indicator) { pushed = t; });
    mdlink::market::setClock (at ("2024-01-08 08:59:59"));
    mdlink::market::settle();
    EXPECT_TRUE (days().ends_with ("\"2024-01-05\"]}"));
    EXPECT_TRUE (pushed.empty());
    mdlink::market::setClock (at ("2024-01-08 09:00:00"));
    mdlink::market::settle();
    EXPECT_TRUE (days().ends_with ("\"2024-01-08\"]}"));
    EXPECT_TRUE (pushed.ends_with ("\"2024-01-08\"]}"));
}

TEST_F (Instruments, NewsStandAtDayBars)
{
    v1::NewsAnswer news;
    std::string of;
    v1::QNdata_getNews ("SH600000", [&] (const std::string& code, const v1::NewsAnswer& answer) { of = code; news = answer; });
    mdlink::market::settle();
    EXPECT_EQ (of, "SH600000");
    std::set<std::uint64_t> bars;
    for (const auto& bar : kline (request ("SH600000", 5, 250)).record.bars)
        bars.insert (std::uint64_t (bar.time) * 1000);
    int without = 0;
    for (const auto& [time, items] : news)
    {
        without += ! bars.contains (time);
        EXPECT_TRUE (items.size() >= 1 && items.size() <= 3);
        for (const auto& [title, address] : items)
            EXPECT_TRUE (title.starts_with ("岚川银行") && address.starts_with ("#localfile#/10/"));
    }
    EXPECT_GT (news.size(), 2u);
    EXPECT_EQ (without, 1);
}

TEST_F (Instruments, NewsComeAtTheirTimeLatestFirst)
{
    v1::stBlock shares;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", shares);
    std::set<std::string> times;
    for (const auto& code : shares.stocks)
        v1::QNdata_getNews (code, [&] (const std::string&, const v1::NewsAnswer& news)
        {
            for (const auto& [day, items] : news)
                for (std::string later = "2024-01-05%2010:30"; const auto& [title, address] : items)
                {
                    const auto time = address.substr (address.find ("&day=") + 5, later.size());
                    EXPECT_LE (time, later) << title;
                    times.insert (later = time);
                }
        });
    mdlink::market::settle();
    EXPECT_TRUE (times.rbegin()->starts_with ("2024-01-05%20")) << "today's, too: " << *times.rbegin();
    EXPECT_GT (times.size(), 1000u);
}

TEST_F (Instruments, Pools)
{
    const auto current = text (xldj::getResult);
    EXPECT_TRUE (current.starts_with (R"({"creatTime":"2024-01-04 15:00:00","stockList":[{"secCode":")")) << current.substr (0, 200);
    const auto old = text ([] (const auto& reply) { xldj::getResultToBack (3, reply); });
    EXPECT_TRUE (old.starts_with (R"({"creatTime":"2024-01-02 15:00:00")")) << old.substr (0, 200);
    EXPECT_EQ (text ([] (const auto& reply) { xldj::getResultToBack (251, reply); }), R"({"stockList":[]})");
}

struct Kept : testing::Test
{
    Kept ()    { std::filesystem::create_directories (folder); }
    ~Kept ()   { mdl_fini(); std::filesystem::remove_all (folder); }

    const std::string folder = testing::TempDir() + "mdlink-" + std::to_string (::getpid());
};

TEST_F (Kept, RecentlyViewedStocks)
{
    const auto start = [this] (const char* time)
    {
        mdl_fini();
        mdlink::market::setOptions ({ 1, 200, folder });
        mdlink::market::setClock (at (time));
        mdl_init ("", "");
    };
    const auto seen = [] (int weekday, int limit = 10)
    {
        std::vector<v1::ObjInfo> list;
        v1::QNdata_getRecentBrowse (weekday, list, limit);
        return codes (list);
    };
    start ("2024-01-05 10:00:00");                                  // a Friday
    v1::QNdata_putRecentBrowseInfo (5, v1::QNdata_SpiritChange ("60000", 3, 1));
    start ("2024-01-08 10:00:00");
    EXPECT_EQ (seen (5), "SH600000 SH600001 SH600002");
    EXPECT_EQ (seen (5, 1), "SH600000");
    EXPECT_EQ (seen (1), "");
    start ("2024-01-12 10:00:00");                                  // the next Friday: that list was of last week
    EXPECT_EQ (seen (5), "");
}

// There is always trade to see, and time never runs back.
TEST (MarketClock, WhereItBegins)
{
    using mdlink::market::Clock;
    struct Row { const char* machine; const char* last; const char* start; };
    for (const auto& row : std::initializer_list<Row> {
             { "2024-01-05 10:30:00", "", "2024-01-05 10:30:00" },                     // trade is on
             { "2024-01-05 20:00:00", "", "2024-01-05 10:00:00" },                     // first start in the evening
             { "2024-01-06 10:30:00", "2024-01-05 11:00:00", "2024-01-05 11:00:00" },  // goes on on a Saturday
             { "2024-01-06 10:30:00", "2024-01-05 15:10:00", "2024-01-08 10:00:00" },
             { "2024-01-05 10:30:00", "2024-01-08 14:00:00", "2024-01-08 14:00:00" },  // the market was ahead of the machine
             { "2024-01-05 12:00:00", "2024-01-05 11:35:00", "2024-01-08 10:00:00" },
             { "2024-02-09 23:00:00", "2024-02-08 15:30:00", "2024-02-19 10:00:00" } })  // New Year
        EXPECT_EQ (Clock::chooseStart (at (row.machine), *row.last == 0 ? 0 : at (row.last)), at (row.start)) << row.machine << " after " << row.last;
}

}
