#pragma once

// A signed-in user with stock groups, and the built-in service that keeps them.

#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/window/MarketAnswers.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
#include "harness/ServiceGroups.h"
#include "mdlink/services.h"
#include "widgets/dialogs/CQNCommonDialog.h"

struct Groups : Page
{
    explicit Groups (int style = 0) : Page (style)
    {
        answerMarketFacts();
        signIn ("anna", "10001");
    }
    ~Groups() override                              { my_stock_interface_mgr::releaseInstance(); }

    static void signIn (const char* name, const char* id, int loginType = CUserMgr::accountUser)
    {
        UserInfo user;
        user.name = name;
        user.id = id;
        user.loginType = loginType;
        CUserMgr::getInstance()->setCurrentUser (user);
    }

    static void load (const juce::String& list)     // "默认:SH600000,SZ000001 观察:", as another computer left it
    {
        const auto hasSentAll = [] { return groups().getGroups().empty() || test::textOf (test::serviceGroups()) == test::textOf (groups().getGroups()); };
        EXPECT_TRUE (test::waitFor (hasSentAll));
        test::setServiceGroups (list);
        groups().load();
        EXPECT_TRUE (test::waitFor ([&] { return test::textOf (groups().getGroups()) == list; })) << test::textOf (groups().getGroups());
    }

    static void settle()
    {
        for (int i = 0; i < 2; ++i)
        {
            mdlink::market::settle();
            test::runLoop (20);
        }
    }

    static my_stock_interface_mgr& groups()         { return *my_stock_interface_mgr::getInstance(); }

    static juce::String names()                     // "默认,观察"
    {
        juce::StringArray all;
        for (auto& group : groups().getGroups())
            all.add (group.name);
        return all.joinIntoString (",");
    }

    // The dialog that runs now; waits for it.
    static CQNCommonDialog* dialog()
    {
        CQNCommonDialog* found = nullptr;
        test::waitFor ([&] { return (found = dynamic_cast<CQNCommonDialog*> (juce::Component::getCurrentlyModalComponent())) != nullptr; });
        return found;
    }
};
