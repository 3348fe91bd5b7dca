#pragma once

// A text over as many lines as it needs. Message thread.

#include "widgets/looks/Fonts.h"

class RangeTextComponent final : public juce::Component
{
public:
    RangeTextComponent (juce::Colour background, juce::Colour text, float fontHeight);

    void setText (const juce::String&);
    const juce::String& getText() const                         { return text; }
    int layoutForWidth (int width) const;                       // the height that the text needs
    void paint (juce::Graphics&) override;

private:
    const juce::Colour background, textColour;
    const juce::Font font;
    juce::String text;
};
