/*
 * Paints one drawing output of a formula with the painter that the table at the end gives for its
 * kind. Painters that follow the bars go through eachPoint, eachRun or the pane itself, ask holds
 * about the condition and turn operands into pixels with valueOf and pane.y. Operands without a
 * value or a place on the scale are skipped or replaced by a default. The painters share the
 * colour of the graphics and pane.colour, which drawDrawing and the pane's owner set beforehand.
 */
#include "pages/kchart/indicator/FormulaPainting.h"

#include "data/quotes/Numbers.h"
#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"
#include "widgets/looks/Colours.h"

// The drawing functions of the formula language. The first series of each is its condition.

namespace {

constexpr double truth = 0.000001;

bool holds (const FormulaDraw& d, int bar)
{
    // A condition without valid values never holds. The sign does not matter: -1 holds as 1 does,
    // while 0.0000005 counts as zero.
    const double value = d.series[0].firstValid < 0 ? 0 : d.series[0].at (bar);
    return CGraphBasicData::isValue (value) && std::abs (value) > truth;
}

double valueOf (const FormulaDraw& d, int which, int bar)
{
    const auto& series = d.series[size_t (which)];
    // An operand that was never filled reads as no value, so that callers can put their own
    // default in its place.
    return series.firstValid < 0 ? CGraphBasicData::noValue : series.at (bar);
}

float thickness (const FormulaDraw& d)               { return juce::jmax (1.0f, d.thickness); }

juce::Point<float> point (const FormulaPane& pane, const FormulaDraw& d, int which, int bar)
{
    // The x is set even if the price has no place, so the caller must test y before drawing.
    return { pane.x (bar), pane.y (valueOf (d, which, bar)) };
}

// Each visible bar where the condition holds and the price has a place.
template <typename F>
void eachPoint (const FormulaPane& pane, const FormulaDraw& d, F&& draw)
{
    pane.eachBar ([&] (int bar)
    {
        if (holds (d, bar))
            if (const auto p = point (pane, d, 1, bar); hasPlace (p.y))
                draw (bar, p);
    });
}

//======================================================================================================================
void drawIcons (FormulaPane& pane, const FormulaDraw& d)
{
    const auto strip = getBuiltinImage (CLookAndFeelMgr::getInstance()->getStyleIndex(), pictures::Builtin::drawIcons);
    // The strip holds square pictures side by side, numbered from 1. With a height of 16, number 3
    // starts at x 32 and needs a strip at least 48 wide. The thickness serves here as a shift
    // upwards in pixels.
    const int size = strip.getHeight(), which = int (d.numbers[0]) - 1, up = int (d.thickness);
    if (which < 0 || size <= 0 || (which + 1) * size > strip.getWidth())
        return;

    // Placed by ALIGN: without one at the right of the point, 1 on it, 2 and others below it, 4 at the top of the pane.
    eachPoint (pane, d, [&] (int, juce::Point<float> p)
    {
        const int left = juce::roundToInt (p.x), y = juce::roundToInt (p.y), centred = left - size / 2;
        const auto at = d.style == 0  ? juce::Point<int> (left, y - size / 2)
                      : d.style == -1 ? juce::Point<int> (centred, y - size)
                      : d.style == -4 ? juce::Point<int> (left, pane.plot().getY())
                                      : juce::Point<int> (centred, y);
        // Images are drawn with the opacity of the current colour, so a translucent output colour
        // would make the icon fade.
        pane.g.setOpacity (1.0f);
        pane.g.drawImage (strip, at.x, at.y - up, size, size, which * size, 0, size, size);
    });
}

// One line, between the first two visible bars that have a point: COND1 begins, from then on COND2 and COND1 both give some.
void drawSegment (FormulaPane& pane, const FormulaDraw& d)
{
    // Unlike holds, this takes positive values only.
    const auto second = [&d] (int bar) { const double value = valueOf (d, 2, bar); return CGraphBasicData::isValue (value) && value > truth; };
    // The search starts before the visible bars. If COND1 held at bar 40 and the view starts at
    // 100, COND2 may give a point from bar 100 on. If it never holds, begin ends past the last bar
    // and nothing is drawn.
    int begin = juce::jmax (0, d.series[0].firstValid);
    while (begin <= pane.last && ! holds (d, begin))
        ++begin;

    juce::Point<float> from;
    bool started = false;
    for (int bar = juce::jmax (begin, pane.first); bar <= pane.last; ++bar)
    {
        if (! second (bar) && ! holds (d, bar))
            continue;
        // Where both conditions hold at one bar, the price of COND2 is taken.
        const auto p = point (pane, d, second (bar) ? 3 : 1, bar);
        if (! hasPlace (p.y))
            continue;
        if (! std::exchange (started, true))
        {
            from = p;
            continue;
        }
        juce::Line<float> line (from, p);
        // An extended line gets the plot's diagonal as its length, 500 in a plot of 400 by 300.
        // From a start inside the plot that is enough to reach the edge in any direction.
        if (d.numbers[0] != 0)
            line.setEnd (line.getPointAlongLine (std::hypot (float (pane.plot().getWidth()), float (pane.plot().getHeight()))));
        return strokeDashed (pane.g, line, d.style, thickness (d));
    }
}

void drawPolyline (FormulaPane& pane, const FormulaDraw& d)
{
    juce::Point<float> before;
    bool started = false;
    eachPoint (pane, d, [&] (int, juce::Point<float> p)
    {
        // Bars without a point are bridged by a straight piece. The first visible point has
        // nothing before it, so no piece leads in from the left.
        if (std::exchange (started, true))
            strokeDashed (pane.g, { before, p }, d.style, thickness (d));
        before = p;
    });
}

// A bar between two prices: `share` of the bar's width, or `pixels` wide.
void drawStick (FormulaPane& pane, const FormulaDraw& d, float x, float a, float b, float share, float width)
{
    auto& g = pane.g;
    const float top = juce::jmin (a, b), height = std::abs (a - b);
    // The share counts in tenths of the bar's width. Up to 1 the stick is a single pixel wide, and
    // at least one high so that equal prices still show.
    if (share <= 1)
        return g.fillRect (int (x), juce::roundToInt (top), 1, juce::jmax (1, juce::roundToInt (height)));

    const float left = x - width / 2;
    // Prices at the same height leave no area to fill, so a flat dash is drawn instead, moved by
    // half a pixel to lie on the middle of a pixel row.
    if (height < 0.05f)
        return g.drawLine (left, std::floor (a) + 0.5f, left + width, std::floor (a) + 0.5f, juce::jmax (0.5f, d.thickness));
    const juce::Rectangle<float> area (left, top, juce::jmax (1.0f, width + 1), height);
    const int last = d.kind == FormulaDraw::stickUpDown || d.kind == FormulaDraw::stick || d.kind == FormulaDraw::stickEx ? int (d.numbers[0]) : 0;
    if (last < 1)
        return g.fillRect (area);
    // A hollow stick first covers what lies behind it, then gets its outline. The outline colour
    // also stays set for the next stick.
    g.setColour (pane.theme (colours::panel));
    g.fillRect (area);
    g.setColour (pane.colour);
    g.drawRect (area, 1.0f);
}

void drawSticks (FormulaPane& pane, const FormulaDraw& d)
{
    const float barWidth = pane.scale.getBarWidth();
    const auto rise = pane.theme (colours::chartRise), fall = pane.theme (colours::chartFall), own = pane.colour;
    eachPoint (pane, d, [&] (int bar, juce::Point<float> p)
    {
        double width = valueOf (d, 3, bar);
        // A missing width or -1 means 10, the full width of a bar. A width of 5 on a bar of 8
        // pixels gives 4.
        width = CGraphBasicData::isValue (width) && width != -1 ? width : 10;
        if (d.kind == FormulaDraw::stickUpDown)      // from the price down, in the colour of its direction
        {
            // pane.colour has to change as well, because drawStick takes the outline of a hollow
            // stick from it.
            pane.colour = valueOf (d, 2, bar) > 0 ? rise : fall;
            pane.g.setColour (pane.colour);
            drawStick (pane, d, p.x, p.y, float (pane.plot().getBottom()), float (width), barWidth * float (width) / 10);
            return;
        }
        const float end = pane.y (valueOf (d, 2, bar));
        // For stickEx the width is in pixels. One is taken off because drawStick adds one to its
        // area: 7 goes in as 6 and is filled 7 wide.
        if (hasPlace (end))
            drawStick (pane, d, p.x, p.y, end, float (width), d.kind == FormulaDraw::stickEx ? float (width) - 1 : barWidth * float (width) / 10);
    });
    // The pane belongs to the caller and goes back with the colour it came with.
    pane.colour = own;
}

void drawText (FormulaPane& pane, const juce::String& text, const juce::Font& font, float x, float bottom)
{
    // The extra pixel leaves room for rounding. A box 31 wide starts 15 pixels left of x and ends
    // at bottom.
    const int width = textWidth (font, text) + 1, height = juce::roundToInt (font.getHeight());
    pane.g.drawText (text, juce::roundToInt (x) - width / 2, juce::roundToInt (bottom) - height, width, height, juce::Justification::centredBottom, false);
}

void drawTexts (FormulaPane& pane, const FormulaDraw& d)
{
    const bool isNumber = d.kind == FormulaDraw::number;
    const auto font = makeYaHeiFont (isNumber ? 18.0f : 16.0f, isNumber ? juce::Font::plain : juce::Font::bold);
    const auto text = juce::String::fromUTF8 (d.text.c_str());
    // As with icons, the thickness is a shift upwards in pixels. Half the font's height puts the
    // middle of a text on its point, while a number stands on it.
    const float up = std::trunc (d.thickness), half = isNumber ? 0.0f : font.getHeight() / 2;
    const int decimals = juce::jlimit (0, 8, int (d.numbers[0]));
    pane.g.setFont (font);
    eachPoint (pane, d, [&] (int bar, juce::Point<float> p)
    {
        if (! isNumber)
            drawText (pane, text, font, p.x, p.y - up + half);
        else if (const double value = valueOf (d, 2, bar); CGraphBasicData::isValue (value))
            drawText (pane, formatDecimals (value, decimals), font, p.x, p.y - up);
    });
}

// At a fixed place, in thousandths of the pane or in pixels; the newest visible bar decides.
void drawTextAt (FormulaPane& pane, const FormulaDraw& d)
{
    if (! holds (d, pane.last))
        return;
    const auto area = pane.plot();
    const bool inPixels = d.numbers[0] != 0;
    // In a plot 800 wide, 500 thousandths start 400 pixels from its left edge, and in pixels the
    // number is added as it is.
    const int x = area.getX() + int (inPixels ? d.numbers[1] : area.getWidth() * d.numbers[1] / 1000);
    const int y = area.getY() + int (inPixels ? d.numbers[2] : area.getHeight() * d.numbers[2] / 1000);
    const auto font = makeYaHeiFont (16.0f, juce::Font::bold);
    const auto text = juce::String::fromUTF8 (d.text.c_str());
    pane.g.setFont (font);
    pane.g.drawText (text, x, y, textWidth (font, text) + 1, juce::roundToInt (font.getHeight()), juce::Justification::topLeft, false);
}

void drawVerticals (FormulaPane& pane, const FormulaDraw& d)
{
    const auto area = pane.plot().toFloat();
    // No price is needed for a line over the full height, so this goes through the bars itself
    // instead of using eachPoint.
    pane.eachBar ([&] (int bar)
    {
        if (holds (d, bar))
            strokeDashed (pane.g, { pane.x (bar), area.getY(), pane.x (bar), area.getBottom() }, d.style, thickness (d));
    });
}

void drawPartLine (FormulaPane& pane, const FormulaDraw& d)
{
    Points points;
    for (int bar = pane.first; bar <= pane.last; ++bar)
    {
        const auto p = point (pane, d, 1, bar);
        if (! holds (d, bar))
            points.emplace_back (p.x, ChartScale::noPlace);
        else
        {
            // If the condition holds at 5 and 6 but not at 4, the list has bar 4 without a place,
            // then bar 4 with its price, then 5 and 6. At the first visible bar there is no such
            // leading piece.
            if (bar > pane.first && ! holds (d, bar - 1))        // a run begins with the piece that leads to it
                points.push_back (point (pane, d, 1, bar - 1));
            points.push_back (p);
        }
    }
    drawChartLine (pane.g, points, pane.colour, thickness (d));
}

//======================================================================================================================
void fillBetween (FormulaPane& pane, const Points& upper, const Points& lower)
{
    // Fewer than three points enclose nothing. upper must not be empty when this is passed:
    // callers fill both lists in pairs or start upper with a point of their own.
    if (upper.size() + lower.size() < 3)
        return;
    juce::Path path;
    path.startNewSubPath (upper.front());
    for (size_t i = 1; i < upper.size(); ++i)
        path.lineTo (upper[i]);
    // Going back from right to left keeps the outline from crossing itself between the two edges.
    for (size_t i = lower.size(); i-- > 0;)
        path.lineTo (lower[i]);
    path.closeSubPath();
    pane.g.fillPath (path);
}

// Runs of bars where the condition holds: [from, to].
template <typename F>
void eachRun (const FormulaPane& pane, const FormulaDraw& d, F&& draw)
{
    for (int bar = pane.first; bar <= pane.last; ++bar)
    {
        if (! holds (d, bar))
            continue;
        const int from = bar;
        // The inner loop moves the outer counter to the end of the run. With the condition at 3, 4
        // and 7 the runs are 3 to 4 and 7 to 7, and a run is cut off at the edges of the view.
        while (bar < pane.last && holds (d, bar + 1))
            ++bar;
        draw (from, bar);
    }
}

// From the left edge of a run's first place to that of the place after it.
void fillRegions (FormulaPane& pane, const FormulaDraw& d)
{
    const float shift = pane.scale.getStep() / 2;
    eachRun (pane, d, [&] (int from, int to)
    {
        Points upper, lower;
        const auto add = [&] (int bar, float x)
        {
            const float a = pane.y (valueOf (d, 1, bar));
            float b = pane.y (valueOf (d, 2, bar));
            if (! hasPlace (a) || ! hasPlace (b))
                return;
            if (std::abs (a - b) < 2)
                b = b < a ? a - 2 : a + 2;           // never too thin to be seen
            upper.emplace_back (x, a);
            lower.emplace_back (x, b);
        };
        for (int bar = from; bar <= to; ++bar)
            add (bar, pane.x (bar) - shift);
        // The right edge takes the prices of the bar after the run, or of the last bar itself at
        // the end of the view. This gives a run of one bar two edges and so an area.
        add (to < pane.last ? to + 1 : to, pane.x (to) + shift);
        fillBetween (pane, upper, lower);
    });
}

// Between the middles of the bars; where the two prices cross at either end, the band narrows to the crossing.
void fillNarrowing (FormulaPane& pane, const FormulaDraw& d)
{
    const auto place = [&] (int which, int bar) { return point (pane, d, which, bar); };
    eachRun (pane, d, [&] (int from, int to)
    {
        Points upper, lower;
        const auto addCrossing = [&] (int inside, int outside)
        {
            // A crossing needs the neighbour's prices, so a run that reaches the edge of the view
            // ends upright.
            if (outside < pane.first || outside > pane.last)
                return;
            const auto a = place (1, inside), b = place (2, inside), c = place (1, outside), e = place (2, outside);
            juce::Point<float> crossing;
            if (hasPlace (a.y) && hasPlace (b.y) && hasPlace (c.y) && hasPlace (e.y)
                && juce::Line<float> (a, c).intersects ({ b, e }, crossing))
            {
                // The tip moves one pixel into the run, to the right at its left end and to the
                // left at its right end. It goes into both lists, which makes the band close in a
                // point.
                crossing.x += inside > outside ? 1.0f : -1.0f;
                upper.push_back (crossing);
                lower.push_back (crossing);
            }
        };
        addCrossing (from, from - 1);
        for (int bar = from; bar <= to; ++bar)
        {
            auto a = place (1, bar), b = place (2, bar);
            if (! hasPlace (a.y) || ! hasPlace (b.y))
                continue;
            // Where the first price lies lower on the screen, the band loses a pixel on each side:
            // 110 and 100 become 109 and 101. In the other order it keeps its full height.
            if (a.y - b.y > 2)
            {
                a.y -= 1;
                b.y += 1;
            }
            upper.push_back (a);
            lower.push_back (b);
        }
        // This comes after the bars, as the points must run from left to right.
        addCrossing (to, to + 1);
        fillBetween (pane, upper, lower);
    });
}

// Between two series, each run closed on the zero line.
void fillBands (FormulaPane& pane, const FormulaDraw& d)
{
    const float zero = pane.y (0), shift = pane.scale.getStep() / 2;
    if (! hasPlace (zero))
        return;
    eachRun (pane, d, [&] (int from, int to)
    {
        Points upper { { juce::jmax (0.0f, pane.x (from) - shift), zero } }, lower;
        for (int bar = from; bar <= to; ++bar)
        {
            if (const auto p = point (pane, d, 1, bar); hasPlace (p.y))
                upper.push_back (p);
            // The second price of the first bar is left out. The outline goes from zero over the
            // first prices down to zero on the right, back along the second prices, and closes at
            // its start. A run of one bar becomes a triangle.
            if (const auto p = point (pane, d, 2, bar); bar > from && hasPlace (p.y))
                lower.push_back (p);
        }
        upper.emplace_back (pane.x (to) + shift, zero);
        fillBetween (pane, upper, lower);
    });
}

//======================================================================================================================
void drawCandles (FormulaPane& pane, const FormulaDraw& d)
{
    auto& g = pane.g;
    // The body is 2 * half + 1 wide, always odd, so the wick stands in its middle. A bar width of
    // 8 gives half 3 and a body of 7; a width of 2 gives half 0 and a body as thin as the wick.
    const int half = juce::jmax (0, int ((pane.scale.getBarWidth() - 0.5f) / 2));
    pane.eachBar ([&] (int bar)
    {
        float y[4];
        for (int i = 0; i < 4; ++i)
            y[i] = pane.y (valueOf (d, i, bar));
        // The first series is price and condition in one and must be positive. A candle with any
        // of its four prices off the scale is left out.
        if (! (valueOf (d, 0, bar) > truth) || ! std::all_of (std::begin (y), std::end (y), hasPlace))
            return;
        // Colour and style follow the state of the chart's own bar, not the prices of the drawing.
        const int state = pane.data.getLimitState (bar), x = int (std::floor (pane.x (bar)));
        const int top = juce::roundToInt (juce::jmin (y[0], y[3])), bottom = juce::jmax (top + 1, juce::roundToInt (juce::jmax (y[0], y[3])));
        const int high = juce::roundToInt (y[1]), low = juce::roundToInt (y[2]);
        const int style = state >= 0 ? pane.candleStyles.second : pane.candleStyles.first;
        const juce::Rectangle<int> body (x - half, top, half * 2 + 1, bottom - top);

        g.setColour (pane.theme (state >= 2 ? colours::candleLimitUp : state >= 0 ? colours::candleRise
                                 : state == -1 ? colours::candleFall : colours::candleLimitDown));
        // The wick is drawn in two pieces, so that it does not run through a hollow body.
        g.fillRect (x, high, 1, top - high);
        g.fillRect (x, bottom, 1, low - bottom);
        // A body one pixel high or wide has no inside to leave open and is filled in any style.
        if (style == 2 || body.getHeight() == 1 || half == 0)
            g.fillRect (body);
        else if (style == 1)
            g.drawRect (body);
    });
}

void fillBackground (FormulaPane& pane, const FormulaDraw& d)
{
    // The first visible bar decides for the whole plot.
    if (! holds (d, pane.first))
        return;
    // The number goes through a signed type because turning a negative double straight into an
    // unsigned one is undefined. The low 24 bits are kept, so -1 gives white.
    const auto colour = [] (double rgb) { return juce::Colour (0xff000000u | juce::uint32 (juce::int64 (rgb) & 0xffffff)).withAlpha (0.5f); };
    const auto area = pane.plot().toFloat();
    // A third number of 1 runs the colours from top to bottom, any other from left to right.
    const auto end = d.numbers[2] == 1 ? area.getBottomLeft() : area.getTopRight();
    pane.g.setGradientFill ({ colour (d.numbers[0]), area.getTopLeft(), colour (d.numbers[1]), end, false });
    pane.g.fillRect (area);
}

void drawSlopes (FormulaPane& pane, const FormulaDraw& d)
{
    const int direction = int (d.numbers[0]);
    eachPoint (pane, d, [&] (int bar, juce::Point<float> p)
    {
        const double price = valueOf (d, 1, bar), slope = valueOf (d, 2, bar), length = valueOf (d, 3, bar);
        if (! CGraphBasicData::isValue (slope))
            return;
        const auto stroke = [&] (int side, int toEdge)
        {
            // The length counts in bars. Without a value it ends at the edge bar of the view; 0
            // stands for as many bars as the plot has pixels.
            const double n = ! CGraphBasicData::isValue (length) ? toEdge : length == 0 ? pane.plot().getWidth() : length;
            // To the left the line stops at x 0: from x 80 at a step of 8 it runs 10 bars at most.
            const double along = side < 0 ? juce::jmin (n, double (p.x / pane.scale.getStep())) : n;
            // The slope is a change of price per bar. From price 10 with slope 0.5, four bars to
            // the right end at 12 and four to the left at 8.
            const float y = pane.y (price + side * slope * along);
            if (hasPlace (y))
                strokeDashed (pane.g, { p, { p.x + float (side * along) * pane.scale.getStep(), y } }, d.style, thickness (d));
        };
        // Direction 1 draws to the left, 2 to both sides, and any other number to the right.
        if (direction == 1 || direction == 2)
            stroke (-1, bar - pane.first);
        if (direction != 1)
            stroke (1, pane.last - bar);
    });
}

// In thousandths of the pane.
void drawPlaneLine (FormulaPane& pane, const FormulaDraw& d)
{
    if (! holds (d, pane.first))
        return;
    const auto area = pane.plot();
    // Counting starts at 0, so 999 is the full width, and 499 in a plot 500 wide is 250 pixels in.
    // The height is measured upwards from the bottom: 99 in a plot 300 high lies 30 pixels above
    // it.
    const auto across = [&] (int which) { return float (area.getX() + int (area.getWidth() * (valueOf (d, which, pane.first) + 1) / 1000)); };
    const auto y = float (area.getBottom() - int (area.getHeight() * (d.numbers[0] + 1) / 1000));
    if (CGraphBasicData::isValue (valueOf (d, 1, pane.first)) && CGraphBasicData::isValue (valueOf (d, 2, pane.first)))
        pane.g.drawLine (across (1), y, across (2), y, juce::jmax (1.0f, d.thickness));
}

// isLine marks the kinds that a negative thickness switches off. For icons, texts and numbers the
// thickness is a shift, where a negative value moves them down. A painter listed for several kinds
// looks at d.kind itself.
constexpr struct { int kind; void (*draw) (FormulaPane&, const FormulaDraw&); bool isLine; } drawings[] = {
    { FormulaDraw::icon,        drawIcons,       false },  { FormulaDraw::line,       drawSegment,    true },
    { FormulaDraw::polyline,    drawPolyline,    true },   { FormulaDraw::stick,      drawSticks,     true },
    { FormulaDraw::drawText,    drawTexts,       false },  { FormulaDraw::textAt,     drawTextAt,     false },
    { FormulaDraw::number,      drawTexts,       false },  { FormulaDraw::vertical,   drawVerticals,  true },
    { FormulaDraw::partLine,    drawPartLine,    true },   { FormulaDraw::region,     fillRegions,    false },
    { FormulaDraw::kline,       drawCandles,     false },  { FormulaDraw::background, fillBackground, false },
    { FormulaDraw::slope,       drawSlopes,      true },   { FormulaDraw::stickUpDown, drawSticks,    true },
    { FormulaDraw::stickEx,     drawSticks,      true },   { FormulaDraw::planeLine,  drawPlaneLine,  true },
    { FormulaDraw::regionEx,    fillNarrowing,   false },  { FormulaDraw::band,       fillBands,      false }
};

}

void drawDrawing (FormulaPane& pane, const FormulaDraw& drawing)
{
    // Painters count on this colour being set. A kind that is not in the table draws nothing.
    pane.g.setColour (pane.colour);
    for (const auto& one : drawings)
        if (one.kind == drawing.kind && ! (one.isLine && drawing.thickness < 0))
            one.draw (pane, drawing);
}
