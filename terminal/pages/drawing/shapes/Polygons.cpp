// Rectangles with and without figures of their bars, triangle, parallelogram, and the wave patterns.

#include <cmath>

#include "pages/drawing/shapes/Tool.h"

void draw::rectangle (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto a = s.at (0), b = s.at (1), c = Point (a.x, b.y), d = Point (b.x, a.y);
    f.add (a, c);
    f.add (a, d);
    f.add (c, b);
    f.add (d, b);
}

void draw::triangle (Sketch& s, Figure& f)
{
    segment (s, f);

    if (s.count() > 2)
    {
        f.add (s.at (0), s.at (2));
        f.add (s.at (1), s.at (2));
    }
}

void draw::parallelogram (Sketch& s, Figure& f)
{
    segment (s, f);

    if (s.count() > 2)
    {
        const auto last = s.at (0) + (s.at (2) - s.at (1));
        f.add (s.at (1), s.at (2));
        f.add (s.at (2), last);
        f.add (last, s.at (0));
    }
}

void draw::timeSpace (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    rectangle (s, f);
    for (auto& side : f.strokes)
        if (side.line.getStartY() == side.line.getEndY())
            side.pen = Figure::dashed;

    const auto a = s.at (0), b = s.at (1);
    const float right = std::max (a.x, b.x), height = s.font.getHeight(), step = s.barStep();
    const auto write = [&] (const juce::String& label, float x, float y, float room)
    {
        f.write (label, { x, y, s.font.getStringWidthFloat (label) + room, height }, juce::Justification::centred);
    };

    if (step > 0)
    {
        const auto label = juce::String (int (std::abs (a.x - b.x) / step + 0.5f)) + "(T)";
        write (label, (a.x + b.x - s.font.getStringWidthFloat (label)) / 2.0f, std::min (a.y, b.y), 2.0f);
    }

    const double change = s.price (1) - s.price (0);
    const bool isDown = b.y > a.y;
    write (text ("%.2f", change), right, isDown ? a.y : a.y - height, 2.0f);

    if (s.price (0) != 0)
        write (text ("%.2f%%", change / s.price (0) * 100.0), right, isDown ? b.y - height : b.y, 2.0f);
}

//======================================================================================================================

void arrange::fitHeight (Sketch& s, int)
{
    if (s.count() < 2)
        return;

    const auto bars = s.barsBetween (0, 1);
    if (bars.empty())
        return;

    float top = bars[0].highPoint.y, bottom = bars[0].lowPoint.y;
    for (const auto& bar : bars)
    {
        top = std::min (top, bar.highPoint.y);
        bottom = std::max (bottom, bar.lowPoint.y);
    }

    const int left = s.at (0).x <= s.at (1).x ? 0 : 1;
    s.points[size_t (left)].y = top;
    s.points[size_t (1 - left)].y = bottom;
}

void draw::box (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    arrange::fitHeight (s, -1);                                 // the bars may have changed since
    rectangle (s, f);

    const auto bars = s.barsBetween (0, 1);
    if (bars.size() < 2)
        return;

    double sum = 0;
    for (const auto& bar : bars)
        sum += bar.close;

    const auto priceAt = [&] (float y)
    {
        KeyPoint point (bars.front().highPoint.x, y);
        s.chart.snapKeyPoint (point, false);
        return point.Price;
    };
    const float top = std::min (s.at (0).y, s.at (1).y), bottom = std::max (s.at (0).y, s.at (1).y);
    const double high = priceAt (top), low = priceAt (bottom), first = bars.front().close;

    if (first == 0 || low == 0)
        return;

    const auto label = juce::String::fromUTF8 ("K线:") + juce::String (int (bars.size()))
                     + juce::String::fromUTF8 (" 涨跌幅") + text ("%.2f%%", (bars.back().close - first) / first * 100.0)
                     + juce::String::fromUTF8 (" 振幅") + text ("%.2f%%", (high - low) / low * 100.0)
                     + juce::String::fromUTF8 (" 均") + text ("%.2f", sum / double (bars.size()));
    const juce::Rectangle<float> below (std::min (s.at (0).x, s.at (1).x), bottom, std::ceil (s.font.getStringWidthFloat (label)) + 1.0f, s.font.getHeight());

    // The lowest low of all stands at the chart's edge: the text then moves into the box.
    f.write (label, below.intersects (s.area.expanded (1.0f)) ? below.constrainedWithin (s.area) : below);
}

//======================================================================================================================

void draw::polyline (Sketch& s, Figure& f)
{
    for (int i = 1; i < s.count(); ++i)
        f.add (s.at (i - 1), s.at (i));
}

// The user draws the first wave; each further corner lies as far to the right, and so many units higher or lower.
static void addWaves (Sketch& s, float units, std::initializer_list<float> moves)
{
    const auto first = s.at (0), second = s.at (1), wave = second - first;
    auto corner = second;

    for (float move : moves)
    {
        corner += Point (wave.x, move * wave.y / units);
        KeyPoint point (corner.x, corner.y);
        s.chart.snapKeyPoint (point, true);
        if (s.isPreview || ! point.isPlaced())
            point = KeyPoint (corner.x, corner.y);
        s.points.push_back (point);
    }
}

void arrange::addThreeWaves (Sketch& s)                         { addWaves (s, 4.0f, { -3, 5 }); }
void arrange::addFiveWaves (Sketch& s)                          { addWaves (s, 3.0f, { -2, 5, -1, 3 }); }
void arrange::addEightWaves (Sketch& s)                         { addWaves (s, 3.0f, { -2, 5, -1, 3, -5, 3, -4 }); }
void arrange::addHeadAndShoulders (Sketch& s)                   { addWaves (s, 1.0f, { -1, 2, -2, 1, -1 }); }
void arrange::addDoubleTop (Sketch& s)                          { addWaves (s, 1.0f, { -1, 1, -1 }); }
