#pragma once

// Asked before the user ends the program. Message thread.

#include "widgets/buttons/CHvButtonVariants.h"

class CExitLoginComponent : public juce::Component
{
public:
    explicit CExitLoginComponent (const juce::String& question);                // for the case that nothing would be lost

    bool hasQuestion() const                    { return question.getText().isNotEmpty(); }

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    CHvButtonEx exitButton, cancelButton;
    juce::ImageComponent picture;
    juce::Label question;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CExitLoginComponent)
};

bool showExitLoginDialog (const juce::String& question);        // the same; true: he ends it, or there was nothing to ask
