#pragma once

// A check box made of three pictures. Its owner reads the state. Message thread.

#include <array>

#include <juce_gui_basics/juce_gui_basics.h>

class CCheckBox final : public juce::Component
{
public:
    enum State { checked, hovered, unchecked };

    // Names of pictures; without one, nothing is drawn in that state.
    CCheckBox (const juce::String& checkedImage, const juce::String& hoveredImage, const juce::String& uncheckedImage);

    void setState (int);
    int getState() const                                { return state; }

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    const std::array<juce::Image, 3> images;
    int state = unchecked;
};
