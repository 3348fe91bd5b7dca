/*
 * Writes the time labels under the chart and shows the time of one chosen bar in a vernier. Labels
 * are laid out afresh at each paint from the series and a scale built from the current bounds, so
 * no stored layout can fall out of step. showCursorAt turns a slot into text and places the
 * vernier, and paint then leaves out the labels that it would touch.
 */
#include "pages/kchart/axes/CX_Coordinate.h"

#include "data/formula/BarTimes.h"
#include "widgets/looks/Colours.h"

static constexpr int narrowest = 12;                 // pixels in which no label has room
static constexpr float timeDistance = 96.0f;

namespace {

// Splits a bar time into its date and the second of that day: second 37800 gives hour 10 and
// minute 30.
struct Moment
{
    explicit Moment (std::int64_t time)
        : date (bar_times::dateOfDay (bar_times::dayOf (time))), second (bar_times::secondOfDay (time)) {}
    int hour() const    { return second / 3600; }
    int minute() const  { return second / 60 % 60; }
    bar_times::Date date;
    int second;
};

juce::String two (int number)                        { return juce::String (number).paddedLeft ('0', 2); }

// The largest part of the date that is new since the label before; the first label tells all. `hourTold`: a minute alone is
// enough, as the label before does not stand for a day.
juce::String labelOf (int period, const Moment& now, const Moment* before, bool hourTold)
{
    // A new year also counts as a new month, and a new month as a new day. With daily bars,
    // 2024-03-29 as first label reads 24/03/29, and 2024-04-02 after it reads 04/02.
    const auto& d = now.date;
    const bool year = before == nullptr || d.year != before->date.year, month = year || d.month != before->date.month;
    const bool day = month || d.day != before->date.day;
    if (period < dayPeriod)
    {
        if (day)
            return two (d.month) + "/" + two (d.day);
        if (period >= halfHourPeriod)
            return two (now.hour());
        // After 10:30 a bar at 10:45 reads just 45; after a date label it reads 10:45 in full.
        return hourTold && now.hour() == before->hour() ? two (now.minute()) : two (now.hour()) + ":" + two (now.minute());
    }
    if (period > monthPeriod)
        return year ? juce::String (d.year) : two (d.month);
    return (year ? two (d.year % 100) + "/" : juce::String()) + (month ? two (d.month) + "/" : juce::String()) + two (d.day);
}

}

CX_Coordinate::CX_Coordinate (const CK_Data& data) : series (data)
{
    setInterceptsMouseClicks (false, false);
    addChildComponent (vernier);
}

// The panes begin one pixel from the left edge.
ChartScale CX_Coordinate::getScale() const
{
    ChartScale scale;
    scale.setPane (getLocalBounds().withTrimmedLeft (1).withTrimmedRight (rightReserve));
    scale.follow (series);
    return scale;
}

std::vector<AxisTick> CX_Coordinate::layoutLabels (const CK_Data& data, const ChartScale& scale)
{
    std::vector<AxisTick> ticks;
    if (scale.getPlot().getWidth() < narrowest || scale.getStep() <= 0)
        return ticks;
    std::unique_ptr<Moment> before;
    for (int slot = 0; slot < data.getVisibleBarCount(); ++slot)
    {
        const float x = scale.xOf (slot);
        // The distance runs from the last label kept, so with bars 10 pixels apart the next
        // candidate is the tenth bar on.
        if (! ticks.empty() && x < ticks.back().position + timeDistance)
            continue;
        const Moment now (data.getTime (data.getFirstIndex() + slot));
        // A slash marks the label before as a date, which tells no hour.
        const auto text = labelOf (data.getPeriod(), now, before.get(), ! ticks.empty() && ! ticks.back().text.containsChar ('/'));
        if (! ticks.empty() && text == ticks.back().text)
            continue;                                // still the same hour
        ticks.push_back ({ x, text, colours::chartAxisText });
        before = std::make_unique<Moment> (now);
    }
    return ticks;
}

juce::String CX_Coordinate::textOf (int index) const
{
    const auto time = series.getTime (index);
    // A time of 0 stands for no bar; the empty text makes showCursorAt hide the vernier.
    if (time == 0)
        return {};
    const Moment moment (time);
    const auto& d = moment.date;
    if (series.getPeriod() < dayPeriod)
        return two (d.month) + "/" + two (d.day) + " " + two (moment.hour()) + ":" + two (moment.minute());
    static const juce::String weekdays (L"四五六日一二三");           // 1970 began on a Thursday
    // Days before 1970 leave a negative remainder, which adding 7 puts right: day -1 becomes 6, a
    // Wednesday.
    const auto weekday = int (((bar_times::dayOf (time) % 7) + 7) % 7);
    return juce::String (d.year) + "-" + two (d.month) + "-" + two (d.day) + " " + weekdays.substring (weekday, weekday + 1);
}

void CX_Coordinate::showCursorAt (int slot, int x)
{
    const auto text = slot < 0 ? juce::String() : textOf (series.getFirstIndex() + slot);
    if (vernier.isVisible() || text.isNotEmpty())
        repaint();                                   // labels come and go beside it
    vernier.setVisible (text.isNotEmpty());
    if (text.isEmpty())
        return;
    // The text goes in first, because moveTo measures it to find the width.
    vernier.setText (text);
    vernier.setTopLeftPosition (vernier.getX(), 2);
    vernier.moveTo ({ x, 0 });
}

void CX_Coordinate::paint (juce::Graphics& g)
{
    const auto font = makeYaHeiFont (14.0f);
    g.setFont (font);
    for (const auto& tick : layoutLabels (series, getScale()))
    {
        const int x = int (tick.position), width = textWidth (font, tick.text) + 2;
        if (x + width / 2 > getWidth() - rightReserve)
            continue;                                // would stand under the price axis, cut in half
        g.setColour (findColour (colours::chartTick));
        g.fillRect (x, 1, 1, 3);
        const juce::Rectangle<int> place (juce::jmax (0, x - width / 2), 5, width, int (font.getHeight()));
        if (vernier.isVisible() && vernier.getBounds().intersects (place))
            continue;                                // half a number would stand beside the vernier
        g.setColour (findColour (tick.colourId));
        g.drawText (tick.text, place, juce::Justification::centred, false);
    }
    g.setColour (findColour (colours::chartGrid));
    g.fillRect (0, 0, getWidth(), 1);
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
}
