#pragma once

// Up to three small icons side by side, chosen by the cell's icon flags. Clicks go to the row below.

#include "widgets/table/BaseCellComponent.h"

class CCellIndexIcon : public BaseCellComponent
{
public:
    CCellIndexIcon();

    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void paint (juce::Graphics&) override;

private:
    int iconFlags = 0;
};
