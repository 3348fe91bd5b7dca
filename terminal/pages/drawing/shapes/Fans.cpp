// Fans of rays and families of parallels: Gann, speed lines, pitchfork, channels, fence and grid.

#include "pages/drawing/shapes/Tool.h"

// From a through the column of b, at a part of the height between them.
static Segment rayAt (const Sketch& s, Point a, Point b, float ratio)
{
    // The ratio scales the slope: with a at (0, 0) and b at (100, 40), 0.5 aims at (100, 20) and
    // 2.0 at (100, 80).
    return s.ray ({ a, { b.x, a.y + (b.y - a.y) * ratio } });
}

// The comparison is exact. On a level or upright line every ratio in rayAt gives the base line
// again, so the callers stop there.
static bool isAskew (const Segment& line)
{
    return line.getStartX() != line.getEndX() && line.getStartY() != line.getEndY();
}

static void fan (Sketch& s, Figure& f, std::initializer_list<float> ratios, Figure::Pen pen)
{
    if (s.count() < 2)
        return;

    const Segment base (s.at (0), s.at (1));
    f.add (s.ray (base));

    if (isAskew (base))
        for (float ratio : ratios)
            f.add (rayAt (s, s.at (0), s.at (1), ratio), pen);
}

// The ratios come as reciprocal pairs, such as 8 and 0.125, so the steep rays mirror the flat
// ones.
void draw::gannFan (Sketch& s, Figure& f)       { fan (s, f, { 8.0f, 4.0f, 3.0f, 2.0f, 0.5f, 0.333f, 0.25f, 0.125f }, Figure::dashed); }
void draw::speedLines (Sketch& s, Figure& f)    { fan (s, f, { 0.382f, 0.5f, 0.618f }, Figure::own); }

void draw::gannBox (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    // c and d are the other two corners of the box, so a-b and c-d are its diagonals.
    const auto a = s.at (0), b = s.at (1), c = Point (a.x, b.y), d = Point (b.x, a.y);
    f.add (s.ray ({ a, b }));

    if (! isAskew ({ a, b }))
        return;

    f.add (s.ray ({ c, d }));
    f.add (a, d);
    f.add (d, b);
    f.add (b, c);
    f.add (c, a);

    // In a box from (0, 0) to (100, 40), the rays at 0.5 from a and from c both pass (100, 20),
    // and those at 2.0 leave through the middle of the far level side.
    for (const auto& [from, to] : { std::pair (a, b), std::pair (c, d) })
        for (float ratio : { 4.0f, 2.0f, 0.5f, 0.25f })
            f.add (rayAt (s, from, to, ratio), Figure::dashed);
}

//======================================================================================================================

void draw::fork (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    f.add (s.at (0), s.at (1));

    if (s.count() < 3)
        return;

    const auto p0 = s.at (0), p1 = s.at (1), p2 = s.at (2), middle = (p1 + p2) / 2.0f;
    f.add (p1, p2);

    // Without a median direction there is nothing to be parallel to, and with equal outer points
    // all prongs would fall together.
    if (p0 == p1 || p1 == p2 || p0 == middle)
        return;

    f.add (s.ray ({ p0, middle }));

    // The prongs begin on the line through both outer points, which their parallel to the median crosses at its factor.
    int prong = 0;
    // Factor -1 starts at p1 and 1 at p2. These two must stay first, because the counter gives the
    // user's pen to the first two prongs only.
    for (float factor : { -1.0f, 1.0f, -2.0f, -1.5f, -0.5f, 0.5f, 1.5f, 2.0f })
    {
        const auto start = middle + (p2 - middle) * factor;
        f.add (s.ray ({ start, start + (middle - p0) }), prong++ < 2 ? Figure::own : Figure::dashed);
    }

    // p1 * 2 - middle is where the prong of factor -2 begins, so both extensions reach out to the
    // outermost prongs.
    f.add (p1, p1 * 2.0f - middle, Figure::dashed);
    f.add (p2, p2 * 2.0f - middle, Figure::dashed);
}

void draw::quarters (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto base = s.through ({ s.at (0), s.at (1) });
    f.add (base);

    if (s.count() < 3)
        return;

    const auto outer = s.through (parallelThrough (base, s.at (2)));
    f.add (outer);

    // Straight across, so that a clamped end cannot shorten the distance.
    const auto across = s.at (2) - base.findNearestPointTo (s.at (2));
    // A third point on the base leaves no width to divide. Otherwise a width of 40 puts the inner
    // lines at 10, 20 and 30.
    if (across.getDistanceFromOrigin() > 0)
        for (float part : { 0.25f, 0.5f, 0.75f })
            f.add (s.through (shifted (base, across * part)));
}

//======================================================================================================================

static bool isLineVisible (const Sketch& s, const Segment& line)
{
    const float w = s.area.getRight(), h = s.area.getBottom();
    const auto a = line.getStart(), b = line.getEnd();

    if (a.x == b.x)
        return a.x > 0 && a.x < w;
    if (a.y == b.y)
        return a.y > 0 && a.y < h;
    // Steep lines are judged by x and flat ones by y. Only two ends beyond the same edge hide a
    // line, so with w = 500, ends at x = -10 and 30 still count as visible.
    if (std::abs (a.x - b.x) <= std::abs (a.y - b.y))
        return ! ((a.x < 0 && b.x < 0) || (a.x > w && b.x > w));
    return ! ((a.y < 0 && b.y < 0) || (a.y > h && b.y > h));
}

// Parallels at equal distances on both sides, as far as the chart shows them.
static void repeat (const Sketch& s, Figure& f, const Segment& line, Point step)
{
    // The limit counts all strokes of the figure, also those added before this call.
    constexpr size_t most = 2000;

    // A step of zero would never leave the view, and only the limit would end the loop.
    if (step.getDistanceFromOrigin() <= 1.0f)
        return;

    for (float side : { 1.0f, -1.0f })
        for (int k = 1;; ++k)
        {
            // Each copy is shifted from the original line, not from its neighbour, so rounding
            // errors do not add up.
            const auto next = s.through (shifted (line, step * (side * float (k))));
            f.add (next);
            if (! isLineVisible (s, next) || f.strokes.size() >= most)
                break;
        }
}

void draw::fence (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto base = s.through ({ s.at (0), s.at (1) });
    f.add (base);

    if (s.count() < 3)
        return;

    const auto outer = s.through (parallelThrough (base, s.at (2)));
    f.add (outer);
    // The step leads from the second point across to the outer line. With a level base at y = 100
    // and the third point at 130, the lines repeat every 30 pixels.
    repeat (s, f, Segment (s.at (0), s.at (1)), outer.findNearestPointTo (s.at (1)) - s.at (1));
}

void draw::gannGrid (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto p0 = s.at (0), p1 = s.at (1), mirrored = Point (p1.x, 2.0f * p0.y - p1.y);
    const Segment line (p0, p1), other (p0, mirrored);
    f.add (s.through (line));

    if (! isAskew (line))
        return;

    // Shifted by this step, the line runs through the mirrored point. The other family is shifted
    // through p1 in the same way, so both meet in even cells.
    const auto step = mirrored - line.findNearestPointTo (mirrored);
    if (step.getDistanceFromOrigin() <= 1.0f)
        return;

    repeat (s, f, line, step);
    f.add (s.through (other));
    repeat (s, f, other, p1 - other.findNearestPointTo (p1));
}
