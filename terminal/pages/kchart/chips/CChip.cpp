/*
 * Draws the distribution of chips as bars one pixel high. setData copies the calculator's bins
 * into rows from the highest price down, resized gives each row its y, and paint scales the
 * lengths to the largest volume. onCursor keeps the line of the cross-hair and passes on the share
 * in profit at its price.
 */
#include "pages/kchart/chips/CChip.h"

#include <limits>

#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr int aboveAxis = 18, besideAxis = 23;            // pixels over the highest price; over it and under the lowest
static constexpr double equal = std::numeric_limits<double>::epsilon();

CChip::CChip()
{
    setInterceptsMouseClicks (false, false);
}

void CChip::setData (ChipStatus newStatus)
{
    status = newStatus;
    rows.clear();
    largest = 0;
    averageCost = axisTop = axisBottom = -1;
    if (status != ChipStatus::available)
        onCursor (-1, 0);
    else
    {
        const auto* calculator = CChipCalc::getInstance();
        const auto& chips = calculator->getChips();
        calculator->getAxisRange (axisTop, axisBottom);
        const double close = calculator->targetClose(), cost = chips.averageCost();
        // An average off the axis, or one that is not a number, becomes -1, and paint then marks
        // no row.
        averageCost = cost <= axisTop && cost >= axisBottom ? cost : -1;
        const auto& bins = chips.getBins();
        if (cost == cost)                            // not a number: there are no chips
            for (auto bin = bins.rbegin(); bin != bins.rend(); ++bin)
            {
                // A bin exactly at the close is cyan: with a close of 10.00, 9.99 is red and 10.00
                // is not.
                rows.push_back ({ bin->volume, bin->price, 0, juce::Colour (close > bin->price + 1e-9 ? 0xffff0024 : 0xff00ffff) });
                largest = juce::jmax (largest, bin->volume);
            }
    }
    resized();
    repaint();
}

void CChip::resized()
{
    // An axis without extent would make the division below fail. The rows stay away until the next
    // setData.
    if (axisTop - axisBottom < equal || ! CGraphBasicData::isValue (axisBottom))
        rows.clear();
    for (auto& row : rows)
    {
        row.y = placeOf ? placeOf (row.price) : ChartScale::noPlace;
        // Linear fallback where the chart gives no place: on an axis from 12 to 10 and a height of
        // 241, price 11 lies at 0.5 * 218 + 18 = 127.
        if (row.y <= ChartScale::noPlace)
            row.y = float ((axisTop - row.price) / (axisTop - axisBottom) * (getHeight() - besideAxis) + aboveAxis);
    }
}

void CChip::paint (juce::Graphics& g)
{
    g.fillAll (findColour (colours::panel));
    if (status == ChipStatus::available)
    {
        bool marked = averageCost <= 0;
        for (const auto& row : rows)
        {
            // Relies on the falling order of prices: the first row at or below the average is
            // marked, and no later one. An average of 10.05 between bins at 10.10 and 10.00 marks
            // 10.00.
            const bool isAverage = ! marked && row.price <= averageCost + equal;
            marked = marked || isAverage;
            g.setColour (isAverage ? findColour (colours::chartText) : row.colour);
            g.fillRect (0, juce::roundToInt (row.y), juce::jmax (2, int (row.volume / largest * (getWidth() - 10))), 1);
        }
        return;
    }

    g.setColour (juce::Colour (0xff999999));
    g.setFont (makeYaHeiFont (18.0f));
    const auto* text = status == ChipStatus::otherInstrument ? L"本指标不适用当前品种"
                     : status == ChipStatus::otherPeriod     ? L"本指标不适用当前周期" : L"数据异常";
    g.drawText (juce::String (text), getLocalBounds(), juce::Justification::centred, true);
}

void CChip::paintOverChildren (juce::Graphics& g)
{
    if (cursorY < 0)
        return;
    g.setColour (juce::Colour (0xff999999));
    g.fillRect (0, int (cursorY), getWidth(), 1);
}

void CChip::onCursor (double y, double price)
{
    const bool shown = status == ChipStatus::available && y >= 0;
    cursorY = shown ? float (y) : -1.0f;
    repaint();
    // The calculator is asked only while the line shows; otherwise listeners get -1, 0, 0.
    if (onCursorMoved)
        onCursorMoved (shown ? y : -1, shown ? CChipCalc::getInstance()->profitPercentAt (price) : 0, shown ? price : 0);
}
