#include "pages/drawing/shapes/Sketch.h"

#include <cmath>

// Where the endless line meets the row y, or the column x.
static Point atRow (const Segment& line, float y)
{
    const double dx = line.getEndX() - line.getStartX(), dy = line.getEndY() - line.getStartY();
    return { float (line.getStartX() + (y - line.getStartY()) * dx / dy), y };
}

Point crossing (const Segment& line, float x)
{
    const double dx = line.getEndX() - line.getStartX(), dy = line.getEndY() - line.getStartY();
    return { x, dx == 0.0 ? line.getStartY() : float (line.getStartY() + (x - line.getStartX()) * dy / dx) };
}

static bool isSteep (const Segment& line)
{
    return std::abs (line.getEndY() - line.getStartY()) >= std::abs (line.getEndX() - line.getStartX());
}

Segment Sketch::through (Segment line) const
{
    if (line.getStart() == line.getEnd())
        line.setEnd (line.getStart() + Point (1.0f, 1.0f));

    return isSteep (line) ? Segment (atRow (line, area.getY()), atRow (line, area.getBottom()))
                          : Segment (crossing (line, area.getX()), crossing (line, area.getRight()));
}

Segment Sketch::ray (Segment line) const
{
    if (line.getStart() == line.getEnd())
        return line;

    return { line.getStart(), isSteep (line) ? atRow (line, line.getEndY() < line.getStartY() ? area.getY() : area.getBottom())
                                             : crossing (line, line.getEndX() < line.getStartX() ? area.getX() : area.getRight()) };
}

float Sketch::barStep() const
{
    float step = 0, gap = 0;
    chart.getBarMetrics (step, gap);
    return step;
}

int Sketch::barsFrom (float x, float to) const
{
    const float step = barStep();
    return step > 0 ? int (std::round ((to - x) / step)) : 0;
}

std::vector<CandleRecord> Sketch::barsBetween (int i, int j) const
{
    const auto& a = points[size_t (i)];
    const auto& b = points[size_t (j)];
    std::vector<CandleRecord> bars;
    chart.collectCandles (a.x <= b.x ? a : b, a.x <= b.x ? b : a, bars);
    return bars;
}

KeyPoint Sketch::placedAt (double price) const
{
    auto point = points[0];
    point.Price = price;
    chart.keyPointToPixel (point);
    return point;
}

Segment parallelThrough (const Segment& line, Point p)
{
    Point nearest;
    line.getDistanceFromPoint (p, nearest);
    return shifted (line, p - nearest);
}

Point mirrorPoint (const Segment& line, Point p)
{
    Point nearest;
    line.getDistanceFromPoint (p, nearest);
    return nearest * 2.0f - p;
}
