/*
 * Paints grid lines, bars or curves from ready pixel positions and follows the mouse with a
 * crosshair, dots and a box of values. For each series the owner hands over data and points that
 * share their indices: painting reads the points, the box reads the data, and one hover index
 * joins the two. A missing value is a NaN y, which keeps its place in the points but is not drawn.
 * Moving the mouse sets the hover index and creates or refills the box; leaving or zooming drops
 * both.
 */
#include "widgets/curve/CCurveChart.h"

#include "widgets/curve/CBlockLabel.h"
#include "widgets/looks/Fonts.h"

static constexpr juce::uint32 gridColour = 0xff282828, crossColour = 0xffdddddd, belowZeroColour = 0xff25d1db;
static constexpr size_t smoothUpTo = 299;                           // more points than that are close enough together

CCurveChart::CCurveChart (bool bars)
    : barMode (bars)
{
}

CCurveChart::~CCurveChart() = default;

void CCurveChart::setGridLines (std::vector<double> positions)
{
    gridLines = std::move (positions);
    repaint();
}

void CCurveChart::setCurve (int index, DataSeries data, Curve points)
{
    series[(size_t) index].data = std::move (data);
    series[(size_t) index].points = std::move (points);
    repaint();
}

void CCurveChart::setStyle (int index, const SeriesStyle& style)
{
    series[(size_t) index].style = style;
    repaint();
}

void CCurveChart::hideTip()
{
    hoverIndex = -1;
    tip.reset();
    repaint();
}

size_t CCurveChart::longest() const
{
    size_t size = 0;
    for (auto& one : series)
        size = juce::jmax (size, one.points.size());
    return size;
}

// Turns a mouse position into a point index by dividing the width into as many equal slots as
// there are points. With 100 points on 400 pixels, x = 0 gives ceil(0.25) = 1 and so index 0, and
// x = 399 gives index 99. The result is -1 when there is nothing to point at.
int CCurveChart::indexAtX (double x) const
{
    auto count = (int) longest();
    if (count == 0 || getWidth() == 0)
        return -1;
    // A series short enough to sit on the labels does not fill the width, so the slots follow the
    // labels instead. Three points with four labels make five slots, and the index may then lie
    // beyond the last point.
    if (sitsOnLabels ((size_t) count))
        count = labelCount + 1;
    const auto index = (int) std::ceil ((x + 1.0) / getWidth() * count);
    return index > 0 ? index - 1 : index;
}

DataPoint CCurveChart::getPoint (int which, int index) const
{
    const auto& data = series[(size_t) which].data;
    if (juce::isPositiveAndBelow (index, (int) data.size()))
        return data[(size_t) index];
    size_t size = 0;
    for (auto& one : series)
        size = juce::jmax (size, one.data.size());
    // Right of a short series its last point still answers, which matches the extra slots of
    // indexAtX. In other cases an index outside the data yields a default DataPoint.
    return sitsOnLabels (size) && ! data.empty() && index >= 0 ? data.back() : DataPoint();
}

void CCurveChart::updateHover (const juce::MouseEvent& e)
{
    hoverIndex = indexAtX (e.x);
    if (hoverIndex < 0)
    {
        repaint();
        return;
    }

    std::array<SeriesStyle, 3> shown;
    CCurDlg::Values values;
    juce::int64 date = 0;
    bool isAnyShown = false;
    for (int i = 0; i < 3; ++i)
    {
        const auto point = getPoint (i, hoverIndex);
        values[(size_t) i] = point.value;
        if (point.date > 0)
            date = point.date;
        shown[(size_t) i] = series[(size_t) i].style;
        // The callback counts series from 1, unlike the arrays here. A cleared name makes CCurDlg
        // leave out the row, and without a callback no series counts as shown.
        if (isSeriesVisible == nullptr || ! isSeriesVisible (i + 1))
            shown[(size_t) i].name.clear();
        isAnyShown |= shown[(size_t) i].name.isNotEmpty();
    }
    if (! isAnyShown)
        return;

    if (tip == nullptr)
    {
        // The names are fixed when the box is built, and later moves only refill its rows. Since
        // hideTip() discards the box, the next hover builds one from the names visible then.
        tip = std::make_shared<CCurDlg> (date, values, shown);
        // The box must let the mouse through, or the chart would get an exit event as soon as the
        // pointer touched it.
        tip->setInterceptsMouseClicks (false, false);
        addAndMakeVisible (*tip);
    }
    else
    {
        tip->setValues (date, values);
    }

    auto x = e.x + 1;
    // The box stands 10 pixels right of the pointer, or left of it where the room is too small. In
    // a chart of 500 pixels with a box of 200, a pointer at 400 gives x = 401 with 99 pixels left,
    // so the box moves to 191 and ends at 391.
    x += getWidth() - x < tip->getWidth() ? -(tip->getWidth() + 10) : 10;
    tip->setTopLeftPosition (juce::jmax (0, x), juce::jlimit (0, juce::jmax (0, getHeight() - tip->getHeight()), e.y + 1));
    repaint();
}

void CCurveChart::mouseWheelMove (const juce::MouseEvent& e, const juce::MouseWheelDetails& wheel)
{
    juce::Component::mouseWheelMove (e, wheel);
    if (! wheelZoomEnabled || onWheel == nullptr)
        return;
    // Zooming changes which day an index stands for, so the hover state goes before the owner
    // rebuilds the curves.
    hideTip();
    onWheel (wheel.deltaY >= 0.0f);
}

//==============================================================================
void CCurveChart::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (gridColour));
    for (const auto y : gridLines)
    {
        // A line in the topmost pixel row moves down to 1, since half of its thickness would
        // otherwise be cut off at the edge.
        const auto at = (float) ((int) y == 0 ? 1.0 : y);
        g.drawLine (0.0f, at, (float) getWidth(), at, 1.0f);
    }
    for (size_t i = 0; i < series.size(); ++i)
    {
        if (i == 0 && barMode && gridLines.size() > 2)
            paintBars (g, series[i]);
        else
            paintCurve (g, series[i]);
    }
    paintHover (g);
}

// Of bars: the middle grid line, since their scale is symmetric.
double CCurveChart::zeroLine() const
{
    // Without bars the result is larger than any pixel position, so the test for "below zero" in
    // paintHover fails and the series keeps its own colour.
    return barMode && gridLines.size() > 2 ? gridLines[gridLines.size() / 2] : std::numeric_limits<double>::max();
}

void CCurveChart::paintBars (juce::Graphics& g, const Series& bars) const
{
    // Only an odd number of grid lines has a middle one to serve as zero: of five lines it is
    // index 2.
    if (gridLines.size() % 2 == 0)
        return;
    const auto zero = zeroLine();
    for (auto& point : bars.points)
    {
        if (std::isnan (point.y))
            continue;
        // Pixel y grows downwards, so a larger y than the zero line means a negative value.
        g.setColour (point.y > zero ? juce::Colour (belowZeroColour) : bars.style.colour);
        // A value of zero would be a line without length, so it gets a single pixel to remain
        // visible.
        if (std::abs (zero - point.y) < std::numeric_limits<double>::epsilon())
            g.fillRect ((int) point.x, (int) zero, 1, 1);
        else
            g.drawLine ((float) point.x, (float) zero, (float) point.x, (float) point.y, 1.0f);
    }
}

// Through every point, rounded by its neighbours.
static void buildSmoothPath (juce::Path& path, const CCurveChart::Curve& points, double tension)
{
    // Places a control point along the direction between the two neighbours. For (0,0), (10,10),
    // (20,0) and a tension of 0.2, the middle point gets (14,10) on its way out and (6,10) on its
    // way in, so the curve passes it level. At either end of the curve the point stands in for its
    // missing neighbour.
    const auto steer = [tension] (const CurvePoint& at, const CurvePoint& from, const CurvePoint& to, double direction)
    {
        return juce::Point<float> ((float) (at.x + direction * (to.x - from.x) * tension),
                                   (float) (at.y + direction * (to.y - from.y) * tension));
    };
    path.startNewSubPath ((float) points[0].x, (float) points[0].y);
    for (size_t i = 0; i + 1 < points.size(); ++i)
    {
        const auto& p = points[i];
        const auto& q = points[i + 1];
        path.cubicTo (steer (p, i == 0 ? p : points[i - 1], q, 1.0),
                      steer (q, p, i + 2 == points.size() ? q : points[i + 2], -1.0), { (float) q.x, (float) q.y });
    }
}

void CCurveChart::paintCurve (juce::Graphics& g, const Series& one) const
{
    g.setColour (one.style.colour);
    const auto smooth = one.points.size() <= smoothUpTo;
    juce::Path path;
    Curve run;                                                      // the points up to the next missing value
    // Draws what has been collected and starts afresh, so that no line bridges a missing value. A
    // lone point becomes a dash of three pixels, two points a straight line, and three or more a
    // smooth path if the series as a whole is short enough.
    const auto endRun = [&]
    {
        if (run.size() == 1)
            g.fillRect ((float) run[0].x - 1.0f, (float) run[0].y, 3.0f, 1.0f);
        else if (run.size() > 2 && smooth)
            buildSmoothPath (path, run, 0.2);
        else if (run.size() > 1)
            for (size_t i = 0; i < run.size(); ++i)
            {
                if (i == 0)
                    path.startNewSubPath ((float) run[i].x, (float) run[i].y);
                else
                    path.lineTo ((float) run[i].x, (float) run[i].y);
            }
        run.clear();
    };
    for (auto& point : one.points)
    {
        if (std::isnan (point.y))
            endRun();
        else
            run.push_back (point);
    }
    // The last run has no missing value after it to end it, so it is closed here before the path
    // is stroked.
    endRun();
    g.strokePath (path, juce::PathStrokeType (1.0f));
}

void CCurveChart::paintHover (juce::Graphics& g) const
{
    if (hoverIndex < 0)
        return;
    auto index = (size_t) hoverIndex;
    for (size_t i = 0; i < series.size(); ++i)
    {
        const auto& points = series[i].points;
        if (sitsOnLabels (longest()) && ! points.empty() && index >= points.size())
            index = points.size() - 1;
        if (index >= points.size() || std::isnan (points[index].y))
            continue;
        const auto x = (float) points[index].x, y = (float) points[index].y;
        // Only the first series steers the crosshair; the others get just a dot. If its value is
        // missing at this index, there is no crosshair.
        if (i == 0)
        {
            static constexpr float dashes[] { 4.0f, 4.0f };
            g.setColour (juce::Colour (crossColour));
            g.drawDashedLine ({ x, 0.0f, x, (float) getHeight() }, dashes, 2, 1.0f);
            g.drawDashedLine ({ 0.0f, y, (float) getWidth(), y }, dashes, 2, 1.0f);
        }
        g.setColour (i == 0 && y > zeroLine() ? juce::Colour (belowZeroColour) : series[i].style.colour);
        g.fillEllipse (x - 4.0f, y - 4.0f, 8.0f, 8.0f);
    }
}

//==============================================================================
static constexpr int margin = 20, gap = 20;

static int legendWidth (const CBlockLabel& legend)  { return legend.getTextWidth() + 17; }
static int valueWidth (const juce::Label& value)    { return textWidth (value.getFont(), value.getText()) + 1; }

CCurveChart::CCurDlg::CCurDlg (juce::int64 date, const Values& values, const std::array<SeriesStyle, 3>& styles)
{
    title = makeValueLabel ({});
    title->setJustificationType (juce::Justification::centred);
    for (size_t i = 0; i < rows.size(); ++i)
    {
        // A series without a name leaves both pointers of its row null, and the other methods skip
        // such rows by that.
        if (styles[i].name.isEmpty())
            continue;
        rows[i].legend = std::make_shared<CBlockLabel> (styles[i].name, styles[i].colour, false);
        addAndMakeVisible (*rows[i].legend);
        rows[i].value = makeValueLabel ({});
    }
    setValues (date, values);
}

CCurveChart::CCurDlg::~CCurDlg() = default;

std::shared_ptr<juce::Label> CCurveChart::CCurDlg::makeValueLabel (const juce::String& text)
{
    auto label = std::make_shared<juce::Label> (juce::String(), text);
    label->setFont (makeYaHeiFont (20.0f));
    label->setJustificationType (juce::Justification::centredLeft);
    label->setBorderSize (juce::BorderSize<int> (0));
    label->setColour (juce::Label::backgroundColourId, juce::Colour (0x00ffffff));
    label->setColour (juce::Label::textColourId, juce::Colours::white);
    addAndMakeVisible (*label);
    return label;
}

void CCurveChart::CCurDlg::setValues (juce::int64 date, const Values& values)
{
    title->setText (returns::dayText (date), juce::dontSendNotification);
    int width = 0, height = 50;
    for (size_t i = 0; i < rows.size(); ++i)
    {
        auto& [legend, value] = rows[i];
        if (value == nullptr)
            continue;
        value->setText (returns::valueText (values[i]), juce::dontSendNotification);
        // The widest pair of legend and value decides the width. To it come two margins and a gap,
        // 60 pixels together, while the height is 50 plus 30 per row, or 140 for three rows.
        width = juce::jmax (width, legendWidth (*legend) + valueWidth (*value));
        height += 30;
    }
    setSize (2 * margin + gap + width, height);
    // setSize() lays out only when the size changes, but new texts can need new bounds within the
    // same size.
    resized();
}

juce::StringArray CCurveChart::CCurDlg::getTexts() const
{
    juce::StringArray texts { title->getText() };
    for (auto& row : rows)
        if (row.value != nullptr)
            texts.add (row.value->getText());
    return texts;
}

void CCurveChart::CCurDlg::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xcc000000));
}

void CCurveChart::CCurDlg::resized()
{
    const auto titleWidth = juce::jmax (80, textWidth (title->getFont(), title->getText()) + 2);
    title->setBounds ((getWidth() - titleWidth) / 2, 10, titleWidth, 20);
    auto y = title->getBottom() + 10;
    for (auto& row : rows)
    {
        if (row.legend == nullptr)
            continue;
        const auto width = valueWidth (*row.value);
        row.legend->setBounds (margin, y, legendWidth (*row.legend), 21);
        // Values end at the right margin whatever their length, and the width chosen in
        // setValues() keeps the gap to the legend.
        row.value->setBounds (getWidth() - width - margin, y, width, 21);
        y += 31;
    }
}
