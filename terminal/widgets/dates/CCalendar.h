#pragma once

// The calendar that date bars open: a month with arrows for its neighbours. Lives as long as its call-out box.

#include "widgets/dates/CGregorianCalendar.h"

class CHvButton;

class CArrowBtn : public juce::Button
{
public:
    enum Direction { left = 4, right = 5 };

    CArrowBtn (int direction, int secondChevron);

    juce::MouseCursor getMouseCursor() override;
    void paintButton (juce::Graphics&, bool over, bool down) override;

private:
    int secondChevron, direction;
};

class CCalendar : public juce::Component
{
public:
    struct CListener
    {
        virtual ~CListener() = default;
        virtual void dateSelected (const Date&) = 0;                // not-a-date from the extra button
        virtual void calendarClosed() = 0;
    };

    // A clear text gives an extra button below the month.
    CCalendar (const Date& initialDate, const juce::String& clearText, int columnWidth, int rowHeight);
    ~CCalendar() override;

    void setListener (CListener* newListener)                       { listener = newListener; }
    void setBorderColour (juce::Colour);
    void setSelectableRange (const Date& first, const Date& last)   { grid->setSelectableRange (first, last); }
    void setEnabledDays (const DaySet& days)                        { grid->setEnabledDays (days); }
    void setNavigationLimits (const Date& min, const Date& max);    // the months that the arrows reach
    void showDate (const Date&);                                    // selected, with its month
    void dateSelected (const Date&);

    CGregorianCalendar& getGrid()                                   { return *grid; }
    juce::String getCaption() const                                 { return caption->getText(); }

    std::function<void (const Date&)> onDateSelected;
    std::function<void()> onClosed;

    std::shared_ptr<CArrowBtn> prevMonthButton, nextMonthButton, prevYearButton, nextYearButton;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void turnYear (int direction);
    void turnMonth (int direction);
    void updateCaption();
    void updateArrows();

    std::shared_ptr<juce::Label> caption;
    std::shared_ptr<CGregorianCalendar> grid;
    std::unique_ptr<CHvButton> clearButton;
    Date navMin = firstPossibleDate, navMax = lastPossibleDate;
    CListener* listener = nullptr;
    juce::Colour borderColour;
};
