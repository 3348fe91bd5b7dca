#pragma once

// One figure with its name: the value large above the name, or, as the H form, both on one line. Made by the cards that hold
// it. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

struct NameValueItem
{
    juce::Colour valueColour;
    juce::String value;                                         // as shown
    juce::String name;
};

class NameValueComponent : public juce::Component
{
public:
    NameValueComponent();

    void setItem (const NameValueItem&);
    void setJustification (juce::Justification);
    void setBackgroundColour (juce::Colour c)                   { backgroundColour = c; }
    void setInset (int x, int y)                                { insetX = x; insetY = y; }

    void paint (juce::Graphics& g) override                     { g.fillAll (backgroundColour); }
    void resized() override;

protected:
    juce::Label valueLabel, nameLabel;

private:
    juce::Colour backgroundColour;
    int labelGap = 0, insetX = 0, insetY = 0;
};

class NameValueComponentH final : public NameValueComponent
{
public:
    NameValueComponentH();

    void resized() override;
};
