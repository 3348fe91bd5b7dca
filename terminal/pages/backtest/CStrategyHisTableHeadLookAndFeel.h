#pragma once

// The header of the back-test's trades: a grid, and arrows at the columns that can be sorted.

#include "widgets/looks/LookAndFeelBase.h"

class CStrategyHisTableHeadLookAndFeel final : public LookAndFeelBase
{
public:
    CStrategyHisTableHeadLookAndFeel();

    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;
    void drawTableHeaderColumn (juce::Graphics&, juce::TableHeaderComponent&, const juce::String& name, int columnId, int width, int height,
                                bool over, bool down, int flags) override;

private:
    juce::Image sortedUp, sortedDown, sortable;
};
