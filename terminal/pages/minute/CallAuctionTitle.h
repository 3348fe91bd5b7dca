#pragma once

// The header of the call auction's part of a minute chart: close it, read what it shows, make it wider. Owned by the chart;
// message thread.

#include "widgets/tips/ImageWithTipComponent.h"

class CallAuctionTitle final : public juce::Component
{
public:
    CallAuctionTitle();

    std::function<void()> onClose, onSwitch;

    void setExpanded (bool);                                     // which way the switch points
    bool hasRoom() const;                                        // for all its buttons

    void resized() override;
    void lookAndFeelChanged() override;

private:
    juce::ImageButton close, widen;
    QuestionComponent help;
    bool expanded = false;
};
