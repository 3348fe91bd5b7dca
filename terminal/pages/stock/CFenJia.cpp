/*
 * Paints the volume traded at each price, with its share and a bar split into buying and selling.
 * data holds the rows and their greatest volume: fitRows tells it how many rows there is room for,
 * keys and wheel turn its pages, and paint draws the visible ones from top to bottom.
 */
#include "pages/stock/CFenJia.h"

#include "data/quotes/Numbers.h"
#include "frame/Messages.h"

using juce::Justification;
using juce::KeyPress;

CFenJia::CFenJia (const juce::String& name) : StockPanel (name)
{
    data.setListener (this);
    setWantsKeyboardFocus (true);
}

// above is the space kept free of rows and height that of one row, which must not be 0. A panel of
// 200 with 24 above and rows of 21 holds 176 / 21 = 8.
void CFenJia::fitRows (int above, int height)
{
    StockPanel::resized();
    data.setRowCount (juce::jmax (0, getHeight() - above) / height);
}

juce::String CFenJia::priceOf (const PriceVolumeRow& row) const  { return formatDecimals (row.price, juce::jmax (0, data.getObjInfo().getDecimal())); }

int CFenJia::priceColour (const PriceVolumeRow& row) const
{
    // A price equal to the previous close has the unchanged colour.
    return row.price > data.getPreClose() ? colours::levelsRise : row.price < data.getPreClose() ? colours::levelsFall : colours::unchanged;
}

void CFenJia::paintBar (juce::Graphics& g, juce::Rectangle<int> area, const PriceVolumeRow& row) const
{
    // Keeps the division below from having a zero divisor.
    if (data.getMaxVolume() <= 0)
        return;
    auto rest = area.toFloat();
    for (const auto& [volume, colour] : { std::pair (row.buy, colours::levelsRise), std::pair (row.sell, colours::levelsFall) })
    {
        g.setColour (findColour (colour));
        // Both parts are measured against the full width, not the rest. With a greatest volume of
        // 100 and a width of 200, 30 bought and 20 sold give 60 and 40, and the other 100 stay
        // empty.
        g.fillRect (rest.removeFromLeft (float (area.getWidth()) * float (double (volume) / double (data.getMaxVolume()))));
    }
}

void CFenJia::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    const auto font = makeYaHeiFont (16.0f);
    if (data.isWithoutTrades())
        drawNoTrades (g, getLocalBounds());
    g.setFont (font);
    const auto rows = data.getVisibleRows();
    auto area = getLocalBounds().reduced (5, 0);
    area.removeFromTop (juce::jlimit (0, 5, getHeight() - int (rows.size()) * 21));
    // The sample for an index has one digit more, which makes its price column wider.
    const int priceWidth = textWidth (font, data.getObjInfo().isIndex() ? "00000.00" : "0000.00");
    for (const auto& level : rows)
    {
        auto row = area.removeFromTop (21).withTrimmedLeft (9);
        drawText (g, priceOf (level), row.removeFromLeft (priceWidth), priceColour (level), Justification::centredLeft);
        drawText (g, juce::String (data.handsOf (level.total)), row.removeFromLeft (70), colours::levelsVolume, Justification::centredRight);
        // The share is cut from the right before the bar is drawn, so the bar gets what lies
        // between volume and share.
        drawText (g, formatDecimals (level.share, 2) + "%", row.removeFromRight (60).withTrimmedRight (3), colours::ticksText, Justification::centredRight);
        paintBar (g, row.reduced (5, 5), level);
    }
}

void CFenJia::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    wheel.deltaY < 0 ? data.pageDown() : data.pageUp();
}

void CFenJia::mouseDoubleClick (const juce::MouseEvent&)
{
    openStockDetailType4 (getComponentName(), pageParams);
}

bool CFenJia::keyPressed (const KeyPress& key)
{
    if (key == KeyPress::upKey)
        data.pageUp();
    else if (key == KeyPress::downKey)
        data.pageDown();
    else if (key == KeyPress::returnKey)
        openStockDetailType4 (getComponentName(), pageParams);
    else
        return StockPanel::keyPressed (key);
    // Reached when one of the keys above was used; other keys have gone to StockPanel.
    return true;
}
