#pragma once

// What an opened option offers, in a panel below it that points at it. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class ValuePanel : public juce::Component
{
public:
    virtual int layoutForWidth (int width) = 0;                 // the height that it needs; 0: nothing to show
    void setArrowFrom (juce::Rectangle<int> option);            // in the parent's coordinates
    void paint (juce::Graphics&) override;

protected:
    static constexpr int arrowHeight = 10;

private:
    int arrowX = 0;
};
