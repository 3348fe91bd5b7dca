#include <gtest/gtest.h>

#include <cmath>

#include "data/kline/QNFormula.h"

namespace {

constexpr std::int64_t midnight = 1'704'384'000;                     // 5 January 2024 in the market

// 241 minutes at 10.00 with 100,000 shares each; from 10:30 and 13:30 on 0.05 more, those two with ten times the volume.
std::vector<v1::HisQuote> quietDayWithTwoRises()
{
    std::vector<v1::HisQuote> bars;
    double price = 10;
    for (int minute = 9 * 60 + 30; minute <= 15 * 60; ++minute)
    {
        if (minute > 11 * 60 + 30 && minute <= 13 * 60)
            continue;
        const bool rises = minute == 10 * 60 + 30 || minute == 13 * 60 + 30;
        price += rises ? 0.05 : 0;
        v1::HisQuote bar;
        bar.time = midnight + minute * 60;
        bar.price = price;
        bar.volume = rises ? 1'000'000 : 100'000;
        bar.amount = price * double (bar.volume);
        bars.push_back (bar);
    }
    return bars;
}

std::string labelsOf (const std::vector<v1::HisQuote>& bars)
{
    const auto formula = createBuiltinFormula ("STZF");
    formula->setBars (bars, {});
    formula->valueProvider = [] (const std::string& key, int) { return key == "PreClose" ? 10.0 : 1e8; };
    std::string text;
    const auto& results = formula->compute();
    for (size_t i = 0; i < bars.size(); ++i)
        for (const auto& one : results)
            if (one.draw->condition[i] > 1e-5)
            {
                const auto minute = (bars[i].time - midnight) / 60;
                text += one.draw->name + " " + std::to_string (minute / 60) + ":" + std::to_string (minute % 60) + " ";
            }
    return text;
}

constexpr double none = noValue;

}

TEST (SeriesFunctions, giveWhatTheirNamesSay)
{
    const struct { const char* what; Series got, wanted; } rows[] = {
        { "MA",            seriesMa ({ 1, 2, 3, 4 }, 2),                                   { none, 1.5, 2.5, 3.5 } },
        { "MA of all",     seriesMa ({ 1, 2, 3, 4 }, 0),                                   { 1, 1.5, 2, 2.5 } },
        { "MA too long",   seriesMa ({ 1, 2 }, 5),                                         { none, none } },
        { "MA over a gap", seriesMa ({ 1, none, 3, 5, 7 }, 2),                             { none, none, none, 4, 6 } },
        { "EMA",           seriesEma ({ 10, 20 }, 3),                                      { 10, 15 } },
        { "EMA, gap",      seriesEma ({ none, 10, none, 20 }, 3),                          { none, 10, none, 15 } },
        { "SMA",           seriesSma ({ 10, 20 }, 3, 1),                                   { 10, 40.0 / 3 } },
        { "REF",           seriesRef ({ 1, 2, 3 }, 1),                                     { none, 1, 2 } },
        { "STD",           seriesStd ({ 1, 2, 3 }, { 1, 2, 3 }),                           { none, std::sqrt (0.5), 1 } },
        { "SUM, gap",      seriesSum ({ 1, none, 3, 4 }, 2),                               { none, none, none, 7 } },
        { "BARSLAST",      seriesBarsSince ({ 0, 1, 0, 0, 1, 0 }),                         { none, 1, 2, 3, 1, 2 } },
        { "run",           seriesRunLength ({ 1, 1, 0, 1 }),                               { 1, 2, 0, 1 } },
        { "HHVBARS",       seriesHhvBars ({ 3, 5, 4, 4 }, { 4, 4, 4, 4 }),                 { 0, 0, 1, 2 } },
        { "HHVBARS, all",  seriesHhvBars ({ 3, 5, 5 }, { 0, 0, 0 }),                       { 0, 0, 0 } },
        { "HHV by series", seriesHhvBySeries ({ 3, 5, 4 }, { none, none, 1 }),             { 3, 5, 4 } },
        { "HHV, long",     seriesHhvBySeries ({ 3, 5, 4 }, { 9, 9, 9 }),                   { 3, 5, 5 } },
        { "division",      seriesDiv ({ 6, 6, none }, { 3, 0, 1 }),                        { 2, none, none } },
        { "difference",    seriesSub ({ 6, none, 6 }, { 3, 1, none }),                     { 3, none, none } },
        { "AND",           seriesAnd ({ 1, 0 }, { none, 1 }),                              { none, 0 } },
        { "equal",         seriesEqualConst ({ 1.0000005, 1.1 }, 1),                       { 1, 0 } },
        { "IF",            seriesIf ({ 0.5, 0 }, { 1, 1 }, { 2, 2 }),                      { 1, 2 } },
        { "time of day",   seriesTimeOfDay ({ midnight + 34'200 }),                        { 34'200 } }
    };
    for (const auto& row : rows)
    {
        ASSERT_EQ (row.got.size(), row.wanted.size()) << row.what;
        for (size_t i = 0; i < row.got.size(); ++i)
            EXPECT_TRUE (row.got[i] == row.wanted[i] || std::abs (row.got[i] - row.wanted[i]) < 1e-12) << row.what << " at " << i << ": " << row.got[i];
    }
}

TEST (BuiltinIndicators, labelTheFirstTwoRisesWithVolume)
{
    auto bars = quietDayWithTwoRises();
    ASSERT_EQ (bars.size(), 241u);
    EXPECT_EQ (labelsOf (bars), "一冲 10:30 双冲 13:30 ");

    // A minute whose volume nobody knows makes no labels that the whole day does not have.
    auto gap = bars;
    gap[30].price = gap[30].amount = none;
    const auto found = labelsOf (gap);
    EXPECT_TRUE (found.empty() || found == labelsOf (bars)) << found;

    bars.erase (bars.begin());                       // without 9:30 the day cannot be judged
    EXPECT_EQ (labelsOf (bars), "");
}

TEST (BuiltinIndicators, areMadeByNameAndAgreeWithTheirDefinitions)
{
    for (const char* name : { "ma", "Boll", "FUNDSFLOW", "" })
        EXPECT_EQ (createBuiltinFormula (name), nullptr) << name;

    auto bars = quietDayWithTwoRises();
    for (size_t i = 0; i < bars.size(); ++i)
        bars[i].price = 10 + std::sin (double (i) / 7);
    bars[50].price = none;                           // a minute without a trade that was never filled

    const struct { const char* name; size_t outputs; const char* firstLine; } rows[] = {
        { "MA", 6, "MA5" }, { "BOLL", 3, "MID" }, { "VOL", 1, "" }, { "MACD", 3, "DIFF" }, { "DMA", 2, "DDA" }, { "RSI", 3, "RSI1" },
        { "BIAS", 3, "BIAS1" }, { "CJE", 1, "" }, { "AVERAGE", 1, "AVERAGE" }, { "LINGXIAN", 1, "LINGXIAN" }, { "DKX", 1, "DKX" },
        { "FIFLOW", 3, "大单净额" }, { "BDJX", 7, "" } };
    for (const auto& row : rows)
    {
        const auto formula = createBuiltinFormula (row.name);
        ASSERT_NE (formula, nullptr) << row.name;
        formula->setBars (bars, {});
        ASSERT_EQ (formula->compute().size(), row.outputs) << row.name;
        EXPECT_EQ (formula->results[0].line->name, row.firstLine);
        EXPECT_EQ (formula->times.size(), bars.size()) << row.name;
        for (const auto& one : formula->results)
            for (const double value : one.line != nullptr ? one.line->values : one.draw->condition)
                EXPECT_TRUE (value == none || std::abs (value) < 1e12) << row.name << " took a missing value for a number";
    }

    for (const char* name : { "BOLL", "MACD", "DMA", "RSI", "BIAS" })
    {
        const auto formula = createBuiltinFormula (name);
        formula->setBars (bars, {});
        formula->params = std::vector<std::int32_t>();
        EXPECT_TRUE (formula->compute().empty()) << name << " has lines without its parameters";
    }

    const auto average = createBuiltinFormula ("MA");
    average->setBars (bars, {});
    average->compute();
    const auto& five = average->results[0].line->values;
    for (size_t i = 4; i < bars.size(); ++i)
    {
        double sum = 0;
        for (size_t k = i - 4; k <= i; ++k)
            sum += bars[k].price;
        const bool known = i < 50 || i > 54;
        EXPECT_TRUE (known ? std::abs (five[i] - sum / 5) < 1e-9 : five[i] == none) << i;
    }
}
