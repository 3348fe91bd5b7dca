#pragma once

// The line at the top of an indicator pane: its name, and the value of each of its lines at the cross-hair or of the latest
// minute. Part of that pane.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/minute/MinFormulaData.h"
#include "pages/minute/LegendItem.h"

class ViewTitle final : public juce::Component
{
public:
    ViewTitle (const Min_Data& data, const MinFormulaData& f) : minutes (data), formula (f)  { setInterceptsMouseClicks (false, false); }

    void update (std::int64_t moment);                           // -1: the latest
    void paint (juce::Graphics&) override;

private:
    const Min_Data& minutes;
    const MinFormulaData& formula;
    std::vector<ColouredText> texts;
    int textsWidth = 0;
};
