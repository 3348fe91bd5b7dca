#pragma once

// A field with one date that opens a calendar. CDateBarDyna follows the market's trading day.

#include "widgets/dates/CCalendar.h"

class CFixDockCallOutBox;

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
    void setEnabledDays (const DaySet&);                            // the set {-1}: all days
    void setColours (juce::Colour spare, juce::Colour background, juce::Colour text);
    void setFontHeight (float);
    void setCallOutPosition (int position)                          { callOutPosition = position; }
    void setStyle (int months, const Date& first, bool keep);
    void setOpacity (float) {}
    void setCornerSize (float);

    std::function<bool (CDateBar*)> onOpening;                      // false: the calendar stays closed
    std::function<void()> onDateChanged;

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    juce::MouseCursor getMouseCursor() override;
    void paint (juce::Graphics&) override;

protected:
    Date date;
    int monthsBack = 1;                                             // from the market's date to the first month
    Date firstDate;                                                 // instead of that month's day
    bool keepUserDate = true;
    bool loadTradingDays = true;

private:
    void dateSelected (const Date&) override;
    void calendarClosed() override;

    juce::Image icon;
    bool hover = false;
    juce::String placeholder;
    juce::Colour background { 0xff000000 }, textColour { 0xffffffff };
    Date firstSelectable = firstPossibleDate, lastSelectable = lastPossibleDate;
    Date navMin, navMax;
    DaySet enabledDays { -1 };
    juce::Component::SafePointer<juce::Component> callOut;
    juce::Component::SafePointer<CCalendar> calendar;
    float fontHeight = 18.0f;
    float cornerSize = 0.0f;
    int callOutPosition = 4;
};

class CDateBarDyna : public CDateBar
{
public:
    CDateBarDyna (const juce::String& placeholder, bool autoLoad);

    // Midnight of the chosen day; 0 without one, and with zeroForLatest also for the market's own day.
    juce::int64 getSelectedSeconds (bool zeroForLatest) const;

    void marketTimeChanged (juce::int64 seconds, bool newTradingDay);

    std::function<void()> onServerDate;                             // the limits have followed the market

    void handleCommandMessage (int id) override;

private:
    Date lastServerDate;
    std::shared_ptr<void> marketTime;
};
