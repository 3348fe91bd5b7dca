#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/table/CPageNumberBarEx.h"

TEST (PageBar, ShowsThePagesAroundTheCurrentOne)
{
    const test::Theme dark (0);
    const struct { int pages, current; const char* texts;
    } cases[] { { 1, 1, "1" },
               { 8, 5, "1 2 3 4 5 6 7 8" },
               { 9, 1, "1 2 3 4 5 6 ... 9" },
               { 9, 4, "1 2 3 4 5 6 ... 9" },
               { 9, 5, "1 ... 3 4 5 6 7 ... 9" },
               { 9, 6, "1 ... 4 5 6 7 8 9" },
               { 200, 100, "1 ... 98 99 100 101 102 ... 200" } };
    for (auto& c : cases)
    {
        CPageNumberBar bar;
        bar.setPageCount (c.pages, c.current);
        EXPECT_EQ (bar.getButtonTexts().joinIntoString (" "), c.texts) << c.pages << " at " << c.current;
        EXPECT_EQ (bar.hasNavigation(), c.pages > 8);
    }
}

TEST (PageBar, TurnsPagesAndFollowsTheNumberOfItems)
{
    const test::Theme dark (0);
    CPageNumberBarEx bar;
    juce::String turned;
    bar.onPageChanged = [&] (int page) { turned << page << " "; };
    bar.setSize (800, 40);
    bar.setTotal (35, 10, 9);
    EXPECT_EQ (bar.totalLabel.getText() + bar.perPageLabel.getText(), juce::String (L"共35条10条/页"));
    EXPECT_EQ (bar.getPageCount(), 4);
    bar.setTotal (95, 10, 1);
    EXPECT_EQ (bar.getButtonTexts().size(), 8);

    const auto click = [&] (juce::Button& button) { button.onClick(); test::runLoop (30); };
    click (*bar.numberButtons[6]);                          // "..."
    click (*bar.prevButton);
    click (*bar.nextButton);
    bar.jumpEditor->setText ("11");
    click (*bar.jumpButton);
    bar.jumpEditor->setText ("10");
    click (*bar.jumpButton);
    click (*bar.nextButton);
    EXPECT_EQ (turned, "1 2 10 ");
    bar.setTotal (95, 10, 10);                              // each answer names the total anew
    EXPECT_FALSE (bar.nextButton->getBounds().isEmpty());

    bar.setTotal (20, 10, 1);
    EXPECT_EQ (bar.getButtonTexts().joinIntoString (" "), "1 2");
    EXPECT_FALSE (bar.hasNavigation());
    bar.setTotal (0, 10, 1);
    EXPECT_TRUE (bar.numberButtons.empty());

    turned.clear();
    bar.setPageCount (200, 100);
    test::show (bar, 800, 40);
    test::doubleClick (*bar.numberButtons[6], { 10, 10 });
    EXPECT_EQ (turned, "100 102 104 ") << "whoever clicks on and on turns on and on";
}
