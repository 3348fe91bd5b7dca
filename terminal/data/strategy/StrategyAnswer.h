#pragma once

// Who asks the strategy services, and what they say. Message thread.

#include <optional>
#include <string>

#include <juce_core/juce_core.h>

struct StrategyUser { std::string id, name, token; };
std::optional<StrategyUser> strategyUser();                     // none before the first sign-in; a visitor is one too

struct StrategyAnswer
{
    explicit StrategyAnswer (const std::string& text);

    bool isAccepted() const     { return isReadable && code == 0; }

    bool isReadable = false;                                    // false: nobody knows what became of the request
    int code = 0;
    juce::String message;
    juce::var data;
};
