#pragma once

// The chips as horizontal bars, each at the height at which the chart's price axis shows its price. Red: bought below the close;
// cyan: above it; white: the average. Owned by the chip panel; message thread.

#include <functional>
#include <vector>

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CChipCalc.h"
#include "pages/kchart/axes/ChartScale.h"

struct ChipRow
{
    double volume = 0, price = 0;
    float y = 0;
    juce::Colour colour;
};

class CChip : public juce::Component
{
public:
    CChip();

    std::function<void (double y, double profitPercent, double price)> onCursorMoved;      // y -1: there is none
    std::function<float (double price)> placeOf;                // y beside the chart; ChartScale::noPlace: there is none

    void setData (ChipStatus);                                  // the calculator has new chips, or none
    void onCursor (double y, double price);
    const std::vector<ChipRow>& getRows() const                 { return rows; }           // from the highest price down

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;

private:
    ChipStatus status = ChipStatus::available;
    std::vector<ChipRow> rows;
    double largest = 0, averageCost = -1, axisTop = -1, axisBottom = -1;
    float cursorY = -1;
};
