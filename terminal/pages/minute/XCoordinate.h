#pragma once

// The strip under a minute chart with its times, and the label with the moment under the cross-hair. The chart drives it.
// Message thread.

#include <juce_gui_basics/juce_gui_basics.h>

#include "data/minute/Min_Data.h"
#include "pages/minute/BasicXCoordinate.h"

class XCoordinate final : public juce::Component, public BasicXCoordinate
{
public:
    explicit XCoordinate (const Min_Data&);

    bool refresh();                                              // from the minutes; false: everything lies where it lay
    void toggleAuctionExpanded();

    void showCursorTime (int x);
    void showCursorAt (std::int64_t moment);
    void hideCursor();
    std::int64_t getCursorMoment() const                         { return cursorMoment; }

    void paint (juce::Graphics&) override;
    void resized() override;
    void lookAndFeelChanged() override;

private:
    void showLabel (int x);

    const Min_Data& minutes;
    juce::Label cursor;
    std::int64_t cursorMoment = -1;
    std::vector<int> shownKeys;
    const TradeInterval* shownPeriods = nullptr;
    int shownWidth = -1;
};
