#pragma once

// The pixels behind a graphics context, for those who paint a great deal: everything else draws with the context itself.
// Empty where it does not paint into memory pixel by pixel. Valid until the caller returns; message thread.

#include <optional>

#include <juce_gui_basics/juce_gui_basics.h>

struct PaintTarget
{
    static std::optional<PaintTarget> of (juce::Graphics&);

    juce::Image image;
    juce::Point<int> origin;                                    // of the context, in the image
    juce::RectangleList<int> clip;                              // in the image
    juce::Colour colour;                                        // to paint with
};
