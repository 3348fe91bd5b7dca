/*
 * Draws the visible bars of a K-line series as candles, and turns places on the chart into bars
 * and prices and back. Two counts run through it: a slot starts at the first visible bar, an index
 * at the first bar of the series, and getFirstIndex() is the difference. Painting and hit tests
 * share one scale, which invalidate() must have fitted to the series; without bars or a price
 * range they end at once. Selecting sets a flag that paint shows as markers. Points of drawn lines
 * keep time, price and offset, from which their pixels are worked out again.
 */
#include "pages/kchart/price/CK_View.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "widgets/looks/Fonts.h"

void CK_View::paint (juce::Graphics& g)
{
    if (isEmpty())
        return;

    // Bars closer than half a pixel share one. Groups are counted from the first bar of all, so that scrolling changes none.
    const int group = barsPerSlot(), first = series.getFirstIndex(), count = barCount();
    const auto clip = g.getClipBounds();
    // Widened by a group on both sides, as a candle that starts outside the clip may still stand
    // for bars inside it.
    const int from = juce::jmax (0, scale.slotAt (float (clip.getX())) - group), to = juce::jmin (count - 1, scale.slotAt (float (clip.getRight())) + group);
    const Look look { colour (colours::candleRise), colour (colours::candleFall), colour (colours::candleLimitUp), colour (colours::candleLimitDown) };
    const auto single = colourOverride != -1 ? colour (colourOverride) : juce::Colour();

    PixelFill pixels (g);
    for (int slot = from; slot <= to; ++slot)
    {
        KBar bar;
        // Slot 0 is drawn even in the middle of a group, or the left edge would stay bare. With
        // groups of 3 and first index 7, slot 0 joins bars 7 and 8, and slot 2 joins 9 to 11.
        if ((first + slot) % group != 0 && slot != 0)
            continue;
        if (! series.getBar (first + slot, bar) || bar.time == 0)
            continue;
        // The shadow spans the extremes of the whole group, so no spike is lost when bars are
        // joined.
        KBar next;
        for (int more = 1; more < group && (first + slot + more) % group != 0 && series.getBar (first + slot + more, next); ++more)
        {
            bar.high = juce::jmax (bar.high, next.high);
            bar.low = juce::jmin (bar.low, next.low);
        }
        const int state = limitStateOf (bar, series.getObjInfo());
        drawCandle (pixels, bar, slot, state > 0 ? styles.second : styles.first,
                    colourOverride != -1 ? single : state == 2 ? look.limitUp : state == 1 ? look.rise : state == -1 ? look.fall : look.limitDown);
    }

    if (colourOverride == -1)
        drawHighLowLabels (g);
    if (selected)
        drawSelectionMarkers (g);
}

// A step of 0.2 pixels gives int (2.5) + 1 = 3 bars to a candle. Never below 1, since paint
// divides by it.
int CK_View::barsPerSlot() const
{
    const float step = scale.getStep();
    return step > 0.5f || step <= 0 ? 1 : int (0.5f / step) + 1;
}

// Held beside the pane: a wrong price may lie beyond all numbers of rows.
int CK_View::rowOf (double price) const
{
    // Limited before it is rounded, to one row past either edge, so that an end out of sight still
    // falls outside the pane.
    return juce::roundToInt (juce::jlimit (float (bounds.getY() - 1), float (bounds.getBottom() + 1), scale.yOf (price)));
}

// In whole pixels: the shadow in the middle of its body.
void CK_View::drawCandle (PixelFill& pixels, const KBar& bar, int slot, int style, juce::Colour look) const
{
    // The width is always odd, which leaves the shadow an exact middle: a bar 6 wide gives half =
    // 2 and a body of 5 pixels.
    const int middle = int (std::floor (scale.xOf (slot))), half = juce::jmax (0, int ((scale.getBarWidth() - 0.5f) / 2));
    // Equal open and close still get one row, or the body would vanish.
    const int top = rowOf (juce::jmax (bar.open, bar.close)), bottom = juce::jmax (top + 1, rowOf (juce::jmin (bar.open, bar.close)));
    // Held to the ends of the body, so that neither shadow gets a negative height.
    const int high = juce::jmin (top, rowOf (bar.high)), low = juce::jmax (bottom, rowOf (bar.low));
    const juce::Rectangle<int> body (middle - half, top, half * 2 + 1, bottom - top);

    // No room for a body beside the shadow: one line from high to low shows the bar.
    if (half == 0 && (style == hollow || style == solid))
        pixels.fill ({ middle, high, 1, low - high }, look);
    else
    {
        // Two pieces that stop at the body, as a single line would show through a hollow one.
        pixels.fill ({ middle, high, 1, top - high }, look);
        pixels.fill ({ middle, bottom, 1, low - bottom }, look);
        if (body.getHeight() == 1 || style == solid)
            pixels.fill (body, look);
        else if (style == hollow)
            pixels.frame (body, look);
    }
}

// Marks the highest and lowest bar that the series reports; nothing is drawn when either is
// missing or the decimals are unknown.
void CK_View::drawHighLowLabels (juce::Graphics& g) const
{
    const int decimals = series.getDecimals();
    const auto [highest, lowest] = series.getHighLowIndexes();
    if (decimals < 0 || highest < 0 || lowest < 0)
        return;

    const auto font = makeYaHeiFont (14.0f);
    const int height = int (font.getHeight());
    g.setFont (font);
    g.setColour (colour (colours::candleExtremes));
    const auto label = [&] (int index, double price, int above)
    {
        const int x = int (scale.xOf (index - series.getFirstIndex()));
        auto text = formatDecimals (price, juce::jmin (5, decimals));
        // Measured with an arrow before its side is chosen, because the choice depends on the
        // width.
        const int width = textWidth (font, text + juce::String (L"←")) + 2;
        const bool roomLeft = x - width > scale.getPlot().getX();
        text = roomLeft ? text + juce::String (L"→") : juce::String (L"←") + text;
        const int top = scale.getPlot().getY() - 1;             // news are marked above
        // The inner jmax keeps the limits in order where the pane is lower than the text.
        const int y = juce::jlimit (top, juce::jmax (top, bounds.getBottom() - height), rowOf (price) - above);
        g.drawText (text, roomLeft ? x - width : x + 1, y, width, height, juce::Justification::centred, false);
    };
    // The offsets put the middle of the text 2 pixels above the high and 2 below the low. With a
    // height of 18 they are 11 and 7.
    label (highest, series.getBars().at (FormulaBars::high, highest), height / 2 + 2);
    label (lowest, series.getBars().at (FormulaBars::low, lowest), height / 2 - 2);
}

void CK_View::drawSelectionMarkers (juce::Graphics& g) const
{
    g.setColour (colour (colours::chartSelection));
    KBar bar;
    // At least three bars apart, so that the squares don't run together when bars are narrow.
    for (int slot = 0; slot < barCount(); slot += juce::jmax (3, scale.barsPerMark()))
        if (series.getBar (series.getFirstIndex() + slot, bar) && bar.time != 0)
            g.fillRect (int (scale.xOf (slot)) - 2, int (scale.yOf (bar.open)) - 2, 4, 4);
}

//======================================================================================================================
int CK_View::hitTest (int x, int y, bool clamp)
{
    if (isEmpty())
        return -1;
    const int slot = scale.slotAt (float (x));
    // Right of the last bar nothing is hit, even with clamp; barIndexAtX differs here and gives
    // the last slot.
    if (slot >= barCount())
        return -1;
    // Clamped, the height of the mouse plays no part, and places left of the bars count as slot 0.
    if (clamp)
        return juce::jmax (0, slot);
    KBar bar;
    // Half a pixel more on each side, and whole rows up and down, keep thin or flat bars within
    // reach.
    const bool hit = slot >= 0 && std::abs (float (x) - scale.xOf (slot)) <= scale.getBarWidth() * 0.5f + 0.5f
                     && series.getBar (series.getFirstIndex() + slot, bar) && bar.time != 0
                     && float (y) >= std::floor (scale.yOf (bar.high)) && float (y) <= std::ceil (scale.yOf (bar.low));
    return hit ? slot : -1;
}

bool CK_View::selectAt (juce::Point<int> p)
{
    // Coordinates below -1 leave the selection as it was; any other miss clears it.
    if (p.x < -1 || p.y < -1)
        return false;
    selected = hitTest (p.x, p.y, false) >= 0;
    return selected;
}

// Needs bars but no price range, as only x matters.
int CK_View::barIndexAtX (float x, bool clamp) const
{
    if (barCount() < 1)
        return -1;
    const int slot = scale.slotAt (x);
    return clamp ? juce::jlimit (0, barCount() - 1, slot) : slot >= 0 && slot < barCount() ? slot : -1;
}

juce::Point<float> CK_View::getBarPoint (int slot) const
{
    KBar bar;
    if (isEmpty() || slot < 0 || slot >= barCount() || ! series.getBar (series.getFirstIndex() + slot, bar))
        return { -1, -1 };
    return { scale.xOf (slot), scale.yOf (bar.close) };
}

//======================================================================================================================
void CK_View::keyPointToPixel (KeyPoint& point)
{
    // Unset first, so that a point whose time isn't found keeps no pixels from an earlier layout.
    point.x = point.y = KeyPoint::unsetCoordinate;
    const int index = series.findIndexByTime (point.Time);
    const float y = scale.yOf (point.Price);
    if (isEmpty() || index < 0 || y <= ChartScale::noPlace)
        return;
    // Offset counts bars past the newest one. A point on bar 99 with offset 5 stands in slot 64
    // when the first index is 40.
    point.x = scale.xOf (index + point.Offset - series.getFirstIndex());
    point.y = y;
}

// Left of all bars it stands on the first one: a time that no bar has would never be found again.
int CK_View::placeKeyPoint (KeyPoint& point) const
{
    // Callers have checked that there are bars; without them newest would be -1 and there would be
    // no time to read.
    const int newest = series.getBars().size() - 1;
    const int index = juce::jmax (0, series.getFirstIndex() + scale.slotAt (point.x));
    point.Price = scale.valueAt (point.y);
    // The reverse of keyPointToPixel: index 104 with newest 99 becomes the time of bar 99 and
    // offset 5.
    point.Offset = juce::jmax (0, index - newest);
    point.Time = series.getTime (juce::jmin (index, newest));
    point.x = scale.xOf (index - series.getFirstIndex());
    return index;
}

void CK_View::pixelToKeyPoint (KeyPoint& point)
{
    if (! isEmpty() && point.isPlaced())
        placeKeyPoint (point);
}

void CK_View::snapKeyPoint (KeyPoint& point, bool attract)
{
    if (isEmpty() || ! point.isPlaced())
        return;
    // Kept before placeKeyPoint moves x to the middle of the bar, since distances are measured
    // from the mouse itself.
    const juce::Point<float> mouse (point.x, point.y);
    const int index = placeKeyPoint (point);
    // Past the newest bar there is no candle to catch the point.
    if (! attract || point.Offset > 0)
        return;

    // Open at the left edge of the body, close at its right one, and the open of the next bar. Of equals the later one.
    const float half = scale.getBarWidth() * 0.5f, x = point.x;
    struct Candidate { float x; double price; int index; };
    std::vector<Candidate> candidates;
    KBar bar;
    if (series.getBar (index, bar))
        candidates = { { x - half, bar.open, index }, { x, bar.high, index }, { x, bar.low, index }, { x + half, bar.close, index } };
    if (series.getBar (index + 1, bar))
        candidates.push_back ({ x + scale.getStep() - half, bar.open, index + 1 });

    // Starts at the hit radius, so a price further away never attracts and the point stays where
    // it was placed.
    float nearest = float (point.hitRadius);
    for (const auto& c : candidates)
    {
        const float distance = mouse.getDistanceFrom ({ c.x, scale.yOf (c.price) });
        if (distance > nearest)
            continue;
        nearest = distance;
        point.Price = c.price;
        point.Time = series.getTime (c.index);
        // The middle of the bar, not the body edge that was measured: keyPointToPixel gives this x
        // again from the time.
        point.x = scale.xOf (c.index - series.getFirstIndex());
        point.y = scale.yOf (c.price);
    }
}

void CK_View::getBarMetrics (float& step, float& gap)
{
    step = scale.getStep();
    gap = scale.getGap();
}

// Takes an index that must exist, not a slot; its x may lie outside the pane.
CandleRecord CK_View::recordOf (int index) const
{
    const auto bar = series.getBars()[index];
    const float x = scale.xOf (index - series.getFirstIndex());
    return { bar.open, bar.close, bar.preClose, bar.time,
             { x, scale.yOf (bar.open) }, { x, scale.yOf (bar.high) }, { x, scale.yOf (bar.low) }, { x, scale.yOf (bar.close) } };
}

// Appends to out without clearing it. The bars come from the pixels of the points, not their
// times, so these must be up to date, and from must not lie right of to, or nothing is added.
void CK_View::collectCandles (const KeyPoint& from, const KeyPoint& to, std::vector<CandleRecord>& out)
{
    if (isEmpty() || ! from.isPlaced() || ! to.isPlaced())
        return;
    // Held to bars that exist, so ends drawn beyond either side of the series are cut off.
    const int first = juce::jmax (0, series.getFirstIndex() + scale.slotAt (from.x));
    const int last = juce::jmin (series.getBars().size() - 1, series.getFirstIndex() + scale.slotAt (to.x));
    for (int i = first; i <= last; ++i)
        out.push_back (recordOf (i));
}
