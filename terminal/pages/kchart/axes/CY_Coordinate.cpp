#include "pages/kchart/axes/CY_Coordinate.h"

#include <cmath>

#include "data/quotes/Numbers.h"
#include "widgets/curve/PixelFill.h"
#include "widgets/looks/Colours.h"

static constexpr int lineHeight = 16, labelDistance = 64;
static constexpr size_t mostTicks = 100;
static constexpr double longest = 100000;            // numbers from here on are divided until they fit

CY_Coordinate::CY_Coordinate (const CGraphBasicData& data) : series (data)
{
    setInterceptsMouseClicks (false, false);
    addChildComponent (vernier);
}

int CY_Coordinate::getPreferredWidth()
{
    return textWidth (makeYaHeiFont (14.0f), "+900.00%");
}

void CY_Coordinate::refresh()
{
    const auto before = scale;
    scale.setPane (getLocalBounds(), topMargin);
    scale.follow (series);
    double max = scale.getMax(), min = scale.getMin();
    if (scale.hasRange())
    {
        adjustRange (max, min);
        scale.setRange (max, min);
    }
    if (scale == before && scale.getMode() != ChartScale::percent)      // whose labels follow the first bar
        return;
    stale = true;
    showCursorAt (cursorY);
    repaint();
}

void CY_Coordinate::setScaleMode (int mode)
{
    scale.setMode (mode);
    stale = true;
    refresh();
    repaint();
}

void CY_Coordinate::setTopMargin (int pixels)
{
    topMargin = pixels;
    refresh();
}

void CY_Coordinate::setWholeNumberLabels (bool should)
{
    wholeNumbers = should;
    stale = true;
    repaint();
}

//======================================================================================================================
// To the nearest number with one figure that matters, the first power of ten below the value.
static juce::int64 roundStep (double x)
{
    if (x < 10)
        return x < 1 ? 1 : x < 5 ? 5 : 10;
    juce::int64 power = 10;
    while (double (power) * 10 < x)
        power *= 10;
    return (juce::int64 (x) + power / 2) / power * power;
}

bool CY_Coordinate::computeTicks (const ChartScale& scale, juce::Rectangle<int> area, bool zeroAtBottom, std::vector<Tick>& out)
{
    const double max = scale.getMax(), min = scale.getMin(), range = max - min;
    const int lines = area.getHeight() / lineHeight;
    if (! scale.hasRange() || range <= 1e-6 || lines < 1 || range > 1e16)
        return false;

    auto linear = scale;
    linear.setMode (ChartScale::linear);
    double step = double (juce::jmin (roundStep (range * 100 / lines * 2), roundStep ((range + 1) / 2 * 100))) / 100;
    const auto widen = [&step] (double span, double pixels)
    {
        while (span / step > juce::jmax (1.0, pixels / labelDistance))
            step *= 2;
    };
    const auto add = [&] (double value)
    {
        value = std::abs (value) < 5e-5 ? 0.0 : value;
        const float y = linear.yOf (value);
        if (y < float (area.getY()) || y > float (area.getBottom()) || out.size() > mostTicks)
            return false;
        out.push_back ({ y, value });
        return true;
    };

    if (min < 0 && max > 0)
    {
        widen (max, std::floor (linear.yOf (0)) - area.getY());
        for (double v = 0; add (v); v += step) {}
        for (double v = -step; add (v); v -= step) {}
        return true;
    }

    widen (range, area.getHeight());
    const bool bottomTick = zeroAtBottom && max >= 1e6;
    const auto bottom = float (linear.getPlot().getBottom());
    if (bottomTick)
        out.push_back ({ bottom, 0.0 });
    for (double v = max; v >= min; v -= step)
        if (! bottomTick || bottom - linear.yOf (v) > lineHeight)
            if (! add (v))
                break;
    return true;
}

void CY_Coordinate::layoutLabels()
{
    if (! std::exchange (stale, false))
        return;
    ticks.clear();
    std::vector<Tick> found;
    if (! computeTicks (scale, getLocalBounds(), zeroAtBottom, found))
        return;
    if (scale.getMode() == ChartScale::percent)
        makePercentLabels (found);
    else if (scale.getMode() == ChartScale::logarithmic)
        for (const auto& tick : found)
            addLabel (tick.y, scale.valueAt (tick.y), colours::chartAxisText);
    else
        makeLinearLabels (found);
}

juce::int64 CY_Coordinate::multiplier() const
{
    const double greatest = juce::jmax (std::abs (scale.getMax()), std::abs (scale.getMin())) / series.getUnit();
    juce::int64 power = 1;
    while (greatest / double (power) >= longest)
        power *= 10;
    return power;
}

void CY_Coordinate::makeLinearLabels (const std::vector<Tick>& found)
{
    const auto factor = multiplier();
    float lastLabel = ChartScale::noPlace;
    bool isMultiplierShown = factor == 1;
    for (const auto& tick : found)
    {
        if (factor > 1 && tick.value == 0)
        {
            addMultiplierLabel (tick.y, factor);
            isMultiplierShown = true;
        }
        else if (std::abs (tick.y - lastLabel) > 14.0f)
            addLabel (tick.y, tick.value / series.getUnit() / double (factor), colours::chartAxisText, factor == 1);
        else
            continue;
        lastLabel = tick.y;
    }

    if (! isMultiplierShown && ! ticks.empty())             // without a 0 its place is the lowest one
    {
        const auto lowest = ticks.back().position;
        ticks.pop_back();
        addMultiplierLabel (lowest, factor);
    }
}

double CY_Coordinate::percentBase() const            { return series.getValue (series.getFirstIndex(), "ShouPanJia"); }

void CY_Coordinate::makePercentLabels (const std::vector<Tick>& found)
{
    const double base = percentBase();
    if (! CGraphBasicData::isValue (base) || base == 0)
        return;
    for (const auto& tick : found)
    {
        const auto sign = juce::int64 ((tick.value - base) * 100000);
        addLabel (tick.y, (tick.value - base) / std::abs (base) * 100,
                  sign > 0 ? colours::chartRise : sign < 0 ? colours::chartFall : colours::chartUnchanged);
    }
}

void CY_Coordinate::addLabel (float y, double value, int colourId, bool usePriceDecimals)
{
    const bool twoDecimals = scale.getMode() == ChartScale::percent || scale.getMode() == ChartScale::logarithmic;
    const int decimals = twoDecimals ? 2 : wholeNumbers || ! usePriceDecimals ? 0 : juce::jlimit (0, 5, series.getDecimals());
    auto text = decimals == 0 ? juce::String (juce::int64 (value)) : formatDecimals (value, decimals);
    ticks.push_back ({ y, text + (scale.getMode() == ChartScale::percent ? "%" : ""), colourId });
}

void CY_Coordinate::addMultiplierLabel (float y, juce::int64 divisor)
{
    const auto unit = divisor >= 100000000 ? std::pair (100000000, L"亿") : divisor >= 100000 ? std::pair (10000, L"万") : std::pair (1, L"");
    ticks.push_back ({ y, "X" + juce::String (divisor / unit.first) + unit.second, colours::chartAxisText });
}

//======================================================================================================================
juce::String CY_Coordinate::textOf (double value) const
{
    const int decimals = juce::jlimit (0, 5, series.getDecimals());
    value = CGraphBasicData::isValue (value) ? value : 0.0;
    if (scale.getMode() == ChartScale::percent)
    {
        const double base = percentBase();
        return CGraphBasicData::isValue (base) && base != 0 ? formatDecimals ((value - base) / std::abs (base) * 100, decimals) + "%" : "--";
    }
    return formatDecimals (value / series.getUnit() / double (multiplier()), decimals);
}

void CY_Coordinate::showCursorAt (float y)
{
    cursorY = y;
    const bool shown = scale.hasRange() && y > ChartScale::noPlace;
    if (shown || vernier.isVisible())
        repaint();                                   // labels come and go beside it
    vernier.setVisible (shown);
    if (! shown)
        return;
    vernier.setText (textOf (scale.valueAt (y)));
    vernier.setBounds (1, vernier.getY(), juce::jmax (0, getWidth() - 2), vernier.textHeight());
    vernier.moveTo ({ 0, int (y) });
}

void CY_Coordinate::paint (juce::Graphics& g)
{
    layoutLabels();
    const auto font = makeYaHeiFont (14.0f);
    const int height = int (font.getHeight());
    g.setFont (font);
    for (const auto& tick : ticks)
    {
        const int y = juce::jlimit (0, juce::jmax (0, getHeight() - height), int (tick.position) - height / 2);
        const juce::Rectangle<int> place (4, y, getWidth() - 4, height);
        if (vernier.isVisible() && vernier.getBounds().intersects (place))
            continue;                                // half a number would stand beside the vernier
        g.setColour (findColour (tick.colourId));
        g.drawText (tick.text, place, juce::Justification::centredLeft, false);
    }
}

void CY_Coordinate::paintGrid (juce::Graphics& g, int width)
{
    PixelFill pixels (g);
    for (const auto& tick : getTicks())
        pixels.dashes (0, width, int (tick.position), 3, 4, findColour (colours::chartGrid));
}

//======================================================================================================================
void CY_SelfCoordinate::adjustRange (double& max, double& min) const
{
    if (! series.countsVolume())
    {
        if (max - min < 1e-6)                               // a level line runs through the middle
        {
            const double room = juce::jmax (1.0, std::abs (max) / 5);
            max += room;
            min -= room;
        }
        return;
    }
    const auto outward = [] (double value, bool up)
    {
        if (std::abs (value) <= 100)
            return value;
        const double place = std::pow (10.0, std::floor (std::log10 (std::abs (value))) - 1);
        const double whole = std::trunc (value / place);
        return (up ? whole + 1 : value < 0 ? whole - 1 : whole) * place;
    };
    max = outward (max, true);
    min = outward (min, false);
}
