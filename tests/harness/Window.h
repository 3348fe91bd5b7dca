#pragma once

// For tests of components: the message loop, mouse and keys, pictures. Each test has a display and a process of its own.

#include <juce_gui_extra/juce_gui_extra.h>

#include "harness/MessageLoop.h"

namespace test {

void show (juce::Component&, int width, int height);                       // as a window of its own, with the focus

void moveMouse (juce::Component&, juce::Point<float>);
void findRestingMouse (juce::Component&);                                  // it has come under the display's own mouse
void click (juce::Component&, juce::Point<float>, juce::ModifierKeys button = juce::ModifierKeys::leftButtonModifier);
void useDisplay (const juce::String& actions);                              // of xdotool; returns when the program has heard of all
void doubleClick (juce::Component&, juce::Point<float>);                    // the display's own
void drag (juce::Component&, juce::Point<float> from, juce::Point<float> to);
void press (juce::Component& anywhereInTheWindow, const juce::KeyPress&);
bool isAbove (juce::Component& upper, juce::Component& lower);              // both windows, as the window manager stacks them

juce::Image picture (juce::Component&);
bool hasColour (const juce::Image&, juce::Colour, juce::Rectangle<int> area = {});
void keepPicture (const juce::Image&, const juce::String& name);           // into $TEST_PICTURES, for a person to look at

}
