#include "pages/mystock/Groups.h"
#include "data/quotes/GoodsInfo.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "mdlink/instruments.h"
#include "pages/mystock/CStockSelect.h"

using juce::KeyPress, juce::String;

namespace {

struct StockPicker : Groups
{
    // Runs the dialog; `act` is called with it once it is there.
    int run (std::function<void (CStockSelect&)> act)
    {
        juce::Timer::callAfterDelay (100, [act]
        {
            auto* window = dialog();
            ASSERT_NE (window, nullptr);
            act (*test::find<CStockSelect> (*window));
        });
        return CStockSelect::runModal (L"选择股票", choice, codes);
    }

    static void clickCell (CStockSelect& select, int row, int cell, int times = 1)
    {
        auto& list = *test::find<juce::ListBox> (select);
        const auto width = float (list.getVisibleContentWidth()) / 4.0f;
        for (int i = 0; i < times; ++i)
            test::click (list, { width * (float (cell) + 0.5f), 25.0f * float (row) + 12.0f });
    }

    CStockSelect::Choice choice;
    std::vector<std::string> codes;
};

const BlockNode group (const String& name) { return { name, {}, BlockNode::myStockGroup }; }

}

TEST_F (StockPicker, AStockOfAGroupIsChosenByItsCell)
{
    load (L"默认:SH600000,SZ000001,SH600004,SZ000002,SH600006 观察:SZ000001");
    const auto result = run ([] (CStockSelect& select)
    {
        select.showBlock (group (L"默认"));
        test::runLoop (50);
        clickCell (select, 1, 0);
        EXPECT_EQ (select.getResult().code, "SH600006");
        test::keepPicture (test::picture (*select.getTopLevelComponent()), "picker");
        clickCell (select, 1, 2);                // an empty place
        EXPECT_FALSE (select.getResult().isValid());
        clickCell (select, 0, 3);
        select.showBlock (group (L"观察"));       // what was chosen in another list is not chosen any more
        EXPECT_FALSE (select.getResult().isValid());
        test::runLoop (600);                     // else the next click would be the second of a double click
        clickCell (select, 0, 0, 2);
    });
    EXPECT_EQ (result, 1);
    EXPECT_EQ (choice.code, "SZ000001");
    EXPECT_EQ (choice.name, String::fromUTF8 (v1::QNdata_GetCNName ("SZ000001").c_str()));
    EXPECT_EQ (codes, std::vector<std::string> { "SZ000001" });
}

TEST_F (StockPicker, AResultThatWasClickedIsChosenWithTheButton)
{
    load (L"默认:SZ000002");
    SpiritRecordMgr::useUserName ([] { return String ("anna"); });
    for (auto* code : { "SH600004", "SH600002", "SH600000" })
        SpiritRecordMgr::getInstance()->addRecord (goodsInfoOf (code), SpiritRecordMgr::stockPicker);

    for (const std::string typed : { "", "60000" })                    // nothing: what was searched for before
    {
        const auto result = run ([&] (CStockSelect& select)
        {
            select.showBlock (group (L"默认"));
            test::runLoop (50);
            clickCell (select, 0, 0);
            auto& box = *test::find<MyEditor> (select);
            test::click (box, { 60.0f, 10.0f });
            for (const char c : typed)
                test::press (box, KeyPress (c, {}, juce::juce_wchar (c)));
            auto& results = *test::find<juce::ListBox> (*test::find<multistockkeyboardspirit> (select));
            const int row = typed.empty() ? 1 : 2;
            EXPECT_TRUE (test::waitFor ([&] { return results.getModel()->getNumRows() > 2; }));
            test::click (results, { 50.0f, 24.0f * float (row) + 12.0f });
            EXPECT_EQ (results.getSelectedRow(), row);
            auto& button = *test::findButton (select, L"确 定");
            test::click (button, button.getLocalBounds().getCentre().toFloat());
            if (auto* still = juce::Component::getCurrentlyModalComponent())
                still->exitModalState (7);
        });
        EXPECT_EQ (result, 1);
        EXPECT_EQ (choice.code, "SH600002") << typed;
    }
    SpiritRecordMgr::useUserName ({});
    SpiritRecordMgr::releaseInstance();
}

TEST_F (StockPicker, ATypedCodeIsChosenWithReturn)
{
    load (L"默认:");
    const auto result = run ([] (CStockSelect& select)
    {
        auto& box = *test::find<MyEditor> (select);
        EXPECT_TRUE (test::waitFor ([&] { return box.hasKeyboardFocus (true); }));
        for (const char c : std::string ("600000"))
            test::press (box, KeyPress (c, {}, juce::juce_wchar (c)));
        test::runLoop (50);
        test::keepPicture (test::picture (*select.getTopLevelComponent()), "picker-typing");
        test::press (box, KeyPress (KeyPress::returnKey));
    });
    EXPECT_EQ (result, 1);
    EXPECT_EQ (choice.code, "SH600000");
}

TEST_F (StockPicker, AKeyThatTypesNothingLeavesTheChosenStock)
{
    load (L"默认:SZ000002");
    const auto result = run ([] (CStockSelect& select)
    {
        select.showBlock (group (L"默认"));
        test::runLoop (50);
        clickCell (select, 0, 0);
        auto& box = *test::find<MyEditor> (select);
        for (const int key : { KeyPress::tabKey, KeyPress::returnKey })
        {
            box.grabKeyboardFocus();
            test::press (box, KeyPress (key));
            EXPECT_EQ (select.getResult().code, "SZ000002");
        }
        auto& button = *test::findButton (select, L"确 定");
        test::click (button, button.getLocalBounds().getCentre().toFloat());
    });
    EXPECT_EQ (result, 1);
}
