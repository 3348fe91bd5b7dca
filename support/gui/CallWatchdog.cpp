#include "sys/gui/CallWatchdog.h"

namespace sys::gui {

CallWatchdog::CallWatchdog (std::chrono::milliseconds p, std::function<void()> h)
    : patience (p), help (std::move (h)), thread ([this] { run(); })
{
}

CallWatchdog::~CallWatchdog()
{
    { const std::lock_guard hold (lock); ended = true; }
    wake.notify_all();
    thread.join();
}

void CallWatchdog::begin()
{
    { const std::lock_guard hold (lock); waiting = true; hadToHelp = false; ++calls; }
    wake.notify_all();
}

bool CallWatchdog::end()
{
    const std::lock_guard hold (lock);
    waiting = false;
    return ! hadToHelp;
}

void CallWatchdog::run()
{
    std::unique_lock hold (lock);
    while (! ended)
    {
        wake.wait (hold, [this] { return ended || waiting; });
        const auto watched = calls;              // calls that follow each other closely are not one long call
        if (ended || wake.wait_for (hold, patience, [&] { return ended || ! waiting || calls != watched; }))
            continue;
        hadToHelp = true;
        hold.unlock();
        help();
        hold.lock();
    }
}

}
