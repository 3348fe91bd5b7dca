#pragma once

// A signed-in user with stock groups, and the built-in service that keeps them.

#include "data/mystock/my_stock_interface_mgr.h"
#include "frame/window/MarketAnswers.h"
#include "harness/Find.h"
#include "harness/ListPage.h"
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

    // "默认:SH600000,SZ000001 观察:" as the service's list, groups numbered from 1.
    static void load (const juce::String& list)
    {
        juce::Array<juce::var> entries;
        for (auto& part : juce::StringArray::fromTokens (list, " ", {}))
        {
            auto* entry = new juce::DynamicObject();
            entry->setProperty ("groupName", part.upToFirstOccurrenceOf (":", false, false));
            entry->setProperty ("groupId", entries.size() + 1);
            entry->setProperty ("codes", part.fromFirstOccurrenceOf (":", false, false));
            entries.add (entry);
        }
        auto* answer = new juce::DynamicObject();
        answer->setProperty ("code", 0);
        answer->setProperty ("data", entries);
        mdlink::services::answerNext ("zxg::getAll", juce::JSON::toString (juce::var (answer)).toStdString());
        groups().load();
        settle();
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
