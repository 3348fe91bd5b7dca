/*
 * Messages are logged, then handed to the one listener, or kept in a list until a listener is set,
 * which gets them in order. One lock guards both, and the listener is called while it is held.
 */
#include "sys/Notice.h"

#include <mutex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "sys/Log.h"

namespace sys {

// Recursive, because tellOnce holds it while it calls tellUser.
static std::recursive_mutex noticeLock;
static std::vector<std::string> untold;                // for the listener
static std::function<void (const std::string&)> listener;

void tellUser (const std::string& text)
{
    const std::lock_guard guard (noticeLock);
    logInfo (text);
    if (listener != nullptr)
        listener (text);
    else
        untold.push_back (text);
}

void tellOnce (const std::string& text)
{
    static std::set<std::string> told;
    const std::lock_guard guard (noticeLock);
    if (told.insert (text).second)
        tellUser (text);
}

void onTellUser (std::function<void (const std::string&)> newListener)
{
    const std::lock_guard guard (noticeLock);
    listener = std::move (newListener);
    if (listener != nullptr)
        for (const auto& text : std::exchange (untold, {}))
            listener (text);
}

}
