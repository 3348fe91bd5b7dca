#pragma once

// Up to three return curves over the same days: chooses the part to show, scales it, and hands it to its chart.

#include <array>
#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/curve/ReturnSeries.h"

class CBlockLabel;
class CCurveChart;
class CDoubleDateBar;
class CHvButton;
class CXAxis;
class CYAxis;

class CDataGraph : public juce::Component
{
public:
    // Series without a name are absent. Bar mode: the first as bars, nothing can be switched off.
    CDataGraph (const SeriesStyle&, const SeriesStyle&, const SeriesStyle&, bool withPeriodBar, bool barMode);
    ~CDataGraph() override;

    void setData (const DataSeries&, const DataSeries&, const DataSeries&);
    void setData (const DataSeries&, const DataSeries&);
    void refresh();                                                 // everything anew from the stored series

    void setLegend1 (const SeriesStyle&);
    void setLegend2 (const SeriesStyle&, bool relayout);            // an empty name takes it away
    void setLegend3 (const SeriesStyle&);
    bool isSeries1Visible() const                                   { return isSeriesVisible (0); }
    bool isSeries2Visible() const                                   { return isSeriesVisible (1); }
    bool isSeries3Visible() const                                   { return isSeriesVisible (2); }
    bool isPeriodSelected() const;
    void setWheelZoomEnabled (bool);
    void setPeriod (int button);                                    // 0 "近1月" to 4 "全部"

    juce::Colour background { juce::Colours::black };
    int legendTop = 25;                                             // with the period bar; else the legend stands at 10

    std::shared_ptr<CYAxis> leftAxis, rightAxis;                    // the right one in bar mode only
    std::shared_ptr<CXAxis> xAxis;
    std::shared_ptr<CCurveChart> chart;
    std::shared_ptr<CDoubleDateBar> dateBar;                        // with the period bar only

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void setLegend (int series, const SeriesStyle&);
    bool isSeriesVisible (int series) const;
    std::shared_ptr<CHvButton> makePeriodButton (const juce::String& text, bool on);
    void makePeriodBar();
    void cutToPeriod (SeriesSet&) const;
    void applyValueRange (returns::Range);
    void buildCurves (const SeriesSet&, int count, int labelCount);

    std::array<std::shared_ptr<CBlockLabel>, 3> legends;
    std::vector<std::shared_ptr<CHvButton>> periodButtons;
    SeriesSet storedSeries;
    int zoomDivisor = 1;
    bool barMode;
};
