/*
 * Drives a windowed list of instrument codes against a built-in market and checks which rows,
 * quotes and notices come out. The fixture is the list's own listener: it counts row changes and
 * removals and writes down the codes it is told of. The market's answers arrive through the
 * message loop, so a test starts something, waits for a notice and then reads the rows. Where the
 * order of answers matters, the test holds deliveries back and answers them by id.
 */
#include <gtest/gtest.h>

#include "data/quotes/CPinYinMgr.h"
#include "data/quotes/CQuotationData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "mdlink/instruments.h"

using ns_quote::CQuotationData;
using mdlink::UnionBlockSort;
using Codes = std::vector<std::string>;

namespace {

struct List : testing::Test, CQuotationData::Listener
{
    List()                                       { list->setListener (this); }
    // Holding is a switch of the market, not of this object, so it is turned off here for the next
    // test. The body runs while list and market still exist.
    ~List() override                             { mdlink::market::hold (false); }

    void rowsChanged() override                          { ++changes; }
    void quoteChanged (const std::string& code) override { told.push_back (code); }
    void fundFlowChanged (const juce::String& code, CQuotationData*) override
    {
        // The prefix keeps fund flow notices apart from quote notices in the same vector.
        told.push_back ("flow " + code.toStdString());
    }
    void codeRemoved() override                          { ++removals; }

    Codes rows() const
    {
        Codes codes;
        list->copyRowCodes (codes);
        return codes;
    }

    // The loop does not stop at the first match, so the last ranking in the queue wins. Without
    // one the result is 0.
    static std::uint64_t heldRanking()           // the newest
    {
        std::uint64_t id = 0;
        for (auto& delivery : mdlink::market::held())
            if (delivery.operation == "UnionBlockSort")
                id = delivery.id;
        return id;
    }

    // Rows keep the order of the codes, which is the ranking. A negative total means as many as
    // there are codes; a larger one plays a market that promises more rows than it sends.
    static UnionBlockSort::ReturnT ranking (const Codes& codes, int total = -1)
    {
        UnionBlockSort::ReturnT answer;
        answer.total = total < 0 ? int (codes.size()) : total;
        for (auto& code : codes)
            answer.rows.emplace_back (code, 1.0);
        return answer;
    }

    // Pushes an empty quote for each code of the block while deliveries are held, and counts by
    // how much the queue grows: a push that nobody follows adds nothing to it.
    static int openStreams()                     // full quotes that somebody follows
    {
        v1::stBlock all;
        v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
        // What is still under way must be through before holding starts, or it would be counted as
        // well.
        mdlink::market::settle();
        mdlink::market::hold (true);
        const auto before = mdlink::market::held().size();
        for (auto& code : all.stocks)
            mdlink::market::push<mdlink::FetchFullQuote> (code, {});
        const auto open = mdlink::market::held().size() - before;
        mdlink::market::hold (false);
        return int (open);
    }

    // Declared before the list, so it is built first and outlives it.
    test::BuiltInMarket market;
    std::shared_ptr<CQuotationData> list = std::make_shared<CQuotationData>();
    Codes told;
    int changes = 0, removals = 0;
};

}

TEST_F (List, RanksAMarketAmongAllInstrumentsAndKeepsItsMembers)
{
    // Must come before setSource, or the market would answer by itself and heldRanking would find
    // nothing to answer.
    mdlink::market::hold (true);
    list->setWindow (0, 10);
    list->setSource ("SH_A", 199, true, true);
    EXPECT_EQ (list->request.code, "qn_1_sec_19");
    EXPECT_EQ (list->request.start, 0);
    EXPECT_EQ (list->request.count, 0) << "all";

    // Ranks 2 and 3 are the Shanghai codes; they move up to rows 0 and 1, the Shenzhen codes drop
    // out, and the rest of the ten rows stays empty.
    mdlink::market::answer (heldRanking(), ranking ({ "SZ000001", "SH600003", "SH600000", "SZ300001" }));
    ASSERT_TRUE (test::waitFor ([this] { return changes == 1; }));
    EXPECT_EQ (rows(), Codes ({ "SH600003", "SH600000", "", "", "", "", "", "", "", "" }));
    EXPECT_EQ (list->findRows ("SH600000"), std::vector<int> { 1 });
}

TEST_F (List, FollowsTheMarketsOwnOrder)
{
    list->setDataKinds (CQuotationData::fullQuotes);
    list->setWindow (0, 20);
    list->setSource ("qn_1_sec_8", 199, true, true);
    ASSERT_TRUE (test::waitFor ([this] { return changes > 0; }));
    EXPECT_EQ (rows().size(), 20u);
    // The window covers rows 0 to 19, so row 25 has no code although the block goes on.
    EXPECT_EQ (list->getCodeAt (25), "");

    // The ratios compared below come from quotes, and those arrive only for codes that are
    // subscribed.
    list->subscribeCodes (rows());
    ASSERT_TRUE (test::waitFor ([this] { return told.size() >= 20; }));
    for (int row = 1; row < 20; ++row)
        EXPECT_GE (list->dynaOf (list->getCodeAt (row - 1))->changeRatio,
                   list->dynaOf (list->getCodeAt (row))->changeRatio)
            << row;
}

TEST_F (List, DropsTheAnswerForAListNoLongerShown)
{
    mdlink::market::hold (true);
    list->setWindow (0, 10);
    list->setSource ("qn_1_sec_8", 199, true, true);
    const auto old = heldRanking();
    list->setSource ("qn_1_sec_10", 199, true, true);
    const auto current = heldRanking();
    ASSERT_NE (old, current);

    // The newer request is answered first, so the old answer arrives last and would overwrite the
    // right rows if the list took it.
    mdlink::market::answer (current, ranking ({ "SZ000002" }));
    mdlink::market::answer (old, ranking ({ "SZ000001", "SH600000" }));
    mdlink::market::settle();
    // That nothing more happens cannot be waited for, so the loop gets time in which a wrong
    // notice would show.
    test::runLoop (250);
    EXPECT_EQ (rows(), Codes { "SZ000002" });
    EXPECT_EQ (changes, 1);
}

TEST_F (List, ABlockThatShrinksLeavesNoOldCodesBehind)
{
    mdlink::market::hold (true);
    list->setWindow (0, 3);
    list->setSource ("qn_1_sec_8", 199, true, true);
    mdlink::market::answer (heldRanking(), ranking ({ "SZ000001", "SZ000002", "SH600000" }));
    ASSERT_TRUE (test::waitFor ([this] { return changes == 1; }));

    list->setSource ("qn_1_sec_10", 199, true, true);
    // The total still says 3 but only one row comes. Rows 1 and 2 must turn empty instead of
    // keeping SZ000002 and SH600000.
    mdlink::market::answer (heldRanking(), ranking ({ "SH600001" }, 3));
    ASSERT_TRUE (test::waitFor ([this] { return changes == 2; }));
    EXPECT_EQ (rows(), Codes ({ "SH600001", "", "" }));
}

TEST_F (List, ShowsTheChangeInPercentOfThePreviousClose)
{
    list->setCodes ({ "SH600000", "SZ000001" }, false);
    list->subscribeQuotes ({ "SH600000", "SZ000001" });
    ASSERT_TRUE (test::waitFor ([this] { return told.size() >= 2; }));

    // 0.25 / 9.87 is 2.533 percent, kept as 2.53. A previous close of 0 gives 0 instead of a
    // division by zero.
    for (auto [code, preClose, percent] : { std::tuple ("SH600000", 9.87, 2.53), { "SZ000001", 0.0, 0.0 } })
    {
        veltra::FullQuote update;
        update.dyna.code = code;
        update.dyna.change = 0.25;
        update.dyna.preClose = preClose;
        // Emptied before the push, so that the wait below does not end on an earlier notice.
        told.clear();
        mdlink::market::push<mdlink::FetchFullQuote> (code, update);
        ASSERT_TRUE (test::waitFor ([this] { return ! told.empty(); }));
        EXPECT_EQ (list->dynaOf (code)->changeRatio, percent) << code;
    }
}

TEST_F (List, TellsOfManyUpdatesAtOnceAndOnlyOfTheNewest)
{
    list->subscribeQuotes ({ "SH600000" });
    ASSERT_TRUE (test::waitFor ([this] { return ! told.empty(); }));
    told.clear();

    veltra::FullQuote update;
    update.dyna.code = "SH600000";
    for (int i = 1; i <= 1000; ++i)
    {
        update.dyna.lastPrice = i;
        mdlink::market::push<mdlink::FetchFullQuote> ("SH600000", update);
    }
    // Waits for the last price, not for a notice, since a notice may come while later updates are
    // still queued. One notice per update would make 1000.
    ASSERT_TRUE (test::waitFor ([this] { return list->dynaOf ("SH600000")->lastPrice == 1000; }));
    EXPECT_LT (told.size(), 10u);
}

TEST_F (List, FollowsOnlyWhatIsOnScreenWhileTheListIsScrolled)
{
    const test::BuiltInMarket whole ("2024-01-05 10:30:00", 5000);
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    list->setDataKinds (CQuotationData::fullQuotes);
    list->setCodes ({ all.stocks.begin(), all.stocks.end() }, false);
    const auto count = int (all.stocks.size());

    Codes visible;
    // Steps of 7 leave 13 of the 20 rows on screen, so most streams carry over; steps of 70
    // replace them all. Both must let go of what has scrolled away.
    for (int first = 0; first < count; first += first < 100 ? 7 : 70)
    {
        list->setWindow (first, 20);
        list->copyVisibleCodes (visible);
        list->subscribeCodes (visible);
        ASSERT_LE (openStreams(), 20) << first;
    }
    list->reset();
    EXPECT_EQ (openStreams(), 0);
}

TEST_F (List, KeepsTheWindowInsideTheList)
{
    Codes codes;
    for (int i = 0; i < 30; ++i)
        codes.push_back ("SH6000" + std::to_string (10 + i));
    list->setCodes (codes, true);
    // Start 25 with 10 rows would pass the end of 30 codes, so the start moves back to 30 - 10 =
    // 20, whichever of the two is set last.
    list->setWindowStart (25);
    list->setWindowCount (10);

    Codes visible;
    list->copyVisibleCodes (visible);
    EXPECT_EQ (list->getWindowStart(), 20);
    EXPECT_EQ (visible, Codes (codes.begin() + 20, codes.end()));
    EXPECT_EQ (list->getCodeAt (25), codes[25]);                 // the whole list is loaded

    // From here only rows 20 to 24 have codes. Row 10 reads as empty, and codes[2] is not found
    // although it belongs to the list.
    list->setWindow (20, 5);
    EXPECT_EQ (list->getCodeAt (21), codes[21]);                 // only the window is
    EXPECT_EQ (list->getCodeAt (10), "");
    EXPECT_EQ (list->findRows (codes[2]), std::vector<int>());
    // The codes begin at SH600010, so 600032 is row 22. The number is given without its market
    // prefix.
    EXPECT_EQ (list->findRowsByNumber ("600032"), std::vector<int> { 22 });
}

TEST_F (List, SortsWhatIsOnScreenInPlace)
{
    list->setCodes ({ "SH600003", "SZ000009", "SH600001", "SZ000002", "SH600005" }, false);
    list->setWindow (1, 3);
    // Sorts rows 1 to 3 by the digits: 000002, 000009, 600001. With the prefix counted, SH would
    // come before SZ. Row numbers stay those of the whole list, so SZ000009 is in row 2.
    list->sortWindow (-2, false);
    EXPECT_EQ (rows(), Codes ({ "SZ000002", "SZ000009", "SH600001" }));
    EXPECT_EQ (list->findRows ("SZ000009"), std::vector<int> { 2 });

    list->setWindow (0, 5);                                      // the order holds when the user scrolls
    EXPECT_EQ (rows(), Codes ({ "SH600003", "SZ000002", "SZ000009", "SH600001", "SH600005" }));
}

TEST_F (List, RemovesACodeEverywhere)
{
    list->setCodes ({ "SH600000", "SZ000001", "SH600000" }, false);
    EXPECT_EQ (list->findRows ("SH600000"), std::vector<int> ({ 0, 2 }));
    // The code stands in rows 0 and 2. One call takes out the first; the other moves up to row 1,
    // and one notice is sent.
    list->removeCode ("SH600000");
    EXPECT_EQ (rows(), Codes ({ "SZ000001", "SH600000" }));
    EXPECT_EQ (list->findRows ("SH600000"), std::vector<int> { 1 });
    EXPECT_EQ (removals, 1);
}

TEST_F (List, SortsByCodeNameAndValue)
{
    const std::pair<const char*, double> prices[]{
        { "SH600001", 3 }, { "SZ000001", std::nan ("") }, { "SH600002", 1 }, { "SH600003", 2 }
    };
    Codes codes;
    for (auto& [code, price] : prices)
    {
        auto row = std::make_shared<quote_data::stFullQuote>();
        row->dyna.code = code;
        row->dyna.lastPrice = price;
        // Puts the values in directly, so no subscription or waiting is needed.
        list->putQuote (row);
        codes.push_back (code);
    }
    codes.push_back ("SH600004");                                // no quote yet

    // Fields 0 and -1 leave the order alone, -2 goes by the digits, 33 by the last price. NaN
    // compares false with every number, so it cannot take part in the ordering; it follows the
    // priced codes, and the code without a quote comes after it.
    struct { int field; bool descending; Codes expected; } cases[]
    {
        { 0, false, codes }, { -1, true, codes },
        { -2, false, { "SZ000001", "SH600001", "SH600002", "SH600003", "SH600004" } },
        { -2, true,  { "SH600004", "SH600003", "SH600002", "SH600001", "SZ000001" } },
        { 33, false, { "SH600002", "SH600003", "SH600001", "SZ000001", "SH600004" } },
        // without a price: last both ways
        { 33, true,  { "SH600001", "SH600003", "SH600002", "SZ000001", "SH600004" } }
    };
    for (auto& c : cases)
    {
        // A fresh copy for each case, or those that must change nothing would start from an order
        // already sorted.
        auto sorted = codes;
        list->sortCodes (sorted, c.field, c.descending);
        EXPECT_EQ (sorted, c.expected) << c.field << c.descending;
    }

    Codes byName { "SH600000", "SH600001", "SH600002", "SH600003" };
    // The names come from the market, so the test checks that their initials ascend instead of
    // naming an order. Equal initials may stand either way.
    list->sortCodes (byName, -3, false);
    juce::StringArray initials;
    for (auto& code : byName)
        initials.add (CPinYinMgr::getInstance()->getInitials (juce::String::fromUTF8 (v1::QNdata_GetCNName (code).c_str())));
    EXPECT_TRUE (std::is_sorted (initials.begin(), initials.end())) << initials.joinIntoString (" ");
}

TEST_F (List, ShowsABlockWithoutASortColumnInItsOwnOrder)
{
    list->setCodes ({ "SZ000001" }, false);
    list->setSource ("qn_1_sec_103", 0, false, true);
    // No waiting here: without a sort column the rows are there when setSource returns, and
    // setCodes before it sent no notice of its own.
    EXPECT_EQ (changes, 1);
    EXPECT_EQ (rows(), Codes ({ "SH000688", "SZ399006" }));
}

TEST_F (List, EndsQuietlyWhileUpdatesAreOnTheirWay)
{
    list->setWindow (0, 10);
    list->setSource ("qn_1_sec_8", 199, true, true);
    list->subscribeQuotes ({ "SH600000", "SH600001" });
    list->subscribeFundFlows ({ "SH600000" });
    mdlink::market::settle();
    // The answers have reached the message loop but have not run. They must find the list gone and
    // tell the listener nothing.
    list = nullptr;
    test::runLoop (150);
    EXPECT_EQ (changes, 0);
    EXPECT_TRUE (told.empty());
}
