#pragma once

// The buttons in the title row of a minute chart: own stocks, overlays, call auction. Owned by the chart; message thread.

#include "widgets/buttons/CHvButton.h"

class M_Title_Button final : public juce::Component
{
public:
    static constexpr int width = 147, height = 24;

    M_Title_Button();

    CHvButton myStock { juce::String (L"+自选") }, overlay { juce::String (L"叠加") }, auction { juce::String (L"竞价") };

    void setInMyStocks (bool);
    void setHasOverlays (bool should)                            { overlay.setToggleState (should, juce::dontSendNotification); }

    void paint (juce::Graphics&) override;
    void resized() override;
};
