/*
 * Checks the list of trades against a service whose answers can be scripted, delayed, dropped or
 * delivered out of order. A change is shown at once, then confirmed by the answer or undone, and
 * reported to listeners with its operation, result and message. The trade list also marks the
 * selection strategies whose trades run, so the two lists are checked together. Tests queue an
 * answer before they cause the request that uses it, and then let the service and the message loop
 * settle.
 */
#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/strategy/StrategyListMgr.h"
#include "data/strategy/StrategySseMgr.h"
#include "data/strategy/TradeStrategyListMgr.h"
#include "data/trade/CTradeData.h"
#include "harness/BuiltInMarket.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"

namespace services = mdlink::services;
using juce::String;

// A signed-in user with three selection strategies, and a service that answers as the test says.
struct TradeLists : testing::Test
{
    TradeLists()
    {
        services::record (true);
        signIn ("10001");
        services::answerNext ("strategy_mgr::getStrategyList", R"({"code":0,"data":[{"id":"s1","name":"一"},{"id":"s2","name":"二"},{"id":"s3","name":"三"}]})");
        plans().requestStrategyList();
        settle();
        // Each change is noted as operation, result and message, so "10,10,no;" is a stop that was
        // refused with the text "no". In the tests below 1 is a removal, 2 a renaming and 10 a
        // stop, and result 0 means success.
        listener = trades().onChanged.add ([this] (eType_Operator operation, unsigned result, const String& message)
        {
            told << int (operation) << "," << int (result) << "," << message << ";";
        });
    }

    ~TradeLists() override
    {
        // A test that breaks off early may leave answers held, so the hold is lifted before the
        // lists go.
        mdlink::market::hold (false);
        StrategyListMgr::releaseInstance();
        TradeStrategyListMgr::releaseInstance();
        StrategySseMgr::releaseInstance();
        CTradeData::deleteInstance();
        CUserMgr::releaseInstance();
        // These limits are static and some tests shorten them; without this the following tests
        // would run with the short ones.
        StrategyList::answerLimit = 15000;
        StrategyList::retryPause = 5000;
    }

    static void signIn (const char* id)                     { test::signIn (id, String ("user") + id); }

    static std::string listOf (const std::string& trades)   { return R"({"code":0,"data":[)" + trades + "]}"; }

    // All names follow from the number: trade (1, 1, 1000) has the id t1, the name T1 and the plan
    // s1, is running and was created at 1000.
    static std::string trade (int number, int running, int createTime)
    {
        const auto n = std::to_string (number);
        return R"({"id":"t)" + n + R"(","jymc":"T)" + n + R"(","zxfa":"s)" + n + R"(","yxzt":)" + std::to_string (running)
             + R"(,"createTime":)" + std::to_string (createTime) + "}";
    }

    void load (const std::string& list)
    {
        services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (list));
        trades().requestStrategyList();
        settle();
        // Loading tells the listeners too. Clearing this last leaves a test with only what its own
        // steps cause.
        told.clear();
    }

    static void settle()
    {
        // One round is not enough, because handling an answer can send another request: an
        // accepted removal, for example, asks for the list again.
        for (int i = 0; i < 3; ++i)
        {
            mdlink::market::settle();
            test::runLoop (10);
        }
    }

    static size_t count (const char* operation)             { return services::calls (operation).size(); }
    static TradeStrategyListMgr& trades()                   { return *TradeStrategyListMgr::getInstance(); }
    static StrategyListMgr& plans()                         { return *StrategyListMgr::getInstance(); }

    static String shown()                                   // "T1+ T3 T2": + runs
    {
        juce::StringArray all;
        for (auto& trade : trades().getStrategies())
            all.add (trade.jymc + (trade.isRunning() ? "+" : ""));
        return all.joinIntoString (" ");
    }

    const test::BuiltInMarket market;
    String told;
    int listener;
};

TEST_F (TradeLists, ShowRunningTradesFirstThenTheNewest)
{
    // Running trades come first whatever their age, the rest by falling creation time: T1 runs,
    // then 3000 before 2000.
    load (trade (2, 0, 2000) + "," + trade (1, 1, 1000) + "," + trade (3, 0, 3000));
    EXPECT_EQ (shown(), "T1+ T3 T2");
    // The plan s1 learns from the trade list that t1 uses it. This link is also what stops the
    // plan from being removed below, without a call to the service.
    EXPECT_TRUE (plans().getStrategyById ("s1").running);
    EXPECT_EQ (plans().getStrategyById ("s1").tradeId, "t1");
    EXPECT_FALSE (plans().getStrategyById ("s2").running);

    plans().removeStrategy ("s1", true);                    // its trade runs
    EXPECT_EQ (plans().getStrategies().size(), 3u);
    EXPECT_EQ (count ("strategy_mgr::delStrategy"), 0u);
}

TEST_F (TradeLists, ChangeNothingThatCannotBeSent)
{
    load (trade (1, 1, 1000) + "," + trade (2, 0, 2000));
    // The change of user comes without a new list, so t1 and t2 belong to somebody else. Sending
    // the changes under the new name would be wrong; both fail locally, the list stays as it was
    // and the user is told.
    signIn ("10002");                                       // the list is still the former user's
    trades().stopStrategy ("t1");
    trades().removeStrategy ("t2");
    EXPECT_EQ (shown(), "T1+ T2");
    EXPECT_FALSE (trades().getStrategyById ("t1").isWaiting);
    EXPECT_EQ (count ("tradeStrategy_mgr::oprStrategy") + count ("tradeStrategy_mgr::delStrategy"), 0u);
    EXPECT_TRUE (told.contains (String (L"交易停止失败")) && told.contains (String (L"交易删除失败"))) << told;
}

TEST_F (TradeLists, CheckNamesPlansAndLimits)
{
    load (trade (1, 1, 1000));
    // The codes tell the reasons apart: 6 for an empty name, 8 for one that is too long, 7 for a
    // character that is not allowed, and 2 for a name or a plan that is already taken. The last
    // case passes, and since the second argument is false nothing is sent, as the count at the end
    // confirms.
    const struct { String name; const char* plan; int result; } cases[] = {
        { "", "s2", 6 }, { String::repeatedString ("a", 21), "s2", 8 }, { "a!", "s2", 7 }, { "T1", "s2", 2 }, { "new", "s1", 2 }, { "a_#", "s2", 0 } };

    for (auto& c : cases)
    {
        TradeStrategyRecord record;
        record.jymc = c.name;
        record.zxfa = c.plan;
        EXPECT_EQ (trades().addStrategy (record, false), c.result) << c.name;
    }

    // This makes 100 trades of which the first five run. Both adding another and starting a sixth
    // are then refused with 5, before the service is asked.
    std::string all = trade (1, 1, 1);
    for (int i = 2; i <= 100; ++i)
        all.append (",").append (trade (i, i <= 5, i));
    load (all);
    TradeStrategyRecord record;
    record.jymc = "onemore";
    record.zxfa = "s101";
    EXPECT_EQ (trades().addStrategy (record, true), 5);
    EXPECT_EQ (trades().startStrategy ("t6"), 5);
    EXPECT_EQ (count ("tradeStrategy_mgr::addStrategy") + count ("tradeStrategy_mgr::oprStrategy"), 0u);
}

// What the service refuses is undone and told, each change by itself.
TEST_F (TradeLists, UndoWhatIsRefused)
{
    const auto three = trade (1, 1, 1000) + "," + trade (2, 0, 2000) + "," + trade (3, 0, 3000);
    const char* const no = R"({"code":3,"msg":"no"})";
    load (three);
    services::answerNext ("tradeStrategy_mgr::oprStrategy", no);
    trades().stopStrategy ("t1");
    // Shown before the answer is there: T1 no longer runs and falls to the end as the oldest. The
    // refusal has to restore the order and the mark on the plan as well as the state.
    EXPECT_EQ (shown(), "T3 T2 T1");
    EXPECT_FALSE (plans().getStrategyById ("s1").running);
    settle();
    EXPECT_EQ (shown(), "T1+ T3 T2");
    EXPECT_TRUE (plans().getStrategyById ("s1").running);
    EXPECT_EQ (told, "10,10,no;");

    load (three);
    services::answerNext ("tradeStrategy_mgr::modifyStrategy", no);
    EXPECT_EQ (trades().renameStrategy ("t2", "X", true), 0);
    EXPECT_EQ (shown(), "T1+ T3 X");
    settle();
    EXPECT_EQ (shown(), "T1+ T3 T2");
    EXPECT_EQ (told, "2,10,no;");

    load (three);
    services::answerNext ("tradeStrategy_mgr::delStrategy", no);
    trades().removeStrategy ("t2");
    // Two removals are under way together, the first refused and the second accepted. Undoing the
    // first must bring back t2 alone; restoring a copy of the whole list would bring back t3 too.
    services::answerNext ("tradeStrategy_mgr::delStrategy", R"({"code":0})");
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 1, 1000) + "," + trade (2, 0, 2000)));
    trades().removeStrategy ("t3");
    EXPECT_EQ (shown(), "T1+");
    settle();
    EXPECT_EQ (shown(), "T1+ T2");
    EXPECT_TRUE (told.contains ("1,10,no;") && told.contains ("1,0,;")) << told;

    load (three);
    services::answerNext ("tradeStrategy_mgr::delStrategy", no);
    // Ids that are empty or not in the list are left out, and the others go to the service in one
    // call. A refusal therefore applies to both.
    trades().removeStrategies ({ "t2", "t3", "unknown", "" });
    EXPECT_EQ (services::calls ("tradeStrategy_mgr::delStrategy").back().arguments[3], "t2,t3");
    settle();
    EXPECT_EQ (trades().getStrategies().size(), 3u);

    services::answerNext ("tradeStrategy_mgr::addStrategy", no);
    TradeStrategyRecord record;
    record.jymc = "new";
    record.zxfa = "s9";
    // A new trade is shown in front, ahead of the running T1, until the service has decided. After
    // the refusal its name is free again.
    record.isNew = true;
    EXPECT_EQ (trades().addStrategy (record, true), 0);
    EXPECT_EQ (trades().getStrategies().front().jymc, "new");
    settle();
    EXPECT_FALSE (trades().nameExists ("new"));
}

// Nobody knows whether the trade still runs: it counts as running, and the service is asked.
TEST_F (TradeLists, TakeSilenceForNoAnswer)
{
    load (trade (1, 1, 1000));
    // The answer is held for longer than this limit, so the stop counts as unanswered.
    StrategyList::answerLimit = 50;
    mdlink::market::hold (true);
    trades().stopStrategy ("t1");
    EXPECT_TRUE (trades().getStrategyById ("t1").isWaiting);
    ASSERT_TRUE (test::waitFor ([&] { return told.isNotEmpty(); }));
    EXPECT_TRUE (told.startsWith ("10,10,")) << told;
    // "10,10," and the closing semicolon take seven characters, so this demands a message of some
    // length and not just the codes.
    EXPECT_GT (told.length(), 10);
    EXPECT_EQ (shown(), "T1+");

    // The same answer is queued three times because the list may be asked for more than once: by
    // this call and by the list itself after the silence.
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 0, 1000)), mdlink::indicatorDone, 3);
    trades().requestStrategyList();
    mdlink::market::hold (false);
    ASSERT_TRUE (test::waitFor ([&] { return shown() == "T1"; })) << "it had been stopped after all";
}

TEST_F (TradeLists, NameTheTradesThatStopAllDidNotStop)
{
    const auto two = trade (1, 1, 1000) + "," + trade (2, 1, 2000);
    load (two);
    services::answerNext ("tradeStrategy_mgr::stopAllStrategy", R"({"code":3,"msg":"no"})");
    trades().stopAllStrategies();
    settle();
    // The message names the trades still running after the service's own text, in the order of the
    // list, newest first.
    EXPECT_EQ (told, String (L"10,10,no\n仍在运行：T2、T1;"));
    EXPECT_EQ (trades().countRunning(), 2);

    load (two);
    services::answerNext ("tradeStrategy_mgr::stopAllStrategy", R"({"code":0})");
    // The service accepts the stop, yet its next list still has t1 running. That can be seen only
    // once this list has come, so the user hears of the success first and of T1 afterwards.
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 1, 1000) + "," + trade (2, 0, 2000)));
    trades().stopAllStrategies();
    settle();
    EXPECT_TRUE (told.startsWith ("10,0,;")) << told;
    EXPECT_TRUE (told.endsWith (String (L"仍在运行：T1;"))) << told;
}

// An answer may be older than what the user has done since, or about somebody else.
TEST_F (TradeLists, DropStaleLists)
{
    load (trade (1, 0, 1000) + "," + trade (2, 0, 2000));
    mdlink::market::hold (true);
    // This list was asked for before the removal and still contains t1. It arrives afterwards and
    // must be dropped, or the removed trade would appear again for a moment.
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 0, 1000) + "," + trade (2, 0, 2000)));
    trades().requestStrategyList();
    services::answerNext ("tradeStrategy_mgr::delStrategy", R"({"code":0})");
    trades().removeStrategy ("t1");
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (2, 0, 2000)));
    String seen;
    // Looks at the list at each change, since the final state alone would not reveal a trade that
    // came back briefly.
    const int watching = trades().onChanged.add ([&] (auto&&...) { seen << shown() << ";"; });
    mdlink::market::hold (false);
    settle();
    EXPECT_EQ (shown(), "T2");
    EXPECT_FALSE (seen.contains ("T1")) << seen;
    // The callback refers to a local string that ends before the list is released, so it has to be
    // taken off here.
    trades().onChanged.remove (watching);

    mdlink::market::hold (true);
    // The answer for the first user is still held when the second signs in. The request under the
    // new name empties the list at once, and the late answer must not fill it.
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 1, 1000)));
    trades().requestStrategyList();
    signIn ("10002");
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (""));
    trades().requestStrategyList();
    EXPECT_EQ (shown(), "") << "at once";
    EXPECT_FALSE (trades().isLoaded());
    mdlink::market::hold (false);
    settle();
    EXPECT_EQ (shown(), "");
    EXPECT_TRUE (trades().isLoaded());
}

// A list that was drawn up before a change may come after it, and before the service says yes to it.
TEST_F (TradeLists, ShowWhatTheServiceHasAgreedTo)
{
    load (trade (1, 1, 1000));
    mdlink::market::hold (true);
    services::answerNext ("tradeStrategy_mgr::oprStrategy", R"({"code":0})");
    trades().stopStrategy ("t1");
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 1, 1000)));
    trades().requestStrategyList();
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 0, 1000)));
    const auto held = mdlink::market::held();
    ASSERT_EQ (held.size(), 2u);
    // The list overtakes the answer to the stop and still has T1 running. The change under way
    // takes precedence, and once it is confirmed the old state may not come back either.
    mdlink::market::release (held[1].id);
    settle();
    EXPECT_EQ (shown(), "T1");
    mdlink::market::hold (false);
    settle();
    EXPECT_EQ (shown(), "T1") << "told as stopped, shown as running";
    EXPECT_TRUE (told.contains ("10,0,;")) << told;
}

// Nor does one that nobody can read; the parser would follow a million brackets to the end of the stack.
TEST_F (TradeLists, KeepWhatTheyHaveForAnAnswerThatIsNone)
{
    const std::string deep (1'000'000, '['), listed = R"({"code":0,"data":[{"id")";
    // Among these are a text cut off in the middle and deep nesting at three places. One has a
    // double quote inside a single-quoted key, which would mislead a bracket count that knows only
    // double quotes.
    for (auto& answer : { std::string(), std::string ("no json"), listed, std::string (R"({"code":500})"), deep, R"({'"':)" + deep, R"({"code":0,"data":)" + deep })
    {
        load (trade (1, 1, 1000));
        services::answerNext ("tradeStrategy_mgr::getStrategyList", answer);
        trades().requestStrategyList();
        settle();
        // The message shows the first 30 characters, because some of these answers are a million
        // long.
        EXPECT_EQ (shown(), "T1+") << answer.substr (0, 30);
    }
}

// Another computer changes many trades in one go, and the service forgets a question.
TEST_F (TradeLists, AskOnceForManyNotices)
{
    load (trade (1, 0, 1000));
    const auto before = count ("tradeStrategy_mgr::getStrategyList");
    // Short limits let a lost question be given up and repeated within the test.
    StrategyList::answerLimit = StrategyList::retryPause = 50;
    mdlink::market::hold (true);
    for (int i = 0; i < 1000; ++i)
        services::pushEvent ("10001", R"({"type":"change","dk":"00aa"})");
    // The notices are held like answers. They are let through while the questions for the list
    // stay open, so that all of them meet a list that is already being asked for.
    for (auto& delivery : mdlink::market::held())
        if (delivery.operation != "tradeStrategy_mgr::getStrategyList")
            mdlink::market::release (delivery.id);
    settle();
    EXPECT_LT (count ("tradeStrategy_mgr::getStrategyList") - before, 100u);        // a slow machine may have given up the first by now

    // The open questions are lost for good. Nothing else prompts a new one, so the list has to ask
    // again by itself when its time is up.
    for (auto& delivery : mdlink::market::held())
        mdlink::market::drop (delivery.id);
    services::answerNext ("tradeStrategy_mgr::getStrategyList", listOf (trade (1, 1, 1000)));
    mdlink::market::hold (false);
    EXPECT_TRUE (test::waitFor ([&] { return shown() == "T1+"; })) << "nobody asked again";
}

TEST_F (TradeLists, FollowOtherComputersOnly)
{
    load (trade (1, 0, 1000));
    // The address is put in upper case to check that the user's own computer is recognised
    // whatever the spelling. Its own notices must not cause a reload, since it already knows its
    // changes.
    const auto mac = String (CUserMgr::getInstance()->getMacAddress()).toUpperCase().toStdString();
    // A reload needs the type "change", in upper or lower case, and the id of another computer. An
    // empty id, another type or unreadable text causes none.
    const struct { std::string notice; size_t loads; } cases[] = {
        { R"({"type":"Change","dk":"00aa"})", 1 }, { R"({"type":"change","dk":""})", 0 }, { R"({"type":"strategy","dk":"00aa"})", 0 },
        { R"({"type":"change","dk":")" + mac + R"("})", 0 }, { "no json", 0 } };

    for (auto& c : cases)
    {
        const auto before = count ("tradeStrategy_mgr::getStrategyList");
        services::pushEvent ("10001", c.notice);
        settle();
        EXPECT_EQ (count ("tradeStrategy_mgr::getStrategyList") - before, c.loads) << c.notice;
    }

    // Another user's notices from now on, and no longer the former one's.
    String heard;
    StrategySseMgr::getInstance()->addListener ([&] (const std::string& notice) { heard << notice << ";"; });
    signIn ("10002");
    // Signing in is followed by this call, which moves the subscription to the new user. The
    // notice for 10001 is then no longer heard, and the two for 10002 arrive in the order they
    // were sent.
    StrategySseMgr::getInstance()->followUser();
    services::pushEvent ("10001", "{}");
    services::pushEvent ("10002", R"({"a":1})", true);
    services::pushEvent ("10002", R"({"b":2})");
    settle();
    EXPECT_EQ (heard, R"({"a":1};{"b":2};)");
}
