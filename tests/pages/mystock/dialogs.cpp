#include "data/quotes/GoodsInfo.h"
#include "data/quotes/SpiritRecordMgr.h"
#include "mdlink/instruments.h"
#include "pages/mystock/BatchOperationPanel.h"
#include "pages/mystock/CMyStockTabBarComponent.h"
#include "pages/mystock/ChooseBlockPanel.h"
#include "pages/mystock/CodeListComponent.h"
#include "pages/mystock/CustomizeBlockComponent.h"
#include "pages/mystock/install.h"
#include "pages/mystock/selfStockIncome.h"

#include "pages/mystock/Groups.h"
#include "widgets/dialogs/QNBubble.h"

using juce::KeyPress, juce::String;

namespace {

struct GroupDialogs : Groups
{
    GroupDialogs()                               { SpiritRecordMgr::useUserName ([] { return String ("anna"); }); }
    ~GroupDialogs() override                     { SpiritRecordMgr::releaseInstance(); }

    static void type (juce::Component& at, const char* text)
    {
        for (auto c : String::fromUTF8 (text))
            test::press (at, KeyPress (int (c), {}, c));
    }

    static void clickButton (juce::Component& root, const wchar_t* text)
    {
        auto* button = test::findButton (root, text);
        ASSERT_NE (button, nullptr) << String (text);
        ASSERT_TRUE (button->isEnabled()) << String (text);
        test::click (*button, button->getLocalBounds().getCentre().toFloat());
        test::runLoop (20);
    }

    static void later (std::function<void()> act)   { juce::Timer::callAfterDelay (50, std::move (act)); }
    static String codes (const wchar_t* group)      { return groups().getStockListString (group); }
};

}

TEST_F (GroupDialogs, StocksAreFoundAndPutIntoTheGroupWithoutLeavingTheSearchBox)
{
    load (L"默认:SZ000001");
    CodeListComponent panel (L"默认");
    test::show (panel, 400, 430);
    EXPECT_EQ (panel.getState(), CState::tip);
    auto& box = *test::find<juce::TextEditor> (panel);
    box.grabKeyboardFocus();
    ASSERT_TRUE (test::waitFor ([&] { return box.hasKeyboardFocus (true); }));
    type (box, "6000");
    test::press (box, KeyPress (KeyPress::downKey));
    test::runLoop (20);                                                    // only now does the box tell of its text
    ASSERT_EQ (panel.getState(), CState::search);
    test::press (box, KeyPress (KeyPress::returnKey));
    EXPECT_EQ (codes (L"默认").substring (0, 8), String (v1::QNdata_SpiritChange ("6000", 2, 49).back().code));
    EXPECT_EQ (groups().getStockList (L"默认").size(), 2u);
    test::keepPicture (test::picture (panel), "add-stocks");

    const auto added = codes (L"默认");
    type (box, "none");                                                    // in place of the last text; finds nothing
    test::press (box, KeyPress (KeyPress::returnKey));
    EXPECT_EQ (box.getText(), "none");
    EXPECT_EQ (codes (L"默认"), added);
    box.selectAll();
    type (box, added.substring (2, 8).toRawUTF8());
    test::press (box, KeyPress (KeyPress::returnKey));                     // one too many
    EXPECT_EQ (codes (L"默认"), added);
    auto& found = *test::find<juce::ListBox> (panel, [] (auto& list) { return list.isShowing(); });
    test::click (found, { 340.0f, 15.0f });                                // "删除"
    EXPECT_EQ (codes (L"默认"), "SZ000001");
    type (box, "6000");
    test::runLoop (20);
    test::click (found, { 340.0f, 45.0f });                                // "添加" of the second row
    EXPECT_EQ (groups().getStockList (L"默认").size(), 2u);
    type (box, "6");                                                       // the next code begins
    EXPECT_EQ (box.getText(), "6");
    test::press (box, KeyPress (KeyPress::backspaceKey));
    ASSERT_TRUE (test::waitFor ([&] { return panel.getState() == CState::history; }));
}

TEST_F (GroupDialogs, GroupsAndStocksMoveAndStayChosen)
{
    load (L"默认:SH600000,SZ000001 A:SH600001,SZ000002,SZ000004 B: C:");
    CustomizeBlockComponent panel;
    CMyStockTabBarComponent bar (nullptr);
    test::show (panel, 900, 570);
    auto& list = *test::find<BlockListCom> (panel);
    const auto clickRow = [&] (int row) { test::click (list, { 30.0f, 32.0f * float (row) + 16.0f }); test::runLoop (20); };
    auto& left = *test::find<OptBtnComponent> (panel);
    auto& stocks = *test::find<StockListCom> (panel);

    test::click (stocks, { 40.0f, 5.0f + 36.0f + 13.0f });                 // in the group that the dialog opens with
    clickButton (panel, L"前移");
    EXPECT_EQ (codes (L"默认"), "SZ000001,SH600000");
    EXPECT_EQ (stocks.getSelected().code, "SZ000001");

    clickRow (2);
    EXPECT_EQ (list.getSelectedName(), "B");
    clickButton (panel, L"上移");
    EXPECT_EQ (names(), String (L"默认,B,A,C"));
    EXPECT_EQ (bar.getGroupNames().joinIntoString (","), "B,A,C");
    EXPECT_EQ (list.getSelectedName(), "B");
    EXPECT_FALSE (left.isEnabled (toTop) || left.isEnabled (groupUp));
    EXPECT_TRUE (left.isEnabled (groupDown));

    clickRow (2);
    test::click (stocks, { 40.0f, 5.0f + 2 * 36.0f + 13.0f });
    EXPECT_EQ (stocks.getSelected().code, "SZ000004");
    clickButton (panel, L"前移");
    clickButton (panel, L"前移");
    EXPECT_EQ (codes (L"A"), "SZ000004,SH600001,SZ000002");
    stocks.grabKeyboardFocus();
    test::press (stocks, KeyPress (KeyPress::downKey));
    EXPECT_EQ (stocks.getSelected().code, "SH600001");
    test::press (stocks, KeyPress (KeyPress::upKey));
    test::keepPicture (test::picture (panel), "group-settings");

    EXPECT_EQ (list.getSelectedName(), "A");
    groups().renameGroup ("A", "D");                                       // in another window
    EXPECT_EQ (list.getSelectedName(), "D");
    later ([]
    {
        test::keepPicture (test::picture (*dialog()), "clear-group");
        clickButton (*dialog(), L"取 消");
    });
    clickButton (panel, L"清空");
    EXPECT_EQ (codes (L"D"), "SZ000004,SH600001,SZ000002");
    EXPECT_EQ (bar.getGroupNames().joinIntoString (","), "B,D,C");
    groups().deleteGroup ("D");
    test::runLoop (20);
    EXPECT_EQ (list.getSelectedName(), String (L"默认"));
    EXPECT_EQ (bar.getGroupNames().joinIntoString (","), "B,C");
}

TEST_F (GroupDialogs, ADoubleClickRemovesOneStock)
{
    load (L"默认:SH600000,SZ000001,SZ000002");
    CustomizeBlockComponent panel;
    juce::DialogWindow window ({}, juce::Colours::white, false);
    window.setContentNonOwned (&panel, true);
    test::show (window, 900, 600);
    test::click (*test::find<StockListCom> (panel), { 40.0f, 18.0f });
    later ([]
    {
        if (auto* notice = juce::Component::getCurrentlyModalComponent())
        {
            notice->exitModalState (0);
            ADD_FAILURE() << "he did not ask for a second one";
        }
    });
    test::doubleClick (*test::findButton (panel, L"移除"), { 20, 10 });
    EXPECT_EQ (codes (L"默认"), "SZ000001,SZ000002");
}

TEST_F (GroupDialogs, AGroupIsRenamedAndDeletedInItsOwnRow)
{
    load (L"默认: A: B:");
    CustomizeBlockComponent panel;
    test::show (panel, 900, 570);
    auto& list = *test::find<BlockListCom> (panel);
    later ([&list]
    {
        EXPECT_EQ (list.getSelectedName(), "A") << "the question speaks of the selected one";
        clickButton (*dialog(), L"确 定");
    });
    auto& last = *test::find<juce::ImageButton> (list, [] (auto& button) { return button.isVisible() && button.getTooltip() == String (L"删除"); });
    test::click (last, { 7.0f, 7.0f });
    ASSERT_TRUE (test::waitFor ([] { return groups().getGroups().size() == 2; }));
    test::runLoop (50);
    EXPECT_EQ (names(), String (L"默认,B"));

    list.select ("B");
    later ([]
    {
        type (*test::find<juce::TextEditor> (*dialog()), "C");
        clickButton (*dialog(), L"确 定");
    });
    auto& rows = *test::find<juce::ListBox> (list);
    rows.keyPressed (KeyPress (KeyPress::returnKey));
    EXPECT_EQ (names(), String (L"默认,C"));
    later ([] { clickButton (*dialog(), L"确 定"); });
    rows.keyPressed (KeyPress (KeyPress::deleteKey));
    EXPECT_EQ (names(), String (L"默认"));
}

TEST_F (GroupDialogs, TheChooserChangesNothingBeforeItIsConfirmed)
{
    load (L"默认: A:SH600001 B:");
    later ([]
    {
        auto& panel = *test::find<ChooseBlockPanel> (*dialog());
        test::doubleClick (*test::findButton (panel, L"删除板块"), { 20, 10 });      // it deletes one
        clickButton (panel, L"新增板块");
        auto* editor = test::find<juce::TextEditor> (panel);
        ASSERT_NE (editor, nullptr);
        type (*editor, "银 行");                   // replaces the suggested name
        test::keepPicture (test::picture (*panel.getTopLevelComponent()), "chooser");
        EXPECT_EQ (names(), String (L"默认,A,B"));
        clickButton (panel, L"确 定");
    });
    ChooseBlockPanel::runModal ({ "SZ000002", "SZ000004" });
    EXPECT_EQ (names(), String (L"默认,B,银行"));
    EXPECT_EQ (codes (L"银行"), "SZ000002,SZ000004");

    later ([] { clickButton (*dialog(), L"删除板块"); clickButton (*dialog(), L"取 消"); });
    ChooseBlockPanel::runModal ({});
    EXPECT_EQ (names(), String (L"默认,B,银行"));

    later ([]
    {
        auto& panel = *test::find<ChooseBlockPanel> (*dialog());
        test::click (*test::findButton (panel, L"删除板块"), { 20, 10 });
        test::runLoop (50);
        test::press (panel, KeyPress (KeyPress::returnKey));
        EXPECT_TRUE (test::waitFor ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }));
    });
    ChooseBlockPanel::runModal ({});
    EXPECT_EQ (names(), String (L"默认,银行")) << "Return confirms, it deletes no second one";
}

TEST_F (GroupDialogs, ManyStocksAreTickedAndLeaveTheGroup)
{
    load (L"默认:SH600000,SZ000001,SH600001,SZ000002");
    later ([]
    {
        auto& panel = *test::find<BatchOperationPanel> (*dialog());
        auto& table = *test::find<juce::TableListBox> (panel);
        for (int i = 0; i < 2; ++i)
            test::click (table, { 60.0f, 33.0f });
        EXPECT_TRUE (panel.getTickedCodes().isEmpty()) << "a double-click is one";
        test::press (table, KeyPress (KeyPress::spaceKey));
        EXPECT_EQ (panel.getTitle(), String (L"代码批量操作[1/4]"));
        clickButton (panel, L"反 选");
        test::keepPicture (test::picture (*panel.getTopLevelComponent()), "batch");
        clickButton (panel, L"从板块中删除");
        EXPECT_EQ (dialog()->getName(), String (L"代码批量操作[0/1]"));
        EXPECT_FALSE (test::findButton (panel, L"加入板块")->isEnabled());
        clickButton (panel, L"全选中");
        clickButton (panel, L"加入板块");
    });
    const auto chosen = BatchOperationPanel::runModal ({ "SH600000", "SZ000001", "SH600001", "SZ000002" }, { 1 }, L"默认", true);
    EXPECT_EQ (chosen, juce::StringArray ("SZ000001"));
    EXPECT_EQ (codes (L"默认"), "SZ000001");
}

TEST_F (GroupDialogs, ARefusalIsToldWhenWhoeverAskedHasGone)
{
    installMyStocks();
    load (L"默认: A:");
    mdlink::services::answerNext ("zxg::uploadStockList", R"({"code":4,"message":"股票数量已达上限"})");
    {
        CodeListComponent panel ("A");
        groups().addStock ("test", String ("SH600000"), "A", -1);
    }
    const auto told = [] { return QNBubble::getInstance()->getText(); };
    EXPECT_TRUE (test::waitFor ([&] { return told().contains (String (L"股票数量已达上限")); })) << told();
    EXPECT_TRUE (told().contains (String (L"“A”")) && told().contains (String (goodsInfoOf ("SH600000").name))) << told();
    QNBubble::deleteInstance();
}

TEST_F (GroupDialogs, AStocksIncomeIsShownOnlyWhenItIsItsOwn)
{
    selfStockIncome panel ("SH600000");
    test::show (panel, 480, 373);
    settle();
    EXPECT_GT (panel.getData().days, 0);
    test::keepPicture (test::picture (panel), "income");

    mdlink::services::answerNext ("QNdata_getLiShiShouYiTongJi",
                                  R"({"msg":"成功","state":true,"data":{"list":[{"secCode":"SH600000","days":9}]}})");
    selfStockIncome other ("SZ000001");
    settle();
    EXPECT_EQ (other.getData().days, 0);
}
