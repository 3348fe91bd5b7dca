#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <map>

#include "data/formula/CFormulaExecuter.h"
#include "data/formula/CFormulaMgr.h"
#include "KeptFormula.h"

namespace {

class Chart final : public CFormulaExecuter
{
public:
    std::map<std::string, std::vector<v1::HisQuote>> bars;       // by code
    std::map<std::string, int> asked;                            // code and period: how often
    bool loading = false;                                        // other securities' bars have not come
    CResults results;

    explicit Chart (int count)
    {
        for (int i = 0; i < count; ++i)
        {
            v1::HisQuote bar;
            bar.time = 1'000'000'000 + 86'400LL * i;
            bar.close = 10 + std::sin (i * 0.7) + i % 5;
            bar.high = bar.close + 1;
            bar.low = bar.open = bar.close - 1;
            bar.volume = 100 + i * 37 % 1000;
            bars["SH600000"].push_back (bar);
        }
    }

    int run (const std::string& source)
    {
        CIndicator formula;
        formula.setSourceText (source);
        EXPECT_EQ (formula.compile (nullptr, nullptr, nullptr), 0) << source;
        results.clear();
        execute (&formula, "SH600000", 5, 0);
        return getRunError();
    }

    double at (size_t line, int bar) const                       { return results.at (line).line->values->at (bar); }

    int getKLines (const std::string& code, int period, int, std::vector<v1::HisQuote>& out, std::vector<v1::FundFlow>&) override
    {
        ++asked[code + " " + std::to_string (period)];
        if (loading && code != "SH600000")
            return stillComing;
        out = bars[code];
        return int (out.size());
    }
    bool onResults (const CFormula&, const std::string&, const CResults& given) override { results = given; return true; }
};

}

TEST (FormulaWindows, agreeWithPlainLoopsWhereTheirLengthChanges)
{
    constexpr int count = 900;
    Chart chart (count);
    ASSERT_EQ (chart.run ("N:=MOD(BARPOS*7,300)+1; A:HHV(H,N); B:LLV(L,N); D:MA(C,MIN(N,BARPOS)); E:SUM(V,N); F:HHVBARS(H,N); G:LLVBARS(L,N);"
                          "I:HHV(H,BARPOS); J:SUM(V,BARPOS); K:MA(C,BARPOS); M:STDP(C,BARPOS);"), 0);
    const auto& bars = chart.bars["SH600000"];
    for (int i = 0; i < count; ++i)
    {
        const auto window = [&] (int n) { return std::max (0, i + 1 - n); };
        const int n = (i + 1) * 7 % 300 + 1, from = window (n);
        int highest = from, lowest = from;
        double closes = 0, volume = 0, allVolume = 0, allCloses = 0, top = 0;
        for (int k = 0; k <= i; ++k)
        {
            top = std::max (top, bars[size_t (k)].high);
            allVolume += double (bars[size_t (k)].volume);
            allCloses += bars[size_t (k)].close;
            if (k < from)
                continue;
            highest = bars[size_t (k)].high > bars[size_t (highest)].high ? k : highest;
            lowest = bars[size_t (k)].low < bars[size_t (lowest)].low ? k : lowest;
            closes += bars[size_t (k)].close;
            volume += double (bars[size_t (k)].volume);
        }
        ASSERT_EQ (chart.at (0, i), bars[size_t (highest)].high) << i;
        ASSERT_EQ (chart.at (1, i), bars[size_t (lowest)].low) << i;
        ASSERT_NEAR (chart.at (2, i), closes / (i + 1 - from), 1e-9) << i;
        ASSERT_EQ (chart.at (3, i), volume) << i;
        ASSERT_EQ (chart.at (4, i), i - highest) << i;
        ASSERT_EQ (chart.at (5, i), i - lowest) << i;
        ASSERT_EQ (chart.at (6, i), top) << i;
        ASSERT_EQ (chart.at (7, i), allVolume) << i;
        ASSERT_NEAR (chart.at (8, i), allCloses / (i + 1), 1e-9) << i;
        double squares = 0;
        for (int k = 0; k <= i; ++k)
            squares += std::pow (bars[size_t (k)].close - allCloses / (i + 1), 2);
        ASSERT_NEAR (chart.at (9, i), std::sqrt (squares / (i + 1)), 1e-9) << i;
    }
}

TEST (FormulaWindows, ofABrokenLengthAreThoseOfCount)
{
    Chart chart (20);
    for (const char* length : { "2.4", "2.6", "BARPOS*0+2.4", "BARPOS*0+2.6" })
    {
        ASSERT_EQ (chart.run (std::string ("X:=MOD(BARPOS,3)=0; A:COUNT(X,") + length + ")>0; B:ANY(X," + length + "); D:COUNT(NOT(X)," + length
                              + ")=COUNT(1=1," + length + "); E:ALL(NOT(X)," + length + ");"), 0);
        for (int i = 5; i < 20; ++i)
        {
            EXPECT_EQ (chart.at (0, i), chart.at (1, i)) << length << " bar " << i;
            EXPECT_EQ (chart.at (2, i), chart.at (3, i)) << length << " bar " << i;
        }
    }
}

TEST (FormulaReferences, runTheOtherFormulaOnce)
{
    Chart chart (50);
    chart.bars["SZ000001"] = chart.bars["SH600000"];
    test::keep ("PAIR", "UP:C+1; DOWN:C-1;");
    std::string source = "A:0";
    for (int i = 0; i < 20; ++i)
        source += i % 2 == 0 ? "+\"PAIR.UP#WEEK\"" : "+\"PAIR.DOWN#WEEK\"";
    ASSERT_EQ (chart.run (source + "; B:\"PAIR.UP\"-\"PAIR.DOWN\";"), 0);
    EXPECT_EQ (chart.asked["SH600000 6"], 1);
    EXPECT_NEAR (chart.at (0, 49), 20 * chart.bars["SH600000"].back().close, 1e-9);
    EXPECT_EQ (chart.at (1, 49), 2);
}

TEST (FormulaReferences, waitForBarsThatAreStillComing)
{
    Chart chart (50);
    chart.bars["SZ000001"] = chart.bars["SH600000"];
    chart.loading = true;
    EXPECT_EQ (chart.run ("A:C-\"SZ000001$CLOSE\";"), 116);
    EXPECT_TRUE (chart.results.empty());
    chart.loading = false;
    EXPECT_EQ (chart.run ("A:C-\"SZ000001$CLOSE\";"), 0);
    EXPECT_EQ (chart.at (0, 49), 0);
}

TEST (FormulaDrawings, anIconWithoutAlignHasNoPlaceOfItsOwn)
{
    Chart chart (3);
    ASSERT_EQ (chart.run ("DRAWICON(1,L,1); DRAWICON(1,L,1),ALIGN2; DRAWICON(1,L,1),ALIGN0;"), 0);
    EXPECT_EQ (chart.results[0].drawing->style, 0);
    EXPECT_EQ (chart.results[1].drawing->style, -2);
    EXPECT_EQ (chart.results[2].drawing->style, 0);
}
