#pragma once

// Tab of the indicator strip: its right edge is slanted, and the next tab reaches under it. Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class TrapezoidBtn : public juce::TextButton
{
public:
    explicit TrapezoidBtn (const juce::String& text);

    int getIdealWidth() const;
    bool hitTest (int x, int y) override;
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    juce::Path makeShape() const;
};
