#pragma once

// A choice that acts when it is pressed and never changes by itself: it shows what its owner says is chosen. While it is on,
// a mark in its corner may have a meaning of its own. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "pictures/Pictures.h"

class CornerButton : public juce::ToggleButton
{
public:
    static constexpr int cornerSize = 15;

    explicit CornerButton (pictures::Id);

    void mouseDown (const juce::MouseEvent&) override;
    bool keyPressed (const juce::KeyPress&) override;           // Delete presses the corner

protected:
    virtual bool isCornerShown() const = 0;
    virtual bool pressCorner() = 0;                             // false: the same as a press anywhere else
    void drawCorner (juce::Graphics&);

private:
    juce::Rectangle<int> getCorner() const      { return getLocalBounds().removeFromBottom (cornerSize).removeFromRight (cornerSize); }

    juce::Image mark;
};
