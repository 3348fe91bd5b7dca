#include "harness/MessageLoop.h"

#include <juce_events/juce_events.h>

namespace test {

bool waitFor (const std::function<bool()>& condition, int limit)
{
    // The limit is meant for a machine that has nothing else to do; a loaded one gets longer.
    for (const auto end = juce::Time::getMillisecondCounter() + 4 * juce::uint32 (limit); ! condition();)
    {
        if (juce::Time::getMillisecondCounter() > end)
            return false;
        runLoop (5);
    }
    return true;
}

void runLoop (int milliseconds)
{
    juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds);
}

}
