#include "pages/kchart/axes/ChartScale.h"

#include <cmath>

static constexpr double flat = 1e-5;                 // a range below this puts all values on the bottom edge
static constexpr float markDistance = 24;            // pixels
static constexpr double smallest = 1e-6;             // prices below it have no logarithm worth drawing

void computeBarWidth (int plotWidth, int barSlots, bool latest, float& width, float& gap)
{
    const int slots = barSlots + (latest ? 2 : 0);
    width = slots > 0 ? float (plotWidth) / (float (slots) * 1.4f) : 0.0f;
    gap = 0.4f * width;
}

void ChartScale::setPane (juce::Rectangle<int> pane, int topMargin)
{
    plot = pane.withTrimmedTop (topMargin).withTrimmedBottom (juce::jmax (2, pane.getHeight() / 80));
    prepare();
}

void ChartScale::setRange (double newMax, double newMin)
{
    max = newMax;
    min = newMin;
    prepare();
}

void ChartScale::setBars (int places, bool roomAtEnd)
{
    computeBarWidth (plot.getWidth(), places, roomAtEnd, barWidth, gap);
}

void ChartScale::follow (const CGraphBasicData& series)
{
    double newMax, newMin;
    series.getValueRange (newMax, newMin);
    setRange (newMax, newMin);
    setBars (series.getVisibleCount(), series.isAtLatest());
}

void ChartScale::prepare()
{
    const bool logs = mode == logarithmic;
    base = ! logs ? min : min > smallest ? std::log (min) : 0.0;
    const double range = hasRange() && max - min > flat && (! logs || max > smallest) ? (logs ? std::log (max) : max) - base : 0.0;
    pixelsPerUnit = range > 0 ? plot.getHeight() / range : 0.0;
}

float ChartScale::yOf (double value) const
{
    if (! CGraphBasicData::isValue (value) || (mode == logarithmic && value <= 0))
        return noPlace;
    return float (plot.getBottom() - ((mode == logarithmic ? std::log (value) : value) - base) * pixelsPerUnit);
}

int ChartScale::slotAt (float x) const
{
    return getStep() > 0 ? int (std::floor ((x - float (plot.getX())) / getStep())) : -1;
}

int ChartScale::barsPerMark() const
{
    return getStep() > 0 ? juce::jmax (1, int (std::ceil (markDistance / getStep()))) : 1;
}

double ChartScale::valueAt (float y) const
{
    if (! hasRange() || y <= noPlace)
        return CGraphBasicData::noValue;
    const double value = base + (pixelsPerUnit > 0 ? (plot.getBottom() - y) / pixelsPerUnit : 0.0);
    return mode == logarithmic ? std::exp (value) : value;
}
