#pragma once

// "关于": the program and the machine that it runs on, to copy for whoever helps. Message thread.

#include <array>

#include "widgets/buttons/CHvButton.h"

class AboutComponent : public juce::Component,
                       private juce::Timer
{
public:
    AboutComponent();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    static constexpr int rowCount = 11;

    void addLabel (juce::Label&, const juce::String& text, float height, juce::Colour, juce::Justification);
    void copyInfo();
    void timerCallback() override;                              // the public address comes later

    juce::ImageComponent logo;
    std::array<juce::Label, rowCount> captions, values;
    CHvButton copyButton;
    juce::Label statementLabel;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (AboutComponent)
};

void showAboutDialog();
