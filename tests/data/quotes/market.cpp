/*
 * Checks the long-lived market data that is shared through single instances: index quotes, the
 * trade calendar, the search history of each user and the stocks looked at today. Each manager is
 * reached by getInstance and ended by releaseInstance, so a test that leaves one behind would pass
 * its state on to the next. Two clocks are set by hand, the market's own and the program's, to
 * move across midnight without waiting. The history tests release the manager between steps so
 * that the next call has to read its file.
 */
#include <gtest/gtest.h>

#include "data/quotes/CRecentBrowseDataMgr.h"
#include "data/quotes/Global_QuoteDataMgr.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "data/quotes/TradeCalendar_Mgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "mdlink/services.h"
#include "sys/Clock.h"
#include "sys/Writer.h"
#include "sys/Files.h"

using test::marketTime;

TEST (IndexQuotes, TellTheStateOfTheMarket)
{
    struct Heard : Global_QuoteDataMgr::Listener
    {
        // A set, so repeated quotes of one index do not count towards the four awaited below.
        void onIndexQuote (const std::string& code) override { codes.insert (code); }
        std::set<std::string> codes;
    } heard;

    const test::BuiltInMarket market;
    auto& indices = *Global_QuoteDataMgr::getInstance();
    indices.addListener (&heard);
    // Added twice on purpose: the single removeListener further down must be enough to silence it.
    indices.addListener (&heard);
    EXPECT_EQ (indices.getMarketStatus(), 0);

    indices.subscribeIndexQuotes();
    ASSERT_TRUE (test::waitFor ([&] { return heard.codes.size() == 4; }));
    EXPECT_EQ (indices.getMarketStatus(), 4);
    EXPECT_EQ (indices.getMarketTime(), marketTime ("2024-01-05 10:30:00"));

    IndexQuote quote;
    // SH600000 is a stock and not an index, so the quote is left without a code.
    indices.getQuote ("SH600000", quote);
    EXPECT_TRUE (quote.code.empty());
    indices.getQuote ("SH000001", quote);
    // value4 is value3 in percent of value2; the tolerance leaves room for its rounding.
    EXPECT_NEAR (quote.value3 / quote.value2 * 100, quote.value4, 0.01);

    indices.removeListener (&heard);
    heard.codes.clear();
    mdlink::market::setClock (marketTime ("2024-01-05 16:00:00"));
    mdlink::market::settle();
    Global_QuoteDataMgr::releaseInstance();                      // what is on its way finds nobody
    test::runLoop (50);
    EXPECT_TRUE (heard.codes.empty());
}

namespace {

struct Calendar : testing::Test
{
    // Releasing the calendar makes the next test start without any days.
    ~Calendar() override { mdlink::market::hold (false); TradeCalendar_Mgr::releaseInstance(); }

    // Answers the newest request and runs the loop, where the calendar takes the days in. A failed
    // ASSERT leaves only this helper; the test itself goes on.
    void answer (const std::string& text)
    {
        const auto held = mdlink::market::held();
        ASSERT_FALSE (held.empty());
        mdlink::market::answer (held.back().id, text);
        mdlink::market::settle();
        test::runLoop (20);
    }

    test::BuiltInMarket market;
    TradeCalendar_Mgr& calendar = *TradeCalendar_Mgr::getInstance();
};

}

TEST_F (Calendar, CountsDaysAsTheExchangeDoes)
{
    EXPECT_EQ (calendar.getLatestTradeDay(), 0);
    mdlink::market::hold (true);
    calendar.start (1);
    // A time after the date is accepted, while "abc" and "2024" are no dates and are passed over.
    // Three days remain.
    answer (R"({"data":["2024-03-13","2024-03-14 00:00:00","2024-03-15","abc","2024"]})");

    const auto thursday = marketTime ("2024-03-14 00:00:00"), friday = marketTime ("2024-03-15 00:00:00");
    EXPECT_EQ (calendar.getLatestTradeDay(), friday);
    EXPECT_EQ (calendar.getTradeDays (thursday, thursday + 15 * 3600), std::vector<std::int64_t> { thursday });
    // One second past midnight still counts as Thursday: the start goes back to the beginning of
    // its day. The end counts as it is, so 15:00 on Thursday does not reach Friday.
    EXPECT_EQ (calendar.getTradeDays (thursday + 1, friday), (std::vector<std::int64_t> { thursday, friday }));
    EXPECT_TRUE (calendar.getTradeDays (friday, thursday).empty());
    // Saturday to Monday lies behind the last known day, so nothing is made up for it.
    EXPECT_TRUE (calendar.getTradeDays (friday + 86400, friday + 3 * 86400).empty());
}

TEST_F (Calendar, KeepsItsDaysUntilBetterOnesCome)
{
    calendar.start (1);
    ASSERT_TRUE (test::waitFor ([this] { return calendar.getLatestTradeDay() == marketTime ("2024-01-05 00:00:00"); }));

    mdlink::market::hold (true);
    // Minute 11 asks for nothing; minutes 12 and 24 each send a request.
    calendar.onMinutes (11);
    EXPECT_TRUE (mdlink::market::held().empty());
    calendar.onMinutes (12);
    answer ("no json");
    EXPECT_EQ (calendar.getLatestTradeDay(), marketTime ("2024-01-05 00:00:00"));
    calendar.onMinutes (24);
    // A readable answer replaces all the days instead of adding to them, so one is left in the
    // whole range.
    answer (R"({"data":["2024-01-08"]})");
    EXPECT_EQ (calendar.getTradeDays (0, marketTime ("2030-01-01 00:00:00")).size(), 1u);

    mdlink::market::hold (false);                               // left on over night
    // Nobody calls onMinutes here: the new date alone must bring the new day.
    mdlink::market::setClock (marketTime ("2024-01-09 09:00:00"));
    EXPECT_TRUE (test::waitFor ([this] { return calendar.getLatestTradeDay() == marketTime ("2024-01-09 00:00:00"); }));
}

namespace {

struct History : testing::Test
{
    // The name is asked for through this object, so a test changes the user by assigning the
    // member. The destructor has to take the function back before the member is gone.
    History()            { SpiritRecordMgr::useUserName ([this] { return user; }); }
    // The file goes last: a write still waiting after the removal would create it again for the
    // next test.
    ~History() override
    {
        SpiritRecordMgr::releaseInstance();
        SpiritRecordMgr::useUserName ({});
        sys::useClock ({});
        sys::finishWriting();
        sys::fs::remove (file);
    }

    static void pick (const std::string& code, int kind = 1, int category = 1)
    {
        v1::ObjInfo info;
        info.code = code;
        info.name = "岚川银行";
        info.category = category;
        info.floatShares = 1e8;
        SpiritRecordMgr::getInstance()->addRecord (info, kind);
    }

    static std::string picked (int mask, int kind = 1)
    {
        std::vector<v1::ObjInfo> records;
        SpiritRecordMgr::getInstance()->getRecords (records, mask, kind);
        std::string codes;
        for (auto& record : records)
            codes += record.code + " ";
        return codes;
    }

    juce::String user { "anna" };
    // Must be spelled as the manager spells it, since the damaged file is read and written through
    // this path.
    const sys::fs::path file = sys::userFolder ({}) / "KeyboradSprirtRecord";
};

}

TEST_F (History, RemembersThePicksOfEachUser)
{
    pick ("A"); pick ("B"); pick ("C", 4); pick ("I", 1, 0); pick ("A");
    EXPECT_EQ (picked (0), "A I B ");
    EXPECT_EQ (picked (SpiritRecordMgr::stocks), "A B ");
    EXPECT_EQ (picked (11, 4), "C ");
    pick ("A", 4);                                               // a code stands in one box only
    EXPECT_EQ (picked (0), "I B ");

    user = "";
    // Without a user name the pick is not kept, and nothing is returned.
    pick ("D");
    EXPECT_EQ (picked (0), "");
    user = "ben";
    EXPECT_EQ (picked (0), "");

    user = "anna";
    // More than the history holds: the list ends at 101 records.
    for (int i = 0; i < 150; ++i)
        pick (std::to_string (i));
    std::vector<v1::ObjInfo> records;
    SpiritRecordMgr::getInstance()->getRecords (records, 0, 1);
    EXPECT_EQ (records.size(), 101u);
}

TEST_F (History, LivesForADay)
{
    sys::useClock ([] { return marketTime ("2024-01-05 23:00:00"); });
    pick ("A");
    // Drops what is in memory, so the next read shows what the file has kept.
    SpiritRecordMgr::releaseInstance();
    sys::useClock ([] { return marketTime ("2024-01-05 23:59:00"); });
    EXPECT_EQ (picked (0), "A ");

    std::vector<v1::ObjInfo> records;
    SpiritRecordMgr::getInstance()->getRecords (records, 0, 1);
    EXPECT_EQ (records.at (0).name, "岚川银行");
    EXPECT_EQ (records.at (0).floatShares, 1e8);

    SpiritRecordMgr::releaseInstance();
    // Two minutes after the last successful read the record is gone. The calendar day decides, not
    // 24 hours.
    sys::useClock ([] { return marketTime ("2024-01-06 00:01:00"); });
    EXPECT_EQ (picked (0), "");
}

TEST_F (History, StartsEmptyFromADamagedFile)
{
    pick ("A");
    SpiritRecordMgr::releaseInstance();
    sys::finishWriting();
    const auto whole = sys::readFile (file).value();
    for (std::size_t at = 0; at < whole.size(); ++at)            // among them every length: no memory is made for it
    {
        auto damaged = whole;
        damaged[at] = '\x7f';
        sys::replaceFile (file, damaged);
        EXPECT_NO_THROW (picked (0)) << at;
        // Makes the next round load its own damaged file instead of using the records in memory.
        SpiritRecordMgr::releaseInstance();
    }
    sys::replaceFile (file, whole.substr (0, whole.size() / 2));
    EXPECT_NO_THROW (picked (0));
    pick ("B");
    SpiritRecordMgr::releaseInstance();
    // Looks only for B, because records from the intact half may be there as well. New picks must
    // be saved and read again after a bad load.
    EXPECT_NE (picked (0).find ("B "), std::string::npos);
}

TEST (RecentStocks, OfLastWeekAreNotTodays)
{
    const test::BuiltInMarket market;
    const auto lookAt = [] (const char* time, const char* code)
    {
        // The time is worked out once and captured, so the clock stands still during the call.
        sys::useClock ([now = marketTime (time)] { return now; });
        v1::ObjInfo info;
        info.code = code;
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
        std::string codes;
        std::vector<v1::ObjInfo> today;
        CRecentBrowseDataMgr::getInstance()->getTodayList (today);
        for (auto& stock : today)
            codes += stock.code + " ";
        return codes;
    };

    EXPECT_EQ (lookAt ("2024-01-02 10:00:00", "SH600000"), "SH600000 ");
    // Each call may return only its own stock. The first and the last day are both Tuesdays, so a
    // list kept by weekday alone would bring back SH600000.
    EXPECT_EQ (lookAt ("2024-01-08 23:59:00", "SH600001"), "SH600001 ");
    EXPECT_EQ (lookAt ("2024-01-09 00:01:00", "SH600002"), "SH600002 ");         // Tuesday again

    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
    sys::useClock ({});
}
