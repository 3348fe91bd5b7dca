#include "sys/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <future>
#include <iomanip>
#include <sstream>

#include "harness/FullDisk.h"
#include "sys/Processes.h"
#include "sys/Text.h"
#include "sys/Writer.h"

namespace {

struct Files : testing::Test
{
    Files()            { sys::fs::current_path (folder); }
    ~Files() override  { sys::fs::current_path ("/"); sys::fs::remove_all (folder); }

    std::size_t count() const  { return std::size_t (std::distance (sys::fs::directory_iterator (folder), sys::fs::directory_iterator())); }

    const sys::fs::path folder = sys::privateFolder();
};

TEST_F (Files, AFileIsReplacedWholeOrNotAtAll)
{
    const std::string old (5000, 'a'), other (90000, 'b');
    ASSERT_TRUE (sys::replaceFile ("sub/config", old, 0600));
    {
        const test::FullDisk disk (40000);
        EXPECT_FALSE (sys::replaceFile ("sub/config", other));
        EXPECT_FALSE (sys::replaceFile ("sub/new", other));
    }
    EXPECT_EQ (sys::readFile ("sub/config"), old);
    EXPECT_FALSE (sys::readFile ("sub/new").has_value());
    ASSERT_TRUE (sys::replaceFile ("sub/config", other, 0644));
    EXPECT_EQ (sys::readFile ("sub/config"), other);
    EXPECT_EQ (std::distance (sys::fs::directory_iterator ("sub"), {}), 1);     // nothing left beside it

    struct stat state {};
    stat ("sub/config", &state);
    EXPECT_EQ (state.st_mode & 0777, 0600u);                                    // as it was, not as a new one would be
    EXPECT_FALSE (sys::replaceFile ("/proc/none/x", "a"));
}

TEST_F (Files, ALinkedFileStaysALink)
{
    sys::replaceFile ("real", "1");
    sys::fs::create_symlink ("real", "link");
    EXPECT_TRUE (sys::replaceFile ("link", "2"));
    EXPECT_TRUE (sys::fs::is_symlink ("link"));
    EXPECT_EQ (sys::readFile ("real"), "2");
}

TEST_F (Files, DamagedFilesAreKept)
{
    for (const auto* content : { "one", "two" })
    {
        sys::replaceFile ("config", content);
        EXPECT_TRUE (sys::setAside ("config"));
    }
    EXPECT_EQ (sys::readFile ("config.damaged"), "one");
    EXPECT_EQ (sys::readFile ("config.damaged2"), "two");
    EXPECT_FALSE (sys::setAside ("config"));
}

TEST_F (Files, OnlyAMissingFileCountsAsNew)
{
    std::error_code why;
    EXPECT_FALSE (sys::readFile ("missing", &why));
    EXPECT_FALSE (why);
    sys::fs::create_directory ("folder");                                       // the tests may run as an administrator, who reads all else
    EXPECT_FALSE (sys::readFile ("folder", &why));
    EXPECT_TRUE (why);
}

TEST_F (Files, AFileInAFoldersPlaceIsNamedAsTheReason)
{
    sys::replaceFile ("taken", "1");
    for (const auto* place : { "taken/file", "taken/folder/file" })
        EXPECT_EQ (sys::reasonText (sys::tryPlace (place)), "有同名的文件") << place;

    std::error_code why;
    sys::fs::create_symlink ("gone", "taken link");                             // no folder can be made there, either
    EXPECT_FALSE (sys::replaceFile ("taken link/file", "1", 0644, &why));
    EXPECT_EQ (sys::reasonText (why), "有同名的文件");
    EXPECT_EQ (sys::reasonText (std::make_error_code (std::errc::too_many_links)), "系统错误（代码31）");
}

TEST_F (Files, AnAdministratorTakesNoFileFromItsUser)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs an administrator";
    const auto ownerOf = [] (const char* name)
    {
        struct stat state {};
        return stat (name, &state) == 0 ? state.st_uid : 0;
    };
    sys::replaceFile ("config", "1");
    ASSERT_EQ (chown ("config", 1234, 1234), 0);
    ASSERT_EQ (chown (".", 1235, 1235), 0);
    sys::replaceFile ("config", "2");
    sys::replaceFile ("new", "1");
    sys::replaceFile ("made/on the way/file", "1");
    std::error_code why;
    EXPECT_TRUE (sys::takeFolder (".", why).has_value());
    EXPECT_EQ (ownerOf ("config"), 1234u);
    for (const auto* name : { "new", "made", "made/on the way", "made/on the way/file", "lock" })
        EXPECT_EQ (ownerOf (name), 1235u) << name;
}

TEST_F (Files, WhatAKilledWriteLeftGoes)
{
    for (const auto* name : { "a/config.new-AbC123", "a/config", "a/other.new-1", "a/plan.new-1.xlsx", "config.new-123456" })
        sys::replaceFile (name, "1");
    for (const auto* name : { "a/config.new-AbC123", "a/config", "a/other.new-1", "a/plan.new-1.xlsx" })
        sys::fs::last_write_time (name, sys::fs::file_time_type::clock::now() - std::chrono::minutes (1));
    sys::fs::last_write_time ("config.new-123456", sys::fs::file_time_type::clock::now() + std::chrono::minutes (1));
    sys::removeLeftovers (".");
    EXPECT_FALSE (sys::fs::exists ("a/config.new-AbC123"));
    for (const auto* name : { "a/config", "a/other.new-1", "a/plan.new-1.xlsx", "config.new-123456" })
        EXPECT_TRUE (sys::fs::exists (name)) << name;
}

// The writer stands still until `letGo`, as on a slow disk, with one file under way.
struct SlowDisk
{
    SlowDisk()
    {
        sys::writeLater ("first", "1", [this, hold = release.get_future().share()] (auto) { begun.set_value(); hold.wait(); });
        begun.get_future().wait();
    }
    ~SlowDisk()  { letGo(); }
    void letGo() { if (! std::exchange (isFree, true)) release.set_value(); sys::finishWriting(); }

    std::promise<void> begun, release;
    bool isFree = false;
};

TEST_F (Files, WhatIsSavedIsReadAtOnceAndToldOnceItIsWritten)
{
    sys::replaceFile ("gone", "old");
    std::vector<std::string> told;
    {
        SlowDisk disk;
        const auto tell = [&] (const char* what) { return [&told, what] (std::error_code error) { told.push_back (error ? "failed" : what); }; };
        sys::writeLater ("first", "2", tell ("first again"));
        sys::writeLater ("config", "old", tell ("config"));
        sys::removeLater ("gone", tell ("gone"));
        sys::writeLater (folder / "config", "new", tell ("config again"));
        EXPECT_EQ (sys::readFile ("config"), "new");
        EXPECT_FALSE (sys::readFile ("gone"));
        EXPECT_FALSE (sys::fs::exists ("config"));
        EXPECT_TRUE (told.empty());
    }
    EXPECT_EQ (told, (std::vector<std::string> { "first again", "config", "config again", "gone" }));
    EXPECT_EQ (sys::readFile ("first"), "2");
    EXPECT_FALSE (sys::fs::exists ("gone"));
    EXPECT_EQ (sys::readFile ("config"), "new");
}

TEST_F (Files, WhatADiskDoesNotTakeIsHeldUntilItDoes)
{
    const std::string content (90000, 'b');
    sys::replaceFile ("config", "old");
    std::error_code why;
    {
        const test::FullDisk disk (40000);
        sys::writeLater ("config", content, [&] (std::error_code error) { why = error; });
        sys::writeLater ("other", "fits");
        EXPECT_FALSE (sys::finishWriting());
        EXPECT_EQ (why, std::errc::file_too_large);
        EXPECT_TRUE (sys::fs::exists ("other"));
        EXPECT_EQ (sys::fs::file_size ("config"), 3u);
        EXPECT_EQ (sys::readFile ("config"), content);
    }
    EXPECT_TRUE (sys::finishWriting());
    EXPECT_EQ (sys::fs::file_size ("config"), content.size());
}

TEST_F (Files, NamesOfTheProgramBecomePathsHere)
{
    for (const auto* name : { "\\UserCustom\\config", "./UserCustom/config", "UserCustom/config", ".\\UserCustom\\config" })
        EXPECT_EQ (sys::programFile (name), folder / "UserCustom/config") << name;
    EXPECT_EQ (sys::programFile ("qnBrowser\\ZP_Browser.exe"), folder / "qnBrowser/ZP_Browser");
}

TEST_F (Files, NoUserNameLeadsOutOfItsFolder)
{
    const std::pair<const char*, const char*> cases[] {
        { "80010001", "80010001" }, { "张三 a..b 50%", "张三 a..b 50%" }, { "..", "%2E%2E" }, { ".", "%2E" },
        { "../../etc", "..%2F..%2Fetc" }, { "a\\b\nc", "a%5Cb%0Ac" }, { "%2E%2E", "%252E%252E" } };
    for (const auto& [name, part] : cases)
    {
        EXPECT_EQ (sys::pathPart (name), part);
        EXPECT_EQ (sys::userFolder (name), folder / "UserCustom" / part);
        EXPECT_TRUE (sys::fs::is_directory (folder / "UserCustom" / part)) << name;
    }
    EXPECT_EQ (count(), 1u);
    EXPECT_EQ (sys::userFolder (""), folder / "UserCustom");
}

TEST_F (Files, ASecretComesBackOnlyWithThisKeyAndUntouched)
{
    const std::string secret ("密码 \0 123", 12);
    const auto hidden = sys::protect (secret);
    EXPECT_EQ (hidden.find (sys::toHex (secret)), hidden.npos);
    EXPECT_NE (hidden, sys::protect (secret));
    EXPECT_EQ (sys::unprotect (hidden), secret);
    EXPECT_EQ (sys::unprotect (sys::protect ("")), "");

    struct stat state {};
    stat ("UserCustom/local.key", &state);
    EXPECT_EQ (state.st_mode & 0777, 0600u);

    auto touched = hidden;
    touched.back() = touched.back() == '0' ? '1' : '0';
    for (const std::string& text : { touched, hidden.substr (2), std::string(), std::string ("zz"), hidden.substr (0, 20) })
        EXPECT_FALSE (sys::unprotect (text).has_value()) << text;

    sys::fs::remove ("UserCustom/local.key");
    EXPECT_FALSE (sys::unprotect (hidden).has_value());
    EXPECT_TRUE (sys::unprotect (sys::protect (secret)).has_value());
    EXPECT_FALSE (sys::unprotect (hidden).has_value());
}

TEST_F (Files, OtherUsersCannotLookIntoTheUsersFolder)
{
    sys::fs::create_directory ("UserCustom");
    sys::fs::permissions ("UserCustom", sys::fs::perms (0755));
    sys::keepPrivate ("UserCustom");
    sys::keepPrivate ("logs");
    for (auto* name : { "UserCustom", "logs" })
        EXPECT_EQ (sys::fs::status (name).permissions(), sys::fs::perms::owner_all) << name;
}

TEST_F (Files, TheBrokerOfTheInstallation)
{
    EXPECT_EQ (sys::brokerChannel().id, "");                                    // no file yet: read again next time
    sys::replaceFile ("channel.ini", "; broker\r\n[quanshang]\r\nid = 7\r\nflag=tessin\r\nname=" + sys::toGbk ("演示券商") + "\r\n");
    EXPECT_EQ (sys::brokerChannel().id, "7");                                   // without [run]
    EXPECT_EQ (sys::brokerChannel().flag, "tessin");
    EXPECT_EQ (sys::brokerChannel().name, "演示券商");
    EXPECT_EQ (sys::brokerChannel().first, 0);
}

TEST_F (Files, ShippedSettings)
{
    sys::replaceFile ("system/settings.json", R"({ "key": "a\"b\\c", "list": ["x", {"y": "}, ]"}], "number": 12, "last": "" })");
    EXPECT_EQ (sys::setting ("key"), "a\"b\\c");
    EXPECT_EQ (sys::setting ("list"), R"(["x", {"y": "}, ]"}])");
    EXPECT_EQ (sys::setting ("number"), "12");
    EXPECT_EQ (sys::setting ("last"), "");
    EXPECT_EQ (sys::setting ("y"), "");
}

TEST (Text, Gbk)
{
    EXPECT_EQ (sys::toGbk ("平安A"), "\xC6\xBD\xB0\xB2" "A");
    EXPECT_EQ (sys::fromGbk (sys::toGbk ("星衡指标，MACD(12,26,9)")), "星衡指标，MACD(12,26,9)");
    EXPECT_EQ (sys::toGbk ("涨😀停"), sys::toGbk ("涨停"));
    EXPECT_EQ (sys::fromGbk ("A\xff" "B\xC6"), "AB");
    EXPECT_EQ (sys::fromGbk (sys::toGbk (std::string (30000, 'x') + "万")).size(), 30003u);
}

TEST (Text, WhatABrokerWritesIsUtf8OrGbkAndMayBreakOffAnywhere)
{
    for (const std::string text : { "委托数量必须是100的整数倍", "证券代码不存在", "系统繁忙，请重新登录", "失败：资金不足", "ST证券不能买入",
                                    "资金可用数不足", "密码错误", "状态未知", "阿里木·买买提", "ACCOUNT 7 LOCKED" })
        for (const auto& written : { text, sys::toGbk (text) })
            for (std::size_t length = 0; length <= written.size(); ++length)
            {
                const auto part = written.substr (0, length);
                EXPECT_EQ (sys::toUtf8 (part), sys::fromGbk (written == text ? sys::toGbk (part) : part)) << text << " after " << length << " bytes";
            }
}

TEST (Text, BytesAsTexts)
{
    const std::string bytes ("\0\x7f\xff" "abcd", 7);
    EXPECT_EQ (sys::toHex (bytes), "007fff61626364");
    EXPECT_EQ (sys::toBase64 (bytes), "AH//YWJjZA==");
    for (std::size_t length = 0; length <= bytes.size(); ++length)
    {
        const auto part = bytes.substr (0, length);
        EXPECT_EQ (sys::fromHex (sys::toHex (part)), part);
        EXPECT_EQ (sys::fromBase64 (sys::toBase64 (part)), part);
    }
    EXPECT_EQ (sys::fromHex ("616zz2"), "a");
    EXPECT_EQ (sys::fromBase64 ("YWJj\nZA"), "abc");
}

TEST (Text, LettersAndNumbers)
{
    for (const char32_t c : U"a9中")
        EXPECT_EQ (sys::isLetterOrDigit (c), c != 0);
    for (const char32_t c : { U' ', U'，', U'_', U'/' })
        EXPECT_FALSE (sys::isLetterOrDigit (c));
    std::ostringstream text;
    text.imbue (sys::groupedNumbers());
    text << std::fixed << std::setprecision (2) << 1234567.891;
    EXPECT_EQ (text.str(), "1,234,567.89");
}

}
