#pragma once

// The market's clock and the user's idle time.

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>

namespace sys {

std::int64_t now();                                 // seconds since 1970 by the market's clock
void useClock (std::function<std::int64_t()>);      // empty: the machine's clock again

// Since the last key or mouse event of the session, in whatever program; none = unknown.
std::optional<std::chrono::milliseconds> timeWithoutInput();
std::optional<std::chrono::milliseconds> idleTime();        // with what the computer slept; after a sleep only who asks first hears of it

// The display's count stands still while the computer sleeps: what it has slept since the last key or mouse event belongs to the
// idle time; when the first event after it came before this look, for this once.
class IdleTime
{
public:
    using Span = std::chrono::milliseconds;

    explicit IdleTime (Span slept) : sleptBefore (slept), sleptAtEvent (slept) {}

    Span look (Span counted, Span awake, Span slept)    // awake, slept: since the computer's start
    {
        constexpr Span inaccuracy (100);
        const bool isNewEvent = awake - counted > lastEvent + inaccuracy;
        const Span idle = counted + slept - (isNewEvent ? sleptBefore : sleptAtEvent);
        sleptBefore = slept;
        if (isNewEvent)
        {
            lastEvent = awake - counted;
            sleptAtEvent = slept;
        }
        return idle;
    }

private:
    Span sleptBefore, sleptAtEvent, lastEvent {};
};

}
