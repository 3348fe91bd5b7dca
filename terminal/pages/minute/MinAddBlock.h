#pragma once

// Another instrument over the price line, by its change from its own previous close. Part of the price pane, which lays it
// over its view.

#include "pages/minute/LegendItem.h"
#include "pages/minute/PriceAxes.h"
#include "pages/minute/XCoordinate.h"

class MinAddBlock final : public juce::Component, private Min_Data::Listener
{
public:
    MinAddBlock (const XCoordinate&, MainPercentY&, int colourId);

    void load (const juce::String& code, const Min_Data& shown);     // for the same days as the chart
    void follow (const Min_Data& shown)                          { load (getCode(), shown); }

    juce::String getCode() const                                 { return juce::String (minutes.getCode()); }
    juce::String getName() const                                 { return minutes.getName(); }
    const int colourId;
    std::function<void()> onChange;                              // new minutes: the range may be another one

    void enterRange();
    LegendItems getLegend (std::int64_t moment) const;           // -1: the latest

    void paint (juce::Graphics&) override;

private:
    void minDataChanged (std::int64_t) override;

    const XCoordinate& timeAxis;
    MainPercentY& percentAxis;
    Min_Data minutes { *this };
    std::vector<std::int64_t> moments;
    std::vector<double> prices;
};
