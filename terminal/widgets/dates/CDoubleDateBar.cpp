/*
 * Shows a range of two days and opens a chooser on a click to change it. mouseUp installs the
 * chooser's callbacks; those for a choice lead to pick, which takes or refuses the range, writes
 * the result back to the chooser and tells the owner. A click opens nothing until both days are
 * set. The quick ranges end on anchor, which stays put when the user picks another end.
 */
#include "widgets/dates/CDoubleDateBar.h"

#include "widgets/dialogs/CFixDockCallOutBox.h"
#include "widgets/looks/Fonts.h"

CDoubleDateBar::CDoubleDateBar (bool quick)
    : withQuickButtons (quick)
{
    field.font = makeYaHeiFont (17.0f);
    field.textColour = juce::Colour (0xffabaeb0);
}

CDoubleDateBar::~CDoubleDateBar()
{
    if (callOut != nullptr)
        callOut->dismiss();                                         // its chooser holds a safe pointer to the bar
}

void CDoubleDateBar::getDates (Date& first, Date& last) const
{
    first = start;
    last = end;
}

void CDoubleDateBar::getDateTexts (juce::String& first, juce::String& last) const
{
    first = dateText (start);
    last = dateText (end);
}

void CDoubleDateBar::getDateTimes (juce::int64& first, juce::int64& last) const
{
    first = secondsOfDate (start);
    last = secondsOfDate (end);
}

void CDoubleDateBar::setDates (const juce::String& first, const juce::String& last)
{
    setRange (parseDate (first), parseDate (last));
}

void CDoubleDateBar::setRange (const Date& first, const Date& last)
{
    // Refused as a whole: if one of the two texts in setDates gives no date, neither day changes.
    if (first.is_special() || last.is_special())
        return;
    start = first;
    setEnd (last);
}

void CDoubleDateBar::setStart (const Date& date)
{
    if (date.is_special())
        return;
    start = date;
    repaint();
}

void CDoubleDateBar::setEnd (const Date& date)
{
    if (date.is_special())
        return;
    // Only a first end becomes the anchor. If that is 2024-01-31 and the user then picks
    // 2024-01-10, a quick range still ends on 2024-01-31.
    if (end.is_special())
        anchor = date;
    end = date;
    repaint();
}

void CDoubleDateBar::setRecentMonths (int months)
{
    // Set here because setEnd would leave an existing anchor alone. On 2024-03-15, one month gives
    // 2024-02-15 to 2024-03-14: the start counts back from today, not from the anchor.
    anchor = today() - boost::gregorian::days (1);
    setRange (today() - boost::gregorian::months (months), anchor);
}

void CDoubleDateBar::setDateRange (const Date& first, const Date& last)
{
    firstSelectable = first;
    lastSelectable = last;
}

void CDoubleDateBar::setFont (const juce::Font& font)
{
    field.font = font;
    repaint();
}

void CDoubleDateBar::setBackgroundColour (juce::Colour colour)
{
    field.background = colour;
    repaint();
}

void CDoubleDateBar::setCornerSize (float size)
{
    field.cornerSize = size;
    repaint();
}

void CDoubleDateBar::setHover (bool hover)
{
    field.hover = hover;
    repaint();
}

void CDoubleDateBar::clearHover()
{
    // The frame stays lit while the mouse is still over the bar, as mouseExit will clear it later.
    if (field.hover && ! isMouseOver (true))
        setHover (false);
}

// Takes what the chooser picked, where it is a range; the chooser then shows what holds.
void CDoubleDateBar::pick (const Date& first, const Date& last)
{
    // Equal days pass, as a range of one day. chooser is used without a check because pick is
    // reached only from the chooser's own callbacks.
    if (first.is_special() || last.is_special() || first > last)
    {
        chooser->showRange (start, end);
        return;
    }
    setRange (first, last);
    chooser->showRange (start, end);
    // Comes last and runs on a copy, since the owner may destroy the bar in it.
    if (const auto tell = onRangeChanged)
        tell();
}

void CDoubleDateBar::mouseUp (const juce::MouseEvent&)
{
    if (! isEnabled() || hasUnsetDate())
        return;

    auto opened = std::make_unique<CDoubleDateCom> (start, end, withQuickButtons);
    opened->setSelectableRange (firstSelectable, lastSelectable);
    const juce::Component::SafePointer<CDoubleDateBar> bar (this);
    opened->onClosed = [bar]
    {
        if (bar != nullptr)
            bar->clearHover();
    };
    // Each calendar moves one end. The other is read from the bar at the time of the pick, so it
    // includes earlier picks made in the same box.
    opened->onStartPicked = [bar] (const Date& date)
    {
        if (bar != nullptr)
            bar->pick (date, bar->end);
    };
    opened->onEndPicked = [bar] (const Date& date)
    {
        if (bar != nullptr)
            bar->pick (bar->start, date);
    };
    opened->onQuickRange = [bar] (EDateRangeType type)
    {
        // With an anchor of 2024-03-31, last3Months gives 2023-12-31 to 2024-03-31.
        if (bar != nullptr)
            bar->pick (startOfRange (type, bar->anchor), bar->anchor);
    };
    chooser = opened.get();
    callOut = DateField::open (*this, std::move (opened), 4);
}

void CDoubleDateBar::paint (juce::Graphics& g)
{
    field.paint (g, *this,
                 hasUnsetDate() ? juce::String() : dateText (start) + juce::String::fromUTF8 (" → ") + dateText (end));
}
