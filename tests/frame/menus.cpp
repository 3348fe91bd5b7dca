#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "frame/bars/menu/MainMenuComponent.h"
#include "frame/bars/menu/MainMenuModel.h"
#include "frame/bars/menu/SecondMenuComponent.h"
#include "harness/BuiltInMarket.h"
#include "harness/Theme.h"
#include "harness/Window.h"

namespace {

struct Menus : testing::Test
{
    ~Menus() override                           { MainMenuModel::releaseInstance(); CUserMgr::releaseInstance(); }

    static void signIn (int loginType)
    {
        UserInfo user;
        user.name = "anna";
        user.id = "10007";
        user.loginType = loginType;
        CUserMgr::getInstance()->setCurrentUser (user);
    }

    const test::Theme dark { 0 };
    const test::BuiltInMarket market;
    MainMenuModel& model = *MainMenuModel::getInstance();
};

struct SecondListener : SecondMenuComponent::Listener
{
    bool itemClicked (const juce::String& title) override
    {
        clicked.add (title);
        return true;
    }

    juce::StringArray clicked;
};

}

TEST_F (Menus, FindWhereAPageBelongs)
{
    EXPECT_EQ (model.findModuleOf (L"查看完整回测").title, juce::String (L"选股策略"));
    EXPECT_EQ (model.findSecondLevelOf (L"查看完整回测").title, juce::String (L"我的策略"));
    EXPECT_EQ (model.findModuleOfPage ("blocklist.json").title, juce::String (L"行情"));
    EXPECT_EQ (model.findSecondLevelOfPage ("increase_ranks.json").parameter, "HS_A");
    EXPECT_EQ (model.findModuleOfPage ("").title, "");
}

TEST_F (Menus, TheWindowsOwnButtonsLeaveTheKeysWhereTheyAre)
{
    juce::Component window;
    juce::TextEditor field;
    MainMenuComponent menu;
    window.addAndMakeVisible (menu);
    window.addAndMakeVisible (field);
    test::show (window, 1280, 200);
    window.setWantsKeyboardFocus (true);
    menu.setBounds (0, 0, 1280, 60);
    field.setBounds (0, 100, 200, 30);
    field.grabKeyboardFocus();
    ASSERT_TRUE (test::waitFor ([&] { return field.hasKeyboardFocus (false); }));
    for (const int fromRight : { 15, 50, 85 })
    {
        test::click (menu, { 1280.0f - float (fromRight), 14 });
        EXPECT_TRUE (field.hasKeyboardFocus (false)) << fromRight;
    }
}

TEST_F (Menus, VisitorsAreAskedToSignIn)
{
    const std::pair<const wchar_t*, bool> cases[] = { { L"行情", false }, { L"自选", false }, { L"选股策略", true }, { L"策略交易", true }, { L"创建策略", true } };

    for (int kind : { CUserMgr::visitor, CUserMgr::accountUser })
    {
        signIn (kind);

        for (auto& [title, account] : cases)
            EXPECT_EQ (model.needsAccount (title), account && kind == CUserMgr::visitor) << juce::String (title) << kind;
    }
}

TEST_F (Menus, TheSecondRowFollowsTheModule)
{
    signIn (CUserMgr::accountUser);
    SecondMenuComponent menu;
    SecondListener listener;
    menu.listener = &listener;
    menu.showMenu (L"策略交易", {}, true);
    EXPECT_FALSE (menu.isVisible());
    menu.showMenu (L"行情", {}, true);
    EXPECT_TRUE (menu.isVisible());
    EXPECT_EQ (listener.clicked, juce::StringArray (juce::String (L"自选")));

    test::show (menu, 600, 43);
    test::click (menu, { 15, 20 });                             // back
    test::click (menu, { 110, 20 });
    EXPECT_EQ (listener.clicked[1], juce::String (L"返回"));
    EXPECT_EQ (listener.clicked[2], juce::String (L"个股"));
    test::keepPicture (test::picture (menu), "second-menu");
}
