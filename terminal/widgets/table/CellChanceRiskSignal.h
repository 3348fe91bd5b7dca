#pragma once

// A signal's icon and text in a table cell, lit up under the mouse.

#include "widgets/table/BaseCellComponent.h"

class CellChanceRiskSignal : public BaseCellComponent
{
public:
    void setHovered (int);

    void mouseEnter (const juce::MouseEvent&) override              { setHovered (1); }
    void mouseExit (const juce::MouseEvent&) override               { setHovered (0); }
    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
};
