#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

// A small triangle without background. Direction: 0.25 points down, 0.75 up.
class CArrowButton : public juce::Button
{
public:
    CArrowButton (const juce::String& name, float direction);
    void resized() override;
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    juce::Path triangle;
    const float direction;
};
