#include "sys/Clock.h"

#include <X11/Xlib.h>
#include <X11/extensions/scrnsaver.h>

#include <ctime>
#include <memory>
#include <mutex>
#include <shared_mutex>

namespace sys {

static std::shared_mutex lock;
static std::function<std::int64_t()> clock;

std::int64_t now()
{
    const std::shared_lock guard (lock);
    return clock ? clock() : static_cast<std::int64_t> (std::time (nullptr));
}

void useClock (std::function<std::int64_t()> other)
{
    const std::unique_lock guard (lock);
    clock = std::move (other);
}

static IdleTime::Span sinceStart (clockid_t which)
{
    timespec time {};
    clock_gettime (which, &time);
    return std::chrono::duration_cast<IdleTime::Span> (std::chrono::seconds (time.tv_sec) + std::chrono::nanoseconds (time.tv_nsec));
}

static IdleTime::Span awake()   { return sinceStart (CLOCK_MONOTONIC); }
static IdleTime::Span slept()   { return sinceStart (CLOCK_BOOTTIME) - awake(); }

std::optional<std::chrono::milliseconds> timeWithoutInput()
{
    static std::mutex one;
    static Display* display = nullptr;                  // own connection: the framework's may be busy or not there yet
    const std::lock_guard guard (one);
    if (display == nullptr)
        display = XOpenDisplay (nullptr);
    int event = 0, error = 0;
    if (display == nullptr || ! XScreenSaverQueryExtension (display, &event, &error))
        return {};
    const std::unique_ptr<XScreenSaverInfo, int (*) (void*)> info (XScreenSaverAllocInfo(), XFree);
    if (info == nullptr || ! XScreenSaverQueryInfo (display, DefaultRootWindow (display), info.get()))
        return {};
    return std::chrono::milliseconds (info->idle);
}

std::optional<std::chrono::milliseconds> idleTime()
{
    static std::mutex one;
    static IdleTime idle (slept());
    const std::lock_guard guard (one);
    const auto counted = timeWithoutInput();
    return counted ? std::optional (idle.look (*counted, awake(), slept())) : std::nullopt;
}

}
