#include "pages/stock/CFenJia.h"

#include "data/quotes/Numbers.h"
#include "frame/Messages.h"
#include "pages/stock/CFenBi.h"

using juce::Justification;
using juce::KeyPress;

CFenJia::CFenJia (const juce::String& name) : StockPanel (name)
{
    data.setListener (this);
    setWantsKeyboardFocus (true);
}

void CFenJia::fitRows (int above, int height)
{
    StockPanel::resized();
    data.setRowCount (juce::jmax (0, getHeight() - above) / height);
}

juce::String CFenJia::priceOf (const PriceVolumeRow& row) const  { return formatDecimals (row.price, juce::jmax (0, data.getObjInfo().getDecimal())); }

int CFenJia::priceColour (const PriceVolumeRow& row) const
{
    return row.price > data.getPreClose() ? colours::levelsRise : row.price < data.getPreClose() ? colours::levelsFall : colours::unchanged;
}

void CFenJia::paintBar (juce::Graphics& g, juce::Rectangle<int> area, const PriceVolumeRow& row) const
{
    if (data.getMaxVolume() <= 0)
        return;
    auto rest = area.toFloat();
    for (const auto& [volume, colour] : { std::pair (row.buy, colours::levelsRise), std::pair (row.sell, colours::levelsFall) })
    {
        g.setColour (findColour (colour));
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
    const int priceWidth = textWidth (font, data.getObjInfo().isIndex() ? "00000.00" : "0000.00");
    for (const auto& level : rows)
    {
        auto row = area.removeFromTop (21).withTrimmedLeft (9);
        drawText (g, priceOf (level), row.removeFromLeft (priceWidth), priceColour (level), Justification::centredLeft);
        drawText (g, juce::String (data.handsOf (level.total)), row.removeFromLeft (70), colours::levelsVolume, Justification::centredRight);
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
    return true;
}

//==============================================================================
// The whole page

static constexpr int titleHeight = 30, headerHeight = 25, rowHeight = 25;

void CFenJiaDetail::resized()                       { fitRows (titleHeight + headerHeight, rowHeight); }

CFenJiaDetail::Cells CFenJiaDetail::split (juce::Rectangle<int> row)
{
    Cells cells;
    cells[share] = row.removeFromRight (80);
    for (const auto& [column, width] : { std::pair (number, 50), std::pair (price, 80), std::pair (total, 100), std::pair (buy, 100), std::pair (sell, 100) })
    {
        cells[column] = row.removeFromLeft (width);
        row.removeFromLeft (1);
    }
    cells[bar] = row;
    return cells;
}

void CFenJiaDetail::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    auto area = getLocalBounds();
    paintPageTitle (g, *this, data.getObjInfo(), area.removeFromTop (titleHeight));

    static const std::pair<Column, const wchar_t*> captions[] { { number, L"序号" }, { price, L"价格" }, { total, L"成交手数" }, { buy, L"买盘" },
                                                                { sell, L"卖盘" }, { bar, L"成交分布" }, { share, L"占比率" } };
    auto header = area.removeFromTop (headerHeight);
    g.setColour (findColour (colours::ticksHeaderLine));
    g.fillRect (header.removeFromBottom (1));
    g.setFont (makeYaHeiFont (17.0f));
    const auto justify = [] (int column) { return column == number || column == bar ? Justification::centred : Justification::centredRight; };
    const auto titles = split (header);
    for (const auto& [column, caption] : captions)
    {
        g.setColour (findColour (colours::ticksHeader));
        g.fillRect (titles[column]);
        drawText (g, caption, titles[column].reduced (7, 0), colours::ticksHeaderText, justify (column));
    }

    if (data.isWithoutTrades())
        drawNoTrades (g, area);
    g.setFont (makeYaHeiFont (16.0f));
    const auto rows = data.getVisibleRows();
    int serial = data.getWindowStart();
    for (const auto& level : rows)
    {
        auto row = area.removeFromTop (rowHeight);
        g.setColour (findColour (colours::ticksLine));
        g.fillRect (row.removeFromBottom (1));
        const auto cells = split (row);
        const auto hands = [&] (std::int64_t shares) { return juce::String (data.handsOf (shares)); };
        const std::tuple<Column, juce::String, int> texts[] {
            { number, juce::String (++serial), colours::ticksText }, { price, priceOf (level), priceColour (level) },
            { total, hands (level.total), colours::levelsVolume }, { buy, hands (level.buy), colours::ticksText },
            { sell, hands (level.sell), colours::ticksText }, { share, formatDecimals (level.share, 2) + "%", colours::ticksText } };
        for (const auto& [column, text, colour] : texts)
            drawText (g, text, cells[column].reduced (7, 0), colour, justify (column));
        paintBar (g, cells[bar].reduced (6, 6), level);
    }
}

bool CFenJiaDetail::keyPressed (const KeyPress& key)
{
    return stepsStock (key) || key == KeyPress::returnKey || CFenJia::keyPressed (key);
}
