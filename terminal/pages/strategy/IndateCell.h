#pragma once

// How long a strategy is valid, on two lines; grey once it is over.

#include "widgets/table/BaseCellComponent.h"

class IndateCell : public BaseCellComponent
{
public:
    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void paint (juce::Graphics&) override;

private:
    juce::String firstLine, secondLine, status;
};
