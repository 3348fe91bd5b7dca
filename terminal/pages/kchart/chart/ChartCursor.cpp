#include "pages/kchart/chart/ChartCursor.h"

ChartCursor::ChartCursor (juce::Component& chart, CK_MainBlock& p, CX_Coordinate& t, Title_Legend& l, const SubCharts& s)
    : price (p), timeAxis (t), legend (l), subCharts (s)
{
    reticle.setListener (this);
    chart.addChildComponent (reticle);
}

void ChartCursor::setBounds (juce::Rectangle<int> panes)
{
    reticle.setBounds (panes.withTrimmedLeft (1).withTrimmedRight (price.getAxisWidth()));
    if (isShown())
        placeOnMark();
}

void ChartCursor::showAt (juce::Point<float> p)
{
    if (price.getSeries().getVisibleBarCount() < 1)
        return;
    followsMouse = true;
    reticle.showAt (p - reticle.getBounds().getPosition().toFloat());
    tell();
}

void ChartCursor::showAtLatest()
{
    const int last = price.getSeries().getVisibleBarCount() - 1;
    if (last < 0)
        return;
    showAt (price.getBarPoint (last) + price.getPosition().toFloat());
    followsMouse = false;
}

void ChartCursor::hide()
{
    if (! isShown())
        return;
    reticle.hide();
    price.getSeries().setMarkOffset (-1);
    hideVerniers();
    tell();
}

void ChartCursor::placeOnMark()
{
    const auto p = price.getBarPoint (price.getSeries().getMarkOffset());
    if (p.x >= 0)
        reticle.setPosition (p + (price.getPosition() - reticle.getPosition()).toFloat(), true);
}

void ChartCursor::moveTo (int slot)
{
    followsMouse = false;
    price.getSeries().setMarkOffset (slot);
    placeOnMark();
}

void ChartCursor::moveBy (int bars)
{
    auto& series = price.getSeries();
    const int last = series.getVisibleBarCount() - 1, target = series.getMarkOffset() + bars;
    if (last < 0)
        return;
    followsMouse = false;
    if (target < 0 || target > last)
        price.scrollBars (bars, true);
    moveTo (juce::jlimit (0, juce::jmax (0, series.getVisibleBarCount() - 1), target));
}

//======================================================================================================================
void ChartCursor::mouseMoved (const juce::MouseEvent& event)
{
    const auto p = event.getPosition();
    if (std::exchange (lastMouse, p) == p)                      // moves are also told when something changes under the mouse
        return;
    if (isShown())
    {
        followsMouse = true;
        if (reticle.getBounds().contains (p))
            reticle.setPosition (event.position - reticle.getBounds().getPosition().toFloat(), true);
        return;
    }
    const auto route = [&] (juce::Component& pane)
    {
        const auto inside = event.getEventRelativeTo (&pane);
        pane.getBounds().contains (p) ? pane.mouseMove (inside) : pane.mouseExit (inside);
    };
    route (price);
    for (auto& chart : subCharts)
        route (*chart);
    timeAxis.mouseMove (event);
}

void ChartCursor::mouseLeft()
{
    if (! isShown())
        hideVerniers();
}

void ChartCursor::seriesChanged (int change)
{
    if (! isShown())
    {
        if (change != CGraphBasicData::windowMoved && price.getSeries().getFirstChanged() == 0)
            hideVerniers();                                     // they told values of what was there before
    }
    else if (! followsMouse)
        placeOnMark();
    else if (change == CGraphBasicData::barsLoaded)
        tell();                                                 // other values are under the mouse
}

void ChartCursor::hideVerniers()
{
    for (auto& chart : subCharts)
        chart->setAxisControlVisible (false);
    price.getAxis().setCursorVisible (false);
    timeAxis.hideCursor();
}

void ChartCursor::tell()
{
    const auto p = getPosition();
    if (isShown())
    {
        price.getSeries().setMarkOffset (price.barOffsetAt (p - price.getPosition().toFloat(), true));
        timeAxis.showCursorAt (p - timeAxis.getPosition().toFloat());
        const auto showIn = [&p] (juce::Component& pane, CY_Coordinate& axis)
        {
            const bool inside = pane.getBounds().contains (p.toInt());
            if (inside)
                axis.showCursorAt (p - (pane.getPosition() + axis.getPosition()).toFloat());
            axis.setCursorVisible (inside);
        };
        showIn (price, price.getAxis());
        for (auto& chart : subCharts)
            if (auto* axis = chart->getAxis())
                showIn (*chart, *axis);
    }
    legend.refreshValues();
    for (auto& chart : subCharts)
        chart->refreshLegend();
    if (onMoved)
        onMoved();
}
