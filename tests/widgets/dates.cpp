#include <gtest/gtest.h>

#include "harness/Theme.h"
#include "harness/Window.h"
#include "sys/Clock.h"
#include "widgets/MarketFacts.h"
#include "widgets/dates/CDateBarDyna.h"
#include "widgets/dates/CDoubleDateBar.h"
#include "widgets/dates/DateField.h"
#include "widgets/dialogs/CFixDockCallOutBox.h"

namespace {

Date date (const char* text) { return parseDate (text); }

CGregorianCalendarCell& cellOf (CGregorianCalendar& grid, int row, int column)
{
    return *dynamic_cast<CGregorianCalendarCell*> (grid.getCellComponent (column, row));
}

struct Dates : testing::Test
{
    const test::Theme dark { 0 };

    Dates()
    {
        // 2024-05-20 00:00 in China, still the 19th in Greenwich
        sys::useClock ([] { return std::int64_t (1716134400); });
    }
    ~Dates() override
    {
        marketFacts = {};
        sys::useClock ({});
    }
};

}

TEST_F (Dates, MonthsStandInTheirWeeks)
{
    const struct { const char* month; int firstColumn, length, lastRow, lastColumn;
    } cases[] { { "2024-02-01", 4, 29, 4, 4 },
               { "2024-09-01", 7, 30, 5, 1 },
               { "2024-04-01", 1, 30, 4, 2 },
               { "2023-02-01", 3, 28, 4, 2 } };
    for (auto& c : cases)
    {
        CCalendar calendar (date (c.month), {}, 40, 25);
        EXPECT_EQ (calendar.getBounds(), juce::Rectangle<int> (282, 220));
        auto& grid = calendar.getGrid();
        int days = 0;
        for (int row = 0; row < 6; ++row)
            for (int column = 1; column <= 7; ++column)
                days += cellOf (grid, row, column).getDay() > 0 ? 1 : 0;
        EXPECT_EQ (days, c.length) << c.month;
        EXPECT_EQ (cellOf (grid, 0, c.firstColumn).getDay(), 1) << c.month;
        EXPECT_EQ (cellOf (grid, c.lastRow, c.lastColumn).getDay(), c.length) << c.month;
        EXPECT_TRUE (cellOf (grid, 0, c.firstColumn).isDaySelected());
    }
}

TEST_F (Dates, ArrowsStayInsideTheLimits)
{
    CCalendar calendar (date ("2024-02-10"), {}, 40, 25);
    EXPECT_EQ (calendar.getCaption(), juce::String (L"2024年02月"));
    calendar.setNavigationLimits (date ("2024-01-10"), date ("2024-03-20"));
    EXPECT_FALSE (calendar.prevYearButton->isVisible() || calendar.nextYearButton->isVisible());
    calendar.nextMonthButton->onClick();
    EXPECT_FALSE (calendar.nextMonthButton->isEnabled());
    EXPECT_TRUE (calendar.prevMonthButton->isEnabled());

    CCalendar other (date ("2023-05-10"), {}, 40, 25);
    other.setNavigationLimits (date ("2022-11-01"), date ("2024-03-20"));
    other.nextYearButton->onClick();
    EXPECT_EQ (other.getCaption(), juce::String (L"2024年03月"));
    EXPECT_FALSE (other.nextYearButton->isEnabled() || other.nextMonthButton->isEnabled());
    other.prevYearButton->onClick();
    other.prevYearButton->onClick();
    EXPECT_EQ (other.getCaption(), juce::String (L"2022年11月"));
    EXPECT_FALSE (other.prevYearButton->isEnabled() || other.prevMonthButton->isEnabled());
    EXPECT_TRUE (other.nextYearButton->isVisible() && other.nextYearButton->isEnabled());
}

TEST_F (Dates, OnlyTheAllowedDaysArePicked)
{
    CCalendar calendar (date ("2024-01-01"), {}, 40, 25);
    juce::StringArray picked;
    calendar.onDateSelected = [&] (const Date& d) { picked.add (dateText (d)); };
    calendar.setSelectableRange (date ("2024-01-02"), date ("2024-01-31"));
    calendar.setEnabledDays ({ 20240101, 20240102, 20240103 });
    auto& grid = calendar.getGrid();
    EXPECT_FALSE (cellOf (grid, 0, 1).isDaySelected());
    test::show (calendar, calendar.getWidth(), calendar.getHeight());
    for (int column = 1; column <= 5; ++column)
        test::click (cellOf (grid, 0, column), { 20.0f, 12.0f });
    test::waitFor ([&] { return picked.size() >= 2; });
    EXPECT_EQ (picked.joinIntoString (" "), "2024-01-02 2024-01-03");
}

TEST_F (Dates, RangesCountBackAsMonthsDo)
{
    EXPECT_EQ (dateText (startOfRange (lastMonth, date ("2024-03-31"))), "2024-02-29");
    EXPECT_EQ (dateText (startOfRange (last6Months, date ("2024-03-31"))), "2023-09-30");
    EXPECT_EQ (dateText (startOfRange (lastMonth, date ("2024-02-29"))), "2024-01-31");
    EXPECT_EQ (rangeText (last6Months) + rangeText (last3Years), juce::String (L"近6月近3年"));

    CDoubleDateBar bar (true);
    bar.setRecentMonths (3);
    juce::String first, last;
    bar.getDateTexts (first, last);
    EXPECT_EQ (first + " " + last, "2024-02-20 2024-05-19");
    juce::int64 from, to;
    bar.getDateTimes (from, to);
    EXPECT_EQ (to, 1716134400 - 24 * 3600);
}

TEST_F (Dates, ChooserChangesTheRangeAndOutlivesItsBar)
{
    juce::Component page;
    auto bar = std::make_unique<CDoubleDateBar> (true);
    bar->setDates ("2024-01-10", "2024-03-20");
    int changes = 0;
    bar->onRangeChanged = [&] { ++changes; };
    page.addAndMakeVisible (*bar);
    bar->setBounds (10, 10, 224, 32);
    test::show (page, 900, 500);
    test::click (*bar, { 20.0f, 10.0f });
    auto* modal = juce::ModalComponentManager::getInstance();
    ASSERT_TRUE (test::waitFor ([&] { return modal->getNumModalComponents() == 1; }));
    CDoubleDateCom* chooser = nullptr;
    for (auto* child : modal->getModalComponent (0)->getChildren())
        chooser = dynamic_cast<CDoubleDateCom*> (child);
    ASSERT_NE (chooser, nullptr);
    EXPECT_EQ (chooser->getBounds().withZeroOrigin(), juce::Rectangle<int> (652, 243));
    test::keepPicture (test::picture (*chooser), "chooser");

    const auto range = [&] { juce::String first, last; bar->getDateTexts (first, last); return first + " " + last; };
    chooser->startCalendar->dateSelected (date ("2024-04-01"));     // after the end
    EXPECT_EQ (range(), "2024-01-10 2024-03-20");
    chooser->startCalendar->dateSelected (date ("2024-02-01"));
    EXPECT_EQ (range(), "2024-02-01 2024-03-20");
    chooser->onQuickRange (lastMonth);
    EXPECT_EQ (range(), "2024-02-20 2024-03-20");
    EXPECT_EQ (changes, 2);

    bar.reset();                                            // the page changed under the open chooser
    chooser->startCalendar->dateSelected (date ("2024-02-01"));
    EXPECT_TRUE (test::waitFor ([&] { return modal->getNumModalComponents() == 0; }));
}

TEST_F (Dates, ChooserOpensUpwardsNearTheLowerEdgeOfTheScreen)
{
    const auto screen = juce::Desktop::getInstance().getDisplays().getPrimaryDisplay()->userArea;
    juce::Component bar;
    test::show (bar, 224, 32);
    bar.setTopLeftPosition (screen.getX() + 300, screen.getBottom() - 60);
    test::runLoop (50);
    auto content = std::make_unique<juce::Component>();
    content->setSize (280, 240);
    auto* box = DateField::open (bar, std::move (content), CFixDockCallOutBox::belowLeft);
    EXPECT_LE (box->getScreenBounds().getBottom(), bar.getScreenY() + 1);
    box->dismiss();
    test::runLoop (50);
}

TEST_F (Dates, BarFollowsTheMarketButKeepsWhatTheUserChose)
{
    MarketFacts::MarketTime tell;
    marketFacts.watchMarketTime = [&] (auto f) { tell = std::move (f); return std::make_shared<int>(); };
    const auto at = [] (const char* text) { return secondsOfDate (date (text)) + 3600; };

    CDateBarDyna bar ("when", true);
    int changes = 0;
    bar.onDateChanged = [&] { ++changes; };
    ASSERT_TRUE (test::waitFor ([&] { return tell != nullptr; }));
    tell (at ("2024-03-14"), true);
    EXPECT_EQ (bar.getDateText(), "20240314");
    EXPECT_EQ (bar.getSelectedSeconds (true), 0);
    EXPECT_EQ (bar.getSelectedSeconds (false), secondsOfDate (date ("2024-03-14")));
    tell (at ("2024-03-15"), true);
    EXPECT_EQ (bar.getDisplayDateText(), "2024-03-15");
    EXPECT_EQ (changes, 1);

    bar.setDate (date ("2024-03-01"));
    tell (at ("2024-03-18"), true);
    EXPECT_EQ (bar.getDateText(), "20240301");
    bar.setStyle (12, {}, false);
    tell (at ("2024-03-19"), true);
    EXPECT_EQ (bar.getDateText(), "20240319");
    EXPECT_EQ (changes, 2);

    bar.setDateText ("20240230", false, true);              // no such day
    EXPECT_EQ (bar.getDateText(), "20240319");
    EXPECT_EQ (changes, 3);
}
