#include "Page.h"

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/quotes/CRecentBrowseDataMgr.h"
#include "mdlink/instruments.h"
#include "pages/lists/CBlockListComponent.h"
#include "pages/lists/CLiteQuotationComponent.h"
#include "pages/lists/CRecentBrowseComponent.h"
#include "pages/lists/CRelationBlockComponent.h"
#include "pages/lists/StockListComponent.h"
#include "quotelist/BlockSearchComponent.h"
#include "quotelist/CQuotationViewComponent.h"
#include "widgets/dialogs/CallOutHelper.h"

using juce::KeyPress;

namespace {

const char* const allShares = R"({"defaultBlock":"HS_A","QuotationViewType":0,"sortTitleId":199})";

std::string codeAt (CQuotationViewBase& list, int row)       { return list.getQuotationData()->getCodeAt (row); }

bool isFilled (CQuotationViewBase& list, int row)
{
    return test::waitFor ([&] { return list.getQuotationData()->dynaOf (codeAt (list, row)) != nullptr; });
}

CTableView& tableOf (juce::Component& list)
{
    for (auto* child : list.getChildren())
        if (auto* table = dynamic_cast<CTableController*> (child))
            return *table->view;
    throw std::logic_error ("no table");
}

int openQuoteStreams()
{
    v1::stBlock all;
    v1::QNdata_GetBlockInfo ("qn_1_sec_8", all);
    mdlink::market::settle();
    mdlink::market::hold (true);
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
        test::show (list, 1000, 525);                            // 20 rows
    }

    StockListComponent list { "ReportList", "" };
};

}

TEST_F (WholeMarket, OnlyAsksForWhatIsOnScreen)
{
    ASSERT_TRUE (isFilled (list, 5));
    EXPECT_LE (openQuoteStreams(), 22);

    auto& bar = tableOf (list).getListBox().getVerticalScrollBar();
    const auto rowHeight = tableOf (list).getListBox().getRowHeight();
    for (int row = 0; row <= 4000; row += 100)
    {
        bar.setCurrentRangeStart (row * rowHeight);
        test::runLoop (1);
        EXPECT_LE (openQuoteStreams(), 22) << row;
    }
    ASSERT_TRUE (isFilled (list, 4000));
    test::runLoop (50);
    auto* shown = tableOf (list).getListBox().getComponentForRowNumber (4000);
    EXPECT_NE (shown, nullptr);
}

TEST_F (WholeMarket, TheChosenStockStaysChosenWhileTheOrderChanges)
{
    ASSERT_TRUE (isFilled (list, 5));
    ASSERT_TRUE (test::waitFor ([this] { return main->commands.size() == 1; }));         // the first stock of the list
    EXPECT_EQ (main->lastCode().toStdString(), codeAt (list, 0));

    test::click (tableOf (list), { 300, 25 + 4 * 25 + 12 });
    ASSERT_TRUE (test::waitFor ([this] { return main->commands.size() == 2; }));
    const auto chosen = main->lastCode();
    EXPECT_EQ (chosen.toStdString(), codeAt (list, 4));

    for (int i = 1; i <= 20; ++i)
    {
        mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * i);
        mdlink::market::settle();
        test::runLoop (110);
        EXPECT_EQ (list.getSelectedCode().isEmpty() ? chosen : list.getSelectedCode(), chosen);
    }
    EXPECT_EQ (main->commands.size(), 2);                        // the page was not told again
}

TEST_F (WholeMarket, SeveralChosenStocksStayChosenWhileTheOrderChanges)
{
    ASSERT_TRUE (isFilled (list, 5));
    tableOf (list).getListBox().selectRangeOfRows (3, 8);
    const auto chosen = [this]
    {
        juce::StringArray codes;
        list.getCodes (codes);
        codes.sort (false);
        return codes.joinIntoString (" ");
    };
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
    const auto first = codeAt (list, 0);
    tableOf (list).getListBox().selectRangeOfRows (0, 99);
    EXPECT_EQ (codeAt (list, 0), "");                            // the last of them are on screen

    juce::StringArray chosen;
    list.getCodes (chosen);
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
        const auto row = list.getQuotationData()->findRowInList (chosen.toStdString());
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
    for (bool largestFirst : { true, false })
    {
        const auto x = header.getColumnPosition (header.getIndexOfColumnId (price, true)).getCentreX();
        test::click (header, { float (x), 10 });
        EXPECT_TRUE (test::waitFor ([&]
        {
            auto& quotes = *list.getQuotationData();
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
        main->commands.clear();
        EXPECT_TRUE (list.keyPressed (key));
        ASSERT_TRUE (test::waitFor ([this] { return ! main->commands.isEmpty(); }));
        EXPECT_EQ (int (main->commands.getLast()["FunctionNo"]), 201);
        EXPECT_EQ (main->lastCode().toStdString(), chosen);
        EXPECT_GE (main->commands.getLast()["StockList"].size(), 5000);
    }
}

struct Lists : Page {};

TEST_F (Lists, TheOwnersStocksShowAtOnceAndThenInOrder)
{
    CQuotationViewComponent list ("Result", "");
    list.setPageProperties (entry (R"({"sortTitleId":199})"));
    test::show (list, 1000, 400);

    mdlink::market::hold (true);
    const std::vector<std::string> given { "SZ000002", "SH600000", "SZ000001" };
    list.setStockList (given);
    EXPECT_EQ (codeAt (list, 0), "SZ000002");                    // the market is silent

    mdlink::market::hold (false);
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

TEST_F (Lists, OnlyOneOfSeveralListsLeadsThePage)
{
    StockListComponent first ("ReportList_1", ""), second ("ReportList_2", "");
    first.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":8})"));
    second.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":8,"defaultRowSelection":false})"));
    test::show (first, 400, 300);
    test::show (second, 400, 300);
    ASSERT_TRUE (isFilled (first, 0) && isFilled (second, 0));
    test::runLoop (150);
    ASSERT_EQ (main->commands.size(), 1);
    EXPECT_EQ (main->commands[0]["BY_COMPONENT_NAME"], "ReportList_1");
}

TEST_F (Lists, AnIndexOpensItsMembersAndAStockChangesNothing)
{
    StockListComponent list ("ReportList", "");
    list.setPageProperties (entry (allShares));
    test::show (list, 1000, 400);
    const auto send = [&] (const char* text) { list.handleMessage (CallsMessage (text)); };
    send (R"({"FunctionNo":200,"Code":"SH600000"})");
    EXPECT_EQ (list.getBlockId(), "qn_1_sec_8");
    send (R"({"FunctionNo":200,"Code":"SZ399006"})");
    EXPECT_NE (list.getBlockId(), "qn_1_sec_8");
    ASSERT_TRUE (isFilled (list, 0));
    EXPECT_EQ (codeAt (list, 0).substr (0, 4), "SZ30");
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
        EXPECT_EQ (codeAt (list, 0), "SH600001");
        EXPECT_EQ (codeAt (list, 2), "SH600000");
        ASSERT_TRUE (isFilled (list, 2));
        tableOf (list).getHeader().setSortColumnId (4, true);

        v1::ObjInfo info;
        v1::QNdata_GetGoodsinfo (info, "SH600002", 0);
        CRecentBrowseDataMgr::getInstance()->addRecentBrowse (info);
        EXPECT_EQ (codeAt (list, 0), "SH600002");
        EXPECT_EQ (tableOf (list).getHeader().getSortColumnId(), 0);
        test::click (list, { 190, 12 });                         // the day before
        EXPECT_TRUE (test::waitFor ([&] { return codeAt (list, 0).empty(); }));
    }
    CRecentBrowseDataMgr::releaseInstance();
    std::vector<v1::ObjInfo> kept;
    CRecentBrowseDataMgr::getInstance()->getTodayList (kept);
    EXPECT_EQ (kept.size(), 4u);
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, AStockBringsItsSectorsAndTheirStocks)
{
    CRelationBlockComponent panel ("RelationBlock", L"关联报价");
    panel.setPageProperties (entry ("{}"));
    test::show (panel, 1000, 400);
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
    EXPECT_EQ (main->commands.size(), 0);                        // the page knows that stock
}

struct Pictures : Page, testing::WithParamInterface<int>
{
    Pictures() : Page (GetParam()) {}

    void keep (CQuotationViewBase& list, const char* name)
    {
        test::show (list, 1280, 700);
        isFilled (list, 3);
        test::runLoop (200);
        test::keepPicture (test::picture (list), juce::String (name) + "-" + juce::String (GetParam()));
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

INSTANTIATE_TEST_SUITE_P (BothThemes, Pictures, testing::Values (0, 1));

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
    EXPECT_EQ (list.getCurrentTabName(), juce::String (L"保险"));
    test::click (list, { 20, 12 });
    EXPECT_TRUE (test::waitFor ([&] { return list.getBlockId() == "qn_1_sec_8"; }));

    juce::Desktop::setMousePosition (list.localPointToGlobal (juce::Point<int> (100, 12)));
    test::click (list, { 100, 12 });
    ASSERT_EQ (list.getCurrentTabName(), juce::String (L"行业"));
    CallOutHelper::getInstance()->dismiss();     // without a choice
    EXPECT_TRUE (test::waitFor ([&] { return list.getCurrentTabName() == juce::String (L"沪深A股"); }));
}

TEST_F (Lists, APageOpenedWithAllSectorsShowsThemAndAsksNothing)
{
    StockListComponent list ("ReportList", "");
    const auto windows = juce::Desktop::getInstance().getNumComponents();
    list.setPageProperties (entry (R"({"defaultBlock":"qn_1_sec_5","QuotationViewType":27,
        "TabBar":{"id":["HS_A","hangye"],"text":["沪深A股","行业"],"current":"HS_A","position":1}})"));
    EXPECT_EQ (juce::Desktop::getInstance().getNumComponents(), windows);
    EXPECT_EQ (list.getBlockId(), "qn_1_sec_5");
    EXPECT_EQ (list.getCurrentTabName(), juce::String (L"行业"));
    EXPECT_FALSE (list.keyPressed (KeyPress (KeyPress::escapeKey))) << "the way back leads to the page before";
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
        list.setSource (SourceItem::recentBrowse);
        test::show (list, 260, 500);
        list.handleMessage (CallsMessage (R"({"FunctionNo":200,"Code":"SZ000001"})"));
        EXPECT_EQ (list.getCurrentCode(), "SZ000001");
        EXPECT_TRUE (list.keyPressed (KeyPress (KeyPress::downKey)));
        EXPECT_TRUE (test::waitFor ([this] { return main->lastCode() == "SH600000"; }));
        EXPECT_TRUE (list.keyPressed (KeyPress (KeyPress::downKey)));        // the last: it stays
        EXPECT_EQ (list.getCurrentCode(), "SH600000");
        test::runLoop (300);
        test::keepPicture (test::picture (list), "compact");

        CLiteQuotationComponent mine ("LiteQuotationComponent-mystock", "");
        mine.setSource (SourceItem::myStocks);
        test::show (mine, 320, 500);
        test::keepPicture (test::picture (mine), "compact-empty");
    }
    CRecentBrowseDataMgr::getInstance()->clearAll();
    CRecentBrowseDataMgr::releaseInstance();
}

TEST_F (Lists, TheCompactListStaysWithItsGroupWhateverItsName)
{
    UserInfo user;
    user.name = "anna";
    user.id = "10001";
    user.loginType = CUserMgr::accountUser;
    CUserMgr::getInstance()->setCurrentUser (user);
    {
        CLiteQuotationComponent list ("LiteQuotationComponent-mystock", "");
        list.setSource (SourceItem::myStocks);
        test::show (list, 320, 500);
        mdlink::market::settle();
        test::runLoop (50);

        auto& stocks = *my_stock_interface_mgr::getInstance();
        MyStockGroup group { .name = juce::String (L"新股") };
        ASSERT_EQ (stocks.createGroup (group, true, 1), 0);
        stocks.addStock ("test", juce::String ("SH600000"), group.name, 1);
        list.handleMessage (CallsMessage (
            juce::String (L"{\"FunctionNo\":404,\"ComponentName\":\"LiteQuotationComponent-mystock\",\"GroupName\":\"新股\"}")));
        EXPECT_EQ (list.getCurrentCode(), "SH600000");

        ASSERT_EQ (stocks.renameGroup (group.name, L"次新"), 0);
        stocks.addStock ("test", juce::String ("SH600001"), L"次新", 1);
        EXPECT_EQ (list.getCurrentCode(), "SH600001");                       // the newest is the first
        list.refreshData();
        EXPECT_EQ (list.getCurrentCode(), "SH600001");
    }
    my_stock_interface_mgr::releaseInstance();
    CUserMgr::releaseInstance();
}
