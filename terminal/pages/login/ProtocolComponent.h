#pragma once

// The licence of the program, to read. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class ProtocolComponent : public juce::Component
{
public:
    ProtocolComponent (bool agreed, const juce::String& title, const juce::String& fileName);      // a file of "system"

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::TextEditor text;
    juce::ToggleButton agreeBox;
    const juce::String title;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ProtocolComponent)
};

void showProtocolDialog (bool agreed);
