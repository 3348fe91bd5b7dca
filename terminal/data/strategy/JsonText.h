#pragma once

// The documents of a strategy as text: the keys stay in the order in which they are given.

#include <initializer_list>
#include <utility>

#include <juce_core/juce_core.h>

inline juce::var jsonObject (std::initializer_list<std::pair<const char*, juce::var>> properties)
{
    auto* object = new juce::DynamicObject();
    for (const auto& [key, value] : properties)
        object->setProperty (key, value);
    return object;
}

inline juce::String jsonText (const juce::var& document)   { return juce::JSON::toString (document, false, 20); }
