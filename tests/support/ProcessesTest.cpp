#include "sys/Processes.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <future>

#include "sys/Clock.h"
#include "sys/Files.h"
#include "sys/TextChannel.h"

namespace {

using namespace std::chrono_literals;

struct Processes : testing::Test
{
    Processes()
    {
        sys::fs::copy_file ("/bin/sleep", program);
        sys::fs::copy_file (sys::fs::canonical ("/bin/sh"), shell);
    }
    ~Processes() override  { sys::fs::remove_all (folder); }

    bool isFound (pid_t id, std::string_view name, const sys::fs::path& below = {}) const
    {
        return std::ranges::any_of (sys::findProcesses (name, below), [id] (const auto& process) { return process.id == id; });
    }

    const sys::fs::path folder = sys::privateFolder(), program = folder / "Vorantis-test", shell = folder / "Stubborn";
};

TEST_F (Processes, AreFoundByNameAndFolderAndEnded)
{
    const auto id = sys::startProgram (program, { "60" });
    ASSERT_TRUE (id.has_value());
    EXPECT_FALSE (sys::waitForEnd (*id, 50ms));
    EXPECT_TRUE (isFound (*id, "vorantis-TEST.exe"));
    EXPECT_TRUE (isFound (*id, "Vorantis-test", folder));
    EXPECT_FALSE (isFound (*id, "Vorantis-test", "/usr"));
    EXPECT_FALSE (isFound (*id, "Vorantis"));
    sys::fs::remove (program);                                                  // replaced while it runs
    EXPECT_TRUE (isFound (*id, "Vorantis-test", folder));

    const std::string display = std::getenv ("DISPLAY") != nullptr ? std::getenv ("DISPLAY") : "";
    setenv ("DISPLAY", ":987", 1);
    EXPECT_FALSE (isFound (*id, "Vorantis-test"));                              // on somebody else's screen
    display.empty() ? unsetenv ("DISPLAY") : setenv ("DISPLAY", display.c_str(), 1);

    EXPECT_TRUE (sys::endProcess (*id, 2s));
    EXPECT_TRUE (sys::waitForEnd (*id, 0ms));
    EXPECT_FALSE (isFound (*id, "Vorantis-test"));
}

TEST_F (Processes, OneThatDoesNotListenIsKilled)
{
    const auto id = sys::startProgram (shell, { "-c", "trap '' TERM; : > " + (folder / "ready").string() + "; while :; do sleep 0.05; done" });
    ASSERT_TRUE (id.has_value());
    while (! sys::fs::exists (folder / "ready"))
        usleep (1000);
    EXPECT_TRUE (sys::endProcess (*id, 100ms));
    EXPECT_TRUE (sys::endProcess (*id, 0ms));                                   // gone already
    EXPECT_FALSE (sys::endProcess (-1, 0ms));                                   // never everybody
}

TEST_F (Processes, ARequestToEndIsHeardAndNotKeptFromOthers)
{
    pollfd waiting { sys::quitSignal(), POLLIN, 0 };
    for (const int signal : { SIGTERM, SIGHUP })
    {
        char received;
        EXPECT_EQ (::poll (&waiting, 1, 0), 0);
        ::raise (signal);
        EXPECT_EQ (::read (waiting.fd, &received, 1), 1) << signal;
    }
    sigset_t blocked;                                                           // what a library starts inherits it
    pthread_sigmask (SIG_BLOCK, nullptr, &blocked);
    EXPECT_FALSE (sigismember (&blocked, SIGTERM));
}

TEST_F (Processes, AProgramGetsItsChannelItsArgumentsAndNothingElse)
{
    EXPECT_FALSE (sys::startProgram (folder / "missing", {}).has_value());
    setenv ("TZ", "CST-8", 1);
    const auto ends = sys::TextChannel::open();
    const int other = ::dup2 (0, 50);
    const auto id = sys::startProgram (shell, { "-c", "[ -e /proc/$$/fd/50 ] && open=50; echo \"$1|$TZ|$open\" >&3", "x", "a $(b) 'c'" }, ends[1]);
    ::close (other);
    ::close (ends[1]);
    ASSERT_TRUE (id.has_value());
    std::string text;
    char block[500];
    for (ssize_t count; (count = ::read (ends[0], block, sizeof block)) > 0;)
        text.append (block, std::size_t (count));
    ::close (ends[0]);
    EXPECT_EQ (text, "a $(b) 'c'||\n");
    EXPECT_TRUE (sys::waitForEnd (*id, 2s));
}

TEST_F (Processes, OneOfANameIsTheOnlyOne)
{
    const auto folder = sys::privateFolder();
    setenv ("XDG_RUNTIME_DIR", folder.c_str(), 1);
    setenv ("DISPLAY", ":77.0", 1);
    EXPECT_TRUE (sys::isOnlyInstance ("a"));
    setenv ("DISPLAY", ":77", 1);
    EXPECT_FALSE (sys::isOnlyInstance ("a"));                                   // the same display
    setenv ("DISPLAY", ":78", 1);
    EXPECT_TRUE (sys::isOnlyInstance ("a"));

    const auto ask = [] (auto patience) { return std::async (std::launch::async, [patience] { return sys::mayReplaceInstance ("a", patience); }); };
    EXPECT_TRUE (ask (1min).get());                                             // it cannot hear
    const int descriptor = sys::hearNextInstance ("a");
    pollfd asked { descriptor, POLLIN, 0 };
    for (const bool mayEnd : { false, true })
    {
        auto answer = ask (1min);
        ASSERT_EQ (::poll (&asked, 1, 10000), 1);
        sys::answerNextInstance (descriptor, [&] { return answer.wait_for (50ms) == std::future_status::timeout && mayEnd; });
        EXPECT_EQ (answer.get(), mayEnd);
        sys::answerNextInstance (descriptor, [] { ADD_FAILURE() << "nobody has asked"; return true; });
    }
    EXPECT_TRUE (ask (50ms).get());                                             // it hangs
    ::close (descriptor);
    for (const char* name : { "XDG_RUNTIME_DIR", "DISPLAY" })
        unsetenv (name);
    sys::fs::remove_all (folder);
}

TEST (Idle, ASleepOfTheComputerCountsUntilSomebodyIsThere)
{
    sys::IdleTime idle (30min);
    EXPECT_EQ (idle.look (4s, 1h, 30min), 4s);
    EXPECT_EQ (idle.look (9s, 1h + 5s, 38min), 8min + 9s);
    EXPECT_EQ (idle.look (4s + 3min, 1h + 3min, 38min), 11min + 4s);
    EXPECT_EQ (idle.look (1s, 1h + 4min, 98min), 1h + 1s);                      // somebody has touched the mouse already
    EXPECT_EQ (idle.look (3s, 1h + 4min + 2s, 98min), 3s);                      // and was asked who he is
    EXPECT_EQ (idle.look (2s, 1h + 4min + 5s, 98min), 2s);
}

TEST (Channel, TextsArriveWholeAndInOrder)
{
    const auto ends = sys::TextChannel::open();
    sys::TextChannel here (ends[0]);
    auto there = std::make_unique<sys::TextChannel> (ends[1]);
    const std::string large (3'000'000, 'x');                                   // far more than the socket holds
    here.send ({ 7, 123, "中文" });
    here.send ({ 8, 0, large });
    here.send ({ 9, 1, "" });
    std::vector<sys::Record> records;
    while (records.size() < 3)
    {
        here.flush();
        for (auto& record : there->receive())
            records.push_back (std::move (record));
    }
    EXPECT_EQ (records[0].id, 7);
    EXPECT_EQ (records[0].window, 123u);
    EXPECT_EQ (records[0].text, "中文");
    EXPECT_EQ (records[1].text, large);
    EXPECT_EQ (records[2].id, 9);

    there->send ({ 1, 0, "last words" });
    there.reset();
    EXPECT_EQ (here.receive().size(), 1u);
    EXPECT_FALSE (here.isOpen());
    here.send ({ 1, 0, "nobody there" });
    EXPECT_TRUE (here.flush());
}

TEST (Channel, AnImpossibleLengthClosesIt)
{
    const auto ends = sys::TextChannel::open();
    sys::TextChannel here (ends[0]);
    const std::uint32_t head[3] { 1, 2, (64u << 20) + 1 };
    ASSERT_EQ (::write (ends[1], head, sizeof head), ssize_t (sizeof head));
    EXPECT_TRUE (here.receive().empty());
    EXPECT_FALSE (here.isOpen());
    ::close (ends[1]);
}

}
