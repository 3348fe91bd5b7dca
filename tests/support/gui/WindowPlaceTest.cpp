#include <gtest/gtest.h>

#include "harness/Window.h"
#include "sys/gui/WindowOrder.h"

// The framework may take the corner of the screen for the place of a window that has just been opened.
TEST (WindowPlace, HoldsWhileTheWindowOpens)
{
    juce::DocumentWindow window ("window", juce::Colours::white, 0);
    window.setBounds (300, 200, 400, 300);
    sys::gui::keepPlaceWhileOpening (window);
    window.setVisible (true);
    window.setTopLeftPosition (0, 0);
    EXPECT_EQ (window.getPosition(), juce::Point<int> (300, 200));
    window.setTopLeftPosition (310, 220);                       // the program's own choice
    window.setTopLeftPosition (0, 0);
    EXPECT_EQ (window.getPosition(), juce::Point<int> (310, 220));
}
