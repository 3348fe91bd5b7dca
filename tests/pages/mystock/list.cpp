#include "pages/mystock/CMyStockTabBarComponent.h"
#include "pages/mystock/MyStockComponent.h"
#include "pages/mystock/install.h"

#include "pages/mystock/Groups.h"

using juce::KeyPress, juce::String;
using Store = MyStockInterFaceBase;

namespace {

struct GroupList : Groups
{
    GroupList()
    {
        load (L"默认:SH600000,SZ000001,SH600001 观察:SZ000002,SZ000004 空:");
        list = std::make_unique<MyStockComponent> ("MyStockList", "");
        list->setPageProperties (entry (R"({"sortTitleId":0})"));
        test::show (*list, 1000, 400);
    }

    String shown() const
    {
        juce::StringArray codes;
        list->getQuotationData()->copyAllCodesTo (codes);
        return codes.joinIntoString (",");
    }

    CTabBarComponent& tabs() const               { return *test::find<CTabBarComponent> (*list); }
    String currentTab() const                    { return tabs().getCurrentTabName(); }
    void pick (int row) const                    { tableOf (*list).selectRow (row, false); test::runLoop (20); }

    std::unique_ptr<MyStockComponent> list;
};

}

TEST_F (GroupList, FollowsItsGroupWhereverThatChanges)
{
    EXPECT_EQ (shown(), "SH600000,SZ000001,SH600001");
    ASSERT_TRUE (isFilled (*list, 2));
    pick (2);

    groups().addStock ("test", String ("SZ000005"), L"默认", -1);
    EXPECT_EQ (shown(), "SZ000005,SH600000,SZ000001,SH600001");
    EXPECT_EQ (list->getSelectedCode(), "SH600001");
    EXPECT_NE (list->getQuotationData()->dynaOf ("SH600000"), nullptr);    // it goes on, it is not asked for anew

    test::useDisplay ("keydown Delete sleep 1 keyup Delete");
    EXPECT_EQ (shown(), "SZ000005,SH600000,SZ000001") << "a key that is held removes one";
    EXPECT_EQ (list->getSelectedCode(), "SZ000001");                       // the next one that can be deleted

    groups().addStock ("test", String ("SZ000007"), L"观察", -1);
    EXPECT_EQ (shown(), "SZ000005,SH600000,SZ000001");
}

TEST_F (GroupList, TabsAndListGoWithTheGroups)
{
    list->showGroup (L"观察");
    EXPECT_EQ (shown(), "SZ000002,SZ000004");
    groups().renameGroup (L"观察", L"科技");
    EXPECT_EQ (list->getGroupName(), String (L"科技"));
    EXPECT_EQ (currentTab(), String (L"科技"));

    MyStockGroup added { .name = L"银行" };
    groups().createGroup (added, true, -1);
    EXPECT_EQ (currentTab(), String (L"银行"));
    EXPECT_EQ (shown(), "");
    EXPECT_TRUE (test::find<ns_common_component::CAddStockComponent> (*list)->isVisible());

    list->showGroup (L"科技");
    load (L"默认:SH600000 科技:SZ000002");                                   // the service's list, as after a refused change
    EXPECT_EQ (list->getGroupName(), String (L"科技"));
    EXPECT_EQ (shown(), "SZ000002");
    groups().deleteGroup (L"科技");
    EXPECT_EQ (list->getGroupName(), String (L"默认"));
    EXPECT_EQ (tabs().getNumTabs(), 1);
}

TEST_F (GroupList, StaysWithAGroupWhoseNewNameIsRefused)
{
    list->showGroup (L"观察");
    mdlink::services::answerNext ("zxg::uploadGroup", R"({"code":2,"data":"分组名称已存在"})");
    groups().renameGroup (L"观察", L"科技");
    EXPECT_EQ (list->getGroupName(), String (L"科技"));
    EXPECT_TRUE (test::waitFor ([&] { return list->getGroupName() == String (L"观察"); })) << list->getGroupName();
    EXPECT_EQ (currentTab(), String (L"观察"));
}

TEST_F (GroupList, ASortedListReturnsToTheUsersOwnOrder)
{
    load (L"默认:SZ000001,SH600000,SH600001");
    ASSERT_TRUE (isFilled (*list, 2));
    auto& table = tableOf (*list);
    int column = 0;
    for (int id = 1; id < 20; ++id)
        if (list->getColumnId (id) == QuoteField::changeRatio)
            column = id;
    const auto sort = [&] (bool down) { table.getHeader().setSortColumnId (column, down); };
    const auto ratio = [&] (int row) { return list->getQuotationData()->dynaOf (codeAt (*list, row))->changeRatio; };

    sort (true);
    ASSERT_TRUE (test::waitFor ([&] { return ratio (0) >= ratio (1) && ratio (1) >= ratio (2); }));
    sort (false);
    ASSERT_TRUE (test::waitFor ([&] { return ratio (0) <= ratio (1) && ratio (1) <= ratio (2); }));
    sort (true);
    ASSERT_TRUE (test::waitFor ([&] { return table.getHeader().getSortColumnId() == 0; }));
    EXPECT_EQ (shown(), "SZ000001,SH600000,SH600001");
}

// Delete takes the marked stock away: it must be one that the user sees.
TEST_F (GroupList, NothingIsMarkedBeforeItsPlaceIsKnown)
{
    load (L"默认:SZ000001,SH600000,SH600001 观察:SH600001,SZ000002,SH600000 空:");
    list->sortBy (QuoteField::changeRatio, true);
    ASSERT_TRUE (isFilled (*list, 2));
    pick (1);

    mdlink::market::hold (true);
    list->showGroup (L"观察");
    test::press (*list, KeyPress (KeyPress::deleteKey));
    EXPECT_EQ (list->getSelectedCode(), "");
    mdlink::market::hold (false);
    ASSERT_EQ (groups().getStockList (L"观察").size(), 3u);
    ASSERT_TRUE (test::waitFor ([&] { return list->getSelectedCode().isNotEmpty(); }));
    EXPECT_EQ (list->getSelectedCode(), String (codeAt (*list, 0)));
    for (int row = 1; row < 3; ++row)
        EXPECT_GE (list->getQuotationData()->dynaOf (codeAt (*list, row - 1))->changeRatio, list->getQuotationData()->dynaOf (codeAt (*list, row))->changeRatio);
}

TEST_F (GroupList, TheFirstStockOfAGroupIsMarkedAndShownBesideIt)
{
    for (const auto field : { int (QuoteField::none), int (QuoteField::changeRatio) })
    {
        list->sortBy (field, true);
        MyStockGroup added { .name = "G" + String (field) };
        groups().createGroup (added, true, -1);
        groups().addStock ("test", String ("SZ000005"), added.name, -1);
        EXPECT_TRUE (test::waitFor ([&] { return list->getSelectedCode() == "SZ000005" && main->lastCode() == "SZ000005"; }))
            << list->getSelectedCode() << " " << main->lastCode();
    }
}

TEST_F (GroupList, IsFoundAgainWithItsMarkedStock)
{
    for (const auto field : { int (QuoteField::none), int (QuoteField::changeRatio) })
    {
        list->sortBy (field, true);
        ASSERT_TRUE (isFilled (*list, 2));
        pick (2);
        const auto marked = list->getSelectedCode();
        const auto state = list->getArchiveData();
        list = std::make_unique<MyStockComponent> ("MyStockList", "", [state] { return state; });
        list->setPageProperties (entry (R"({"sortTitleId":0})"));
        test::show (*list, 1000, 400);
        EXPECT_TRUE (test::waitFor ([&] { return list->getSelectedCode() == marked; }, 2000)) << field << " " << list->getSelectedCode();
    }
}

TEST_F (GroupList, DeleteShowsAMarkedStockThatIsOutOfSightFirst)
{
    String many (L"默认:SH600000");
    for (int i = 1; i <= 60; ++i)
        many << ",SZ" << String (i).paddedLeft ('0', 6);
    load (many + L" 观察:SZ000002,SZ000004 空:");
    pick (0);
    tableOf (*list).getListBox().scrollToEnsureRowIsOnscreen (50);
    test::press (*list, KeyPress (KeyPress::deleteKey));
    EXPECT_TRUE (groups().isInGroup (L"默认", "SH600000"));
    test::press (*list, KeyPress (KeyPress::deleteKey));
    EXPECT_FALSE (groups().isInGroup (L"默认", "SH600000"));
}

TEST_F (GroupList, GroupsWithoutRoomStandInAMenu)
{
    String many (L"默认:");
    for (int i = 0; i < 19; ++i)
        many << L" 自选组合" << i << ":";
    load (many);
    const auto hidden = list->getHiddenGroupNames();
    ASSERT_GT (hidden.size(), 5);
    EXPECT_EQ (hidden[hidden.size() - 1], String (L"自选组合18"));
    test::keepPicture (test::picture (*list), "many-groups");
    auto& more = *test::find<juce::ImageButton> (*list, [] (auto& button) { return button.getTooltip() == String (L"更多分组"); });
    ASSERT_TRUE (more.isVisible());
    test::click (more, { 8.0f, 12.0f });
    juce::Component* menu = nullptr;
    ASSERT_TRUE (test::waitFor ([&] { return (menu = juce::Component::getCurrentlyModalComponent()) != nullptr; }));
    test::keepPicture (test::picture (*menu), "group-menu");
    auto* item = test::findButton (*menu, L"自选组合18");
    ASSERT_NE (item, nullptr);
    item->triggerClick();
    ASSERT_TRUE (test::waitFor ([&] { return list->getGroupName() == String (L"自选组合18"); }));
}

TEST_F (GroupList, AnotherUserSeesNothingOfIt)
{
    list->showGroup (L"观察");
    signIn ("guest", "", CUserMgr::visitor);
    groups().load();
    settle();
    EXPECT_EQ (names(), String (L"默认"));
    EXPECT_EQ (shown(), "");
    auto& prompt = *test::find<ns_common_component::CAddStockComponent> (*list);
    ASSERT_TRUE (prompt.isVisible());
    test::click (*test::find<juce::ImageButton> (prompt), { 20.0f, 20.0f });
    ASSERT_TRUE (test::waitFor ([&] { return ! main->commands.isEmpty() && int (main->commands.getLast()["FunctionNo"]) == 408; }));
}

TEST_F (GroupList, TheBarOfThePageKeepsTheCurrentGroupInSight)
{
    String many (L"默认:");
    for (int i = 0; i < 19; ++i)
        many << L" 自选组合" << i << ":";
    load (many);
    CMyStockTabBarComponent bar (nullptr);
    bar.showCurrentGroup (L"自选组合15");          // the page is laid out later
    test::show (bar, 700, 24);
    auto* button = bar.findButton (L"自选组合15");
    EXPECT_GE (button->getX(), 0);
    EXPECT_TRUE (button->getToggleState());
    EXPECT_GE (bar.findButton (L"自选组合14")->getX(), 0) << "others have room beside it";
    bar.showCurrentGroup (L"自选组合1");
    EXPECT_GE (bar.findButton (L"自选组合1")->getX(), 0);
    test::keepPicture (test::picture (bar), "bar");
}

TEST_F (GroupList, TheWayBackToTheStocksBrowsedLastOffersNoGroups)
{
    load (L"默认: 观察: 空: 默认2:");
    TabBarListener page;
    CMyStockTabBarComponent bar (&page);
    bar.setPageProperties (juce::JSON::parse (R"({"item":[{"id":"recent","text":"recent"},{"id":"position","text":"position"}],"current":"recent"})"));
    test::show (bar, 700, 24);
    const auto offersGroups = [&bar]
    {
        int shown = 0;
        for (auto* child : bar.getChildren())
            shown += dynamic_cast<juce::ImageButton*> (child) != nullptr && child->isVisible() ? 1 : 0;
        return shown > 0;
    };
    EXPECT_FALSE (offersGroups());
    bar.clickTab (1);
    EXPECT_TRUE (offersGroups());
    groups().renameGroup (L"观察", L"科技");
    MyStockGroup another { .name = L"观察" };
    groups().createGroup (another, true, -1);
    for (auto* name : { L"观察", L"空", L"观察", L"默认2", L"空" })
    {
        auto* group = bar.findButton (name);
        test::click (*group, group->getLocalBounds().getCentre().toFloat());
        EXPECT_TRUE (group->getToggleState());
    }
    groups().deleteGroup (L"默认2");
    EXPECT_TRUE (bar.goBack());
    EXPECT_EQ (bar.getToggledText(), String (L"观察")) << "past the one that has gone";
    EXPECT_TRUE (bar.goBack());
    EXPECT_EQ (bar.getToggledText(), String (L"空"));
    EXPECT_TRUE (bar.goBack() && bar.goBack()) << "from a group, too";
    EXPECT_EQ (bar.getToggledText(), "position");
    EXPECT_TRUE (bar.goBack());
    EXPECT_FALSE (offersGroups());
}

TEST_F (GroupList, ARightClickOnAGroupsTabOffersToRenameIt)
{
    CMyStockTabBarComponent bar (nullptr);
    test::show (bar, 700, 24);
    auto& tab = *bar.findButton (L"观察");
    test::click (tab, tab.getLocalBounds().getCentre().toFloat(), juce::ModifierKeys::rightButtonModifier);
    juce::Component* menu = nullptr;
    ASSERT_TRUE (test::waitFor ([&] { return (menu = juce::Component::getCurrentlyModalComponent()) != nullptr; }));
    EXPECT_EQ (tab.getState(), juce::Button::buttonNormal);
    juce::PopupMenu::dismissAllActiveMenus();
}
