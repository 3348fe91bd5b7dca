/*
 * Checks the parts behind signing in: choosing a site by measured delay, sending account requests
 * in turn, remembering users, tying late answers to the user who asked, and reading a STUN answer.
 * SiteData and CUserMgr are single instances, so a test that wants to see what was stored releases
 * the instance, gets it again and looks at what was read back. Answers come in while the message
 * loop runs, so tests wait or run the loop before they look. Many delays are handed straight to
 * onDelayMeasured, which keeps the choice free of real timing.
 */
#include "harness/Account.h"

#include <unistd.h>

#include <atomic>
#include <sstream>
#include <thread>

#include "data/Background.h"
#include "data/account/Stun.h"
#include "data/account/TerminalInfo.h"
#include "harness/Loopback.h"
#include "settings/AppConfig.h"
#include "settings/Constants.h"

using namespace mdlink;

namespace {

// Listens on a free port; or, closed again, a port where nobody does.
struct Port
{
    ~Port()       { close(); }
    // The exchange leaves -1 behind, so the destructor does nothing after an early close().
    void close()  { if (link >= 0) ::close (std::exchange (link, -1)); }

    // Must stay before number, whose initializer listens on this socket. The number outlives
    // close(), so a test can still name a port that no longer answers.
    int link = ::socket (AF_INET, SOCK_STREAM, 0);
    std::string number = std::to_string (test::listenOnLoopback (link));
};

// Builds the service's answer. The exchange yields an empty text first and a comma from then on,
// so two sites become two records with one comma between them. The port goes in without quotes, as
// a JSON number.
std::string siteList (std::initializer_list<std::pair<std::string, std::string>> sites)
{
    std::ostringstream text;
    const char* comma = "";
    for (const auto& [name, port] : sites)
        text << std::exchange (comma, ",") << R"({"website":")" << name << R"(","address":"127.0.0.1","port":)" << port << "}";
    return R"({"data":{"records":[)" + text.str() + "]}}";
}

}

TEST_F (Account, SitesAreMeasuredAndADeadOneIsNeverChosen)
{
    auto& data = *SiteData::getInstance();
    const int type = SiteData::quoteSites;
    Port alive, dying;
    // A reference, so marks() sees the list as it is at each call. Entry 0 is "one", entry 1 is
    // "two".
    auto& sites = data.getSites (type);
    const auto marks = [&] { return std::pair (sites[0].best, sites[1].best); };

    ASSERT_TRUE (data.parseSiteList (siteList ({ { "one", dying.number }, { "two", alive.number } }), type));
    data.probeSites (type);
    // Both delays must be in before values are handed in below, or a late probe could overwrite
    // them.
    ASSERT_TRUE (test::waitFor ([&] { return sites.size() == 2 && ! sites[0].delay.empty() && ! sites[1].delay.empty(); }));
    EXPECT_GT (std::stoi (sites[0].delay), 0) << "the nearest site too is one that answers";
    // As texts "100" would sort before "99"; as numbers 99 is smaller and "one" is best.
    data.onDelayMeasured (type, "127.0.0.1", alive.number, 100);
    data.onDelayMeasured (type, "127.0.0.1", dying.number, 99);
    EXPECT_EQ (marks(), std::pair (true, false));              // as numbers, not as texts
    data.applySelection();
    EXPECT_EQ (data.getCurrentSite (type).name, "one");

    dying.close();
    // A delay of -1 means no answer. The mark moves at once, the site in use does not.
    data.onDelayMeasured (type, "127.0.0.1", dying.number, -1);
    EXPECT_EQ (marks(), std::pair (false, true));
    EXPECT_EQ (data.getCurrentSite (type).name, "one");        // for the moment

    data.setAutoSelect (false);
    EXPECT_EQ (marks(), std::pair (true, false));              // back to the one in use
    // Only the first of these three choices counts: site 0 last measured -1, and index 7 is past
    // the end of a list of two.
    data.chooseSite (type, 1);
    data.chooseSite (type, 0);                                  // does not answer
    data.chooseSite (type, 7);
    EXPECT_EQ (marks(), std::pair (false, true));
    data.applySelection();
    EXPECT_EQ (AppConfig::getInstance()->getValue ("site_info")["current_site_quote"]["port"].toString().toStdString(), alive.number) << "at once";

    // Kept for the next run, and through a list that cannot be read.
    SiteData::releaseInstance();
    // Both data and sites belonged to the released instance, so the rest goes through this one,
    // which starts from what was stored.
    auto& again = *SiteData::getInstance();
    EXPECT_FALSE (again.isAutoSelect());
    EXPECT_EQ (again.getCurrentSite (type).port, alive.number);
    EXPECT_FALSE (again.parseSiteList ("<html>", type));
    EXPECT_FALSE (again.parseSiteList (R"({"data":{"records":5}})", type));
    EXPECT_EQ (again.getCurrentSite (type).port, alive.number);

    // The service no longer offers it: those who use it hear of the next one.
    std::vector<int> events;
    again.addListener ([&] (int event) { events.push_back (event); });
    // The stored site is not in this list, so its first entry takes over with a single event,
    // although automatic choice is off and the entry was never measured.
    EXPECT_TRUE (again.parseSiteList (siteList ({ { "three", "1" } }), type));
    EXPECT_EQ (events, std::vector<int> { SiteData::applied });
    EXPECT_EQ (again.getCurrentSite (type).name, "three");
}

TEST_F (Account, TheFirstListedSiteGivesWayWhenItIsDeadAndNobodyHasChosenIt)
{
    auto& data = *SiteData::getInstance();
    const int type = SiteData::quoteSites;
    Port alive, dead;
    dead.close();
    std::vector<int> events;
    data.addListener ([&] (int event) { events.push_back (event); });
    ASSERT_TRUE (data.parseSiteList (siteList ({ { "one", dead.number }, { "two", alive.number } }), type));
    EXPECT_EQ (data.getCurrentSite (type).name, "one");
    data.probeSites (type);
    EXPECT_TRUE (test::waitFor ([&] { return data.getCurrentSite (type).name == "two"; }));
    // Other events may come in between, so only the applied ones are counted.
    EXPECT_EQ (std::ranges::count (events, int (SiteData::applied)), 1);

    // It has answered once: orders may be under way there.
    data.onDelayMeasured (type, "127.0.0.1", dead.number, 5);
    data.onDelayMeasured (type, "127.0.0.1", alive.number, -1);
    EXPECT_EQ (data.getCurrentSite (type).name, "two");
}

// Kept from an earlier day, and gone since: whoever wants to sign in need not know.
TEST_F (Account, ADeadSiteIsLeftByItselfUnlessSomebodyIsConnected)
{
    auto& data = *SiteData::getInstance();
    const int type = SiteData::tradeSites;
    Port alive, dead;
    ASSERT_TRUE (data.parseSiteList (siteList ({ { "one", dead.number }, { "two", alive.number } }), type));
    data.onDelayMeasured (type, "127.0.0.1", dead.number, 5);
    data.onDelayMeasured (type, "127.0.0.1", alive.number, 50);
    data.applySelection();
    ASSERT_EQ (data.getCurrentSite (type).name, "one");
    dead.close();

    const auto fail = [&] { data.onDelayMeasured (type, "127.0.0.1", dead.number, -1); return data.getCurrentSite (type).name; };
    // While this says yes, even three failures in a row change nothing.
    data.isTradeLineUp = [] { return true; };
    fail();
    fail();
    EXPECT_EQ (fail(), "one");
    // An answer in between ends the run of failures. With the line down, the first failure after
    // it is forgiven and the second moves to "two".
    data.onDelayMeasured (type, "127.0.0.1", dead.number, 5);
    data.isTradeLineUp = nullptr;
    EXPECT_EQ (fail(), "one");                                  // may have been a moment
    int applied = 0;
    data.addListener ([&] (int event) { applied += event == SiteData::applied; });
    EXPECT_EQ (fail(), "two");
    EXPECT_EQ (applied, 1);
}

TEST_F (Account, RequestsGoOneByOneAndNoValueBreaksOut)
{
    // Letters, digits and - . _ ~ stay; anything else becomes % and two hex digits for each UTF-8
    // byte, so a space is %20, not +, and 中 takes three groups.
    EXPECT_EQ (formText ({ { "username", "demo-1_2.3~" }, { "password", "a&b=c d%中" } }), "username=demo-1_2.3~&password=a%26b%3Dc%20d%25%E4%B8%AD");
    EXPECT_EQ (accountSignature ("1700000000", "abc-123", "demo", "0123456789abcde"), "9742b83142b1c1e383a5a59757503e53");

    // Keeps the replies in order of arrival. Declared before client, so it is destroyed after it
    // even when a failed ASSERT leaves the test early.
    struct Replies : CHttpInterface::Listener
    {
        void onReply (int kind, bool ok, const std::string& text) override  { list.push_back ({ kind, ok, text }); }
        std::vector<std::tuple<int, bool, std::string>> list;
    } replies;
    auto client = std::make_unique<CHttpInterface>();
    client->setListener (&replies);
    EXPECT_FALSE (client->requestLoginCode (""));
    EXPECT_FALSE (client->send (4711, "", false, true));
    // The first post is made to fail: that must be reported and still let the waiting request go
    // out.
    services::answerNext ("QNdata_post", "", indicatorFailed);
    EXPECT_TRUE (client->requestLoginCode ("13800000001"));
    EXPECT_TRUE (client->changePassword ("80010001", "neu123", "wrong"));
    EXPECT_EQ (services::calls ("QNdata_post").size(), 1u);    // the second waits for the first
    ASSERT_TRUE (test::waitFor ([&] { return replies.list.size() == 2; }));
    EXPECT_EQ (replies.list[0], std::tuple (10023, false, std::string ("网络请求异常，请稍后重试")));
    EXPECT_NE (std::get<2> (replies.list[1]).find ("10401"), std::string::npos);

    client->requestPhoneCode ("13800000001");
    // The client goes while its request is under way. Running the loop gives a late reply its
    // chance, and the count must stay at 2.
    client.reset();
    test::runLoop (100);
    EXPECT_EQ (replies.list.size(), 2u);
}

TEST_F (Account, RemembersTenUsersAndOnlyThoseWhoWantIt)
{
    // Eleven users for ten places: user0, added first, falls out.
    for (int i = 0; i < 11; ++i)
        users.addSavedUser (user (("user" + std::to_string (i)).c_str(), "secret"), true);
    EXPECT_EQ (users.savedUserCount(), 10);
    EXPECT_EQ (users.findSavedUser ("user0"), nullptr);
    // A copy, because adding a known name again updates its entry and puts it first.
    auto second = *users.findSavedUser ("user2");
    second.nickname = "二";
    second.setUnreadCounts (0, 3);
    users.addSavedUser (second, false);
    EXPECT_EQ (users.getFirstSavedUser()->name, "user2");
    users.findSavedUser ("user3")->remember_psw = false;
    users.removeSavedUser ("user4");

    CUserMgr::releaseInstance();
    auto& again = *CUserMgr::getInstance();
    // Ten, less user3, who no longer wants to be remembered, and user4, who was removed.
    EXPECT_EQ (again.savedUserCount(), 8);
    EXPECT_EQ (again.findSavedUser ("user3"), nullptr);
    EXPECT_EQ (again.getFirstSavedUser()->nickname, "二");
    EXPECT_TRUE (again.getFirstSavedUser()->hasUnread);
    EXPECT_EQ (again.getFirstSavedUser()->password, "");
    EXPECT_EQ (again.getCurrentUser(), nullptr);

    // Elements opened 200,000 deep and never closed: a reader that recurses without a limit would
    // run out of stack.
    std::string nested = "<property>";
    for (int i = 0; i < 200000; ++i)
        nested += "<a>";
    for (const auto& other : { std::string ("<property><version>20170101</version><user name=\"x\"/></property>"), nested })
    {
        // Writes still waiting must land first, or one could replace the content put there next.
        sys::finishWriting();
        sys::replaceFile ("set.xml", other);
        again.loadUsers();
        EXPECT_EQ (again.savedUserCount(), 0);
    }
}

TEST_F (Account, UserDataBelongToTheUserWhoAskedForThem)
{
    std::vector<int> events;
    users.addMonitor ([&] (const CUserMgr::eMonitorEventType& type, const juce::String&, const juce::String&) { events.push_back (type); });
    auto anna = user ("anna", "");
    anna.id = "1";
    anna.level = 2;
    anna.loginType = CUserMgr::accountUser;
    users.setCurrentUser (anna);
    services::answerNext ("QNdata_getTagWithUser2", R"({"code":0,"data":5})", indicatorDone, 2);
    users.refreshUserData (0);
    ASSERT_TRUE (test::waitFor ([&] { return ! users.getUserTags().empty() && events.size() == 2; }));
    // Event 1 comes with the change of user, 4 with the tags.
    EXPECT_EQ (events, (std::vector<int> { 1, 4 }));
    users.requestTagWithUser();                                 // the same number again
    users.requestRefineTag();
    auto ben = anna;
    ben.name = "ben";
    ben.id = "2";
    // No loop has run since anna's last two requests, so their answers arrive when ben is signed
    // in. They must neither fill his tags nor raise an event.
    users.setCurrentUser (ben);
    test::runLoop (100);
    EXPECT_TRUE (users.getUserTags().empty());
    EXPECT_EQ (events, (std::vector<int> { 1, 4, 1 }));
}

TEST (TerminalInfo, Texts)
{
    // Decimal digits in groups of four from the left; the last group may be shorter. The same
    // number, 0xdeadbeef, comes out below as two halves in hex.
    EXPECT_EQ (getVolumeSerialText (3735928559u), "3735_9285_59");
    EXPECT_EQ (getVolumeSerialText (12345678u), "1234_5678");
    EXPECT_EQ (getSystemVolumeInfo (0xdeadbeefu), "DEAD-BEEF");
    EXPECT_EQ (getSystemVolumeInfo (0), "");
    EXPECT_TRUE (isVirtualAdapter ("vmware adapter") && isVirtualAdapter ("Virtual eth0") && isVirtualAdapter ("card 00-0C-29"));
    EXPECT_FALSE (isVirtualAdapter ("enp3s0"));
    // The flag asks for IPv4 when true and IPv6 when false, so a good address of the other kind is
    // refused.
    EXPECT_TRUE (isValidIpAddress ("203.0.113.7", true) && isValidIpAddress ("2001:db8::1", false));
    EXPECT_FALSE (isValidIpAddress ("203.0.113", true) || isValidIpAddress ("203.0.113.7", false) || isValidIpAddress ("", true));
    const auto text = juce::String (getStationText (true));
    EXPECT_EQ (juce::StringArray::fromTokens (text, ";", "").size(), 12);
    EXPECT_TRUE (text.startsWith ("PC;NA;NA;") && text.endsWith (juce::String (";ZP;V") + PROGRAM_VERSION)) << text;
}

TEST (Stun, OnlyTheAnswerToTheRequestCounts)
{
    const std::string id = "abcdefghijkl", cookie = "\x21\x12\xa4\x42";
    // Lengths are given because these texts contain zero bytes, where a plain conversion would
    // stop. The header announces 0x14 = 20 bytes: 8 for an attribute to be passed over, padding
    // included, and 12 for the address.
    const std::string head ("\x01\x01\x00\x14", 4), other ("\x80\x22\x00\x03xyz\0", 8);
    // In masked, port and address are XORed with the cookie: 0xe930 ^ 0x2112 = 0xc822 = 51234, and
    // 0xea ^ 0x21 = 203. In plain they stand as they are.
    const std::string masked ("\x00\x20\x00\x08\x00\x01\xe9\x30\xea\x12\xd5\x45", 12), plain ("\x00\x01\x00\x08\x00\x01\xc8\x22\xcb\x00\x71\x07", 12);
    for (const auto& attribute : { masked, plain })
    {
        const auto mapped = readStunAnswer (head + cookie + id + other + attribute, id);
        ASSERT_TRUE (mapped.has_value());
        EXPECT_EQ (mapped->port, 51234);
        EXPECT_EQ (mapped->address, "203.0.113.7");
    }
    EXPECT_FALSE (readStunAnswer (head + cookie + "another one!" + other + masked, id));
    EXPECT_FALSE (readStunAnswer (head + "xxxx" + id + other + masked, id));
    // The whole answer has 40 bytes; cut to 36 it is shorter than its header says.
    EXPECT_FALSE (readStunAnswer ((head + cookie + id + other + masked).substr (0, 36), id));
    EXPECT_FALSE (readStunAnswer (head, id));
}

// A process of its own: the message loop ends in it.
TEST (BackgroundDeathTest, WhatComesAfterTheMessageLoopIsDropped)
{
    // Runs in the child process of EXPECT_EXIT. The work holds on until the message loop is shut
    // down, so its follow-up comes too late and must be dropped. Exit code 2 means that the
    // follow-up ran, 3 that the work did not count as busy.
    const auto endFirst = []
    {
        static std::atomic<bool> hasLoop { true };
        runInBackground ([]() -> std::function<void()>
        {
            while (hasLoop) std::this_thread::yield();
            return [] { std::_Exit (2); };
        });
        juce::shutdownJuce_GUI();
        const bool wasBusy = isBackgroundBusy();
        hasLoop = false;
        while (isBackgroundBusy()) std::this_thread::yield();
        std::_Exit (wasBusy ? 0 : 3);
    };
    EXPECT_EXIT (endFirst(), testing::ExitedWithCode (0), "");
}
