#pragma once

// A button that shows a choice: Space changes it, Return is left to the dialog, which it answers. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

template <class Button>
struct Ticked : Button
{
    using Button::Button;
    bool keyPressed (const juce::KeyPress&) override            { return false; }
};

using TickBox = Ticked<juce::ToggleButton>;
