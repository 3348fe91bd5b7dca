#pragma once

// A field with one date that opens a calendar. Message thread.

#include "widgets/dates/CCalendar.h"
#include "widgets/dates/DateField.h"

class CDateBar : public juce::Component,
                 private CCalendar::CListener
{
public:
    explicit CDateBar (const juce::String& placeholder);
    ~CDateBar() override;

    void setDate (const Date&, bool repaintNow = true);             // tells nobody
    Date getDate() const                                            { return date; }
    juce::String getDateText() const                                { return compactDateText (date); }  // "20240131"
    juce::String getDisplayDateText() const                         { return dateText (date); }         // "2024-01-31"
    void setDateText (const juce::String& compact, bool repaintNow, bool notify);

    void setDateRange (const Date& first, const Date& last);        // the days that can be picked
    void setNavigationLimits (const Date& min, const Date& max);    // the months that can be reached
    // {-1}: all days
    void setEnabledDays (const DaySet& days) { enabledDays = days; }
    void setColours (juce::Colour spare, juce::Colour background, juce::Colour text);
    void setFontHeight (float);
    void setCornerSize (float);
    void setCallOutPosition (int position)                          { callOutPosition = position; }
    void setStyle (int months, const Date& first, bool keep);       // of a bar that follows the market
    void setOpacity (float) {}                                      // callers set it; the bar is drawn opaque

    std::function<bool (CDateBar*)> onOpening;                      // false: the calendar stays closed
    std::function<void()> onDateChanged;

    void mouseEnter (const juce::MouseEvent&) override              { setHover (true); }
    void mouseExit (const juce::MouseEvent&) override               { setHover (false); }
    void mouseUp (const juce::MouseEvent&) override;
    juce::MouseCursor getMouseCursor() override;
    void paint (juce::Graphics&) override;

protected:
    Date date;
    int monthsBack = 1;                                             // from the market's date to the first month
    Date firstDate;                                                 // the first day, where it is not that month's
    bool keepUserDate = true;                                       // when a new trading day starts

private:
    void setHover (bool);
    void dateSelected (const Date&) override;
    void calendarClosed() override;

    DateField field;
    juce::String placeholder;
    Date firstSelectable = firstPossibleDate, lastSelectable = lastPossibleDate;
    Date navMin, navMax;
    DaySet enabledDays { -1 };
    int callOutPosition = 4;
    juce::Component::SafePointer<CFixDockCallOutBox> callOut;
    juce::Component::SafePointer<CCalendar> calendar;
};
