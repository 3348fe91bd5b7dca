#pragma once

// The strip at the top of the price pane with a marker over each day bar that has news. Owned by the price block, which tells it of
// stock, period and every change of its series; message thread.

#include <map>
#include <memory>

#include "data/kline/CK_Data.h"
#include "data/kline/K_NewsData.h"
#include "pages/kchart/axes/ChartScale.h"
#include "pages/kchart/price/ShowNews.h"

class InfoLandMine : public juce::Component,
                     private juce::Timer
{
public:
    static constexpr int height = 18;
    static inline int refreshPause = 300'000;                   // milliseconds

    explicit InfoLandMine (const CK_Data&);

    void requestNews();                                         // of the stock and period that the series has now
    void onDataChanged();                                       // bars or window: markers come, go and move
    int getMarkerCount() const                                  { return int (markers.size()); }
    ShowNews* getMarker (std::int64_t day) const;               // null: none is shown

    void resized() override                                     { onDataChanged(); }

private:
    bool hasNews() const;
    void timerCallback() override;

    const CK_Data& series;
    K_NewsData source;
    std::map<std::int64_t, std::unique_ptr<ShowNews>> markers;  // by the time of their bar: those in the window
};
