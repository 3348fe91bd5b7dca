/*
 * Checks that a list opened again from its archived state looks as it did when it was left, and
 * that a new ranking starts at its top. The state is taken from one list with getArchiveData and
 * handed to the next through the function that its constructor receives. It has to be taken after
 * sorting, scrolling and selecting, since it is to bring back all of these.
 */
#include "harness/ListPage.h"
#include "quotelist/CQuotationWithHistory.h"

namespace {

struct WayBack : Page
{
    WayBack() : Page (0, 5000) {}

    using List = std::unique_ptr<CQuotationWithHistory>;

    static List open (const juce::var& state, const char* block = "HS_A")
    {
        // The function keeps its own copy of the state, so it does not depend on the caller's
        // variable.
        auto list = std::make_unique<CQuotationWithHistory> ("ReportList", "", [state] { return state; });
        auto properties = entry (R"({"mainModule":true,"TabBar":{"id":["HS_A","SH_A"],"text":["沪深A股","上证A股"],"current":"HS_A","position":2}})");
        properties.getDynamicObject()->setProperty ("defaultBlock", block);
        list->setPageProperties (properties);
        test::show (*list, 1000, 525);
        return list;
    }

    // Sorted, so that selections can be compared without regard to the order of the rows.
    static juce::StringArray selected (CQuotationViewBase& list)
    {
        juce::StringArray codes;
        list.getCodes (codes);
        codes.sort (false);
        return codes;
    }

    static int firstRow (CQuotationViewBase& list)
    {
        auto& box = tableOf (list).getListBox();
        // Whole-number division, so a row that is partly scrolled out still counts as the first:
        // 7510 / 25 = 300.
        return box.getViewport()->getViewPositionY() / box.getRowHeight();
    }
};

}

TEST_F (WayBack, FindsTabOrderPlaceAndSelectionAsTheyWere)
{
    juce::var state;
    juce::StringArray chosen;
    {
        // This list lives only within the braces. It is gone before the second one opens, which
        // can therefore know nothing but the state.
        const auto list = open ({});
        list->tabChanged (nullptr, "SH_A", 1, {});
        ASSERT_TRUE (isFilled (*list, 5));
        auto& table = tableOf (*list);
        table.getHeader().setSortColumnId (table.findColumnIdByKey ("XianJia"), true);
        test::runLoop (200);
        dynamic_cast<CTableController*> (table.getParentComponent())->scrollToRow (300);
        ASSERT_TRUE (isFilled (*list, 305));
        table.getListBox().selectRow (304, true);
        // Rows 304 to 306 make three stocks. The true keeps the table from scrolling to them, so
        // row 300 stays the first.
        table.getListBox().selectRangeOfRows (304, 306, true);
        chosen = selected (*list);
        ASSERT_EQ (chosen.size(), 3);
        state = list->getArchiveData();
    }
    // Emptied so that the code found below was sent by the reopened list.
    main->commands.clear();
    const auto list = open (state);
    ASSERT_TRUE (isFilled (*list, 305));
    EXPECT_EQ (list->getBlockId(), "SHind365");
    EXPECT_EQ (list->getQuotationData()->sortField, 33);
    EXPECT_NE (tableOf (*list).getHeader().getSortColumnId(), 0);
    EXPECT_EQ (firstRow (*list), 300);
    EXPECT_TRUE (test::waitFor ([&] { return selected (*list) == chosen; }));
    EXPECT_TRUE (test::waitFor ([&] { return chosen.contains (main->lastCode()); })) << "the page shows it again";

    // clone copies deeply, so the changed sort field does not reach the state that is used again
    // below.
    auto other = state.clone();                                  // sorted by code, its rows are there at once
    other.getDynamicObject()->setProperty ("sortField", -2);
    EXPECT_EQ (selected (*open (other)), chosen);

    EXPECT_EQ (open (state, "SZ_CY")->getBlockId(), "SZI00131") << "another list was asked for";
}

TEST_F (WayBack, ANewRankingStartsAtItsTop)
{
    const auto list = open ({});
    ASSERT_TRUE (isFilled (*list, 5));
    auto& table = tableOf (*list);
    // Far from the top first, so that row 0 below is the work of the new ranking.
    dynamic_cast<CTableController*> (table.getParentComponent())->scrollToRow (2000);
    ASSERT_TRUE (isFilled (*list, 2005));
    table.getHeader().setSortColumnId (table.findColumnIdByKey ("XianJia"), true);
    EXPECT_TRUE (test::waitFor ([&] { return list->getQuotationData()->dynaOf (codeAt (*list, 0)) != nullptr; }));
    test::runLoop (300);
    EXPECT_EQ (firstRow (*list), 0);

    EXPECT_TRUE (list->keyPressed (juce::KeyPress (juce::KeyPress::endKey)));
    EXPECT_GT (firstRow (*list), 4000);
    EXPECT_TRUE (list->keyPressed (juce::KeyPress (juce::KeyPress::homeKey)));
    EXPECT_EQ (firstRow (*list), 0);
}
