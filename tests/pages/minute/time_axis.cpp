#include <gtest/gtest.h>

#include "data/minute/MinuteTime.h"
#include "harness/BuiltInMarket.h"
#include "pages/minute/BasicXCoordinate.h"

namespace {

std::int64_t at (int clock, int day = 20240105)      { return momentOf (day, clock); }

}

TEST (TimeAxis, placesEveryPhaseOfADay)
{
    struct Case { bool auction, expanded, late; int clock; double x; };
    for (const auto& c : std::initializer_list<Case> {
             { true, false, false, 915, 51 }, { true, false, false, 930, 109.706 }, { true, false, false, 1042, 391.494 },
             { true, false, false, 1130, 579.353 }, { true, false, false, 1300, 579.353 }, { true, false, false, 1500, 1049 },
             { true, true, false, 930, 383.667 }, { true, true, false, 1300, 716.333 },
             { false, false, false, 930, 51 }, { false, false, false, 1130, 550 }, { false, false, false, 1300, 550 }, { false, false, false, 1500, 1049 },
             { false, false, true, 1500, 954.849 }, { false, false, true, 1505, 954.849 }, { false, false, true, 1530, 1049 },
             { false, false, false, 925, -1 }, { false, false, false, 1501, -1 } })
    {
        BasicXCoordinate axis;
        axis.setAuctionExpanded (c.expanded);
        axis.layout (1100, { 20240105 }, tradePeriods (c.late, c.auction));
        EXPECT_NEAR (axis.timeToX (at (c.clock)), c.x, 0.001) << c.clock << (c.auction ? " with the auction" : "") << (c.expanded ? ", wide" : "");
    }
}

TEST (TimeAxis, findsTheMomentUnderTheMouse)
{
    BasicXCoordinate axis;
    EXPECT_EQ (axis.xToTime (300, false), -1);
    axis.layout (1100, { 20240105 }, tradePeriods (false, true));
    EXPECT_EQ (axis.getAuctionAreaWidth(), 59);
    EXPECT_TRUE (axis.isInAuctionArea (108, false));
    EXPECT_FALSE (axis.isInAuctionArea (110, false));
    EXPECT_EQ (axis.xToTime (391, false), at (1042));
    EXPECT_EQ (axis.xToTime (80, true), at (915) + 296) << "seconds in the auction";
    EXPECT_EQ (axis.xToTime (0, false), at (915));
    EXPECT_EQ (axis.xToTime (2000, false), at (1500));

    const std::vector<int> days { 20240102, 20240103, 20240104, 20240105 };
    axis.layout (1700, days, tradePeriods (false, false));
    for (const int day : days)
        for (int minute = 1; minute <= 240; ++minute)            // there and back
        {
            const auto moment = at (930, day) + (minute + (minute > 120 ? 90 : 0)) * 60;
            ASSERT_EQ (axis.xToTime (axis.timeToX (moment), false), moment) << day << " " << clockOf (moment);
        }
}

TEST (TimeAxis, hasAsManyLabelsAsThereIsRoomFor)
{
    for (const auto& [width, labels] : { std::pair (399, 3), { 400, 5 }, { 999, 5 }, { 1000, 9 }, { 1999, 9 }, { 2000, 17 } })
    {
        BasicXCoordinate axis;
        axis.layout (width + 100, { 20240105 }, tradePeriods (false, false));
        EXPECT_EQ (int (axis.getDays().front().labels.size()), labels) << width;
    }
}
