#pragma once

// The border between two panes of a chart while the user drags it. Owned by the chart; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class DragResize
{
public:
    void setPanes (juce::Component* upperPane, juce::Component* lowerPane)
    {
        upper = upperPane;
        lower = lowerPane;
    }

    bool isDragging() const                                     { return lower != nullptr; }

    // Each pane keeps twenty pixels.
    void dragTo (int y)
    {
        static constexpr int least = 20;
        if (upper == nullptr || lower == nullptr || y - least < upper->getY() || y + least > lower->getBottom())
            return;
        upper->setBounds (upper->getBounds().withBottom (y - 1));
        lower->setBounds (lower->getBounds().withTop (y + 1));
    }

private:
    juce::Component::SafePointer<juce::Component> upper, lower;
};
