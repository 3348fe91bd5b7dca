#include <gtest/gtest.h>

#include <cmath>

#include "data/kline/ChipDistribution.h"

namespace {

constexpr std::int64_t oneDay = 86'400, first = 1'704'384'000;

v1::HisQuote bar (int index, double high, double low, std::int64_t volume, double average)
{
    v1::HisQuote made;
    made.time = first + index * oneDay;
    made.open = made.high = high;
    made.close = made.low = low;
    made.volume = volume;
    made.amount = average * double (volume);
    return made;
}

ChipDistribution chipsOf (const std::vector<v1::HisQuote>& bars, const CapitalTable& capital)
{
    ChipDistribution chips;
    chips.calculate (FormulaBars (bars), 0, int (bars.size()), capital, {});
    return chips;
}

const CapitalTable tenMillion ({ { "2015-01-05", 10'000'000 } });

}

TEST (Chips, areSpreadBetweenLowAndHigh)
{
    const auto chips = chipsOf ({ bar (0, 10.60, 10.00, 600'000, 10.30) }, tenMillion);
    EXPECT_NEAR (chips.getStep(), 0.01, 1e-12);
    ASSERT_EQ (chips.getBins().size(), 120u);
    EXPECT_NEAR (chips.getBins().front().price, 9.41, 1e-9);
    EXPECT_NEAR (chips.getBins().back().price, 10.60, 1e-9);
    EXPECT_NEAR (chips.averageCost(), 10.30, 0.005);
    EXPECT_NEAR (chips.profitShareAt (10.15) * 100, 13.3, 0.05);
    EXPECT_NEAR (chips.profitShareAt (10.30) * 100, 51.7, 0.05);
    EXPECT_NEAR (chips.profitShareAt (10.45) * 100, 88.3, 0.05);

    double high = 0, low = 0;
    EXPECT_NEAR (chips.concentration (90, high, low), 2.04, 0.005);
    EXPECT_NEAR (low, 10.09, 0.005);
    EXPECT_NEAR (high, 10.51, 0.005);
    EXPECT_NEAR (chips.concentration (70, high, low), 1.36, 0.005);
    EXPECT_NEAR (low, 10.16, 0.005);
    EXPECT_NEAR (high, 10.44, 0.005);
}

TEST (Chips, changeHandsAndStandAtTheirPrice)
{
    const auto sum = [] (const ChipDistribution& chips)
    {
        double all = 0;
        for (const auto& bin : chips.getBins())
            all += bin.volume;
        return all;
    };
    const auto one = bar (0, 10.60, 10.00, 600'000, 10.30);
    const auto before = chipsOf ({ one }, tenMillion), after = chipsOf ({ one, bar (1, 10.50, 10.50, 2'000'000, 10.50) }, tenMillion);
    EXPECT_NEAR (sum (after), sum (before) * 0.8 + 2'000'000, 1);

    // Two cents a bin: what was bought at 11.50 counts at 11.50.
    const auto wide = chipsOf ({ bar (0, 12.38, 10.00, 100, 11), bar (1, 11.50, 11.50, 1'000'000, 11.50) }, tenMillion);
    EXPECT_NEAR (wide.getStep(), 0.02, 1e-9);
    EXPECT_GT (wide.profitShareAt (11.50), 0.99);
    EXPECT_LT (wide.profitShareAt (11.49), 0.01);

    for (int cent = 100; cent < 1500; ++cent)                       // whatever a cent is in binary
        EXPECT_EQ (sum (chipsOf ({ bar (0, (cent + 1) / 100.0, cent / 100.0, 1000, cent / 100.0) }, tenMillion)), 1000) << cent;
}

TEST (Chips, ofBarsThatTellNothingAreNone)
{
    const std::vector<std::vector<v1::HisQuote>> none = {
        {}, { bar (0, 10, 9, 0, 0) }, { bar (0, CDataArray::missing, CDataArray::missing, 100, 10) } };
    for (const auto& bars : none)
    {
        const auto chips = chipsOf (bars, tenMillion);
        double high = 0, low = 0;
        EXPECT_TRUE (std::isnan (chips.averageCost()));
        EXPECT_TRUE (std::isnan (chips.profitShareAt (10)));
        EXPECT_TRUE (std::isnan (chips.concentration (90, high, low)));
    }

    // Without trades between them, the chips stay as they are.
    const auto one = bar (0, 10.60, 10.00, 600'000, 10.30);
    EXPECT_EQ (chipsOf ({ one, bar (1, 10.5, 10.4, 0, 0) }, tenMillion).averageCost(), chipsOf ({ one }, tenMillion).averageCost());
}

TEST (CapitalTable, givesWhatWasInForceOnTheDay)
{
    const CapitalTable table ({ { "2015-01-05", 100 }, { "2016-03-01", 120 } });
    const auto at = [&] (std::int64_t days) { return table.at (days * oneDay); };       // 8:00 of the market's day
    EXPECT_EQ (at (16'434), 0);                      // 2014-12-31
    EXPECT_EQ (at (16'440), 100);                    // 2015-01-06
    EXPECT_EQ (at (16'800), 100);                    // 2015-12-31
    EXPECT_EQ (at (16'861), 120);                    // 2016-03-01
    EXPECT_EQ (at (18'414), 120);                    // 2020-06-01
}
