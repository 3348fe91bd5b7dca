#pragma once

// The price line with the matched prices of the call auction before it; it knows which minute the cross-hair steps to.
// Part of the price pane.

#include "pages/minute/LegendItem.h"
#include "pages/minute/MinuteIndicatorBaseView.h"
#include "pages/minute/PriceAxes.h"

class MinuteIndicatorMainView final : public MinuteIndicatorBaseView
{
public:
    MinuteIndicatorMainView (const Min_Data&, const XCoordinate&, const MainPercentY&);

    void rebuildPoints();                                        // the minutes have changed
    void setThinLine (bool should)                               { thinLine = should; repaint(); }

    struct Stop { std::int64_t moment = -1; int x = 0; double y = 0; };           // of its price; -1: there is no minute
    Stop findCursor() const;                                     // the cross-hair's minute
    Stop stepCursor (bool left) const;                           // the one beside it
    Stop jumpCursor (bool toEnd) const;

    LegendItems buildLegend (std::int64_t moment, bool withChange) const;        // -1: the latest

private:
    struct Line { std::vector<std::int64_t> moments; std::vector<double> prices; };

    int stopAt (std::int64_t moment) const;
    Stop makeStop (int index) const;
    void paintContent (juce::Graphics&) override;
    void paintArea (juce::Graphics&, const std::vector<juce::Point<float>>&) const;

    const Min_Data& minutes;
    const MainPercentY& percentAxis;
    Line auction, trading;
    bool thinLine = true;
};
