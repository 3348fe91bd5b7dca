#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "harness/Window.h"

// Of the pictures that this program shares with the display: their rights, 1000 (octal) added when they go with the program.
static std::vector<std::string> rightsOfOwnPictures()
{
    std::vector<std::string> all;
    std::ifstream list ("/proc/sysvipc/shm");
    for (std::string line; std::getline (list, line);)
    {
        std::string key, id, rights, size;
        pid_t maker = 0;
        if (std::istringstream (line) >> key >> id >> rights >> size >> maker && maker == ::getpid())
            all.push_back (rights);
    }
    return all;
}

TEST (SharedPictures, AreTheUsersOwnAndGoWithTheProgram)
{
    juce::DocumentWindow window ("window", juce::Colours::white, 0);
    window.setBounds (300, 200, 400, 300);
    window.setVisible (true);
    ASSERT_TRUE (test::waitFor ([] { return ! rightsOfOwnPictures().empty(); }));
    for (const auto& rights : rightsOfOwnPictures())
        EXPECT_EQ (rights, "1600");
}
