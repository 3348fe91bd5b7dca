/*
 * Drives the quote lists as their page would: properties and messages go in, rows, tabs and
 * selection are read back, and what a list tells the page is collected in main->commands. Answers
 * come later, so the tests wait for rows or conditions before they go on. Recent stocks, own
 * stocks and the user live in shared managers, so tests that fill these clear or release them at
 * the end, after their lists are gone.
 */
#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "harness/SignIn.h"
#include "mdlink/instruments.h"
#include "pages/lists/CBlockListComponent.h"
#include "pages/lists/CLiteQuotationComponent.h"
#include "pages/lists/CRecentBrowseComponent.h"
#include "pages/lists/CRelationBlockComponent.h"
#include "pages/lists/StockListComponent.h"
#include "pages/lists/install.h"
#include "quotelist/BlockSearchComponent.h"
#include "widgets/dialogs/CallOutHelper.h"

using juce::KeyPress;

namespace {

// The style goes on to the page, which lets Pictures run the same lists in either theme. The lists
// are installed once the page stands.
struct Lists : Page
{
    explicit Lists (int style = 0) : Page (style)  { installLists(); }
};

}

TEST_F (Lists, OnlyOneOfSeveralListsLeadsThePage)
{
    StockListComponent first ("ReportList_1", ""), second ("ReportList_2", "");
    first.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":8})"));
    // defaultRowSelection is the only property in which the two lists differ, so it alone decides
    // which of them leads.
    second.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":8,"defaultRowSelection":false})"));
    test::show (first, 400, 300);
    test::show (second, 400, 300);
    ASSERT_TRUE (isFilled (first, 0) && isFilled (second, 0));
    // Time for a second command to arrive, which must not happen.
    test::runLoop (150);
    ASSERT_EQ (main->commands.size(), 1);
    EXPECT_EQ (main->commands[0]["BY_COMPONENT_NAME"], "ReportList_1");
}

TEST_F (Lists, SectorsOfAnotherKindLeadThePageAlsoAfterAReturn)
{
    // Opens the list as a page does on the way back: the state is handed over by a function given
    // to the constructor, and the properties follow.
    const auto open = [] (const juce::var& state)
    {
        auto list = std::make_unique<CBlockListComponent> ("BlockList", "", [state] { return state; });
        list->setPageProperties (entry (R"({"defaultBlock":"hangye","QuotationViewType":1})"));
        test::show (*list, 1000, 400);
        EXPECT_TRUE (isFilled (*list, 3));
        return list;
    };
    auto list = open ({});
    // Not the first row, so that the selection after the return cannot be the default one.
    tableOf (*list).selectRow (3, false);
    const auto chosen = list->getSelectedCode();
    const auto state = list->getArchiveData();
    // The new list is complete before the assignment destroys the old one, whose state was taken
    // out beforehand.
    list = open (state);
    ASSERT_TRUE (test::waitFor ([&] { return list->getSelectedCode() == chosen; }));
    list->tabChanged (nullptr, "gainian", 1, {});
    ASSERT_TRUE (isFilled (*list, 0));
    // After the restored choice, the first sector of the other kind must still be announced to the
    // page; the restored state must not silence later changes.
    EXPECT_TRUE (test::waitFor ([&] { return main->lastCode() == juce::String (codeAt (*list, 0)); }, 1000));
    EXPECT_EQ (list->getSelectedCode(), main->lastCode());
}

TEST_F (Lists, AnIndexOpensItsMembersAndAStockChangesNothing)
{
    StockListComponent list ("ReportList", "");
    list.setPageProperties (entry (allShares));
    test::show (list, 1000, 400);
    const auto send = [&] (const char* text) { list.handleMessage (CallsMessage (text)); };
    send (R"({"FunctionNo":200,"Code":"SH600000"})");
    // Still the block of all shares: a stock's code must not replace what the list shows.
    EXPECT_EQ (list.getBlockId(), "qn_1_sec_8");
    send (R"({"FunctionNo":200,"Code":"SZ399006"})");
    EXPECT_NE (list.getBlockId(), "qn_1_sec_8");
    ASSERT_TRUE (isFilled (list, 0));
    // The members have come, not merely another block id: the first one carries a code of the
    // index's own market segment.
    EXPECT_EQ (codeAt (list, 0).substr (0, 4), "SZ30");
}

TEST_F (Lists, AnIndexThatStandsInTheListIsNotReplacedByItsMembers)
{
    StockListComponent list ("ReportList", "");
    list.setPageProperties (entry (R"({"defaultBlock":"ZS_ZH","QuotationViewType":2})"));
    test::show (list, 1000, 400);
    list.handleMessage (CallsMessage (R"({"FunctionNo":200,"Code":"SZ399006"})"));      // the way back leads to it
    // The block shown holds indices, the one in the message among them, so the list stays instead
    // of opening members.
    EXPECT_EQ (list.getBlockId(), "qn_1_sec_2");
}

TEST_F (Lists, RecentStocksAreSortedAsAWhole)
{
    for (int i = 0; i < 60; ++i)
    {
        v1::ObjInfo info;
        // Pads the number to five digits: 7 becomes SH600007. Sixty different stocks result.
        v1::QNdata_GetGoodsinfo (info, "SH6" + juce::String (i).paddedLeft ('0', 5).toStdString(), 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
    }
    {
        CRecentBrowseComponent list ("RecentBrowseList", L"最近浏览", "");
        test::show (list, 1000, 300);
        ASSERT_TRUE (isFilled (list, 2));
        auto& table = tableOf (list);
        table.getHeader().setSortColumnId (table.findColumnIdByKey ("XianJia"), true);
        const auto isSorted = [&]
        {
            const auto& quotes = *list.getQuotationData();
            // Starts above every price expected, so the first row passes. exchange() stores the
            // row's price and returns the one above: with 9, 7, 8 the third row finds 8 > 7 and
            // fails.
            double above = 1e9;
            for (int row = 0; row < quotes.listSize(); ++row)
            {
                const auto price = mdlink::market::quote (quotes.codeInList (row)).dyna.lastPrice;
                if (price > std::exchange (above, price))
                    return false;
            }
            // An empty or half-filled list would count as sorted, so at least 50 of the 60 must be
            // there.
            return quotes.listSize() >= 50;
        };
        EXPECT_TRUE (test::waitFor (isSorted));
    }
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, RecentStocksStandUnderTheirDay)
{
    for (auto* code : { "SH600000", "SZ000001", "SH600001" })
    {
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
    }

    {
        CRecentBrowseComponent list ("RecentBrowseList", L"最近浏览", "");
        test::show (list, 1000, 400);
        // The last one looked at stands first, so the rows run against the order of the calls
        // above.
        EXPECT_EQ (codeAt (list, 0), "SH600001");
        EXPECT_EQ (codeAt (list, 2), "SH600000");
        EXPECT_EQ (list.getSelectedCode(), "SH600001");
        ASSERT_TRUE (isFilled (list, 2));
        // A sorting is chosen only to see it dropped: the next stock looked at goes to the top,
        // which a sorted list could not promise. 0 is JUCE's answer for no sort column.
        tableOf (list).getHeader().setSortColumnId (4, true);

        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, "SH600002", 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
        EXPECT_EQ (codeAt (list, 0), "SH600002");
        // The selection follows the stock, not the row: what was row 0 is now row 1.
        EXPECT_EQ (list.getSelectedCode(), "SH600001");
        EXPECT_EQ (tableOf (list).getHeader().getSortColumnId(), 0);
        test::click (list, { 190, 12 });                         // the day before
        EXPECT_TRUE (test::waitFor ([&] { return codeAt (list, 0).empty(); }));
    }
    // The next getInstance() makes a new manager, so the four stocks it reports must have been
    // stored and read back.
    CRecentBrowseDataMgr::releaseInstance();
    std::vector<v1::ObjInfo> kept;
    CRecentBrowseDataMgr::getInstance()->getTodayList (kept);
    EXPECT_EQ (kept.size(), 4u);
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, RecentStocksStayUnderTheirDayOverNight)
{
    v1::ObjInfo info;
    v1::QNdata_GetGoodsinfo (info, "SH600000", 0);
    CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);

    std::unique_ptr<CRecentBrowseComponent> list;
    const auto open = [&list] (const juce::var& left)
    {
        list = std::make_unique<CRecentBrowseComponent> ("RecentBrowseList", L"最近浏览", "", [left] { return left; });
        list->setPageProperties (entry ("{}"));
        test::show (*list, 1000, 400);
    };
    open ({});
    // The stock belongs to the 5th. A list left open into the 6th stays on that day, and so does
    // one reopened on the 7th from its state. By the 10th the open list has moved to the current
    // day, where no stock stands.
    struct { int today, chosen; bool isOpen; } const rows[] { { 6, 5, true }, { 7, 5, false }, { 10, 10, true } };
    for (const auto& row : rows)
    {
        // Taken before the clock moves, so the state is that of the day before the change.
        const auto left = list->getArchiveData();
        // Days are counted from the 1st: for the 6th, five times 86400 seconds are added to its
        // midnight.
        mdlink::market::setClock (test::marketTime ("2024-01-01 00:00:00") + (row.today - 1) * 86400);
        if (! row.isOpen)
            open (left);                                         // the way back on another day
        // Characters 8 and 9 of the tab's text are the day: a text beginning with 2024-01-06 gives
        // 6.
        const auto dayOf = [&] (int tab) { return test::find<CTabBarComponent> (*list)->getTabAt (tab)->getButtonText().substring (8, 10).getIntValue(); };
        ASSERT_TRUE (test::waitFor ([&] { return dayOf (0) == row.today; }));
        EXPECT_EQ (dayOf (1), row.today - 1);
        EXPECT_EQ (list->getCurrentTabName().substring (8, 10).getIntValue(), row.chosen);
        EXPECT_EQ (codeAt (*list, 0), row.chosen == 5 ? "SH600000" : "");
    }
    // The list must be gone before its manager is released.
    list = nullptr;
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, AStockBringsItsSectorsAndTheirStocks)
{
    CRelationBlockComponent panel ("RelationBlock", L"关联报价");
    panel.setPageProperties (entry ("{}"));
    test::show (panel, 1000, 400);
    // 389 and 610 leave one pixel of the 1000 between the two lists.
    EXPECT_EQ (panel.getChildComponent (0)->getWidth(), 389);
    EXPECT_EQ (panel.getChildComponent (1)->getWidth(), 610);

    panel.handleMessage (CallsMessage (R"({"FunctionNo":200,"Code":"SH600000"})"));
    auto& sectors = dynamic_cast<CQuotationViewBase&> (*panel.getChildComponent (0));
    auto& stocks = dynamic_cast<CQuotationViewBase&> (*panel.getChildComponent (1));
    EXPECT_EQ (codeAt (sectors, 0), "BK110001");                 // 银行
    ASSERT_TRUE (isFilled (sectors, 0));
    ASSERT_TRUE (isFilled (stocks, 0));
    EXPECT_TRUE (test::waitFor ([&] { return stocks.getSelectedCode() == "SH600000"; }));
    test::runLoop (50);
    // The stock came from the page. Announcing it again would send the page its own message back.
    EXPECT_EQ (main->commands.size(), 0);                        // the page knows that stock

    tableOf (sectors).selectRow (1, false);                      // and through the stocks of another sector, one by one
    ASSERT_TRUE (isFilled (stocks, 1));
    const auto sector = stocks.getBlockId();
    // A row other than that of the stock already chosen, as selecting the same one again would
    // announce nothing new.
    const int other = codeAt (stocks, 1) == "SH600000" ? 0 : 1;
    tableOf (stocks).selectRow (other, false);
    ASSERT_TRUE (test::waitFor ([&] { return main->lastCode() == juce::String (codeAt (stocks, other)); }));
    // Plays the page's part: it sends a stock chosen in the panel back to the panel. The members
    // shown must stay, or a user walking down the list would lose it at each step, while the
    // sectors on the left change to those of the new stock.
    panel.handleMessage (CallsMessage ("{\"FunctionNo\":200,\"Code\":\"" + main->lastCode() + "\"}"));
    test::runLoop (50);
    EXPECT_EQ (stocks.getBlockId(), sector);
    EXPECT_EQ (stocks.getSelectedCode(), main->lastCode());
    std::vector<v1::stBlock> ofStock;
    v1::QNdata_getRelationBlockWithObj (main->lastCode().toStdString(), ofStock);
    for (int row = 0; row < int (ofStock.size()); ++row)
        EXPECT_EQ (codeAt (sectors, row), ofStock[size_t (row)].blockCode) << "the sectors of the stock before";
    v1::stBlock kept;
    v1::QNdata_GetBlockInfo (sectors.getSelectedCode().toStdString(), kept);
    // Among the new stock's sectors, the one whose members are on show must be selected, so that
    // both lists still belong together.
    EXPECT_EQ (kept.blockId, sector);

    // The amounts in row order; rows whose flow has not come yet are left out.
    const auto money = [&]                                       // of the main force
    {
        std::vector<double> known;
        for (int row = 0; row < sectors.getQuotationData()->listSize(); ++row)
            if (const auto* flow = sectors.getQuotationData()->fundFlowOf (codeAt (sectors, row)))
                known.push_back (double (flow->mainNet));
        return known;
    };
    ASSERT_GT (ofStock.size(), 2u);
    // Waits for all amounts first, since a part of them could be in order by chance.
    ASSERT_TRUE (test::waitFor ([&] { return money().size() == ofStock.size(); }));
    for (bool largestFirst : { true, false })
    {
        tableOf (sectors).getHeader().setSortColumnId (5, largestFirst);
        EXPECT_TRUE (test::waitFor ([&]
        {
            const auto sorted = money();
            // Read from the back, falling amounts are rising ones, so one check serves both
            // directions. Equal amounts pass.
            return largestFirst ? std::is_sorted (sorted.rbegin(), sorted.rend()) : std::is_sorted (sorted.begin(), sorted.end());
        }, 1000)) << largestFirst;
    }
}

// Keeps a picture of each list for the eye, named after list and style, such as shares-0. Nothing
// is compared with an earlier picture.
struct Pictures : Lists, testing::WithParamInterface<int>
{
    Pictures() : Lists (GetParam()) {}

    void keep (CQuotationViewBase& list, const char* name)
    {
        test::show (list, 1280, 700);
        // Only a wait here: the result is dropped and the picture is kept either way.
        isFilled (list, 3);
        test::runLoop (200);
        test::keepPicture (test::picture (list), juce::String (name) + "-" + juce::String (GetParam()));
        // Off the desktop, so it does not stand in the way of the next list.
        list.removeFromDesktop();
    }
};

TEST_P (Pictures, OfEveryList)
{
    StockListComponent shares ("ReportList", "");
    shares.setPageProperties (entry (allShares));
    keep (shares, "shares");

    StockListComponent flows ("ReportList", "");
    flows.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":12,"sortTitleId":1000,"labelText":"资金流向"})"));
    keep (flows, "flows");

    StockListComponent finance ("ReportList", "");
    finance.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":10,"sortTitleId":261,"labelText":"财务"})"));
    keep (finance, "finance");

    CBlockListComponent sectors ("BlockList", "");
    sectors.setPageProperties (entry (R"({"defaultBlock":"quanbu","QuotationViewType":1})"));
    keep (sectors, "sectors");

    CBlockListComponent ranking ("BlockList", "");
    ranking.setPageProperties (entry (R"({"defaultBlock":"hangye","QuotationViewType":16})"));
    keep (ranking, "sector-ranking");
}

// Five lists in two styles, ten pictures in all.
INSTANTIATE_TEST_SUITE_P (BothThemes, Pictures, testing::Values (0, 1));

TEST_F (Lists, ASectorTabTakesTheNameOfTheChosenSector)
{
    StockListComponent list ("ReportList", "");
    list.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":27,
        "TabBar":{"id":["HS_A","hangye"],"text":["沪深A股","行业"],"current":"HS_A","position":1}})"));
    test::show (list, 1000, 400);
    // the call-out asks where it is
    juce::Desktop::setMousePosition (list.localPointToGlobal (juce::Point<int> (100, 12)));
    test::click (list, { 100, 12 });
    test::runLoop (50);
    // The call-out is a window of its own on the desktop, not a child of the list, so the chooser
    // is looked for among the children of all desktop windows.
    BlockSearchComponent* chooser = nullptr;
    for (int i = 0; i < juce::Desktop::getInstance().getNumComponents(); ++i)
        for (auto* child : juce::Desktop::getInstance().getComponent (i)->getChildren())
            if (auto* found = dynamic_cast<BlockSearchComponent*> (child))
                chooser = found;
    ASSERT_NE (chooser, nullptr);
    juce::Desktop::setMousePosition (chooser->localPointToGlobal (juce::Point<int> (80, 80)));
    test::click (*chooser, { 80, 80 });
    EXPECT_TRUE (test::waitFor ([&] { return list.getBlockId() == "qn_2_hy_03"; }));
    test::runLoop (100);
    // The tab has given up its general name for that of the chosen sector.
    EXPECT_EQ (list.getCurrentTabName(), juce::String (L"保险"));
    test::click (list, { 20, 12 });
    EXPECT_TRUE (test::waitFor ([&] { return list.getBlockId() == "qn_1_sec_8"; }));

    juce::Desktop::setMousePosition (list.localPointToGlobal (juce::Point<int> (100, 12)));
    test::click (list, { 100, 12 });
    // After the way over the first tab, the second bears its general name again.
    ASSERT_EQ (list.getCurrentTabName(), juce::String (L"行业"));
    CallOutHelper::getInstance()->dismiss();     // without a choice
    // Closing without a choice leaves no sector to show, so the list returns to the tab it came
    // from.
    EXPECT_TRUE (test::waitFor ([&] { return list.getCurrentTabName() == juce::String (L"沪深A股"); }));
}

TEST_F (Lists, APageOpenedWithAllSectorsShowsThemAndAsksNothing)
{
    StockListComponent list ("ReportList", "");
    // Counted before the properties are set: a call-out opened by them would raise the number.
    const auto windows = juce::Desktop::getInstance().getNumComponents();
    list.setPageProperties (entry (R"({"defaultBlock":"qn_1_sec_5","QuotationViewType":27,
        "TabBar":{"id":["HS_A","hangye"],"text":["沪深A股","行业"],"current":"HS_A","position":1}})"));
    EXPECT_EQ (juce::Desktop::getInstance().getNumComponents(), windows);
    EXPECT_EQ (list.getBlockId(), "qn_1_sec_5");
    // The block is none of the tabs' ids, and the properties name HS_A as current; still the
    // sector tab is the one shown as chosen.
    EXPECT_EQ (list.getCurrentTabName(), juce::String (L"行业"));
    EXPECT_FALSE (list.goBack()) << "the way back leads to the page before";
}

TEST_F (Lists, TheCompactListFollowsThePageAndLeadsIt)
{
    for (auto* code : { "SH600000", "SZ000001", "SH600001" })
    {
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, code, 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
    }
    {
        CLiteQuotationComponent list ("LiteQuotationComponent-recent", "");
        // The rows are now SH600001, SZ000001, SH600000, the newest first, so one step down from
        // SZ000001 reaches the end.
        list.setSource (SourceItem::recentBrowse);
        test::show (list, 260, 500);
        // The page leads the list here; the key below shows the other direction, from the list to
        // the page.
        list.handleMessage (CallsMessage (R"({"FunctionNo":200,"Code":"SZ000001"})"));
        EXPECT_EQ (list.getCurrentCode(), "SZ000001");
        EXPECT_TRUE (list.keyPressed (KeyPress (KeyPress::downKey)));
        EXPECT_TRUE (test::waitFor ([this] { return main->lastCode() == "SH600000"; }));
        EXPECT_TRUE (list.keyPressed (KeyPress (KeyPress::downKey)));        // the last: it stays
        EXPECT_EQ (list.getCurrentCode(), "SH600000");
        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, "SH600002", 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);         // now the first
        // The new stock pushes the rows down, and the choice stays with its stock instead of its
        // row.
        EXPECT_EQ (list.getCurrentCode(), "SH600000");
        test::runLoop (300);
        test::keepPicture (test::picture (list), "compact");

        CLiteQuotationComponent mine ("LiteQuotationComponent-mystock", "");
        mine.setSource (SourceItem::myStocks);
        test::show (mine, 320, 500);
        // No stocks of the user's own were added, so this shows the list without rows.
        test::keepPicture (test::picture (mine), "compact-empty");
    }
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, TheCompactListStaysWithItsGroupWhateverItsName)
{
    test::signIn ("10001", "anna");
    {
        CLiteQuotationComponent list ("LiteQuotationComponent-mystock", "");
        list.setSource (SourceItem::myStocks);
        test::show (list, 320, 500);
        mdlink::market::settle();
        test::runLoop (50);

        auto& stocks = *my_stock_interface_mgr::getInstance();
        MyStockGroup group { .name = juce::String (L"新股") };
        // 0 stands for success, here and for renaming.
        ASSERT_EQ (stocks.createGroup (group, true, 1), 0);
        stocks.addStock ("test", juce::String ("SH600000"), group.name, 1);
        // Points the list at the new group, by the name it has at this moment.
        list.handleMessage (CallsMessage (
            juce::String (L"{\"FunctionNo\":404,\"ComponentName\":\"LiteQuotationComponent-mystock\",\"GroupName\":\"新股\"}")));
        EXPECT_EQ (list.getCurrentCode(), "SH600000");

        ASSERT_EQ (stocks.renameGroup (group.name, L"次新"), 0);
        // Added under the new name and with no further message to the list: it shows up only if
        // the list still follows the renamed group.
        stocks.addStock ("test", juce::String ("SH600001"), L"次新", 1);
        EXPECT_EQ (list.getCurrentCode(), "SH600001");                       // the newest is the first
        // Reading everything again must not fall back to the old name either.
        list.refreshData();
        EXPECT_EQ (list.getCurrentCode(), "SH600001");
    }
    my_stock_interface_mgr::releaseInstance();
    CUserMgr::releaseInstance();
}
