#pragma once

// The two themes with scroll bars drawn as a thin pill without a track, for the formula windows. Message thread.

#include <memory>

#include "widgets/looks/LookAndFeel_S1.h"
#include "widgets/looks/LookAndFeel_S2.h"

void drawPillScrollbar (juce::Graphics&, juce::Rectangle<int> bar, bool vertical, int thumbStart, int thumbSize, bool lit);

template <class Theme>
class ScrollBarSetLookAndFeel final : public Theme
{
public:
    void drawScrollbar (juce::Graphics& g, juce::ScrollBar&, int x, int y, int width, int height, bool vertical,
                        int thumbStart, int thumbSize, bool over, bool down) override
    {
        drawPillScrollbar (g, { x, y, width, height }, vertical, thumbStart, thumbSize, over || down);
    }
};

using ScrollBarSetLookAndFeel_S1 = ScrollBarSetLookAndFeel<LookAndFeel_S1>;
using ScrollBarSetLookAndFeel_S2 = ScrollBarSetLookAndFeel<LookAndFeel_S2>;

std::unique_ptr<juce::LookAndFeel> makeScrollBarLook();          // of the theme in force
