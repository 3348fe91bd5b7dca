#include <filesystem>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>
#include <spdlog/spdlog.h>

#include "qntd/qntd.h"
#include "sys/Processes.h"

// In a process of its own: the log is set up once. The program's own log is silent, this one is not.
TEST (LogDeathTest, WritesAFileOfItsOwn)
{
    testing::GTEST_FLAG (death_test_style) = "threadsafe";
    const auto check = []
    {
        const auto folder = sys::privateFolder();
        std::filesystem::current_path (folder);
        spdlog::set_level (spdlog::level::off);
        qntd::tld_init ("abc");
        qntd::tld_init ("def");                             // refused, in the first file
        qntd::connect ("", 0, {});

        std::string name, text;
        for (const auto& entry : std::filesystem::directory_iterator ("logs"))
        {
            name += entry.path().filename().string();
            std::ifstream file (entry.path());
            text.append (std::istreambuf_iterator<char> (file), {});
        }
        std::filesystem::current_path ("/");
        std::filesystem::remove_all (folder);
        const bool hasAll = text.find ("==========abc==========abc") != text.npos && text.find ("Log init failed : ") != text.npos
                         && text.find ("Failed to resolve. host:, port:0\tmdlink <AsyncClient.cpp:") != text.npos;
        std::exit (hasAll && name.size() == 18 && name.starts_with ("abc_2") ? 7 : 1);
    };
    EXPECT_EXIT (check(), testing::ExitedWithCode (7), "");
}
