/*
 * Prepares up to three series for display and arranges the axes, legend, period buttons and chart
 * around them. New data, a legend switch, a period, a date range, the wheel and a new size all
 * lead to refresh(), which works on a copy of the stored series. It drops hidden series, aligns
 * the rest, cuts them to the period and zooms, then sets the value range and finally turns values
 * into pixels. The range has to come before the curves, because the left axis does the conversion.
 */
#include "widgets/curve/CDataGraph.h"

#include "widgets/looks/Palette.h"
#include "widgets/MarketFacts.h"
#include "widgets/buttons/CHvButton.h"
#include "widgets/curve/Axes.h"
#include "widgets/curve/CBlockLabel.h"
#include "widgets/curve/CCurveChart.h"
#include "widgets/dates/CDoubleDateBar.h"
#include "widgets/looks/Fonts.h"

static constexpr int xAxisHeight = 30, yAxisWidth = 55, legendHeight = 21;

struct Period { const wchar_t* text; int points; };                 // trading days back from the last one
// The buttons are made from this table in its order, and cutToPeriod() matches the two by index.
// The entry at `everything` has to stay the one with 0 points.
static constexpr Period periods[] { { L"近1月", 22 }, { L"近3月", 66 }, { L"近6月", 132 }, { L"近1年", 264 }, { L"全部", 0 } };
static constexpr int everything = 4;

CDataGraph::CDataGraph (const SeriesStyle& s1, const SeriesStyle& s2, const SeriesStyle& s3, bool withPeriodBar,
                        bool bars)
    : barMode (bars)
{
    if (withPeriodBar)
        makePeriodBar();

    leftAxis = std::make_shared<CYAxis> (true, barMode);
    addAndMakeVisible (*leftAxis);
    if (barMode)
    {
        rightAxis = std::make_shared<CYAxis> (false, barMode);
        addAndMakeVisible (*rightAxis);
    }
    xAxis = std::make_shared<CXAxis>();
    addAndMakeVisible (*xAxis);

    chart = std::make_shared<CCurveChart> (barMode);
    // The chart counts series from 1 and this class from 0.
    chart->isSeriesVisible = [this] (int series) { return isSeriesVisible (series - 1); };
    chart->onWheel = [this] (bool up)
    {
        // Wheel up halves the divisor and wheel down doubles it, between 1 and 1048576. Three
        // steps down from 1 give 8, and one step up then gives 4.
        zoomDivisor = up ? juce::jmax (1, zoomDivisor / 2) : juce::jmin (1 << 20, zoomDivisor * 2);
        refresh();
    };
    addAndMakeVisible (*chart);

    // The legends come last because setLegend() also passes the style to the chart, which must
    // exist by then.
    const SeriesStyle* styles[] { &s1, &s2, &s3 };
    for (int i = 0; i < 3; ++i)
        if (styles[i]->name.isNotEmpty())
            setLegend (i, *styles[i]);
}

CDataGraph::~CDataGraph() = default;

void CDataGraph::makePeriodBar()
{
    for (auto& period : periods)
        periodButtons.push_back (makePeriodButton (period.text, period.points == 0));

    dateBar = std::make_shared<CDoubleDateBar> (true);
    dateBar->setBackgroundColour (juce::Colour (0xff242424));
    dateBar->setFont (makeYaHeiFont (17.0f));
    dateBar->setCornerSize (15.0f);
    if (const auto latest = marketFacts.latestTradeDay(); latest > 0)
        dateBar->setRange (dateOfSeconds (latest), dateOfSeconds (latest));
    dateBar->onRangeChanged = [this]
    {
        if (dateBar->hasUnsetDate())
            return;
        // With no button on, cutToPeriod() takes its days from the date bar. The buttons are
        // switched off silently so that only the one refresh below follows.
        for (auto& button : periodButtons)
            button->setToggleState (false, juce::dontSendNotification);
        refresh();
    };
    addAndMakeVisible (*dateBar);
}

std::shared_ptr<CHvButton> CDataGraph::makePeriodButton (const juce::String& text, bool on)
{
    auto button = std::make_shared<CHvButton> (text, CHvButton::horizontal);
    button->setCornerSize (15.0f);
    button->setFont (juce::Font (16.0f));
    button->setColour (colours::buttonBackground, juce::Colour (0xff242424));
    for (const auto id : { colours::buttonBackgroundOver, colours::buttonBackgroundOn })
        button->setColour (id, juce::Colour (palette::blue));
    button->setColour (colours::buttonText, juce::Colour (0xffabaeb0));
    for (const auto id : { colours::buttonTextOver, colours::buttonTextOn })
        button->setColour (id, juce::Colour (0xfff0f0f0));
    button->setRadioGroupId (1000);
    button->setClickingTogglesState (true);
    button->setToggleState (on, juce::dontSendNotification);
    button->onClick = [this] { refresh(); };
    addAndMakeVisible (*button);
    return button;
}

//==============================================================================
void CDataGraph::setLegend (int index, const SeriesStyle& style)
{
    auto& legend = legends[(size_t) index];
    // A replaced item starts switched on again, whatever the old one's state. In bar mode it has
    // no button and therefore counts as on.
    legend = std::make_shared<CBlockLabel> (style.name, style.colour, ! barMode);
    legend->onToggle = [this] (bool) { refresh(); };
    addAndMakeVisible (*legend);
    chart->setStyle (index, style);
}

void CDataGraph::setLegend1 (const SeriesStyle& style)
{
    setLegend (0, style);
}

void CDataGraph::setLegend2 (const SeriesStyle& style, bool relayout)
{
    if (style.name.isEmpty())
        legends[1].reset();
    else
        setLegend (1, style);
    // A new legend item has no bounds until resized() runs, so a caller that skips this has to
    // cause a layout itself.
    if (relayout)
        resized();
}

void CDataGraph::setLegend3 (const SeriesStyle& style)
{
    setLegend (2, style);
}

bool CDataGraph::isSeriesVisible (int index) const
{
    // The legend item is the switch: a series without one stays hidden even if it has data.
    return juce::isPositiveAndBelow (index, 3) && legends[(size_t) index] != nullptr && legends[(size_t) index]->isOn();
}

bool CDataGraph::isPeriodSelected() const
{
    return std::any_of (periodButtons.begin(), periodButtons.end(),
                        [] (auto& button) { return button->getToggleState(); });
}

void CDataGraph::setPeriod (int button)
{
    // The notification triggers the button's onClick and with it a refresh, as a click would.
    if (juce::isPositiveAndBelow (button, (int) periodButtons.size()))
        periodButtons[(size_t) button]->setToggleState (true, juce::sendNotificationSync);
}

void CDataGraph::setWheelZoomEnabled (bool shouldBe)
{
    chart->setWheelZoomEnabled (shouldBe);
}

//==============================================================================
void CDataGraph::setData (const DataSeries& s1, const DataSeries& s2, const DataSeries& s3)
{
    storedSeries = { s1, s2, s3 };
    refresh();
}

void CDataGraph::setData (const DataSeries& s1, const DataSeries& s2)
{
    // The third series keeps the data it had.
    storedSeries[0] = s1;
    storedSeries[1] = s2;
    refresh();
}

void CDataGraph::refresh()
{
    auto shown = storedSeries;
    // Hidden series are emptied before the alignment, so they influence neither the value range
    // nor the choice of the longest series.
    for (int i = 0; i < 3; ++i)
        if (! isSeriesVisible (i))
            shown[(size_t) i].clear();
    returns::align (shown);

    // Checked before cutting, because cutToPeriod() reads the first and last point of the longest
    // series and needs at least one.
    const auto hadData = ! shown[(size_t) returns::longest (shown)].empty();
    if (hadData)
    {
        cutToPeriod (shown);
        returns::zoom (shown, zoomDivisor);
    }
    // Bars without data get a fixed range of 4.9 percent either way, so the axes still have a
    // scale around zero.
    applyValueRange (hadData || ! barMode ? returns::symmetricRange (shown) : returns::Range { 0.049, -0.049 });

    const auto& longest = shown[(size_t) returns::longest (shown)];
    // The bar follows the days on show while a period button is on or a date is still unset. A
    // range that the user has picked is left as it is.
    if (dateBar != nullptr && ! longest.empty() && (dateBar->hasUnsetDate() || isPeriodSelected()))
        dateBar->setRange (dateOfSeconds (longest.front().date), dateOfSeconds (longest.back().date));

    // One label per 240 pixels of the whole graph, but at least four: a width of 1200 gives five,
    // 1199 gives four.
    const auto labelCount = juce::jmax (4, getWidth() / 240);
    const auto count = (int) longest.size();
    xAxis->setDates (returns::pickDateLabels (longest, labelCount), count, labelCount);
    buildCurves (shown, count, labelCount);
}

void CDataGraph::cutToPeriod (SeriesSet& series) const
{
    if (periodButtons.empty() || periodButtons[everything]->getToggleState())
        return;
    const auto& base = series[(size_t) returns::longest (series)];
    auto start = returns::dayOf (base.front().date), end = returns::dayOf (base.back().date);
    if (isPeriodSelected())
    {
        for (size_t i = 0; i < periodButtons.size(); ++i)
            if (periodButtons[i]->getToggleState() && periods[i].points < (int) base.size())
                start = returns::dayOf (base[base.size() - (size_t) periods[i].points].date);
    }
    else
    {
        juce::int64 first, last;
        dateBar->getDateTimes (first, last);
        start = returns::dayOf (first);
        end = returns::dayOf (last);
    }
    returns::cutToDays (series, start, end);
}

void CDataGraph::applyValueRange (returns::Range range)
{
    for (auto& axis : { leftAxis, rightAxis })
        if (axis != nullptr)
            axis->setRange (range.max, range.min);
    std::vector<double> positions;
    // The ticks are read after setRange(), since they depend on the labels chosen there. Both axes
    // share one range, so the left one's ticks serve for the grid.
    leftAxis->getTickPositions (positions);
    chart->setGridLines (std::move (positions));
}

void CDataGraph::buildCurves (const SeriesSet& series, int count, int labelCount)
{
    // The chart needs the same label count that positions the points below, or the mouse would
    // find other indices than those drawn.
    chart->setLabelCount (labelCount);
    const double width = xAxis->getWidth();
    for (int i = 0; i < 3; ++i)
    {
        const auto& data = series[(size_t) i];
        std::vector<CurvePoint> points;
        for (int index = 0; index < (int) data.size(); ++index)
        {
            const auto value = data[(size_t) index].value;
            // A missing value still adds a point, so that points and data keep the same indices.
            // Values are fractions, while valueToY() takes percent.
            points.push_back (
                { CXAxis::positionOf (index, count, labelCount, width),
                  isMissing (value) ? std::numeric_limits<double>::quiet_NaN() : leftAxis->valueToY (value * 100.0) });
        }
        // A last point on the right edge would fall just outside the chart, so it moves in by one
        // pixel, for example from 800 to 799.
        if (! points.empty() && points.back().x >= width)
            points.back().x -= 1.0;
        chart->setCurve (i, data, std::move (points));
    }
}

//==============================================================================
void CDataGraph::paint (juce::Graphics& g)
{
    g.fillAll (background);
}

void CDataGraph::resized()
{
    auto top = 10;
    if (! periodButtons.empty())
    {
        auto x = 10;
        for (auto& button : periodButtons)
        {
            button->setBounds (x, 10, 88, 32);
            x = button->getRight() + 10;
        }
        dateBar->setBounds (x, 10, 224, 32);
        top = legendTop;
    }

    auto right = getWidth();
    // Placed from the right edge inwards, last series first, so that they read in series order
    // from left to right.
    for (auto legend = legends.rbegin(); legend != legends.rend(); ++legend)
    {
        if (*legend == nullptr)
            continue;
        const auto width = (*legend)->getTextWidth() + 17;
        right -= width + 20;
        (*legend)->setBounds (right, top, width, legendHeight);
    }
    // Five buttons from x = 10 in steps of 98 put the date bar at 500 to 724. If the leftmost
    // legend item begins before 734, the whole row moves down to 47, or to legendTop if that is
    // lower on the screen.
    if (dateBar != nullptr && right < dateBar->getRight() + 10)     // no room beside the bar: below it
    {
        top = juce::jmax (top, dateBar->getBottom() + 5);
        for (auto& legend : legends)
            if (legend != nullptr)
                legend->setTopLeftPosition (legend->getX(), top);
    }

    const auto below = top + 26;
    leftAxis->setBounds (0, below, yAxisWidth, getHeight() - below - xAxisHeight);
    xAxis->setBounds (yAxisWidth, leftAxis->getBottom(), getWidth() - (barMode ? 2 : 1) * yAxisWidth - 20, xAxisHeight);
    // The chart begins 21 pixels below the top of the axis and ends level with it. Positions from
    // the left axis go to the chart unshifted, so this offset and the layout of the axis belong
    // together.
    chart->setBounds (xAxis->getX(), below + legendHeight, xAxis->getWidth(), leftAxis->getHeight() - legendHeight);
    if (rightAxis != nullptr)
        rightAxis->setBounds (chart->getRight(), below, yAxisWidth, leftAxis->getHeight());
    // The curves and grid lines are stored in pixels, so a new size makes them stale until they
    // are rebuilt from the new bounds.
    refresh();
}
