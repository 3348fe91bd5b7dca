/*
 * Drives quotation lists against a simulated market and checks which stocks they show, choose and
 * ask quotes for. A typical test shows a list, waits with isFilled until its rows have arrived,
 * then clicks, scrolls or moves the market clock and lets the message loop run before it looks
 * again. Rows are read back through codeAt, and what the list told its page is read from
 * main->commands. The market's clock and its hold switch are shared by whatever listens, so a hold
 * has to be released before quotes can reach a list.
 */
#include "harness/ListPage.h"
#include "mdlink/instruments.h"
#include "quotelist/BlockSearchComponent.h"
#include "quotelist/CQuotationViewComponent.h"
#include "quotelist/CQuotationViewWithResult.h"

using juce::KeyPress;

namespace {

// Counts the open streams from the outside: one quote is pushed for each stock of the market while
// deliveries are held, and the growth of the held queue is the answer. This rests on a push being
// queued just for codes that somebody listens to.
int openQuoteStreams()
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    mdlink::market::settle();
    mdlink::market::hold (true);
    // Whatever is already queued at this point is subtracted below, so only the pushes of the loop
    // count.
    const auto before = mdlink::market::held().size();
    for (auto& code : all.stocks)
        mdlink::market::push<mdlink::FetchFullQuote> (code, mdlink::market::quote (code));
    const auto open = mdlink::market::held().size() - before;
    mdlink::market::hold (false);
    return int (open);
}

struct WholeMarket : Page
{
    WholeMarket() : Page (0, 5000)
    {
        list.setPageProperties (entry (allShares));
        // The header takes 25 pixels and a row 25, so (525 - 25) / 25 = 20 rows fit.
        test::show (list, 1000, 525);                            // 20 rows
    }

    CQuotationWithHistory list { "ReportList", "" };
};

}

TEST_F (WholeMarket, OnlyAsksForWhatIsOnScreen)
{
    ASSERT_TRUE (isFilled (list, 5));
    // Twenty rows fit, which leaves two streams of slack. A list that subscribed to its whole
    // block would come to thousands.
    EXPECT_LE (openQuoteStreams(), 22);

    auto& bar = tableOf (list).getListBox().getVerticalScrollBar();
    const auto rowHeight = tableOf (list).getListBox().getRowHeight();
    // Jumps of 100 rows share no row with the screen before. With a single millisecond between
    // jump and count, streams of rows left behind have to be closed promptly or they add up past
    // 22.
    for (int row = 0; row <= 4000; row += 100)
    {
        bar.setCurrentRangeStart (row * rowHeight);
        test::runLoop (1);
        EXPECT_LE (openQuoteStreams(), 22) << row;
    }
    ASSERT_TRUE (isFilled (list, 4000));
    test::runLoop (50);
    // The list box has a component just for rows on screen and returns null for others, so this
    // shows that the view really stands at row 4000.
    auto* shown = tableOf (list).getListBox().getComponentForRowNumber (4000);
    EXPECT_NE (shown, nullptr);
}

TEST_F (WholeMarket, TheChosenStockStaysChosenWhileTheOrderChanges)
{
    ASSERT_TRUE (isFilled (list, 5));
    ASSERT_TRUE (test::waitFor ([this] { return main->commands.size() == 1; }));         // the first stock of the list
    EXPECT_EQ (main->lastCode().toStdString(), codeAt (list, 0));

    // y = 25 + 4 * 25 + 12 = 137: below the header, past four rows and in the middle of the fifth,
    // which is row 4 counted from zero.
    test::click (tableOf (list), { 300, 25 + 4 * 25 + 12 });
    ASSERT_TRUE (test::waitFor ([this] { return main->commands.size() == 2; }));
    const auto chosen = main->lastCode();
    EXPECT_EQ (chosen.toStdString(), codeAt (list, 4));

    for (int i = 1; i <= 20; ++i)
    {
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * i);
        mdlink::market::settle();
        test::runLoop (110);
        // An empty code is let through here; what must not turn up is the code of another stock.
        EXPECT_EQ (list.getSelectedCode().isEmpty() ? chosen : list.getSelectedCode(), chosen);
    }
    // One command came from the list itself at the start and one from the click. A third would
    // mean that a change of order was reported as a new choice.
    EXPECT_EQ (main->commands.size(), 2);                        // the page was not told again
}

TEST_F (WholeMarket, SeveralChosenStocksStayChosenWhileTheOrderChanges)
{
    ASSERT_TRUE (isFilled (list, 5));
    tableOf (list).getListBox().selectRangeOfRows (3, 8);
    // The codes are sorted before they are joined, so two results compare equal when the same
    // stocks are chosen, in whatever order their rows stand.
    const auto chosen = [this]
    {
        juce::StringArray codes;
        list.getCodes (codes);
        codes.sort (false);
        return codes.joinIntoString (" ");
    };
    // The stocks at both ends of the chosen range serve as the sign of a new order: the loop below
    // moves the clock minute by minute until one of them has changed, and fails if 59 minutes
    // bring no change.
    const auto wanted = chosen(), order = juce::String (codeAt (list, 3) + codeAt (list, 8));

    for (int i = 1; order == juce::String (codeAt (list, 3) + codeAt (list, 8)); ++i)
    {
        ASSERT_LT (i, 60);
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * i);
        mdlink::market::settle();
        test::runLoop (110);
    }
    EXPECT_EQ (chosen(), wanted);                // and not those that stand in their places now
}

TEST_F (WholeMarket, ChosenRowsCountWhenTheyHaveScrolledAway)
{
    ASSERT_TRUE (isFilled (list, 5));
    // Has to be read before the selection, which scrolls row 0 out of view.
    const auto first = codeAt (list, 0);
    tableOf (list).getListBox().selectRangeOfRows (0, 99);
    EXPECT_EQ (codeAt (list, 0), "");                            // the last of them are on screen

    juce::StringArray chosen;
    list.getCodes (chosen);
    // A code that was returned twice must not help to make up the hundred (rows 0 to 99).
    chosen.removeDuplicates (false);
    ASSERT_EQ (chosen.size(), 100);
    EXPECT_EQ (chosen[0].toStdString(), first);
}

TEST_F (WholeMarket, TheChosenStockStaysChosenWhileItIsOffTheScreen)
{
    ASSERT_TRUE (isFilled (list, 5));
    test::click (tableOf (list), { 300, 25 + 4 * 25 + 12 });
    ASSERT_TRUE (test::waitFor ([this] { return main->commands.size() == 2; }));
    const auto chosen = main->lastCode();

    auto& box = tableOf (list).getListBox();
    for (int i = 1; i <= 6; ++i)                                 // away, and back to where it stands by then
    {
        // The row is looked up anew each round, because the ranking moves the stock while it is
        // out of sight.
        const auto row = list.getQuotationData()->findRowInList (chosen.toStdString());
        // Odd rounds go 2000 rows away: from row 300 to 2300, from row 2500 to 4500 % 4000 = 500.
        // Even rounds put the stock five rows below the top; near the start of the list the scroll
        // bar limits a negative position to 0. The clock moves after the scrolling, so the order
        // changes both with the stock out of view and with it in view.
        box.getVerticalScrollBar().setCurrentRangeStart ((i % 2 == 1 ? (row + 2000) % 4000 : row - 5) * box.getRowHeight());
        test::runLoop (50);
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * i);
        mdlink::market::settle();
        test::runLoop (250);
        EXPECT_EQ (list.getSelectedCode(), chosen) << i;
    }
    EXPECT_EQ (main->commands.size(), 2);
}

TEST_F (WholeMarket, SortsByTheColumnThatIsClicked)
{
    ASSERT_TRUE (isFilled (list, 5));
    auto& header = tableOf (list).getHeader();
    const auto price = tableOf (list).findColumnIdByKey ("XianJia");
    // The first click on the column has to sort downwards and the second upwards.
    for (bool largestFirst : { true, false })
    {
        // getColumnPosition counts visible columns only, so the index must be asked for in the
        // same way, which is what the true is for.
        const auto x = header.getColumnPosition (header.getIndexOfColumnId (price, true)).getCentreX();
        test::click (header, { float (x), 10 });
        EXPECT_TRUE (test::waitFor ([&]
        {
            auto& quotes = *list.getQuotationData();
            // Compares the 14 neighbouring pairs of rows 0 to 14. Equal prices pass, and a row
            // without a quote yet means another try, not a failure.
            for (int row = 1; row < 15; ++row)
            {
                auto* above = quotes.dynaOf (codeAt (list, row - 1));
                auto* below = quotes.dynaOf (codeAt (list, row));
                if (above == nullptr || below == nullptr
                    || (largestFirst ? above->lastPrice < below->lastPrice : above->lastPrice > below->lastPrice))
                    return false;
            }
            return true;
        })) << largestFirst;
    }
}

TEST_F (WholeMarket, OpensAStockWithItsListByKeyAndMouse)
{
    ASSERT_TRUE (isFilled (list, 5));
    test::click (tableOf (list), { 300, 25 + 2 * 25 + 12 });
    const auto chosen = codeAt (list, 2);
    test::runLoop (30);
    for (auto& key : { KeyPress (KeyPress::returnKey), KeyPress (KeyPress::F5Key) })
    {
        // Emptied for each key, so that the command found below cannot be the one of the click or
        // of the key before.
        main->commands.clear();
        EXPECT_TRUE (list.keyPressed (key));
        ASSERT_TRUE (test::waitFor ([this] { return ! main->commands.isEmpty(); }));
        EXPECT_EQ (int (main->commands.getLast()["FunctionNo"]), 201);
        EXPECT_EQ (main->lastCode().toStdString(), chosen);
        // The command carries the codes of the whole list, not just of the 20 rows on screen.
        EXPECT_GE (main->commands.getLast()["StockList"].size(), 5000);
    }
}

TEST_F (WholeMarket, ADoubleClickOpensTheStockThatItsFirstClickChose)
{
    ASSERT_TRUE (isFilled (list, 5));
    const auto pause = juce::MouseEvent::getDoubleClickTimeout();
    // A full minute, so that the second click still counts as part of a double click after the
    // rounds in between, which take 110 ms each and may number 59, about 6.5 seconds. The setting
    // holds for the whole process, hence the saved value.
    juce::MouseEvent::setDoubleClickTimeout (60000);
    const juce::Point<float> at { 300, 25 + 12 * 25 + 12 };
    const auto chosen = codeAt (list, 12);
    test::click (tableOf (list), at);
    // Goes on until row 12 holds another stock; otherwise the second click would hit the same one
    // and prove nothing.
    for (int i = 1; codeAt (list, 12) == chosen; ++i)             // between the clicks the market puts another one there
    {
        ASSERT_LT (i, 60);
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * i);
        mdlink::market::settle();
        test::runLoop (110);
    }
    // Drops what the first click reported, so the command waited for below stems from the second.
    main->commands.clear();
    test::click (tableOf (list), at);
    juce::MouseEvent::setDoubleClickTimeout (pause);
    ASSERT_TRUE (test::waitFor ([this] { return ! main->commands.isEmpty() && int (main->commands.getLast()["FunctionNo"]) == 201; }));
    EXPECT_EQ (main->lastCode().toStdString(), chosen);
    EXPECT_EQ (list.getSelectedCode().toStdString(), chosen);
}

struct Lists : Page {};

TEST_F (Lists, TheOwnersStocksShowAtOnceAndThenInOrder)
{
    CQuotationViewComponent list ("Result", "");
    list.setPageProperties (entry (R"({"sortTitleId":199})"));
    test::show (list, 1000, 400);

    // With the market held no quote can arrive, so the rows can only stand in the order in which
    // they were given.
    mdlink::market::hold (true);
    const std::vector<std::string> given { "SZ000002", "SH600000", "SZ000001" };
    list.setStockList (given);
    EXPECT_EQ (codeAt (list, 0), "SZ000002");                    // the market is silent

    mdlink::market::hold (false);
    // Tries again while any of the three stocks lacks a quote, then wants the change ratios to
    // fall or stay equal from row to row.
    EXPECT_TRUE (test::waitFor ([&]
    {
        auto& quotes = *list.getQuotationData();
        for (int row = 0; row < 3; ++row)
            if (quotes.dynaOf (codeAt (list, row)) == nullptr)
                return false;
        return quotes.dynaOf (codeAt (list, 0))->changeRatio >= quotes.dynaOf (codeAt (list, 1))->changeRatio
            && quotes.dynaOf (codeAt (list, 1))->changeRatio >= quotes.dynaOf (codeAt (list, 2))->changeRatio;
    }));
    list.setStockList ({});
    EXPECT_EQ (codeAt (list, 0), "");
}

TEST_F (Lists, ARankingNamesItsMarket)
{
    CQuotationViewComponent list ("ReportList_1", "");
    list.setPageProperties (entry (R"({"defaultBlock":"SHind365","labelText":"涨幅排名","labelWithBlock":true})"));
    EXPECT_EQ (list.getSourceTitle(), juce::String (L"上证A股 涨幅排名"));
}

TEST_F (Lists, ASectorIsChosenByItsLetter)
{
    std::vector<v1::stBlock> sectors;
    v1::QNdata_GetBlockInfoWithType (1, sectors);
    BlockSearchComponent chooser (sectors, juce::String (L"银行"));
    juce::String picked;
    chooser.onPicked = [&] (auto& name, auto& code) { picked = name + " " + code; };
    test::show (chooser, 664, 480);
    test::runLoop (50);
    test::keepPicture (test::picture (chooser), "chooser");
    chooser.selectNames ({}, true);
    test::runLoop (20);

    test::click (chooser, { 20 + 50 + 10, 70 + 10 });            // 白酒, 保险 or 半导体: the first of all
    EXPECT_TRUE (test::waitFor ([&] { return picked.isNotEmpty(); }));
    EXPECT_EQ (picked, juce::String (L"保险 qn_2_hy_03"));
}

// Whoever leaves the terminal on over night finds what is listed in the morning, in whatever order his list stands.
TEST_F (Page, AListThatStaysOpenOverNightHasTheNewStocks)
{
    std::vector<std::unique_ptr<CQuotationWithHistory>> lists;
    // The whole market in two orders, by a quoted value and by code, and a smaller block, so that
    // a new stock has to find its way into differently built lists.
    for (auto* json : { R"({"defaultBlock":"HS_A","sortTitleId":199})", R"({"defaultBlock":"HS_A","sortTitleId":-2,"asc":true})",
                        R"({"defaultBlock":"SZ_CY","sortTitleId":199})" })
    {
        lists.push_back (std::make_unique<CQuotationWithHistory> ("ReportList", ""));
        lists.back()->setPageProperties (entry (json));
        test::show (*lists.back(), 1000, 525);
        ASSERT_TRUE (isFilled (*lists.back(), 5));
    }
    const auto isCleared = [&] (bool clear)
    {
        return test::waitFor ([&] { return std::all_of (lists.begin(), lists.end(), [&] (auto& list) { return list->getQuotationData()->isTimeToClear() == clear; }); });
    };
    const auto members = []
    {
        v1::stBlock all;
        v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
        return std::set<std::string> (all.stocks.begin(), all.stocks.end());
    };
    const auto before = members();
    auto day = test::marketTime ("2024-01-05 00:00:00");
    // Each round lets the lists see 10:00 (36000 s) and waits until none of them is due for
    // clearing, then jumps to 09:05 (32700 s) of the next day. It ends on the first morning on
    // which the number of listed stocks differs from that at the start.
    do
    {
        mdlink::market::setClock (day + 36000);
        ASSERT_TRUE (isCleared (false));
        day += 86400;
        mdlink::market::setClock (day + 32700);
    } while (members().size() == before.size());

    std::string listed;
    for (auto& code : members())
        if (! before.contains (code))
            listed = code;
    for (auto& list : lists)
    {
        EXPECT_TRUE (test::waitFor ([&] { return list->getQuotationData()->findRowInList (listed) >= 0; })) << listed;
        // The table must have taken over the new length too, or the added row could not be
        // reached.
        EXPECT_EQ (tableOf (*list).getNumRows(), list->getQuotationData()->listSize());
    }
}

TEST_F (Page, HomeEndAndAnotherOrderMoveTheView)
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    CQuotationViewWithResult list { "ReportList", "" };
    list.setTableType (0);
    test::show (list, 1000, 525);
    list.setStockList ({ all.stocks.begin(), all.stocks.end() });
    ASSERT_TRUE (isFilled (list, 0));
    auto& rows = tableOf (list).getListBox();
    const auto scrollTo = [&] (int row) { rows.getViewport()->setViewPosition (0, row * rows.getRowHeight()); };

    // Each case selects the very row that its key leads to. The selection therefore has nothing to
    // change, and the view must move all the same.
    for (const auto& [key, selected, place] : { std::tuple (KeyPress::homeKey, 0, 0), { KeyPress::endKey, int (all.stocks.size()) - 1, 1 } })
    {
        rows.selectRow (selected);
        // Comes after selectRow, which scrolls to the row it selects and would undo this.
        scrollTo (50);
        list.keyPressed (KeyPress (key));
        // End has to lead beyond row 51, Home must not; the next check rules out that the view
        // just stayed at row 50.
        EXPECT_EQ (rows.getViewport()->getViewPositionY() > 51 * rows.getRowHeight(), place == 1);
        EXPECT_NE (rows.getViewport()->getViewPositionY(), 50 * rows.getRowHeight());
    }
    // Away from the top first, so that the 0 waited for below can only come from the new order.
    scrollTo (50);
    test::click (tableOf (list).getHeader(), tableOf (list).getHeader().getColumnPosition (4).getCentre().toFloat());
    EXPECT_TRUE (test::waitFor ([&] { return rows.getViewport()->getViewPositionY() == 0; }));
}
