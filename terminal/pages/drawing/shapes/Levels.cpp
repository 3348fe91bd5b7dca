// Prices between and beyond two others: golden section, percentages, rulers of range and wave; the resolution point.

#include <cmath>

#include "pages/drawing/shapes/Tool.h"

static juce::Rectangle<float> labelAt (Point corner)            { return { corner.x, corner.y, 100.0f, 18.0f }; }

static void addLevel (Figure& f, const Segment& line, Figure::Pen pen, const juce::String& label)
{
    f.add (line, pen);
    // The label stands at the left end, whichever way the line was drawn.
    f.write (label, labelAt (line.getStartX() <= line.getEndX() ? line.getStart() : line.getEnd()));
}

static juce::String ratioText (double ratio, double price)      { return text ("%.3f(%.2f)", ratio, price); }

void arrange::sameTime (Sketch& s, int moved)
{
    // An index outside the points, such as -1, leaves them all as they are.
    if (moved < 0 || moved >= s.count())
        return;

    // The pixel and the chart's own time are copied together, so that both keep describing the
    // same place. Heights and prices stay as they were.
    const auto leader = s.points[size_t (moved)];
    for (auto& point : s.points)
    {
        point.x = leader.x;
        point.Time = leader.Time;
        point.Offset = leader.Offset;
    }
}

void arrange::samePrice (Sketch& s, int moved)
{
    if (moved < 0 || moved >= s.count())
        return;

    // The counterpart to sameTime: only height and price are taken over.
    const auto leader = s.points[size_t (moved)];
    for (auto& point : s.points)
    {
        point.y = leader.y;
        point.Price = leader.Price;
    }
}

//======================================================================================================================

static bool addBaseLevels (Sketch& s, Figure& f)
{
    // Point 0 is read without asking for the count, so at least one point must exist.
    addLevel (f, s.levelAt (s.at (0)), Figure::own, {});

    if (s.count() > 1)
        addLevel (f, s.levelAt (s.at (1)), Figure::own, s.isPreview ? juce::String() : text ("1.000(%.2f)", s.price (1)));

    // True only when levels between the two can follow: both points are there, the preview is over
    // and their heights differ in pixels.
    return s.count() > 1 && ! s.isPreview && s.at (0).y != s.at (1).y;
}

static void addAcross (Sketch& s, Figure& f, const KeyPoint& point, double ratio)
{
    // Prices without a place on the chart get neither line nor label.
    if (point.isPlaced())
        addLevel (f, s.levelAt ({ point.x, point.y }), Figure::dashed, ratioText (ratio, point.Price));
}

void draw::goldenSection (Sketch& s, Figure& f)
{
    // Ratio 0 is the first price and 1 the second. From 100 to 80, 0.382 gives 92.36, and 1.618
    // lies beyond the second at 67.64.
    if (addBaseLevels (s, f))
        for (double ratio : { 0.191, 0.382, 0.5, 0.618, 1.191, 1.382, 1.5, 1.618, 2.618 })
            addAcross (s, f, s.placedAt (s.price (0) - (s.price (0) - s.price (1)) * ratio), ratio);
}

void arrange::addPercents (Sketch& s)
{
    // The levels become points of the sketch from index 2 on, where draw::percent reads them. Both
    // base points must exist, and each further call would append the levels again.
    if (s.at (0).y != s.at (1).y)
        for (double ratio : { 0.1, 0.2, 0.3, 0.4, 1.1, 1.2, 1.3, 1.4, 1.5 })
            s.points.push_back (s.placedAt (s.price (0) - (s.price (0) - s.price (1)) * ratio));
}

void draw::percent (Sketch& s, Figure& f)
{
    // The ratio is worked back from each point's price, so it stays true for a point that has
    // moved: 94 between 100 and 80 gives 0.3. The prices are compared as well because their
    // difference is the divisor.
    if (addBaseLevels (s, f) && s.price (0) != s.price (1))
        for (int i = 2; i < s.count(); ++i)
            addAcross (s, f, s.points[size_t (i)], (s.price (0) - s.price (i)) / (s.price (0) - s.price (1)));
}

void draw::goldenA (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const Segment base (s.at (0), s.at (1));
    addLevel (f, base, Figure::own, text (s.isPreview ? "%.3f" : "%.2f", s.price (0)));

    // These are multiples of the first price itself, not parts of a move: 50 gives 30.90 at 0.618.
    // Each line is a copy of the base, slant included, moved by the difference in height.
    for (double ratio : { 0.191, 0.382, 0.5, 0.618, 0.809, 1.191, 1.382, 1.5, 1.618, 1.809, 2.0, 2.382, 2.618 })
        if (const auto point = s.placedAt (s.price (0) * ratio); point.isPlaced())
            addLevel (f, shifted (base, { 0.0f, point.y - s.at (0).y }), Figure::dashed, ratioText (ratio, point.Price));
}

//======================================================================================================================

// Prices as the labels show them: what follows is reckoned from what the user reads.
static double shown (double price)                              { return std::round (price * 1000.0) / 1000.0; }

static Segment addPair (Sketch& s, Figure& f, bool withLabels)
{
    const auto a = s.at (0), b = s.at (1);
    // Both lines are level and span the same columns. The first is returned as the pattern that
    // addBeyond shifts.
    const Segment first (a, { b.x, a.y }), second ({ a.x, b.y }, b);
    addLevel (f, first, Figure::own, withLabels ? text ("%.3f", s.price (0)) : juce::String());
    addLevel (f, second, Figure::own, withLabels ? text ("%.3f", s.price (1)) : juce::String());
    return first;
}

static void addBeyond (Sketch& s, Figure& f, const Segment& first, double price, const juce::String& label)
{
    // The shift is measured from point 0 because `first` lies at its height.
    if (const auto point = s.placedAt (price); point.isPlaced())
        addLevel (f, shifted (first, { 0.0f, point.y - s.at (0).y }), Figure::dashed, label);
}

void draw::goldenB (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto first = addPair (s, f, true);
    // From 12 to 10 the move is 2, so 0.618 gives 10.764 and 2.0 gives 8.
    const double move = shown (s.price (0)) - shown (s.price (1));

    if (s.at (0).y != s.at (1).y)
        for (double ratio : { 0.236, 0.382, 0.5, 0.618, 1.382, 1.5, 1.618, 2.0 })
            addBeyond (s, f, first, s.price (0) - move * ratio, ratioText (ratio, s.price (0) - move * ratio));
}

void draw::target (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto first = addPair (s, f, true);
    // The move is carried on beyond the second price: from 12 to 10 the targets are 8 at 100% and
    // 6 at 200%.
    const double end = shown (s.price (1)), move = shown (s.price (0)) - end;

    if (s.at (0).y != s.at (1).y)
        for (double ratio : { 1.0, 2.0 })
            addBeyond (s, f, first, end - move * ratio, text ("%.2f%%(%.2f)", ratio * 100.0, end - move * ratio));
}

void draw::range (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    addPair (s, f, false);
    const auto middle = (s.at (0).x + s.at (1).x) / 2.0f;
    const Point from (middle, s.at (0).y), to (middle, s.at (1).y);
    const double first = shown (s.price (0)), change = shown (s.price (1)) - first;
    f.add (from, to, Figure::dashed);
    f.write (text ("%.2f", change), labelAt (from));

    // A first price of zero cannot be divided by, so the percentage is left out. The 18 pixels are
    // the label's height, which puts it above the end.
    if (first != 0)
        f.write (text ("%.2f%%", change / first * 100.0), labelAt (to - Point (0.0f, 18.0f)));
}

//======================================================================================================================

void draw::waveRuler (Sketch& s, Figure& f)
{
    for (int i = 1; i < s.count(); ++i)
        f.add (s.at (i - 1), s.at (i));

    for (int i = 0; i < s.count(); ++i)
    {
        const double wave = s.count() > 2 ? s.price (1) - s.price (0) : 0;
        // The third label compares the second wave with the first: 10, 20, 15 gives -50.00%. A
        // first wave of zero leaves it empty.
        const auto label = i < 2 ? text ("%.2f", s.price (i)) : wave != 0 ? text ("%.2f%%", (s.price (2) - s.price (1)) / wave * 100.0) : juce::String();
        // The label is 100 wide and aligned right, so it ends 10 pixels left of the point, where
        // the tick begins.
        f.write (label, labelAt (s.at (i) - Point (110.0f, 3.0f)), juce::Justification::centredRight);
    }

    if (s.count() < 3 || s.at (0).y == s.at (1).y)
        return;

    const double height = s.price (1) - s.price (0);
    auto tick = s.points[2];

    for (double ratio : { 0.0, 0.382, 0.5, 0.618, 1.0, 1.382, 1.5, 1.618, 2.0, 2.382, 2.618 })
    {
        // Every tick starts again from the third point, otherwise the heights would add up. With
        // 10, 20, 15, ratio 0.618 stands at 21.18.
        tick = s.points[2];
        if (ratio > 0)
        {
            tick.Price += height * ratio;
            s.chart.keyPointToPixel (tick);
            // The first price without a place ends the ruler, and the line along the ticks is then
            // not drawn.
            if (! tick.isPlaced())
                return;
        }
        const Point at (tick.x, tick.y), half (10.0f, 0.0f);
        f.add (at - half, at + half);
        f.write (text ("%.2f%% %.2f", ratio * 100.0, tick.Price), labelAt (at + half - Point (0.0f, 3.0f)));
    }

    // The ratios rise, so `tick` now holds the farthest one and this line joins them all.
    f.add (s.at (2), { tick.x, tick.y });
}

// The apex sees the base under 30 degrees, from 105 at its left end and 45 at its right one.
void draw::resolutionPoint (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto a = s.at (0), b = s.at (1);
    f.add (a, b);

    // An upright or level pair gets no apex; for a level one the rise would be zero, and it is a
    // divisor below.
    if (a.x == b.x || a.y == b.y)
        return;

    constexpr double degree = 0.017453292519444445;
    const auto left = (a.x < b.x ? a : b).toDouble(), right = (a.x < b.x ? b : a).toDouble();
    const double length = left.getDistanceFrom (right);
    // By the law of sines, u is the distance from the right end to the apex and t that from the
    // left. A base of 100 gives about 193.2 and 141.4.
    const double u = length * std::sin (105 * degree) / std::sin (30 * degree), t = length * std::sin (45 * degree) / std::sin (30 * degree);

    // Where the circles around both ends cross: their common chord y = c - k x, put into the right one.
    const double rise = left.y - right.y;
    const double c = (u * u - t * t + left.x * left.x - right.x * right.x + left.y * left.y - right.y * right.y) / (2 * rise);
    const double k = (left.x - right.x) / rise, d = k * k + 1, p = 2 * right.x - 2 * k * (right.y - c);
    // The larger root is taken, which is the crossing farther to the right.
    const double x = (p + std::sqrt (p * p + 4 * d * (u * u - right.x * right.x - (right.y - c) * (right.y - c)))) / (2 * d);
    const Point apex { float (std::trunc (x)), float (std::trunc (c - k * x)) };

    f.add (a, apex, Figure::dashed);
    f.add (b, apex, Figure::dashed);
}
