/*
 * Checks the minute chart: its exchange times, the days and minutes it holds, the call auction,
 * the indicators and the price range. The fixture listens to a Min_Data of its own and holds the
 * market, so that a test decides which request is answered, when and with what. receive() answers
 * an open request, while push() sends live data without one. After either, the message loop has to
 * run before the test looks at the data. Indicators are computed from that data only when
 * compute() is called.
 */
#include <gtest/gtest.h>

#include "data/minute/CalcMaxMinValue.h"
#include "data/minute/MinFormulaData.h"
#include "data/minute/MinuteTime.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "mdlink/instruments.h"

namespace {

constexpr const char* code = "SH600000";

v1::HisQuote minute (const char* time, double price, std::int64_t volume = 1000)
{
    v1::HisQuote record;
    record.time = test::marketTime (time);
    record.price = record.average = price;
    record.volume = volume;
    return record;
}

// The date in the head is 2024-01-05 throughout, even if minutes of other days are passed. The
// tests use status 2 for a running call auction and 4 for trading.
veltra::MinChart answer (const std::string& head, double preClose, std::vector<v1::HisQuote> minutes, std::vector<v1::HisQuote> auction = {}, int status = 4)
{
    veltra::MinChart chart;
    chart.head.code = head;
    chart.head.date = std::int32_t (test::marketTime ("2024-01-05 00:00:00"));
    chart.head.preClose = preClose;
    chart.head.status = std::uint8_t (status);
    chart.minutes = std::move (minutes);
    chart.auction = std::move (auction);
    return chart;
}

// The market answers only what the test tells it to.
struct Minutes : testing::Test, Min_Data::Listener
{
    // The body runs after the members are built, and the destructor lifts the hold before they are
    // destroyed.
    Minutes()            { mdlink::market::hold (true); }
    ~Minutes() override  { mdlink::market::hold (false); }

    void minDataChanged (std::int64_t from) override   { changes.push_back (from); }
    void noMinData() override                          { ++notices; }

    // Finds the first held request of this operation and code. If there is none, the test fails,
    // and the id 0 lets it run on.
    std::uint64_t waiting (const char* operation, const std::string& of = code)
    {
        for (const auto& one : mdlink::market::held())
            if (one.operation == operation && one.code == of)
                return one.id;
        ADD_FAILURE() << operation << " of " << of << " was not asked for";
        return 0;
    }

    void receive (const veltra::MinChart& chart, const std::string& of = code)
    {
        mdlink::market::answer (waiting ("FetchMinData", of), chart);
        mdlink::market::settle();
        test::runLoop (5);
    }

    // Sends the chart to the subscribers of code, whatever its own head says, so that a test can
    // bring in a chart of another stock. The hold is lifted only for the push.
    void push (const veltra::MinChart& chart, mdlink::getter_indicator indicator = mdlink::indicatorDone)
    {
        mdlink::market::hold (false);
        mdlink::market::push<mdlink::FetchMinData> (code, chart, indicator);
        mdlink::market::settle();
        test::runLoop (5);
        mdlink::market::hold (true);
    }

    std::string days() const
    {
        std::string text;
        for (const auto* day : data.getDays())
            text += std::to_string (day->key % 100) + ":" + std::to_string (day->minutes.size()) + "@" + juce::String (day->preClose, 2).toStdString() + " ";
        return text;
    }

    test::BuiltInMarket market;
    std::vector<std::int64_t> changes;
    int notices = 0;
    // Last member, so the counters it reports to exist before it and outlive it.
    Min_Data data { *this };
};

}

TEST (MinuteTimes, areThoseOfTheExchange)
{
    // The exchange is eight hours ahead of UTC, so the moment is 00:30 on 15 March and midnight
    // lies 1800 seconds earlier. The clock is hours * 100 + minutes: 00:30 is 30 and 09:31 is 931.
    EXPECT_EQ (dayKeyOf (1710433800), 20240315) << "16:30 UTC is the next day there";
    EXPECT_EQ (midnightOf (1710433800), 1710432000);
    EXPECT_EQ (clockOf (1710433800), 30);
    EXPECT_EQ (momentOf (20240105, 931), test::marketTime ("2024-01-05 09:31:00"));
}

TEST_F (Minutes, ofSeveralDaysHaveTheirOwnPreviousCloses)
{
    data.setCode (code);
    data.setDays (2);
    // For several days the code in the head is preceded by one previous close for each day, oldest
    // first.
    receive (answer ("10.01,10.20,SH600000", 10.20, { minute ("2024-01-04 09:30:00", 10.1), minute ("2024-01-04 15:00:00", 10.2),
                                                      minute ("2024-01-05 09:30:00", 10.3) }));
    EXPECT_EQ (days(), "4:2@10.01 5:1@10.20 ");
    // Neither 6 nor 0 is taken, so the count stays at 2. Going back to 1 keeps the newest day.
    data.setDays (6);
    data.setDays (0);
    EXPECT_EQ (data.getDayCount(), 2);
    data.setDays (1);
    EXPECT_EQ (days(), "5:1@10.20 ");
}

TEST_F (Minutes, growWithWhatComes)
{
    data.setCode (code);
    receive (answer (code, 10, { minute ("2024-01-05 09:30:00", 10), minute ("2024-01-05 09:31:00", 10.3), minute ("2024-01-05 09:32:00", 9.8) }));
    changes.clear();
    // Refers into the day that the data holds, so it is not read after the failed push at the end,
    // which removes the days.
    const auto& records = data.getDays().front()->minutes;

    push (answer (code, 10, { minute ("2024-01-05 09:32:00", 9.9, 500) }));
    EXPECT_EQ (records.size(), 3u) << "the same minute goes on";
    EXPECT_EQ (records.back().price, 9.9);
    push (answer (code, 10, { minute ("2024-01-05 09:33:00", 10.1) }));
    push (answer (code, 10, { minute ("2024-01-05 09:31:00", 50) }));
    push (answer ("SZ000001", 10, { minute ("2024-01-05 09:34:00", 50) }));
    EXPECT_EQ (records.size(), 4u) << "late ones and those of others are left out";
    EXPECT_DOUBLE_EQ (data.getMax(), 10.3);
    // The highest price is 0.3 above the previous close of 10, so the range reaches 0.3 below it
    // as well, although no minute went to 9.7.
    EXPECT_DOUBLE_EQ (data.getMin(), 9.7) << "as far down as up";
    ASSERT_GE (changes.size(), 2u);
    EXPECT_EQ (changes[1], test::marketTime ("2024-01-05 09:33:00")) << "nothing before it needs painting";

    // A failed push empties the chart and reports the change from 0, that is, from the very start.
    push (answer (code, 10, {}), mdlink::indicatorFailed);
    EXPECT_EQ (days(), "");
    EXPECT_EQ (changes.back(), 0);
}

TEST_F (Minutes, thatComeTooLateAreDropped)
{
    data.setCode (code);
    // The id is taken before the history is requested, so that this live answer can be let go when
    // it is no longer wanted.
    const auto live = waiting ("FetchMinData");
    data.requestHistory (code, test::marketTime ("2024-01-03 11:00:00"));
    mdlink::market::release (live);
    mdlink::market::settle();
    test::runLoop (20);
    EXPECT_EQ (days(), "") << "a live day in the place of a past one";
    mdlink::market::release (waiting ("getHisMin"));
    ASSERT_TRUE (test::waitFor ([this] { return ! data.getDays().empty(); }));
    EXPECT_EQ (data.getDays().front()->key, 20240103);
    EXPECT_EQ (data.getDays().front()->minutes.size(), 241u);

    data.requestHistory (code, test::marketTime ("2024-01-06 11:00:00"));        // a Saturday
    // A day without trading leaves no days behind, and the listener is told through noMinData()
    // exactly once.
    mdlink::market::release (waiting ("getHisMin"));
    EXPECT_TRUE (test::waitFor ([this] { return notices == 1; }));
    EXPECT_EQ (days(), "");

    data.setCode (code);
    EXPECT_EQ (data.getHistoryDate(), 0) << "the same stock is live again";
    mdlink::market::release (waiting ("FetchMinData"));
    EXPECT_TRUE (test::waitFor ([this] { return ! data.getDays().empty(); }));
}

TEST_F (Minutes, showTheCallAuctionByModeAndPhase)
{
    // The first record is before 09:15 and the second is of another day. Two share the moment
    // 09:15:10 and count once, which leaves 2 of 5.
    const auto auction = { minute ("2024-01-05 09:14:50", 1), minute ("2024-01-04 09:20:00", 1), minute ("2024-01-05 09:15:00", 10.4),
                           minute ("2024-01-05 09:15:10", 10.2), minute ("2024-01-05 09:15:10", 10.1) };
    data.setCode (code);
    receive (answer (code, 10, {}, auction, 2));
    EXPECT_TRUE (data.isCallAuctionShown()) << "by itself while it runs";
    EXPECT_EQ (data.getAuction().size(), 2u) << "of this day, from 09:15 on, one for each moment";
    EXPECT_DOUBLE_EQ (data.getMax(), 10.4);
    // Between two records the earlier one holds: 09:15:05 gives that of 09:15:00.
    EXPECT_EQ (data.findRecordAt (test::marketTime ("2024-01-05 09:15:05")).price, 10.4);
    // Trading has begun, so the auction disappears by itself and its 10.4 no longer counts for the
    // range.
    push (answer (code, 10, { minute ("2024-01-05 09:30:00", 10.2) }, {}, 4));
    EXPECT_FALSE (data.isCallAuctionShown());
    EXPECT_FALSE (data.isInCallAuction (920));
    EXPECT_DOUBLE_EQ (data.getMax(), 10.2);

    data.setAuctionMode (Min_Data::auctionOn);
    EXPECT_TRUE (data.isInCallAuction (920));
    data.setDays (3);
    EXPECT_FALSE (data.isCallAuctionShown()) << "one day only";
    data.setDays (1);
    EXPECT_TRUE (data.isCallAuctionShown());
    // An unknown mode leaves the one that was set.
    data.setAuctionMode (683);
    EXPECT_EQ (data.getAuctionMode(), Min_Data::auctionOn);
    data.setCode ("SH000001");
    EXPECT_FALSE (data.isCallAuctionShown()) << "an index has none";
}

TEST_F (Minutes, haveIndicatorsWithARangeOfTheirOwn)
{
    data.setCode (code);
    receive (answer (code, 1500, { minute ("2024-01-05 09:30:00", 1510, 3000), minute ("2024-01-05 09:31:00", 1480, 5000) }));
    MinFormulaData volume (data, false), average (data, true);
    EXPECT_FALSE (volume.setFormula ("no such indicator"));
    EXPECT_TRUE (volume.setFormula ("VOL"));
    // False also for the indicator that is already set, not only for an unknown one.
    EXPECT_FALSE (volume.setFormula ("VOL"));
    volume.compute();
    // A hand is 100 shares: 5000 / 100 = 50.
    EXPECT_EQ (volume.getMax(), 50) << "hands, not the price that colours the bars";
    EXPECT_EQ (volume.getMin(), 0);
    average.setFormula ("AVERAGE");
    average.compute();
    // The averages are 1510 and 1480, so the larger distance from 1500 is 20 and the range ends at
    // 1520.
    EXPECT_DOUBLE_EQ (average.getMax(), 1520) << "as far up as down";

    push (answer (code, 1500, { minute ("2024-01-05 09:32:00", 1500, 9000) }));
    volume.compute();
    EXPECT_EQ (volume.getMax(), 90);
    const auto at = [&] (std::int64_t moment) { return volume.getValuesAt (moment).entries.at (0).value; };
    // -1 asks for the newest minute. A moment after the last record gives that record too.
    EXPECT_EQ (at (-1), 90);
    EXPECT_EQ (at (test::marketTime ("2024-01-05 09:31:00")), 50);
    EXPECT_EQ (at (test::marketTime ("2024-01-05 15:00:00")), 90);
}

// A volume that is much for the shares that are traded, not for all there are.
TEST_F (Minutes, areJudgedByTheSharesThatAreTraded)
{
    std::shared_ptr<v1::Financial> share;
    // Looks for a share of which at most nine tenths are traded, so that measuring by all shares
    // would give a clearly different figure.
    for (int i = 600000; share == nullptr || share->floatShares > 0.9 * share->totalShares; ++i)
        share = v1::QNdata_getFin ({ "SH" + std::to_string (i) }).front();
    std::vector<v1::HisQuote> morning;
    for (int i = 0; i < 90; ++i)
    {
        // The base is 4 per cent of the traded shares spread over 240 minutes. With 1,000,000,000
        // of them that is about 166,667 a minute: usual minutes get 0.95 of it, and minute 60 gets
        // 9.5 times, ten times its neighbours, just as the price rises to 1505.
        auto record = minute ("2024-01-05 09:30:00", i < 60 ? 1500 : 1505, std::int64_t (share->floatShares * 0.04 / 240 * (i == 60 ? 9.5 : 0.95)));
        record.time += 60 * i;
        record.amount = record.price * double (record.volume);
        morning.push_back (record);
    }
    data.setCode (share->code);
    receive (answer (share->code, 1500, morning), share->code);
    MinFormulaData signals (data, true);
    signals.setFormula ("STZF");
    signals.compute();
    // Index 60 is 10:30, the minute with the large volume; the signal must be set there.
    EXPECT_TRUE (std::ranges::any_of (signals.getDays().at (0).outputs, [] (auto& one) { return one.draw->condition[60] > 0; }));
}

TEST (PriceRange, joinsWhatIsMeasuredFromItsOwnClose)
{
    CalcMaxMinValue ranges;
    ranges.update ("SZ000001", 21, 19, 20);
    EXPECT_EQ (ranges.getRange().max, CalcMaxMinValue::none) << "nothing to measure it by";
    // 21 and 19 are 5 per cent either way of 20, which is 10.5 and 9.5 on the close of 10 and
    // wider than 10.3 and 9.7.
    ranges.update ({}, 10.3, 9.7, 10);
    EXPECT_DOUBLE_EQ (ranges.getRange().max, 10.5);
    // A missing maximum and a previous close of 0 both leave the range as it is.
    ranges.update ("bad", CalcMaxMinValue::none, 1, 10);
    ranges.update ("worse", 100, 1, 0);
    EXPECT_DOUBLE_EQ (ranges.getRange().min, 9.5);
    ranges.remove ("SZ000001");
    EXPECT_DOUBLE_EQ (ranges.getRange().max, 10.3);
}
