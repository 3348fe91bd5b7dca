/*
 * Lays the ticks out in columns side by side, filled from top to bottom and then from left to
 * right. It takes the data, formats and paging from CFenBi and replaces the layout. resized asks
 * data for columns times rows, and paint slices the ticks with the same two functions, so the
 * numbers agree. Header and rows both get their cells from split, which keeps them in line.
 */
#include "pages/stock/CFenBiDetail.h"

using juce::Justification;
using juce::KeyPress;

static constexpr int titleHeight = 24, headerHeight = 25;

int CFenBiDetail::rowsOfAColumn() const
{
    // A height of 600 leaves 549 below title and header, so 26 rows; a very low panel gives 0
    // instead of a negative number.
    return juce::jmax (0, (getHeight() - headerHeight - 2 - titleHeight) / rowHeight);
}

void CFenBiDetail::resized()
{
    // CFenBi::resized is passed over because it would set the row count for a single column. At
    // 1000 by 600 there are 3 columns of 26 rows, so 78 ticks.
    StockPanel::resized();
    data.setRowCount (columns() * rowsOfAColumn());
}

CFenBiDetail::Cells CFenBiDetail::split (juce::Rectangle<int> row) const
{
    // Widths come from sample texts in the font the rows are painted with. Where no trade count is
    // shown, count stays an empty rectangle and the other cells gain its width.
    const auto font = makeYaHeiFont (16.0f);
    Cells cells;
    cells.time = row.removeFromLeft (textWidth (font, "0000:0000:0000"));
    if (showsTradeCount())
        cells.count = row.removeFromRight (textWidth (font, "0000:00"));
    cells.price = row.removeFromLeft ((row.getWidth() - 3) / 2);
    cells.volume = row;
    return cells;
}

void CFenBiDetail::paintSeparators (juce::Graphics& g, const Cells& cells, int colour) const
{
    g.setColour (findColour (colour));
    // An empty count cell has no height, so nothing is drawn for it.
    for (const auto& cell : { cells.time, cells.price, cells.volume, cells.count })
        g.fillRect (cell.getRight() - 1, cell.getY(), 1, cell.getHeight());
}

void CFenBiDetail::paintHeader (juce::Graphics& g, juce::Rectangle<int> area) const
{
    g.setColour (findColour (colours::ticksHeader));
    g.fillRect (area);
    g.setFont (makeYaHeiFont (16.0f));
    const auto cells = split (area);
    drawText (g, L"时间", cells.time.reduced (5, 0), colours::ticksHeaderText, Justification::centredLeft);
    drawText (g, L"成交价", cells.price.reduced (5, 0), colours::ticksHeaderText, Justification::centredRight);
    drawText (g, L"成交手数", cells.volume.reduced (5, 0), colours::ticksHeaderText, Justification::centredRight);
    if (showsTradeCount())
        drawText (g, L"笔数", cells.count.reduced (5, 0), colours::ticksHeaderText, Justification::centredRight);
    paintSeparators (g, cells, colours::ticksHeaderSeparator);
    g.setColour (findColour (colours::ticksHeaderLine));
    // The edge lines come last and so cover the ends of the separators.
    g.fillRect (area.withHeight (1));
    g.fillRect (area.removeFromBottom (1));
}

void CFenBiDetail::paintRow (juce::Graphics& g, juce::Rectangle<int> row, const v1::Tick& tick) const
{
    // The cells are taken before the bottom line is cut off the row, so they keep its full height.
    const auto cells = split (row);
    g.setColour (findColour (colours::ticksLine));
    g.fillRect (row.removeFromBottom (1));
    paintSeparators (g, cells, colours::ticksLine);
    drawText (g, clockText (tick.time), cells.time.reduced (5, 0), colours::tickTime, Justification::centredLeft);
    drawText (g, priceOf (tick), cells.price.reduced (5, 0), riseColour (tick.price, data.getPreClose()), Justification::centredRight);
    if (showsTradeCount())
        drawText (g, juce::String (tick.tradeCount), cells.count.reduced (5, 0), colours::tickCount, Justification::centredRight);
    setVolumeColour (g, tick);
    g.drawText (volumeOf (tick), cells.volume.withTrimmedRight (10), Justification::centredRight, true);
}

void CFenBiDetail::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    auto area = getLocalBounds();
    drawPageTitle (g, area.removeFromTop (titleHeight));

    if (data.isWithoutTrades())
        drawNoTrades (g, area);
    const auto ticks = data.getVisibleTicks();
    const int rows = rowsOfAColumn(), count = columns();
    for (int column = 0; column < count; ++column)
    {
        // Multiplying before dividing spreads the rounding: a width of 1000 in 3 columns is cut at
        // 333, 666 and 1000, with no strip left over.
        auto strip = area.withX (column * getWidth() / count).withRight ((column + 1) * getWidth() / count);
        paintHeader (g, strip.removeFromTop (headerHeight));
        g.setFont (makeYaHeiFont (16.0f));
        // With 26 rows, the second column shows ticks 26 to 51. When the ticks run out, the
        // remaining columns have just their header.
        for (int i = column * rows; i < juce::jmin ((column + 1) * rows, int (ticks.size())); ++i)
            paintRow (g, strip.removeFromTop (rowHeight), ticks[std::size_t (i)]);
    }
}

bool CFenBiDetail::keyPressed (const KeyPress& key)
{
    // Stepping to another stock is tried first. Return is swallowed because CFenBi would use it to
    // open the full page; other keys go on to CFenBi.
    return stepsStock (key) || key == KeyPress::returnKey || CFenBi::keyPressed (key);
}
