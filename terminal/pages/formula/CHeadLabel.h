#pragma once

// The two tabs above the trees of the formula manager. Message thread.

#include <functional>

#include <juce_gui_basics/juce_gui_basics.h>

class CHeadLabel final : public juce::Component
{
public:
    std::function<void (int tab)> tabChosen;                     // another one than before
    int getCurrentTab() const                                    { return current; }

    void paint (juce::Graphics&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override            { setHovered (-1); }

private:
    static constexpr int tabWidth = 100;
    static int tabAt (juce::Point<int> at)                       { return at.x >= 0 && at.x < 2 * tabWidth ? at.x / tabWidth : -1; }
    void setHovered (int tab);

    int current = 0, hovered = -1;
};
