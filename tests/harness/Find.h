#pragma once

// Children of a window by what they are.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

namespace test {

template <class T>
T* find (juce::Component& root, const std::function<bool (T&)>& fits = {})
{
    for (auto* child : root.getChildren())
    {
        if (auto* found = dynamic_cast<T*> (child); found != nullptr && (! fits || fits (*found)))
            return found;
        if (auto* found = find<T> (*child, fits))
            return found;
    }
    return nullptr;
}

inline juce::Button* findButton (juce::Component& root, const juce::String& text)
{
    return find<juce::Button> (root, [&] (juce::Button& button) { return button.getButtonText() == text; });
}

}
