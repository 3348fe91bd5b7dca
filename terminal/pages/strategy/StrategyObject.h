#pragma once

// The instrument that a strategy watches, and below it the strategy's state in small tags.

#include "widgets/table/BaseCellComponent.h"

class StrategyObject : public BaseCellComponent
{
public:
    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    juce::String code, title;                                       // the title is looked up once for a code
    int state = -1;
    bool copied = false;
    juce::String validity;
};
