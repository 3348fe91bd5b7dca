#include "harness/MessageLoop.h"

#include <juce_events/juce_events.h>

namespace test {

bool waitFor (const std::function<bool()>& condition, int limit)
{
    // The limit is meant for a machine that has nothing else to do; a loaded one gets longer, and with a sanitizer everything is slow.
    static const int patience = 4 * std::max (1, juce::SystemStats::getEnvironmentVariable ("PATIENCE", {}).getIntValue());
    for (const auto end = juce::Time::getMillisecondCounter() + juce::uint32 (patience * limit); ! condition();)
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
