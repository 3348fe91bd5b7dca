/*
 * Shows one month as a grid under a caption with arrows, and passes on the date that is picked.
 * The grid holds the current month; each turn changes it there and then brings caption and arrows
 * into line with it. A released date or a click on the extra button goes through dateSelected to
 * the listener and the callback. The navigation limits bound what the arrows reach.
 */
#include "widgets/dates/CCalendar.h"

#include "widgets/buttons/CHvButton.h"
#include "widgets/looks/Fonts.h"

static constexpr int headerHeight = 45, arrowSize = 10, yearArrowGap = 5, clearButtonHeight = 30;

CArrowBtn::CArrowBtn (int d, int second)
    : juce::Button ({}), secondChevron (second), direction (d)
{
    setWantsKeyboardFocus (false);
}

juce::MouseCursor CArrowBtn::getMouseCursor()
{
    return isEnabled() ? juce::MouseCursor::PointingHandCursor : juce::MouseCursor::NormalCursor;
}

void CArrowBtn::paintButton (juce::Graphics& g, bool, bool)
{
    const auto area = getLocalBounds().toFloat();
    const auto half = area.getWidth() * 0.5f, middle = area.getCentreY();
    // On a square of 10 pixels the tip is in the centre, at x 5; a left arrow's arms run back to x
    // 10 and a right one's to x 0, at the top and bottom edges.
    const auto tip = half;
    const auto back = direction == left ? area.getRight() : area.getX();
    g.setColour (findColour (0).withMultipliedAlpha (isEnabled() ? 1.0f : 0.4f));
    for (const auto shift : { 0.0f, direction == left ? -4.0f : 4.0f })
    {
        // Only its sign counts: the second chevron is drawn 4 pixels further on, whatever the
        // value.
        if (shift != 0.0f && secondChevron <= 0)
            break;
        g.drawLine (tip + shift, middle, back + shift, middle + half, 0.5f);
        g.drawLine (tip + shift, middle, back + shift, middle - half, 0.5f);
    }
}

//==============================================================================
CCalendar::CCalendar (const Date& initialDate, const juce::String& clearText, int columnWidth, int rowHeight)
    : caption (std::make_shared<juce::Label>()),
      grid (std::make_shared<CGregorianCalendar> (columnWidth, rowHeight, initialDate))
{
    grid->onDateReleased = [this] (const Date& date) { dateSelected (date); };
    addAndMakeVisible (*grid);

    caption->setFont (makeYaHeiFont (18.0f));
    caption->setBorderSize (juce::BorderSize<int> (0));
    caption->setColour (juce::Label::textColourId, juce::Colour (0xfff0f0f0));
    caption->setJustificationType (juce::Justification::centred);
    addAndMakeVisible (*caption);

    // button refers to the member itself, so the loop below fills in the four members.
    struct Arrow { std::shared_ptr<CArrowBtn>& button; int direction, second; std::function<void()> click; };
    const Arrow arrows[] {
        { prevMonthButton, CArrowBtn::left,  0,            [this] { turnMonth (-1); } },
        { nextMonthButton, CArrowBtn::right, 0,            [this] { turnMonth (1); } },
        { prevYearButton,  CArrowBtn::left,  yearArrowGap, [this] { turnYear (-1); } },
        { nextYearButton,  CArrowBtn::right, yearArrowGap, [this] { turnYear (1); } },
    };
    for (auto& arrow : arrows)
    {
        arrow.button = std::make_shared<CArrowBtn> (arrow.direction, arrow.second);
        arrow.button->setColour (0, juce::Colour (0xfff0f0f0));
        arrow.button->onClick = arrow.click;
        addAndMakeVisible (*arrow.button);
    }

    if (clearText.isNotEmpty())
    {
        clearButton = std::make_unique<CHvButton> (clearText, CHvButton::horizontal);
        clearButton->setFont (clearButton->getFont().withHeight (18.0f));
        clearButton->onClick = [this] { dateSelected (Date()); };
        addAndMakeVisible (*clearButton);
    }

    // Comes after the children exist, because a change of size calls resized(), which uses the
    // arrows and the caption. Columns of 40 and rows of 30 give 282 by 255, or a height of 295
    // with the extra button.
    setSize (7 * columnWidth + 2, headerHeight + 7 * rowHeight + (clearButton != nullptr ? clearButtonHeight + 10 : 0));
    updateCaption();
}

CCalendar::~CCalendar()
{
    // The pointer is cleared before the call, so nothing that happens in calendarClosed can reach
    // the listener through this calendar again.
    if (auto* told = std::exchange (listener, nullptr))
        told->calendarClosed();
    if (onClosed != nullptr)
        onClosed();
}

void CCalendar::setBorderColour (juce::Colour colour)
{
    borderColour = colour;
    repaint();
}

void CCalendar::showDate (const Date& date)
{
    grid->setSelectedDate (date);
    grid->setCurrentDate (date);
    updateCaption();
    updateArrows();
}

void CCalendar::dateSelected (const Date& picked)
{
    const auto date = picked;                                       // what follows may delete the calendar
    // The function is copied too: the listener is told first, and the calendar's own member may be
    // gone by then.
    const auto tell = onDateSelected;
    if (listener != nullptr)
        listener->dateSelected (date);
    if (tell != nullptr)
        tell (date);
}

// Months since year 0: the arrows know no days.
static int monthOf (const Date& date)
{
    // Counting months from 0 keeps December in its year: 2023-12 gives 24287, and 24287 / 12 is
    // 2023 again, as updateArrows needs.
    return (int) date.year() * 12 + (int) date.month() - 1;
}

// Each arrow is off where its month or year lies outside the limits.
void CCalendar::updateArrows()
{
    const auto month = monthOf (grid->getCurrentDate());
    const auto year = month / 12;
    prevMonthButton->setEnabled (month > monthOf (navMin));
    nextMonthButton->setEnabled (month < monthOf (navMax));
    prevYearButton->setEnabled (year > (int) navMin.year());
    nextYearButton->setEnabled (year < (int) navMax.year());
}

void CCalendar::turnYear (int direction)
{
    if (direction > 0)
        grid->nextYear();
    else
        grid->prevYear();
    const auto month = monthOf (grid->getCurrentDate());
    // A turn by a year can pass the limit month within a permitted year: from 2023-07 to 2024-07
    // with navMax in 2024-03, the grid goes back to March.
    if (month > monthOf (navMax))
        grid->setCurrentDate (navMax);
    else if (month < monthOf (navMin))
        grid->setCurrentDate (navMin);
    updateCaption();
    updateArrows();
}

// Does without the correction in turnYear: a single month cannot jump over a limit, and
// updateArrows switches the arrow off once the limit month is reached.
void CCalendar::turnMonth (int direction)
{
    if (direction > 0)
        grid->nextMonth();
    else
        grid->prevMonth();
    updateCaption();
    updateArrows();
}

void CCalendar::setNavigationLimits (const Date& min, const Date& max)
{
    // Special dates and those outside the possible range are passed over, so the limit set before
    // stays.
    if (! max.is_special() && max < lastPossibleDate)
        navMax = max;
    if (! min.is_special() && min > firstPossibleDate)
        navMin = min;

    // Year arrows are hidden as a pair, when the limits leave only this year; month arrows when they leave this month.
    const auto shown = grid->getCurrentDate();
    const auto otherYears = (int) navMin.year() < (int) shown.year() || (int) navMax.year() > (int) shown.year();
    const auto otherMonths = monthOf (navMin) < monthOf (shown) || monthOf (navMax) > monthOf (shown);
    // Later turns switch the arrows on and off but leave their visibility as decided here.
    prevYearButton->setVisible (otherYears);
    nextYearButton->setVisible (otherYears);
    prevMonthButton->setVisible (otherMonths);
    nextMonthButton->setVisible (otherMonths);
    updateArrows();
}

void CCalendar::updateCaption()
{
    const auto date = grid->getCurrentDate();
    caption->setText (juce::String ((int) date.year()) + juce::String::fromUTF8 ("年")
                          + juce::String ((int) date.month()).paddedLeft ('0', 2) + juce::String::fromUTF8 ("月"),
                      juce::dontSendNotification);
    // The caption's bounds follow the width of its text, so a new text needs a new layout.
    resized();
}

void CCalendar::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setColour (borderColour);
    g.drawRect (getLocalBounds(), 1);
}

void CCalendar::resized()
{
    auto area = getLocalBounds().reduced (1);
    const auto strip = area.removeFromTop (headerHeight);
    caption->setBounds (
        strip.withSizeKeepingCentre (textWidth (caption->getFont(), caption->getText()) + 2, strip.getHeight()));

    // A strip of 45 and arrows of 10 give y = 17. The left pair stands at x 10 and 25, and the
    // right pair is counted from the other edge in the same steps.
    const auto y = (headerHeight - arrowSize) / 2;
    prevYearButton->setBounds (10, y, arrowSize, arrowSize);
    prevMonthButton->setBounds (prevYearButton->getRight() + 5, y, arrowSize, arrowSize);
    nextYearButton->setBounds (area.getRight() - arrowSize - 10, y, arrowSize, arrowSize);
    nextMonthButton->setBounds (nextYearButton->getX() - arrowSize - 5, y, arrowSize, arrowSize);
    // Takes its 40 pixels off the bottom before the grid gets what is left.
    if (clearButton != nullptr)
        clearButton->setBounds (
            area.removeFromBottom (clearButtonHeight + 10).withSizeKeepingCentre (80, clearButtonHeight));
    grid->setBounds (area);
}
