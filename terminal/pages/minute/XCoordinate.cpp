/*
 * Draws the time labels under a minute chart and moves a label with date and time along with the
 * cross-hair. refresh() compares days, trade intervals and width with those of the last layout and
 * has the labels laid out again if one differs; paint() draws from that layout. Both show calls
 * end in showLabel(), which hides the label when cursorMoment is negative. Axis labels that would
 * touch the visible cursor label are left out, so the strip is repainted when the cursor moves or
 * goes.
 */
#include "pages/minute/XCoordinate.h"

#include "data/minute/MinuteTime.h"
#include "widgets/looks/Colours.h"
#include "widgets/looks/Fonts.h"

static constexpr float timeHeight = 14.0f;

XCoordinate::XCoordinate (const Min_Data& data) : minutes (data)
{
    setInterceptsMouseClicks (false, false);
    cursor.setFont (makeYaHeiFont (timeHeight));
    cursor.setJustificationType (juce::Justification::centred);
    cursor.setBorderSize ({});
    cursor.setSize (84, 20);
    addChildComponent (cursor);
    XCoordinate::lookAndFeelChanged();
}

bool XCoordinate::refresh()
{
    std::vector<int> keys;
    for (const auto* day : minutes.getDays())
        keys.push_back (day->key);
    // Kept and compared by address, not by content.
    const auto* periods = &minutes.getTradeIntervals();
    if (keys == shownKeys && periods == shownPeriods && getWidth() == shownWidth)
        return false;
    shownKeys = std::move (keys);
    shownPeriods = periods;
    shownWidth = getWidth();
    layout (shownWidth, shownKeys, *periods);
    repaint();
    return true;
}

void XCoordinate::toggleAuctionExpanded()
{
    setAuctionExpanded (! isAuctionExpanded());
    // The toggle changes none of the three things refresh() compares; an impossible width makes it
    // lay out again.
    shownWidth = -1;
    refresh();
}

void XCoordinate::resized()                          { refresh(); }

//======================================================================================================================
void XCoordinate::showCursorTime (int x)
{
    cursorMoment = xToTime (x, isInAuctionArea (x, false));
    showLabel (x);
}

void XCoordinate::showCursorAt (std::int64_t moment)
{
    cursorMoment = moment;
    showLabel (juce::roundToInt (timeToX (moment)));
}

void XCoordinate::hideCursor()
{
    // Brings back the axis labels that paint() left out beside the cursor.
    if (cursor.isVisible())
        repaint();
    cursor.setVisible (false);
}

void XCoordinate::showLabel (int x)
{
    repaint();                                       // labels come and go beside it
    cursor.setVisible (cursorMoment >= 0);
    if (cursorMoment < 0)
        return;
    const int key = dayKeyOf (cursorMoment), clock = clockOf (cursorMoment);
    // A key ending in 0315 with a clock of 935 reads "03-15 09:35".
    cursor.setText (juce::String::formatted ("%02d-%02d %02d:%02d", key / 100 % 100, key % 100, clock / 100, clock % 100), juce::dontSendNotification);
    cursor.setTopLeftPosition (x - cursor.getWidth() / 2, 2);
}

//======================================================================================================================
void XCoordinate::paint (juce::Graphics& g)
{
    const auto font = makeYaHeiFont (timeHeight);
    g.setFont (font);
    g.setColour (findColour (colours::minuteAxisText));
    const auto widthOf = [&font] (const juce::String& text)      { return textWidth (font, text) + 1; };
    const auto draw = [&] (const juce::String& text, int left)
    {
        const juce::Rectangle<int> place (left, 5, widthOf (text), int (timeHeight));
        if (! cursor.isVisible() || ! cursor.getBounds().intersects (place))       // half a time would stand beside the cursor's
            g.drawText (text, place, juce::Justification::centredLeft, false);
    };
    const auto drawCentred = [&] (const juce::String& text, double x)    { draw (text, int (x) - widthOf (text) / 2); };

    const auto& days = getDays();
    if (days.size() == 1)
    {
        const auto& labels = days.front().labels;
        for (size_t i = 0; i < labels.size(); ++i)               // one that would reach into the next ends at its own place
        {
            const auto& text = labels[i].text;
            // With labels 40 wide at 100 and 130, 100 + 40 is more than 130 - 20, so the first is
            // drawn from 60 to 100.
            const bool tight = i + 1 < labels.size() && labels[i].x + widthOf (text) > int (labels[i + 1].x) - widthOf (labels[i + 1].text) / 2;
            tight ? draw (text, int (labels[i].x) - widthOf (text)) : drawCentred (text, labels[i].x);
        }
        return;
    }
    for (const auto& day : days)
    {
        drawCentred (day.text, day.x);
        // A day's first and last labels are left out. Writing i + 1 < size() also suits a day
        // without labels, where size() - 1 would wrap round.
        for (size_t i = 1; i + 1 < day.labels.size(); ++i)
            drawCentred (day.labels[i].text, day.labels[i].x);
    }
    // The strip's end gets the last day's closing label, so that day must have at least one.
    if (! days.empty())
        drawCentred (days.back().labels.back().text, getWidth() - margin);
}

void XCoordinate::lookAndFeelChanged()
{
    cursor.setColour (juce::Label::backgroundColourId, findColour (colours::minuteTip));
    cursor.setColour (juce::Label::textColourId, findColour (colours::minuteTipLabel));
    cursor.setColour (juce::Label::outlineColourId, findColour (colours::minuteTipBorder));
}
