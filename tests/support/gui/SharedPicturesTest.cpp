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

TEST (Pictures, AreClearedWhereWanted)
{
    for (const auto format : { juce::Image::ARGB, juce::Image::RGB })
    {
        juce::Image image (format, 8, 6, true);
        image.clear (image.getBounds(), juce::Colours::red);
        image.clear ({ 5, -2, 10, 6 }, juce::Colours::blue);
        image.clear ({ 20, 20, 5, 5 }, juce::Colours::blue);
        for (int y = 0; y < 6; ++y)
            for (int x = 0; x < 8; ++x)
                EXPECT_EQ (image.getPixelAt (x, y), x >= 5 && y < 4 ? juce::Colours::blue : juce::Colours::red) << x << ", " << y;
    }
}
