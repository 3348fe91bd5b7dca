#pragma once

// The last lines of a measurement: "goal market.ready: 0.2 s (aim <= 0.4) ok".

#include <cstdio>

inline void goal (const char* name, double value, const char* unit, const char* comparison, double aim, bool met)
{
    std::printf ("goal %s: %.3g %s (aim %s %g) %s\n", name, value, unit, comparison, aim, met ? "ok" : "short");
}
inline void goalAtMost (const char* name, double value, const char* unit, double aim)   { goal (name, value, unit, "<=", aim, value <= aim); }
inline void goalAtLeast (const char* name, double value, const char* unit, double aim)  { goal (name, value, unit, ">=", aim, value >= aim); }
