#include <gtest/gtest.h>

#include "frame/Undisturbed.h"
#include "harness/Window.h"
#include "sys/gui/HeldKeys.h"

TEST (Undisturbed, WindowsThatNobodyAskedForWaitForAPauseInTyping)
{
    sys::gui::watchKeys();
    juce::TextEditor quantity;
    test::show (quantity, 100, 30);
    quantity.grabKeyboardFocus();
    const auto owner = std::make_shared<int>();
    int shown = 0;
    for (int typed = 1; typed <= 6; ++typed)
    {
        ASSERT_EQ (std::system ("xdotool key 1 &"), 0);
        ASSERT_TRUE (test::waitFor ([&] { return quantity.getTotalNumChars() == typed; }));
        if (typed == 1) whenUndisturbed (owner, [&] { ++shown; }, std::chrono::seconds (1));
        test::runLoop (300);
        EXPECT_EQ (shown, 0);
    }
    EXPECT_TRUE (test::waitFor ([&] { return shown == 1; }));
}
