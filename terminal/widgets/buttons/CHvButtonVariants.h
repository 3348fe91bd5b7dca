#pragma once

// Buttons that share CHvButton's text and data and paint themselves otherwise. Message thread.

#include <array>

#include "widgets/buttons/CHvButton.h"

// Shows being pressed; its outline lights up only while it is toggled on.
class CHvButtonEx : public CHvButton
{
public:
    explicit CHvButtonEx (const juce::String& text) : CHvButton (text) {}
    void paintButton (juce::Graphics&, bool over, bool down) override;
    void drawButtonText (juce::Graphics&, juce::Button&, bool over, bool down) override;
};

class GradientHvButton : public CHvButton
{
public:
    using CHvButton::CHvButton;
    using Pair = std::array<juce::Colour, 2>;                   // from left to right
    void setGradientColours (Pair normal, Pair over, Pair down);
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    Pair normalPair, overPair, downPair;
};

// Black, with a line below its text while it is toggled on.
class ToggleUnderlineButton : public CHvButton
{
public:
    using CHvButton::CHvButton;
    void paintButton (juce::Graphics&, bool over, bool down) override;
};

// Text beside a picture that listens to the mouse with it.
class CImageHvBtn : public CHvButton
{
public:
    CImageHvBtn (const juce::Image& normal, const juce::Image& hover, const juce::String& text, bool imageFirst);
    void resized() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;

private:
    std::shared_ptr<juce::ImageComponent> picture;
    juce::Image normalImage, hoverImage;
    const bool imageFirst;
};
