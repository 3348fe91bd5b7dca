#include "harness/Account.h"

#include <atomic>

#include "data/account/SavedLogin.h"
#include "mdlink/market.h"
#include "mdlink/trade_server.h"
#include "qntd/qntd.h"
#include "sys/Log.h"

using namespace mdlink;
using namespace std::chrono_literals;

namespace {

const std::string refused = R"({"code":401,"msg":"账号或密码不正确","data":null})";

// With a broker of the test's own, which it can disturb.
struct AccountAtOwnBroker : Account
{
    AccountAtOwnBroker() : Account (-2)                         // else the session would change to the built-in one
    {
        qntd::setTimes ({ 15s, 10ms, 50ms, 60s });
        books.set ("80010001", "123456", 500000, {});
        trade.makeStationText = [] (bool) { return std::string ("PC;test"); };
        connect();
    }

    ~AccountAtOwnBroker() override  { trade.start ({}); }

    void connect()
    {
        const int port = server.start ("127.0.0.1", 0);
        trade.start ([this] (bool ok) { connected = ok; });
        connected = false;
        trade.connectServer ("127.0.0.1", port);
        EXPECT_TRUE (test::waitFor ([this] { return connected; }));
    }

    services::TradeBooks books { {}, "" };
    services::TradeServer server { {}, books, "" };
    bool connected = false;
    const UserInfo record = user ("80010001", "123456");
};

}

// Who is signed in afterwards, and what the listener heard.
TEST_F (Account, AtTheBroker)
{
    struct Story
    {
        const char* what;
        const char* name;
        const char* password;
        const char* answer;             // of the service, after the broker's; null: its own
        getter_indicator indicator;
        const char* message;            // empty: signed in
    };
    const Story stories[] {
        { "wrong password", "80010001", "111111", nullptr, indicatorDone, "账号或密码不正确" },
        { "service refuses", "80010001", "123456", refused.c_str(), indicatorDone, "账号或密码不正确" },
        { "unreadable", "80010001", "123456", "<html>", indicatorDone, "登录异常2" },
        { "no record", "80010001", "123456", R"({"code":0,"data":{}})", indicatorDone, "登录异常2" },
        { "no answer", "80010001", "123456", "", indicatorFailed, "登录异常2" },
        { "good", "80010001", "123456", nullptr, indicatorDone, "" },
    };
    connectBroker();
    login->startVisitorLogin();
    EXPECT_EQ (result(), std::pair (true, std::string()));
    EXPECT_EQ (users.getToken().size(), 32u);
    int changes = 0;
    users.addMonitor ([&] (const CUserMgr::eMonitorEventType& type, const juce::String&, const juce::String&) { changes += type == CUserMgr::userChanged; });

    for (const auto& story : stories)
    {
        SCOPED_TRACE (story.what);
        if (story.answer != nullptr)
            services::answerNext ("credit::login", story.answer, story.indicator);
        const auto record = user (story.name, story.password);
        login->loginTradeAccount (&record, true);
        const auto [ok, message] = result();
        EXPECT_EQ (ok, *story.message == 0);
        EXPECT_NE (message.find (story.message), message.npos) << message;
        EXPECT_EQ (users.getLoginType(), ok ? 1 : 3);
        EXPECT_EQ (users.savedUserCount(), ok ? 1 : 0);
        EXPECT_EQ (changes, ok ? 1 : 0);
    }
    EXPECT_EQ (users.getUserId(), "10001");
    EXPECT_EQ (users.getUserLevel(), 2);
    EXPECT_EQ (heard.connections.back(), true);

    // A newer token replaces the old one; a refusal leaves it alone.
    const auto token = users.getToken();
    services::answerNext ("credit::refreshToken", refused);
    int refreshed = 0;
    login->refreshToken ([&] { ++refreshed; });
    login->refreshToken ([&] { ++refreshed; });
    EXPECT_TRUE (test::waitFor ([&] { return refreshed > 0; }));
    test::runLoop (50);
    EXPECT_EQ (refreshed, 1);
    EXPECT_NE (users.getToken(), token);

    // Back to a visitor: nothing of the account stays in force, nor could the next one sign in with its password.
    EXPECT_EQ (users.getFirstSavedUser()->password, "123456");
    login->startVisitorLogin();
    EXPECT_EQ (users.getUserId(), "");
    EXPECT_EQ (changes, 2);
    EXPECT_EQ (users.getFirstSavedUser()->name, "80010001");
    EXPECT_EQ (users.getFirstSavedUser()->password, "");
}

// Signed in from a window that has closed since; the one that stays tells the user, once.
TEST_F (AccountAtOwnBroker, HearsThatItNoLongerLetsTheUserIn)
{
    login->loginTradeAccount (&record, true);
    ASSERT_TRUE (result().first);

    login = makeLoginData();
    login->setListener (&heard);
    login->followSession();
    heard.results.clear();
    books.setPassword ("80010001", "654321");
    server.dropAll();
    ASSERT_TRUE (test::waitFor ([&] { return heard.results.size() >= 2; }));
    EXPECT_TRUE (heard.results[0].first);                               // a visitor
    EXPECT_EQ (heard.results[1].first, false);
    EXPECT_EQ (heard.results[1].second, "账号或密码不正确");
    EXPECT_EQ (users.getLoginType(), CUserMgr::visitor);
}

TEST_F (Account, AnswersForSomebodyWhoHasGoneSignNobodyIn)
{
    connectBroker();
    const auto good = user ("80010001", "123456"), other = user ("80010002", "654321");
    login->loginTradeAccount (&good, true);
    login.reset();
    test::runLoop (500);
    EXPECT_EQ (users.getLoginType(), CUserMgr::nobody);
    EXPECT_TRUE (heard.results.empty());

    // Asked twice in a row, only the last question counts.
    login = makeLoginData();
    login->setListener (&heard);
    login->loginTradeAccount (&good, true);
    login->loginTradeAccount (&other, true);
    EXPECT_TRUE (result().first);
    EXPECT_EQ (users.getUserName(), "80010002");
}

TEST_F (AccountAtOwnBroker, ItOrTheServiceGoesAwayOrIsSlow)
{
    constexpr std::uint32_t loginId = 0x03010100, logoutId = 0x03020100;
    const auto loginCame = [&] (int count) { return test::waitFor ([&] { return server.waitFor (loginId, count, 1); }); };

    // The broker goes in the middle of it, and does not come back.
    server.fault ({ .kind = services::Fault::silence, .id = loginId });
    login->loginTradeAccount (&record, true);
    ASSERT_TRUE (loginCame (1));
    server.stop();
    EXPECT_EQ (result(), std::pair (false, std::string ("登录接口异常")));

    // The user gives up a slow one and signs in again: the end of the first is not the end of the second.
    connect();
    server.fault ({ .kind = services::Fault::late, .id = loginId, .value = 300 });
    login->loginTradeAccount (&record, true);
    ASSERT_TRUE (loginCame (2));
    login = makeLoginData();
    login->setListener (&heard);
    login->loginTradeAccount (&record, true);
    EXPECT_TRUE (result().first);
    std::atomic<bool> answered = false;
    qntd::queryFund (trade.getOperatorInfo(), [&] (auto, auto) { answered = true; });
    ASSERT_TRUE (test::waitFor ([&] { return answered.load(); }));
    for (const auto& request : server.seen())
        EXPECT_NE (request.id, logoutId);
    EXPECT_EQ (trade.getOperatorInfo().operatorCode, "80010001");

    // The broker accepts, the service never answers: nobody is signed in, at the broker neither.
    login->startVisitorLogin();
    EXPECT_TRUE (result().first);
    market::hold (true);
    login->setLongestWait (50);
    login->loginTradeAccount (&record, true);
    EXPECT_EQ (result(), std::pair (false, std::string ("登录接口未响应")));
    market::hold (false);
    EXPECT_TRUE (test::waitFor ([&] { return trade.getOperatorInfo().operatorCode.empty(); }));
    EXPECT_TRUE (heard.results.empty());
    EXPECT_TRUE (users.isVisitor());
}

TEST_F (Account, AtTheAccountService)
{
    struct Story
    {
        const char* what;
        int kind;
        const char* answer;
        getter_indicator indicator;
        int times;                      // prepared answers
        const char* message;
        std::size_t requests;
    };
    const Story stories[] {
        { "refused", AccountRequest::passwordLogin, R"({"code":10401,"msg":"账号或密码不正确"})", indicatorDone, 1, "账号或密码不正确", 1 },
        { "without data", AccountRequest::passwordLogin, R"({"code":10000,"msg":""})", indicatorDone, 1, "登录数据异常！", 1 },
        { "unreadable for good", AccountRequest::passwordLogin, "<html>", indicatorDone, 3, "数据解析失败", 3 },
        { "failed", AccountRequest::passwordLogin, "", indicatorFailed, 1, "网络请求异常，请稍后重试", 1 },
        { "WeChat", AccountRequest::wechatLogin, nullptr, indicatorDone, 0, "用户不存在", 1 },
        { "visitor", AccountRequest::visitorLogin, nullptr, indicatorDone, 0, "", 1 },
        { "unreadable twice", AccountRequest::passwordLogin, "<html>", indicatorDone, 2, "", 3 },
        { "text message", AccountRequest::codeLogin, nullptr, indicatorDone, 0, "", 1 },
    };
    for (const auto& story : stories)
    {
        SCOPED_TRACE (story.what);
        const auto before = services::calls ("QNdata_post").size();
        if (story.answer != nullptr)
            services::answerNext ("QNdata_post", story.answer, story.indicator, story.times);
        auto record = user (story.kind == AccountRequest::codeLogin ? "13800000001" : "80010001", "123456");
        record.code = "888888";
        record.wx_unionid = "wx";
        const auto type = users.getLoginType();
        login->login (story.kind, record);
        const auto [ok, message] = result();
        EXPECT_EQ (ok, *story.message == 0);
        EXPECT_EQ (message, story.message);
        EXPECT_EQ (services::calls ("QNdata_post").size() - before, story.requests);
        EXPECT_EQ (users.getLoginType(), ! ok ? type : story.kind == AccountRequest::visitorLogin ? 3 : 1);
    }
    EXPECT_EQ (users.getUserId(), "10001");

    std::string saved;
    ASSERT_TRUE (readLoginData (saved));
    EXPECT_EQ (juce::JSON::parse (juce::String (saved))["80010001"]["psw"].toString(), "123456");
    auto other = user ("80010002", "654321");
    other.remember_psw = false;
    saveLoginData (other, "{}");
    ASSERT_TRUE (readLoginData (saved));
    EXPECT_TRUE (juce::JSON::parse (juce::String (saved))["80010002"].isObject());
    EXPECT_EQ (saved.find ("654321"), std::string::npos) << "he wants it forgotten";
}

TEST_F (Account, AServiceThatNeverAnswersIsGivenUp)
{
    mdl_fini();
    login->setLongestWait (50);
    login->login (AccountRequest::passwordLogin, user ("80010001", "123456"));
    EXPECT_FALSE (result().first);
    EXPECT_EQ (users.getLoginType(), CUserMgr::nobody);
}

TEST_F (Account, TriesTheOtherWayToTheMarketAndRemembersWhatWorked)
{
    struct Case { const char* setting; int successAt; std::vector<bool> tries; const char* left; };
    const Case cases[] { { "0", 9, { false, true, false }, "0" }, { "1", 9, { true, false }, "0" }, { "0", 2, { false, true }, "1" } };
    for (const auto& one : cases)
    {
        std::vector<bool> tries, results;
        AppConfig::getInstance()->setValue ("net_type_name", one.setting);
        MarketLinkWaiter::getInstance()->useWait ([&] (auto&, auto&, const MarketLinkWaiter::Done& done, std::int64_t seconds, bool type)
        {
            EXPECT_EQ (seconds, 20);
            tries.push_back (type);
            done (int (tries.size()) == one.successAt);
        });
        MarketLinkWaiter::getInstance()->connect ("token", "rkz_jgb", [&] (bool connected) { results.push_back (connected); });
        EXPECT_TRUE (test::waitFor ([&] { return ! results.empty(); }));
        EXPECT_EQ (tries, one.tries);
        EXPECT_EQ (results, std::vector<bool> { one.successAt < 9 });
        EXPECT_EQ (AppConfig::getInstance()->getValue ("net_type_name").toString(), one.left);
    }
}

// After a session with everything that writes, no secret can be read in any file.
TEST_F (Account, LeavesNoSecretBehind)
{
    openDailyLog ("log_name", "logs/daily.txt", 0);
    const std::string password = "Sehr7Geheim", phone = "13912345678";
    struct Done : CHttpInterface::Listener
    {
        void onReply (int, bool, const std::string& reply) override  { text = reply; }
        std::string text;
    } done;
    CHttpInterface client;
    client.setListener (&done);
    ASSERT_TRUE (client.sendAccountCodeRequest (user (phone.c_str(), password.c_str()), "888888"));
    ASSERT_TRUE (test::waitFor ([&] { return ! done.text.empty(); }));
    ASSERT_NE (done.text.find ("10000"), done.text.npos) << done.text;

    login->login (AccountRequest::passwordLogin, user (phone.c_str(), password.c_str()));
    ASSERT_TRUE (result().first);
    users.refreshUserData (0);
    users.saveCurrentUser();
    test::runLoop (100);
    const auto& current = *users.getCurrentUser();
    const std::string secrets[] { password, current.token, current.s_token };

    int files = 0;
    for (const auto& entry : sys::fs::recursive_directory_iterator (sys::fs::current_path()))
        if (entry.is_regular_file() && entry.hard_link_count() == 1)             // shipped files have a second name
        {
            ++files;
            const auto text = sys::readFile (entry.path()).value_or ("");
            for (const auto& secret : secrets)
                EXPECT_EQ (text.find (secret), text.npos) << entry.path();
            EXPECT_TRUE (entry.path().filename() != "set.xml" || text.find (" name=\"" + phone) == text.npos);
        }
    EXPECT_GE (files, 4);                               // log, key, saved login, users
    openDailyLog ("log_name", "logs/daily.txt", 6);
}
