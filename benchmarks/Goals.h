#pragma once

// The last lines of a measurement: "goal market.ready: 0.2 s (aim <= 0.4) ok".

#include <sched.h>

#include <cstdio>
#include <ctime>
#include <filesystem>
#include <string>

inline void goal (const char* name, double value, const char* unit, const char* comparison, double aim, bool met)
{
    std::printf ("goal %s: %.3g %s (aim %s %g) %s\n", name, value, unit, comparison, aim, met ? "ok" : "short");
}
inline void goalAtMost (const char* name, double value, const char* unit, double aim)   { goal (name, value, unit, "<=", aim, value <= aim); }
inline void goalAtLeast (const char* name, double value, const char* unit, double aim)  { goal (name, value, unit, ">=", aim, value >= aim); }
inline void goalBetween (const char* name, double value, const char* unit, double from, double to)
{
    std::printf ("goal %s: %.3g %s (aim %g to %g) %s\n", name, value, unit, from, to, value >= from && value <= to ? "ok" : "short");
}

// Of all threads of this program.
inline double processorMilliseconds()
{
    timespec t {};
    clock_gettime (CLOCK_PROCESS_CPUTIME_ID, &t);
    return 1e3 * double (t.tv_sec) + 1e-6 * double (t.tv_nsec);
}

// From here on all threads share one core, so that none of the time goes into waking another one.
inline void stayOnOneCore()
{
    cpu_set_t one;
    CPU_ZERO (&one);
    CPU_SET (sched_getcpu(), &one);
    for (const auto& thread : std::filesystem::directory_iterator ("/proc/self/task"))
        sched_setaffinity (std::stoi (thread.path().filename().string()), sizeof one, &one);
}
