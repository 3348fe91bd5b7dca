#pragma once

// Puts the whole process on China time before main runs. Included by the main program, the upgrade program and every
// test; not by libraries, not by the browser program.

#include <time.h>

#include <cstdlib>
#include <ctime>

namespace sys {

inline const int machineZoneMinutes = [] {          // minutes east of UTC, as the machine is set
    const std::time_t now = std::time (nullptr);
    std::tm local {};
    localtime_r (&now, &local);
    setenv ("TZ", "CST-8", 1);                      // UTC+8, no summer time
    tzset();
    if (const char* all = std::getenv ("LC_ALL")) { setenv ("LANG", all, 1); unsetenv ("LC_ALL"); }
    setenv ("LC_NUMERIC", "C", 1);                  // JUCE switches to the user's locale at every key press
    return int (local.tm_gmtoff / 60);
}();

}
