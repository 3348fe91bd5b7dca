#pragma once

// The one way from another thread to an owner on the message thread. The owner holds a std::shared_ptr<void>, made with
// it, as its token of life; a call that arrives after its end is dropped.

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include <juce_events/juce_events.h>

#include "mdlink/types.h"

template <class F>
void callOwner (std::weak_ptr<void> owner, F f)
{
    if (owner.expired())
        return;
    juce::MessageManager::callAsync ([owner = std::move (owner), f = std::move (f)]() mutable
    {
        if (const auto alive = owner.lock())
            f();
    });
}

// For calls of mdlink: the answer is copied, then handed over as above.
inline mdlink::ServiceCallback bindReplyToMessageThread (std::weak_ptr<void> owner,
    std::function<void (std::string answer, std::string second, mdlink::getter_indicator)> f)
{
    return [owner = std::move (owner), f = std::move (f)] (const std::string& answer, const std::string& second,
                                                           mdlink::getter_indicator indicator)
    {
        callOwner (owner, [f, answer, second, indicator] { f (answer, second, indicator); });
    };
}
