#pragma once

// The chooser of a date range: two calendars and, when wanted, a column of ranges up to a fixed day. Lives in a box.

#include "widgets/dates/CCalendar.h"

enum EDateRangeType { lastMonth = 1, last2Months, last3Months, last6Months, lastYear, last2Years, last3Years };

juce::String rangeText (EDateRangeType);
Date startOfRange (EDateRangeType, const Date& end);

class CDoubleDateCom : public juce::Component
{
public:
    CDoubleDateCom (const Date& start, const Date& end, bool withQuickButtons);
    ~CDoubleDateCom() override;

    void setSelectableRange (const Date& first, const Date& last);
    void showRange (const Date& start, const Date& end);

    std::function<void (const Date&)> onStartPicked, onEndPicked;
    std::function<void (EDateRangeType)> onQuickRange;
    std::function<void()> onClosed;

    std::shared_ptr<CCalendar> startCalendar, endCalendar;
    std::vector<std::shared_ptr<CHvButton>> quickButtons;           // in the order of the types; may be none

    void paint (juce::Graphics&) override;
    void resized() override;
};
