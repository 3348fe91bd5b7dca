#include <gtest/gtest.h>

#include "quotelist/CQuotationViewWithResult.h"
#include "quotelist/QuoteCells.h"
#include "settings/CustomMgr.h"

namespace {

const QuoteColumn& column (const char* key)      { return *CQuotationTitleMgr::getInstance()->columnOf (key); }

struct Cells : testing::Test
{
    ~Cells() override     { CustomMgr::releaseInstance(); }
};

}

TEST_F (Cells, ShowWhatTheMarketSays)
{
    v1::ObjInfo info;
    info.name = "测试股份";
    info.decimals = 2;
    info.volumeUnit = 100;
    v1::Dyna dyna;
    dyna.preClose = 10;
    dyna.lastPrice = 10.256;
    dyna.openPrice = 9.9;
    dyna.highPrice = 10;
    dyna.change = -0.1;
    dyna.change1Min = -0.00004;
    dyna.change5Min = 0.0123;
    dyna.amount = 12345678;
    dyna.innerVolume = 1000000;
    dyna.totalMarketValue = 1.5e12;
    dyna.risingCount = 12;
    dyna.orderRatio = -3;
    dyna.limitDownPrice = 9;

    struct { const char* key; const wchar_t* text; Tone tone; } cases[]
    {
        { "XianJia", L"10.26", Tone::rise }, { "KaiPanJai", L"9.90", Tone::fall },
        { "ZuiGao", L"10.00", Tone::unchanged },
        { "ZuiDi", L"", Tone::text },                            // not traded yet
        { "ZhangDie", L"-0.10", Tone::fall }, { "ZhangFu_5_min%", L"1.23", Tone::rise }, { "ZhangFu_1_min%", L"0.00", Tone::unchanged },
        { "ZongE", L"1234.57万", Tone::amount },
        { "ChengJiaoE", L"1234.57万", Tone::text }, { "NeiPan", L"1.00万", Tone::text },
        { "ZongShiZhi", L"1.50万亿", Tone::text },
        { "ZhangJiaShu", L"12", Tone::text }, { "WeiBi", L"-3.00", Tone::rise }, { "DieTing", L"9.00", Tone::fall }
    };
    for (auto& c : cases)
    {
        const auto cell = quoteCell (column (c.key), dyna, info);
        EXPECT_EQ (cell.text, juce::String (c.text)) << c.key;
        EXPECT_EQ (cell.tone, c.tone) << c.key;
    }

    EXPECT_EQ (quoteCell (column ("ShiYingLv"), dyna, info).text, "") << "a sector has none";
    dyna.peDynamic = -12.3;
    EXPECT_EQ (quoteCell (column ("ShiYingLv"), dyna, info).text, "-12.30");

    for (auto [volume, text] : { std::pair (1000000, L"10000"), { 1000100, L"1.00万" }, { 99, L"0" } })
    {
        dyna.volume = volume;
        EXPECT_EQ (quoteCell (column ("ZongShou"), dyna, info).text, juce::String (text));
    }
    for (auto [decimals, text] : { std::pair (3, "10.256"), { -1, "10" }, { 99, "10.25600" } })
    {
        info.decimals = decimals;
        EXPECT_EQ (quoteCell (column ("XianJia"), dyna, info).text, juce::String (text));
    }
}

TEST_F (Cells, ShowMoneyFlowAndFinance)
{
    v1::ObjInfo info;
    info.decimals = 2;
    v1::Dyna dyna;
    dyna.amount = 4000000;
    v1::FundFlow flow;
    flow.mainNet = -20000;
    flow.strength = 0.1234;
    flow.large = { 300000, 100000, 300000, 100000 };
    for (auto [key, text] : { std::pair ("ZiJinJingE", L"-2.00万"),
                              { "JieRuQiangDu%", L"0.123" },
                              { "DaDanLiuRu", L"30.00万" },
                              { "DaDanJingE", L"20.00万" },
                              { "DaDanJingE1", L"20.00万" },
                              { "DaDanJingEZhanBi%", L"50.00" },
                              { "DaDanZongEZhanBi%", L"10.00" },
                              { "ChaoDaDanJingEZhanBi%", L"" } })
        EXPECT_EQ (fundFlowCell (column (key), flow, dyna, info).text, juce::String (text)) << key;
    info.flags = 8;                                              // a new stock
    EXPECT_EQ (fundFlowCell (column ("JieRuQiangDu%"), flow, dyna, info).text, "");

    v1::Financial record;
    record.eps = 1.234;
    record.supplement (std::make_shared<mdlink::FinSupplement>());
    record.extra->figures[mdlink::FinSupplement::mainIncome] = 5e8;
    record.extra->figures[mdlink::FinSupplement::incomeGrowth] = 12.5;
    for (auto [key, text] : { std::pair ("MeiGuShouYi", L"1.23"),
                              { "ZhuYingShouRu", L"5.00亿" },
                              { "YingYeShouRuZengZhangLv", L"12.50" },
                              { "YingYeLiRunZengZhangLv", L"" },
                              { "JingLiRunLv", L"" } })
        EXPECT_EQ (financialCell (column (key), record, info).text, juce::String (text)) << key;
}

TEST (SortOrder, ComesFromTheMarketAsFarAsItKnowsTheStocks)
{
    using Codes = std::vector<std::string>;
    struct { Codes list, ranking; bool rankedFirst; Codes expected; } cases[]
    {
        { { "SZ000002", "SH600000", "SZ000001" },
        { "SH600000", "SZ300750", "SZ000001" }, true, { "SH600000", "SZ000001", "SZ000002" } },
        { { "SZ000002", "SH600000", "SZ000001" },
        { "SH600000", "SZ300750", "SZ000001" }, false, { "SZ000002", "SH600000", "SZ000001" } },
        { { "SZ000001", "SH600000", "SZ000001" },
        { "SZ000001", "SZ000001" }, true, { "SZ000001", "SZ000001", "SH600000" } },
        { { "B", "A" }, {}, true, { "A", "B" } }
    };
    for (auto& c : cases)
        EXPECT_EQ (mergeSortOrder (c.list, c.ranking, c.rankedFirst), c.expected);
}
