#include "crashreport/CrashReport.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "sys/Writer.h"

namespace {

namespace fs = std::filesystem;

int endless (int depth)
{
    volatile char room[4096];
    room[0] = char (depth);
    return depth < 0 ? 0 : endless (depth + 1) + room[0];
}

void overflow()  { endless (0); }

// Why it ended, and what its report says.
std::pair<int, std::string> crash (void (*how)())
{
    const auto folder = fs::temp_directory_path() / ("crash-test-" + std::to_string (getpid()));
    fs::remove_all (folder);
    const pid_t child = fork();
    if (child == 0)
    {
        if (! sys::watchCrashes (folder, "Vorantis 1.1.1.102\n?userId=a%26b"))
            _exit (99);
        how();
        _exit (98);
    }
    int status = 0;
    waitpid (child, &status, 0);
    std::ostringstream text;
    int reports = 0;
    for (const auto& file : fs::directory_iterator (folder))
    {
        text << std::ifstream (file.path()).rdbuf();
        ++reports;
    }
    fs::remove_all (folder);
    EXPECT_EQ (reports, 1);
    return { WIFSIGNALED (status) ? WTERMSIG (status) : -WEXITSTATUS (status), text.str() };
}

}

TEST (CrashReport, EveryKindOfCrashLeavesOneReportAndStillEndsTheProgram)
{
    struct Case { int signal; void (*how)(); };
    const Case cases[] {
        { SIGSEGV, [] { raise (SIGSEGV); } },
        { SIGABRT, [] { std::abort(); } },
#if ! defined (__SANITIZE_ADDRESS__) && ! defined (__SANITIZE_THREAD__)
        { SIGSEGV, overflow },                                  // nothing left of the normal stack
#endif
    };
    for (const auto& one : cases)
    {
        const auto [signal, text] = crash (one.how);
        EXPECT_EQ (signal, one.signal);
        EXPECT_TRUE (text.starts_with ("Vorantis 1.1.1.102\n?userId=a%26b\nsignal " + std::to_string (one.signal) + "\n")) << text;
        EXPECT_NE (text.find ("crashreport_tests"), text.npos) << text;      // the call stack
    }
}

TEST (CrashReport, WhatWasSavedBeforeTheCrashIsWritten)
{
    static const auto file = fs::temp_directory_path() / ("saved-" + std::to_string (getpid()));
    crash ([]
    {
        sys::writeLater (file, std::string (20'000'000, 'a'));
        raise (SIGSEGV);
    });
    EXPECT_TRUE (fs::exists (file));
    fs::remove (file);
}
