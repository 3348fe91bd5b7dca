#pragma once

// A check box or switch drawn from three pictures that its owner hands over. Message thread.

#include <memory>

#include "widgets/buttons/Ticked.h"

class CToggleButton : public TickBox
{
public:
    CToggleButton (const juce::Image& on, const juce::Image& off, const juce::Image& offHover, const juce::String& text);

    void setFont (const juce::Font&);
    void paintButton (juce::Graphics&, bool over, bool down) override;

    juce::String subText;                       // small, at the bottom right
    int textGap = 4;

private:
    const juce::Image onImage, offImage, offHoverImage;
    juce::Font font, smallFont;
};

std::shared_ptr<CToggleButton> makeCToggleButton (const juce::Image& on, const juce::Image& off, const juce::Image& offHover, const juce::String& text);
