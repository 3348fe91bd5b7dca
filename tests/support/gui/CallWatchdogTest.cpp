#include <gtest/gtest.h>

#include <atomic>

#include "sys/gui/CallWatchdog.h"

using namespace std::chrono_literals;

TEST (CallWatchdog, FreesOneLongCallAndLeavesManyShortOnesAlone)
{
    std::atomic<int> helped { 0 };
    sys::gui::CallWatchdog dog (400ms, [&] { ++helped; });
    const auto end = std::chrono::steady_clock::now() + 1s;
    bool untouched = true;
    while (std::chrono::steady_clock::now() < end)
        untouched = dog.guard ([] { std::this_thread::sleep_for (1ms); }) && untouched;
    EXPECT_TRUE (untouched);
    EXPECT_EQ (helped, 0);

    EXPECT_FALSE (dog.guard ([&] { while (helped == 0) std::this_thread::sleep_for (1ms); }));
    EXPECT_TRUE (dog.guard ([] {}));
}
