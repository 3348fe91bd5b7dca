#pragma once

// The flat coloured push button of the formula windows. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class CFormulaDrawButton : public juce::TextButton
{
public:
    enum Style { mainButton, otherButton, ownColour };           // the first two are 70 x 30

    explicit CFormulaDrawButton (const juce::String& text, int style = mainButton, int width = 70, int height = 30,
                                 juce::Colour fill = {});

    void setEnable (bool should)                                { setEnabled (should); }
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    const int style;
    const juce::Colour fill;
};
