/*
 * Keeps an interval of bars as two key points and leads it through the states of a selection. The
 * three mouse methods set the points; zoomToSelection or showStatistics then works on their times
 * and clears them through cancel. While the statistics are open, panel buttons and series changes
 * alter the times, then placePoints derives the pixels again and fillPanel passes on the bars.
 * Times identify the ends; pixels are good only for the current view.
 */
#include "pages/kchart/chart/AreaOperator.h"

#include "pages/kchart/price/CK_MainBlock.h"
#include "widgets/dialogs/CQNCommonDialog.h"

AreaOperator::AreaOperator (juce::Component& c, CK_MainBlock& p) : chart (c), price (p) {}
AreaOperator::~AreaOperator() = default;

void AreaOperator::setState (int newState)
{
    state = newState;
    chart.repaint();
}

// Its place, on the middle of the bar that it meets.
KeyPoint AreaOperator::resolve (juce::Point<float> p) const
{
    // From chart to plot coordinates: (250, 130) with the block at (0, 24) and its plot at (50,
    // 10) gives (200, 96). paint adds the same offsets back.
    const auto inPlot = p - price.getPosition().toFloat() - price.getPlotArea().getPosition().toFloat();
    KeyPoint point (inPlot.x, inPlot.y);
    price.getView().pixelToKeyPoint (point);
    return point;
}

void AreaOperator::startSelection (juce::Point<float> p)
{
    // The interval belongs to the open window now, and a press in the chart must not replace it.
    if (state == showingStatistics)
        return;
    start = resolve (p);
    end = {};
    state = idle;
}

void AreaOperator::dragSelection (juce::Point<float> p)
{
    // Without a time the press met no bar, so there is nothing to drag from.
    if (start.Time <= 0 || state == showingStatistics)
        return;
    const auto now = resolve (p);
    // A drag begins only on another bar, so a slightly shaky click stays a click. Once selecting,
    // the user may come back to the first bar.
    if (state == idle && now.x == start.x)
        return;
    end = now;
    setState (selecting);
}

bool AreaOperator::endSelection (juce::Point<float> p)
{
    if (state != selecting)
    {
        if (state == idle)
            start = end = {};
        return false;
    }
    // A release that meets no bar drops the whole selection.
    end = resolve (p);
    if (start.Time <= 0 || end.Time <= 0)
        return cancel(), false;
    // After a drag from right to left the ends change places, pixels included. Later code relies
    // on start not being after end.
    if (start.Time > end.Time)
        std::swap (start, end);
    // The state stays selecting, so the box remains visible until the user zooms, opens the
    // statistics or cancels.
    chart.repaint();
    return true;
}

void AreaOperator::cancel()
{
    // An open window is only told to end its modal loop. showStatistics then releases it and calls
    // cancel again, this time without a window.
    start = end = {};
    if (window != nullptr)
        window->exitModalState (0);
    setState (idle);
}

void AreaOperator::zoomToSelection()
{
    state = zooming;
    auto& series = price.getSeries();
    // setSubRange gets positions counted from the first visible bar: with 200 first, bars 210 and
    // 230 become 10 and 30. A single bar is not zoomed to.
    const int first = series.getFirstIndex(), from = series.findIndexByTime (start.Time) - first, to = series.findIndexByTime (end.Time) - first;
    if (from < to)
        series.setSubRange (from, to);
    cancel();
}

//======================================================================================================================
void AreaOperator::showStatistics()
{
    if (start.Time <= 0 || end.Time <= 0 || window != nullptr)
        return;
    setState (showingStatistics);
    panel = std::make_unique<QN_KStatistics> (price.getSeries().getObjInfo());
    panel->onDirection = [this] (int direction) { onPanelAction (direction); };
    fillPanel();

    window = std::make_unique<CQNCommonDialog> (juce::String (L"区域统计"), panel.get());
    const auto screen = chart.getTopLevelComponent()->getScreenBounds();
    const auto corner = chart.getScreenPosition() + juce::Point<int> (int (end.x), 100);
    // Keeps the window inside the top-level component: from 0 to 1000 and 300 wide, its left edge
    // stays within 0 to 700. The jmax keeps the limits in order when the window is larger than
    // that.
    window->setTopLeftPosition (juce::jlimit (screen.getX(), juce::jmax (screen.getX(), screen.getRight() - window->getWidth()), corner.x),
                                juce::jlimit (screen.getY(), juce::jmax (screen.getY(), screen.getBottom() - window->getHeight()), corner.y));

    const std::weak_ptr<int> still = alive;                     // the chart may go while the window is open
    auto* open = window.get();
    open->runModal();
    // alive ends with this object, so no member may be touched once it has expired.
    if (still.expired())
        return;
    // The window was given a plain pointer to the panel, so it goes first.
    window = nullptr;
    panel = nullptr;
    cancel();
}

void AreaOperator::fillPanel()
{
    if (panel == nullptr)
        return;
    const auto& series = price.getSeries();
    std::vector<KBar> bars;
    const int last = series.findIndexByTime (end.Time);
    // Both ends count: bars 10 to 12 give three. If the end isn't found, its index is negative and
    // the panel gets an empty list.
    for (int i = juce::jmax (0, series.findIndexByTime (start.Time)); i <= last; ++i)
        bars.push_back (series.getBars()[i]);
    panel->setBars (std::move (bars), series.getExRight());
}

void AreaOperator::placePoints()
{
    for (auto* point : { &start, &end })
        price.getView().keyPointToPixel (*point);
    chart.repaint();
}

// An end that leaves the window takes the window along.
void AreaOperator::onPanelAction (int direction)
{
    auto& series = price.getSeries();
    // Taken before an end moves, to tell whether the step leaves the visible range.
    const auto firstVisible = series.getTime (series.getFirstIndex()), lastVisible = series.getTime (series.getLastIndex());
    int left = 0, right = 0;
    switch (direction)
    {
        case QN_KStatistics::startEarlier:
            left = firstVisible < start.Time ? 0 : 1;
            start.Time = series.timeAfter (start.Time, -1);
            break;
        case QN_KStatistics::startLater:
            // The ends may meet on one bar but not cross.
            if (start.Time < end.Time)
                start.Time = series.timeAfter (start.Time, 1);
            break;
        case QN_KStatistics::endEarlier:
            if (start.Time < end.Time)
                end.Time = series.timeAfter (end.Time, -1);
            break;
        case QN_KStatistics::endLater:
            right = end.Time < lastVisible ? 0 : 1;
            end.Time = series.timeAfter (end.Time, 1);
            break;
        default: return;
    }
    // Only outward steps can widen the range, by one bar. With start on the first visible bar,
    // startEarlier sets left to 1.
    if (left + right > 0)
        series.extendRange (left, right);
    placePoints();
    fillPanel();
}

void AreaOperator::onSeriesChanged (int change)
{
    if (state != showingStatistics)
        return;
    if (price.getSeries().findIndexByTime (start.Time) < 0 || price.getSeries().findIndexByTime (end.Time) < 0)
        return cancel();                                        // another stock or period
    // A widened window pulls the start to its first visible bar, while the end keeps its time.
    if (change == CGraphBasicData::widened)
        start.Time = price.getSeries().getTime (price.getSeries().getFirstIndex());
    placePoints();
    fillPanel();
}

//======================================================================================================================
static void drawDashed (juce::Graphics& g, juce::Line<float> line, float on, float off)
{
    const float dashes[] { on, off };
    g.drawDashedLine (line, dashes, 2, 1.0f);
}

void AreaOperator::paint (juce::Graphics& g) const
{
    if ((state != selecting && state != showingStatistics) || ! start.isPlaced() || ! end.isPlaced())
        return;
    const auto plot = price.getPlotArea() + price.getPosition();
    const auto corner = plot.getPosition().toFloat();
    const juce::Graphics::ScopedSaveState saved (g);
    g.reduceClipRegion (plot);

    if (state == selecting)
    {
        // Built from two opposite corners, as end may still lie left of or above start during the
        // drag.
        const juce::Rectangle<float> box (juce::Point<float> (start.x, start.y) + corner, juce::Point<float> (end.x, end.y) + corner);
        g.setColour (chart.findColour (colours::chartText));
        for (const auto& side : { juce::Line<float> (box.getTopLeft(), box.getTopRight()), { box.getTopRight(), box.getBottomRight() },
                                  { box.getBottomLeft(), box.getBottomRight() }, { box.getTopLeft(), box.getBottomLeft() } })
            drawDashed (g, side, 1, 2);
        return;
    }

    const auto colour = chart.findColour (colours::chartRange);
    // Uses the full height of the plot and only the x of the ends: a corner at 50 with 30 and 90
    // gives a band from 80 to 140.
    const auto band = plot.toFloat().withLeft (corner.x + start.x).withRight (corner.x + end.x);
    g.setColour (colour.withAlpha (0.1f));
    g.fillRect (band);
    g.setColour (colour.withAlpha (0.6f));
    for (const float x : { band.getX(), band.getRight() })
        drawDashed (g, { x, band.getY(), x, band.getBottom() }, 2, 4);
}
