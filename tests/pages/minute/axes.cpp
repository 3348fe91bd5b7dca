#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/Theme.h"
#include "pages/minute/PriceAxes.h"

namespace {

struct Listener : Min_Data::Listener { void minDataChanged (std::int64_t) override {} };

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
    mdlink::market::hold (true);
    Listener listener;
    Min_Data data (listener);
    data.setCode ("SH600000");
    veltra::MinChart chart;
    chart.head.code = "SH600000";
    chart.head.date = std::int32_t (test::marketTime ("2024-01-05 00:00:00"));
    chart.head.preClose = 10;
    for (const double price : { 9.8, 10.3 })
    {
        v1::HisQuote record;
        record.time = test::marketTime ("2024-01-05 09:30:00") + 60 * std::int64_t (chart.minutes.size());
        record.price = price;
        chart.minutes.push_back (record);
    }
    mdlink::market::answer (mdlink::market::held().back().id, chart);
    mdlink::market::settle();
    ASSERT_TRUE (test::waitFor ([&] { return ! data.getDays().empty(); }));

    MainPercentY percent (data);
    MainNumberY price (data);
    percent.setSize (50, 300);
    price.setSize (50, 300);
    EXPECT_TRUE (percent.update());
    EXPECT_FALSE (percent.update()) << "nothing has changed";
    price.follow (percent);
    EXPECT_EQ (texts (percent), "0.00% 0.60% 1.20% 1.80% 2.40% 3.00% 0.60% 1.20% 1.80% 2.40% 3.00%");
    EXPECT_EQ (texts (price), "10.00 10.06 10.12 10.18 10.24 10.30 9.94 9.88 9.82 9.76 9.70");
    EXPECT_EQ (percent.getLevels()[5].y, 7) << "the outermost stands inside";
    EXPECT_DOUBLE_EQ (percent.yOfPrice (10, 10.3), 0);

    percent.ranges.update ("SZ000001", 21, 19, 20);
    percent.update();
    EXPECT_TRUE (texts (percent).endsWith ("5.00%"));
    percent.ranges.remove ("SZ000001");
    percent.update();
    EXPECT_TRUE (texts (percent).endsWith ("3.00%"));
    mdlink::market::hold (false);
}
