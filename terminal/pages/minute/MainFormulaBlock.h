#pragma once

// One built-in indicator over the price line: the average price of a stock, the leading line of an index. Part of the price
// pane, which lays it over its view.

#include "data/minute/MinFormulaData.h"
#include "pages/minute/LegendItem.h"
#include "pages/minute/PriceAxes.h"
#include "pages/minute/XCoordinate.h"

class MainFormulaBlock final : public juce::Component
{
public:
    MainFormulaBlock (const Min_Data&, const XCoordinate&, MainPercentY&);

    bool setFormula (const juce::String& name)                   { return formula.setFormula (name); }
    const juce::String& getFormulaName() const                   { return formula.getName(); }

    void compute();                                              // enters its range with the percent axis
    LegendItems getLegend (std::int64_t moment) const;           // -1: the latest

    void paint (juce::Graphics&) override;

private:
    const Min_Data& minutes;
    const XCoordinate& timeAxis;
    MainPercentY& percentAxis;
    MinFormulaData formula;
};
