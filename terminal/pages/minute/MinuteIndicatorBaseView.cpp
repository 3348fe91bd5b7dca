/*
 * Draws what the panes of the chart have in common, in a fixed order: the shaded strip of the call
 * auction, the grid, then the subclass's paintContent(), which is left out while the value axis
 * has no range. The time axis counts x from further left than the view does, so
 * BasicXCoordinate::margin is taken off each x before it is drawn. The dashed lines are images
 * kept from one paint to the next.
 */
#include "pages/minute/MinuteIndicatorBaseView.h"

#include "widgets/looks/Colours.h"

MinuteIndicatorBaseView::MinuteIndicatorBaseView (const XCoordinate& x, const BasicYCoodinate& y) : timeAxis (x), valueAxis (y)
{
    setInterceptsMouseClicks (false, false);
}

void MinuteIndicatorBaseView::repaintSince (std::int64_t moment)
{
    // Moments are in seconds, so 60 is one minute. A negative x, also what moment 0 gives,
    // repaints the whole view; the 3 pixels further down leave room for the width of the line.
    const double x = moment > 0 ? timeAxis.timeToX (moment - 60) : -1;           // the line comes from the minute before
    if (x < 0)
        repaint();
    else
        repaint (getLocalBounds().withTrimmedLeft (int (x) - BasicXCoordinate::margin - 3));
}

void MinuteIndicatorBaseView::paint (juce::Graphics& g)
{
    if (const int width = timeAxis.getAuctionAreaWidth(); width > 0)
    {
        g.setColour (juce::Colour (0x10808080));
        g.fillRect (1, 1, width, getHeight() - 2);
    }
    paintGrid (g);
    if (valueAxis.hasRange())
        paintContent (g);
}

// Single pixels: hundreds of short lines would cost more than everything else in the chart.
static juce::Image makeDashes (int length, int on, int off, juce::Colour colour, bool vertical)
{
    juce::Image line (juce::Image::ARGB, vertical ? 1 : juce::jmax (1, length), vertical ? juce::jmax (1, length) : 1, true);
    // With 3 on and 4 off, pixels 0 to 2 are set and 3 to 6 stay clear, then it starts again.
    for (int i = 0; i < length; ++i)
        if (i % (on + off) < on)
            line.setPixelAt (vertical ? 0 : i, vertical ? i : 0, colour);
    return line;
}

void MinuteIndicatorBaseView::paintGrid (juce::Graphics& g)
{
    const auto colour = findColour (colours::minuteFrame);
    // A new look empties `dashes`; its width of 0 then differs from the view's, and both images
    // are made again in the new colour.
    if (dashes.getWidth() != getWidth() || verticalDashes.getHeight() != getHeight())
    {
        dashes = makeDashes (getWidth(), 3, 4, colour, false);
        verticalDashes = makeDashes (getHeight(), 4, 5, colour, true);
    }
    g.setColour (colour);
    for (const auto& level : valueAxis.getLevels())
        if (level.line == YScalePoint::solid)
            g.fillRect (0, int (level.y), getWidth(), 1);
        else if (level.line == YScalePoint::dashed)
            g.drawImageAt (dashes, 0, int (level.y));

    const auto& days = timeAxis.getDays();
    for (const auto& day : days)
    {
        if (&day != &days.front())
            g.fillRect (int (day.x) - BasicXCoordinate::margin, 0, 1, getHeight());
        // The first and last labels get no line. Written as i + 1 < size, the test also holds for
        // an empty list, where size() - 1 would wrap round.
        for (size_t i = 1; i + 1 < day.labels.size(); ++i)
        {
            const int x = int (day.labels[i].x) - BasicXCoordinate::margin;
            if (day.labels[i].minor)
                g.drawImageAt (verticalDashes, x, 0);
            else
                g.fillRect (x, 0, 1, getHeight());
        }
    }
}
