#pragma once

// A field with the first and the last day of a range. Message thread.

#include "widgets/dates/CDoubleDateCom.h"
#include "widgets/dates/DateField.h"

class CDoubleDateBar : public juce::Component
{
public:
    explicit CDoubleDateBar (bool withQuickButtons);
    ~CDoubleDateBar() override;

    void getDates (Date& start, Date& end) const;
    void getDateTexts (juce::String& start, juce::String& end) const;       // "2024-01-31"
    void getDateTimes (juce::int64& start, juce::int64& end) const;         // midnights; 0 for an unset day
    bool hasUnsetDate() const                                       { return start.is_special() || end.is_special(); }

    void setDates (const juce::String& start, const juce::String& end);     // "2024-01-31"
    void setRange (const Date& start, const Date& end);
    void setStart (const Date&);
    void setEnd (const Date&);
    void setRecentMonths (int months);                                      // up to yesterday
    void setDateRange (const Date& first, const Date& last);                // the days that can be picked

    void setFont (const juce::Font&);
    void setTextColour (juce::Colour) {}                                    // callers set it; the text keeps its grey
    void setBackgroundColour (juce::Colour);
    void setCornerSize (float);
    void clearHover();

    std::function<void()> onRangeChanged;

    void mouseEnter (const juce::MouseEvent&) override              { setHover (true); }
    void mouseExit (const juce::MouseEvent&) override               { setHover (false); }
    void mouseUp (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    void setHover (bool);
    void pick (const Date& first, const Date& last);

    DateField field;
    Date start, end;
    Date anchor;                                                    // the quick ranges count back from here
    Date firstSelectable = firstPossibleDate, lastSelectable = lastPossibleDate;
    bool withQuickButtons;
    juce::Component::SafePointer<CFixDockCallOutBox> callOut;
    juce::Component::SafePointer<CDoubleDateCom> chooser;
};
