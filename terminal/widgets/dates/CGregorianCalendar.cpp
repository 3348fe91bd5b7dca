/*
 * Shows one month as a table of days and turns a click into a date. A change of month, selection
 * or limits ends in updateContent, which makes the table ask refreshComponentForCell for its cells
 * again; there the number and state of a cell are worked out afresh from the stored dates.
 * Pressing an enabled day moves the selection through cellClicked, and letting go reports it
 * through cellReleased.
 */
#include "widgets/dates/CGregorianCalendar.h"

#include "widgets/looks/Fonts.h"
#include "widgets/looks/LookAndFeel_S1.h"
#include "widgets/looks/Palette.h"

void CGregorianCalendarCell::setDay (int newDay, bool nowSelected, bool nowEnabled)
{
    day = newDay;
    selected = nowSelected;
    dayEnabled = nowEnabled;
    repaint();
}

void CGregorianCalendarCell::mouseDown (const juce::MouseEvent&)
{
    if (day != 0 && dayEnabled && listener != nullptr)
        listener->cellClicked (day);
}

void CGregorianCalendarCell::mouseUp (const juce::MouseEvent&)
{
    // JUCE sends the release to the component that took the press, even when the pointer has moved
    // off it.
    if (day != 0 && dayEnabled && listener != nullptr)
        listener->cellReleased();
}

juce::MouseCursor CGregorianCalendarCell::getMouseCursor()
{
    return dayEnabled ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor;
}

void CGregorianCalendarCell::paint (juce::Graphics& g)
{
    static constexpr int side = 24;
    const juce::Colour blue (palette::blue), grey (0xffabaeb0);
    // Centred in the cell: in one of 40 by 28 the square starts at 8, 2.
    const juce::Rectangle<int> square ((getWidth() - side) / 2, (getHeight() - side) / 2, side, side);
    g.fillAll (juce::Colours::black);
    if (day < 1)
        return;

    auto text = dayEnabled ? grey : grey.withAlpha (0.5f);
    // Selection goes before hover, so a selected day looks the same under the mouse.
    if (selected)
    {
        g.setColour (blue);
        g.fillRect (square);
        text = juce::Colours::white;
    }
    else if (dayEnabled && isMouseOver (true))
    {
        g.setColour (blue);
        g.drawRect (square, 1);
        text = blue;
    }
    g.setColour (text);
    g.setFont (makeYaHeiFont (17.0f));
    g.drawText (juce::String (day), getLocalBounds(), juce::Justification::centred, true);
}

//==============================================================================
class GregorianTableHeadLookAndFeel : public LookAndFeel_S1
{
public:
    // The mouse state and the column flags are ignored, so a weekday head does not react to the
    // pointer.
    void drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent&, const juce::String& name, int,
                                int width, int height, bool, bool, int) override
    {
        g.fillAll (juce::Colours::black);
        g.setColour (juce::Colour (0xff282828));
        g.fillRect (0, 0, width, 1);
        g.setColour (juce::Colour (0xfff0f0f0));
        g.setFont (makeYaHeiFont (18.0f));
        g.drawFittedText (name, juce::Rectangle<int> (width - 1, height - 1).reduced (8, 0),
                          juce::Justification::centred, 1, 0.0f);
    }
};

// Without an initial date the current month is shown and nothing is marked, because selectedDate
// stays unset and equals no real day.
CGregorianCalendar::CGregorianCalendar (int columnWidth, int rowHeight, const Date& initialDate)
    : currentDate (initialDate.is_special() ? today() : initialDate), selectedDate (initialDate),
      headerLook (std::make_shared<GregorianTableHeadLookAndFeel>())
{
    setHeaderHeight (rowHeight);
    setRowHeight (juce::jmax (1, rowHeight));
    setColour (juce::ListBox::backgroundColourId, juce::Colours::black);
    getViewport()->setScrollBarsShown (false, false, false, false);

    getHeader().setLookAndFeel (headerLook.get());
    getHeader().setPopupMenuActive (false);
    int id = 0;
    // The ids run from 1 for Monday to 7 for Sunday; refreshComponentForCell calculates with them.
    for (auto* weekday : { L"一", L"二", L"三", L"四", L"五", L"六", L"日" })
        getHeader().addColumn (weekday, ++id, columnWidth, 0, -1, juce::TableHeaderComponent::visible);
    setModel (this);
}

CGregorianCalendar::~CGregorianCalendar()
{
    // Both links are cut while everything still exists: the table is its own model, and
    // headerLook, a member, is destroyed before the base class that holds the header.
    setModel (nullptr);
    getHeader().setLookAndFeel (nullptr);
}

void CGregorianCalendar::setCurrentDate (const Date& date)
{
    // Has to be a real date, since the cells are built from its year and month.
    currentDate = date;
    updateContent();
}

void CGregorianCalendar::setSelectedDate (const Date& date)
{
    selectedDate = date;
    updateContent();
}

// Outside 1400 to 9999 there are no dates.
template <typename Step>
static Date stepped (const Date& date, Step step)
{
    try
    {
        // Boost keeps month ends: 2024-01-31 plus a month is 2024-02-29, and another month gives
        // 2024-03-31. A step out of range throws, and the date then stays where it is.
        return date + step;
    }
    catch (const std::out_of_range&)
    {
        return date;
    }
}

void CGregorianCalendar::nextYear()     { setCurrentDate (stepped (currentDate, boost::gregorian::years (1))); }
void CGregorianCalendar::prevYear()     { setCurrentDate (stepped (currentDate, boost::gregorian::years (-1))); }
void CGregorianCalendar::nextMonth()    { setCurrentDate (stepped (currentDate, boost::gregorian::months (1))); }
void CGregorianCalendar::prevMonth()    { setCurrentDate (stepped (currentDate, boost::gregorian::months (-1))); }

void CGregorianCalendar::setSelectableRange (const Date& first, const Date& last)
{
    firstSelectable = first;
    lastSelectable = last;
    updateContent();
}

void CGregorianCalendar::setEnabledDays (const DaySet& days)
{
    enabledDays = days;
    // Stays on from the first call. An empty set then disables all days.
    useEnabledDays = true;
    updateContent();
}

juce::Component* CGregorianCalendar::refreshComponentForCell (int row, int columnId, bool, juce::Component* existing)
{
    if (row < 0 || row > 5)
        return existing;

    const Date first (currentDate.year(), currentDate.month(), 1);
    // Boost counts Sunday as 0, but here it has to be 7, the last column.
    const auto weekday = first.day_of_week() == boost::date_time::Sunday ? 7 : (int) first.day_of_week();
    const auto length = (int) currentDate.end_of_month().day();
    // In June 2024 the first is a Saturday, weekday 6. Row 0, column 6 gives 0 + 6 - 6 + 1 = 1,
    // column 5 gives 0 and stays blank, and row 4, column 7 gives 28 + 7 - 6 + 1 = 30, the last
    // day.
    const auto place = row * 7 + columnId - weekday + 1;
    const auto day = place >= 1 && place <= length ? place : 0;

    bool selected = false, enabled = false;
    if (day > 0)
    {
        const Date date (currentDate.year(), currentDate.month(), (unsigned short) day);
        enabled = firstSelectable <= date && date <= lastSelectable
                  && (! useEnabledDays || enabledDays.count (dayKey (date)) > 0);
        // A selected date outside the limits or the enabled days is not marked.
        selected = enabled && date == selectedDate;
    }

    // An existing cell is reused. cellClicked refreshes the table in the middle of a press, and a
    // cell deleted then would never get its release.
    auto* cell = dynamic_cast<CGregorianCalendarCell*> (existing);
    if (cell == nullptr)
    {
        // The table hands over existing with the call, so a component that is not returned must be
        // deleted here.
        delete existing;
        cell = new CGregorianCalendarCell();
    }
    cell->setListener (this);
    cell->setDay (day, selected, enabled);
    return cell;
}

void CGregorianCalendar::cellClicked (int day)
{
    // The day comes from a cell filled for the month of currentDate, so the three parts form a
    // valid date.
    selectedDate = Date (currentDate.year(), currentDate.month(), (unsigned short) day);
    updateContent();
}

void CGregorianCalendar::cellReleased()
{
    if (onDateReleased != nullptr)
        onDateReleased (selectedDate);
}
