#include "pages/stock/CFenJiaDetail.h"

#include "data/quotes/Numbers.h"

using juce::Justification;
using juce::KeyPress;

static constexpr int pricesTitleHeight = 30, pricesHeaderHeight = 25, rowHeight = 25;

void CFenJiaDetail::resized()                       { fitRows (pricesTitleHeight + pricesHeaderHeight, rowHeight); }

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
    drawPageTitle (g, area.removeFromTop (pricesTitleHeight));

    static const std::pair<Column, const wchar_t*> captions[] { { number, L"序号" }, { price, L"价格" }, { total, L"成交手数" }, { buy, L"买盘" },
                                                                { sell, L"卖盘" }, { bar, L"成交分布" }, { share, L"占比率" } };
    auto header = area.removeFromTop (pricesHeaderHeight);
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
