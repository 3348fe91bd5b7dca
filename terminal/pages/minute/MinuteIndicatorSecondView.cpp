/*
 * Paints the outputs of a formula, day by day, as sticks, volume bars or, for other styles, a
 * line. Each painter walks the visible minutes with forVisibleMinutes(), whose index counts in the
 * day's times and is used for the output's arrays too. Those arrays may be shorter than the times,
 * so the index is checked against them before a value is read.
 */
#include "pages/minute/MinuteIndicatorSecondView.h"

#include "data/minute/MinuteTime.h"
#include "data/quotes/Numbers.h"
#include "widgets/curve/ChartLine.h"
#include "widgets/looks/Colours.h"

static const juce::Colour fallingBar (0xff25d1db);   // cyan, in both themes

MinuteIndicatorSecondView::MinuteIndicatorSecondView (const Min_Data& data, const MinFormulaData& f, const XCoordinate& x, const FormulaNumberY& y)
    : MinuteIndicatorBaseView (x, y), minutes (data), formula (f)
{
}

juce::Colour outputColour (const juce::Component& owner, std::uint32_t own, int place)
{
    // A line's own colour has its alpha bits set to opaque: 0x00ff8000 becomes 0xffff8000. Without
    // one, the first three places have theme colours, and a line in a later place is transparent.
    static constexpr int places[] { colours::minuteOutput1, colours::minuteOutput2, colours::minuteOutput3 };
    if (own != QNFormulaLine::defaultColour)
        return juce::Colour (own | 0xff000000);
    return juce::isPositiveAndBelow (place, int (std::size (places))) ? owner.findColour (places[place]) : juce::Colours::transparentBlack;
}

void MinuteIndicatorSecondView::paintContent (juce::Graphics& g)
{
    for (const auto& day : formula.getDays())
        for (size_t i = 0; i < day.outputs.size(); ++i)
        {
            const auto* line = day.outputs[i].line.get();
            if (line == nullptr)
                continue;
            switch (line->style)
            {
                case QNFormulaLine::sticks:        paintSticks (g, day, *line); break;
                case QNFormulaLine::volumeSticks:  paintBars (g, day, *line); break;
                default:                           paintLine (g, day, *line, outputColour (*this, line->colour, int (i)));
            }
        }
}

void MinuteIndicatorSecondView::paintLine (juce::Graphics& g, const MinFormulaData::Day& day, const QNFormulaLine& line, juce::Colour colour) const
{
    std::vector<juce::Point<float>> points;
    forVisibleMinutes (g, timeAxis, day.times, [&] (size_t i, float x)
    {
        if (i < line.values.size() && hasValue (line.values[i]))
            points.emplace_back (x, float (valueAxis.yOf (line.values[i])));
    });
    drawChartLine (g, points, colour);
}

static void fillColumn (juce::Graphics& g, int x, double from, double to)
{
    // The ends may come in either order. A column that rounds to nothing, such as 40.4 to 40.2,
    // still gets one pixel.
    const int top = juce::roundToInt (juce::jmin (from, to)), bottom = juce::roundToInt (juce::jmax (from, to));
    g.fillRect (x, top, 1, juce::jmax (1, bottom - top));
}

void MinuteIndicatorSecondView::paintSticks (juce::Graphics& g, const MinFormulaData::Day& day, const QNFormulaLine& line) const
{
    const double zero = valueAxis.yOf (0);
    // One pass for each colour, so that it is set once and not per stick. A value of exactly 0
    // counts as not rising and leaves one pixel on the zero line.
    for (const bool rising : { true, false })
    {
        g.setColour (rising ? findColour (colours::minuteRise) : fallingBar);
        forVisibleMinutes (g, timeAxis, day.times, [&] (size_t i, float x)
        {
            if (i < line.values.size() && hasValue (line.values[i]) && (line.values[i] > 0) == rising)
                fillColumn (g, columnOf (*this, x), valueAxis.yOf (line.values[i]), zero);
        });
    }
}

// Red where the price rose or stayed. In the auction: what matched stands below, what did not hangs from the top, each
// in the colour of the side that has more.
void MinuteIndicatorSecondView::paintBars (juce::Graphics& g, const MinFormulaData::Day& day, const QNFormulaLine& line) const
{
    const bool hasLate = minutes.hasAfterHours();
    const int height = getHeight();
    // The order matters: the values index colourOf, and the loop below stops at `late` when there
    // are no minutes after hours.
    enum Kind { rising, falling, late, kinds };
    const auto kindOf = [&] (size_t i)
    {
        // A marker of 0 or more decides first, then the after-hours clock, then the comparison
        // with the minute before. The first minute has none before it and counts as rising.
        if (i < line.markers.size() && line.markers[i] >= 0)
            return line.markers[i] == 1 ? rising : falling;
        if (hasLate && minutes.isAfterHours (clockOf (day.times[i])))
            return late;
        return i > 0 && i < line.second.size() && line.second[i] < line.second[i - 1] ? falling : rising;
    };
    const juce::Colour colourOf[] { findColour (colours::minuteRise), fallingBar, findColour (colours::minuteAfterHours) };
    for (int kind = 0; kind < (hasLate ? kinds : late); ++kind)
    {
        g.setColour (colourOf[kind]);
        forVisibleMinutes (g, timeAxis, day.times, [&] (size_t i, float x)
        {
            if (i >= line.values.size() || kindOf (i) != kind)
                return;
            if (line.values[i] > 0)
                fillColumn (g, columnOf (*this, x), valueAxis.yOf (line.values[i]), height);
            // The length is what the same value would take from the bottom up: in a view 100 high,
            // a y of 70 gives a bar from 0 to 30.
            if (i < line.markers.size() && line.markers[i] >= 0 && i < line.fourth.size() && line.fourth[i] > 0)
                fillColumn (g, columnOf (*this, x), 0, height - valueAxis.yOf (line.fourth[i]));
        });
    }
}
