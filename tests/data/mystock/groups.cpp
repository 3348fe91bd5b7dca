#include <gtest/gtest.h>

#include "data/account/CUserMgr.h"
#include "data/mystock/my_stock_interface_mgr.h"
#include "data/mystock/MyStockOperTessin.h"
#include "data/quotes/GoodsInfo.h"
#include "harness/MessageLoop.h"
#include "harness/Saved.h"
#include "harness/ServiceGroups.h"
#include "harness/SignIn.h"
#include "mdlink/services.h"

namespace services = mdlink::services;
using juce::String;
using Store = MyStockInterFaceBase;

static const String standard = String::fromUTF8 ("默认");

// A signed-in user, the built-in service, and every notice that the store gives.
class StockGroups : public testing::Test
{
protected:
    StockGroups()
    {
        services::record (true);
        test::signIn ("10001", "anna");
    }

    ~StockGroups() override
    {
        my_stock_interface_mgr::releaseInstance();
        CUserMgr::releaseInstance();
        test::forgetSaved();
    }

    void load (const char* list)                        // what the service has
    {
        test::setServiceGroups (String::fromUTF8 (list));
        mgr().load();
        ASSERT_TRUE (test::waitFor ([list] { return groups() == String::fromUTF8 (list); })) << groups();
        mgr().removeListener (listener);
        listener = mgr().addListener ([this] (int change, const String& name, const String& group, int tag)
        {
            heard += String (change) + "," + name + "," + group + "," + String (tag) + ";";
        });
    }

    static my_stock_interface_mgr& mgr()      { return *my_stock_interface_mgr::getInstance(); }
    static String groups()                    { return test::textOf (mgr().getGroups()); }
    static bool isInStep()                    { return test::textOf (test::serviceGroups()) == groups(); }
    bool hears (const String& notice) const   { return test::waitFor ([&] { return heard.contains (notice); }); }

    const test::BuiltInMarket market;
    String heard;
    int listener = -1;
};

TEST_F (StockGroups, ofTheServiceAreReadAsItTellsThem)
{
    services::answerNext ("zxg::getAll", R"({"code":0,"data":[{"groupName":"A","groupId":3,"codes":"SH600000,,SZ000001"},
                          {"groupName":"","groupId":5},{"groupName":"默认","groupId":1,"codes":"SH60"}]})");
    mgr().load();
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ": A:SH600000,SZ000001"; })) << groups();
    EXPECT_EQ (mgr().getGroup ("a").id, 3);
}

// The first page is built before the user's groups are there.
TEST_F (StockGroups, whoListensBeforeTheGroupsAreLoadedHearsOfThem)
{
    listener = mgr().addListener ([this] (int change, const String& name, const String&, int) { heard += String (change) + name; });
    ASSERT_GE (listener, 0);
    mgr().load();
    EXPECT_TRUE (hears ("2" + standard)) << heard;
    mgr().removeListener (listener);
    heard.clear();
    mgr().addStock ("test", String ("SH600000"), standard, 8);
    EXPECT_EQ (heard, "");
}

TEST_F (StockGroups, codesGoOnTopInTheirOrderAndMove)
{
    load ("默认:SH600001,SH600002");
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
    load ("默认: 观察:");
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

// What the user does is at the service in the end, whatever happens to it and to the program meanwhile.
TEST_F (StockGroups, areKeptThroughWhateverHappens)
{
    static const auto killProgram = []
    {
        my_stock_interface_mgr::releaseInstance();                      // its answers reach nobody any more
        mdlink::market::hold (false);
    };
    static const auto breakService = []
    {
        services::answerNext ("zxg::uploadGroup", "");
        services::answerNext ("zxg::getAll", "");
    };
    static const auto useOtherComputer = []
    {
        test::setServiceGroups (String::fromUTF8 ("默认:SH600009,SH600000,SZ000001 观察:SH600001,SH600009"));
    };
    static const char* const usual = "默认:SZ000004,SH600000 科技:SH600001 新:SZ000002";
    static const char* const both = "默认:SZ000004,SH600009,SH600000 科技:SH600001,SH600009 新:SZ000002";
    struct { const char* name; std::function<void()> before, after; const char* result; } cases[]
    {
        { "nothing", [] {}, [] {}, usual },
        { "late answers", [] { mdlink::market::hold (true); }, [] { mdlink::market::hold (false); }, usual },
        { "a page that loads the groups again", [] { mdlink::market::hold (true); }, [] { mgr().load(); mdlink::market::hold (false); }, usual },
        { "a service that is away", breakService, [] {}, usual },
        { "killed before an answer", [] { mdlink::market::hold (true); }, killProgram, usual },
        { "killed without a service", breakService, killProgram, usual },
        { "another computer before", useOtherComputer, [] {}, both },
        { "another computer after a kill", [] { mdlink::market::hold (true); }, [] { killProgram(); useOtherComputer(); }, both },
    };
    for (const auto& [name, before, after, result] : cases)
    {
        SCOPED_TRACE (name);
        load ("默认:SH600000,SZ000001 观察:SH600001");
        before();
        MyStockGroup group { .name = String::fromUTF8 ("新") };
        ASSERT_EQ (mgr().createGroup (group, true, 1), Store::done);
        mgr().addStock ("test", String ("SZ000002"), group.name, 2);
        mgr().addStock ("test", String ("SZ000004"), standard, 3);
        mgr().removeStock ("SZ000001", standard, 4);
        mgr().renameGroup (String::fromUTF8 ("观察"), String::fromUTF8 ("科技"));
        EXPECT_EQ (groups(), String::fromUTF8 (usual));
        after();
        mgr().load();
        EXPECT_TRUE (test::waitFor ([&, &result = result] { return groups() == String::fromUTF8 (result) && isInStep(); }, 10'000))
            << groups() << "\n" << test::textOf (test::serviceGroups());
        mgr().deleteGroup (group.name);
        EXPECT_TRUE (test::waitFor (isInStep));
    }
}

TEST_F (StockGroups, aRefusedChangeIsToldByNameAndTakenBack)
{
    load ("默认:SH600000");
    services::answerNext ("zxg::uploadStockList", R"({"code":4,"message":"股票数量已达上限"})");
    mgr().addStock ("test", String ("SH600001"), standard, 8);
    EXPECT_TRUE (hears (",,8;")) << heard;
    for (const auto& part : { standard, String (goodsInfoOf ("SH600001").name), String::fromUTF8 ("股票数量已达上限") })
        EXPECT_TRUE (heard.contains (part)) << part << " " << heard;
    EXPECT_EQ (groups(), standard + ":SH600000");
}

TEST_F (StockGroups, aRefusalAfterWaitingLeavesTheStocksForTheNextStart)
{
    load ("默认:SH600000");
    services::answerNext ("zxg::uploadStockList", "");
    mgr().addStock ("test", String ("SH600001"), standard, 8);
    ASSERT_TRUE (hears (",,8;"));
    EXPECT_FALSE (heard.contains ("6,,,8;")) << "it is not called done";
    services::answerNext ("zxg::uploadStockList", R"({"code":4,"message":"股票数量已达上限"})");
    EXPECT_TRUE (hears (String::fromUTF8 ("股票数量已达上限"))) << heard;
    EXPECT_EQ (groups(), standard + ":SH600001,SH600000");
    EXPECT_FALSE (isInStep());

    my_stock_interface_mgr::releaseInstance();
    mgr().load();
    EXPECT_TRUE (test::waitFor ([] { return isInStep() && groups() == standard + ":SH600001,SH600000"; })) << groups();
}

TEST_F (StockGroups, aGroupDeletedElsewhereComesBackWithTheStocksThatWerePutIntoIt)
{
    load ("默认: A:SH600000 B:SH600000");
    test::setServiceGroups (standard + ":");
    mgr().addStock ("test", String ("SH600001"), "A", 8);
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ": A:SH600001" && isInStep(); })) << groups();
}

TEST_F (StockGroups, followTheOtherComputersOfTheUser)
{
    load ("默认: A:");
    test::setServiceGroups (standard + ":SH600001");
    services::pushStocks ("10001", R"({"code":1102,"data":{"nodePath":"user/OptionalStock/A/"}})");
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600001"; }));

    test::setServiceGroups (standard + ":SH600002");
    services::breakStocks ("10001");                    // nobody has to load them, also when what is pushed has broken off
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600002"; }));
    test::setServiceGroups (standard + ":SH600003");
    services::pushStocks ("10001", R"({"code":1101,"data":{"nodePath":"user/OptionalStock/"}})");
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SH600003"; }));
}

TEST_F (StockGroups, ofOneUserNeverReachAnother)
{
    load ("默认:SH600000 A:");
    test::setServiceGroups (standard + ":SZ000002", "10002");
    mdlink::market::hold (true);
    mgr().load();                                       // anna's list, still on its way when bert signs in
    mgr().addStock ("test", String ("SH600001"), standard, 8);
    test::signIn ("10002", "bert");
    mgr().load();
    EXPECT_EQ (groups(), standard + ":");
    mdlink::market::hold (false);
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ":SZ000002"; })) << groups();

    test::signIn ("10001", "anna");
    mgr().load();
    EXPECT_EQ (groups(), standard + ":SH600001,SH600000 A:") << "at once, and with what had waited";
    EXPECT_TRUE (test::waitFor (isInStep));
}

TEST_F (StockGroups, thatAnEarlierVersionKeptAreThereBeforeTheServiceAnswers)
{
    v1::QNdata_putMyStock ("anna", { { "__default", { { "SH600000", {} } } }, { "A", { { "SH600001", {} } } } });
    test::setServiceGroups ("A:SH600002 " + standard + ":");
    mdlink::market::hold (true);
    mgr().load();
    EXPECT_EQ (groups(), standard + ":SH600000 A:SH600001");
    mgr().addStock ("test", String ("SH600003"), "A", 8);
    mdlink::market::hold (false);
    EXPECT_TRUE (test::waitFor ([] { return groups() == standard + ": A:SH600003,SH600002"; })) << groups();
}

// The broker channel's service knows the first group alone.
TEST_F (StockGroups, ofTheBrokerChannelAreKeptLikewise)
{
    test::setServiceGroups (standard + ":SH600000,SZ000001");
    const auto serviceCodes = [] { return joined (findGroup (test::serviceGroups(), standard)->codes); };
    auto store = std::make_unique<MyStockOperTessin>();
    const auto shows = [&] (const char* list) { return test::waitFor ([&] { return test::textOf (store->getGroups()) == String::fromUTF8 (list); }); };
    store->load_mystock();
    ASSERT_TRUE (shows ("默认:SH600000,SZ000001"));

    mdlink::market::hold (true);
    MyStockGroup group { .name = "A" };
    store->createGroup (group, true, 1);
    store->addStocks ("test", { "SH600001" }, "A", 1);
    store->addStocks ("test", { "SH600002" }, standard, 1);
    store->removeStocks ({ "SZ000001" }, standard, 1);
    store = std::make_unique<MyStockOperTessin>();                      // as after a kill
    mdlink::market::hold (false);
    store->load_mystock();
    EXPECT_TRUE (shows ("默认:SH600002,SH600000 A:SH600001"));
    EXPECT_TRUE (test::waitFor ([&] { return serviceCodes() == "SH600002,SH600000"; })) << serviceCodes();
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
