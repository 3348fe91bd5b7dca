#pragma once

// A data graph under the title "收益曲线" and a caption line.

#include "widgets/curve/CDataGraph.h"

class CProfitCurve : public juce::Component
{
public:
    CProfitCurve (const SeriesStyle& first, const SeriesStyle& second);

    // The two numbers are what callers hold beside the series; they are not drawn.
    virtual void setData (const DataSeries&, const DataSeries&, juce::int64, juce::int64, const juce::String& caption);

    int titleX = 0, titleY = 20;
    std::shared_ptr<CDataGraph> graph;

    void paint (juce::Graphics&) override;
    void resized() override;

protected:
    std::shared_ptr<juce::Label> addLabel (float fontHeight, int style, juce::Colour);

    std::shared_ptr<juce::Label> curveTitleLabel, captionLabel;
};

class CProfitCurveEx : public CProfitCurve
{
public:
    CProfitCurveEx (const SeriesStyle& first, const SeriesStyle& second, const SeriesStyle& third);

    using CProfitCurve::setData;
    virtual void setData (const DataSeries&, const DataSeries&, const DataSeries&, juce::int64, juce::int64,
                          const juce::String& caption);
};
