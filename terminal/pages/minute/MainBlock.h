#pragma once

// The price pane: price axis, price line with indicators and overlaid instruments over it, percent axis. Owned by the chart;
// message thread.

#include <memory>
#include <vector>

#include "pages/minute/MainFormulaBlock.h"
#include "pages/minute/MinAddBlock.h"
#include "pages/minute/MinuteIndicatorMainView.h"

class MainBlock final : public juce::Component
{
public:
    static constexpr int mostOverlays = 3, overlayItems = 700;   // first id of the menu's items

    MainBlock (const Min_Data&, const XCoordinate&);

    std::function<void (LegendItems)> onLegend;
    std::function<void()> onScaleMoved;

    void setLite (bool);                                         // thin lines
    void setMainChartOnly()                                      { withChange = true; }      // the legend: price and change

    void instrumentChanged();                                    // another stock or day: its own lines, and its overlays
    void dataChanged (std::int64_t since);                       // as Min_Data tells it

    void setCrossMode (bool);
    void updateLegend();                                         // at the cross-hair, or the latest values
    MinuteIndicatorMainView::Stop stepCross (bool left)          { return view.stepCursor (left); }
    MinuteIndicatorMainView::Stop jumpCross (bool toEnd)         { return view.jumpCursor (toEnd); }
    MinuteIndicatorMainView::Stop findCross() const              { return view.findCursor(); }
    void showCursorValue (double y);
    void hideCursorValue();

    bool addOverlay (const juce::String& code);                  // false: it is there already, or there is no room
    void removeOverlay (int item);                               // 0: all; else the n-th
    void fillOverlayMenu (juce::PopupMenu&) const;
    int getOverlayCount() const                                  { return int (overlays.size()); }
    bool hasOverlay (const juce::String& code) const;

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;

private:
    void setFormulas (const juce::StringArray& names);
    void updateRange (std::int64_t since);

    const Min_Data& minutes;
    const XCoordinate& timeAxis;
    MainPercentY percentAxis;
    MainNumberY priceAxis;
    MinuteIndicatorMainView view;
    std::vector<std::unique_ptr<MainFormulaBlock>> formulas;
    std::vector<std::unique_ptr<MinAddBlock>> overlays;
    bool crossMode = false, withChange = false;
};
