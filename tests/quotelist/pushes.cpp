/*
 * Checks what a list paints while quotes are pushed: its order and values must change together,
 * changed prices must be marked, and a list without data must show that it waits. The tests read
 * the cells from the table's model, not from the quotes, so they see what a user sees. Moving the
 * market clock is what sets off a push. After that the message loop runs in steps of a few
 * milliseconds with a look after each, so that states in between are caught as well.
 */
#include "data/quotes/CQuotationTitleMgr.h"
#include "harness/ListPage.h"
#include "quotelist/CQuotationViewComponent.h"
#include "quotelist/CQuotationWithHistory.h"

namespace {

constexpr int rowsOnScreen = 20;

// What a user reads in that column, from the cells that the table paints.
std::vector<juce::String> shown (CQuotationViewBase& list, const char* key)
{
    auto& table = Page::tableOf (list);
    auto& model = *dynamic_cast<CTableController*> (table.getParentComponent())->model;
    std::vector<juce::String> texts;
    // Column ids start at 1 and the model's columns at 0, hence the - 1. Rows without a cell are
    // left out, so a result shorter than rowsOnScreen tells the caller that the table is not
    // filled yet.
    for (int row = 0; row < rowsOnScreen; ++row)
        if (const auto cell = model.getCell (row, table.findColumnIdByKey (key) - 1))
            texts.push_back (cell->text);
    return texts;
}

struct Pushes : Page
{
    Pushes() : Page (0, 5000) {}

    // Ten pushes, and a look at the list every few milliseconds: its rows are in the order of their values each time.
    void watch (CQuotationViewBase& list, const char* key)
    {
        test::show (list, 1000, 525);
        ASSERT_TRUE (test::waitFor ([&] { return shown (list, key).size() == rowsOnScreen; }));
        int looks = 0, different = 0;
        auto before = shown (list, key);
        for (int push = 1; push <= 10; ++push)
        {
            mdlink::market::setClock (test::marketTime ("2024-01-05 10:30:00") + 60 * push);
            // 25 looks of 5 ms give each push about 125 ms, and the ten pushes make 250 looks.
            for (int i = 0; i < 25; ++i, ++looks)
            {
                test::runLoop (5);
                if (i % 4 == 0 && std::getenv ("TEST_PICTURES") != nullptr)
                    test::keepPicture (test::picture (list), "push-" + juce::String (push) + "-" + juce::String (5 * i) + "ms");
                const auto now = shown (list, key);
                // exchange stores the new texts and returns those of the look before, so this
                // counts the looks at which something had changed.
                different += std::exchange (before, now) != now;
                ASSERT_EQ (now.size(), size_t (rowsOnScreen));
                for (size_t row = 0; row < now.size(); ++row)
                {
                    // A text without digits would be read as 0 by the comparison below and could
                    // pass for a value in its right place.
                    ASSERT_TRUE (now[row].containsAnyOf ("0123456789")) << "push " << push << ", look " << i << ", row " << row;
                    ASSERT_TRUE (row == 0 || now[row - 1].getDoubleValue() >= now[row].getDoubleValue())
                        << "push " << push << ", look " << i << ", row " << row << ": " << now[row - 1] << " above " << now[row];
                }
            }
        }
        // Ten pushes should give about ten changes. Fewer than 8 means that pushes did not reach
        // the screen; a list that showed order and values in two steps would come near 20.
        EXPECT_GE (different, 8);
        EXPECT_LE (different, 14) << "a push shows in one go";
    }
};

}

TEST_F (Pushes, ShowOrderAndValuesTogether)
{
    CQuotationWithHistory list ("ReportList", "");
    list.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":0,"sortTitleId":199})"));
    watch (list, "ZhangFu%");
}

TEST_F (Pushes, ShowTheOwnersStocksInTheOrderOfTheirValues)
{
    CQuotationViewComponent list ("Result", "");
    list.setPageProperties (entry (R"({"sortTitleId":200})"));
    std::vector<std::string> codes;
    // Gives SH600000, SH600007 and so on up to SH600413 (59 * 7 = 413), three screens of stocks.
    for (int i = 0; i < 60; ++i)
        codes.push_back ("SH6" + juce::String (i * 7).paddedLeft ('0', 5).toStdString());
    list.setStockList (codes);
    test::show (list, 1000, 525);
    test::runLoop (300);
    watch (list, "ZhangSu%");
}

TEST_F (Pushes, MarkAChangedPriceBesideItsMoneyFlow)
{
    CQuotationWithHistory list ("ReportList", "");
    // Sorted by code, so a new price leaves the rows where they are and a mark belongs to the same
    // stock before and after.
    list.setPageProperties (entry (R"({"defaultBlock":"HS_A","QuotationViewType":12,"sortTitleId":-2,"asc":true})"));
    test::show (list, 1000, 525);
    ASSERT_TRUE (isFilled (list, 5));
    test::runLoop (200);

    auto& table = tableOf (list);
    auto& model = *dynamic_cast<CTableController*> (table.getParentComponent())->model;
    const auto price = table.findColumnIdByKey ("XianJia") - 1;
    // Counts the rows whose price cell is marked in either way, as changed or by a visible
    // outline; a cell with both counts once.
    const auto marked = [&]
    {
        int cells = 0;
        for (int row = 0; row < rowsOnScreen; ++row)
            if (const auto cell = model.getCell (row, price))
                cells += cell->changed || ! cell->flashOutline.isTransparent();
        return cells;
    };
    EXPECT_EQ (marked(), 0);
    mdlink::market::setClock (test::marketTime ("2024-01-05 10:45:00"));
    // 15 of 20 rows will do, since a price may well be the same after the push.
    EXPECT_TRUE (test::waitFor ([&] { return marked() >= 15; }));

    // What was out of sight meanwhile comes back with other prices, but nothing has just changed.
    ASSERT_TRUE (test::waitFor ([&] { return marked() == 0; }));
    auto& bar = table.getListBox().getVerticalScrollBar();
    bar.setCurrentRangeStart (2000 * table.getListBox().getRowHeight());
    test::runLoop (100);
    // Prices move on by half an hour while the first rows are 2000 rows out of sight.
    mdlink::market::setClock (test::marketTime ("2024-01-05 11:15:00"));
    test::runLoop (100);
    const auto old = shown (list, "XianJia");
    bar.setCurrentRangeStart (0);
    // Looks every 5 ms for 200 ms, because a mark that flashed up briefly on return would be
    // missed by a single look at the end.
    for (int i = 0; i < 40; ++i)
    {
        test::runLoop (5);
        EXPECT_EQ (marked(), 0) << i;
    }
}

TEST_F (Pushes, ABusyListShowsThatItWaits)
{
    // Held before the list exists, so that even its first request stays without an answer.
    mdlink::market::hold (true);
    CQuotationWithHistory list ("ReportList", "");
    list.setPageProperties (entry (allShares));
    test::show (list, 1000, 525);
    // Looks for the waiting picture among the list's direct children; a list that has none counts
    // as not waiting.
    const auto isWaiting = [&]
    {
        for (auto* child : list.getChildren())
            if (auto* picture = dynamic_cast<Loading_Component*> (child))
                return picture->isVisible();
        return false;
    };
    EXPECT_TRUE (test::waitFor (isWaiting));
    mdlink::market::hold (false);
    EXPECT_TRUE (test::waitFor ([&] { return ! isWaiting(); }));
    EXPECT_TRUE (isFilled (list, 0));
}
