#pragma once

// A strategy's model: a tag for buying or selling, and the model's name. Clicks go to the row below.

#include "widgets/table/BaseCellComponent.h"

class StragetyModel : public BaseCellComponent
{
public:
    StragetyModel();

    void setModel (int kind, const juce::String& text);             // kind 0 buys, 1 sells; "一" stands for no model

    void setCellData (std::shared_ptr<CCellBase>, int row, int columnIndex, bool repaintNow) override;
    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::Label tagLabel, textLabel;
    juce::String modelText;
};
