// Lines through two points, their parallels, and channels along the bars.

#include <cmath>

#include "pages/drawing/shapes/Tool.h"

void draw::segment (Sketch& s, Figure& f)
{
    if (s.count() > 1)
        f.add (s.at (0), s.at (1));
}

void draw::straight (Sketch& s, Figure& f)
{
    if (s.count() > 1)
        f.add (s.through ({ s.at (0), s.at (1) }));
}

void draw::ray (Sketch& s, Figure& f)
{
    if (s.count() > 1)
        f.add (s.ray ({ s.at (0), s.at (1) }));
}

void draw::arrow (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const Segment line (s.at (0), s.at (1));
    f.add (line, Figure::solid);

    if (const float length = line.getLength(); length > 0)
    {
        const auto along = (line.getEnd() - line.getStart()) / length, back = line.getEnd() - along * std::min (10.0f, length);
        const Point aside (-along.y * 5.0f, along.x * 5.0f);
        f.shape.addTriangle (line.getEnd(), back + aside, back - aside);
    }
}

void draw::horizontal (Sketch& s, Figure& f)    { f.add (s.levelAt (s.at (0))); }
void draw::vertical (Sketch& s, Figure& f)      { f.add (s.through ({ s.at (0), s.at (0) + Point (0.0f, 1.0f) })); }

void draw::parallel (Sketch& s, Figure& f)
{
    straight (s, f);

    if (s.count() > 2)
        f.add (s.through (parallelThrough ({ s.at (0), s.at (1) }, s.at (2))), Figure::own, Figure::underThree);
}

void draw::priceChannel (Sketch& s, Figure& f)
{
    parallel (s, f);

    if (s.count() > 2)
    {
        const Segment line (s.at (0), s.at (1));
        f.add (s.through (parallelThrough (line, mirrorPoint (line, s.at (2)))), Figure::own, Figure::underThree);
    }
}

//======================================================================================================================

static const CandleRecord& highest (const std::vector<CandleRecord>& bars)
{
    return *std::min_element (bars.begin(), bars.end(), [] (auto& a, auto& b) { return a.highPoint.y < b.highPoint.y; });
}

static const CandleRecord& lowest (const std::vector<CandleRecord>& bars)
{
    return *std::max_element (bars.begin(), bars.end(), [] (auto& a, auto& b) { return a.lowPoint.y < b.lowPoint.y; });
}

// The same line through a point above or below it.
static Segment raisedTo (const Segment& line, Point p)          { return shifted (line, p - crossing (line, p.x)); }

static void channel (Sketch& s, Figure& f, bool isRising)
{
    if (s.count() < 2)
        return;

    const Segment line (s.at (0), s.at (1));
    const auto bars = s.barsBetween (0, 1);
    f.add (s.ray (line));
    f.add (s.ray (bars.size() < 2 ? line : raisedTo (line, isRising ? highest (bars).highPoint : lowest (bars).lowPoint)));
}

void draw::rising (Sketch& s, Figure& f)        { channel (s, f, true); }
void draw::falling (Sketch& s, Figure& f)       { channel (s, f, false); }

//======================================================================================================================

// Least squares of the closes as they stand on the screen.
void arrange::fitToBars (Sketch& s, int)
{
    if (s.count() < 2)
        return;

    const auto bars = s.barsBetween (0, 1);
    if (bars.size() < 2)
        return;

    const float first = bars.front().highPoint.x, last = bars.back().highPoint.x, middle = (first + last) / 2.0f;
    double mean = 0, product = 0, square = 0;

    for (const auto& bar : bars)
        mean += bar.closePoint.y / double (bars.size());

    for (const auto& bar : bars)
    {
        product += (bar.closePoint.y - mean) * (bar.highPoint.x - middle);
        square += double (bar.highPoint.x - middle) * (bar.highPoint.x - middle);
    }

    if (square == 0)
        return;

    const double slope = product / square;
    const int left = s.at (0).x > s.at (1).x ? 1 : 0;
    s.move (left, { first, float (mean + slope * (first - middle)) });
    s.move (1 - left, { last, float (mean + slope * (last - middle)) });
}

void draw::regression (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    f.add (s.at (0), s.at (1));

    if (s.isPreview)
        for (int i : { 0, 1 })
            f.add (s.uprightAt (s.at (i)), Figure::solid, Figure::none);
}

static void addBand (Sketch& s, Figure& f)
{
    const Segment line (s.at (0), s.at (1));
    if (const auto bars = s.barsBetween (0, 1); ! bars.empty())
    {
        f.add (raisedTo (line, highest (bars).highPoint), Figure::own, Figure::one);
        f.add (raisedTo (line, lowest (bars).lowPoint), Figure::own, Figure::one);
    }
}

void draw::band (Sketch& s, Figure& f)
{
    regression (s, f);
    if (s.count() > 1)
        addBand (s, f);
}

void draw::regressionChannel (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return regression (s, f);

    f.add (s.at (0), s.at (1));
    addBand (s, f);

    const float reach = s.area.getTopLeft().getDistanceFrom (s.area.getBottomRight());
    const auto lines = f.strokes;
    for (const auto& stroke : lines)
        f.add (stroke.line.getEnd(), stroke.line.getPointAlongLine (reach), Figure::dashed, Figure::one);

    if (s.isPreview)
        for (int i : { 0, 1 })
            f.add (s.uprightAt (s.at (i)), Figure::solid, Figure::none);
}

void draw::deviation (Sketch& s, Figure& f)
{
    regression (s, f);

    const auto bars = s.count() > 1 ? s.barsBetween (0, 1) : std::vector<CandleRecord>();
    if (bars.size() < 2)
        return;

    const auto spread = [&] (auto value)
    {
        double mean = 0, sum = 0;
        for (const auto& bar : bars)
            mean += value (bar) / double (bars.size());
        for (const auto& bar : bars)
            sum += (value (bar) - mean) * (value (bar) - mean);
        return float (std::sqrt (sum / double (bars.size())));
    };

    const Segment line (s.at (0), s.at (1));
    f.add (shifted (line, { 0.0f, -spread ([] (auto& bar) { return bar.highPoint.y; }) }), Figure::own, Figure::one);
    f.add (shifted (line, { 0.0f, spread ([] (auto& bar) { return bar.lowPoint.y; }) }), Figure::own, Figure::one);
}
