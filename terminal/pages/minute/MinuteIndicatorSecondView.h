#pragma once

// The lines, sticks and bars of an indicator in its own pane.

#include "pages/minute/FormulaNumberY.h"
#include "pages/minute/MinuteIndicatorBaseView.h"

class MinuteIndicatorSecondView final : public MinuteIndicatorBaseView
{
public:
    MinuteIndicatorSecondView (const Min_Data&, const MinFormulaData&, const XCoordinate&, const FormulaNumberY&);

private:
    void paintContent (juce::Graphics&) override;
    void paintLine (juce::Graphics&, const MinFormulaData::Day&, const QNFormulaLine&, juce::Colour) const;
    void paintSticks (juce::Graphics&, const MinFormulaData::Day&, const QNFormulaLine&) const;
    void paintBars (juce::Graphics&, const MinFormulaData::Day&, const QNFormulaLine&) const;

    const Min_Data& minutes;
    const MinFormulaData& formula;
};

juce::Colour outputColour (const juce::Component&, std::uint32_t own, int place);    // of a line: its own, or that of its place
