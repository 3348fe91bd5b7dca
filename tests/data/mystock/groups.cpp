#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "harness/MessageLoop.h"
#include "harness/SignIn.h"
#include "mdlink/market.h"
#include "mdlink/mdlink.h"
#include "mdlink/my_stocks.h"
#include "mdlink/services.h"

namespace services = mdlink::services;
using juce::String;
using Store = MyStockInterFaceBase;

static const String standard = String::fromUTF8 ("默认");

// A signed-in user, a service that answers as the test says, and every notice that the store gives.
class StockGroups : public testing::Test
{
protected:
    StockGroups()
    {
        mdlink::market::setOptions ({ .stocks = 200, .folder = "" });
        mdl_init ("", "");
        services::record (true);
        if (const auto calls = services::calls(); ! calls.empty())
            callsBefore = calls.back().number;
        signIn ("anna", "10001");
    }

    ~StockGroups() override
    {
        my_stock_interface_mgr::releaseInstance();
        CUserMgr::releaseInstance();
        mdl_fini();
    }

    static void signIn (const char* name, const char* id)
    {
        test::signIn (id, name);
    }

    void loadFrom (const std::string& list)
    {
        services::answerNext ("zxg::getAll", list);
        mgr().load();
        if (listener < 0)
            listener = mgr().addListener ([this] (int change, const String& name, const String& group, int tag)
            {
                heard += String (change) + "," + name + "," + group + "," + String (tag) + ";";
            });
        settle();
    }

    static void settle()
    {
        mdlink::market::settle();
        test::runLoop (20);
        mdlink::market::settle();
        test::runLoop (20);
    }

    static my_stock_interface_mgr& mgr()      { return *my_stock_interface_mgr::getInstance(); }

    static String groups()                    // "默认:SH600000,SZ000001 观察:"
    {
        juce::StringArray all;
        for (const auto& group : mgr().getGroups())
            all.add (group.name + ":" + mgr().getStockListString (group.name));
        return all.joinIntoString (" ");
    }

    std::string lastArguments (const std::string& operation) const      // of this test's calls; empty: none
    {
        std::string all;
        if (const auto calls = services::calls (operation); ! calls.empty() && calls.back().number > callsBefore)
            for (const auto& argument : calls.back().arguments)
                all += argument + "|";
        return all;
    }

    String heard;
    int listener = -1;
    std::uint64_t callsBefore = 0;
};

TEST_F (StockGroups, theServersListReplacesTheLocalOneWithTheDefaultGroupFirst)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"A","groupId":3,"codes":"SH600000,,SZ000001"},{"groupName":"","groupId":5},
                 {"groupName":"默认","groupId":1,"codes":"SH60"}]})");
    EXPECT_EQ (groups(), standard + ": A:SH600000,SZ000001");
    EXPECT_EQ (mgr().getGroup ("a").id, 3);
}

// The first page is built before the user's groups are there.
TEST_F (StockGroups, whoListensBeforeTheGroupsAreLoadedHearsOfThem)
{
    listener = mgr().addListener ([this] (int change, const String& name, const String&, int) { heard += String (change) + name; });
    ASSERT_GE (listener, 0);
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1}]})");
    EXPECT_TRUE (heard.contains ("2" + standard)) << heard;
    mgr().removeListener (listener);
    heard.clear();
    mgr().addStock ("test", String ("SH600000"), standard, 8);
    EXPECT_EQ (heard, "");
}

TEST_F (StockGroups, codesGoOnTopInTheirOrderAndMove)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600001,SH600002"}]})");
    EXPECT_EQ (mgr().addStocks ("test", CodeList { "SH600003", "sh600001", "SH600004" }, standard, 9), Store::done);
    EXPECT_EQ (mgr().getStockListString (standard), "SH600003,SH600004,SH600001,SH600002");

    struct { const char* code; int mode; const char* result; } moves[] = {
        { "SH600001", 0, "SH600001,SH600003,SH600004,SH600002" }, { "SH600003", 3, "SH600001,SH600004,SH600002,SH600003" },
        { "SH600004", 4, "SH600004,SH600001,SH600002,SH600003" }, { "SH600004", 5, "SH600001,SH600004,SH600002,SH600003" },
        { "SH600001", 4, "SH600001,SH600004,SH600002,SH600003" }, { "SH600009", 0, "SH600001,SH600004,SH600002,SH600003" } };
    for (const auto& move : moves)
    {
        mgr().moveStock (standard, move.code, move.mode);
        EXPECT_EQ (mgr().getStockListString (standard), move.result) << move.code << " " << move.mode;
    }
    EXPECT_EQ (mgr().getAdjacentStock (standard, "SH600001", -1), "SH600003");
    EXPECT_EQ (mgr().getAdjacentStock (standard, "SH600003", 1), "SH600001");

    EXPECT_EQ (mgr().addStocks ("test", CodeList (197, "SH600005"), standard, 9), Store::limitReached);
    EXPECT_EQ (mgr().addStock ("test", String ("SH600005"), "nowhere", 9), Store::noSuchGroup);
}

TEST_F (StockGroups, namesAreCheckedAndGroupsCounted)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1},{"groupName":"观察","groupId":2}]})");
    struct { const char* name; int result; } names[] = {
        { "", Store::nameEmpty }, { "观察", Store::groupExists }, { "短线 一", Store::nameHasBadCharacter },
        { "一二三四五六七八九十", Store::done }, { "一二三四五六七八九十一", Store::limitReached }, { "A股_2-#$@—￥", Store::done } };
    for (const auto& entry : names)
        EXPECT_EQ (mgr().checkGroupName (String::fromUTF8 (entry.name)), entry.result) << entry.name;

    int made = 0;
    for (MyStockGroup group { .name = "G0" }; mgr().createGroup (group, true, 1) == Store::done; group.name = "G" + String (made))
        ++made;
    EXPECT_EQ (made, Store::maxGroups - 2);
}

// The server names a new group's id in its answer. What happens to the group before that must not go to group 0.
TEST_F (StockGroups, stocksOfANewGroupReachItOnceItHasItsId)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1}]})");
    services::answerNext ("zxg::uploadGroup", R"({"code":0,"data":{"groupName":"新","id":7,"version":"1"}})");
    mdlink::market::hold (true);
    MyStockGroup group { .name = String::fromUTF8 ("新") };
    ASSERT_EQ (mgr().createGroup (group, true, 5), Store::done);
    ASSERT_EQ (mgr().addStock ("test", String ("SH600000"), group.name, 6), Store::done);
    EXPECT_EQ (lastArguments ("zxg::uploadStockList"), "");

    services::answerNext ("zxg::uploadStockList", R"({"code":0,"version":"2","message":""})");
    mdlink::market::hold (false);
    settle();
    settle();
    EXPECT_NE (lastArguments ("zxg::uploadStockList").find ("|7|SH600000|"), std::string::npos) << lastArguments ("zxg::uploadStockList");
    EXPECT_EQ (mgr().getGroup (group.name).fullVersion, "2");
    EXPECT_TRUE (heard.contains ("6,,,5;") && heard.contains ("6,,,6;")) << heard;
}

TEST_F (StockGroups, withoutAnIdInTheAnswerAGroupKeepsItsOwn)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1},{"groupName":"A","groupId":2}]})");
    services::answerNext ("zxg::uploadGroup", R"({"code":0,"data":{"groupName":"B"}})");
    ASSERT_EQ (mgr().renameGroup ("A", "B"), Store::done);
    settle();
    EXPECT_EQ (mgr().getGroup ("B").id, 2);

    services::answerNext ("zxg::uploadGroup", R"({"code":0,"data":{"groupName":"C"}})");
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1},{"groupName":"C","groupId":3}]})");
    MyStockGroup group { .name = "C" };
    ASSERT_EQ (mgr().createGroup (group, true, 5), Store::done);
    EXPECT_TRUE (test::waitFor ([] { return mgr().getGroup ("C").id == 3; })) << "a new one has it from the list";
}

TEST_F (StockGroups, onlyTheGroupThatThePushNamesIsDeleted)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1},{"groupName":"A","groupId":2},{"groupName":"B","groupId":3}]})");
    for (const auto* path : { "A/OptionalStock/", "user/OptionalStock/B/A/", "user/OptionalStock/默认/" })
        services::pushStocks ("10001", std::string (R"({"code":1102,"data":{"nodePath":")") + path + "\"}}");
    settle();
    EXPECT_EQ (groups(), standard + ": A:");
}

TEST_F (StockGroups, aRefusedChangeIsToldAndTakenBack)
{
    const std::string list = R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600000"}]})";
    loadFrom (list);
    services::answerNext ("zxg::uploadStockList", R"({"code":4,"message":"股票数量已达上限"})");
    services::answerNext ("zxg::getAll", list);
    mgr().addStock ("test", String ("SH600001"), standard, 8);
    settle();
    settle();
    EXPECT_TRUE (heard.contains (String::fromUTF8 ("7,股票数量已达上限,,8;"))) << heard;
    EXPECT_EQ (groups(), standard + ":SH600000");
}

// Until the server's list is there, the ids of the groups are not known, and the list replaces what was done meanwhile.
TEST_F (StockGroups, aChangeThatTheFirstListReplacesIsNotLostSilently)
{
    const std::string list = R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600000"}]})";
    loadFrom (list);
    struct { std::string answer; bool loadsAgain; } cases[] { { list, false }, { "", false }, { list, true } };
    for (const auto& [answer, loadsAgain] : cases)
    {
        heard.clear();
        services::answerNext ("zxg::getAll", answer);
        mdlink::market::hold (true);
        mgr().load();
        mgr().addStock ("test", String ("SH600001"), standard, 8);
        services::answerNext ("zxg::getAll", list);
        if (loadsAgain)
            mgr().load();                                // as each page with a list of the stocks does
        mdlink::market::hold (false);
        settle();
        settle();
        EXPECT_TRUE (heard.contains (",,8;") && ! heard.contains ("6,,,8;")) << heard;
    }
}

// Lists are asked for by several pages at once, and again after each push. What the user does meanwhile goes out by itself.
TEST_F (StockGroups, aListFromBeforeAChangeDoesNotTakeItBack)
{
    const std::string before = R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600000"}]})";
    services::answerNext ("zxg::getAll", before, mdlink::indicatorDone, 2);
    mdlink::market::hold (true);
    mgr().load();
    mgr().load();
    mdlink::market::release (mdlink::market::held().front().id);
    settle();
    ASSERT_EQ (groups(), standard + ":SH600000");

    services::answerNext ("zxg::uploadStockList", R"({"code":0,"version":"2","message":""})");
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600001,SH600000"}]})");
    mgr().addStock ("test", String ("SH600001"), standard, 8);
    mdlink::market::hold (false);
    settle();
    settle();
    EXPECT_EQ (groups(), standard + ":SH600001,SH600000");
}

TEST_F (StockGroups, whileTheServiceIsDownAChangeIsNotCalledDone)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1}]})");
    services::answerNext ("zxg::getAll", "", mdlink::indicatorDone, 100);
    mgr().load();
    settle();
    mgr().addStock ("test", String ("SH600000"), standard, 8);
    settle();
    EXPECT_TRUE (heard.contains (",,8;") && ! heard.contains ("6,,,8;")) << heard;
    EXPECT_EQ (lastArguments ("zxg::uploadStockList"), "");
    EXPECT_TRUE (mgr().isInGroup (standard, "SH600000"));
}

// Nobody has to load the groups: the service is asked again, also when what it pushes has broken off.
TEST_F (StockGroups, areFetchedAgainOnceTheServiceIsBack)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1}]})");
    services::answerNext ("zxg::getAll", "", mdlink::indicatorDone, 100);
    mgr().load();
    settle();
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600001"}]})");
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600001"; }));

    services::breakStocks ("10001");
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600002"}]})");
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600002"; }));
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600003"}]})");
    services::pushStocks ("10001", R"({"code":1101,"data":{"nodePath":"user/OptionalStock/"}})");
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600003"; }));
}

TEST_F (StockGroups, oneUsersGroupsNeverReachAnother)
{
    loadFrom (R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600000"}]})");
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":1,"codes":"SH600001"}]})");
    mdlink::market::hold (true);
    mgr().load();                                       // anna's list, still on its way when bert signs in
    signIn ("bert", "10002");
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"默认","groupId":2,"codes":"SZ000002"}]})");
    mgr().load();
    mdlink::market::hold (false);
    settle();
    EXPECT_EQ (groups(), standard + ":SZ000002");

    std::vector<v1::ObjInfo> kept;
    v1::QNdata_getMyStockInfoWithName ("anna", "默认", 200, kept);
    ASSERT_EQ (kept.size(), 1u);
    EXPECT_EQ (kept[0].code, "SH600000");
}

TEST_F (StockGroups, aVisitorIsAskedToSignIn)
{
    UserInfo visitor;
    visitor.loginType = CUserMgr::visitor;
    CUserMgr::getInstance()->setCurrentUser (visitor);
    EXPECT_EQ (mgr().addStock ("test", String ("SH600000"), standard, 1), Store::noStore);
    mgr().load();
    EXPECT_EQ (mgr().addStock ("test", String ("SH600000"), standard, 1), Store::signInFirst);
    EXPECT_FALSE (mgr().isMyStock ("SH600000"));
}
