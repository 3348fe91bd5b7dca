#pragma once

// The drawing area of a data graph: grid lines, curves or bars, and what the mouse points at. Its owner hands it
// pixels; it scales nothing itself.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/curve/ReturnSeries.h"

class CBlockLabel;

class CCurveChart : public juce::Component
{
public:
    class CCurDlg;
    using Curve = std::vector<CurvePoint>;

    explicit CCurveChart (bool barMode);                            // the first series as bars around zero
    ~CCurveChart() override;

    void setGridLines (std::vector<double> positions);              // the lowest first
    void setCurve (int series, DataSeries data, Curve points);      // series 0 to 2; the same indices in both
    void setStyle (int series, const SeriesStyle&);
    void setLabelCount (int count)                                  { labelCount = count; }
    void setWheelZoomEnabled (bool shouldBe)                        { wheelZoomEnabled = shouldBe; }
    void hideTip();

    int indexAtX (double x) const;
    DataPoint getPoint (int series, int index) const;               // an invalid one beyond the end

    std::function<void (bool up)> onWheel;
    std::function<bool (int series)> isSeriesVisible;

    void mouseMove (const juce::MouseEvent& e) override             { updateHover (e); }
    void mouseEnter (const juce::MouseEvent& e) override            { updateHover (e); }
    void mouseExit (const juce::MouseEvent&) override               { hideTip(); }
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    void paint (juce::Graphics&) override;

private:
    struct Series
    {
        SeriesStyle style;
        DataSeries data;
        Curve points;
    };
    void updateHover (const juce::MouseEvent&);
    size_t longest() const;
    bool sitsOnLabels (size_t count) const                          { return count > 1 && (int) count <= labelCount; }
    double zeroLine() const;
    void paintBars (juce::Graphics&, const Series&) const;
    void paintCurve (juce::Graphics&, const Series&) const;
    void paintHover (juce::Graphics&) const;

    std::array<Series, 3> series;
    std::vector<double> gridLines;
    bool barMode;
    bool wheelZoomEnabled = false;
    int labelCount = 4;
    int hoverIndex = -1;
    std::shared_ptr<CCurDlg> tip;
};

// The box that names the date and the values under the mouse.
class CCurveChart::CCurDlg : public juce::Component
{
public:
    using Values = std::array<double, 3>;

    CCurDlg (juce::int64 date, const Values&, const std::array<SeriesStyle, 3>&);       // rows of the named series only
    ~CCurDlg() override;

    void setValues (juce::int64 date, const Values&);
    juce::StringArray getTexts() const;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    std::shared_ptr<juce::Label> makeValueLabel (const juce::String&);

    struct Row
    {
        std::shared_ptr<CBlockLabel> legend;
        std::shared_ptr<juce::Label> value;
    };
    std::array<Row, 3> rows;
    std::shared_ptr<juce::Label> title;
};
