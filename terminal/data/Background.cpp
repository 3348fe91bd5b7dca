/*
 * Runs work on detached threads and hands a result over only while the message loop is there. The
 * first call makes an EndOfLoop, which JUCE deletes at shutdown; its destructor clears hasLoop
 * under the mutex that the threads hold while they hand over.
 */
#include "data/Background.h"

#include <atomic>
#include <mutex>
#include <thread>

static std::atomic<int> busy { 0 };
static std::mutex handingOver;                  // the message loop does not go meanwhile
static bool hasLoop = false;

struct EndOfLoop final : private juce::DeletedAtShutdown
{
    ~EndOfLoop() override
    {
        const std::lock_guard guard (handingOver);
        hasLoop = false;
    }
};

void runInBackground (std::function<std::function<void()>()> work)
{
    {
        const std::lock_guard guard (handingOver);
        if (! std::exchange (hasLoop, true))
            new EndOfLoop;
    }
    ++busy;
    std::thread ([work = std::move (work)]() mutable
    {
        auto handOver = work();
        // What the work captured goes before the count falls.
        work = nullptr;
        {
            const std::lock_guard guard (handingOver);
            if (hasLoop)
                handOver();
        }
        handOver = nullptr;
        --busy;
    }).detach();
}

bool isBackgroundBusy() noexcept  { return busy > 0; }
