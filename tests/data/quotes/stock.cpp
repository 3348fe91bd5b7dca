/*
 * Checks what is shown for a single stock: its trades, its volume by price, its five price levels
 * and its main quote. The trade tests keep every delivery held and let it go by hand, so the data
 * sees just the batches that a test pushes and in that order. The quote tests change stocks or
 * push records that do not belong, and check that what is shown stays with the chosen code.
 */
#include <gtest/gtest.h>

#include "data/quotes/CStockInfoData.h"
#include "data/quotes/CStockInfoFiveData.h"
#include "data/quotes/CTickGraph_Data.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"

namespace {

using Times = std::vector<int>;

// One stock's trades as they are pushed, at seconds after ten o'clock.
struct Trades : testing::Test
{
    Trades()                                        { mdlink::market::hold (true); }
    ~Trades() override { mdlink::market::hold (false); }

    // Subscribing asks for the stock's trades. These requests are dropped before they can be
    // answered, or the market's own trades would mix with the pushed ones.
    void subscribe()                                // only what the test pushes comes
    {
        data.subscribe ("SH600000");
        for (const auto& waiting : mdlink::market::held())
            mdlink::market::drop (waiting.id);
    }

    // The code and the day go into the record only. The stream stays that of SH600000, so a
    // foreign code arrives where it does not belong.
    void push (const Times& times, const std::string& code = "SH600000", int day = 0)
    {
        veltra::Ticks record { { code, 10, false }, {} };
        for (const int second : times)
            record.ticks.push_back ({ code, tenOClock + day * 86400 + second, 10, 100, 1 });
        deliver (record);
    }

    // Holding is on, so the push waits in the queue until it is released. After that it still has
    // to pass through the message loop before the data changes.
    void deliver (const veltra::Ticks& record, mdlink::getter_indicator indicator = mdlink::indicatorDone)
    {
        mdlink::market::push<mdlink::FetchTicks> ("SH600000", record, indicator);
        for (const auto& waiting : mdlink::market::held())
            mdlink::market::release (waiting.id);
        mdlink::market::settle();
        test::runLoop (5);
    }

    // The remainder removes whole days, so a trade three seconds after ten on the next day reads
    // as 3.
    Times shown()
    {
        Times times;
        for (const auto& tick : data.getVisibleTicks())
            times.push_back (int ((tick.time - tenOClock) % 86400));
        return times;
    }

    static Times range (int first, int last)
    {
        Times times;
        for (int t = first; t <= last; ++t)
            times.push_back (t);
        return times;
    }

    const std::int64_t tenOClock = test::marketTime ("2024-01-05 10:00:00");
    // Built before data and destroyed after it.
    test::BuiltInMarket market;
    CTick_Data data;
};

}

TEST_F (Trades, AreMergedWhereTheyBelong)
{
    // A batch replaces what is stored between its first and its last time. In the second row 1 to
    // 6 covers 3, which is not in the batch and goes, while 9 stays. In the sixth the batch starts
    // with two trades at second 20 where three are stored: all three remain and only 25 is new.
    const struct { Times stored, batch, result; } rows[] = {
        { { 1, 5 }, { 0, 5 }, { 0, 5 } },                                           // one end in common
        { { 3, 6, 9 }, { 1, 6 }, { 1, 6, 9 } },
        { { 10, 20, 30, 40, 50 }, { 20, 25, 30 }, { 10, 20, 25, 30, 40, 50 } },
        { { 10, 20, 30 }, { 15, 25 }, { 10, 15, 25, 30 } },                         // none
        { { 10, 20 }, { 1, 2 }, { 1, 2, 10, 20 } },                                 // older
        { { 10, 20, 20, 20 }, { 20, 20, 25 }, { 10, 20, 20, 20, 25 } },             // begins within a second
        { { 10, 20 }, {}, { 10, 20 } } };
    data.setRowCount (1000);
    for (const auto& row : rows)
    {
        // Subscribing again clears the trades of the row before.
        subscribe();
        push (row.stored);
        push (row.batch);
        EXPECT_EQ (shown(), row.result);
    }
    push ({ 7 }, "SH600001");
    EXPECT_EQ (shown(), Times ({ 10, 20 }));
    // A failed delivery changes nothing, whatever its record says.
    deliver ({ { "SH600000", 10, true }, {} }, mdlink::indicatorFailed);
    EXPECT_EQ (shown(), Times ({ 10, 20 }));
    push ({ 3 }, "SH600000", 1);                    // the next day begins anew
    EXPECT_EQ (shown(), Times ({ 3 }));
}

TEST_F (Trades, FollowTheEndUntilTheUserTurnsAPage)
{
    subscribe();
    data.setRowCount (10);
    push (range (0, 4));
    EXPECT_EQ (shown(), range (0, 4));
    // At the end only 8 of the 10 rows are filled, so trade 99 is the last of 92 to 99.
    push (range (5, 99));
    EXPECT_EQ (shown(), range (92, 99));
    // A page turned by hand fills all 10 rows and ends just before the first trade shown so far,
    // 92. New trades do not move it.
    data.pageUp();
    EXPECT_EQ (shown(), range (82, 91));
    push (range (100, 101));
    EXPECT_EQ (shown(), range (82, 91));
    data.pageDown();
    EXPECT_EQ (shown(), range (92, 101));
    // Turning past the last page follows the end again, with 8 rows: 94 to 101, then 95 to 102.
    data.pageDown();
    EXPECT_EQ (shown(), range (94, 101));
    push ({ 102 });
    EXPECT_EQ (shown(), range (95, 102));
    // More turns than there are pages; the first page stays full at 0 to 9.
    for (int i = 0; i < 20; ++i)
        data.pageUp();
    EXPECT_EQ (shown(), range (0, 9));
    EXPECT_TRUE (data.isAtTop());
}

TEST (VolumeByPrice, HasARowForEachPrice)
{
    const test::BuiltInMarket market;
    // Keeps the market's own volumes away while the rows of the test are counted.
    mdlink::market::hold (true);
    CTickGraph_Data data;
    data.subscribe ("SH600000");
    // In floating point 2.01 * 100 falls just short of 201, and 1.13 * 100 just short of 113. Cut
    // off instead of rounded they would give 200 and 112, the rows of 2.00 and 1.12.
    data.mergePriceVolume ({ { 2.00, 100, 200, 0 }, { 2.01, 60, 40, 0 }, { 1.13, 0, 0, 500 }, { 1.12, 0, 0, 0 } });
    EXPECT_EQ (data.count(), 4);                    // no two prices share a row
    data.mergePriceVolume ({ { 1.13, 0, 0, 100 }, { 2.00, 150, 150, 0 } });
    EXPECT_EQ (data.count(), 4);
    EXPECT_EQ (data.getMaxVolume(), 500);
    mdlink::market::hold (false);
    ASSERT_TRUE (test::waitFor ([&] { return data.getPreClose() > 0; }));
    // Enough rows to show every price; only then do the shares add up to 100.
    data.setRowCount (1000);
    const auto rows = data.getVisibleRows();
    double sum = 0;
    for (const auto& row : rows)
        sum += row.share;
    EXPECT_NEAR (sum, 100, 1e-6);
    ASSERT_GE (rows.size(), 4u);
    EXPECT_EQ (rows[1].total, 100);                 // counted once
    EXPECT_EQ (rows[1].sell, 100);
}

//==============================================================================

namespace {

// Sets the price both as the last price and as the best buy price, which is the one the test
// reads.
veltra::FullQuote quoteOf (const std::string& code, double price)
{
    auto quote = mdlink::market::quote (code);
    quote.five.buyPrices[0] = quote.dyna.lastPrice = price;
    return quote;
}

}

TEST (StockQuote, BelongsToTheStockThatIsShown)
{
    const test::BuiltInMarket market;
    CStockInfoFiveData levels;
    levels.setStockCode ("SH600000", false);
    mdlink::market::settle();                       // its first quote is on its way to the message thread
    // Changing the stock empties the levels at once. The quote of the first one is still queued
    // and must not fill them.
    levels.setStockCode ("SH600001", false);
    EXPECT_TRUE (levels.getFiveLevels().code.empty());
    std::string codes;
    struct Heard : CStockInfoDataBase::Listener
    {
        void onQuoteChanged() override   { changed(); }
        std::function<void()> changed;
    } heard;
    // Set before the listener is registered, because calling an empty std::function throws.
    heard.changed = [&] { codes += levels.getFiveLevels().code + " "; };
    levels.setListener (&heard);
    ASSERT_TRUE (test::waitFor ([&] { return ! codes.empty(); }));
    EXPECT_EQ (codes, "SH600001 ");

    const double price = levels.getFiveLevels().buyPrices[0];
    // The first push has another stock's code on the right stream, the second the right code but a
    // failed indicator. Neither may change the price.
    mdlink::market::push<mdlink::FetchFullQuote> ("SH600001", quoteOf ("SH600000", 1));
    mdlink::market::push<mdlink::FetchFullQuote> ("SH600001", quoteOf ("SH600001", 2), mdlink::indicatorFailed);
    mdlink::market::settle();
    test::runLoop (20);
    EXPECT_EQ (levels.getFiveLevels().buyPrices[0], price);
}

TEST (StockQuote, OpeningAuctionHasOnePrice)
{
    veltra::FullQuote quote;
    quote.dyna.lastPrice = 10.5;
    quote.five.phaseCode = 23;
    quote.five.buyPrices[1] = 9;
    quote.five.auctionBuyVolume = 1200;
    quote.five.auctionSellVolume = 800;
    // In this phase both sides show the last price, 10.5, with the auction volumes 1200 and 800.
    // The 9 in the second level is cleared.
    const auto levels = fiveLevelsOf (quote);
    EXPECT_EQ (std::tuple (levels.buyPrices[0], levels.sellPrices[0], levels.buyVolumes[0], levels.sellVolumes[0], levels.buyPrices[1]),
               std::tuple (10.5, 10.5, 1200, 800, 0.0));
}

TEST (StockQuote, KeepsItsSharesAndCountsTrades)
{
    const test::BuiltInMarket market;
    CStockInfoData data;
    data.setStockCode ("SZ000001", true);
    // The shares are known before the loop has run, so they do not come from the quote, and the
    // quote must not overwrite them.
    const double shares = data.getQuote().totalShares;
    EXPECT_GT (shares, 0);
    ASSERT_TRUE (test::waitFor ([&] { return data.getQuote().lastPrice > 0; }));
    EXPECT_EQ (data.getQuote().totalShares, shares);
    // 1000 / 7 is cut down to 142, and no trades give 0 instead of a division by zero. The
    // Shanghai code gets -1 although it has a count.
    const struct { const char* code; std::int64_t volume, trades, each; } rows[] = {
        { "SZ000001", 1000, 7, 142 }, { "SZ000001", 1000, 0, 0 }, { "SH600000", 1000, 7, -1 } };
    for (const auto& row : rows)
    {
        v1::Dyna quote;
        quote.code = row.code;
        quote.volume = row.volume;
        quote.tradeCount = row.trades;
        deriveTradeCounts (quote);
        EXPECT_EQ (quote.volumePerTrade, row.each);
    }

    veltra::FullQuote wrong;                                    // a division that the processor refuses
    wrong.dyna.code = "SZ000001";
    // The smallest 64-bit number divided by -1 would be 2^63, one more than the type can hold.
    wrong.dyna.volume = std::numeric_limits<std::int64_t>::min();
    wrong.dyna.tradeCount = -1;
    mdlink::market::push<mdlink::FetchFullQuote> ("SZ000001", wrong);
    // The pushed quote has no price, so a last price of 0 shows that it has arrived. Its negative
    // volume is shown as 0.
    ASSERT_TRUE (test::waitFor ([&] { return data.getQuote().lastPrice == 0; }));
    EXPECT_EQ (data.getQuote().volume, 0);
}
