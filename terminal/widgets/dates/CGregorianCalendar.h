/*
 * Declares a month table and the cells it is made of. The table is its own model and fills each
 * cell with a number and two flags. A cell knows no date: it sends its number back through
 * CListener, and the table joins it with the year and month of currentDate. Press and release are
 * separate calls, the first to select and the second to report.
 */
#pragma once

// The days of one month, Monday first: the table inside a calendar. Reports the day when the mouse is let go on it.

#include <functional>
#include <memory>

#include <juce_gui_basics/juce_gui_basics.h>

#include "widgets/dates/Dates.h"

class CGregorianCalendarCell : public juce::Component
{
public:
    struct CListener
    {
        virtual ~CListener() = default;
        virtual void cellClicked (int day) = 0;
        virtual void cellReleased() = 0;
    };

    void setDay (int day, bool selected, bool enabled);             // day 0: an empty cell
    void setListener (CListener* newListener)                       { listener = newListener; }
    int getDay() const                                              { return day; }
    bool isDaySelected() const                                      { return selected; }
    bool isDayEnabled() const                                       { return dayEnabled; }

    // Hover is not stored; paint asks isMouseOver, so entering and leaving need only a repaint.
    void mouseEnter (const juce::MouseEvent&) override              { repaint(); }
    void mouseExit (const juce::MouseEvent&) override               { repaint(); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    juce::MouseCursor getMouseCursor() override;
    void paint (juce::Graphics&) override;

private:
    bool selected = false, dayEnabled = false;
    int day = 0;
    // Not owned. The table sets it on each refresh, and the mouse handlers do nothing while it is
    // null.
    CListener* listener = nullptr;
};

class CGregorianCalendar : public juce::TableListBox,
                           public juce::TableListBoxModel,
                           private CGregorianCalendarCell::CListener
{
public:
    CGregorianCalendar (int columnWidth, int rowHeight, const Date& initialDate);
    ~CGregorianCalendar() override;

    void setCurrentDate (const Date&);                              // its month is shown
    Date getCurrentDate() const                                     { return currentDate; }
    void setSelectedDate (const Date&);
    Date getSelectedDate() const                                    { return selectedDate; }
    void nextYear();
    void prevYear();
    void nextMonth();
    void prevMonth();

    void setSelectableRange (const Date& first, const Date& last);  // both included
    void setEnabledDays (const DaySet&);                            // from now on only these

    std::function<void (const Date&)> onDateReleased;

    // A month of 31 days that starts on a Sunday takes 6 + 31 = 37 places, which needs six rows of
    // seven.
    int getNumRows() override                                       { return 6; }
    // Both painters stay empty because the cells are components that fill their own background.
    void paintRowBackground (juce::Graphics&, int, int, int, bool) override {}
    void paintCell (juce::Graphics&, int, int, int, int, bool) override {}
    juce::Component* refreshComponentForCell (int row, int columnId, bool selected, juce::Component* existing) override;

private:
    // This name would hide the model's own cellClicked, which takes other arguments; the using
    // line keeps that one visible.
    void cellClicked (int day) override;
    void cellReleased() override;

    using juce::TableListBoxModel::cellClicked;

    // currentDate chooses the month shown. selectedDate may be unset or lie in another month, and
    // then no cell is marked.
    Date currentDate, selectedDate;
    Date firstSelectable = firstPossibleDate, lastSelectable = lastPossibleDate;
    DaySet enabledDays;
    // A flag of its own, so that an empty set can mean no day at all and not a missing filter.
    bool useEnabledDays = false;
    std::shared_ptr<juce::LookAndFeel> headerLook;
};
