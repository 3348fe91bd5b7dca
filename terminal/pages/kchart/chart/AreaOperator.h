#pragma once

// An interval of bars that the user selects by dragging over the price: he zooms to it, or sees its statistics, whose buttons
// move its ends. Owned by the chart, which passes the mouse on and lets it paint over the panes. Message thread.

#include <memory>

#include "frame/ChartLines.h"
#include "pages/kchart/chart/QN_KStatistics.h"

class CK_MainBlock;
class CQNCommonDialog;

class AreaOperator
{
public:
    enum State { idle = 1, selecting, zooming, showingStatistics };
    enum MenuItem { statistics = 17, zoom = 18 };

    AreaOperator (juce::Component& chart, CK_MainBlock& price);
    ~AreaOperator();

    // The mouse, in the chart
    void startSelection (juce::Point<float>);
    void dragSelection (juce::Point<float>);
    bool endSelection (juce::Point<float>);                     // true: an interval is selected, and the user may choose what to do

    void zoomToSelection();
    void showStatistics();                                      // until its window is closed
    void cancel();
    int getState() const                                        { return state; }

    void onPanelAction (int direction);                         // QN_KStatistics::Direction
    void onSeriesChanged (int change);                          // CGraphBasicData::Change
    void paint (juce::Graphics&) const;

private:
    KeyPoint resolve (juce::Point<float>) const;
    void placePoints();
    void fillPanel();
    void setState (int);

    juce::Component& chart;
    CK_MainBlock& price;
    KeyPoint start, end;                                        // in the price block's plot
    int state = idle;
    std::unique_ptr<QN_KStatistics> panel;
    std::unique_ptr<CQNCommonDialog> window;
    std::shared_ptr<int> alive = std::make_shared<int>();
};
