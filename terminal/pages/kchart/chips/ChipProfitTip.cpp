/*
 * Turns the share in profit at the cross-hair into texts and draws them beside its line and at the
 * bottom. setValues prepares the texts, paint only places them.
 */
#include "pages/kchart/chips/ChipProfitTip.h"

#include "data/quotes/Numbers.h"
#include "widgets/looks/Fonts.h"

juce::String cutToCents (double value)
{
    // Cuts instead of rounding. The small addition helps values such as 10.12, whose hundredfold
    // may fall just short of 1012 in binary.
    return formatDecimals (std::trunc (value * 100 + (value < 0 ? -1e-6 : 1e-6)) / 100, 2);
}

void ChipProfitTip::setValues (double newY, double profitPercent, double price)
{
    setVisible (newY >= 0);
    if (newY < 0)
        return;
    y = float (newY);
    const bool known = profitPercent >= 0;
    profitable = known ? cutToCents (profitPercent) : juce::String ("--");
    // Taken from the text already cut, so that both shares add up to 100 as shown: 33.339 gives
    // 33.33 and 66.67.
    trapped = known ? formatDecimals (100 - profitable.getDoubleValue(), 2) : juce::String ("--");
    priceText = known ? cutToCents (price) : juce::String ("--");
    repaint();
}

void ChipProfitTip::paint (juce::Graphics& g)
{
    const auto percent = [] (const juce::String& value) { return value == "--" ? value : value + "%"; };
    const auto row = [&] (const juce::String& text, int x, int top, int width, juce::Justification where)
    {
        g.drawText (text, x, top, width, 20, where, true);
    };
    g.setColour (juce::Colour (0xff999999));
    g.setFont (makeYaHeiFont (18.0f));
    // Two lines of 20 pixels meet at this height. In a height of 300 it stops at 260, so they end
    // at 280, where the bottom row begins.
    const int middle = juce::jlimit (20, juce::jmax (20, getHeight() - 40), int (y));
    row (juce::String (L"套牢：") + percent (trapped), getWidth() - 105, middle - 20, 105, juce::Justification::centredLeft);
    row (juce::String (L"获利：") + percent (profitable), getWidth() - 105, middle, 105, juce::Justification::centredLeft);
    row (priceText + juce::String (L"元处获利盘 ") + percent (profitable), 0, getHeight() - 20, getWidth() - 10, juce::Justification::centredRight);
}
