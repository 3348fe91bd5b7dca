#pragma once

// The figures of the minute under the cross-hair, in a small panel that the user can drag about the chart. Owned by the chart;
// message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/minute/Min_Data.h"

class MinuteTips final : public juce::Component
{
public:
    explicit MinuteTips (const Min_Data&);

    void showMinute (std::int64_t moment);
    bool isAuctionLayout() const                                 { return record.markerKind == 2; }
    std::function<void()> onLayoutChanged;                       // the call auction has other figures and another size
    bool isPlacedByUser() const                                  { return dragged; }

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;

private:
    void paintMinute (juce::Graphics&);
    void paintAuction (juce::Graphics&);

    const Min_Data& minutes;
    v1::HisQuote record;
    juce::ComponentDragger dragger;
    juce::ComponentBoundsConstrainer insideParent;
    bool dragged = false;
};
