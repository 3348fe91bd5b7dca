/*
 * Fills rectangles by writing pixel values into the image behind the context, for each part of its
 * clip, and falls back to the context's own fillRect. frame and dashes break their shapes into
 * rectangles for fill.
 */
#include "widgets/curve/PixelFill.h"

#include <algorithm>

PixelFill::PixelFill (juce::Graphics& context) : g (context), target (PaintTarget::of (context))
{
    if (! target || target->image.getFormat() != juce::Image::ARGB)
        return;
    auto image = target->image;
    pixels.emplace (image, juce::Image::BitmapData::readWrite);
}

void PixelFill::fill (juce::Rectangle<int> area, juce::Colour colour)
{
    // The fast way overwrites whole 32-bit pixels without blending, so only opaque colours may
    // take it.
    if (! pixels || ! colour.isOpaque() || pixels->pixelStride != sizeof (juce::uint32))
    {
        g.setColour (colour);
        g.fillRect (area);
        return;
    }
    const auto value = colour.getPixelARGB().getNativeARGB();
    for (const auto& part : target->clip)
    {
        const auto shown = part.getIntersection (area + target->origin);
        auto* row = shown.isEmpty() ? nullptr : pixels->getPixelPointer (shown.getX(), shown.getY());
        for (int rows = shown.getHeight(); --rows >= 0; row += pixels->lineStride)
            std::fill_n (reinterpret_cast<juce::uint32*> (row), shown.getWidth(), value);
    }
}

void PixelFill::frame (juce::Rectangle<int> area, juce::Colour colour)
{
    // Each strip is cut off before the next is taken, so corners are painted once: 5 by 4 gives
    // strips of 5, 5, 2 and 2 pixels.
    for (const auto& side : { area.removeFromTop (1), area.removeFromBottom (1), area.removeFromLeft (1), area.removeFromRight (1) })
        fill (side, colour);
}

void PixelFill::dashes (int left, int right, int y, int on, int off, juce::Colour colour)
{
    const auto clip = g.getClipBounds();
    // Skips whole periods, which keeps the pattern in step: left 0, on 3, off 2 and a clip from 12
    // start at x 10.
    const int first = juce::jmax (0, clip.getX() - left) / (on + off);
    for (int x = left + first * (on + off); x < juce::jmin (right, clip.getRight()); x += on + off)
        fill ({ x, y, juce::jmin (on, right - x), 1 }, colour);
}
