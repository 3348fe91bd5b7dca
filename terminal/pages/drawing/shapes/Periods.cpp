// Moments in time: intervals that repeat, grow or mirror, each line with its number of bars.

#include <cmath>

#include "pages/drawing/shapes/Tool.h"

static void addUpright (Sketch& s, Figure& f, const Segment& line, const juce::String& label, Figure::Pen pen = Figure::own)
{
    f.add (line, pen);
    f.write (label, { line.getStartX() + 1.0f, s.area.getBottom() - 18.0f, 100.0f, 18.0f });
}

static void addUpright (Sketch& s, Figure& f, float x, int bars)    { addUpright (s, f, s.uprightAt ({ x, 0.0f }), juce::String (bars)); }
static int bars (const Sketch& s, int from, int to)                 { return std::abs (s.barsFrom (s.at (from).x, s.at (to).x)); }

// The lines of the placed points, numbered from the first one.
static void addPlaced (Sketch& s, Figure& f)
{
    for (int i = 0; i < s.count(); ++i)
        addUpright (s, f, s.at (i).x, bars (s, 0, i));
}

void draw::equalPeriods (Sketch& s, Figure& f)
{
    addPlaced (s, f);

    if (s.count() < 2 || bars (s, 0, 1) == 0)
        return;

    const float step = s.at (1).x - s.at (0).x, left = s.area.getX(), right = s.area.getRight();
    const int period = bars (s, 0, 1);

    // Those before the near edge are passed over in one stride; the first one beyond the far edge still stands.
    float x = s.at (1).x;
    if (const float missing = step > 0 ? left - x : x - right; missing > std::abs (step))
        x += step * std::floor (missing / std::abs (step));

    while (step > 0 ? x < right : step < 0 && x > left)
    {
        x += step;
        if (step > 0 ? x >= left : x <= right)
            addUpright (s, f, x, period);
    }
}

void draw::fibonacciPeriods (Sketch& s, Figure& f)
{
    addPlaced (s, f);

    if (s.count() < 2 || bars (s, 0, 1) == 0)
        return;

    const float period = s.at (1).x - s.at (0).x;
    float x = s.at (1).x;

    for (int number : { 1, 2, 3, 5, 8, 13, 21, 34, 55, 89, 144, 233, 377, 610, 987, 1597 })
    {
        x += float (number) * period;
        if (x >= s.area.getX() && x <= s.area.getRight())
            addUpright (s, f, x, number * bars (s, 0, 1));
    }
}

void draw::freeFibonacci (Sketch& s, Figure& f)
{
    addPlaced (s, f);

    if (s.count() < 3)
        return;

    int before = bars (s, 0, 1), last = bars (s, 0, 2);
    const float start = s.at (0).x;
    float xBefore = s.at (1).x, x = s.at (2).x;

    if (before == 0 || last == 0 || before >= last || start > xBefore || start > x)
        return;

    do
    {
        before = std::exchange (last, last + before);
        xBefore = std::exchange (x, x + xBefore - start);
        addUpright (s, f, x, last);
    }
    while (x < s.area.getRight());
}

void draw::freePeriod (Sketch& s, Figure& f)
{
    addUpright (s, f, s.at (0).x, 0);

    if (const float step = s.barStep(); step > 0)
        for (int root = 2; root <= 18; ++root)
            if (const float x = s.at (0).x + float (root * root) * step; x >= s.area.getX() && x <= s.area.getRight())
                addUpright (s, f, x, root * root);
}

void draw::fibonacciTime (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto a = s.at (0), b = s.at (1);
    const auto add = [&] (float x, const juce::String& label)
    {
        f.add ({ x, a.y }, { x, b.y });
        f.write (label, { x + 1.0f, a.y - 18.0f, 100.0f, 18.0f });
    };
    const int count = s.barsFrom (a.x, b.x);
    add (a.x, juce::String (count));
    add (b.x, "1");

    if (count != 0)
        for (double ratio : { 0.382, 0.618, 1.382, 1.618, 2.0, 2.382, 2.618, 4.236, 6.853, 11.088 })
        {
            KeyPoint point (a.x + (b.x - a.x) * float (ratio), a.y);
            s.chart.snapKeyPoint (point, false);
            add (point.x, text ("%g", ratio));
        }
}

void draw::timeRuler (Sketch& s, Figure& f)
{
    for (int i = 0; i < s.count(); ++i)
        f.add (s.uprightAt (s.at (i)));

    if (s.count() < 2)
        return;

    const auto a = s.at (0), b = Point (s.at (1).x, a.y);
    f.add (a, b);
    f.write (juce::String (bars (s, 0, 1)) + "(T)", { (a.x + b.x) / 2.0f - 50.0f, a.y - 18.0f, 100.0f, 18.0f }, juce::Justification::centred);
}

void draw::periodRuler (Sketch& s, Figure& f)
{
    const auto down = [&s] (Point p)  { return s.ray ({ p, p + Point (0.0f, 1.0f) }); };

    for (int i = 0; i < s.count(); ++i)
    {
        addUpright (s, f, down (s.at (i)), juce::String (i == 0 ? 0 : bars (s, i - 1, i)));
        if (i > 0)
            f.add (s.at (i - 1), s.at (i));
    }

    if (s.count() < 3 || s.at (0).x == s.at (1).x)
        return;

    const float step = s.at (0).x > s.at (1).x ? -s.barStep() : s.barStep();
    const auto base = s.at (2);
    auto tick = base;

    for (double ratio : { 0.382, 0.618, 1.0, 1.382, 1.618, 2.0, 2.382, 2.618 })
    {
        const int count = int (std::round (bars (s, 0, 1) * ratio));
        tick = base + Point (float (count) * step, 0.0f);
        addUpright (s, f, down (tick), juce::String (count), Figure::dashed);
    }

    f.add (tick, base, Figure::dashed);
}

void draw::symmetric (Sketch& s, Figure& f)
{
    for (int i = 0; i < s.count(); ++i)
        f.add (s.uprightAt (s.at (i)));

    if (s.count() > 1)
        f.add (s.uprightAt ({ 2.0f * s.at (0).x - s.at (1).x, 0.0f }));
}

void draw::symmetricAngle (Sketch& s, Figure& f)
{
    if (s.count() < 2)
        return;

    const auto a = s.at (0), b = s.at (1);
    f.add (a, b);
    f.add (a, { a.x, b.y });
    f.add (s.ray ({ a, { 2.0f * a.x - b.x, b.y } }));
}
