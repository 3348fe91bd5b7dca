#pragma once

// Questions to the services about the signed-in user. Message thread.

#include <functional>
#include <memory>
#include <string>

#include <juce_core/juce_core.h>

#include "mdlink/types.h"

using UserRequest = std::function<void (const std::string& userId, const std::string& userName, const std::string& token, const mdlink::ServiceCallback&)>;

// The answer comes once, as JSON: void when it is empty, undefined when it cannot be read; not when the owner has gone or
// another user has signed in. False: nobody is signed in, nothing was asked.
bool askForUser (std::weak_ptr<void> owner, const UserRequest&, std::function<void (const juce::var& reply, mdlink::getter_indicator)>);
