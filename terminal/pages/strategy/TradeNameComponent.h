#pragma once

// A trade strategy's name and a tag with its kind. Clicks go to the row below.

#include "widgets/table/BaseCellComponent.h"

class TradeNameComponent : public BaseCellComponent
{
public:
    TradeNameComponent();

    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label nameLabel;
    int kind = -1;
};
