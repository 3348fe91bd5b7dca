#pragma once

// The value axis of an indicator pane. Large values are shown in a power of ten, named at the lower edge.

#include "data/minute/MinFormulaData.h"
#include "pages/minute/BasicYCoodinate.h"

class FormulaNumberY final : public BasicYCoodinate
{
public:
    explicit FormulaNumberY (const MinFormulaData& data) : BasicYCoodinate (leftOfChart), formula (data) {}
    bool update();                                               // false: range and levels are as before

private:
    void buildLevels() override;
    juce::String cursorText (double value) const override;

    const MinFormulaData& formula;
    juce::String builtFor;
    double unit = 1;
};
