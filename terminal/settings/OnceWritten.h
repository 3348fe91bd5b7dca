#pragma once

// For what is told once a change is on the disk. When it cannot be written, the user hears that instead.

#include <juce_events/juce_events.h>

#include "sys/Writer.h"

inline sys::Written onceWritten (std::function<void()> tell)        // on the message thread; whoever tells may be gone by then
{
    return [tell = std::move (tell)] (std::error_code error)
    {
        if (! error)
            juce::MessageManager::callAsync (tell);
    };
}
