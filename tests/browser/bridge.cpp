// What pages find in `qnClient`, without an engine: values, folders, stores that several programs share.

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <fstream>

#include "bridge/ArchiveFile.h"
#include "bridge/CV8Handler.h"
#include "bridge/PageFiles.h"
#include "sys/Files.h"
#include "sys/OwnPages.h"
#include "sys/Processes.h"

namespace fs = std::filesystem;
using Texts = std::vector<std::string>;

namespace {

// Gives each test a private folder and removes it afterwards. The handler is made at its first
// use, so a test can prepare files before; what it refuses is collected in refused. call() throws
// for a name the handler leaves unanswered, which fails the test.
struct Bridge : testing::Test
{
    Bridge()                { fs::create_directories (folders.browser); }
    ~Bridge() override      { fs::remove_all (root); }

    ScriptValue call (const char* name, ScriptValues arguments = {})    { return handler().execute (name, arguments).value(); }
    std::string text (const char* name, ScriptValues arguments = {})    { return V8ValueToText (call (name, std::move (arguments))); }

    CV8Handler& handler()
    {
        if (made == nullptr)
            made = std::make_unique<CV8Handler> (folders, [this] (auto& what) { refused.push_back (what); });
        return *made;
    }

    const fs::path root = sys::privateFolder();
    const CV8Handler::Folders folders { root / "program/qnBrowser", root / "program/cef_cache" };
    Texts refused;
    std::unique_ptr<CV8Handler> made;
};

}

TEST_F (Bridge, TurnsEveryValueIntoItsText)
{
    // Whole numbers stay as they are, while a double gets four decimals; a list is joined with @,
    // and an empty list and no value both give an empty text.
    const std::pair<ScriptValue, const char*> values[] {
        { true, "1" }, { false, "0" }, { 3, "3" }, { 2.5, "2.5000" }, { 1700000000000.0, "1700000000000.0000" }, { "a;b", "a;b" },
        { Texts { "a", "b" }, "a@b" }, { Texts {}, "" }, { ScriptValue(), "" } };
    for (auto& [value, expected] : values)
        EXPECT_EQ (V8ValueToText (value), expected);
}

TEST_F (Bridge, KnowsTheUserFromTheMainProgram)
{
    EXPECT_FALSE (std::get<bool> (call ("isLogin")));
    // The token holds an = itself, so the first one has to end the name and the rest belongs to
    // the value.
    handler().takeData (R"(qnUserInfo={"product":{"channel":"12","version":"1.1"},"user":{"userId":"7","token":"t=1","isVisitor":false},"account":[{"account":"8"}]})");
    // Empty values after real ones must not erase them: the checks below still find the user and
    // the stocks.
    handler().takeData ("qnClientData=SH600000,SZ000001 qnUserInfo={}");
    handler().takeData ("qnClientData=");
    EXPECT_TRUE (std::get<bool> (call ("isLogin")));
    EXPECT_EQ (text ("getUserId") + text ("getToken") + text ("getAppVersion") + text ("getAccountInfo"), R"(7t=11.1[{"account":"8"}])");
    EXPECT_EQ (std::get<std::int32_t> (call ("getChannel")), 12);
    EXPECT_TRUE (std::get<bool> (call ("inMyStock", { "600000" })));
    // An empty code is part of every text, so a plain search would find it.
    EXPECT_FALSE (std::get<bool> (call ("inMyStock", { "" })));
    // Data that can't be parsed leaves the known user in place.
    handler().takeData ("qnUserInfo={broken");
    EXPECT_EQ (text ("getUserId"), "7");
    EXPECT_FALSE (handler().execute ("toKPage", { "SH600000" }).has_value());       // the main program's
}

TEST_F (Bridge, KeepsPagesInTheirFolder)
{
    std::ofstream (root / "secret.txt") << "secret";
    fs::create_symlink (root, folders.browser / "way_out");
    const auto outside = (root / "secret.txt").string();

    // Climbing with slashes, with backslashes and through a folder that doesn't exist, a link that
    // leads out, and a full path.
    for (auto name : { "../../secret.txt", "..\\..\\secret.txt", "a/../../../secret.txt", "way_out/secret.txt", outside.c_str() })
    {
        refused.clear();
        EXPECT_EQ (text ("readPathFile", { name }), "") << name;
        call ("writePathFile", { name, "x" });
        call ("createFile", { name, "x", false });
        call ("createDir", { name, "f" });
        call ("addTextFileWithKey", { name, "k", "x" });
        EXPECT_EQ (std::get<std::int32_t> (call ("openPathFile", { name })), -1);
        EXPECT_EQ (refused.size(), 6u) << name;
    }
    EXPECT_EQ (sys::readFile (outside), "secret");

    refused.clear();
    for (auto name : { "ZP_Browser", "extension/libbrowser_extension.so", "loadError/black_index.html" })
        call ("createFile", { name, "x", false });                                 // the program's own
    for (auto address : { "file:///etc/passwd", "javascript:1", "/usr/bin/id", "http://a b" })
        call ("execBrowser", { address });
    // Refused for the program's folder, for the ending .sh and for the pages' folder; x.csv
    // directly in root is accepted further down.
    for (auto table : { root / "program/UserCustom/x.csv", root / "x.sh", root / "program/qnBrowser/x.csv" })
        call ("createExcel", { table.string(), "x" });
    // 3 names, 4 addresses and 3 tables.
    EXPECT_EQ (refused.size(), 10u);

    call ("createFile", { "notes\\a.txt", "one", false });
    call ("writePathFile", { "notes/a.txt", "two" });
    EXPECT_EQ (text ("readPathFile", { "notes/a.txt" }), "onetwo");
    call ("createExcel", { (root / "x.csv").string(), "1,2" });
    EXPECT_EQ (sys::readFile (root / "x.csv"), "1,2");
    // x.csv exists since createExcel above, so the free name gets a number; the folders in the
    // wanted name are dropped.
    EXPECT_EQ (freeDownloadName (root, "../../x.csv"), root / "x(1).csv");
}

TEST_F (Bridge, StoresOfSeveralProgramsBecomeOne)
{
    const auto file = folders.cache / "lx_storage.bin";
    // Two stores on one file act as two programs: each put has to keep what the other wrote.
    TextStore one (file), other (file);
    EXPECT_TRUE (one.put ("u1", "k1", "A"));
    EXPECT_TRUE (other.put ("u1", "k2", "B"));
    EXPECT_FALSE (one.put ("u1", "k3", "x\ny"));                                    // would shift every line behind it
    // After the first line come the number of users, the user's name, the number of its entries,
    // then a line for each key and each value.
    EXPECT_EQ (sys::readFile (file), "20181114\n1\nu1\n2\nk1\nA\nk2\nB\n-1");
    EXPECT_EQ (one.get ("u1", "k2"), "B");

    // Two users are announced, but the second breaks off at its count. u1 is still rescued, the
    // new entry joins it and the broken file is kept aside.
    std::ofstream (file) << "20181114\n2\nu1\n1\nk1\nA\nu2\nmany";
    EXPECT_TRUE (other.put ("u1", "k2", "C"));
    EXPECT_EQ (one.get ("u1", "k1") + one.get ("u1", "k2"), "AC");
    EXPECT_TRUE (fs::exists (file.string() + ".damaged"));

    KeyValueTable table (folders.browser / "SQLite"), same (folders.browser / "SQLite");
    table.insert ("a'b", "1");
    // insert() leaves the value of an existing key alone, replace() overwrites it, and update()
    // adds no missing key.
    same.insert ("a'b", "2");
    EXPECT_EQ (table.select ("a'b"), "1");
    same.replace ("a'b", "x\ny;中");
    table.update ("missing", "1");
    EXPECT_EQ (table.select ("a'b"), "x\ny;中");
    EXPECT_EQ (table.select ("missing"), "");
    table.remove ("a'b");
    EXPECT_EQ (same.select ("a'b"), "");

    std::ofstream (folders.browser / "notes.bin") << "no archive";
    call ("addTextFileWithKey", { "notes.bin", "k", "v" });
    EXPECT_EQ (text ("getTextFileWithKey", { "notes.bin", "k" }), "v");
    EXPECT_EQ (sys::readFile (folders.browser / "notes.bin.damaged"), "no archive");
}

TEST_F (Bridge, WhatAnAdministratorsPagesStoreIsTheUsers)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs an administrator";
    // The folder now belongs to another user than the one running the test, so whatever the stores
    // create must take the folder's owner.
    ASSERT_EQ (chown (folders.browser.c_str(), 1234, 1234), 0);
    KeyValueTable (folders.browser / "SQLite").insert ("a", "1");
    TextStore (folders.browser / "texts").put ("u1", "k1", "A");
    for (auto& entry : fs::recursive_directory_iterator (folders.browser))
    {
        struct stat state {};
        EXPECT_TRUE (stat (entry.path().c_str(), &state) == 0 && state.st_uid == 1234) << entry;
    }
}

TEST_F (Bridge, AStoreThatCannotBeReadStaysAsItIs)
{
    constexpr uid_t somebody = 65534;                                               // an administrator reads everything
    const bool isAdministrator = geteuid() == 0;
    const auto store = folders.cache / "lx_storage.bin", archive = folders.browser / "notes.bin";
    fs::create_directories (folders.cache);
    for (auto& file : { store, archive })
    {
        std::ofstream (file) << "not ours";
        fs::permissions (file, fs::perms::none);
    }
    if (isAdministrator)
    {
        // Owners can be changed only while still an administrator. The folders become somebody's
        // and stay writable, so just the files' own permissions stand in the way, and the stores
        // must not replace what they can't read.
        for (auto& folder : { root, root / "program", folders.cache, folders.browser })
            ASSERT_EQ (chown (folder.c_str(), somebody, somebody), 0);
        ASSERT_EQ (seteuid (somebody), 0);
    }
    EXPECT_FALSE (TextStore (store).put ("u", "k", "v"));
    EXPECT_FALSE (putInArchive (archive, "k", "v"));
    // Back before the files are touched: they belong to the administrator, who made them.
    if (isAdministrator)
        ASSERT_EQ (seteuid (0), 0);
    for (auto& file : { store, archive })
    {
        fs::permissions (file, fs::perms::owner_all);
        EXPECT_EQ (sys::readFile (file), "not ours");
    }
}

TEST (OwnPages, AreThoseOfTheServiceAndOfTheProgram)
{
    const auto root = sys::privateFolder();
    const auto html = root / "Page/html";
    fs::create_directories (html);
    const sys::OwnPages pages { "https://web.example.com/app", html };
    const auto local = "file://" + root.string();

    // The host's case, the default port 443, the path and the query don't matter, even a query
    // whose bytes aren't UTF-8.
    for (auto& own : { std::string ("https://web.example.com/x?a=b#c"), std::string ("https://WEB.example.com:443/"), std::string ("https://web.example.com/?q=%D6%D0"),
                       local + "/Page/html/news.html?code=1" })
        EXPECT_TRUE (pages.contains (own)) << own;
    // Another scheme or port, the own host as the start of a longer one, behind a backslash,
    // before an @ or in a query, and local paths that climb out, plain or encoded, or only share
    // the beginning of the folder's name.
    for (auto& foreign : { std::string ("http://web.example.com/"), std::string ("https://web.example.com.evil.org/"), std::string ("https://web.example.com@evil.org/"), std::string ("https://evil.org\\@web.example.com/"),
                           std::string ("https://evil.org/?https://web.example.com/"), std::string ("https://web.example.com:8443/"), std::string ("about:blank"),
                           local + "/Page/html/../../secret", local + "/Page/html/%2e%2e/x", local + "/Page/html_too/x", std::string ("file://host/x"), std::string() })
        EXPECT_FALSE (pages.contains (foreign)) << foreign;
    // An empty service address and an address without a host both lack a host, which must not
    // count as a match.
    EXPECT_FALSE ((sys::OwnPages { "", html }).contains ("http:///x"));
    fs::remove_all (root);
}
