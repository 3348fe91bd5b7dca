#pragma once

// Frees a call that would wait for ever: once one has taken longer than `patience`, `help` is called from another thread.

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace sys::gui {

class CallWatchdog
{
public:
    CallWatchdog (std::chrono::milliseconds patience, std::function<void()> help);
    ~CallWatchdog();

    template <typename Call> bool guard (Call&& call)            // false: it had to be freed
    {
        begin();
        call();
        return end();
    }

private:
    void begin();
    bool end();
    void run();

    const std::chrono::milliseconds patience;
    const std::function<void()> help;
    std::mutex lock;
    std::condition_variable wake;
    unsigned calls = 0;
    bool waiting = false, hadToHelp = false, ended = false;
    std::thread thread;
};

}
