/*
 * Checks the message centre, the options for its messages and the risk rules against a built-in
 * service. Each test can queue an answer that the service gives to the next request of that name;
 * later requests get the built-in answer again. Results come through callbacks, so the tests count
 * these and run the message loop until the expected count is reached. The fixture signs a user in
 * first and releases the shared managers at the end, so that no test sees the state of another.
 */
#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/message/MessageOptions.h"
#include "data/message/MesssageCenterData.h"
#include "data/message/MsgOptionMgr.h"
#include "data/message/RiskControlData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"
#include "settings/CustomMgr.h"

namespace {

struct MessageService : testing::Test
{
    MessageService()
    {
        test::signIn();
        center.onNoticesChanged = [this] { ++told; };
        center.onCleared = [this] { ++cleared; };
        center.onClearRefused = [this] (auto&) { ++refused; };
    }

    ~MessageService() override
    {
        MsgOptionMgr::releaseInstance();
        CustomMgr::releaseInstance();
        CUserMgr::releaseInstance();
    }

    // Returns the kind names of the notices that one request leaves in the centre. A request is
    // reported twice, and the list is read only after the second report.
    std::vector<juce::String> ask (const char* kind, const juce::String& keyword = {})
    {
        const int before = told;
        center.requestNotices (kind, keyword);
        EXPECT_TRUE (test::waitFor ([&] { return told == before + 2; }));
        std::vector<juce::String> kinds;
        for (auto& notice : center.notices)
            kinds.push_back (notice.kindName);
        return kinds;
    }

    void offer (std::initializer_list<std::tuple<std::string, std::string, int>> known)
    {
        bool done = false;
        mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":0})");
        MsgOptionMgr::getInstance()->setOptions (known, [&] (bool) { done = true; });
        // In a helper, ASSERT leaves only the helper and not the test, and it needs a function
        // that returns nothing. ask() returns a list and therefore uses EXPECT.
        ASSERT_TRUE (test::waitFor ([&] { return done; }));
    }

    // Declared first, so the market exists before the centre and before the sign-in in the
    // constructor body, and is destroyed after the centre.
    const test::BuiltInMarket market;
    MesssageCenterData center;
    int told = 0, cleared = 0, refused = 0;
};

using Names = std::vector<juce::String>;

}

TEST_F (MessageService, ListsFiltersAndClearsNotices)
{
    // Kind 2 has a name, while 9 has none and is listed by its number. The next request finds the
    // three built-in notices again.
    mdlink::services::answerNext ("zp_xxzx::requestXxzxData", R"({"data":[{"noticeTime":"t","content":"a","kind":"2"},{"kind":"9"}]})");
    EXPECT_EQ (ask (""), (Names { L"成交消息", "9" }));
    EXPECT_EQ (ask ("").size(), 3u);
    EXPECT_EQ (ask ("3"), (Names { L"变更报告" }));
    EXPECT_EQ (ask ("", L"没有这样的内容"), Names());

    // A refused clearing must leave the list as it was. The second attempt meets the built-in
    // answer and empties it.
    mdlink::services::answerNext ("zp_xxzx::clearData", R"({"success":false,"msg":"x"})");
    center.clearNotices();
    EXPECT_TRUE (test::waitFor ([&] { return refused == 1; }));
    EXPECT_EQ (cleared, 0);
    EXPECT_EQ (ask ("").size(), 3u);
    center.clearNotices();
    EXPECT_TRUE (test::waitFor ([&] { return cleared == 1; }));
    EXPECT_EQ (ask (""), Names());
}

TEST_F (MessageService, OptionsHoldForNoticesAndComeBackWhenRefused)
{
    offer ({ { "1", "合规风控", 1 }, { "3", "变更报告", 1 } });
    EXPECT_EQ (getPopupSeconds ("3"), 5);
    auto options = getMessageOptions();
    ASSERT_EQ (options.size(), 2u);
    // Index 1 is kind 3, in the order offered. Its 8 seconds must not touch kind 1, which stays at
    // 5.
    options[1].stayTime = "8";
    setMessageOptions (options, {});
    EXPECT_EQ (getPopupSeconds ("3"), 8);
    EXPECT_EQ (getPopupSeconds ("1"), 5);
    options[1].popup = false;
    setMessageOptions (options, {});
    // Without the manager in memory, the next read has to come from what was stored.
    CustomMgr::releaseInstance();
    EXPECT_EQ (getPopupSeconds ("3"), 0) << "kept among the user's settings";

    // The refusal arrives after the option was changed, so the change has to be taken back and
    // kind 1 is still received.
    options[0].receive = false;
    mdlink::services::answerNext ("xxzx::setMsgOption", R"({"code":1})");
    bool isRefused = false;
    setMessageOptions (options, [&] { isRefused = true; });
    EXPECT_TRUE (test::waitFor ([&] { return isRefused; }));
    EXPECT_TRUE (isMessageReceived ("1"));
}

TEST_F (MessageService, RulesKeepWhatCouldBeRead)
{
    RiskControlData risk;
    int answers = 0;
    std::vector<juce::String> errors;
    risk.onRulesChanged = [&] { ++answers; };
    risk.onError = [&] (bool, const juce::String& message) { errors.push_back (message); };
    // One RiskControlData serves all cases, so 0 groups also shows that the rules of the case
    // before are gone. The group without a riskRuleList is left out, which makes 1 of 2.
    const struct { const char* text; size_t groups; } cases[] = {
        { R"({"success":true,"data":[{"ruleName":"a","riskRuleList":[{"exchName":"x","ruleDesc":"y"}]},{"ruleName":"b"}]})", 1 },
        { R"({"success":false,"msg":"m"})", 0 }, { "no answer", 0 } };
    for (const auto& one : cases)
    {
        mdlink::services::answerNext ("hgfk::queryRiskRule", one.text);
        risk.queryRiskRule();
        // The count is copied after queryRiskRule() has returned, so the answer must come later,
        // through the loop. onRulesChanged is expected after failures too.
        ASSERT_TRUE (test::waitFor ([&, before = answers] { return answers > before; }));
        EXPECT_EQ (risk.ruleGroups.size(), one.groups) << one.text;
    }
    EXPECT_EQ (errors, (std::vector<juce::String> { "m", {} }));
}
