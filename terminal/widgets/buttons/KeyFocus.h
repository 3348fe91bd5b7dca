#pragma once

// For those who use the keyboard. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

// Around what the next key goes to inside of `parent`, where no caret tells it. To be painted over its children.
void paintFocusFrame (juce::Graphics&, juce::Component& parent);

// Space presses the button that has the keys, as Return does.
bool pressButton (const juce::KeyPress&, const juce::Component& parent);

// Tab leads through these in this order, then to whatever is beside them: to the button that confirms before the one left of it.
void setTabOrder (std::initializer_list<juce::Component*>);

// Scrolls the viewport around it as far as needed.
void bringIntoView (juce::Component&);
