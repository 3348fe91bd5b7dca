#pragma once

// What share of the chips is in profit at the price under the cross-hair. Lies over the chips; message thread.

#include <juce_gui_basics/juce_gui_basics.h>

class ChipProfitTip : public juce::Component
{
public:
    ChipProfitTip()                                             { setInterceptsMouseClicks (false, false); }

    void setValues (double y, double profitPercent, double price);      // y below 0: hidden; no number: "--"
    juce::String trapped, profitable, priceText;                // as shown

    void paint (juce::Graphics&) override;

private:
    float y = 0;
};

juce::String cutToCents (double value);                         // "10.12" of 10.129 and of 10.12
