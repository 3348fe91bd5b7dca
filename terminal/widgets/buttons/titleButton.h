#pragma once

// Button in the title row of a chart: a caption, "+" or "-" as pictures, or the one named "zixuan", which adds the shown
// stock to the user's own or removes it. Its caption is the button text, not its name. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class titleButton : public juce::Button
{
public:
    explicit titleButton (const juce::String& name);

    int styleFlags = 1;                                         // bits 0 and 1: lit while it is on

    void paintButton (juce::Graphics&, bool over, bool down) override;
    void lookAndFeelChanged() override;

private:
    juce::Image minus, minusOver, plus, plusOver;
};
