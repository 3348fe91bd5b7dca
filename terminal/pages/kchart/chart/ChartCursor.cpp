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
    refresh();
}

void ChartCursor::showAt (juce::Point<float> p)
{
    if (price.getSeries().getVisibleBarCount() < 1)
        return;
    followsMouse = true;
    lastMouse = p;
    reticle.showAt (p - reticle.getBounds().getPosition().toFloat());
    tell();
}

void ChartCursor::showAtLatest()
{
    const int last = price.getSeries().getVisibleBarCount() - 1;
    if (last < 0)
        return;
    reticle.showAt (reticle.getPoint());
    moveTo (last);
}

void ChartCursor::hide()
{
    if (! isShown())
        return;
    reticle.hide();
    price.getSeries().setMarkOffset (-1);
    hideLabels();
    tell();
}

void ChartCursor::placeOnMark()
{
    const auto p = price.getBarPoint (price.getSeries().getMarkOffset());
    if (p.x >= 0)
        reticle.setPosition (p + (price.getPosition() - reticle.getPosition()).toFloat(), true);
    else
        hideLabels();                                           // until its bars have come
}

void ChartCursor::moveTo (int slot)
{
    if (slot < 0)
        return;                                                 // its bars are still coming
    followsMouse = false;
    mouse.look();
    price.getSeries().setMarkOffset (slot);
    placeOnMark();
    auto& chart = *reticle.getParentComponent();
    if (chart.isShowing() && chart.getPeer()->isFocused())      // a window above it keeps its keys
        chart.grabKeyboardFocus();                              // Escape is for the cross-hair now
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
    const bool hasMoved = mouse.hasMoved (event);
    if (! hasMoved && (! followsMouse || lastMouse == event.position))
        return;
    lastMouse = event.position;
    if (isShown())
    {
        followsMouse = true;
        return refresh();
    }
    hasLabels = true;
    refresh();
    const auto route = [&event] (juce::Component& pane)
    {
        const auto inside = event.getEventRelativeTo (&pane);
        pane.getBounds().contains (event.getPosition()) ? pane.mouseMove (inside) : pane.mouseExit (inside);
    };
    route (price);
    for (auto& chart : subCharts)
        route (*chart);
}

void ChartCursor::mouseLeft()
{
    if (! isShown())
        hideLabels();
}

void ChartCursor::refresh()
{
    if (! isShown())
    {
        if (hasLabels)
            showLabels (lastMouse, price.barOffsetAt (lastMouse - price.getPosition().toFloat(), false));
    }
    else if (! followsMouse)
        placeOnMark();
    else if (reticle.getBounds().toFloat().contains (lastMouse))
        reticle.setPosition (lastMouse - reticle.getPosition().toFloat(), true);
    else
        tell();
}

void ChartCursor::hideLabels()
{
    hasLabels = false;
    for (auto& chart : subCharts)
        if (auto* axis = chart->getAxis())
            axis->hideCursor();
    price.getAxis().hideCursor();
    timeAxis.hideCursor();
}

void ChartCursor::showLabels (juce::Point<float> p, int slot)
{
    timeAxis.showCursorAt (slot, int (p.x) - timeAxis.getX());
    const auto showIn = [&p] (const juce::Component& pane, CY_Coordinate& axis)
    {
        const bool inside = pane.getBounds().contains (p.toInt());
        axis.showCursorAt (inside ? p.y - float (pane.getY() + axis.getY()) : ChartScale::noPlace);
    };
    showIn (price, price.getAxis());
    for (auto& chart : subCharts)
        if (auto* axis = chart->getAxis())
            showIn (*chart, *axis);
}

void ChartCursor::tell()
{
    if (isShown())
    {
        const auto p = getPosition();
        const int slot = price.barOffsetAt (p - price.getPosition().toFloat(), true);
        if (slot >= 0)
            price.getSeries().setMarkOffset (slot);
        showLabels (p, slot);
    }
    legend.refreshValues();
    for (auto& chart : subCharts)
        chart->refreshLegend();
    if (onMoved)
        onMoved();
}
