#pragma once

// The licence of the program, to read. Message thread.

#include "pages/login/LongText.h"
#include "widgets/buttons/Ticked.h"

class ProtocolComponent : public juce::Component
{
public:
    ProtocolComponent (bool agreed, const juce::String& title, const juce::String& fileName);      // a file of "system"

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress& key) override        { return text.keyPressed (key); }       // of its neighbours, too

private:
    LongText text { juce::Colours::black, juce::Colour (0xff9c9fa9) };
    TickBox agreeBox;
    const juce::String title;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ProtocolComponent)
};

void showProtocolDialog (bool agreed);
