// The built-in services: what is accepted and refused, what is kept, what a test can do to them.

#include "Market.h"

#include <sys/socket.h>
#include <netinet/in.h>
#include <arpa/inet.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "harness/FullDisk.h"
#include "mdlink/account.h"
#include "mdlink/messages.h"
#include "mdlink/my_stocks.h"
#include "mdlink/services.h"
#include "mdlink/strategy.h"
#include "mdlink/usage.h"
#include "sys/Files.h"
#include "sys/OwnPages.h"

using namespace test;
using nlohmann::json;
namespace services = mdlink::services;

namespace {

struct Services : Market
{
    Services () : Market ("2024-01-05 10:30:00", 200, testing::TempDir() + "services-" + std::to_string (::getpid()))
    {
        services::Options o;
        o.tradePort = -1;
        mdl_fini();
        services::setOptions (o);
        restart();
    }
    ~Services ()
    {
        mdl_fini();
        services::setOptions ({});
        std::filesystem::remove_all (options.folder);
    }

    static json ask (const std::function<void (const mdlink::Reply&)>& operation)  { return json::parse (text (operation), nullptr, false); }
    static int post (const std::string& path, const std::string& form)
    {
        return ask ([&] (const auto& reply) { mdlink::QNdata_post ("accounts.invalid", 443, "/api/vmk/v1/" + path, form, reply); }).value ("code", 0);
    }
    static json login (const std::string& name, const std::string& password)
    {
        return ask ([&] (const auto& reply) { credit::login (name, password, name, "", "", "", reply); });
    }
};

TEST_F (Services, AccountRequests)
{
    struct Row { const char* path; const char* form; int code; };
    for (const auto& row : std::initializer_list<Row> {
             { "login", "username=80010001&password=123456", 10000 },           { "login", "username=13800000001&password=123456", 10000 },
             { "login", "username=80010001&password=654321", 10401 },           { "login", "username=80010001&password=", 10401 },
             { "visitor", "", 10000 },                                          { "code_login", "username=13800000002&code=888888", 10000 },
             { "code_login", "username=13800000002&code=1", 10410 },            { "code_login", "username=13800000009&code=888888", 10404 },
             { "wx_login", "wx_unionid=x", 10404 },                             { "phone_code", "phone=1380000000", 10400 },
             { "register", "username=13800000003&password=secret1&code=1", 10410 }, { "register", "username=13800000003&password=secret&code=888888", 10400 },
             { "register", "username=13800000003&password=secret1&code=888888", 10000 }, { "register", "username=13800000003&password=secret1&code=888888", 10409 },
             { "login", "username=13800000003&password=%73ecret1", 10000 },     { "edit_pass", "username=80010002&password=pass99&oldpassword=1", 10401 },
             { "edit_pass", "username=80010002&password=pass99&oldpassword=654321", 10000 }, { "reset_pass", "phone=13800000003&password=other2&code=888888", 10000 } })
        EXPECT_EQ (post (row.path, row.form), row.code) << row.path << " " << row.form;
    EXPECT_EQ (text ([] (const auto& reply) { mdlink::QNdata_get ("", 0, "/elsewhere?username=80010001", reply); }), "");

    restart();                                                                  // what the user changed is kept
    EXPECT_EQ (post ("login", "username=80010002&password=654321"), 10401);
    EXPECT_EQ (post ("login", "username=80010002&password=pass99"), 10000);
    EXPECT_EQ (post ("login", "username=13800000003&password=other2"), 10000);
    EXPECT_EQ (login ("80010002", "pass99")["code"], 0);                        // and holds for the trade account
}

TEST_F (Services, SignInWithTheBrokersPassword)
{
    const auto data = login ("80010001", "123456")["data"];
    EXPECT_EQ (data["uid"], "10001");
    const auto refresh = [&] (const std::string& user, const std::string& token)
    {
        return ask ([&] (const auto& reply) { credit::refreshToken (user, token, "", "", "", reply); })["code"].get<int>();
    };
    const std::string token = data["refreshToken"];
    EXPECT_EQ (refresh ("10001", token), 0);
    EXPECT_EQ (refresh ("10002", token), 401);
    EXPECT_EQ (refresh ("10001", "x"), 401);
    restart();
    EXPECT_EQ (refresh ("10001", token), 0);
    EXPECT_EQ (login ("80010001", "1234567")["code"], 401);
    EXPECT_EQ (login ("someone", "123456")["code"], 401);

    mdl_fini();                                                                 // no secret stands in a file
    for (const auto& file : std::filesystem::recursive_directory_iterator (options.folder))
        if (file.is_regular_file())
        {
            std::ifstream in (file.path());
            const std::string content { std::istreambuf_iterator<char> (in), {} };
            EXPECT_EQ (content.find (token), std::string::npos) << file.path();
            EXPECT_EQ (content.find ("123456\""), std::string::npos) << file.path();
            const bool readable = (file.status().permissions() & std::filesystem::perms (077)) != std::filesystem::perms::none;
            EXPECT_TRUE (! readable || file.path().parent_path() == options.folder) << file.path();
        }
}

TEST_F (Services, SitesAcceptConnections)
{
    const auto sites = ask ([] (const auto& reply) { zp_site::getSiteList (2, reply); })["data"]["records"];
    ASSERT_EQ (sites.size(), 2u);
    EXPECT_NE (sites[0]["address"], sites[1]["address"]);
    for (const auto& site : sites)
    {
        const int s = ::socket (AF_INET, SOCK_STREAM, 0);
        sockaddr_in address {};
        address.sin_family = AF_INET;
        address.sin_port = htons (site["port"].get<std::uint16_t>());
        inet_pton (AF_INET, site["address"].get<std::string>().c_str(), &address.sin_addr);
        EXPECT_EQ (::connect (s, reinterpret_cast<sockaddr*> (&address), sizeof address), 0) << site;
        ::close (s);
    }
    const auto [host, port, unused] = mdlink::readCfg ("servers", "tradeServer");
    EXPECT_EQ (host, "127.0.0.1");
    EXPECT_EQ (port, sites[0]["port"]);
    EXPECT_EQ (ask ([] (const auto& reply) { zp_site::getSiteList (2, reply, 2, 1); })["data"]["records"][0], sites[1]);
}

TEST_F (Services, StockGroups)
{
    const std::string user = "10001";
    const auto groups = [&] { return ask ([&] (const auto& reply) { zxg::getAll (user, "", reply); })["data"]; };
    const auto upload = [&] (zxg::operateType type, int id, const std::string& name)
    {
        return ask ([&] (const auto& reply) { zxg::uploadGroup (user, "", type, id, name, "", reply); });
    };
    const auto stocks = [&] (int id, const std::string& codes)
    {
        return ask ([&] (const auto& reply) { zxg::uploadStockList (user, "", id, codes, reply); });
    };
    ASSERT_EQ (groups().size(), 2u);
    EXPECT_EQ (groups()[0]["codes"], "SH600000,SZ000001,SZ300001,SH688001");

    const int id = upload (zxg::groupAdded, 0, "新建组")["data"]["id"];
    EXPECT_EQ (upload (zxg::groupAdded, 0, "新建组")["data"]["id"], id);            // asked twice, made once
    EXPECT_EQ (upload (zxg::groupChanged, id, "观察")["data"], "分组名称已存在");
    EXPECT_EQ (upload (zxg::groupChanged, id, "银行")["data"]["version"], "2");
    EXPECT_EQ (upload (zxg::groupChanged, 99, "x")["data"], "分组不存在");
    EXPECT_EQ (upload (zxg::groupDeleted, 1, "")["data"], "默认分组不能删除");
    EXPECT_EQ (stocks (id, "SH600000,SH600001")["version"], "2");
    EXPECT_EQ (stocks (99, ",")["message"], "分组不存在");
    std::string many;
    for (int i = 0; i < 201; ++i)
        many += std::to_string (600000 + i) + ",";
    EXPECT_EQ (stocks (id, many)["message"], "股票数量已达上限");
    ask ([&] (const auto& reply) { zxg::setGroupSort (user, "", { id, 1 }, reply); });

    restart();
    const auto kept = groups();
    ASSERT_EQ (kept.size(), 3u);
    EXPECT_TRUE (kept[0]["groupName"] == "银行" && kept[1]["groupName"] == "默认" && kept[0]["codes"] == "SH600000,SH600001");
    EXPECT_EQ (upload (zxg::groupDeleted, id, "")["code"], 0);
    EXPECT_EQ (upload (zxg::groupDeleted, id, "")["code"], 0);                     // gone already
    EXPECT_EQ (stocks (2, ",")["code"], 0);
    EXPECT_EQ (groups()[1]["codes"], "");
    for (int i = int (groups().size()); i < 20; ++i)
        EXPECT_EQ (upload (zxg::groupAdded, 0, std::string (std::size_t (i), 'g'))["code"], 0);
    EXPECT_EQ (upload (zxg::groupAdded, 0, "zu viel")["data"], "分组数量已达上限");

    ask ([&] (const auto& reply) { zxg::removeStock (user, "", { "SZ000001", "SH600999" }, 0, "tessIn", reply); });
    ask ([&] (const auto& reply) { zxg::addStock (user, "", { "SZ300001", "SH600002" }, 0, "tessIn", reply); });
    std::string list;
    const json items = ask ([&] (const auto& reply) { zxg::getStockList (user, "", 0, "tessIn", reply); })["data"]["items"];
    for (const auto& item : items)
        list += item["scode"].get<std::string>() + ":" + std::to_string (item["marketid"].get<int>()) + " ";
    EXPECT_EQ (list, "300001:2 600002:1 600000:1 688001:1 ");
    EXPECT_TRUE (ask ([&] (const auto& reply) { zxg::getAll ("", "", reply); })["data"].empty());
}

TEST_F (Services, LocalCopyOfTheGroups)
{
    v1::QNdata_putMyStock ("..\\a/b", { { "默认", { { "SH600000", "x" }, { "SH999999", "旧股" }, { "SZ000001", "" } } }, { "空", {} } });
    restart();
    std::vector<std::string> names;
    v1::QNdata_getMyStockGroups ("..\\a/b", names);
    EXPECT_EQ (names.size(), 2u);
    std::vector<v1::ObjInfo> list;
    v1::QNdata_getMyStockInfoWithName ("..\\a/b", "默认", 2, list);
    ASSERT_EQ (list.size(), 2u);
    EXPECT_TRUE (list[0].name == "岚川银行" && list[1].name == "旧股" && list[1].shortCode == "999999");
    v1::QNdata_getMyStockInfoWithName ("other", "默认", 2, list);
    EXPECT_TRUE (list.empty());
}

TEST_F (Services, MessagesAndAgreements)
{
    const auto notices = [] (const std::string& user, const std::string& kind, const std::string& keyword)
    {
        return ask ([&] (const auto& reply) { zp_xxzx::requestXxzxData (user, "", "", kind, keyword, reply); })["data"].size();
    };
    EXPECT_TRUE (notices ("10001", "", "") == 3 && notices ("10001", "2", "") == 1 && notices ("10001", "", "岚川") == 1 && notices ("10002", "", "") == 0);
    const auto list = ask ([] (const auto& reply) { zp_xxzx::requestXxzxData ("10001", "", "", "", "", reply); })["data"];
    EXPECT_EQ (list[0]["noticeTime"], "2024-01-05 09:30:00") << "when the purchase was filled";
    EXPECT_GT (list[1]["noticeTime"], list[2]["noticeTime"]);
    ask ([] (const auto& reply) { zp_xxzx::clearData ("10001", "", "", reply); });
    EXPECT_EQ (notices ("10001", "", ""), 0u);

    const auto remind = [] { return ask ([] (const auto& reply) { zp_xxzx::requestChangeRemind ("10001", "", "", reply); })["data"]; };
    EXPECT_FALSE (remind().is_null());
    EXPECT_TRUE (remind().is_null());

    EXPECT_TRUE (xxzx::getMsgOption ("").empty());
    login ("80010002", "654321");
    auto options = xxzx::getMsgOption ("");
    ASSERT_EQ (options.size(), 4u);
    std::get<2> (options[1]) = 0;
    EXPECT_EQ (ask ([&] (const auto& reply) { xxzx::setMsgOption ("", options, reply); })["code"], 0);
    EXPECT_EQ (xxzx::getMsgOption (""), options);

    const auto isSigned = []
    {
        const auto list = ask ([] (const auto& reply) { zp_agreement::getAgreement ("10001", "", "", reply); })["data"]["customerAgreementVOList"];
        return list[0]["selectStatus"].get<int>() + list[1]["selectStatus"].get<int>();
    };
    EXPECT_EQ (isSigned(), 1);
    EXPECT_EQ (ask ([] (const auto& reply) { zp_agreement::signAgreement ("10001", "", "", reply); })["code"], 10000);
    restart();
    EXPECT_EQ (isSigned(), 2);
}

// A report is reviewed after half a minute of the market's time, and comes back under its own name.
TEST_F (Services, Reports)
{
    const auto folder = options.folder + "/files";
    std::filesystem::create_directories (folder);
    std::ofstream (folder + "/我的报告.xls") << "content";
    const auto upload = [] (const std::string& file)
    {
        return ask ([&] (const auto& reply) { hgfk::uploadFileReport ({ "file", file }, { { "userId", "10001" } }, "", "", reply); });
    };
    const auto reviewed = [] { return ask ([] (const auto& reply) { hgfk::getUploadReportStatus ("10001", "", "", reply); })["data"].get<bool>(); };
    const auto download = [&]
    {
        const std::string address = ask ([] (const auto& reply) { hgfk::getDownloadAddress ("10001", "", "", reply); })["data"];
        auto result = mdlink::indicatorNone;
        mdlink::QNdata_download (address, folder + "/out", [&] (const std::string&, const std::string&, mdlink::getter_indicator i) { result = i; }, false);
        mdlink::QNdata_download (address + "/..", folder + "/out", [&] (const std::string&, const std::string&, mdlink::getter_indicator i) { EXPECT_EQ (i, mdlink::indicatorFailed); }, false);
        mdlink::market::settle();
        return result;
    };
    std::filesystem::create_directories (folder + "/out");
    EXPECT_EQ (download(), mdlink::indicatorDone);
    EXPECT_TRUE (std::filesystem::exists (folder + "/out/report.xls"));
    EXPECT_EQ (upload (folder + "/none.xls")["msg"], "文件不存在");
    EXPECT_TRUE (reviewed());
    EXPECT_EQ (upload (folder + "/我的报告.xls")["success"], true);
    EXPECT_FALSE (reviewed());

    std::atomic<bool> notified { false };
    zp_xxzx::subSSE ("10001", "m", [&] (const std::string& event) { notified = event.find ("riskNotice") != std::string::npos; });
    mdlink::market::setClock (at (time) + 31);
    EXPECT_TRUE (reviewed());
    for (int i = 0; i < 500 && ! notified; ++i)
        std::this_thread::sleep_for (std::chrono::milliseconds (10));
    EXPECT_TRUE (notified);
    EXPECT_EQ (download(), mdlink::indicatorDone);
    EXPECT_EQ (std::filesystem::file_size (folder + "/out/我的报告.xls"), 7u);
}

TEST_F (Services, StoredTextsAreReadableAgain)
{
    for (const std::string plain : { "", "80010001", "中文 and more than one block of text" })
    {
        const auto cipher = mdlink::sm4Encrypt (plain);
        EXPECT_NE (cipher, mdlink::sm4Encrypt (plain));
        EXPECT_EQ (mdlink::sm4Decrypt (cipher), plain);
        restart();
        EXPECT_EQ (mdlink::sm4Decrypt (cipher), plain);
    }
    // The last one ends within a block: with whole blocks one key in 256 finds a text there.
    for (const char* broken : { "", "x", "abcd", "not base64 at all", "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA==" })
        EXPECT_EQ (mdlink::sm4Decrypt (broken), "") << broken;
}

TEST_F (Services, DamagedStateIsSetAside)
{
    ask ([] (const auto& reply) { zxg::uploadGroup ("10001", "", zxg::groupAdded, 0, "新", "", reply); });
    mdl_fini();
    const auto file = options.folder + "/services/user/10001.json";
    ASSERT_TRUE (std::filesystem::exists (file));
    for (const auto& damaged : { std::string ("{\"groups\":["), "{\"groups\":" + std::string (200000, '[') + std::string (200000, ']') + "}" })
    {
        std::ofstream (file) << damaged;
        restart();
        EXPECT_EQ (ask ([] (const auto& reply) { zxg::getAll ("10001", "", reply); })["data"].size(), 2u);
        mdl_fini();
    }
    int files = 0;
    for (const auto& entry : std::filesystem::directory_iterator (options.folder + "/services/user"))
        files += entry.path().filename().string().starts_with ("10001.json");
    EXPECT_EQ (files, 3);
}

// Each change of a user with its words in the file where it must stand, and how he reads it again.
struct Change
{
    const char *what, *file, *words;
    std::function<void (const mdlink::Reply&)> ask;
    std::function<std::string()> read;
};

static std::vector<Change> changes ()
{
    using Reply = mdlink::Reply;
    const auto groups = [] { return text ([] (const Reply& reply) { zxg::getAll ("10001", "", reply); }); };
    const auto trades = [] { return text ([] (const Reply& reply) { tradeStrategy_mgr::getStrategyList ("10001", "", "", reply); }); };
    const auto options = []
    {
        std::string all;
        for (const auto& [id, name, on] : xxzx::getMsgOption (""))
            all += name;
        return all;
    };
    return {
        { "group", "user/10001", "新的组", [] (const Reply& r) { zxg::uploadGroup ("10001", "", zxg::groupAdded, 0, "新的组", "", r); }, groups },
        { "stocks", "user/10001", "SH600009", [] (const Reply& r) { zxg::uploadStockList ("10001", "", 1, "SH600009", r); }, groups },
        { "stopped trade", "user/10001", "\"yxzt\": 0", [] (const Reply& r) { tradeStrategy_mgr::stopAllStrategy ("10001", "", "", r); }, trades },
        { "cancelled orders", "account/80010001", "\"status\": \"6\"", [] (const Reply& r) { tradeStrategy_mgr::stopAllStrategy ("10001", "", "", r); }, trades },
        { "message options", "user/10001", "成交提醒", [] (const Reply& r) { xxzx::setMsgOption ("", { { "1", "成交提醒", 1 } }, r); }, options },
        { "new user", "users", "13900000001", [] (const Reply& r) { mdlink::QNdata_post ("", 0, "/api/vmk/v1/register", "username=13900000001&code=888888&password=abc123", r); },
          [] { return std::to_string (Services::post ("login", "username=13900000001&password=abc123")); } } };
}

// Whoever is told so may switch the machine off.
TEST_F (Services, WhatIsAnsweredIsOnTheDisk)
{
    const auto count = [this] (const Change& change)
    {
        const auto stored = sys::readFile (options.folder + "/services/" + change.file + ".json").value_or ("");
        int found = 0;
        for (auto at = stored.find (change.words); at != stored.npos; at = stored.find (change.words, at + 1))
            ++found;
        return found;
    };
    for (const auto& change : changes())
    {
        mdl_fini();
        std::filesystem::remove_all (options.folder + "/services");
        restart();
        login ("80010001", "123456");
        const int before = count (change);
        std::atomic<int> whenTold { 0 };
        change.ask ([&] (const std::string&, const std::string&, mdlink::getter_indicator) { whenTold = count (change); });
        mdlink::market::settle();
        EXPECT_GT (whenTold, before) << change.what;
    }
}

TEST_F (Services, WhatCannotBeKeptIsRefusedAndTakenBack)
{
    login ("80010001", "123456");
    for (const auto& change : changes())
    {
        const auto before = change.read();
        json answer;
        {
            const FullDisk disk;
            answer = ask (change.ask);
        }
        EXPECT_EQ (answer["msg"], "未能保存：磁盘已满") << change.what;
        EXPECT_EQ (change.read(), before) << change.what;
    }
    const auto groups = changes()[0];
    restart();
    EXPECT_EQ (groups.read().find (groups.words), std::string::npos);
    EXPECT_EQ (ask (groups.ask)["code"], 0) << "the next one finds room";
}

TEST_F (Services, AFullDiskKeepsNobodyFromSigningIn)
{
    login ("80010001", "123456");
    const FullDisk disk;
    EXPECT_EQ (login ("80010001", "123456")["code"], 0);
}

// The user's data would fit, the account's no more: the machine may be switched off after the answer.
TEST_F (Services, OfARefusedChangeNothingStandsInAnyFile)
{
    login ("80010001", "123456");
    const auto stopped = changes()[2];
    const auto file = options.folder + "/services/user/10001.json", account = options.folder + "/services/account/80010001.json";
    mdl_fini();
    auto large = json::parse (sys::readFile (account).value());
    for (int i = 0; i < 200; ++i)
        large["transfers"].push_back (large["transfers"][0]);
    sys::replaceFile (account, large.dump());
    restart();
    login ("80010001", "123456");
    const auto before = sys::readFile (file).value();
    ASSERT_LT (before.size() + 1000, std::filesystem::file_size (account));
    std::string after;
    {
        const FullDisk disk (before.size() + 1000);
        stopped.ask ([&] (const std::string& answer, const std::string&, mdlink::getter_indicator)
        {
            EXPECT_NE (answer.find ("未能保存"), answer.npos);
            after = sys::readFile (file).value_or ("");
        });
        mdlink::market::settle();
    }
    EXPECT_TRUE (after == before) << "the trade is stopped in the file";
}

TEST_F (Services, AFileThatCannotBeReadStaysAsItIs)
{
    mdl_fini();
    const auto file = options.folder + "/services/user/10001.json";
    std::filesystem::remove_all (file);
    std::filesystem::create_directories (file);         // in the way of everybody, an administrator too
    restart();
    const auto groups = changes()[0];
    EXPECT_EQ (ask (groups.ask)["msg"].get<std::string>().find ("服务数据无法读取"), 0u);
    mdl_fini();
    EXPECT_TRUE (std::filesystem::is_directory (file));
}

TEST_F (Services, ATradeWhoseOrdersCannotBeCancelledRunsOn)
{
    login ("80010001", "123456");
    mdl_fini();
    const auto account = options.folder + "/services/account/80010001.json";
    std::filesystem::remove_all (account);
    std::filesystem::create_directories (account);
    restart();
    const auto stopped = changes()[2];
    const auto before = stopped.read();
    EXPECT_NE (ask (stopped.ask)["code"], 0);
    EXPECT_EQ (stopped.read(), before);
}

// Once without the member and once with one of another kind: that file is put aside, all others stay, and everything is answered.
TEST_F (Services, AFileThatMissesAValueIsPutAside)
{
    login ("80010001", "123456");
    ask ([] (const auto& reply) { mdlink::QNdata_post ("", 0, "/api/vmk/v1/register", "username=13900000001&code=888888&password=abc123", reply); });
    v1::QNdata_putMyStock ("80010001", { { "默认", { { "SH600000", "x" } } } });
    mdl_fini();
    const std::filesystem::path folder = options.folder + "/services", whole = options.folder + "/whole";
    std::filesystem::copy (folder, whole, std::filesystem::copy_options::recursive);

    struct Row { const char *document, *member, *other; };
    for (const auto& [document, member, other] : std::initializer_list<Row> {
             { "users.json", "/nextId", "\"5\"" },                        { "users.json", "/users", "{}" },
             { "users.json", "/users/0/trades", "1" },                    { "users.json", "/users/1/id", "10002" },
             { "users.json", "/refreshTokens", "[]" },                    { "user/10001.json", "/groups", "{}" },
             { "user/10001.json", "/groups/0/codes", "\"SH600000\"" },    { "user/10001.json", "/groups/1/name", "7" },
             { "user/10001.json", "/notices/0/kind", "2" },               { "user/10001.json", "/options/0/2", "true" },
             { "user/10001.json", "/strategies", "[{}]" },                { "user/10001.json", "/strategies/0/tiaoJianTree", "{}" },
             { "user/10001.json", "/strategies/1/id", "null" },           { "user/10001.json", "/trades/0/runTime", "1.5" },
             { "cache/80010001.json", "/groups", "[]" },                  { "cache/80010001.json", "/groups/默认/0/1", "0" },
             { "account/80010001.json", "/cash", "\"much\"" },            { "account/80010001.json", "/positions/SH600000/held", "{}" },
             { "account/80010001.json", "/orders", "\"none\"" },          { "account/80010001.json", "/orders/0/code", "[1]" },
             { "account/80010001.past", "/pastOrders", "{\"a\":1}" },     { "account/80010001.past", "/pastMatches/3/price", "\"\"" } })
        for (const bool isMissing : { true, false })
        {
            SCOPED_TRACE (std::string (document) + member + (isMissing ? " missing" : " of another kind"));
            const auto file = folder / document;
            std::filesystem::remove_all (folder);
            std::filesystem::copy (whole, folder, std::filesystem::copy_options::recursive);
            auto content = json::parse (sys::readFile (file).value());
            const json::json_pointer place (member);
            if (auto& parent = content[place.parent_pointer()]; ! isMissing)
                content[place] = json::parse (other);
            else if (parent.is_array())
                parent.erase (std::stoul (place.back()));
            else
                parent.erase (place.back());
            sys::replaceFile (file, content.dump());

            restart();
            EXPECT_EQ (login ("80010001", "123456")["code"], 0);
            EXPECT_GE (ask ([] (const auto& reply) { zxg::getAll ("10001", "", reply); })["data"].size(), 2u);
            EXPECT_EQ (ask ([] (const auto& reply) { xgcl::getRevenue ("80010001", "", { "s1", "s2" }, reply); })["code"], 0);
            EXPECT_EQ (ask ([] (const auto& reply) { zp_xxzx::requestXxzxData ("10001", "", "", "2", "", reply); })["data"].size(), 1u);
            EXPECT_EQ (xxzx::getMsgOption ("").size(), 4u);
            std::vector<v1::ObjInfo> stocks;
            v1::QNdata_getMyStockInfoWithName ("80010001", "默认", 9, stocks);
            mdl_fini();
            std::vector<std::string> aside;
            for (const auto& one : std::filesystem::recursive_directory_iterator (folder))
                if (one.path().extension() == ".damaged")
                    aside.push_back (one.path());
            EXPECT_EQ (aside, std::vector<std::string> { file.string() + ".damaged" });
        }
    std::filesystem::remove_all (whole);
}

// The files of those who had registered are still there.
TEST_F (Services, WhoRegistersAfterTheListWasLostGetsNothingOfAnother)
{
    const auto user = [] (const std::string& phone)
    {
        ask ([&] (const auto& reply) { mdlink::QNdata_post ("", 0, "/api/vmk/v1/register", "username=" + phone + "&code=888888&password=abc123", reply); });
        return ask ([&] (const auto& reply) { mdlink::QNdata_post ("", 0, "/api/vmk/v1/login", "username=" + phone + "&password=abc123", reply); })["data"]["userid"].get<std::string>();
    };
    const auto groups = [] (const std::string& id) { return ask ([&] (const auto& reply) { zxg::getAll (id, "", reply); })["data"].size(); };
    const auto former = user ("13900000001");
    ask ([&] (const auto& reply) { zxg::uploadGroup (former, "", zxg::groupAdded, 0, "旧", "", reply); });
    EXPECT_EQ (groups (former), 2u);
    mdl_fini();
    sys::replaceFile (options.folder + "/services/users.json", "{}");
    restart();
    EXPECT_EQ (groups (user ("13900000002")), 1u);

    // Nor does a strategy that is saved now share its number with one of before.
    const auto strategies = [] { return ask ([] (const auto& reply) { strategy_mgr::getStrategyList ("10001", "", "", reply); })["data"]; };
    const json known = strategies()[0];
    const auto save = [&] (const char* name)
    {
        return ask ([&] (const auto& reply) { strategy_mgr::saveStrategy ("10001", "", "", name, 0, known["tiaoJianTree"], known["huiCeTree"], "{}", "4", "", reply); })["data"]["id"];
    };
    const json first = save ("一");
    mdl_fini();
    sys::replaceFile (options.folder + "/services/users.json", "{}");
    restart();
    EXPECT_NE (save ("二"), first);
}

TEST_F (Services, TestsControlAnswersAndSeeCalls)
{
    services::record (true);
    services::answerNext ("zxg::getAll", "{}", mdlink::indicatorDone, 1);
    EXPECT_TRUE (ask ([] (const auto& reply) { zxg::getAll ("10001", "t", reply); }).empty());
    EXPECT_EQ (ask ([] (const auto& reply) { zxg::getAll ("10001", "t", reply); })["code"], 0);
    const auto seen = services::calls ("zxg::getAll");
    ASSERT_EQ (seen.size(), 2u);
    EXPECT_EQ (seen[0].arguments, (std::vector<std::string> { "10001", "t" }));
    EXPECT_EQ (services::waitForCall ("zxg::getAll", seen[0].number, 0).number, seen[1].number);
    EXPECT_EQ (services::waitForCall ("zxg::getAll", seen[1].number, 10).number, 0u);
    services::record (false);

    std::vector<std::string> events;
    const auto listen = [&] (const char* name) { return [&events, name] (const std::string& text, const std::string&, mdlink::getter_indicator i) { events.push_back (name + text + std::to_string (i)); }; };
    zxg::subscribe ("10001", listen ("old "));
    zxg::subscribe ("10001", listen ("new "));
    services::pushStocks ("10001", "{}");
    services::pushStocks ("10002", "{}");
    services::breakStocks ("10001");
    mdlink::market::settle();
    zxg::unsubscribe ("10001");
    services::pushStocks ("10001", "{}");
    mdlink::market::settle();
    EXPECT_EQ (events, (std::vector<std::string> { "new {}1", "new 4" }));
}

// What a test of the whole program writes beside it.
TEST (ConfigurationFile, SetsClockFaultsAndAddresses)
{
    const auto before = std::filesystem::current_path();
    const auto folder = std::filesystem::path (testing::TempDir()) / ("configured #1 (50%25)-" + std::to_string (::getpid()));
    std::filesystem::create_directories (folder / "system");
    std::filesystem::current_path (folder);
    EXPECT_TRUE ((sys::OwnPages { "", folder / "Page/html" }.contains (std::get<0> (mdlink::readCfg ("servers", "baseWeb")) + "/stock.html")));
    std::filesystem::create_symlink ("gone", "system/mdlink.ini");
    EXPECT_EQ (std::get<1> (mdlink::readCfg ("servers", "tradeServer")), 1) << "on a drive that is not there";
    std::filesystem::remove ("system/mdlink.ini");
    std::ofstream ("system/mdlink.ini") << "[servers]\ntradeServer=10.0.0.1:7001\nbaseWeb=http://pages.invalid:80/x\n"
        "[market]\nstocks=250\nclock=2024-01-05 10:30:00 stopped\n[services]\nlate=zxg::getAll 200, x 5\nfailed=upgrade::requestUpgrade\n";
    mdl_fini();
    mdlink::market::setOptions ({});
    mdl_init ("", "");

    EXPECT_EQ (mdlink::market::now(), at ("2024-01-05 10:30:00"));
    v1::stBlock shanghai;
    v1::QNdata_GetBlockInfo ("SHind365", shanghai);
    EXPECT_EQ (std::count_if (shanghai.stocks.begin(), shanghai.stocks.end(), [] (auto& code) { return code.starts_with ("SH600"); }), 100);    // 40 percent
    EXPECT_EQ (mdlink::readCfg ("servers", "tradeServer"), (std::tuple<std::string, int, std::string> ("10.0.0.1", 7001, "")));
    EXPECT_EQ (std::get<0> (mdlink::readCfg ("servers", "baseWeb")), "http://pages.invalid:80/x");
    EXPECT_EQ (std::get<0> (mdlink::readCfg ("servers", "other")), "");
    std::ofstream ("system/mdlink.ini", std::ios::app) << "[servers]\n";
    EXPECT_EQ (mdlink::readCfg ("servers", "tradeServer"), (std::tuple<std::string, int, std::string> ("127.0.0.1", 1, ""))) << "written twice";
    std::filesystem::resize_file ("system/mdlink.ini", std::filesystem::file_size ("system/mdlink.ini") - 10);

    std::atomic<int> late { 0 }, status { 0 };
    const auto asked = std::chrono::steady_clock::now();
    zxg::getAll ("10001", "", [&] (const std::string&, const std::string&, mdlink::getter_indicator i) { late = i; });
    upgrade::requestUpgrade ("", [&] (const std::string&, const std::string&, mdlink::getter_indicator i) { status = i; });
    while (late == 0)
        std::this_thread::sleep_for (std::chrono::milliseconds (1));
    EXPECT_GE (std::chrono::steady_clock::now() - asked, std::chrono::milliseconds (200));
    EXPECT_EQ (status, mdlink::indicatorFailed);
    EXPECT_EQ (late, mdlink::indicatorDone);

    // The broker that is configured has looked at the password already.
    for (const auto& [name, code] : { std::pair ("80010001", 0), { "a user of his", 0 }, { "", 401 } })
        for (const char* password : { "first1", "changed2" })
            EXPECT_EQ (json::parse (text ([&] (const auto& reply) { credit::login (name, password, name, "", "", "", reply); }))["code"], code) << name;

    std::filesystem::create_directory (folder / "documents");
    std::filesystem::current_path (folder / "documents");           // as a file dialog does while it is open
    text ([] (const auto& reply) { zxg::uploadGroup ("10001", "", zxg::groupAdded, 0, "新", "", reply); });
    mdl_fini();
    EXPECT_TRUE (std::filesystem::exists (folder / "system/mdlink/services/user/10001.json"));
    EXPECT_TRUE (std::filesystem::is_empty (folder / "documents"));
    std::filesystem::current_path (before);
    std::filesystem::remove_all (folder);
}

}
