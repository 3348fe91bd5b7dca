#include "sys/Notice.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "sys/Log.h"

namespace sys {

static std::recursive_mutex noticeLock;
static std::vector<std::string> told;
static std::function<void (const std::string&)> listener;

void tellUser (const std::string& text)
{
    const std::lock_guard guard (noticeLock);
    if (std::find (told.begin(), told.end(), text) != told.end())
        return;
    logInfo (text);
    told.push_back (text);
    if (listener != nullptr)
        listener (text);
}

void onTellUser (std::function<void (const std::string&)> newListener)
{
    const std::lock_guard guard (noticeLock);
    listener = std::move (newListener);
    if (listener != nullptr)
        for (const auto& text : told)
            listener (text);
}

}
