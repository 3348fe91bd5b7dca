/*
 * Checks when message options count as set, loaded or refused, and when a reminder is shown.
 * Options are visible as soon as they are set, and the answer of the service decides whether they
 * stay. Loading goes on in the background, so the tests look at the store right after a call and
 * again once the message loop has run. The managers are shared instances and are released at the
 * end of each test that uses them, for the next one to start afresh.
 */
#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/message/ChangeRemind.h"
#include "data/message/MsgOptionMgr.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/account.h"
#include "mdlink/services.h"

namespace services = mdlink::services;

TEST (MessageOptions, HoldOnlyWhatTheServiceAccepted)
{
    const test::BuiltInMarket market;
    auto* store = MsgOptionMgr::getInstance();
    const MsgOptionMgr::Options first { { "1", "成交", 1 } }, second { { "1", "成交", 0 } };
    MsgOptionMgr::Options now;
    // Only a finished request with code 0 counts as accepted. Another code, no code, unreadable
    // text and a failed request that carries code 0 are all refusals.
    const struct { const char* answer; mdlink::getter_indicator status; bool accepted; } cases[] = {
        { R"({"code":0})", mdlink::indicatorDone, true }, { R"({"code":1})", mdlink::indicatorDone, false }, { "{}", mdlink::indicatorDone, false },
        { "no json", mdlink::indicatorDone, false }, { R"({"code":0})", mdlink::indicatorFailed, false } };

    for (auto& c : cases)
    {
        // The first options are accepted in each case, so there is a known state to return to.
        // Only the second ones meet the answer of the case.
        for (auto* options : { &first, &second })
        {
            int answers = 0;
            bool accepted = false;
            const bool isSecond = options == &second;
            services::answerNext ("xxzx::setMsgOption", isSecond ? c.answer : R"({"code":0})", isSecond ? c.status : mdlink::indicatorDone);
            store->setOptions (*options, [&] (bool ok) { ++answers; accepted = ok; });
            store->getOptions (now);
            EXPECT_EQ (now, *options) << "shown at once";
            ASSERT_TRUE (test::waitFor ([&] { return answers == 1; }));
            EXPECT_EQ (accepted, ! isSecond || c.accepted) << c.answer;
        }

        // After a refusal the store is back at the first options, although it showed the second at
        // once.
        store->getOptions (now);
        EXPECT_EQ (now, c.accepted ? second : first) << c.answer;
    }

    MsgOptionMgr::releaseInstance();
    CUserMgr::releaseInstance();
}

// The service answers in place, and may be slow.
TEST (MessageOptions, ComeAfterTheSignInWithoutHoldingItUp)
{
    const test::BuiltInMarket market;
    auto* store = MsgOptionMgr::getInstance();
    // Reads the store afresh at each call, so that the state before and after the loop can be
    // compared.
    const auto known = [store] { MsgOptionMgr::Options now; store->getOptions (now); return now; };
    const auto signIn = [] (const char* name, const char* password, const char* id)
    {
        test::text ([&] (const auto& reply) { credit::login (name, password, name, "", "", "", reply); });
        test::signIn (id, name);
    };

    signIn ("80010001", "123456", "10001");
    store->load();
    EXPECT_TRUE (known().empty()) << "not waited for";
    ASSERT_TRUE (test::waitFor ([&] { return known().size() == 4; }));
    const auto theirs = known();
    // This second load is still under way when the options are changed below.
    store->load();
    EXPECT_EQ (known(), theirs) << "the same user's stay meanwhile";

    const MsgOptionMgr::Options changed { { "1", "成交", 0 } };
    services::answerNext ("xxzx::setMsgOption", R"({"code":0})");
    store->setOptions (changed, {});
    // Long enough for the answer of that load to arrive. If it were applied, it would put the
    // loaded options in the place of the change.
    test::runLoop (100);
    EXPECT_EQ (known(), changed) << "the answer of before says nothing of the change";

    signIn ("80010002", "654321", "10002");
    // Another user's load empties the store at once, whereas a repeated load for the same user
    // kept its contents.
    store->load();
    EXPECT_TRUE (known().empty()) << "nothing of another user";
    MsgOptionMgr::releaseInstance();
    CUserMgr::releaseInstance();
}

TEST (ChangeReminder, ComesOnlyWithSomethingToSay)
{
    const test::BuiltInMarket market;
    test::signIn ("10007", "anna");
    // Stands for the window that wants the reminder. The request must not keep it alive, or the
    // reset below would not end it.
    auto owner = std::make_shared<int>();
    int shown = 0;

    for (auto* answer : { "", "no json", "{}", R"({"data":null})", R"({"data":{"content":"c","companyName":"n","dateStr":"d"}})" })
    {
        services::answerNext ("zp_xxzx::requestChangeRemind", answer);
        requestChangeRemind (owner, [&] (const ChangeRemind& r) { ++shown; EXPECT_EQ (r.content + r.companyName + r.dateStr, "cnd"); });
        // A fixed time, because the answers with nothing to say give no sign to wait for.
        test::runLoop (60);
    }

    EXPECT_EQ (shown, 1);
    services::answerNext ("zp_xxzx::requestChangeRemind", R"({"data":{"content":"c"}})");
    requestChangeRemind (owner, [&] (const ChangeRemind&) { ++shown; });
    // The owner goes after the request but before the loop runs, so the answer finds nobody to
    // tell and the count stays at 1.
    owner.reset();
    test::runLoop (60);
    EXPECT_EQ (shown, 1) << "the window had gone";
    CUserMgr::releaseInstance();
}
