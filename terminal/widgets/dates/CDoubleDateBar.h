#pragma once

// A field with a first and a last day. Its chooser holds two calendars and, when wanted, ranges such as "近3月".

#include "widgets/dates/CCalendar.h"

enum EDateRangeType { lastMonth = 1, last2Months, last3Months, last6Months, lastYear, last2Years, last3Years };

juce::String rangeText (EDateRangeType);
Date startOfRange (EDateRangeType, const Date& end);

class CDoubleDateCom : public juce::Component,
                       private CCalendar::CListener
{
public:
    CDoubleDateCom (const Date& start, const Date& end, bool withQuickButtons);
    ~CDoubleDateCom() override;

    void setSelectableRange (const Date& first, const Date& last);

    std::function<void (const Date&)> onStartPicked, onEndPicked;
    std::function<void (EDateRangeType)> onQuickRange;
    std::function<void()> onClosed;

    std::shared_ptr<CCalendar> startCalendar, endCalendar;
    std::vector<std::shared_ptr<CHvButton>> quickButtons;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void dateSelected (const Date&) override {}
    void calendarClosed() override;

    bool withQuickButtons;
};

class CDoubleDateBar : public juce::Component
{
public:
    explicit CDoubleDateBar (bool withQuickButtons);
    ~CDoubleDateBar() override;

    void getDates (Date& start, Date& end) const;
    void getDateTexts (juce::String& start, juce::String& end) const;       // "2024-01-31"
    void getDateTimes (juce::int64& start, juce::int64& end) const;         // midnights; 0 for an unset day
    bool hasUnsetDate() const;

    void setDates (const juce::String& start, const juce::String& end);
    void setRange (const Date& start, const Date& end);
    void setStart (const Date&);
    void setEnd (const Date&);
    void setRecentMonths (int months);                                      // up to yesterday
    void setDateRange (const Date& first, const Date& last);                // the days that can be picked

    void setFont (const juce::Font&);
    void setTextColour (juce::Colour colour)                        { textColour = colour; }
    void setBackgroundColour (juce::Colour);
    void setCornerSize (float);
    void clearHover();

    std::function<void()> onRangeChanged;

    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    void showRange();
    void pickQuickRange (EDateRangeType);

    juce::Component::SafePointer<juce::Component> callOut;
    Date start, end;
    Date anchor;                                                    // the quick ranges count back from here
    Date firstSelectable = firstPossibleDate, lastSelectable = lastPossibleDate;
    juce::Colour textColour;
    bool hover = false;
    juce::Image icon;
    juce::Font font;
    juce::Colour background { 0xff000000 };
    float cornerSize = 0.0f;
    bool withQuickButtons;
};
