#pragma once

// Moves its content through itself from right to left, again and again, a pixel each 40 ms. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class Marquee : public juce::Component,
                private juce::Timer
{
public:
    void setContentWidth (int width);               // starts from the right edge
    void moveContent (int pixels);                  // out at one side, in at the other

    void resized() override                         { setContentWidth (contentWidth); }

protected:
    void hold (juce::Component& shown)              { addAndMakeVisible (*(content = &shown)); }     // first of all; a member of ours
    void setMoving (bool moving)                    { moving ? startTimer (40) : stopTimer(); }

private:
    void timerCallback() override;

    juce::Component* content = nullptr;
    int contentWidth = 0;
};
