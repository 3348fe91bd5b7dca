#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

// Shows one colour; whoever listens to its clicks opens the choice.
class ColorButton : public juce::Button
{
public:
    ColorButton();

    void setColour (juce::Colour);
    using juce::Button::setColour;                              // the framework's colours by id
    juce::Colour getColour() const                              { return colour; }

    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    juce::Colour colour { 0x00000000 };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ColorButton)
};
