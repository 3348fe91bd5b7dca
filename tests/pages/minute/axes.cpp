#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/Theme.h"
#include "pages/minute/MinAddBlock.h"
#include "pages/minute/PriceAxes.h"

namespace {

struct Day : private Min_Data::Listener              // one minute for each price, and the axes beside them
{
    Day (const char* code, double preClose, std::initializer_list<double> prices)
    {
        mdlink::market::hold (true);
        data.setCode (code);
        veltra::MinChart chart;
        chart.head.code = code;
        chart.head.date = std::int32_t (test::marketTime ("2024-01-05 00:00:00"));
        chart.head.preClose = preClose;
        for (const double value : prices)
        {
            v1::HisQuote record;
            record.time = test::marketTime ("2024-01-05 09:30:00") + 60 * std::int64_t (chart.minutes.size());
            record.price = value;
            chart.minutes.push_back (record);
        }
        mdlink::market::answer (mdlink::market::held().back().id, chart);
        mdlink::market::settle();
        EXPECT_TRUE (test::waitFor ([&] { return ! data.getDays().empty(); }));
        percent.setSize (50, 300);
        price.setSize (50, 300);
        EXPECT_TRUE (percent.update());
        price.follow (percent);
    }
    ~Day() override          { mdlink::market::hold (false); }

    void minDataChanged (std::int64_t) override {}

    Min_Data data { *this };
    MainPercentY percent { data };
    MainNumberY price { data };
};

juce::String texts (const BasicYCoodinate& axis)
{
    juce::StringArray all;
    for (const auto& level : axis.getLevels())
        all.add (level.text);
    return all.joinIntoString (" ");
}

}

TEST (PriceAxes, areSymmetricAboutThePreviousClose)
{
    test::Theme theme { 0 };
    test::BuiltInMarket market;
    Day day ("SH600000", 10, { 9.8, 10.3 });
    auto& percent = day.percent;
    EXPECT_FALSE (percent.update()) << "nothing has changed";
    EXPECT_EQ (texts (percent), "0.00% 0.60% 1.20% 1.80% 2.40% 3.00% 0.60% 1.20% 1.80% 2.40% 3.00%");
    EXPECT_EQ (texts (day.price), "10.00 10.06 10.12 10.18 10.24 10.30 9.94 9.88 9.82 9.76 9.70");
    EXPECT_EQ (percent.getLevels()[5].y, 7) << "the outermost stands inside";
    EXPECT_DOUBLE_EQ (percent.yOfPrice (10, 10.3), 0);

    percent.ranges.update ("SZ000001", 21, 19, 20);
    percent.update();
    EXPECT_TRUE (texts (percent).endsWith ("5.00%"));
    percent.ranges.remove ("SZ000001");
    percent.update();
    EXPECT_TRUE (texts (percent).endsWith ("3.00%"));
}

TEST (PriceAxes, leaveOutAnOverlayWithoutTrades)
{
    test::Theme theme { 0 };
    test::BuiltInMarket market;
    Day day ("SH600000", 10, { 9.8, 10.3 });
    XCoordinate times (day.data);
    MinAddBlock overlay (times, day.percent, 0);
    bool answered = false;
    overlay.onChange = [&] { answered = true; };
    overlay.load ("SZ000001", day.data);
    veltra::MinChart quiet;
    quiet.head.code = "SZ000001";
    quiet.head.date = std::int32_t (test::marketTime ("2024-01-05 00:00:00"));
    quiet.head.preClose = 20;
    mdlink::market::answer (mdlink::market::held().back().id, quiet);
    mdlink::market::settle();
    ASSERT_TRUE (test::waitFor ([&] { return answered; }));
    day.percent.update();
    EXPECT_TRUE (texts (day.percent).endsWith ("3.00%")) << "not its daily limit";
}

TEST (PriceAxes, tellNoPriceBelowZero)
{
    test::Theme theme { 0 };
    test::BuiltInMarket market;
    Day day ("SH600000", 10, { 25 });                // a new share
    EXPECT_EQ (texts (day.price), "10.00 13.00 16.00 19.00 22.00 25.00 7.00 4.00 1.00  ");
    EXPECT_EQ (texts (day.percent), "0.00% 30.00% 60.00% 90.00% 120.00% 150.00% 30.00% 60.00% 90.00%  ");
    for (auto* axis : std::initializer_list<BasicYCoodinate*> { &day.price, &day.percent })
        for (const int y : { 100, 290 })
        {
            axis->showCursorValue (y);
            EXPECT_EQ (axis->getChildComponent (0)->isVisible(), y == 100) << "no empty box";
        }
}

TEST (PriceAxes, showNoTwoLevelsOfAnIndexAlike)
{
    test::Theme theme { 0 };
    test::BuiltInMarket market;
    EXPECT_TRUE (texts (Day ("SH000001", 3000, { 3030 }).price).startsWith ("3000 3006 3012 "));
    EXPECT_TRUE (texts (Day ("SH000001", 3000, { 3003 }).price).startsWith ("3000.00 3000.60 3001.20 "));
    EXPECT_TRUE (texts (Day ("SH900901", 1, { 1.01 }).price).startsWith ("1.000 1.002 1.004 ")) << "B shares of Shanghai are traded in thousandths";
}
