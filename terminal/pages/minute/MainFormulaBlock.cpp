/*
 * Computes one indicator and draws it over the price line, as sticks or as a curve. compute()
 * enters the extremes with the shared percent axis, except for DKX, and the price pane then
 * updates that axis; paint() reads the result back through lineYOfPrice(). compute() therefore has
 * to run before the axis is updated. getLegend() supplies text for the average price alone.
 */
#include "pages/minute/MainFormulaBlock.h"

#include "data/quotes/Numbers.h"
#include "pages/minute/MinuteIndicatorBaseView.h"
#include "widgets/curve/ChartLine.h"
#include "widgets/looks/Colours.h"

MainFormulaBlock::MainFormulaBlock (const Min_Data& data, const XCoordinate& x, MainPercentY& y)
    : minutes (data), timeAxis (x), percentAxis (y), formula (data, true)
{
    setInterceptsMouseClicks (false, false);
}

void MainFormulaBlock::compute()
{
    // Kept for DKX, whose sticks are all scaled by the maximum: when it changes, the old sticks
    // are wrong too and the whole block is painted again.
    const double before = formula.getMax();
    formula.compute();
    if (formula.getName() != "DKX")
        percentAxis.ranges.update (formula.getName().toStdString(), formula.getMax(), formula.getMin(), minutes.getPreClose());
    else if (formula.getMax() != before)                         // has a scale of its own
        repaint();
}

void MainFormulaBlock::paint (juce::Graphics& g)
{
    // Prices have no place on the axis without a range.
    if (! percentAxis.hasRange())
        return;
    const double base = minutes.getPreClose();
    for (const auto& day : formula.getDays())
        for (const auto& output : day.outputs)
        {
            if (output.line == nullptr)
                continue;
            const auto& line = *output.line;
            if (line.style == QNFormulaLine::sticks)             // about the middle, a quarter of the pane high at most
            {
                const int middle = getHeight() / 2;
                // With a height of 200 and a maximum of 25 the scale is 50 / 25 = 2, so a value of
                // 10 makes a stick of 20 pixels up from y = 100, and -10 one of 20 down. A maximum
                // of zero or less gives scale 0 and nothing to see, instead of a division by zero.
                const double scale = formula.getMax() > 0 ? (getHeight() / 4) / formula.getMax() : 0;
                forVisibleMinutes (g, timeAxis, day.times, [&] (size_t i, float x)
                {
                    // There may be fewer values than minutes, so the index is checked before the
                    // value is read.
                    if (i >= line.values.size() || ! hasValue (line.values[i]) || line.values[i] == 0)
                        return;
                    const int length = juce::roundToInt (scale * line.values[i]);
                    g.setColour (findColour (length > 0 ? colours::minuteRise : colours::minuteFall));
                    g.fillRect (columnOf (*this, x), length > 0 ? middle - length : middle, 1, std::abs (length));
                });
                continue;
            }
            // Started anew for each day and output, so no line joins one day to the next.
            std::vector<juce::Point<float>> points;              // goes straight on over minutes without a value
            forVisibleMinutes (g, timeAxis, day.times, [&] (size_t i, float x)
            {
                if (i < line.values.size() && hasValue (line.values[i]) && line.values[i] > 0)
                    points.emplace_back (x, percentAxis.lineYOfPrice (base, line.values[i]));
            });
            // The or sets full opacity: 0x00ff00 becomes 0xff00ff00. Without it a colour stored
            // with no alpha would be invisible. The default colour is looked up in the theme
            // instead.
            drawChartLine (g, points, line.colour == QNFormulaLine::defaultColour ? findColour (colours::minuteLine) : juce::Colour (line.colour | 0xff000000));
        }
}

LegendItems MainFormulaBlock::getLegend (std::int64_t moment) const
{
    if (formula.getName() != "AVERAGE")
        return {};                                               // the lines of an index speak for themselves
    const int decimals = juce::jmax (2, minutes.getInfo().getDecimal());
    LegendItems items;
    // Adds label and value as a pair, as the title line expects; a missing value still takes its
    // place as "--".
    for (const auto& entry : formula.getValuesAt (moment).entries)
    {
        items.push_back ({ juce::String (L"均价:"), colours::minuteLabel });
        items.push_back ({ hasValue (entry.value) ? formatDecimals (entry.value, decimals) : juce::String ("--"), colours::minuteLine });
    }
    return items;
}
