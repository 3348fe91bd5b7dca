/*
 * Paints the pieces collected in a Figure and tells whether the mouse is on one of them. Hit tests
 * measure against the pieces as they were added, without regard to the view. Painting first clips
 * lines, curves and ovals to a slightly enlarged view, then sorts what is left: level and upright
 * pieces become rectangles filled together, slanted ones go to drawSlantedLines, and a curve goes
 * to drawChartLine or, when it turns back, into a path shared with the ovals. The filled shape and
 * the labels follow on top. Both methods are const and leave the figure as it was.
 */
#include "pages/drawing/shapes/Figure.h"

#include <cmath>

#include "pages/drawing/shapes/SlantedLines.h"
#include "widgets/curve/ChartLine.h"

bool isFinite (Point p)                                     { return std::isfinite (p.x) && std::isfinite (p.y); }

// Measured to the piece between both ends, not to the endless line through them.
float distanceTo (const Segment& line, Point p)
{
    Point nearest;
    return line.getDistanceFromPoint (p, nearest);
}

void Figure::write (const juce::String& text, juce::Rectangle<float> area, int justification)
{
    // Empty text is dropped here, so callers may pass an empty label to get a line alone.
    if (text.isNotEmpty() && isFinite (area.getPosition()))
        labels.push_back ({ text, area, justification });
}

//======================================================================================================================

// The sum of the distances from both foci is the same for every point of an ellipse.
static bool isOnOval (const Figure::Oval& oval, Point p)
{
    // An empty `kept` means the whole oval. The small margin lets in points exactly on the right
    // and bottom edges, which contains() leaves out.
    if (! oval.kept.isEmpty() && ! oval.kept.expanded (0.01f).contains (p))
        return false;

    const auto centre = oval.bounds.getCentre();
    const float a = oval.bounds.getWidth() / 2.0f, b = oval.bounds.getHeight() / 2.0f;

    if (oval.isCircle)
        return std::abs (centre.getDistanceFrom (p) - a) < oval.reach;

    // Half axes of 50 and 30 put the foci 40 from the centre, and every point of the oval has a
    // sum of 100. At (52, 0) the sum is 104, so it misses a reach of 3: at the ends of the long
    // axis the sum changes twice as fast as the distance.
    const float focus = std::sqrt (std::abs (a * a - b * b));
    const auto toFocus = a >= b ? Point (focus, 0.0f) : Point (0.0f, focus);
    return std::abs (2.0f * std::max (a, b) - p.getDistanceFrom (centre - toFocus) - p.getDistanceFrom (centre + toFocus)) < oval.reach;
}

bool Figure::isHit (Point p) const
{
    // Strokes with reach `none` are painted but cannot be caught.
    for (const auto& [line, pen, reach] : strokes)
        if (reach != none)
            if (const float distance = distanceTo (line, p); reach == one ? distance < 1.0f : reach == three ? distance <= 3.0f : distance < 3.0f)
                return true;

    for (size_t i = 1; i < curve.size(); ++i)
        if (distanceTo ({ curve[i - 1], curve[i] }, p) < 3.0f)
            return true;

    for (const auto& oval : ovals)
        if (isOnOval (oval, p))
            return true;

    // The whole inside of the shape counts, not just its outline.
    return ! shape.isEmpty() && shape.contains (p, 1.0f);
}

//======================================================================================================================

bool clipSegment (Segment& line, juce::Rectangle<float> view, float& cut)
{
    const double x = line.getStartX(), y = line.getStartY(), dx = line.getEndX() - x, dy = line.getEndY() - y;
    double from = 0.0, to = 1.0;

    const auto limit = [&] (double step, double room)           // the part t of the line with t * step <= room
    {
        // Running along this edge, the line is wholly on one side of it, and dividing by the step
        // must be avoided.
        if (step == 0.0)
            return room >= 0.0;
        // Dividing by a negative step turns the inequality round, so it limits the start instead
        // of the end. From x = -10 to 30 in a view from 0 to 20, the left edge gives from = 0.25
        // and the right one to = 0.75.
        step > 0.0 ? to = std::min (to, room / step) : from = std::max (from, room / step);
        return from <= to;
    };

    // A line that fails is returned unchanged, and so is `cut`.
    if (! (limit (-dx, x - view.getX()) && limit (dx, view.getRight() - x) && limit (-dy, y - view.getY()) && limit (dy, view.getBottom() - y)))
        return false;

    cut = float (from * std::hypot (dx, dy));
    line = { float (x + from * dx), float (y + from * dy), float (x + to * dx), float (y + to * dy) };
    return true;
}

namespace {

// Collects all lines of one figure, only what can be seen of them, and fills them in one go.
struct Strokes
{
    void addSolid (Segment line)
    {
        // The ends are checked first because NaN fails the comparisons in clipSegment and would
        // pass as lying inside.
        if (float cut = 0; isFinite (line.getStart()) && isFinite (line.getEnd()) && clipSegment (line, view, cut))
            addPiece (line);
    }

    void addDashed (Segment line, std::initializer_list<float> lengths)
    {
        float cut = 0;
        if (! isFinite (line.getStart()) || ! isFinite (line.getEnd()) || ! clipSegment (line, view, cut))
            return;

        // Lengths alternate between dash and gap. Their number must be even, so that each period
        // starts with a dash again.
        float period = 0;
        for (float length : lengths)
            period += length;

        const float end = line.getLength();
        const auto step = end > 0 ? (line.getEnd() - line.getStart()) / end : Point();
        bool isDrawn = true;

        // With { 2, 4 } and 10 pixels cut off, the pattern starts at -4: that dash is outside, and
        // the next one runs from 2 to 4. Dashes therefore stay in place on the line when the view
        // moves.
        for (float at = -std::fmod (cut, period); at < end;)    // as if it had begun outside
            for (float length : lengths)
            {
                const float from = std::max (at, 0.0f), to = std::min (at + length, end);
                if (isDrawn && to > from)
                    addPiece ({ line.getStart() + step * from, line.getStart() + step * to });
                at += length;
                isDrawn = ! isDrawn;
            }
    }

    void addPiece (Segment line)
    {
        // Along the pixels there is nothing to smooth.
        const bool isLevel = line.getStartY() == line.getEndY(), isUpright = line.getStartX() == line.getEndX();
        if (isLevel || isUpright)
        {
            const auto width = std::max (1.0f, std::round (thickness));
            const auto from = juce::Point<float> (std::min (line.getStartX(), line.getEndX()), std::min (line.getStartY(), line.getEndY()));
            // Whole pixel rows keep the line sharp: at 10.4, a width of 1 fills row 10 and a width
            // of 3 starts at row 9.
            const auto place = [width] (float x)  { return std::floor (x - (width - 1.0f) / 2.0f); };
            rectangles.addWithoutMerging (isLevel ? juce::Rectangle<float> (from.x, place (from.y), std::abs (line.getEndX() - line.getStartX()), width)
                                                  : juce::Rectangle<float> (place (from.x), from.y, width, std::abs (line.getEndY() - line.getStartY())));
        }
        else
            slanted.push_back (line);
    }

    const juce::Rectangle<float> view;
    const float thickness;
    std::vector<Segment> slanted {};
    juce::RectangleList<float> rectangles {};
};

}

static void addOval (juce::Path& path, const Figure::Oval& oval, juce::Rectangle<float> view)
{
    const auto seen = oval.kept.isEmpty() ? view : view.getIntersection (oval.kept.expanded (2.0f));
    const auto centre = oval.bounds.getCentre();
    const float a = oval.bounds.getWidth() / 2.0f, b = oval.bounds.getHeight() / 2.0f;

    if (a <= 0 || b <= 0 || ! oval.bounds.expanded (2.0f).intersects (seen))
        return;

    // Eight times the root of the longer half axis, so 100 gives 80 pieces. This keeps the gap
    // between chord and arc below a tenth of a pixel until the limit of 2000 is reached.
    const int steps = juce::jlimit (24, 2000, int (4.0f * std::sqrt (std::max (a, b)) * 2.0f));
    // Starting far outside makes the first visible piece open its own sub path.
    Point last, lastDrawn (-1e9f, -1e9f);

    for (int i = 0; i <= steps; ++i)
    {
        const double angle = juce::MathConstants<double>::twoPi * i / steps;
        const Point next (centre.x + a * float (std::cos (angle)), centre.y + b * float (std::sin (angle)));
        Segment piece (last, next);

        if (float cut = 0; i > 0 && clipSegment (piece, seen, cut))
        {
            // A piece that begins where the last one ended continues it, which keeps the joints
            // closed. After a clipped stretch a new sub path begins.
            if (piece.getStart() != lastDrawn)
                path.startNewSubPath (piece.getStart());
            path.lineTo (lastDrawn = piece.getEnd());
        }

        last = next;
    }
}

static void addCurve (juce::Path& path, const std::vector<Point>& curve, juce::Rectangle<float> view)
{
    Point lastDrawn (-1e9f, -1e9f);

    for (size_t i = 1; i < curve.size(); ++i)
    {
        // The curve ends at its first point that is not finite; nothing after it is drawn.
        if (! isFinite (curve[i - 1]) || ! isFinite (curve[i]))
            return;

        Segment piece (curve[i - 1], curve[i]);

        if (float cut = 0; clipSegment (piece, view, cut))
        {
            if (piece.getStart() != lastDrawn)
                path.startNewSubPath (piece.getStart());
            path.lineTo (lastDrawn = piece.getEnd());
        }
    }
}

// A curve with one height for each x is painted as the charts' own lines are. False: this one turns back.
static bool drawGraph (juce::Graphics& g, const std::vector<Point>& curve, juce::Rectangle<float> view, juce::Colour colour, float thickness)
{
    // Nothing to draw counts as done, so the caller does not try addCurve.
    if (curve.size() < 2)
        return true;

    const bool isForward = curve[1].x > curve[0].x;
    std::vector<Point> seen;

    for (size_t i = 1; i < curve.size(); ++i)
    {
        if (! isFinite (curve[i - 1]) || ! isFinite (curve[i]))
            break;
        // Leaves before anything is painted, so the caller can draw the whole curve as a path
        // without doubling it. In a forward curve, a step straight up counts as turning back too.
        if ((curve[i].x > curve[i - 1].x) != isForward)
            return false;

        Segment piece (curve[i - 1], curve[i]);
        if (float cut = 0; ! clipSegment (piece, view, cut))
            continue;
        if (seen.empty() || seen.back() != piece.getStart())
        {
            // Each visible run starts with a marker of height noChartPoint, which parts it from
            // the run before.
            seen.push_back ({ piece.getStartX(), noChartPoint });
            seen.push_back (piece.getStart());
        }
        seen.push_back (piece.getEnd());
    }

    // Turned round to run from left to right; the markers still stand between the runs.
    if (! isForward)
        std::reverse (seen.begin(), seen.end());
    if (! seen.empty())
        drawChartLine (g, seen, colour, thickness);
    return true;
}

void Figure::paint (juce::Graphics& g, juce::Rectangle<float> view, juce::Colour colour, float thickness, int lineMode, const juce::Font& font) const
{
    // The margin keeps lines whose centre is just outside but whose width reaches in, and puts the
    // clipped ends out of sight.
    const auto seen = view.expanded (thickness + 1.0f);
    Strokes lines { seen, thickness };

    // Pen `dashed` overrides the user's line mode and `solid` ignores it; only `own` follows it.
    for (const auto& [line, pen, reach] : strokes)
        if (pen == dashed || (pen == own && lineMode == 3))
            lines.addDashed (line, { 2.0f, 4.0f });
        else if (pen == own && lineMode == 2)
            lines.addDashed (line, { 2.0f, 4.0f, 8.0f, 4.0f });
        else
            lines.addSolid (line);

    g.setColour (colour);
    if (! lines.rectangles.isEmpty())
        g.fillRectList (lines.rectangles);
    drawSlantedLines (g, lines.slanted, colour, thickness);

    juce::Path round;
    if (! drawGraph (g, curve, seen, colour, thickness))
        addCurve (round, curve, seen);
    for (const auto& oval : ovals)
        addOval (round, oval, seen);
    g.setColour (colour);
    if (! round.isEmpty())
        g.strokePath (round, juce::PathStrokeType (thickness));

    if (! shape.isEmpty() && shape.getBounds().expanded (thickness).intersects (view))
    {
        g.setColour (fill.value_or (colour));
        g.fillPath (shape);
        // The fill may have had its own colour, while the outline and the labels use the line's.
        g.setColour (colour);
        if (outlined)
            g.strokePath (shape, juce::PathStrokeType (thickness));
    }

    if (! labels.empty())
        g.setFont (font);

    for (const auto& [text, area, justification] : labels)
        if (area.intersects (view))
            g.drawText (text, area, justification, true);
}
