/*
 * Draws a chart line straight into the pixels of the image behind the graphics context, or strokes
 * it as a path where that is not possible. For the direct way Columns first reduces the points to
 * one vertical span for each pixel column, then blends the spans into each rectangle of the clip.
 * A span is painted in three runs downwards: fading in, full, fading out.
 */
#include "widgets/curve/ChartLine.h"

#include <algorithm>
#include <cmath>

#include "widgets/curve/PaintTarget.h"

namespace {

using Points = std::vector<juce::Point<float>>;

constexpr float thickest = 2;                        // as columns show it well
constexpr float farthest = 1e6f;                     // pixels, above and below: a path with a point beyond is not painted at all

bool isPoint (const juce::Point<float>& p)           { return p.y > noChartPoint; }

void strokeAsPath (juce::Graphics& g, const Points& points, juce::Colour colour, float thickness)
{
    juce::Path path;
    for (size_t i = 0; i < points.size(); ++i)
        if (isPoint (points[i]))
        {
            const auto p = points[i].withY (std::clamp (points[i].y, -farthest, farthest));
            i > 0 && isPoint (points[i - 1]) ? path.lineTo (p) : path.startNewSubPath (p);
        }
    g.setColour (colour);
    g.strokePath (path, juce::PathStrokeType (thickness));
}

// The line in columns of one pixel: from its highest to its lowest place there, fading out towards where it goes on beside it.
class Columns
{
public:
    // An area from 10 with a length of 5 gives first = 9 and seven spans, for columns 9 to 15. 101
    // points across 50 pixels count as close, since 50 < 100.
    Columns (juce::Range<int> area, const Points& points, juce::Point<float> origin)
        : first (area.getStart() - 1), spans (size_t (area.getLength() + 2)),
          arePointsClose (! points.empty() && points.back().x - points.front().x < float (points.size() - 1))
    {
        const float left = origin.x - float (first);
        for (size_t i = 0; i < points.size(); ++i)
        {
            if (! isPoint (points[i]))
                continue;
            const float x = points[i].x + left, y = points[i].y + origin.y;
            // The cast cuts towards zero, so x = -0.5 would land in column 0 without this test.
            if (x >= 0)
                cover (int (x), y);
            if (i + 1 == points.size() || ! isPoint (points[i + 1]))
                continue;
            const float nextX = points[i + 1].x + left, nextY = points[i + 1].y + origin.y;
            // Takes the line's height at each column centre between the two points: from x 3.2 to
            // 5.2 these are 3.5 and 4.5, at shares 0.15 and 0.65 of the way. Two points at the
            // same x have no centre between them, so nothing is divided by zero.
            for (int column = std::max (0, int (x + 0.5f)); column < int (spans.size()) && float (column) + 0.5f < nextX; ++column)
                cover (column, y + (nextY - y) * (float (column) + 0.5f - x) / (nextX - x));
        }
    }

    template <class Pixel> void blendInto (juce::Image::BitmapData& pixels, juce::Rectangle<int> area, juce::PixelARGB colour, float thickness) const
    {
        const float wider = std::max (0.0f, (thickness - 1) / 2);
        // Clamps before the cast, which keeps rows inside the area and huge values out of the int.
        // Rounding picks the first row whose centre is not above y: 7.2 gives 7, 7.6 gives 8.
        const auto rowOf = [&] (float y) { return int (std::clamp (y, float (area.getY()), float (area.getBottom())) + 0.5f); };
        // Over the way to the next column, of which close points cover a part already.
        const auto fade = [this] (float gap) { return arePointsClose || gap <= 0 ? std::max (1.0f, gap) : std::sqrt (1 + gap * gap); };
        for (int column = area.getX(); column < area.getRight(); ++column)
        {
            const auto& span = spans[size_t (column - first)];
            if (span.isEmpty())
                continue;
            // The extra column on either side makes both neighbours valid to read; an empty one is
            // replaced by the span itself and so adds no gap.
            const auto &before = (&span)[-1].isEmpty() ? span : (&span)[-1], &after = (&span)[1].isEmpty() ? span : (&span)[1];
            // A span from 10 to 12 beside one that ends at 6 has a gap of 4 above: it fades over 4
            // rows if the points are close, else over the square root of 17, about 4.12.
            const float above = fade (span.top - std::min (before.bottom, after.bottom)), below = fade (std::max (before.top, after.top) - span.bottom);
            const float top = span.top - above * wider, bottom = span.bottom + below * wider;
            const float highest = std::min ({ span.top, before.top, after.top }) - wider - 1, lowest = std::max ({ span.bottom, before.bottom, after.bottom }) + wider + 1;

            int y = rowOf (std::max (top - above, highest));
            auto* pixel = pixels.getPixelPointer (column, y);
            // y and pixel carry on from one run to the next, so the three calls must stay in this
            // order.
            const auto paint = [&] (float end, float share, float step)
            {
                for (const int last = rowOf (end); y < last; ++y, pixel += pixels.lineStride, share += step)
                    reinterpret_cast<Pixel*> (pixel)->blend (colour, juce::uint32 (share));
            };
            const auto middle = [&] { return float (y) + 0.5f; };
            // The share rises by 255 / above with each row, 63.75 for a fade of 4; the extra half
            // rounds it in the cast.
            paint (top, 255.5f - (top - middle()) / above * 255, 255 / above);
            paint (bottom, 255, 0);
            paint (std::min (bottom + below, lowest), 255.5f - (middle() - bottom) / below * 255, -255 / below);
        }
    }

private:
    struct Span
    {
        bool isEmpty() const                         { return top > bottom; }

        // Starts inside out, so that the span counts as empty and the first y becomes both its top
        // and its bottom.
        float top = farthest, bottom = -farthest;
    };

    void cover (int column, float y)
    {
        if (column >= int (spans.size()))
            return;
        auto& span = spans[size_t (column)];
        span = { std::min (span.top, y), std::max (span.bottom, y) };
    }

    const int first;                                 // column: there is one more on either side of the area
    std::vector<Span> spans;
    const bool arePointsClose;                       // less than a pixel apart
};

}

void drawChartLine (juce::Graphics& g, const Points& points, juce::Colour colour, float thickness)
{
    const auto target = PaintTarget::of (g);
    if (! target || thickness > thickest || (target->image.getFormat() != juce::Image::ARGB && target->image.getFormat() != juce::Image::RGB))
        return strokeAsPath (g, points, colour, thickness);
    const auto all = target->clip.getBounds().getIntersection (target->image.getBounds());
    if (all.isEmpty())
        return;

    // A copy of a juce::Image shares its pixels, so writing through it changes the target.
    auto image = target->image;
    juce::Image::BitmapData pixels (image, juce::Image::BitmapData::readWrite);
    const Columns columns (all.getHorizontalRange(), points, target->origin.toFloat());
    for (const auto& area : target->clip)
        if (image.getFormat() == juce::Image::ARGB)
            columns.blendInto<juce::PixelARGB> (pixels, area.getIntersection (all), colour.getPixelARGB(), thickness);
        else
            columns.blendInto<juce::PixelRGB> (pixels, area.getIntersection (all), colour.getPixelARGB(), thickness);
}
