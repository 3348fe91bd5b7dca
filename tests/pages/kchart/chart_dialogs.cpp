#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/Find.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/chart/CQN_ReticleView.h"
#include "pages/kchart/chart/QN_KStatistics.h"
#include "pages/kchart/dialogs/CKFormulaSave.h"
#include "pages/kchart/dialogs/CNewKFormulaSave.h"
#include "pages/kchart/dialogs/KStyleSet.h"
#include "widgets/dialogs/CQNCommonDialog.h"

TEST (IntervalStatistics, addUp)
{
    test::Theme theme (0);
    v1::ObjInfo stock;
    stock.type = v1::objStock;
    const auto bar = [] (int day, double open, double high, double low, double close, double before)
    {
        KBar b;
        b.time = test::marketTime ("2024-01-0" + std::to_string (day) + " 00:00:00");
        b.open = open; b.high = high; b.low = low; b.close = close; b.preClose = before;
        b.volume = 1'000'000;
        b.amount = close * 1e6;
        return b;
    };
    QN_KStatistics panel (stock);
    panel.setBars ({ bar (2, 10, 11, 9.5, 10.5, 10), bar (3, 10.5, 12, 10, 10, 10.5), bar (4, 11, 11.2, 10.8, 11, 10) }, CK_Data::unadjusted);
    struct { const wchar_t* caption; const wchar_t* text; } const expected[] {
        { L"起始日期：", L"2024-01-02" }, { L"终止日期：", L"2024-01-04" }, { L"周期个数:", L"3个" }, { L"起始价:", L"10.00" }, { L"终止价:", L"11.00" },
        { L"最高价:", L"12.00" }, { L"最低价:", L"9.50" }, { L"均   价:", L"10.50" }, { L"振   幅:", L"25.00%" }, { L"涨跌值:", L"1.00" },
        { L"涨跌幅:", L"10.00%" }, { L"金   额:", L"3150.00万" }, { L"总   手:", L"3.00万" }, { L"平   线:", L"1" }, { L"阴   线:", L"1" }, { L"阳   线:", L"1" } };
    for (const auto& [caption, text] : expected)
        EXPECT_EQ (panel.getText (caption), juce::String (text)) << juce::String (caption);

    panel.setBars ({}, CK_Data::unadjusted);
    EXPECT_EQ (panel.getText (L"终止价:"), "11.00");
    auto first = bar (2, 1, 1, 1, 1, 0);
    first.volume = 0;
    panel.setBars ({ first }, CK_Data::unadjusted);
    EXPECT_EQ (panel.getText (L"均   价:") + panel.getText (L"涨跌幅:"), "----") << "nothing to divide by";
}

TEST (IntervalStatistics, averageWhatTheChartShows)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    for (const int mode : { CK_Data::forwardAdjusted, CK_Data::backwardAdjusted })
    {
        CK_Data series;
        series.setCode ("SH600000");
        series.setExRight (mode);
        series.subscribe (100);
        ASSERT_TRUE (test::waitFor ([&] { return series.getBarCount() > 0; }));
        std::vector<KBar> bars;
        double highest = 0, lowest = 1e9;
        for (int i = 0; i < 100; ++i)                               // years ago: dividends lie between
        {
            bars.push_back (series.getBars()[i]);
            highest = std::max (highest, bars.back().high);
            lowest = std::min (lowest, bars.back().low);
        }
        QN_KStatistics panel (series.getObjInfo());
        panel.setBars (bars, mode);
        const double average = panel.getText (L"均   价:").getDoubleValue();
        EXPECT_GT (average, lowest) << mode;
        EXPECT_LT (average, highest) << mode;
    }
}

TEST (CombinationManager, changesTheUsersFile)
{
    test::Theme theme (0);
    auto& store = *CustomFormulaMgr::getInstance();
    store.saveCombinations ({ { "A", { "MA" }, { "VOL", "MACD" }, false, {}, {} }, { "B", {}, { "KDJ" }, false, "3", {} }, { "C", { "BOLL" }, {}, false, {}, {} } });
    juce::StringArray applied;
    {
        CKFormulaSave manager;
        manager.isShown = [] (const auto& one) { return one.name == "B"; };
        manager.onApplyCombination = [&] (const auto& main, const auto& below) { applied = main; applied.add ("|"); applied.addArray (below); };
        manager.loadRows();
        manager.apply (1);
        EXPECT_TRUE (applied.isEmpty()) << "it is shown already";
        manager.apply (0);
        EXPECT_EQ (applied.joinIntoString (" "), "MA | VOL MACD");
        EXPECT_EQ (manager.renameSelected ("C"), CKFormulaSave::Rename::nameExists);
        EXPECT_EQ (manager.renameSelected ("D"), CKFormulaSave::Rename::done);
        EXPECT_EQ (store.getCombinations()[0].name, "D");
        test::show (manager, 745, 440);
        test::doubleClick (*test::findButton (manager, L"删除"), { 20, 10 });
        ASSERT_EQ (manager.getRows().size(), 2u) << "a double-click deletes one";
        manager.setShortcut (0, {});
        manager.setShortcut (1, "7");
        EXPECT_EQ (store.getCombinations()[1].shortcut, "7") << "not only when the dialog closes";
        test::keepPicture (test::picture (manager), "combination manager");
    }
    const auto all = store.getCombinations();
    ASSERT_EQ (all.size(), 2u);
    EXPECT_EQ (all[0].name + all[0].shortcut + all[1].name + all[1].shortcut, "BC7");
    CUserMgr::releaseInstance();
}

TEST (CombinationName, hasNineCharactersWithoutPunctuation)
{
    juce::TextEditor editor;
    CNewKFormulaSave::CInputFilter filter;
    const std::pair<const wchar_t*, const wchar_t*> cases[] { { L"A,B;C", L"ABC" }, { L"均线《一》", L"均线一" }, { L"123456789012", L"123456789" }, { L"a b…￥", L"ab" } };
    for (const auto& [typed, kept] : cases)
        EXPECT_EQ (filter.filterNewText (editor, typed), juce::String (kept));
    editor.setText ("1234567", false);
    EXPECT_EQ (filter.filterNewText (editor, "abc"), "ab");
}

TEST (CandleStyles, holdOnlyWhenConfirmed)
{
    test::Theme theme (0);
    for (const bool confirm : { true, false })
    {
        KStyleSet panel;
        panel.setStyles ({ CK_View::hollow, CK_View::solid });
        juce::Timer::callAfterDelay (50, [&] { test::findButton (panel, confirm ? L"确 定" : L"取 消")->triggerClick(); });
        EXPECT_EQ (CQNCommonDialog ("x", &panel).runModal(), confirm ? 1 * 65536 + 2 : 0);
        EXPECT_FALSE (panel.hasChosenColours());
    }
}

TEST (DataPanel, tellsOfTheMarkedBar)
{
    test::Theme theme (0);
    test::BuiltInMarket market;
    CK_Data series;
    series.setMaxVisibleCount (20);
    CQN_ReticleView panel (series);
    for (const auto& [code, rows] : { std::pair<const char*, size_t> ("SH600000", 10u), { "SH000001", 9u } })
    {
        series.setCode (code);
        series.subscribe (20);
        ASSERT_TRUE (test::waitFor ([&] { return series.getVisibleBarCount() == 20; }));
        panel.refreshRows();
        panel.update();
        EXPECT_EQ (panel.getRows()[0].text, "") << "no bar is marked";
        series.setMarkOffset (18);
        panel.update();
        EXPECT_EQ (panel.getRows().size(), rows);
        EXPECT_EQ (panel.getTimeText(), juce::String (L"2024/01/04,四"));
        const auto bar = series.getBars()[series.getFirstIndex() + 18];
        EXPECT_EQ (panel.getRows()[3].text, juce::String (bar.close, 2));
        EXPECT_EQ (panel.getRows()[3].colourId, bar.close > bar.preClose ? colours::chartRise : bar.close < bar.preClose ? colours::chartFall : colours::chartUnchanged);
        series.setMarkOffset (-1);
    }
}
