#pragma once

// "确定要退出程序吗？", before the program signs out and ends. Message thread.

#include "widgets/buttons/CHvButtonVariants.h"

class CExitLoginComponent : public juce::Component
{
public:
    CExitLoginComponent();

    void paint (juce::Graphics& g) override     { g.fillAll (juce::Colours::white); }
    void resized() override;

private:
    CHvButtonEx exitButton, cancelButton;
    juce::ImageComponent picture;
    juce::Label question;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (CExitLoginComponent)
};

int showExitLoginDialog();                                      // 0: the user stays; else the program is ending
