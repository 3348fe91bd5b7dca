#include "pages/drawing/shapes/SlantedLines.h"

#include <cmath>

#include "widgets/curve/PaintTarget.h"

// Walks along the line's longer side; each pixel takes as much colour as the line covers of it.
template <class Pixel>
static void drawPixels (juce::Image::BitmapData& pixels, juce::Rectangle<int> clip, const juce::Line<float>& line, float thickness, juce::PixelARGB colour)
{
    const bool isSteep = std::abs (line.getEndY() - line.getStartY()) > std::abs (line.getEndX() - line.getStartX());
    auto a = isSteep ? juce::Point<float> (line.getStartY(), line.getStartX()) : line.getStart();
    auto b = isSteep ? juce::Point<float> (line.getEndY(), line.getEndX()) : line.getEnd();

    if (a.x > b.x)
        std::swap (a, b);
    if (a.x == b.x)
        return;

    const auto along = isSteep ? clip.getVerticalRange() : clip.getHorizontalRange(), across = isSteep ? clip.getHorizontalRange() : clip.getVerticalRange();
    const float slope = (b.y - a.y) / (b.x - a.x), half = thickness * 0.5f * std::sqrt (1.0f + slope * slope);
    const int first = std::max (along.getStart(), int (std::floor (a.x))), end = std::min (along.getEnd(), int (std::ceil (b.x)));

    for (int i = first; i < end; ++i)
    {
        const float part = std::min (b.x, float (i + 1)) - std::max (a.x, float (i)), middle = a.y + slope * (float (i) + 0.5f - a.x);
        const int last = std::min (across.getEnd(), int (std::ceil (middle + half)));

        for (int j = std::max (across.getStart(), int (std::floor (middle - half))); j < last; ++j)
        {
            const float cover = part * (std::min (middle + half, float (j + 1)) - std::max (middle - half, float (j)));
            auto* pixel = reinterpret_cast<Pixel*> (isSteep ? pixels.getPixelPointer (j, i) : pixels.getPixelPointer (i, j));
            pixel->blend (colour, juce::uint32 (juce::jlimit (0.0f, 1.0f, cover) * 255.0f + 0.5f));
        }
    }
}

void drawSlantedLines (juce::Graphics& g, const std::vector<juce::Line<float>>& lines, juce::Colour colour, float thickness)
{
    if (lines.empty())
        return;

    auto target = PaintTarget::of (g);
    const auto format = target ? target->image.getFormat() : juce::Image::UnknownFormat;

    if (format != juce::Image::ARGB && format != juce::Image::RGB)
    {
        juce::Path path;
        for (const auto& line : lines)
            path.addLineSegment (line, thickness);
        g.setColour (colour);
        return g.fillPath (path);
    }

    juce::Image::BitmapData pixels (target->image, juce::Image::BitmapData::readWrite);
    const auto pixelColour = colour.getPixelARGB();
    const auto origin = target->origin.toFloat();

    for (const auto& area : target->clip)
        for (const auto& line : lines)
        {
            const juce::Line<float> placed (line.getStart() + origin, line.getEnd() + origin);
            const auto clip = area.getIntersection (target->image.getBounds());
            format == juce::Image::ARGB ? drawPixels<juce::PixelARGB> (pixels, clip, placed, thickness, pixelColour)
                                        : drawPixels<juce::PixelRGB> (pixels, clip, placed, thickness, pixelColour);
        }
}
