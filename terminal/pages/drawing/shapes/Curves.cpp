// Ellipses and arcs, parabolas, sine and spiral.

#include <cmath>

#include "pages/drawing/shapes/Tool.h"

// F is its upper or lower vertex, C its left or right one.
static juce::Rectangle<float> ellipseOf (Point f, Point c)
{
    return juce::Rectangle<float> (2.0f * std::abs (f.x - c.x), 2.0f * std::abs (f.y - c.y)).withCentre ({ f.x, c.y });
}

static juce::Rectangle<float> scaled (juce::Rectangle<float> r, float ratio)
{
    return r.reduced (r.getWidth() / 2.0f * (1.0f - ratio), r.getHeight() / 2.0f * (1.0f - ratio));
}

void draw::ellipse (Sketch& s, Figure& f)
{
    if (s.count() > 1 && s.at (0).x != s.at (1).x && s.at (0).y != s.at (1).y)
        f.ovals.push_back ({ ellipseOf (s.at (0), s.at (1)), {} });
}

// Half an ellipse through both points: the half on the second one's side of the axis through the first.
void draw::arc (Sketch& s, Figure& f)
{
    if (s.count() < 2 || s.at (0).x == s.at (1).x || s.at (0).y == s.at (1).y)
        return;

    const auto first = s.at (0), second = s.at (1);
    const bool isAbove = second.y < first.y, isRight = second.x > first.x;

    if (isAbove == isRight)
    {
        const auto bounds = ellipseOf (first, second);
        f.ovals.push_back ({ bounds, isRight ? bounds.withLeft (first.x) : bounds.withRight (first.x) });
    }
    else
    {
        const auto bounds = ellipseOf (second, first);
        const float reach = isAbove && bounds.getWidth() < bounds.getHeight() ? 2.0f : 3.0f;
        f.ovals.push_back ({ bounds, isAbove ? bounds.withBottom (first.y) : bounds.withTop (first.y), false, reach });
    }
}

void draw::fibonacciCircles (Sketch& s, Figure& f)
{
    if (s.count() < 2 || s.at (0).x == s.at (1).x || s.at (0).y == s.at (1).y)
        return;

    const Point centre (s.at (0).x, s.at (1).y);
    f.add (s.at (0), centre, Figure::dashed, Figure::underThree);
    f.add (centre, s.at (1), Figure::dashed, Figure::underThree);

    for (float ratio : { 0.382f, 0.618f, 1.0f, 1.382f, 1.618f, 2.0f, 2.382f, 2.618f, 4.236f, 6.853f, 11.088f })
        f.ovals.push_back ({ scaled (ellipseOf (s.at (0), s.at (1)), ratio), {} });
}

void draw::arcs (Sketch& s, Figure& f)
{
    if (s.count() < 2 || s.at (0).y == s.at (1).y)
        return;

    const auto centre = s.at (0);
    const float radius = centre.getDistanceFrom (s.at (1));
    const juce::Rectangle<float> circle (centre.x - radius, centre.y - radius, 2.0f * radius, 2.0f * radius);
    const auto kept = s.at (1).y < centre.y ? circle.withBottom (centre.y) : circle.withTop (centre.y);
    f.add (centre, s.at (1), Figure::dashed, Figure::underThree);

    for (float ratio : { 0.333f, 0.375f, 0.5f, 0.625f, 0.667f, 1.0f })
        f.ovals.push_back ({ scaled (circle, ratio), kept, true });
}

//======================================================================================================================

void draw::parabola (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto vertex = s.at (0), other = s.at (1);
    const float a = (other.y - vertex.y) / ((other.x - vertex.x) * (other.x - vertex.x)), side = other.x > vertex.x ? 1.0f : -1.0f;

    for (int i = 0; i < int (s.area.getWidth()); ++i)
        f.curve.push_back ({ vertex.x + side * float (i), float (i) * a * float (i) + vertex.y });
}

void draw::threePoints (Sketch& s, Figure& f)
{
    if (s.count() < 3)
    {
        if (s.count() == 2)
            f.add (s.at (0), s.at (1), Figure::solid, Figure::none);
        return;
    }

    const auto p = s.at (0).toDouble(), q = s.at (1).toDouble(), r = s.at (2).toDouble();
    const double first = (p.y - r.y) / (p.x - r.x), second = (p.y - q.y) / (p.x - q.x), a = (first - second) / (r.x - q.x);
    const double b = second - (p.x + q.x) * a, c = p.y - a * p.x * p.x - b * p.x;
    const double start = std::min ({ double (s.area.getWidth()), p.x, q.x, r.x });

    for (int i = 0; i < int (s.area.getWidth()); ++i)
        f.curve.push_back ({ float (start + i), float ((a * (start + i) + b) * (start + i) + c) });
}

void draw::sine (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    // A quarter of the wave lies between the points: it crosses its middle at the first and turns at the second.
    const auto from = s.at (0), to = s.at (1);
    const float height = std::abs (from.y - to.y), perPixel = 90.0f / std::abs (from.x - to.x);
    const bool isRight = to.x > from.x, isLeft = to.x < from.x, isBelow = to.y > from.y, isAbove = to.y < from.y;
    const float phase = (isRight && isBelow) || (isLeft && isAbove) ? 360.0f - from.x * perPixel
                      : (isRight && isAbove) || (isLeft && isBelow) ? 180.0f - from.x * perPixel : 0.0f;

    for (int x = 0; x <= int (s.area.getWidth()); ++x)
        f.curve.push_back ({ float (x), float (from.y + height * std::sin (juce::degreesToRadians (double (float (x) * perPixel + phase)))) });
}

void draw::spiral (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto centre = s.at (0), end = s.at (1);
    f.add (centre, end, Figure::solid, Figure::none);
    const double radius = centre.toDouble().getDistanceFrom (end.toDouble());

    if (radius < 1)
        return;

    // Grows by the golden ratio with each turn.
    const double start = std::atan2 (end.y - centre.y, end.x - centre.x), growth = 0.5 * std::log ((std::sqrt (5.0) + 1) / 2) / juce::MathConstants<double>::pi;
    f.curve.push_back (end);

    for (int i = 1;; ++i)
    {
        const double turn = 0.05 * i, r = std::exp (growth * turn) * radius;
        if (r > s.area.getWidth())
            break;
        f.curve.push_back ({ float (centre.x + r * std::cos (start - turn)), float (centre.y + r * std::sin (start - turn)) });
    }
}
