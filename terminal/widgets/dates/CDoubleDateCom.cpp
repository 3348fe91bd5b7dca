/*
 * Lays out two calendars side by side, with an optional column of quick ranges to their left, and
 * passes clicks on through callbacks. The panel never settles the range itself: whoever installed
 * the callbacks decides on a pick and calls showRange with the days that hold. The constructor
 * makes the children first and sets the size last, because resized places them. The destructor
 * reports the closing through onClosed.
 */
#include "widgets/dates/CDoubleDateCom.h"

#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"
#include "widgets/looks/Palette.h"

static constexpr int buttonWidth = 83, buttonHeight = 33;
// Indexed by EDateRangeType, which starts at 1, so the entry at 0 is only a filler. A new type
// needs its months at the matching index.
static constexpr int rangeMonths[] { 0, 1, 2, 3, 6, 12, 24, 36 };

juce::String rangeText (EDateRangeType type)
{
    const auto months = rangeMonths[type];
    // Counts in months below twelve and in years from there on: last6Months gives 近6月, and
    // last2Years, with 24 months, gives 近2年.
    return juce::String::fromUTF8 ("近") + (months < 12 ? juce::String (months) + juce::String::fromUTF8 ("月")
                                                       : juce::String (months / 12) + juce::String::fromUTF8 ("年"));
}

Date startOfRange (EDateRangeType type, const Date& end)
{
    // Boost maps the end of a month to the end of a month: one month before 2024-02-29 is
    // 2024-01-31.
    return end.is_special() ? Date() : end - boost::gregorian::months (rangeMonths[type]);
}

CDoubleDateCom::CDoubleDateCom (const Date& start, const Date& end, bool withQuickButtons)
{
    // The flag is part of the loop condition, so without it quickButtons stays empty; paint and
    // resized check for that.
    for (int type = lastMonth; withQuickButtons && type <= last3Years; ++type)
    {
        auto button = std::make_shared<CHvButton> (rangeText ((EDateRangeType) type), CHvButton::horizontal);
        for (const auto id : { colours::buttonBackground, colours::buttonBackgroundOver, colours::buttonBackgroundOn })
            button->setColour (id, juce::Colours::black);
        button->setColour (colours::buttonText, juce::Colour (0xffabaeb0));
        for (const auto id : { colours::buttonTextOver, colours::buttonTextOn })
            button->setColour (id, juce::Colour (palette::blue));
        button->setFont (makeYaHeiFont (17.0f));
        button->setJustification (juce::Justification::centredBottom);
        // type is captured by value, so each button reports its own range. onQuickRange is looked
        // up at the click, since it is installed after construction.
        button->onClick = [this, type]
        {
            if (onQuickRange != nullptr)
                onQuickRange ((EDateRangeType) type);
        };
        addAndMakeVisible (*button);
        quickButtons.push_back (std::move (button));
    }

    startCalendar = std::make_shared<CCalendar> (start, juce::String(), 40, 28);
    startCalendar->onDateSelected = [this] (const Date& date)
    {
        if (onStartPicked != nullptr)
            onStartPicked (date);
    };
    addAndMakeVisible (*startCalendar);

    endCalendar = std::make_shared<CCalendar> (end, juce::String(), 40, 28);
    endCalendar->onDateSelected = [this] (const Date& date)
    {
        if (onEndPicked != nullptr)
            onEndPicked (date);
    };
    addAndMakeVisible (*endCalendar);

    // With buttons and calendars of width W this is 88 + 2W. The end calendar stops at 87 + 2W,
    // which leaves one pixel for the frame.
    setSize ((withQuickButtons ? buttonWidth : 0) + 2 * startCalendar->getWidth() + 5, startCalendar->getHeight() + 2);
}

CDoubleDateCom::~CDoubleDateCom()
{
    if (onClosed != nullptr)
        onClosed();
}

void CDoubleDateCom::setSelectableRange (const Date& first, const Date& last)
{
    startCalendar->setSelectableRange (first, last);
    endCalendar->setSelectableRange (first, last);
}

void CDoubleDateCom::showRange (const Date& start, const Date& end)
{
    startCalendar->showDate (start);
    endCalendar->showDate (end);
}

void CDoubleDateCom::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (juce::Colour (0xff363636));
    g.drawRect (getLocalBounds(), 1);
    // The buttons end at x 84 and the start calendar begins at 85, so the dividing line has a
    // pixel column to itself.
    if (! quickButtons.empty())
        g.fillRect (quickButtons[0]->getRight(), 0, 1, getHeight());
}

void CDoubleDateCom::resized()
{
    int y = 1;
    for (auto& button : quickButtons)
    {
        button->setBounds (1, y, buttonWidth, buttonHeight);
        y += buttonHeight;
    }
    startCalendar->setTopLeftPosition ((quickButtons.empty() ? 0 : quickButtons[0]->getRight()) + 1, 1);
    endCalendar->setTopLeftPosition (startCalendar->getRight() + 2, 1);
}
