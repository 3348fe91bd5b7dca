#include "pages/stock/CStockInfoFive.h"

#include <numeric>

#include "data/quotes/Numbers.h"

CStockInfoFive::CStockInfoFive (const juce::String& name) : StockPanel (name)
{
    data.setListener (this);
}

void CStockInfoFive::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    g.setFont (makeYaHeiFont (18.0f));
    auto area = getLocalBounds().reduced (15, 0);
    paintImbalance (g, area.removeFromTop (30));
    g.setColour (findColour (colours::stockTitleBorder));
    g.fillRect (1, 30, getWidth() - 2, 1);
    paintSides (g, area.removeFromLeft (55).withTrimmedRight (15));

    static const juce::String captions[] { L"卖五", L"卖四", L"卖三", L"卖二", L"卖一", L"买一", L"买二", L"买三", L"买四", L"买五" };
    const auto& levels = data.getFiveLevels();
    const float rowHeight = float (area.getHeight()) / 10;
    for (int row = 0; row < 10; ++row)
    {
        const int top = area.getY() + int (float (row) * rowHeight), bottom = area.getY() + int (float (row + 1) * rowHeight);
        const bool sell = row < 5;
        const int level = sell ? 4 - row : row - 5;
        paintLevel (g, area.withY (top).withHeight (bottom - top), captions[row],
                    (sell ? levels.sellPrices : levels.buyPrices)[level], (sell ? levels.sellVolumes : levels.buyVolumes)[level]);
        if (row == 4)
            paintStrength (g, bottom);
    }
}

void CStockInfoFive::paintImbalance (juce::Graphics& g, juce::Rectangle<int> area) const
{
    const auto& levels = data.getFiveLevels();
    const double hands = levels.orderDiff / data.getVolumeUnit();
    const std::tuple<juce::String, double, juce::String> parts[] {
        { L"委比:", levels.orderRatio, formatDecimals (levels.orderRatio, data.getDecimals()) + "%" },
        { L"委差:", hands, formatAmountText (hands, data.getDecimals(), false) } };
    const int half = area.getWidth() / 2;
    for (const auto& [caption, value, text] : parts)
    {
        auto part = area.removeFromLeft (half);
        drawText (g, caption, part.removeFromLeft (textWidth (g.getCurrentFont(), caption) + 2), colours::stockCaption, juce::Justification::centredLeft);
        const bool clear = data.isTimeToClear();
        drawText (g, clear ? nothing : signedText (value, text), part,
                  clear || value == 0 ? colours::stockCaption : riseColour (value, 0), juce::Justification::centred);
    }
}

// "卖盘" beside the upper five levels, "买盘" beside the lower five, written downwards.
void CStockInfoFive::paintSides (juce::Graphics& g, juce::Rectangle<int> area) const
{
    const int half = area.getHeight() / 2;
    for (const auto* side : { L"卖", L"买" })
    {
        auto part = area.removeFromTop (half);
        drawText (g, side, part.removeFromTop (half / 2 - 4), colours::stockCaption, juce::Justification::centredBottom);
        drawText (g, L"盘", part.withTrimmedTop (4), colours::stockCaption, juce::Justification::centredTop);
    }
}

void CStockInfoFive::paintLevel (juce::Graphics& g, juce::Rectangle<int> row, const juce::String& caption, double price, std::int64_t volume) const
{
    drawText (g, caption, row.removeFromLeft (textWidth (g.getCurrentFont(), caption) + 2), colours::stockCaption, juce::Justification::centredLeft);
    const bool shown = ! data.isTimeToClear() && price > 0 && volume > 0;
    drawText (g, shown ? formatDecimals (price, data.getDecimals()) : nothing, row.removeFromLeft (row.getWidth() / 2),
              shown ? riseColour (price, data.getFiveLevels().preClose) : colours::stockCaption, juce::Justification::centredRight);
    drawText (g, shown ? juce::String (volume / data.getVolumeUnit()) : nothing, row, colours::tickCount, juce::Justification::centredRight);
}

// Which side is stronger: a line in two colours.
void CStockInfoFive::paintStrength (juce::Graphics& g, int y) const
{
    if (data.isTimeToClear())
    {
        g.setColour (findColour (colours::stockTitleBorder));
        g.fillRect (0, y, getWidth(), 1);
        return;
    }
    const auto& levels = data.getFiveLevels();
    const auto sumOf = [] (const std::int64_t (&volumes)[5]) { return std::accumulate (volumes, volumes + 5, 0.0); };
    const double buy = sumOf (levels.buyVolumes), all = buy + sumOf (levels.sellVolumes);
    const int split = all > 0 ? int (getWidth() * buy / all) : 0;
    g.setColour (findColour (colours::rise));
    g.fillRect (0, y, split, 2);
    g.setColour (findColour (colours::fall));
    g.fillRect (split, y, getWidth() - split, 2);
}
