#pragma once

// The market's clock and the user's idle time.

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>

namespace sys {

std::int64_t now();                                 // seconds since 1970 by the market's clock
void useClock (std::function<std::int64_t()>);      // empty: the machine's clock again
std::optional<std::chrono::milliseconds> idleTime();   // since the last key or mouse event of the session; none = unknown

// The display's count stands still while the computer sleeps: what it has slept since the last key or mouse event belongs to the
// idle time, also when the first event after it came before this look.
class IdleTime
{
public:
    using Span = std::chrono::milliseconds;

    explicit IdleTime (Span slept) : sleptBefore (slept), sleptAtEvent (slept) {}

    Span look (Span counted, Span awake, Span slept)    // awake, slept: since the computer's start
    {
        constexpr Span inaccuracy (100);
        if (awake - counted > lastEvent + inaccuracy)
        {
            lastEvent = awake - counted;
            sleptAtEvent = sleptBefore;
        }
        sleptBefore = slept;
        return counted + slept - sleptAtEvent;
    }

private:
    Span sleptBefore, sleptAtEvent, lastEvent {};
};

}
