/*
 * Checks the signs drawn into a chart, first on the component alone and then through a formula.
 * Signs given with their x are gathered into columns, whose size, place and unfolding under the
 * mouse are read back. The second test lets a formula block make that component itself and hides
 * it by changing the formula.
 */
#include <gtest/gtest.h>

#include "harness/ChartBars.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/indicator/CFormulaBlock.h"
#include "pages/kchart/indicator/CUniverseSymbol.h"

TEST (ChartSymbols, standInColumnsAtTheirBars)
{
    const test::Theme theme (0);
    CUniverseSymbol symbols;
    symbols.setSize (300, 200);
    // In these rows a size outside 16 to 26 ends at the nearer bound, and 20 stays as it is.
    const struct { int size; float expected; } sizes[] = { { 40, 26 }, { 10, 16 }, { 20, 20 } };
    for (const auto& row : sizes)
    {
        symbols.setSymbols (row.size, { { 100.0f, 0x60 }, { 200.0f, 0x1000 } });       // an unknown sign gives no column
        ASSERT_EQ (symbols.getColumns().size(), 1u);
        const auto& [x, column] = *symbols.getColumns().begin();
        ASSERT_EQ (column.size(), 2u);
        // A column's key is its left edge: for a width of 26 it is 100 - 13 = 87.
        EXPECT_EQ (x, 100 - row.expected / 2);
        EXPECT_EQ (column[0].text, juce::String (L"北"));
        EXPECT_EQ (column[1].text, juce::String (L"龙"));
        EXPECT_EQ (column[0].bounds.getWidth(), row.expected);
        // Columns grow upwards: the second sign ends 5 above the first.
        EXPECT_EQ (column[0].bounds.getY() - column[1].bounds.getBottom(), 5);
    }

    // Under the mouse the column unfolds.
    test::show (symbols, 300, 200);
    auto& strip = *symbols.getChildComponent (0);
    EXPECT_FALSE (strip.isVisible());
    const auto over = [&] (juce::Point<float> p)
    {
        symbols.mouseMove ({ juce::Desktop::getInstance().getMainMouseSource(), p, {}, 0, 0, 0, 0, 0, &symbols, &symbols, {}, p, {}, 0, false });
    };
    over ({ 100, 190 });
    EXPECT_TRUE (strip.isVisible());
    over ({ 10, 10 });
    EXPECT_FALSE (strip.isVisible());
}

TEST (ChartSymbols, comeFromTheirFormula)
{
    const test::Theme theme (0);
    CFormulaMgr::getInstance()->addFormula (test::formula ("vado", "X:C; DRAWICON(MOD(BARPOS,20)=0,L,97);"));
    test::loadFormulas();
    test::Bars series (200, 80);
    CFormulaBlock block;
    ASSERT_TRUE (block.setFormula (&series, "vado", nullptr));
    block.setSize (700, 200);
    block.recalculate();
    // Looked up anew for each check; null as long as the block has no such child.
    const auto signs = [&]() -> CUniverseSymbol*
    {
        for (auto* child : block.getChildren())
            if (auto* found = dynamic_cast<CUniverseSymbol*> (child))
                return found;
        return nullptr;
    };
    test::keepPicture (test::picture (block), "symbols");
    ASSERT_NE (signs(), nullptr);
    EXPECT_TRUE (signs()->isVisible());
    // 200 bars hold ten multiples of 20, any 80 in a row hold four.
    EXPECT_EQ (signs()->getColumns().size(), 4u);
    block.notifyFormulaChanged ("MACD");
    // The component is hidden, not removed: signs() still finds it.
    EXPECT_FALSE (signs()->isVisible());
}
