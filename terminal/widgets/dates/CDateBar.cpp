/*
 * Shows one date in a painted field and opens a calendar in a call-out box on a click. mouseUp
 * hands the stored limits to a new calendar and makes the bar its listener; a pick comes back
 * through dateSelected, which stores the date, closes the box and then tells the owner. The bar
 * keeps only safe pointers to the calendar and the box, and its destructor cuts both links.
 */
#include "widgets/dates/CDateBar.h"

#include "widgets/dialogs/CFixDockCallOutBox.h"
#include "widgets/looks/Fonts.h"

CDateBar::CDateBar (const juce::String& p)
    : placeholder (p)
{
}

CDateBar::~CDateBar()
{
    // The listener is cleared before the box is dismissed, so that closing it cannot call back
    // into a half-destroyed bar.
    if (calendar != nullptr)
        calendar->setListener (nullptr);
    if (callOut != nullptr)
        callOut->dismiss();
}

void CDateBar::setDate (const Date& newDate, bool repaintNow)
{
    date = newDate;
    if (repaintNow)
        repaint();
}

void CDateBar::setDateText (const juce::String& compact, bool repaintNow, bool notify)
{
    // Text that gives no date leaves the old one in place; the repaint and the notification below
    // do not depend on it.
    if (const auto parsed = parseDate (compact); ! parsed.is_special())
        date = parsed;
    if (repaintNow)
        repaint();
    if (notify && onDateChanged != nullptr)
        onDateChanged();
}

void CDateBar::setDateRange (const Date& first, const Date& last)
{
    firstSelectable = first;
    lastSelectable = last;
}

void CDateBar::setNavigationLimits (const Date& min, const Date& max)
{
    navMin = min;
    navMax = max;
}

void CDateBar::setColours (juce::Colour, juce::Colour background, juce::Colour text)
{
    field.background = background;
    field.textColour = text;
    repaint();
}

void CDateBar::setFontHeight (float height)
{
    field.font = makeYaHeiFont (height);
    repaint();
}

void CDateBar::setCornerSize (float size)
{
    field.cornerSize = size;
    repaint();
}

void CDateBar::setStyle (int months, const Date& first, bool keep)
{
    monthsBack = months;
    firstDate = first;
    keepUserDate = keep;
}

void CDateBar::setHover (bool hover)
{
    field.hover = hover;
    repaint();
}

juce::MouseCursor CDateBar::getMouseCursor()
{
    return field.hover ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor;
}

void CDateBar::mouseUp (const juce::MouseEvent&)
{
    if (! isEnabled() || (onOpening != nullptr && ! onOpening (this)))
        return;

    auto opened = std::make_unique<CCalendar> (date, juce::String(), 40, 25);
    opened->setBorderColour (juce::Colour (0xff363636));
    // A pair is passed on only when both of its ends are real dates. navMin and navMax start
    // unset, so nothing is passed until somebody sets them.
    if (! navMin.is_special() && ! navMax.is_special())
        opened->setNavigationLimits (navMin, navMax);
    if (! firstSelectable.is_special() && ! lastSelectable.is_special())
        opened->setSelectableRange (firstSelectable, lastSelectable);
    if (enabledDays != DaySet { -1 })
        opened->setEnabledDays (enabledDays);
    opened->setListener (this);
    // Taken before the move, which leaves opened empty.
    calendar = opened.get();
    callOut = DateField::open (*this, std::move (opened), callOutPosition);
}

void CDateBar::dateSelected (const Date& picked)
{
    setDate (picked, true);
    if (auto* box = std::exchange (callOut, nullptr).getComponent())
        box->dismiss();
    // Called through a copy and as the last step, because the owner may destroy the bar, and
    // onDateChanged with it, during the call.
    if (const auto tell = onDateChanged)
        tell();
}

void CDateBar::calendarClosed()
{
    if (! isMouseOver (true))
        setHover (false);
}

void CDateBar::paint (juce::Graphics& g)
{
    field.paint (g, *this, date.is_special() ? placeholder : dateText (date));
}
