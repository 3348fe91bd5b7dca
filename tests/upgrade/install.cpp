#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <map>
#include <random>
#include <thread>

#include "install/Archive.h"
#include "install/Installer.h"
#include "install/Signature.h"
#include "sys/Files.h"
#include "sys/Processes.h"
#include "sys/Text.h"
#include "upgrade/Package.h"

namespace {

using Tree = std::map<std::string, std::string>;                // path below a folder: mode and content

Tree treeOf (const fs::path& folder)
{
    Tree tree;
    for (auto& entry : fs::recursive_directory_iterator (folder))
        tree[entry.path().lexically_relative (folder)] = std::to_string (int (entry.status().permissions())) + " "
            + (entry.is_regular_file() ? *sys::readFile (entry.path()) : "");
    return tree;
}

// A program in which every file names its version, with the user's files between them. A long name leaves no place for a
// folder beside: then the update has to work inside.
struct Program
{
    explicit Program (bool beside) : folder (root / (beside ? "program" : std::string (250, 'p'))), client (folder / "Vorantis")
    {
        for (auto* name : { "Vorantis", "Upgrade", "libqntd.so", "res/a.png", "Page/html/x.html", "Formula/sysFormula.dat" })
            write (name, "old");
        for (auto* name : { "UserCustom/somebody/qn.temp", "set.xml", "system/mdlink/errors.log", "system/mdlink.ini", "Formula/customFormula.dat", "cef_cache/lx_storage.bin",
                            "qnBrowser/SQLite/SQLiteDB.db", "logs/daily.txt", "data/x" })
            write (name, "the user's");
        for (auto* name : { "res/gone.png", "cef_cache/page" })
            write (name, "left alone");
        fs::permissions (client, fs::perms (0755));
        fs::permissions (folder / "UserCustom", fs::perms (0700));
    }
    ~Program()  { fs::remove_all (root); }

    void write (const fs::path& name, const std::string& text) const
    {
        fs::create_directories ((folder / name).parent_path());
        ASSERT_TRUE (sys::replaceFile (folder / name, text));
    }

    static fs::path newRoot()                                   // in memory: many updates wait for the disk
    {
        const auto made = sys::privateFolder(), fast = "/dev/shm" / made.filename();
        std::error_code error;
        if (! fs::create_directory (fast, error))
            return made;
        fs::remove (made);
        return fast;
    }

    static bool update (const fs::path& client, const std::string& package, const std::set<fs::path>& cleared = {})
    {
        Installer installer (client);
        return installer.backUp (cleared) && installer.unpack (package) && installer.putInPlace();
    }

    const fs::path root = newRoot(), folder, client;
};

const std::vector<test::PackageFile> newFiles {
    { "Vorantis", "new" }, { "Upgrade", "new" }, { "libqntd.so", "new" }, { "res/", "" }, { "res/a.png", "new" }, { "Page/html/x.html", "new" },
    { "Formula/sysFormula.dat", "new" }, { "added/tool", "#!new", 0100755 }, { "set.xml", "new" }, { "UserCustom/somebody/qn.temp", "new" } };

struct Updates : testing::TestWithParam<bool> {};               // beside the program folder, or inside

}

TEST_P (Updates, ReplaceTheProgramAndNothingOfItsUser)
{
    const Program program (GetParam());
    auto expected = treeOf (program.folder);
    for (auto& file : newFiles)
        if (auto old = expected.find (file.name); old != expected.end() && old->second.ends_with ("old"))
            old->second.replace (old->second.size() - 3, 3, "new");
    expected["added"] = std::to_string (0755) + " ";
    expected["added/tool"] = std::to_string (0755) + " #!new";
    expected.erase ("res/gone.png");

    ASSERT_TRUE (Program::update (program.client, test::package (newFiles), { "res", "system" }));
    EXPECT_EQ (treeOf (program.folder), expected);
    EXPECT_EQ (std::distance (fs::directory_iterator (program.root), {}), 1) << "nothing is left beside it";

    ASSERT_TRUE (Program::update (program.client, test::package ({ { "Vorantis", "new" }, { "system/mdlink.ini", "the maker's" } })));
    EXPECT_EQ (sys::readFile (program.folder / "system/mdlink.ini"), "the maker's") << "the servers have moved";
}

TEST_P (Updates, OfAnAdministratorTakeNothingFromTheUser)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "needs an administrator";
    const Program program (GetParam());
    const auto each = [&] (const std::function<void (const fs::path&)>& look)
    {
        look (program.folder);
        for (auto& entry : fs::recursive_directory_iterator (program.folder))
            look (entry.path());
    };
    each ([] (const fs::path& path) { ASSERT_EQ (chown (path.c_str(), 1234, 1234), 0); });
    ASSERT_TRUE (Program::update (program.client, test::package (newFiles)));
    each ([] (const fs::path& path)
    {
        struct stat state {};
        EXPECT_TRUE (stat (path.c_str(), &state) == 0 && state.st_uid == 1234) << path;
    });
}

// Without a key there would be no further update.
TEST_P (Updates, KeepTheKeyUnlessTheyBringAnother)
{
    const Program program (GetParam());
    const auto config = [] (const std::string& key) { return "{ \"upgradeKey\": \"" + key + "\" }"; };
    const auto first = config (std::string (43, 'A') + "="), second = config (std::string (43, 'B') + "=");
    program.write ("upgrade/config", first);
    for (const auto& [brought, kept] : { std::pair (config (""), first), std::pair (second, second) })
    {
        ASSERT_TRUE (Program::update (program.client, test::package ({ { "Vorantis", "new" }, { "upgrade/config", brought } })));
        EXPECT_EQ (sys::readFile (program.folder / "upgrade/config"), kept);
    }
}

TEST_P (Updates, ChangeNothingWhenTheyCannotBeWhole)
{
    const Program program (GetParam());
    const auto before = treeOf (program.root);
    const auto with = [] (test::PackageFile file)
    {
        auto files = newFiles;
        files.insert (files.begin() + 2, std::move (file));
        return test::package (files);
    };
    const auto good = test::package (newFiles);
    auto damaged = good;
    damaged[damaged.find ("new")] = 'N';                        // the checksum no longer holds
    auto huge = good;
    huge.replace (huge.find ("PK\1\2") + 24, 4, "\xff\xff\xff\xff");

    const std::pair<const char*, std::string> packages[] {
        { "cut", good.substr (0, good.size() / 2) }, { "empty", "" }, { "no archive", "<html>404</html>" }, { "damaged", damaged }, { "wrong size", huge },
        { "outside", with ({ "../x", "x" }) }, { "outside, later", with ({ "res/../../x", "x" }) }, { "root", with ({ "/tmp/x", "x" }) },
        { "backslashes", with ({ "..\\x", "x" }) }, { "a link", with ({ "res/link", "/etc/passwd", 0120777 }) },
        { "a file where a folder is", with ({ "Page", "x" }) }, { "a folder where a file is", with ({ "libqntd.so/x", "x" }) } };
    for (auto& [what, package] : packages)
    {
        EXPECT_FALSE (Program::update (program.client, package)) << what;
        EXPECT_TRUE (treeOf (program.root) == before) << what;
    }

    // The disk takes no more than this.
    const auto child = ::fork();
    if (child == 0)
    {
        ::signal (SIGXFSZ, SIG_IGN);
        const rlimit limit { 1000, 1000 };
        ::setrlimit (RLIMIT_FSIZE, &limit);
        ::_exit (Program::update (program.client, with ({ "res/large", std::string (100000, 'x') })) ? 1 : 0);
    }
    int status = -1;
    ::waitpid (child, &status, 0);
    EXPECT_EQ (status, 0);
    EXPECT_TRUE (treeOf (program.root) == before) << "the disk is full";
}

TEST_P (Updates, EndedAtAnyMomentLeaveTheOldProgramOrTheNewOne)
{
    std::mt19937 random (1);
    int counts[2] = {}, finished = 0;
    auto longest = std::chrono::microseconds (3000);
    for (int i = 0; i < 200; ++i)
    {
        const Program program (GetParam());
        const auto user = treeOf (program.folder / "UserCustom");
        const auto begin = std::chrono::steady_clock::now();
        const auto child = ::fork();
        if (child == 0)
            ::_exit (Program::update (program.client, test::package (newFiles)) ? 0 : 1);

        if (i % 20 != 0)                                        // every twentieth runs to its end and shows how long that takes
        {
            std::this_thread::sleep_for (longest * (random() % 1000) / 1000);
            ::kill (child, SIGKILL);
        }
        ::waitpid (child, nullptr, 0);
        if (i % 20 == 0)
            longest = std::chrono::duration_cast<std::chrono::microseconds> (std::chrono::steady_clock::now() - begin);

        // What the next start does: the client runs, or the starter in its place.
        if (const auto text = *sys::readFile (program.client); text != "old" && text != "new")
        {
            ASSERT_TRUE (Installer::finishMoves (program.client));
            ++finished;
        }
        const auto version = *sys::readFile (program.client);
        for (auto* name : { "Upgrade", "libqntd.so", "res/a.png", "Page/html/x.html", "Formula/sysFormula.dat" })
            ASSERT_EQ (*sys::readFile (program.folder / name), version) << name << " in update " << i;
        ASSERT_TRUE (version == "old" || version == "new");
        ASSERT_EQ (treeOf (program.folder / "UserCustom"), user);
        ++counts[version == "new"];

        Installer::removeRemains (program.folder);
        ASSERT_EQ (std::distance (fs::directory_iterator (program.root), {}), 1);
    }
    EXPECT_GT (counts[0], 5);
    EXPECT_GT (counts[1], 5);
    EXPECT_EQ (finished > 0, ! GetParam());
}

INSTANTIATE_TEST_SUITE_P (Places, Updates, testing::Bool(), [] (auto& info) { return info.param ? "Beside" : "Inside"; });

TEST (Packages, CountOnlyWithTheSignatureOfTheKey)
{
    std::string publicKey (32, '\0'), signature (64, '\0');
    const std::string package = "a package";
    const auto raw = [] (auto& s) { return reinterpret_cast<unsigned char*> (const_cast<char*> (s.data())); };
    const std::string secret (32, 'k');
    std::size_t keySize = 32, size = 64;
    auto* key = EVP_PKEY_new_raw_private_key (EVP_PKEY_ED25519, nullptr, raw (secret), 32);
    auto* signer = EVP_MD_CTX_new();
    ASSERT_EQ (EVP_PKEY_get_raw_public_key (key, raw (publicKey), &keySize), 1);
    ASSERT_EQ (EVP_DigestSignInit (signer, nullptr, nullptr, nullptr, key), 1);
    ASSERT_EQ (EVP_DigestSign (signer, raw (signature), &size, raw (package), package.size()), 1);
    EVP_MD_CTX_free (signer);
    EVP_PKEY_free (key);

    const auto base64 = sys::toBase64 (publicKey);
    EXPECT_TRUE (isSigned (package, signature, base64));
    EXPECT_FALSE (isSigned (package + "x", signature, base64));
    EXPECT_FALSE (isSigned (package, signature.substr (1), base64));
    EXPECT_FALSE (isSigned (package, signature, sys::toBase64 (std::string (32, 'o'))));
    EXPECT_FALSE (isSigned (package, signature, ""));
}
