#pragma once

// The component in which a formula is drawn, over the lines of its axis. Owned by the formula block; message thread.

#include <functional>

#include "pages/kchart/axes/CY_Coordinate.h"
#include "pages/kchart/indicator/CFormula_View.h"

class FormulaViewContext : public juce::Component
{
public:
    FormulaViewContext (CFormula_View&, CY_Coordinate* axis);   // axis: null over the price, which has the lines already

    std::function<juce::String()> notice;                       // why there is nothing to draw; empty: there is

    void paint (juce::Graphics&) override;
    void resized() override                                     { view.setBounds (getLocalBounds()); }

private:
    CFormula_View& view;
    CY_Coordinate* const axis;
};
