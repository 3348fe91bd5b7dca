#include <gtest/gtest.h>

#include "frame/Undisturbed.h"
#include "harness/Window.h"

TEST (Undisturbed, WindowsThatNobodyAskedForWaitForAPauseInTyping)
{
    struct List final : juce::Component
    {
        int typed = 0;
        bool keyPressed (const juce::KeyPress&) override { return ++typed > 0; }
    } list;
    juce::Component window;
    juce::TextEditor quantity;
    window.addAndMakeVisible (list);
    window.addAndMakeVisible (quantity);
    list.setWantsKeyboardFocus (true);
    quantity.setBounds (0, 0, 100, 30);
    test::show (window, 100, 60);
    list.grabKeyboardFocus();
    const auto owner = std::make_shared<int>();
    int shown = 0, warned = 0;
    for (int typed = 1; typed <= 6; ++typed)
    {
        ASSERT_EQ (std::system ("xdotool key 1 &"), 0);
        ASSERT_TRUE (test::waitFor ([&] { return list.typed == typed; }));
        if (typed == 1) whenUndisturbed (owner, [&] { ++shown; }, std::chrono::seconds (1));
        test::runLoop (300);
        EXPECT_EQ (shown, 0);
    }
    for (int moved = 1; moved <= 6; ++moved)
    {
        const auto at = window.localPointToGlobal (juce::Point (10 * moved, 50));
        ASSERT_EQ (std::system (("xdotool mousemove " + std::to_string (at.x) + " " + std::to_string (at.y) + " &").c_str()), 0);
        test::runLoop (300);
        EXPECT_EQ (shown, 0) << "he is about to click";
    }
    quantity.grabKeyboardFocus();
    whenUserPauses (owner, [&] { ++warned; }, std::chrono::seconds (1));
    EXPECT_TRUE (test::waitFor ([&] { return warned == 1; }));
    test::runLoop (300);
    EXPECT_EQ (shown, 0) << "he is still thinking about how many";
    window.getPeer()->setMinimised (true);
    ASSERT_TRUE (test::waitFor ([&] { return ! window.getPeer()->isFocused(); }));
    test::runLoop (1500);
    EXPECT_EQ (shown, 0) << "he is in another program";
    window.getPeer()->setMinimised (false);
    window.toFront (true);
    EXPECT_TRUE (test::waitFor ([&] { list.grabKeyboardFocus(); return shown == 1; }));
}
