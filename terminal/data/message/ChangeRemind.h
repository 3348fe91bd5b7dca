#pragma once

// The reminder that a change report is due. Asked after each sign-in; message thread.

#include <functional>
#include <memory>

#include <juce_core/juce_core.h>

struct ChangeRemind
{
    juce::String content, companyName, dateStr;
};

// `show` comes only when there is something to remind of, and the owner and the user are still the same.
void requestChangeRemind (std::weak_ptr<void> owner, std::function<void (const ChangeRemind&)> show);
