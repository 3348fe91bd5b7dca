#pragma once

// Moves of the mouse are also told when something changes under it. Keeps them from taking a chart's cross-hair away from the
// keys. Owned by what has the cross-hair; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class RestingMouse
{
public:
    void look()                                      { seen = juce::Desktop::getMousePosition(); }       // wherever it rests now

    bool hasMoved (const juce::MouseEvent& event)
    {
        const auto at = event.getScreenPosition();
        if (at == told || at == seen)
            return false;
        told = seen = at;
        return true;
    }

private:
    juce::Point<int> told { -1, -1 }, seen { -1, -1 };
};
