#pragma once

// Draws a K-line series as candles, and tells where its bars stand. Owned by the price block or an overlay; message thread.

#include <utility>
#include <vector>

#include "data/kline/CK_Data.h"
#include "frame/ChartLines.h"
#include "pages/kchart/axes/CBasic_View.h"
#include "widgets/curve/PixelFill.h"

class CK_View final : public CBasic_View, public LineChart
{
public:
    enum Body { hollow = 1, solid = 2 };
    using Styles = std::pair<int, int>;                         // of a falling bar, of a rising one

    explicit CK_View (CK_Data& data) : series (data)            {}

    void paint (juce::Graphics&) override;
    bool selectAt (juce::Point<int>) override;
    int hitTest (int x, int y, bool clamp) override;
    void invalidate() override                                  { fitTo (series); }

    void setCandleStyles (Styles s)                             { styles = s; }
    Styles getCandleStyles() const                              { return styles; }

    int barIndexAtX (float x, bool clamp) const;                // slot; -1: none
    juce::Point<float> getBarPoint (int slot) const;            // middle of the bar at its close; (-1, -1): none

    void keyPointToPixel (KeyPoint&) override;
    void pixelToKeyPoint (KeyPoint&) override;
    void snapKeyPoint (KeyPoint&, bool attract) override;
    void getBarMetrics (float& step, float& gap) override;
    void loadBackTo (juce::int64 time) override                 { series.loadBackTo (time); }
    void collectCandles (const KeyPoint& from, const KeyPoint& to, std::vector<CandleRecord>& out) override;

private:
    struct Look { juce::Colour rise, fall, limitUp, limitDown; };

    int barCount() const                                        { return series.getVisibleBarCount(); }
    bool isEmpty() const                                        { return barCount() < 1 || ! scale.hasRange(); }
    int barsPerSlot() const;                                    // of which one is drawn, where they stand too close
    int rowOf (double price) const;
    void drawCandle (PixelFill&, const KBar&, int slot, int style, juce::Colour) const;
    void drawHighLowLabels (juce::Graphics&) const;
    void drawSelectionMarkers (juce::Graphics&) const;
    CandleRecord recordOf (int index) const;
    int placeKeyPoint (KeyPoint&) const;                        // index of its bar

    CK_Data& series;
    Styles styles { solid, hollow };
};
