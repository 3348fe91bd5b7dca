/*
 * Checks the chip figures from their source to their text, with the panel drawn in two themes. A
 * set of bars feeds the shared calculator, and its results must follow the marked bar and the kind
 * of stock, and be empty once the source is dropped.
 */
#include <gtest/gtest.h>

#include "harness/BuiltInMarket.h"
#include "harness/ChartBars.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/chips/CChipGraph.h"

class ChipPanel : public testing::TestWithParam<int> {};

TEST_P (ChipPanel, followsCrossHairAndStock)
{
    const test::BuiltInMarket market;
    const test::Theme theme (GetParam());
    auto* calculator = CChipCalc::getInstance();
    {
        test::Bars shown (300, 100);
        calculator->setSource (&shown);
        CChipGraph panel ("chip", {});
        panel.handleMessage (CallsMessage (R"({"FunctionNo": 230, "Size": 420})"));
        test::show (panel, 300, 640);
        ASSERT_TRUE (test::waitFor ([&] { return calculator->getChips().averageCost() > 0; }));
        const double newest = calculator->getChips().averageCost();
        const auto newestDay = calculator->targetDateText();

        panel.onCursor (200, 20.129);
        test::keepPicture (test::picture (panel), GetParam() == 0 ? "chips-dark" : "chips-light");

        shown.setMarkOffset (40);
        calculator->update();
        EXPECT_NE (calculator->getChips().averageCost(), newest);
        EXPECT_NE (calculator->targetDateText(), newestDay);

        // An index has no chips, so the same bars must give an empty result until the type is set
        // back.
        shown.info().type = v1::objIndex;
        calculator->update();
        EXPECT_TRUE (calculator->getChips().getBins().empty());
        shown.info().type = v1::objStock;
        calculator->update();
        calculator->dropSource (&shown);             // the chart ends before its panel
        EXPECT_TRUE (calculator->getChips().getBins().empty());
        test::picture (panel);
    }
    // Bars and panel are gone by now, and the shared calculator has to cope without them.
    calculator->update();
}

INSTANTIATE_TEST_SUITE_P (Themes, ChipPanel, testing::Values (0, 1));

TEST (ChipFigures, writesItsFiguresAsTheyAre)
{
    const test::Theme theme (0);
    // Figures are cut, not rounded: 37.456 becomes 37.45. The trapped share is taken from the cut
    // value, 100 - 37.45 = 62.55, so both add up to 100. Without a number the whole row shows
    // dashes.
    const struct { double profit, price; const char* trapped; const char* profitable; const char* text; } rows[] = {
        { 37.456, 10.129, "62.55", "37.45", "10.12" }, { 12, 10.12, "88.00", "12.00", "10.12" }, { std::nan (""), 9, "--", "--", "--" } };
    ChipProfitTip tip;
    for (const auto& row : rows)
    {
        tip.setValues (100, row.profit, row.price);
        EXPECT_EQ (tip.trapped, row.trapped);
        EXPECT_EQ (tip.profitable, row.profitable);
        EXPECT_EQ (tip.priceText, row.text);
    }
    tip.setValues (-1, 0, 0);
    EXPECT_FALSE (tip.isVisible());
}
