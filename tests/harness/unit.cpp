#include <gtest/gtest.h>

#include "sys/Zone.h"

// Debian's spdlog and GLib are built without the thread sanitizer.
extern "C" const char* __tsan_default_suppressions();
extern "C" const char* __tsan_default_suppressions()
{
    return "race:spdlog::\nrace:libglib-2.0\nrace:libgio-2.0\nrace:libgobject-2.0\n";
}

int main (int argc, char** argv)
{
    testing::InitGoogleTest (&argc, argv);
    return RUN_ALL_TESTS();
}
