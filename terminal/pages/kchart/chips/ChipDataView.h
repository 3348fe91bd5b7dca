#pragma once

// The figures of the chips: share in profit, average cost, the prices between which 90 and 70 percent of them were bought.
// Content of the scrolling area below the chips; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/kline/CChipCalc.h"

class ChipDataView : public juce::Component
{
public:
    static constexpr int fullWidth = 295, fullHeight = 190;

    ChipDataView();

    void setStatus (ChipStatus);                                // other instrument or period: hidden
    juce::String textOf (int label) const                       { return labels[label].getText(); }
    static juce::String formatValue (double);                   // "--" where there is none

    enum { date, profit, average, concentration90, concentration70, low90, high90, low70, high70, labelCount };

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void update (bool known);

    juce::Label labels[labelCount];
    bool cleared = true;
    double values[labelCount] {};
};
