#pragma once

// For what waits in place, for a service or for the system: `work` runs on a thread of its own, its owner gets the result on the
// message thread.

#include <thread>

#include "data/Answer.h"

template <class Work, class Done>
void inBackground (std::weak_ptr<void> owner, Work work, Done done)
{
    std::thread ([owner = std::move (owner), work = std::move (work), done = std::move (done)]
                 { callOwner (owner, [done, result = work()] { done (result); }); }).detach();
}
