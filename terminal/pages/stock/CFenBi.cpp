/*
 * Paints a stock's trades one to a row and turns their pages by key and wheel. The ticks live in
 * data: resized tells it how many rows fit, paint draws those it reports as visible, and its
 * change callback triggers a repaint. The formatting helpers and data are also open to derived
 * panels, which can lay out the same ticks differently.
 */
#include "pages/stock/CFenBi.h"

#include "data/formula/BarTimes.h"
#include "data/quotes/Numbers.h"
#include "frame/Messages.h"

using juce::Justification;
using juce::KeyPress;

// Splits the seconds since midnight: 33900 gives 9 hours, 565 % 60 = 25 minutes and 0 seconds, so
// "09:25:00".
juce::String clockText (std::int64_t time)
{
    const int second = bar_times::secondOfDay (time);
    return juce::String::formatted ("%02d:%02d:%02d", second / 3600, second / 60 % 60, second % 60);
}

CFenBi::CFenBi (const juce::String& name) : StockPanel (name)
{
    data.setListener (this);
    setWantsKeyboardFocus (true);
}

bool CFenBi::showsTradeCount() const                { return ! juce::String (data.getObjInfo().code).startsWithIgnoreCase ("SH"); }
juce::String CFenBi::priceOf (const v1::Tick& tick) const        { return formatDecimals (tick.price, juce::jmax (0, data.getObjInfo().getDecimal())); }

juce::String CFenBi::volumeOf (const v1::Tick& tick) const
{
    // A direction other than 1 or 0 gets no letter.
    return juce::String (data.handsOf (tick.volume)) + (tick.direction == 1 ? " B" : tick.direction == 0 ? " S" : "");
}

void CFenBi::setVolumeColour (juce::Graphics& g, const v1::Tick& tick) const
{
    // Kind 2 is tested first and so overrides the colour of the direction.
    const bool isAuction = tick.kind == 2;
    g.setColour (findColour (isAuction ? colours::stockTitleText : tick.direction == 1 ? colours::rise
                                       : tick.direction == 0 ? colours::fall : colours::unchanged));
}

//==============================================================================

void CFenBi::resized()
{
    StockPanel::resized();
    // Counts whole rows: a height of 100 holds 4.
    data.setRowCount (getHeight() / rowHeight);
}

void CFenBi::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    g.setFont (makeYaHeiFont (16.0f));
    if (data.isWithoutTrades())
        drawNoTrades (g, getLocalBounds());
    const auto ticks = data.getVisibleTicks();
    auto area = getLocalBounds().reduced (5, 0);
    // Up to 5 pixels of spare height go above the first row. Four rows in 100 leave 16, so the gap
    // is 5; when the rows fill the height it is 0.
    area.removeFromTop (juce::jlimit (0, 5, getHeight() - int (ticks.size()) * rowHeight));
    // Stays null for the first row, which therefore has no dividing line above it.
    const v1::Tick* before = nullptr;
    for (const auto& tick : ticks)
    {
        paintRow (g, area.removeFromTop (rowHeight), tick, before);
        before = &tick;
    }
}

void CFenBi::paintRow (juce::Graphics& g, juce::Rectangle<int> row, const v1::Tick& tick, const v1::Tick* before) const
{
    // row is captured by reference, so the line spans what is left of it at the time of the call:
    // the hour line has the full width, the later one starts 9 pixels further in.
    const auto dashes = [&] (float thickness)
    {
        static constexpr float pattern[] { 4, 4 };
        g.setColour (findColour (colours::tickHourLine));
        g.drawDashedLine ({ row.getTopLeft().toFloat(), row.getTopRight().toFloat() }, pattern, 2, thickness);
    };
    // Times are in seconds, so the quotient changes with the hour: 35999 gives 9 and 36000 gives
    // 10.
    if (before != nullptr && before->time / 3600 != tick.time / 3600)
        dashes (1);
    row.removeFromLeft (9);
    // Marks the step from a tick with a boundary value to one without.
    if (before != nullptr && before->boundary != 0 && tick.boundary == 0)
        dashes (2);

    const int width = textWidth (g.getCurrentFont(), "00:00:00");
    drawText (g, clockText (tick.time), row.removeFromLeft (width), colours::tickTime, Justification::centredLeft);
    if (showsTradeCount())
    {
        g.setColour (findColour (colours::tickCount));
        g.drawFittedText (juce::String (tick.tradeCount), row.removeFromRight (width * 2 / 3).withTrimmedRight (3), Justification::centredRight, 1, 0.6f);   // an index has many
    }
    // The count has already been cut from the right, so price and volume share what remains, or
    // more where no count is shown.
    drawText (g, priceOf (tick), row.removeFromLeft (row.getWidth() / 2 - 5), riseColour (tick.price, data.getPreClose()), Justification::centredRight);
    setVolumeColour (g, tick);
    g.drawText (volumeOf (tick), row.withTrimmedRight (10), Justification::centredRight, true);
}

void CFenBi::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    wheel.deltaY < 0 ? data.pageDown() : data.pageUp();
}

void CFenBi::mouseDoubleClick (const juce::MouseEvent&)
{
    openStockDetailType5 (getComponentName(), pageParams);
}

bool CFenBi::keyPressed (const KeyPress& key)
{
    if (key == KeyPress::upKey)
        data.pageUp();
    else if (key == KeyPress::downKey)
        data.pageDown();
    else if (key == KeyPress::returnKey)
        openStockDetailType5 (getComponentName(), pageParams);
    else
        return StockPanel::keyPressed (key);
    // Tells JUCE that the key is used up, so that it is not offered to the parent.
    return true;
}
