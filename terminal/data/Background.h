#pragma once

// For what waits in place, for a service or for the system: `work` runs on a thread of its own, its owner gets the result on the
// message thread. Nobody waits for these threads, not even the end of the program: what comes after the message loop is dropped,
// and main ends the process before it takes down what they use.

#include "data/Answer.h"

// On the thread: `work` takes its time and returns what hands the result over at once.
void runInBackground (std::function<std::function<void()>()> work);
bool isBackgroundBusy() noexcept;

template <class Work, class Done>
void inBackground (std::weak_ptr<void> owner, Work work, Done done)
{
    runInBackground ([owner = std::move (owner), work = std::move (work), done = std::move (done)]() mutable -> std::function<void()>
    {
        return [owner = std::move (owner), done = std::move (done), result = work()]() mutable
        {
            callOwner (std::move (owner), [done = std::move (done), result = std::move (result)] { done (result); });
        };
    });
}
