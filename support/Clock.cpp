#include "sys/Clock.h"

#include <gio/gio.h>

#include <X11/Xlib.h>
#include <X11/extensions/sync.h>

#include <cstdlib>
#include <ctime>
#include <mutex>
#include <shared_mutex>
#include <string_view>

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

// Within Wayland only the desktop hears of all programs; GNOME tells. None: another desktop.
static GDBusProxy* findDesktop()
{
    if (std::getenv ("WAYLAND_DISPLAY") == nullptr)
        return nullptr;
    const char* const name = "org.gnome.Mutter.IdleMonitor";
    auto* found = g_dbus_proxy_new_for_bus_sync (G_BUS_TYPE_SESSION, G_DBUS_PROXY_FLAGS_DO_NOT_LOAD_PROPERTIES, nullptr,
                                                 name, "/org/gnome/Mutter/IdleMonitor/Core", name, nullptr, nullptr);
    return found != nullptr && g_dbus_proxy_get_name_owner (found) != nullptr ? found : nullptr;
}

static std::optional<std::chrono::milliseconds> askDesktop (GDBusProxy* desktop)
{
    constexpr int patience = 100;
    auto* answer = g_dbus_proxy_call_sync (desktop, "GetIdletime", nullptr, G_DBUS_CALL_FLAGS_NONE, patience, nullptr, nullptr);
    if (answer == nullptr)
        return {};
    guint64 idle = 0;
    g_variant_get (answer, "(t)", &idle);
    g_variant_unref (answer);
    return std::chrono::milliseconds (idle);
}

static XSyncCounter findIdleCounter (Display* display)
{
    XSyncCounter found = None;
    int event = 0, error = 0, major = 0, minor = 0, count = 0;
    if (XSyncQueryExtension (display, &event, &error) && XSyncInitialize (display, &major, &minor))
        if (auto* counters = XSyncListSystemCounters (display, &count))
        {
            for (int i = 0; i < count; ++i)
                if (std::string_view (counters[i].name) == "IDLETIME")
                    found = counters[i].counter;
            XSyncFreeSystemCounterList (counters);
        }
    return found;
}

// Where X runs within Wayland, it hears only of what X programs get.
static std::optional<std::chrono::milliseconds> askDisplay()
{
    static auto* const display = XOpenDisplay (nullptr);        // own connection: the framework's may be busy or not there yet
    static const auto counter = display != nullptr ? findIdleCounter (display) : None;
    XSyncValue idle {};
    if (counter == None || ! XSyncQueryCounter (display, counter, &idle))
        return {};
    return std::chrono::milliseconds (std::int64_t (XSyncValueHigh32 (idle)) << 32 | XSyncValueLow32 (idle));
}

// One of them for good: their counts differ.
std::optional<std::chrono::milliseconds> timeWithoutInput()
{
    static std::mutex one;
    const std::lock_guard guard (one);
    static auto* const desktop = findDesktop();
    return desktop != nullptr ? askDesktop (desktop) : askDisplay();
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
