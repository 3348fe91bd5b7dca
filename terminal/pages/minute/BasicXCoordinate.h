#pragma once

// The one time axis of a minute chart, without a window: where each moment of its days lies, and which moment lies at an x.
// Price, panes, overlays and cross-hair all ask it.

#include <cstdint>
#include <vector>

#include <juce_core/juce_core.h>

#include "data/minute/TradePeriods.h"

struct XScalePoint
{
    double x = 0;
    std::int64_t moment = 0;
    juce::String text;
    bool minor = false;                                          // between the starts of two phases
};

struct XScaleDay
{
    double x = 0;                                                // its left edge
    int key = 0;                                                 // 20240105
    juce::String text;
    std::vector<XScalePoint> labels;
};

class BasicXCoordinate
{
public:
    static constexpr int margin = 50;                            // on both sides: the widths of the value axes

    void layout (int width, const std::vector<int>& dayKeys, const TradeInterval&);
    void setAuctionExpanded (bool should)                        { expanded = should; }      // shows with the next layout
    bool isAuctionExpanded() const                               { return expanded; }

    const std::vector<XScaleDay>& getDays() const                { return days; }
    int getAuctionAreaWidth() const;                             // 0: there is none

    double timeToX (std::int64_t moment) const;                  // -1: outside of every day
    std::int64_t xToTime (double x, bool inAuction) const;       // -1: there are no days
    bool isInAuctionArea (int x, bool inclusive) const;

private:
    bool hasAuction() const                                      { return ! periods.empty() && periods.front().kind == TradePeriod::callAuction; }

    std::vector<XScaleDay> days;
    TradeInterval periods;
    double pixelsPerMinute = 0, pixelsPerSecond = 0;             // of trading; of the auction
    bool expanded = false;
};
